#include "frame/AppController.h"

#include <wx/display.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFileCheck.h"
#include "caos/CAOSFormatter.h"
#include "caos/RemoveScriptCheck.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "frame/FadingToast.h"
#include "frame/IAppFrame.h"
#include "frame/InjectText.h"
#include "frame/RemovalScriptGenerator.h"
#include "frame/ScriptInjector.h"
#include "window/CodeText.h"

namespace {

constexpr int roomForToast = 40;

// "2 syntax errors"
wxString CountText(std::size_t count, const char* noun) {
    return wxString::Format("%zu %s%s", count, noun, count == 1 ? "" : "s");
}

void ListFindings(IAppFrame& frame, const std::vector<CAOSDiagnostic>& findings, int documentId) {
    for (const CAOSDiagnostic& finding : findings)
        frame.AppendErrorAtLine(
            wxString::Format("Line %d: %s", finding.line, wxString::FromUTF8(finding.message)), documentId,
            finding.line);
}

void FocusEditor(IAppFrame& frame) {
    if (CaosEditorPanel* editor = frame.GetActiveCaosEditor()) editor->control->SetFocus();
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

// Nothing when the user does not want to be asked.
ScriptInjector::MayReplace ReplaceQuestion(wxWindow* parent) {
    if (!CurrentPreferences().confirmReplaceScript) return {};
    return [parent](const std::string& classifier) {
        const wxString question = wxString::Format(
            "A script for classifier %s already exists in the scriptorium. Do you want to replace it?",
            classifier);
        return wxMessageBox(question, "Replace Script", wxYES_NO | wxICON_QUESTION, parent) == wxYES;
    };
}

} // namespace

int AppController::CheckSyntax() {
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return 2;
    owner->ClearErrorOutput();
    const std::string text = GetCodeBytes(*editor->control);
    const auto errors = CheckCaosFile(text, owner->GetSyntax(), owner->GetGameVersion());
    auto warnings = CheckRemoveScript(text);
    std::ranges::stable_sort(warnings, {}, &CAOSDiagnostic::line);
    if (errors.empty() && warnings.empty()) return 0;

    const wxString title = editor->title;
    owner->AppendError(wxString::Format("Checking '%s'...", title));
    if (!errors.empty()) {
        owner->AppendError("Syntax errors:");
        ListFindings(*owner, errors, editor->documentId);
        if (!warnings.empty()) owner->AppendError("");
    }
    if (!warnings.empty()) {
        owner->AppendError("Remove script warnings:");
        ListFindings(*owner, warnings, editor->documentId);
    }
    const wxString errorCount = CountText(errors.size(), "syntax error");
    const wxString warningCount = CountText(warnings.size(), "remove script warning");
    if (errors.empty())
        owner->ReportError("No syntax errors. Found " + warningCount + ".");
    else
        owner->ReportError("Found " + errorCount + (warnings.empty() ? "" : " and " + warningCount) + ".");

    if (CurrentPreferences().errorBeep) wxBell();
    if (CurrentPreferences().errorPopup)
        wxMessageBox(wxString::Format("%s found in '%s'.", errors.empty() ? warningCount : errorCount, title),
                     "Syntax Check", wxOK | wxICON_WARNING, owner->GetFrameWindow());
    return errors.empty() ? 1 : 2;
}

void AppController::RunSyntaxCheck() {
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    if (CheckSyntax() == 0) {
        owner->AppendError(wxString::Format("Checking '%s'...", editor->title));
        owner->ReportError("No syntax errors found.");
    }
    FocusEditor(*owner);
}

// Whether the active script is free of mistakes and the game that it is meant for is there to take it.
bool AppController::PrepareToInject() {
    const GameVersion chosenGame = owner->GetGameVersion();
    if (CheckSyntax() == 2) {
        FocusEditor(*owner);
        return false;
    }
    if (!EnsureConnected(true)) return false;
    owner->ClearErrorOutput();
    // Connecting turns the window to the game that answers, which is not always the chosen one.
    const GameVersion answeringGame = owner->GetGameVersion();
    if (answeringGame == chosenGame) return true;
    owner->ReportError(wxString::Format("%s is running, not %s. Nothing was injected.",
                                        GameDisplayName(answeringGame), GameDisplayName(chosenGame)));
    FocusEditor(*owner);
    return false;
}

void AppController::InjectScripts(bool install, bool events, bool remove) {
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    // The document may be closed while a question is open.
    const wxString title = editor->title;
    const wxString text = GetCodeText(*editor->control);
    if (!PrepareToInject()) return;

    std::vector<CosScriptBlock> scripts;
    if (const wxString reason = ReadScripts(text, events, scripts); !reason.empty()) {
        owner->ReportError("[" + title + "]: " + reason);
        return FocusEditor(*owner);
    }

    const auto isChosen = [&](CosScriptKind kind) {
        return kind == CosScriptKind::Install ? install : kind == CosScriptKind::Event ? events : remove;
    };
    ScriptInjector injector(owner->GetGameConnection(), title, ReplaceQuestion(owner->GetFrameWindow()));
    for (const CosScriptBlock& script : scripts)
        if (isChosen(script.kind)) injector.Inject(script);

    ShowReplies(*owner, injector.replies);
    for (const wxString& error : injector.errors)
        owner->ReportError(error);
    ReportReason(injector.FailureReason());
    if (injector.errors.empty()) ShowToast(injector.Summary());
    // A game that is lost keeps its connection: until the user asks for another one, no script goes
    // elsewhere.
    const bool gameRuns = !injector.GameIsLost() && owner->GetGameConnection().IsAnswering();
    ShowConnection(gameRuns);
    const bool showsFile = owner->IsScriptoriumBootstrapMode() || owner->IsScriptoriumDetached();
    if (gameRuns && !showsFile && injector.HasInjected(CosScriptKind::Event)) RefreshConnection();
    FocusEditor(*owner);
}

void AppController::InjectScript() {
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    const wxString title = editor->title;
    const wxString text = GetCodeText(*editor->control);
    // As one line, the code of an event script would run at once instead of being installed.
    if (HasScriptHeader(text.utf8_string())) return InjectScripts(true, true, false);
    if (!PrepareToInject()) return;

    const wxString origin = "[" + title + "]: ";
    GameConnection& connection = owner->GetGameConnection();
    std::string line;
    std::string reply;
    int resultCode = 0;
    if (const wxString reason = EncodeForGame(CAOSFormatter::ToSingleLine(text), line); !reason.empty()) {
        owner->ReportError(origin + reason);
    } else if (line.empty()) {
        owner->ReportError(origin + "No script sections found.");
    } else if (!connection.Execute(line, reply, resultCode)) {
        owner->ReportError(origin + "Communication error with game engine.");
        ReportReason(connection.FailureReason());
    } else if (resultCode != 0) {
        owner->ReportError(origin + wxString::Format("Error %d: %s", resultCode, DecodeCreaturesText(reply)));
    } else {
        if (!reply.empty()) ShowReplies(*owner, {origin + DecodeCreaturesText(reply)});
        ShowToast("Script injected.");
    }
    ShowConnection(connection.IsAnswering());
    FocusEditor(*owner);
}

void AppController::GenerateRemovalScript() {
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    wxStyledTextCtrl& control = *editor->control;
    const auto script =
        ::GenerateRemovalScript(GetCodeBytes(control), owner->GetSyntax(), CurrentPreferences().tabWidth);
    if (!script) {
        wxMessageBox("No event scripts (scrp) or agent-creation commands found in the active editor. Nothing "
                     "to remove.",
                     "Generate Removal Script", wxOK | wxICON_INFORMATION, owner->GetFrameWindow());
        return;
    }
    const UndoStep step(control);
    control.SetTargetRange(static_cast<int>(script->start), control.GetLength());
    control.ReplaceTargetRaw(script->text.data(), static_cast<int>(script->text.size()));
}

void AppController::ShowToast(const wxString& text) {
    wxFrame* window = owner->GetFrameWindow();
    if (!window) return;
    if (!toast) toast = new FadingToast(window);

    const wxPoint origin = window->GetClientAreaOrigin();
    const wxPoint clientCorner = window->ClientToScreen(origin + wxPoint(window->GetClientSize().x - 1, 0));
    wxPoint topRight = clientCorner + window->FromDIP(wxPoint(-12, 6));
    if (const wxStatusBar* status = window->GetStatusBar(); status && status->IsShown()) {
        const wxPoint below = status->GetScreenRect().GetBottomRight() + window->FromDIP(wxPoint(-12, 2));
        // Below a window that reaches the end of the screen nobody would see it.
        const int screenEnd = wxDisplay(window).GetClientArea().GetBottom();
        if (below.y + window->FromDIP(roomForToast) <= screenEnd) topRight = below;
    }
    toast->ShowAt(text, topRight.x, topRight.y);
}
