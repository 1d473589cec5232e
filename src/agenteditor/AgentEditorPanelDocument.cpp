#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "app/Fail.h"
#include "formats/AgentDocumentFile.h"
#include "safety/Autosave.h"
#include "window/IAppFrame.h"

namespace {

wxString FileName(const wxString& path) {
    return wxFileName(path).GetFullName();
}

} // namespace

bool AgentEditorPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    const FileState state = ReadFileState(path);
    AgentDocument loaded;
    if (!LoadAgentDocument(path, loaded, error)) return false;
    document = std::move(loaded);
    filePath = path;
    fileState = state;
    RebuildTree();
    UpdateTitle();
    return true;
}

bool AgentEditorPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    if (!LoadFile(Autosave::ContentPath(copy.basePath), error)) return false;
    filePath = copy.documentPath;
    fileState.reset();
    if (!filePath.empty()) fileState = StateKnownToCopy(copy);
    recovery.TakeOver(copy.basePath);
    MarkModified();
    return true;
}

GameVersion AgentEditorPanel::GetGameFor(GameVersion current) const {
    if (IsSeaMonkeysDocument(document)) return GameVersion::SM;
    return IsC3Era(current) ? current : GameVersion::C3;
}

wxString AgentEditorPanel::GetName() const {
    return filePath.empty() ? wxString("Untitled Agent") : FileName(filePath);
}

wxString AgentEditorPanel::GetDocumentTitle() const {
    return GetName() + (IsModified() ? " *" : "");
}

void AgentEditorPanel::UpdateTitle() {
    frame.SetDocumentTitle(this, GetDocumentTitle());
}

std::vector<DocumentFile> AgentEditorPanel::GetFiles() const {
    if (filePath.empty()) return {};
    return {{filePath, fileState}};
}

void AgentEditorPanel::CameToFront() {
    frame.SetCaretStatus(0, 0);
    frame.SetSecondaryStatus(filePath);
    RefreshPage();
}

void AgentEditorPanel::MarkModified() {
    document.modified = true;
    UnsavedWorkChanged();
}

void AgentEditorPanel::UnsavedWorkChanged() {
    UpdateTitle();
    if (IsModified())
        recovery.Changed();
    else
        recovery.Saved();
}

// The document itself gets the text of a tab only when that is saved: the user can still drop it.
bool AgentEditorPanel::CopyWithTabTexts(AgentDocument& copy, wxString& error) {
    if (!CompressFiles(document, error)) return false; // once for all copies
    copy = document;
    const auto store = [&](const NodeKey& key, const wxString& text, wxString& reason) {
        return StoreAgentText(copy, key, text, reason) != StoreResult::Refused;
    };
    return tabs.StoreUnsaved(store, error);
}

wxString AgentEditorPanel::WriteRecoveryCopy() {
    const wxLogNull silent;
    wxString error;
    AgentDocument current;
    CopyWithTabTexts(current, error); // a text that the games cannot store must not keep all others out
    std::vector<std::uint8_t> bytes;
    if (!SerializeAgentDocument(std::move(current), bytes, error)) return {};
    const wxString base =
        filePath.empty() ? Autosave::PathForUntitledAgent(number) : Autosave::PathForAgent(filePath);
    return Autosave::WriteBinary(base, bytes, filePath, GetName(), "Agent") ? base : wxString();
}

bool AgentEditorPanel::Reload(wxString& error) {
    if (filePath.empty()) return Fail(error, "Cannot reload: no filename");
    const wxLogNull silent;
    const FileState state = ReadFileState(filePath);
    AgentDocument loaded;
    if (!LoadAgentDocument(filePath, loaded, error)) return false;
    tabs.CloseAll();
    document = std::move(loaded);
    fileState = state;
    RebuildTree();
    UnsavedWorkChanged();
    return true;
}

void AgentEditorPanel::Reload(bool ask) {
    wxWindow* parent = frame.GetFrameWindow();
    if (filePath.empty()) return frame.ReportError("Cannot reload: agent has not been saved to disk.");
    const char* question = "The current agent has unsaved changes. Reload from disk and discard changes?";
    if (ask && IsModified() &&
        wxMessageBox(question, "Reload from Disk", wxYES_NO | wxICON_QUESTION, parent) != wxYES)
        return;
    wxString error;
    if (!Reload(error)) wxMessageBox(error, "Reload Failed", wxOK | wxICON_ERROR, parent);
}
