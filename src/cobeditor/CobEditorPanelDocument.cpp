#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/Fail.h"
#include "app/LogCollector.h"
#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobEditorPanel.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "platform/FileDialogs.h"
#include "safety/Autosave.h"
#include "window/IAppFrame.h"
#include "window/ReplaceQuestion.h"

void CobEditorPanel::NewDocument(CobGame game) {
    filePath.clear();
    fileState.reset();
    TakeOver(NewCobDocument(game));
    fileScripts.clear();
}

// The recovery copy of the old document is of no use any more.
void CobEditorPanel::TakeOver(CobDocument loaded) {
    document = std::move(loaded);
    fileScripts = CollectCobScripts(document);
    RebuildTree();
    UnsavedWorkChanged();
}

bool CobEditorPanel::LoadFile(const wxString& path, wxString& error) {
    const wxLogNull silent;
    const FileState state = ReadFileState(path);
    CobDocument loaded;
    if (!ReadCob(path, loaded, error)) return false;
    filePath = path;
    fileState = state;
    TakeOver(std::move(loaded));
    return true;
}

bool CobEditorPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    if (!LoadFile(Autosave::ContentPath(copy.basePath), error)) return false;
    filePath = copy.documentPath;
    fileState.reset();
    if (!filePath.empty()) fileState = StateKnownToCopy(copy);
    recovery.TakeOver(copy.basePath);
    MarkModified();
    return true;
}

GameVersion CobEditorPanel::GetGameFor(GameVersion) const {
    return document.game == CobGame::Creatures1 ? GameVersion::C1 : GameVersion::C2;
}

wxString CobEditorPanel::GetName() const {
    return filePath.empty() ? wxString("Untitled COB") : wxFileName(filePath).GetFullName();
}

wxString CobEditorPanel::GetDocumentTitle() const {
    return (IsModified() ? "*" : "") + GetName();
}

std::vector<DocumentFile> CobEditorPanel::GetFiles() const {
    if (filePath.empty()) return {};
    return {{filePath, fileState}};
}

void CobEditorPanel::CameToFront() {
    frame.SetCaretStatus(0, 0);
    frame.SetSecondaryStatus(filePath);
    RefreshPage();
}

void CobEditorPanel::MarkModified() {
    document.modified = true;
    UnsavedWorkChanged();
}

void CobEditorPanel::UnsavedWorkChanged() {
    frame.SetDocumentTitle(this, GetDocumentTitle());
    if (IsModified())
        recovery.Changed();
    else
        recovery.Saved();
}

// The document itself gets the text of a tab only when that is saved: the user can still drop it.
bool CobEditorPanel::CopyWithTabTexts(CobDocument& copy, wxString& error) const {
    copy = document;
    const auto store = [&](const NodeKey& key, const wxString& text, wxString& reason) {
        return StoreCobText(copy, fileScripts, key, text, reason);
    };
    return tabs.StoreUnsaved(store, error);
}

wxString CobEditorPanel::WriteRecoveryCopy() {
    const wxLogNull silent;
    wxString error;
    CobDocument current;
    CopyWithTabTexts(current, error); // a text that the games cannot store must not keep all others out
    std::vector<std::uint8_t> bytes;
    if (!WriteCob(current, bytes, error)) return {};
    const wxString base =
        filePath.empty() ? Autosave::PathForUntitledCob(number) : Autosave::PathForCob(filePath);
    const char* kind = document.game == CobGame::Creatures1 ? "C1" : "C2";
    return Autosave::WriteBinary(base, bytes, filePath, GetName(), kind) ? base : wxString();
}

bool CobEditorPanel::Save(wxString& error) {
    if (filePath.empty()) return Fail(error, "No filename set");
    return WriteFile(filePath, error);
}

bool CobEditorPanel::SaveAs(const wxString& path, wxString& error) {
    if (path.empty()) return Fail(error, "No filename provided");
    return WriteFile(path, error);
}

bool CobEditorPanel::WriteFile(const wxString& path, wxString& error) {
    CobDocument current;
    if (!CopyWithTabTexts(current, error)) return false;
    if (path == filePath && !MayReplaceFile(frame.GetFrameWindow(), GetName(), path, fileState)) return false;
    {
        const LogCollector log;
        if (!SaveCob(path, current, error)) {
            error += log.messages;
            return false;
        }
    }
    frame.WatchFile(path);
    document = std::move(current);
    document.modified = false;
    fileScripts = CollectCobScripts(document);
    filePath = path;
    fileState = ReadFileState(path);
    tabs.MarkSaved();
    UnsavedWorkChanged();
    RefreshPage();
    return true;
}

// Without an error text the user said no, and knows.
bool CobEditorPanel::ReportSaved(bool saved, const wxString& error) {
    if (!saved && !error.empty())
        wxMessageBox(error, "Save Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
    return saved;
}

void CobEditorPanel::Save(bool mayAskForFile) {
    if (filePath.empty()) {
        if (mayAskForFile) SaveAs();
        return;
    }
    wxString error;
    ReportSaved(Save(error), error);
}

void CobEditorPanel::SaveAs() {
    const wxFileName file(filePath.empty() ? wxString("Untitled.cob") : filePath);
    ChooseFileAndSave("Save COB As", file.GetPath(), file.GetFullName());
}

bool CobEditorPanel::ChooseFileAndSave(const wxString& title, const wxString& folder, const wxString& name) {
    const wxString path = ChooseFileToSave(
        frame.GetFrameWindow(), {title, "COB Files (*.cob)|*.cob|All Files (*.*)|*.*", folder, name});
    wxString error;
    return !path.empty() && ReportSaved(SaveAs(path, error), error);
}

bool CobEditorPanel::ConfirmClose() {
    if (!IsModified()) return true;
    const int answer =
        wxMessageBox(wxString::Format("Save changes to '%s'?", GetDocumentTitle()), "Unsaved Changes",
                     wxYES_NO | wxCANCEL | wxICON_QUESTION, frame.GetFrameWindow());
    if (answer != wxYES) return answer == wxNO;
    if (filePath.empty()) return ChooseFileAndSave("Save COB", "", "");
    wxString error;
    return ReportSaved(Save(error), error);
}

bool CobEditorPanel::Reload(wxString& error) {
    if (filePath.empty()) return Fail(error, "No filename to reload from");
    const wxLogNull silent;
    const FileState state = ReadFileState(filePath);
    CobDocument loaded;
    if (!ReadCob(filePath, loaded, error)) return false;
    tabs.CloseAll();
    fileState = state;
    TakeOver(std::move(loaded));
    return true;
}

void CobEditorPanel::Reload(bool ask) {
    wxWindow* parent = frame.GetFrameWindow();
    if (filePath.empty()) return frame.ReportError("Cannot reload: COB has not been saved to disk.");
    const char* question = "The current COB has unsaved changes. Reload from disk and discard changes?";
    if (ask && IsModified() &&
        wxMessageBox(question, "Reload from Disk", wxYES_NO | wxICON_QUESTION, parent) != wxYES)
        return;
    wxString error;
    if (!Reload(error)) wxMessageBox(error, "Reload Failed", wxOK | wxICON_ERROR, parent);
}
