/*
 * Writes the document to a file and asks what has to be asked before saving or closing. WriteFile
 * saves a copy that includes the unsaved tab texts, and the tabs and the modified state follow
 * only after the write has succeeded. An agent that uses an Orvane feature is redirected to the
 * .oeagent extension, so the file written can differ from the one requested. ConfirmClose deals
 * with the document and tabs first and with unapplied PRAY source second.
 */
#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/OrvaneFeatures.h"
#include "agenteditor/PraySourcePage.h"
#include "app/FileBytes.h"
#include "formats/AgentDocumentFile.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"

namespace {

wxString FileName(const wxString& path) {
    return wxFileName(path).GetFullName();
}

// It can be a slip, such as a name with a letter too many.
wxString NameReason(const wxString& feature) {
    return " The first reason is " + feature + ".";
}

// The edition's extension can lead to another file than the one that the user named.
bool ConfirmReplaceOrvaneFile(wxWindow* parent, const wxString& requested, const wxString& target,
                              const wxString& feature) {
    // There is nothing to ask when the name stayed the same or the new name is still free. If the
    // user chose ball.agent and ball.oeagent exists, the question is needed, since the user never
    // named that second file.
    if (target == requested || !wxFileExists(target)) return true;
    const wxString question = wxString::Format(
        "This agent needs the .oeagent extension, so it will be saved as %s instead of %s.%s\n\n%s already "
        "exists. Do you want to replace it?",
        FileName(target), FileName(requested), NameReason(feature), FileName(target));
    return wxMessageBox(question, "Replace OE Agent?", wxYES_NO | wxNO_DEFAULT | wxICON_EXCLAMATION,
                        parent) == wxYES;
}

// `removed` must be true only if the requested file was really deleted, as the report says so.
void ReportSavedAsOrvane(wxWindow* parent, const wxString& requested, const wxString& saved,
                         const wxString& feature, bool removed) {
    wxString report = "Saved as " + FileName(saved) +
                      ". This agent uses Orvane Edition features, which require the .oeagent extension." +
                      NameReason(feature) + "\n\nRequested filename was " + FileName(requested) + ".";
    if (removed) report += "\n\nThe original " + FileName(requested) + " was removed.";
    wxMessageBox(report, "Saved as OE Agent", wxOK | wxICON_INFORMATION, parent);
}

// A new document closes with a shorter choice than "Save As..." has.
const char* FileTypes(bool isSeaMonkeys, bool isClosing) {
    if (isClosing)
        return isSeaMonkeys ? "Sea-Monkeys Agent (*.seamonkeys)|*.seamonkeys|All Files (*.*)|*.*"
                            : "Agent Files (*.agent;*.agents;*.oeagent)|*.agent;*.agents;*.oeagent"
                              "|PRAY File (*.pray)|*.pray|All Files (*.*)|*.*";
    return isSeaMonkeys
               ? "Sea-Monkeys Agent (*.seamonkeys)|*.seamonkeys|Agent (*.agent)|*.agent"
                 "|Agents Bundle (*.agents)|*.agents|PRAY File (*.pray)|*.pray|All Files (*.*)|*.*"
               : "Agent (*.agent)|*.agent|Agents Bundle (*.agents)|*.agents|OE Agent (*.oeagent)|*.oeagent"
                 "|PRAY File (*.pray)|*.pray|Sea-Monkeys Agent (*.seamonkeys)|*.seamonkeys"
                 "|All Files (*.*)|*.*";
}

} // namespace

// False means that the document and its tabs count as unsaved as before. `replacesOldFile` allows
// the file under the requested name to be deleted when the agent went to another one.
bool AgentEditorPanel::WriteFile(const wxString& requested, bool replacesOldFile, wxString& error) {
    AgentDocument current;
    if (!CopyWithTabTexts(current, error)) return false;
    // An empty feature means that any extension will do, and the requested path is used unchanged.
    const wxString feature = FindOrvaneFeature(current, GetVersionOr(frame.GetGameVersion()), GetSyntax({}));
    const wxString target = feature.empty() ? requested : ForceOrvaneExtension(requested);
    // A No to the replacement puts no text into `error`: the user made that choice and needs no
    // reason.
    if (!ConfirmReplaceOrvaneFile(this, requested, target, feature) || !MayWriteTo(requested)) return false;
    const auto write = [&] { return SaveAgentDocument(target, current, error); };
    if (!file.Write(frame, target, write, error)) return false;
    // The old file goes only after the new one has been written. The deletion stands last in the
    // chain, so it is not reached unless all conditions hold, and the result is true only if it
    // worked.
    const bool removed = replacesOldFile && target != requested && wxFileExists(requested) &&
                         MayReplace(requested) && wxRemoveFile(requested);
    tabs.StoreUnsaved(error); // the file has these texts now
    WasSaved();
    GetSourcePage().DocumentSaved();
    if (target != requested) ReportSavedAsOrvane(this, requested, target, feature, removed);
    return true;
}

// A document without a file is offered a name whose extension fits its kind; otherwise the dialog
// starts from the present path. An empty path means that no file was chosen, and gives false
// without a report.
bool AgentEditorPanel::ChooseFileAndSave(bool isClosing) {
    const bool isSeaMonkeys = IsSeaMonkeysDocument(document);
    const wxString untitled = isSeaMonkeys ? "Untitled.seamonkeys" : "Untitled.agent";
    const wxFileName proposal(file.path.empty() ? untitled : file.path);
    const wxString path =
        ChooseFileToSave(frame.GetFrameWindow(), {"Save Agent As", FileTypes(isSeaMonkeys, isClosing),
                                                  proposal.GetPath(), proposal.GetFullName()});
    wxString error;
    return !path.empty() && ReportSaved(SaveAs(path, error), error);
}

wxString AgentEditorPanel::GetCloseQuestion() const {
    return wxString::Format("Save changes to '%s' before closing?", GetFileName("Untitled Agent"));
}

// Saving the document does not apply the edited PRAY source, so those edits need a second question
// even after a successful save.
bool AgentEditorPanel::ConfirmClose() {
    if (HasUnsavedChanges() && !DocumentPanel::ConfirmClose()) return false;
    if (!GetSourcePage().IsEdited()) return true;
    // The page is brought up first, so that the user sees which edits would be lost. No is the
    // default answer.
    ShowPraySource();
    const wxString question =
        wxString::Format("The edited PRAY source of '%s' has not been applied. Close it and lose the edits?",
                         GetFileName("Untitled Agent"));
    return wxMessageBox(question, "Unsaved Changes", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION,
                        frame.GetFrameWindow()) == wxYES;
}
