#include "safety/FileChangeWatcher.h"

#include <algorithm>
#include <utility>

#include <wx/app.h>
#include <wx/aui/floatpane.h>
#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>
#include <wx/spinctrl.h>
#include <wx/textctrl.h>

#include "app/Preferences.h"
#include "app/ReadOnce.h"
#include "platform/KeyboardFocus.h"
#include "safety/ReloadQuestion.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"

namespace {

constexpr int scanInterval = 1500;
constexpr int pauseBeforeQuestion = 250; // for the end of a burst of writes
constexpr int pauseBeforeLoss = 1500;    // for those who remove a file before they write it anew
constexpr int pauseWhileBusy = 1500;
constexpr int usedEvents = wxFSW_EVENT_DELETE | wxFSW_EVENT_RENAME | wxFSW_EVENT_MODIFY | wxFSW_EVENT_ATTRIB;

// The next key would answer a question that comes up.
bool IsUserWriting() {
    wxWindow* focus = wxWindow::FindFocus();
    const auto* text = dynamic_cast<wxTextEntryBase*>(focus);
    return (text && text->IsEditable()) || dynamic_cast<wxSpinCtrl*>(focus);
}

// A question would cover what the user has turned to, such as a comparison. Panes that float are the main
// window's own.
bool IsInOtherWindow(wxFrame& mainWindow) {
    const wxWindow* top = wxGetTopLevelParent(wxWindow::FindFocus());
    return !mainWindow.IsActive() && !dynamic_cast<const wxAuiFloatingFrame*>(top);
}

} // namespace

int FileChangeWatcher::OpenDialogs::Enter(wxDialog*) {
    ++count;
    return wxID_NONE;
}

void FileChangeWatcher::OpenDialogs::Exit(wxDialog*) {
    count = std::max(0, count - 1);
}

FileChangeWatcher::FileChangeWatcher(IAppFrame& frame) : frame(frame) {
    scanTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnScan(); });
    askTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnAskTimer(); });
    turnTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnTurnTimer(); });
    Bind(wxEVT_FSWATCHER, &FileChangeWatcher::OnFileSystemEvent, this);
}

FileChangeWatcher::~FileChangeWatcher() {
    Stop();
}

void FileChangeWatcher::Start() {
    if (scanTimer.IsRunning()) return;
    wxTheApp->Bind(wxEVT_ACTIVATE_APP, &FileChangeWatcher::OnActivate, this);
    wxTheApp->Bind(wxEVT_CHAR_HOOK, &FileChangeWatcher::OnKey, this);
    scanTimer.Start(scanInterval);
    OnScan();
}

void FileChangeWatcher::Stop() {
    if (scanTimer.IsRunning()) {
        wxTheApp->Unbind(wxEVT_ACTIVATE_APP, &FileChangeWatcher::OnActivate, this);
        wxTheApp->Unbind(wxEVT_CHAR_HOOK, &FileChangeWatcher::OnKey, this);
    }
    scanTimer.Stop();
    askTimer.Stop();
    turnTimer.Stop();
    watcher.reset();
    folders.clear();
    lostFolders.clear();
    ownWrites.clear();
    noticed.clear();
    unseen.clear();
    keptTexts.clear();
    files = {};
}

void FileChangeWatcher::WatchFile(const wxString& path) {
    if (path.empty()) return;
    files.TakeOwnWrite(path, ReadFileState(path));
    ownWrites.insert(files.RealPath(path));
    CallAfter(&FileChangeWatcher::FollowOwnWrites); // by then the writer knows the file's new state
}

void FileChangeWatcher::FollowOwnWrites() {
    if (ownWrites.empty()) return;
    if (dialogs.Any()) return AskLater(pauseWhileBusy);
    for (const wxString& file : std::exchange(ownWrites, {})) {
        if (!files.IsOwnWrite(file, ReadFileState(file))) continue; // a question comes anyway
        for (IDocument* document : OutdatedDocuments(file)) {
            if (std::ranges::count(OpenDocuments(), document) == 0) continue;
            if (!document->IsModified() && document->CountTabs() == 0) {
                document->FollowFile();
            } else {
                files.AddChange(file);
                AskLater(pauseBeforeQuestion);
            }
        }
    }
}

