/*
 * Turns scripts stored in binary files into editor tabs. For a container the scripts are listed,
 * the user chooses among them, and the game is switched if its version differs before a tab is
 * made for each. A C2 object takes a shorter path: its contents become one CAOS text in a single
 * tab. Both record the path at the end, so a failed or cancelled opening leaves no trace among the
 * opened files.
 */
#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/ScriptLayout.h"
#include "editor/CaosEditorPanel.h"
#include "formats/C2ObjectFile.h"
#include "formats/ContainerScriptDialog.h"
#include "frame/AppController.h"
#include "frame/CurrentGame.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"

namespace {

// Pairs of description and patterns, divided by bars, as the toolkit's file dialogs take them.
constexpr char containerTypes[] =
    "COB / RCB / Agent Files (*.cob;*.rcb;*.agent;*.agents;*.oeagent;*.seamonkeys)"
    "|*.cob;*.rcb;*.agent;*.agents;*.oeagent;*.seamonkeys"
    "|All Files (*.*)|*.*";

// Error texts say what is wrong. The toolkit's log would say it again, in a dialog.
template <typename Read>
bool Silently(Read read) {
    // The log is silent until the result of read has been computed, and speaks again on return.
    const wxLogNull silent;
    return read();
}

// A single script needs no question. None when the user cancels.
std::vector<ContainerScriptEntry> ChooseScripts(wxWindow* parent, const wxString& fileName,
                                                const std::vector<ContainerScriptEntry>& entries) {
    if (entries.size() == 1) return entries;
    ContainerScriptDialog dialog(parent, fileName, entries);
    std::vector<ContainerScriptEntry> chosen;
    if (dialog.ShowModal() != wxID_OK) return chosen;
    // A row of the list has the same index as its entry. An empty result therefore means either a
    // cancelled dialog or one with no row checked, and the caller treats both alike.
    for (unsigned row = 0; row < entries.size(); ++row)
        if (dialog.checkList->IsChecked(row)) chosen.push_back(entries[row]);
    return chosen;
}

} // namespace

void AppController::ChooseContainerToOpen() {
    const wxString path =
        ChooseFileToOpen(frame->GetFrameWindow(), {"Open as Scripts", containerTypes, "", ""});
    if (!path.empty()) OpenContainerAsScripts(path);
}

void AppController::OpenContainerAsScripts(const wxString& path) {
    ContainerScriptList list;
    if (!Silently([&] { return ListContainerScripts(list, path); }))
        return frame->ReportError("Failed to open container: " + list.error);
    if (list.entries.empty()) {
        wxMessageBox("No scripts found in this container file.", "Open Container", wxOK | wxICON_INFORMATION,
                     frame->GetFrameWindow());
        return;
    }
    const wxString fileName = wxFileName(path).GetFullName();
    const auto scripts = ChooseScripts(frame->GetFrameWindow(), fileName, list.entries);
    if (scripts.empty()) return;
    const NamedGame wanted = GameForContainer(list.kind, frame->GetGameForAgents());
    // Only the version decides about a switch. It comes before the tabs, and the layout below uses
    // the syntax of the same version.
    if (wanted.version != frame->GetGameVersion()) game.SwitchTo(wanted);

    for (const ContainerScriptEntry& script : scripts) {
        CaosEditorPanel* editor = frame->NewCaosScriptWithText(
            fileName + " - " + script.title,
            LayOutStoredScript(script.text, frame->GetSyntax(wanted.version), CurrentPreferences()), -1, -1,
            -1, -1, true);
        // The origin gets the text as it was listed from the container, not the laid out text in
        // the editor, along with the key of the script and the other scripts of the list.
        editor->SetOrigin(
            ScriptOrigin::InContainer(path, script.key, script.text, ListOthers(list, script.key)));
    }
    RecordOpenedFile(path);
}

void AppController::OpenC2Object(const wxString& path) {
    C2ObjectFile object;
    if (!Silently([&] { return object.Load(path); }))
        return ReportOpenFailure("Failed to open C2 object: " + object.errorText);
    // The switch must come first, since the syntax for Reformat is asked of the frame without
    // naming a version.
    if (frame->GetGameVersion() != GameVersion::C2) game.SwitchTo(GameVersion::C2);
    const ScriptLayout layout = ScriptLayout::OfFiles(CurrentPreferences());
    const wxString text = CAOSFormatter::Reformat(object.ToCaos(), frame->GetSyntax(), layout.indentWidth,
                                                  false, layout.indentComments, layout.useTabs);
    const wxString title = wxFileName(path).GetFullName() + " - " + object.Title();
    // The tab is also tied to C2 itself, apart from the frame's current game.
    frame->NewCaosScriptWithText(title, text, -1, -1, -1, -1, true)->BindToGame(GameVersion::C2);
    RecordOpenedFile(path);
}
