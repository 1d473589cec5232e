/*
 * Opens the script that wrote a debug line and marks the writing statement in its editor. An
 * editor that is already open is used at once when there is no connection; otherwise the source is
 * fetched first and ShowFetchedLine goes on when it arrives. The offset in the entry counts in the
 * engine's source, so it has to be carried over to the editor's text, which may have another
 * layout or other code.
 */
#include "inspect/DebugMonitorPanel.h"

#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "inspect/SourceStatement.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

// Where the statement stands that wrote the line; -1 when it is not found. The source may be empty; else it
// is as the engine keeps it. A text that differs from it is searched for the same words.
int FindWritingStatement(wxStyledTextCtrl& code, const std::string& source, const DebugLineEntry& entry) {
    // The exact way, which needs the same code on both sides. It finds nothing for an empty
    // source.
    if (const auto place = FindInSameCode(source, entry.offset, GetCodeBytes(code)))
        return static_cast<int>(*place);
    const SourceStatement found = FindStatementAt(source, entry.offset);
    // From the most to the least telling: the whole statement, its word at the offset, then the
    // text that was written. With an empty source the first two are empty, and just the written
    // text is searched for.
    for (const wxString& text : {DecodeCreaturesText(std::string(found.statement)),
                                 DecodeCreaturesText(std::string(found.word)), entry.text}) {
        const int place = text.empty() ? -1 : code.FindText(0, code.GetLength(), text, wxSTC_FIND_MATCHCASE);
        if (place >= 0) return place;
    }
    return -1;
}

void ShowWritingStatement(CaosEditorPanel& editor, const std::string& source, const DebugLineEntry& entry) {
    wxStyledTextCtrl& code = *editor.control;
    const int place = FindWritingStatement(code, source, entry);
    if (place < 0) return;
    const int line = code.LineFromPosition(place);
    ShowRange(code, code.PositionFromLine(line), code.PositionFromLine(line));
    editor.HighlightLine(line);
}

} // namespace

void DebugMonitorPanel::OpenScript(const DebugLineEntry& entry) {
    CaosEditorPanel* editor = FindLiveScript(*appFrame, entry.script, true);
    if (!appFrame->GetGameConnection().IsOpen()) {
        if (editor) ShowWritingStatement(*editor, "", entry);
        return;
    }
    // The entry is copied, since the log may have dropped it before the source arrives.
    const auto complete = [this, entry, wasOpen = editor != nullptr](bool found, const std::string& source) {
        // A script that was not found counts as an empty source.
        ShowFetchedLine(entry, found ? source : std::string(), wasOpen);
    };
    const ScriptTuple& script = entry.script;
    appFrame->GetAsyncExecutor().GetScriptAsync(script.family, script.genus, script.species, script.event,
                                                lifetime.Guard(complete));
}

void DebugMonitorPanel::ShowFetchedLine(const DebugLineEntry& entry, const std::string& source,
                                        bool wasOpen) {
    const bool activate = !wasOpen && MayActivateArrival(); // else it has come to the front at once
    CaosEditorPanel* editor = ShowFetchedScript(*appFrame, entry.script, source, activate, wasOpen);
    if (editor) ShowWritingStatement(*editor, PlainReply(appFrame->GetGameVersion(), source), entry);
}