void FileChangeWatcher::OnScan() {
    std::vector<wxString> paths;
    for (const IDocument* document : OpenDocuments())
        for (const DocumentFile& file : document->GetFiles())
            if (!file.path.empty()) paths.push_back(file.path);
    files.Show(paths);
    WatchFolders();
}

void FileChangeWatcher::WatchFolders() {
    const wxLogNull silent; // a folder that cannot be watched is tried again with each scan
    // The watch of a folder dies with it, also when another takes its place.
    const bool hasDeadWatch =
        std::ranges::any_of(lostFolders, [&](const wxString& folder) { return folders.contains(folder); });
    if (!watcher || hasDeadWatch) {
        watcher = std::make_unique<wxFileSystemWatcher>();
        watcher->SetOwner(this);
        lostFolders.merge(folders); // also those inside the one that has gone, of which nobody tells
        folders.clear();
    }
    const std::set<wxString> wanted = files.Folders();
    std::erase_if(folders, [&](const wxString& folder) {
        return !wanted.contains(folder) && watcher->Remove(wxFileName::DirName(folder));
    });
    for (const wxString& folder : wanted) {
        if (folders.contains(folder) || !watcher->Add(wxFileName::DirName(folder), usedEvents)) continue;
        folders.insert(folder);
        // It has come back with files that nobody told of.
        if (lostFolders.erase(folder) > 0) NoticeAll(folder);
    }
}

void FileChangeWatcher::OnFileSystemEvent(wxFileSystemWatcherEvent& event) {
    if (!(event.GetChangeType() & usedEvents)) return;
    const wxFileName& path = event.GetPath();
    if (path.IsDir()) {
        // The folder itself has gone, perhaps to come back with other files.
        if (event.GetChangeType() == wxFSW_EVENT_DELETE) lostFolders.insert(path.GetPath());
        return NoticeAll(path.GetPath());
    }
    Notice(path.GetFullPath());
    // Who saves by renaming leaves only this trace.
    if (event.GetChangeType() == wxFSW_EVENT_RENAME) Notice(event.GetNewPath().GetFullPath());
}

void FileChangeWatcher::Notice(const wxString& file) {
    if (!files.IsShown(file)) return; // of all files that change in the folder, only these are read
    if (noticed.empty()) CallAfter(&FileChangeWatcher::ReadNoticed);
    noticed.insert(file);
}

// While a big file is written, the messages come faster than it can be read.
void FileChangeWatcher::ReadNoticed() {
    for (const wxString& file : std::exchange(noticed, {})) {
        const FileState now = ReadFileState(file);
        if (!files.Notice(file, now)) continue;
        unseen.insert(file);
        if (now.exists)
            AskLater(pauseBeforeQuestion);
        else
            askTimer.StartOnce(pauseBeforeLoss);
    }
}

void FileChangeWatcher::NoticeAll(const wxString& folder) {
    for (const wxString& file : files.FilesIn(folder))
        Notice(file);
}

void FileChangeWatcher::AskLater(int milliseconds) {
    if (!askTimer.IsRunning()) askTimer.StartOnce(milliseconds);
}

void FileChangeWatcher::OnActivate(wxActivateEvent& event) {
    event.Skip();
    if (!event.GetActive()) return away.Start();
    if (files.HasChanges()) AskLater(pauseBeforeQuestion);
    // When a window of the program closes, another can get the keyboard a moment later.
    if (away.Time() > pauseBeforeQuestion) turnTimer.StartOnce(pauseBeforeQuestion);
}

void FileChangeWatcher::CameToFront(const IDocument* document) {
    if (std::exchange(inFront, document) != document && files.HasChanges())
        turnTimer.StartOnce(pauseBeforeQuestion);
}

