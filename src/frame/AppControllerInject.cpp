#include "frame/AppController.h"

#include <algorithm>

#include <wx/app.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/ScriptLayout.h"
#include "caos/StatementHeads.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"
#include "frame/CurrentGame.h"
#include "frame/FadingToast.h"
#include "frame/InjectText.h"
#include "frame/KeepsPrompt.h"
#include "frame/ScriptInjector.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

// The name is empty when there is no need for it.
wxString BehindGame(const wxString& name, const wxString& message) {
    return name.empty() ? message : name + ": " + message;
}

void ShowReplies(IAppFrame& frame, const std::vector<wxString>& replies) {
    for (const wxString& reply : replies)
        frame.AppendScriptOutput(reply);
    if (!replies.empty()) frame.ShowScriptOutput();
}

// Why a text cannot be sent at all; empty when it can.
wxString EncodeForGame(const wxString& text, std::string& bytes) {
    wxString unsupported;
    if (EncodeCreaturesText(text, bytes, &unsupported)) return {};
    return "Not injected. " + FormatUnsupportedCharsMessage(unsupported);
}

// Reads the scripts of a file. Gives the reason why none of them can be injected, or an empty text.
wxString ReadScripts(const wxString& text, bool events, std::vector<CosScriptBlock>& scripts) {
    std::string bytes;
    if (const wxString reason = EncodeForGame(text, bytes); !reason.empty()) return reason;
    scripts = ScriptsToInject(bytes);
    if (scripts.empty()) return "No script sections found.";
    const CosScriptBlock* repeated = events ? FindRepeatedEventScript(scripts) : nullptr;
    if (!repeated) return {};
    return wxString::Format("Event script %s appears more than once in this file. Nothing was injected.",
                            ClassifierText(*repeated));
}

// Nothing when the user does not want to be asked. Several scripts can mean several questions, and Cancel
// ends them all. `gameName` can be empty.
ScriptInjector::MayReplace ReplaceQuestion(wxWindow* parent, const wxString& gameName, bool hasSeveral,
                                           bool& isCancelled) {
    if (!CurrentPreferences().confirmReplaceScript) return {};
    return [=, &isCancelled](const std::string& classifier) {
        const wxBusyCursorSuspender usualCursor;
        const wxString question = wxString::Format(
            "A script for classifier %s already exists in the scriptorium%s. Do you want to replace it?",
            classifier, gameName.empty() ? gameName : " of " + gameName);
        const long buttons = hasSeveral ? wxYES_NO | wxCANCEL : wxYES_NO;
        const int answer = wxMessageBox(question, "Replace Script", buttons | wxICON_QUESTION, parent);
        isCancelled = answer == wxCANCEL;
        return answer == wxYES;
    };
}

// The document remembers what the game had and what it has now.
void InjectAndRemember(ScriptInjector& injector, const NamedGame& game, const CosScriptBlock& script,
                       const wxWeakRef<CaosEditorPanel>& editor) {
    const ScriptOfGame place{game.version, script};
    const bool isFirst = editor && !editor->versions.GetStart(place);
    const ScriptInjection injection = injector.Inject(script, isFirst);
    if (!editor || script.kind != CosScriptKind::Event) return;
    if (isFirst && injection.before) editor->versions.SetStart(place, StoredScript(*injection.before));
    if (injection.mayBeThere) editor->versions.ScriptInjected(place, script.text);
    // One that hangs or ends meanwhile is meant all the same.
    if (injection.mayBeThere || injector.GameIsLost()) editor->BindToGame(game);
}

} // namespace

bool AppController::IsActiveTextCurrent() {
    const wxWeakRef<CaosEditorPanel> editor(frame->GetActiveCaosEditor());
    if (!editor) return true;
    const ScriptOrigin& origin = editor->GetOrigin();
    if (!frame->AskAboutChanges(origin.owner ? origin.owner->OwnerPath() : origin.path)) return false;
    return editor && editor == frame->GetActiveCaosEditor(); // the reload of an agent closes its tabs
}

// Whether the active script is free of mistakes and the game that it is meant for is there to take it.
bool AppController::PrepareToInject() {
    // Another document can come to the front while a question stands or a message tells of warnings.
    const wxWeakRef<CaosEditorPanel> editor(frame->GetActiveCaosEditor());
    if (!game.documents.SettleGameOf(*editor) || editor != frame->GetActiveCaosEditor()) {
        ShowToast("Nothing was injected.");
        FocusEditor();
        return false;
    }
    // Only who is told of warnings looks for them in Error Output. For others it would come up for nothing.
    const Preferences& preferences = CurrentPreferences();
    const int findings = CheckSyntax(preferences.errorBeep || preferences.errorPopup);
    const bool mayGo = editor && findings != 2;
    if (mayGo) TurnToGameOf(*frame, *editor); // which ends another game's connection
    if (!mayGo || !game.EnsureChosenGame("Nothing was injected.")) {
        if (!editor) ShowToast("Nothing was injected.");
        FocusEditor();
        return false;
    }
    game.documents.KeepGameOf(*editor);
    if (findings == 0) frame->ClearErrorOutput();
    return true;
}

