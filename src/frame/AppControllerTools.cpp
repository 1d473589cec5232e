/*
 * Checks the syntax of the active script and generates the script that removes its agent. Findings
 * of a check go line by line to the error output, followed by a summary and, if the preferences
 * ask for them, a beep and a message box. Generation has two ways: a free script gets the removal
 * at the end of its own text, while a script of an open agent or COB gets it in a separate script
 * of that document. Reasons against it are looked for first, so a refusal changes nothing.
 */
#include "frame/AppController.h"

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "caos/CAOSFileCheck.h"
#include "caos/RemoveScriptCheck.h"
#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"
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
            finding.line + finding.isMendedBelow);
}

// Why the removal of the script's agent has no place; empty when it has one.
wxString RefusalToGenerate(const CaosEditorPanel& editor) {
    const ScriptOrigin& origin = editor.GetOrigin();
    // A script that belongs to no document can take the removal into its own text, so nothing is
    // refused.
    if (!origin.BelongsToDocument()) return {};
    // Stands before the question about the owner, so a Creatures 1 script is refused even when its
    // document is open.
    if (editor.GetGameVersion() == GameVersion::C1)
        return "A Creatures 1 COB can't hold a remove script. Nothing was changed.\n\n"
               "To make a remover, copy all scripts of the COB into a new script. There, choose File > Game "
               "Syntax > Creatures 1, then Tools > Generate Removal Script. Copy what follows \"rscr\" into "
               "an install script of a new COB (File > New COB), and save that COB as an .rcb file.";
    if (origin.owner) return {};
    return "This tab holds a single script of '" + wxFileName(origin.path).GetFullName() +
           "'. To generate the remove script of its agent, open the file itself and a script there. Nothing "
           "was changed.";
}

// False when there is nothing to remove.
bool GenerateRemovalSection(CaosEditorPanel& editor) {
    wxStyledTextCtrl& control = *editor.control;
    // The result says where the replaced part starts, what to put there and where to show the
    // section. Without a result the text stays untouched.
    const auto script =
        GenerateRemovalScript(GetCodeBytes(control), editor.GetSyntax(), CurrentPreferences().tabWidth);
    if (!script) return false;
    // Joins the edit into one step, so that a single undo takes it back.
    const UndoStep step(control);
    // Everything from the start up to the end of the text is replaced. Positions and lengths count
    // bytes, not characters, which is why the raw form is used.
    control.SetTargetRange(static_cast<int>(script->start), control.GetLength());
    control.ReplaceTargetRaw(script->text.data(), static_cast<int>(script->text.size()));
    const int section = static_cast<int>(script->section);
    ShowRange(control, section, section);
    return true;
}

// The same for a script of an open agent or COB, where the removal is a script of its own.
bool GenerateRemoveScript(const CaosEditorPanel& tab) {
    // The tab must have an owner; the caller takes this way only after HasOwner.
    IScriptOwner& document = *tab.GetOrigin().owner;
    const std::string code = GenerateRemovalCode(document.GetInstallingScripts(tab), tab.GetSyntax(),
                                                 CurrentPreferences().tabWidth);
    // Asked before OpenRemoveScript, so that no remove script is opened when there is nothing to
    // put in it.
    if (code.empty()) return false;
    wxStyledTextCtrl& control = *document.OpenRemoveScript(tab)->control;
    // Equal code is not set again, which would be an edit without a change.
    if (GetCodeBytes(control) != code) SetCodeText(control, wxString::FromUTF8(code));
    ShowRange(control, 0, 0);
    return true;
}

} // namespace

// Returns 0 when there is nothing to tell, 1 for warnings alone, and 2 for errors or when no
// editor is active. With tellsMereWarnings off, warnings alone count as 0 and are not listed, but
// they still appear beside errors.
int AppController::CheckSyntax(bool tellsMereWarnings) {
    const CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return 2;
    // Old findings go even when the check turns out clean, so the output never mixes two runs.
    frame->ClearErrorOutput();
    const std::string text = GetCodeBytes(*editor->control);
    const auto errors = CheckCaosFile(text, editor->GetSyntax(), editor->GetGameVersion());
    auto warnings = CheckRemoveScript(text);
    // Warnings of the same line keep the order in which they were found.
    std::ranges::stable_sort(warnings, {}, &CAOSDiagnostic::line);
    if (errors.empty() && (warnings.empty() || !tellsMereWarnings)) return 0;

    const wxString title = editor->GetCaption();
    frame->AppendError(wxString::Format("Checking '%s'...", title));
    if (!errors.empty()) {
        frame->AppendError("Syntax errors:");
        ListFindings(*frame, errors, editor->documentId);
        if (!warnings.empty()) frame->AppendError("");
    }
    if (!warnings.empty()) {
        frame->AppendError("Remove script warnings:");
        ListFindings(*frame, warnings, editor->documentId);
    }
    const wxString errorCount = CountText(errors.size(), "syntax error");
    const wxString warningCount = CountText(warnings.size(), "remove script warning");
    // Without errors there must be warnings, or the method would have returned above. Two errors
    // and one warning read "Found 2 syntax errors and 1 remove script warning."
    if (errors.empty())
        frame->ReportError("No syntax errors. Found " + warningCount + ".");
    else
        frame->ReportError("Found " + errorCount + (warnings.empty() ? "" : " and " + warningCount) + ".");

    if (CurrentPreferences().errorBeep) wxBell();
    if (CurrentPreferences().errorPopup)
        wxMessageBox(wxString::Format("%s found in '%s'.", errors.empty() ? warningCount : errorCount, title),
                     "Syntax Check", wxOK | wxICON_WARNING, frame->GetFrameWindow());
    return errors.empty() ? 1 : 2;
}

void AppController::RunSyntaxCheck() {
    const CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    // On 0 the check has cleared the output and written nothing, so the good news is written here.
    // In the other cases it has reported by itself.
    if (CheckSyntax() == 0) {
        frame->AppendError(wxString::Format("Checking '%s'...", editor->GetCaption()));
        frame->ReportError("No syntax errors found.");
    }
    FocusEditor();
}

void AppController::GenerateRemovalScript() {
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    const auto tell = [this](const wxString& text) {
        wxMessageBox(text, "Generate Removal Script", wxOK | wxICON_INFORMATION, frame->GetFrameWindow());
    };
    // Must precede the generation, which relies on the cases that are turned away here.
    const wxString refusal = RefusalToGenerate(*editor);
    if (!refusal.empty()) return tell(refusal);
    const bool isInDocument = editor->HasOwner();
    const bool isGenerated = isInDocument ? GenerateRemoveScript(*editor) : GenerateRemovalSection(*editor);
    if (isGenerated) return;
    tell(
        wxString::Format("No event scripts (scrp) or agent-creation commands found in %s. Nothing to remove.",
                         isInDocument ? "the scripts of this agent" : "the active editor"));
}