// Who types at once is at work: the question waits until the keyboard leaves the text.
void FileChangeWatcher::OnKey(wxKeyEvent& event) {
    event.Skip();
    if (!IsInMidAction()) turnTimer.Stop(); // in a menu, keys are no text
}

bool FileChangeWatcher::MayAsk() const {
    return wxTheApp->IsActive() && !IsInOtherWindow(*frame.GetFrameWindow()) && !dialogs.Any() &&
           !IsInMidAction();
}

// Most come back to a text that has the keyboard, where they would go on with what is no longer in the file.
// Who has kept a text knows that: another program may write the file each second.
void FileChangeWatcher::OnTurnTimer() {
    if (!files.HasChanges() || !wxTheApp->IsActive()) return;
    if (!MayAsk()) return void(turnTimer.StartOnce(pauseBeforeQuestion));
    const IDocument* active = ActiveDocumentOf<IDocument>(frame);
    std::vector<wxString> shown;
    for (const IDocument* document : OpenDocuments())
        if (document == active || document->OwnsTab(active))
            for (const DocumentFile& file : document->GetFiles())
                if (!HasKeptText(*document, file)) shown.push_back(file.path);
    for (const wxString& path : shown)
        AskNow(path);
}

void FileChangeWatcher::OnAskTimer() {
    FollowOwnWrites(); // those that had to wait for a dialog
    if (!CurrentPreferences().watchFilesForChanges) files.ForgetChanges();
    if (!files.HasChanges()) return;
    if (!MayAsk() || IsUserWriting()) {
        for (const wxString& file : std::exchange(unseen, {}))
            FollowQuietly(file);
        if (wxTheApp->IsActive()) AskLater(pauseWhileBusy);
        return;
    }
    if (const std::set<wxString> lost = files.TakeLostFiles(); !lost.empty()) {
        TellOf(lost);
    } else {
        const wxString file = files.TakeChange();
        unseen.erase(file);
        Ask(file);
    }
    if (files.HasChanges()) AskLater(pauseBeforeQuestion);
}

bool FileChangeWatcher::AskNow(const wxString& path) {
    if (path.empty() || !scanTimer.IsRunning()) return true;
    OnScan(); // the file may have been opened since the last one
    FollowOwnWrites();
    const wxString file = files.RealPath(path);
    const FileState now = ReadFileState(file);
    if (!now.exists) return true; // there is no newer text, so the question goes on waiting
    files.Notice(file, now);      // the system's message may still be on its way
    if (!files.TakeChange(file)) return true;
    const auto outdated = OutdatedDocuments(file);
    if (IsActiveTextOutdated(outdated)) return !Ask(file) || !IsActiveTextOutdated(OutdatedDocuments(file));
    if (!outdated.empty()) {
        files.AddChange(file);
        AskLater(pauseBeforeQuestion);
    }
    return true;
}

// The text of a tab is that of its owner.
bool FileChangeWatcher::IsActiveTextOutdated(const std::vector<IDocument*>& outdated) const {
    const IDocument* active = ActiveDocumentOf<IDocument>(frame);
    return std::ranges::any_of(
        outdated, [&](const IDocument* document) { return document == active || document->OwnsTab(active); });
}

std::vector<IDocument*> FileChangeWatcher::OpenDocuments() const {
    std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
    std::ranges::stable_sort(documents, {}, &IDocument::GetKind);
    return documents;
}

// The file as the document knows it; none when it does not show it.
std::optional<DocumentFile> FileChangeWatcher::FindFile(const IDocument& document,
                                                        const wxString& file) const {
    for (const DocumentFile& shown : document.GetFiles())
        if (!shown.path.empty() && files.RealPath(shown.path) == file) return shown;
    return std::nullopt;
}