// The window stands still while it waits for the game. What is pressed meanwhile must not run a script again.
void AppController::InjectOnce(const std::function<void()>& inject) {
    if (isInjecting) return;
    isInjecting = true;
    // Or the next command would land in the script.
    const KeepsPrompt keepsPrompt(*frame);
    if (toast) toast->Close(); // it would tell of this injection what came of the last one
    if (IsActiveTextCurrent()) {
        const wxBusyCursor busy;
        inject();
    } else {
        ShowToast("Nothing was injected.");
    }
    // The keys that wait are handled first.
    wxTheApp->CallAfter(lifetime.Guard([this] { isInjecting = false; }));
}

void AppController::InjectScripts(bool install, bool events, bool remove) {
    // The document may be closed while a question is open.
    const wxWeakRef<CaosEditorPanel> editor(frame->GetActiveCaosEditor());
    if (!editor) return;
    const wxString title = editor->GetCaption();
    const wxString shown = GetCodeText(*editor->control);
    wxString text = shown;
    if (editor->IsRemoveScript() && !HasScriptHeader(text.utf8_string())) text.Prepend("rscr\n");
    if (!PrepareToInject()) return;

    std::vector<CosScriptBlock> scripts;
    if (const wxString reason = ReadScripts(text, events, scripts); !reason.empty()) {
        frame->ReportError("[" + title + "]: " + reason + TellUnsupportedLine(shown));
        return FocusEditor();
    }

    std::erase_if(scripts, [&](const CosScriptBlock& script) {
        return !(script.kind == CosScriptKind::Install ? install
                 : script.kind == CosScriptKind::Event ? events
                                                       : remove);
    });
    bool isCancelled = false;
    const NamedGame target = frame->GetGame(); // a question leaves time to turn to another one
    const wxString gameName = game.NameAmongOthers();
    ScriptInjector injector(
        frame->GetGameConnection(), title,
        ReplaceQuestion(frame->GetFrameWindow(), gameName, scripts.size() > 1, isCancelled));
    for (const CosScriptBlock& script : scripts)
        if (!isCancelled) InjectAndRemember(injector, target, script, editor);

    ShowReplies(*frame, injector.replies);
    for (const wxString& error : injector.errors)
        frame->ReportError(error);
    game.ReportReason(injector.FailureReason());
    if (injector.errors.empty()) ShowToast(BehindGame(gameName, injector.Summary()));
    if (injector.HasChangedScripts()) FollowScriptChanges();
    FocusEditor();
}

// Neither the Scriptorium nor a search goes on with what the game had before.
void AppController::FollowScriptChanges() {
    frame->GameScriptsChanged();
    // A game that is lost keeps its connection: until the user asks for another one, no script goes
    // elsewhere.
    if (frame->GetGameConnection().HasAnswered()) RefreshConnection(true);
}

void AppController::InjectScript() {
    const CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    const wxString title = editor->GetCaption();
    const wxString text = GetCodeText(*editor->control);
    // As one line, the code of an event script would run at once instead of being installed.
    const std::string code = text.utf8_string();
    if (HasScriptHeader(code)) {
        // Whoever has written nothing but removal code wants to run it.
        const bool onlyRemoves = std::ranges::all_of(ScriptsToInject(code), [](const CosScriptBlock& script) {
            return script.kind == CosScriptKind::Remove;
        });
        return InjectScripts(!onlyRemoves, !onlyRemoves, onlyRemoves);
    }
    if (!PrepareToInject()) return;

    const wxString origin = "[" + title + "]: ";
    GameConnection& connection = frame->GetGameConnection();
    std::string line;
    std::string reply;
    int resultCode = 0;
    if (const wxString reason = EncodeForGame(CAOSFormatter::ToSingleLine(text), line); !reason.empty()) {
        frame->ReportError(origin + reason);
    } else if (line.empty()) {
        frame->ReportError(origin + "No script sections found.");
    } else if (!connection.Execute(line, reply, resultCode)) {
        frame->ReportError(origin + "Communication error with game engine.");
        game.ReportReason(connection.FailureReason());
    } else if (resultCode != 0) {
        frame->ReportError(origin + wxString::Format("Error %d: %s", resultCode, DecodeCreaturesText(reply)));
    } else {
        if (!reply.empty()) ShowReplies(*frame, {origin + DecodeCreaturesText(reply)});
        ShowToast(BehindGame(game.NameAmongOthers(), "Script injected."));
    }
    if (ChangesScripts(line)) FollowScriptChanges();
    FocusEditor();
}
