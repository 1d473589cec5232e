/*
 * Carries the shared life of a document: loading, recovering, comparing with the disk, saving,
 * closing and reloading. Derived panels read, serialize and write the bytes, and this code puts
 * those steps in order and keeps `file`, the tabs, the window title and the recovery copy in step.
 * Changes in the document or its tabs run through UnsavedWorkChanged, and a finished write through
 * WasSaved. A text-less failure from a save means that the user declined.
 */
#include "editor/DocumentPanel.h"

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/Autosave.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "editor/CaosEditorPanel.h"
#include "window/DocumentTree.h"
#include "window/IAppFrame.h"
#include "window/MayClose.h"
#include "window/ReloadFromDisk.h"

// The lambdas are only stored here. WriteRecoveryCopy is pure virtual at this level, so `recovery`
// must not call it before the derived constructor has run.
DocumentPanel::DocumentPanel(wxWindow* parent, IAppFrame& frame, int number, const char* kind)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE),
      frame(frame), number(number), tabs(frame, *this),
      recovery([this] { return WriteRecoveryCopy(); },
               [&frame](const wxString& message) { frame.AppendError(message); }),
      kind(kind) {}

void DocumentPanel::SetFocus() {
    // `tree` is null until the derived class makes it, so that has to happen before the first
    // focus.
    if (!lastFocus.GiveBack()) tree->SetFocus();
}

bool DocumentPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    // Read before the bytes: if the file changes in between, the older state is kept and the
    // change can still be noticed.
    const FileState state = ReadFileState(path);
    // Nothing has been touched yet, so a failed read leaves the old document and its tabs in
    // place.
    if (!ReadFile(path, error)) return false;
    tabs.CloseAll();
    file = {path, state};
    SetChanged(false);
    RebuildTree();
    UnsavedWorkChanged();
    return true;
}

bool DocumentPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    if (!LoadFile(Autosave::ContentPath(copy.basePath), error)) return false;
    // LoadFile has set the path of the copy's content file. Without this line Save would write
    // there and not to the user's document.
    file = {copy.documentPath, copy.fileState};
    // Comes after LoadFile, whose UnsavedWorkChanged also reports to `recovery`.
    recovery.TakeOver(copy.basePath);
    MarkModified();
    return true;
}

wxString DocumentPanel::GetFileName(const wxString& otherwise) const {
    return file.path.empty() ? otherwise : wxFileName(file.path).GetFullName();
}

wxString DocumentPanel::GetUnsavedName() const {
    return IsModified() ? GetFileName(wxString::Format("the new %s", kind)) : wxString();
}

// A null tab gives false, which WasSaved relies on when no script editor is in front.
bool DocumentPanel::OwnsTab(const IDocument* tab) const {
    const auto* script = dynamic_cast<const CaosEditorPanel*>(tab);
    return script && script->GetOrigin().owner == &tabs;
}

void DocumentPanel::CameToFront() {
    frame.SetCaretStatus(0, 0);
    frame.SetSecondaryStatus(file.path);
    RefreshPage();
}

void DocumentPanel::MarkModified() {
    SetChanged(true);
    UnsavedWorkChanged();
}

// Reads IsModified, so callers set or clear the changed mark first.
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

// Its tabs have their own texts, which stay unsaved.
TextOnDisk DocumentPanel::LookAtDisk(ReadOnce&) {
    const wxLogNull silent;
    const FileState state = ReadFileState(file.path);
    std::vector<std::uint8_t> now, own;
    wxString error;
    // A file that can't be read or a document that can't be serialized counts as different, just
    // like unequal bytes.
    if (!ReadFileBytes(file.path, now, error) || !Serialize(own, error) || now != own)
        return TextOnDisk::Other;
    file.state = state;
    SetChanged(false);
    UnsavedWorkChanged();
    return TextOnDisk::Same;
}

bool DocumentPanel::Save(wxString& error) {
    if (file.path.empty()) return Fail(error, "No filename set");
    return WriteFile(wxString(file.path), true, error); // the path can change
}

bool DocumentPanel::SaveAs(const wxString& path, wxString& error) {
    if (path.empty()) return Fail(error, "No filename provided");
    return WriteFile(path, false, error);
}

bool DocumentPanel::MayWriteTo(const wxString& path) {
    return file.MayWrite(frame.GetFrameWindow(), wxFileName(path).GetFullName(), path);
}

void DocumentPanel::WasSaved() {
    if (frame.GetFrontDocument() == this) frame.SetSecondaryStatus(file.path);
    // Called whatever the tabs say, while UnsavedWorkChanged below gets there only when nothing is
    // left modified.
    recovery.Saved(); // the copy is older than the file now
    SetChanged(false);
    tabs.MarkSaved();
    tabs.UpdateTitles();
    UnsavedWorkChanged();
    CaosEditorPanel* inFront = frame.GetFrontCaosEditor();
    if (OwnsTab(inFront)) inFront->ShowStatus(); // which may say "not saved yet"
}

// Without an error text the user said no, and knows.
bool DocumentPanel::ReportSaved(bool saved, const wxString& error) {
    if (!saved && !error.empty())
        wxMessageBox(error, "Save Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
    return saved;
}

void DocumentPanel::Save(bool mayAskForFile) {
    if (file.path.empty()) {
        if (mayAskForFile) SaveAs();
        return;
    }
    wxString error;
    ReportSaved(Save(error), error);
}

bool DocumentPanel::ConfirmClose() {
    if (!IsModified()) return true;
    const int answer = wxMessageBox(CloseQuestion(*this, GetCloseQuestion()), "Unsaved Changes",
                                    wxYES_NO | wxCANCEL | wxICON_QUESTION, frame.GetFrameWindow());
    // No closes without saving and Cancel keeps the document open. After Yes the result of the
    // save decides, so a failed or declined save also stops the closing.
    if (answer != wxYES) return answer == wxNO;
    if (file.path.empty()) return ChooseFileAndSave(true);
    wxString error;
    return ReportSaved(Save(error), error);
}

bool DocumentPanel::Reload(wxString& error) {
    if (file.path.empty()) return Fail(error, "No filename to reload from");
    // Passes a copy because LoadFile assigns `file` while it holds the path by reference.
    return LoadFile(wxString(file.path), error);
}

void DocumentPanel::Reload(bool ask) {
    ReloadFromDisk(frame, *this, kind, ask);
}