// Before the question comes, documents may be closed or saved. Those that show what is there now count as
// saved again. A question that is for none of them would make the next own write count as somebody else's.
void FileChangeWatcher::FollowQuietly(const wxString& file) {
    if (!ReadFileState(file).exists) {
        for (IDocument* document : OutdatedDocuments(file))
            if (!document->IsModified()) document->MarkModified(); // somebody may be typing in the others
    } else if (OutdatedDocuments(file).empty()) {
        files.TakeChange(file);
    }
}

// The user has been asked, and the document has neither read nor written its file since.
bool FileChangeWatcher::HasKeptText(const IDocument& document, const DocumentFile& shown) const {
    const auto kept = keptTexts.find(&document);
    return kept != keptTexts.end() && kept->second == shown.state && document.IsModified();
}

// Those that show the file, but not as it is now; of the others each one takes note of that. A script that
// the user has taken out of its file stays open as it is.
std::vector<IDocument*> FileChangeWatcher::OutdatedDocuments(const wxString& file) const {
    const FileState now = ReadFileState(file);
    const bool isOwnWrite = files.IsOwnWrite(file, now);
    std::vector<IDocument*> documents = OpenDocuments();
    ReadOnce content;
    std::erase_if(documents, [&](IDocument* document) {
        const auto shown = FindFile(*document, file);
        if (!shown) return true;
        const bool isKnown = shown->state == now;
        if (isKnown && !(document->IsModified() && now.exists)) return true;
        const TextOnDisk text = now.exists ? document->LookAtDisk(content) : TextOnDisk::Gone;
        const bool isSettled = text == TextOnDisk::Gone || HasKeptText(*document, *shown);
        return isKnown || text == TextOnDisk::Same || (isOwnWrite && isSettled);
    });
    return documents;
}

bool FileChangeWatcher::Ask(const wxString& file) {
    const auto outdated = OutdatedDocuments(file);
    if (outdated.empty()) return false;
    ChangedDocuments changed;
    changed.byThisProgram = files.IsOwnWrite(file, ReadFileState(file));
    for (const IDocument* document : outdated) {
        ++changed.count;
        changed.scriptTabs += document->CountTabs();
        if (document->IsModified()) changed.haveUnsavedChanges = true;
    }
    const IDocument& first = *outdated.front();
    // The file itself may lie in front, just saved: the question is about a script of it in another tab.
    const bool isAboutScript = changed.byThisProgram && changed.count == 1 && first.GetDocumentPath().empty();
    const wxString name =
        isAboutScript ? first.GetCaption() : wxFileName(FindFile(first, file)->path).GetFullName();
    const long defaultAnswer = changed.haveUnsavedChanges ? wxNO_DEFAULT : wxYES_DEFAULT;
    const int answer = wxMessageBox(ReloadQuestion(name, changed), "File Changed on Disk",
                                    wxYES_NO | defaultAnswer | wxICON_QUESTION, frame.GetFrameWindow());

    // Documents may have come and gone during the question, and a reload closes others.
    if (answer == wxYES)
        for (IDocument* document : OutdatedDocuments(file))
            if (std::ranges::count(OpenDocuments(), document) > 0) document->Reload(false);
    if (answer != wxYES || !ReadFileState(file).exists) KeepText(file);
    for (const IDocument* document : OutdatedDocuments(file)) // also after a reload that failed
        keptTexts[document] = FindFile(*document, file)->state;
    return answer == wxYES;
}

// Nothing is there to be reloaded.
void FileChangeWatcher::TellOf(std::set<wxString> lostFiles) {
    std::erase_if(lostFiles, [this](const wxString& file) { return OutdatedDocuments(file).empty(); });
    if (lostFiles.empty()) return;
    for (const wxString& file : lostFiles) {
        unseen.erase(file);
        KeepText(file);
    }
    wxMessageBox(LostFilesMessage(lostFiles), "File Changed on Disk", wxOK | wxICON_INFORMATION,
                 frame.GetFrameWindow());
}

// What is open is all that is left of the text: closing must ask about it, also when edits have been undone.
void FileChangeWatcher::KeepText(const wxString& file) {
    for (IDocument* document : OutdatedDocuments(file))
        document->MarkModified();
}
