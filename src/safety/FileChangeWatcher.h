#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>

#include <wx/fswatcher.h>
#include <wx/modalhook.h>
#include <wx/stopwatch.h>
#include <wx/timer.h>

#include "safety/WatchedFiles.h"
#include "window/IDocument.h"

class IAppFrame;

// Asks whether to reload a document when another program has changed its file. When another document has, it
// reads the file again, and asks only before something is lost.
class FileChangeWatcher : public wxEvtHandler {
public:
    explicit FileChangeWatcher(IAppFrame& frame);
    ~FileChangeWatcher() override;

    // Needs a running event loop.
    void Start();
    void Stop(); // the program's own writes are followed all the same
    // The program itself has just written the file.
    void WatchFile(const wxString& path);
    // The text of the active document, which shows the file, is about to be used: the question that waits
    // until the user stops typing comes at once. One that concerns only other documents goes on waiting.
    // False when the reload has failed, so that there is no text to go on with.
    bool AskNow(const wxString& path);
    // The user has turned to the document and writes nothing there yet: the question about its file comes
    // now.
    void CameToFront(const IDocument* document);

private:
    // Whether a dialog of the program is open: a reload could destroy what it asks about.
    class OpenDialogs : public wxModalDialogHook {
    public:
        OpenDialogs() { Register(); }
        bool Any() const { return count > 0; }

    protected:
        int Enter(wxDialog*) override;
        void Exit(wxDialog*) override;

    private:
        int count = 0;
    };

    void OnScan();
    void WatchFolders();
    void OnFileSystemEvent(wxFileSystemWatcherEvent& event);
    void Notice(const wxString& file);
    void ReadNoticed();
    void NoticeAll(const wxString& folder);
    void OnActivate(wxActivateEvent& event);
    void FollowOwnWrites();
    void AskLater(int milliseconds);
    void OnAskTimer();
    void OnTurnTimer();
    void OnKey(wxKeyEvent& event);
    bool MayAsk() const;
    bool Ask(const wxString& file); // whether the user wants the new text
    void TellOf(std::set<wxString> lostFiles);
    void KeepText(const wxString& file);
    bool HasKeptText(const IDocument& document, const DocumentFile& shown) const;
    std::vector<IDocument*> OpenDocuments() const; // scripts first: the reload of an owner closes its tabs
    std::optional<DocumentFile> FindFile(const IDocument& document, const wxString& file) const;
    std::vector<IDocument*> OutdatedDocuments(const wxString& file) const;
    bool IsActiveTextOutdated(const std::vector<IDocument*>& outdated) const;
    void FollowQuietly(const wxString& file);

    IAppFrame& frame;
    OpenDialogs dialogs;
    WatchedFiles files;
    std::unique_ptr<wxFileSystemWatcher> watcher; // while started
    std::set<wxString> folders;                   // that it watches
    std::set<wxString> lostFolders;               // have gone and not come back yet
    std::set<wxString> ownWrites;                 // that other documents do not know yet
    std::set<wxString> noticed;                   // something happened to them that is to be looked at
    std::set<wxString> unseen;                    // changed files at which no document has looked yet
    // What documents knew of their files when the user kept their texts. Some may have closed.
    std::map<const IDocument*, std::optional<FileState>> keptTexts;
    wxStopWatch away;                   // since the user has turned to another program
    const IDocument* inFront = nullptr; // only to be compared: it may have closed
    wxTimer scanTimer;
    wxTimer askTimer;
    wxTimer turnTimer;
};
