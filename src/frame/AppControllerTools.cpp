#include "frame/AppController.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "caos/CAOSFileCheck.h"
#include "caos/RemoveScriptCheck.h"
#include "editor/CaosEditorPanel.h"
#include "frame/RemovalScriptGenerator.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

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

} // namespace

int AppController::CheckSyntax() {
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return 2;
    owner->ClearErrorOutput();
    const std::string text = GetCodeBytes(*editor->control);
    const auto errors = CheckCaosFile(text, editor->GetSyntax(), editor->GetGame());
    auto warnings = CheckRemoveScript(text);
    std::ranges::stable_sort(warnings, {}, &CAOSDiagnostic::line);
    if (errors.empty() && warnings.empty()) return 0;

    const wxString title = editor->GetCaption();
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
        owner->AppendError(wxString::Format("Checking '%s'...", editor->GetCaption()));
        owner->ReportError("No syntax errors found.");
    }
    FocusEditor();
}

void AppController::GenerateRemovalScript() {
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    wxStyledTextCtrl& control = *editor->control;
    const auto script =
        ::GenerateRemovalScript(GetCodeBytes(control), editor->GetSyntax(), CurrentPreferences().tabWidth);
    if (!script) {
        wxMessageBox("No event scripts (scrp) or agent-creation commands found in the active editor. Nothing "
                     "to remove.",
                     "Generate Removal Script", wxOK | wxICON_INFORMATION, owner->GetFrameWindow());
        return;
    }
    const UndoStep step(control);
    control.SetTargetRange(static_cast<int>(script->start), control.GetLength());
    control.ReplaceTargetRaw(script->text.data(), static_cast<int>(script->text.size()));
    const int section = static_cast<int>(script->start + script->text.find("rscr"));
    ShowRange(control, section, section);
}
