#include "editor/DocumentPanel.h"

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/Fail.h"
#include "safety/Autosave.h"
#include "window/IAppFrame.h"
#include "window/ReloadFromDisk.h"
#include "window/ReplaceQuestion.h"

DocumentPanel::DocumentPanel(wxWindow* parent, IAppFrame& frame, int number, const char* kind)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE),
      frame(frame), number(number), tabs(frame, *this), kind(kind),
      recovery([this] { return WriteRecoveryCopy(); },
               [&frame](const wxString& message) { frame.AppendError(message); }) {}

bool DocumentPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    const FileState state = ReadFileState(path);
    if (!ReadFile(path, error)) return false;
    tabs.CloseAll();
    filePath = path;
    fileState = state;
    SetChanged(false);
    RebuildTree();
    UnsavedWorkChanged();
    return true;
}

bool DocumentPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    if (!LoadFile(Autosave::ContentPath(copy.basePath), error)) return false;
    filePath = copy.documentPath;
    fileState.reset();
    if (!filePath.empty()) fileState = StateKnownToCopy(copy);
    recovery.TakeOver(copy.basePath);
    MarkModified();
    return true;
}

std::vector<DocumentFile> DocumentPanel::GetFiles() const {
    if (filePath.empty()) return {};
    return {{filePath, fileState}};
}

wxString DocumentPanel::GetFileName(const wxString& otherwise) const {
    return filePath.empty() ? otherwise : wxFileName(filePath).GetFullName();
}

void DocumentPanel::CameToFront() {
    frame.SetCaretStatus(0, 0);
    frame.SetSecondaryStatus(filePath);
    RefreshPage();
}

void DocumentPanel::MarkModified() {
    SetChanged(true);
    UnsavedWorkChanged();
}

void DocumentPanel::UnsavedWorkChanged() {
    frame.SetDocumentTitle(this, GetDocumentTitle());
    if (IsModified())
        recovery.Changed();
    else
        recovery.Saved();
}

void DocumentPanel::TabClosed() {
    UnsavedWorkChanged();
    RefreshPage();
}

bool DocumentPanel::Save(wxString& error) {
    if (filePath.empty()) return Fail(error, "No filename set");
    return WriteFile(wxString(filePath), true, error); // the path can change
}

bool DocumentPanel::SaveAs(const wxString& path, wxString& error) {
    if (path.empty()) return Fail(error, "No filename provided");
    return WriteFile(path, false, error);
}

bool DocumentPanel::MayWriteTo(const wxString& path) {
    return path != filePath ||
           MayReplaceFile(frame.GetFrameWindow(), wxFileName(path).GetFullName(), path, fileState);
}

void DocumentPanel::WasSaved(const wxString& path) {
    frame.WatchFile(path);
    filePath = path;
    fileState = ReadFileState(path);
    recovery.Saved(); // the copy is older than the file now
    SetChanged(false);
    tabs.MarkSaved();
    tabs.UpdateTitles();
    UnsavedWorkChanged();
}

// Without an error text the user said no, and knows.
bool DocumentPanel::ReportSaved(bool saved, const wxString& error) {
    if (!saved && !error.empty())
        wxMessageBox(error, "Save Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
    return saved;
}

void DocumentPanel::Save(bool mayAskForFile) {
    if (filePath.empty()) {
        if (mayAskForFile) SaveAs();
        return;
    }
    wxString error;
    ReportSaved(Save(error), error);
}

bool DocumentPanel::ConfirmClose() {
    if (!IsModified()) return true;
    const int answer = wxMessageBox(GetCloseQuestion(), "Unsaved Changes",
                                    wxYES_NO | wxCANCEL | wxICON_QUESTION, frame.GetFrameWindow());
    if (answer != wxYES) return answer == wxNO;
    if (filePath.empty()) return ChooseFileAndSave(true);
    wxString error;
    return ReportSaved(Save(error), error);
}

bool DocumentPanel::Reload(wxString& error) {
    if (filePath.empty()) return Fail(error, "No filename to reload from");
    return LoadFile(wxString(filePath), error);
}

void DocumentPanel::Reload(bool ask) {
    ReloadFromDisk(frame, *this, kind, ask);
}
