#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/OrvaneFeatures.h"
#include "app/Fail.h"
#include "app/LogCollector.h"
#include "formats/AgentDocumentFile.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"
#include "window/ReplaceQuestion.h"

namespace {

wxString FileName(const wxString& path) {
    return wxFileName(path).GetFullName();
}

// The edition's extension can lead to another file than the one that the user named.
bool ConfirmReplaceOrvaneFile(wxWindow* parent, const wxString& requested, const wxString& target) {
    if (target == requested || !wxFileExists(target)) return true;
    const wxString question = wxString::Format(
        "This agent needs the .oeagent extension, so it will be saved as %s instead of %s.\n\n%s already "
        "exists. Do you want to replace it?",
        FileName(target), FileName(requested), FileName(target));
    return wxMessageBox(question, "Replace OE Agent?", wxYES_NO | wxNO_DEFAULT | wxICON_EXCLAMATION,
                        parent) == wxYES;
}

void ReportSavedAsOrvane(wxWindow* parent, const wxString& requested, const wxString& saved, bool removed) {
    wxString report = "Saved as " + FileName(saved) +
                      ". This agent uses Orvane Edition features, which require the .oeagent extension.\n\n"
                      "Requested filename was " +
                      FileName(requested) + ".";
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

bool AgentEditorPanel::Save(wxString& error) {
    if (filePath.empty()) return Fail(error, "No filename set");
    return WriteFile(filePath, true, error);
}

bool AgentEditorPanel::SaveAs(const wxString& path, wxString& error) {
    if (path.empty()) return Fail(error, "No filename provided");
    return WriteFile(path, false, error);
}

bool AgentEditorPanel::WriteFile(wxString requested, bool replacesOldFile, wxString& error) {
    AgentDocument current;
    if (!CopyWithTabTexts(current, error)) return false;
    const bool usesEdition = UsesOrvaneFeatures(current, frame.GetGameVersion(), frame.GetSyntax());
    const wxString target = usesEdition ? ForceOrvaneExtension(requested) : requested;
    if (!ConfirmReplaceOrvaneFile(this, requested, target)) return false;
    if (requested == filePath && !MayReplaceFile(frame.GetFrameWindow(), GetName(), filePath, fileState))
        return false;
    {
        const LogCollector log;
        if (!SaveAgentDocument(target, std::move(current), error)) {
            error += log.messages;
            return false;
        }
    }
    frame.WatchFile(target);
    const bool removed =
        replacesOldFile && target != requested && wxFileExists(requested) && wxRemoveFile(requested);
    tabs.StoreUnsaved(error); // the file has these texts now
    filePath = target;
    fileState = ReadFileState(target);
    document.modified = false;
    tabs.MarkSaved();
    tabs.UpdateTitles();
    UnsavedWorkChanged();
    if (target != requested) ReportSavedAsOrvane(this, requested, target, removed);
    return true;
}

// Without an error text the user said no, and knows.
bool AgentEditorPanel::ReportSaved(bool saved, const wxString& error) {
    if (!saved && !error.empty())
        wxMessageBox(error, "Save Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
    return saved;
}

void AgentEditorPanel::Save(bool mayAskForFile) {
    if (filePath.empty()) {
        if (mayAskForFile) SaveAs();
        return;
    }
    wxString error;
    ReportSaved(Save(error), error);
}

void AgentEditorPanel::SaveAs() {
    SaveAsChosen(false);
}

bool AgentEditorPanel::SaveAsChosen(bool isClosing) {
    const bool isSeaMonkeys = IsSeaMonkeysDocument(document);
    const wxString untitled = isSeaMonkeys ? "Untitled.seamonkeys" : "Untitled.agent";
    const wxFileName file(filePath.empty() ? untitled : filePath);
    const wxString path =
        ChooseFileToSave(frame.GetFrameWindow(), {"Save Agent As", FileTypes(isSeaMonkeys, isClosing),
                                                  file.GetPath(), file.GetFullName()});
    wxString error;
    return !path.empty() && ReportSaved(SaveAs(path, error), error);
}

bool AgentEditorPanel::ConfirmClose() {
    if (!IsModified()) return true;
    const wxString question = wxString::Format("Save changes to '%s' before closing?",
                                               filePath.empty() ? GetDocumentTitle() : GetName());
    const int answer = wxMessageBox(question, "Unsaved Changes", wxYES_NO | wxCANCEL | wxICON_QUESTION,
                                    frame.GetFrameWindow());
    if (answer != wxYES) return answer == wxNO;
    if (filePath.empty()) return SaveAsChosen(true);
    wxString error;
    return ReportSaved(Save(error), error);
}
