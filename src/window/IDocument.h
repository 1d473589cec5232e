#pragma once

#include <optional>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "app/FileState.h"

class ReadOnce;
class ThemeColors;
class wxWindow;
struct AutosaveInfo;

// In the order in which the main window numbers documents and Close All asks about them: the script tabs of
// another document come before it.
enum class DocumentKind { None, Caos, Cob, Agent, Shader, Patch };

// A file that a document shows, as it was when the document last read or wrote it; no state: not known.
struct DocumentFile {
    wxString path;
    std::optional<FileState> state;
};

// What the rest of the program knows of a document. Its panel implements it. The main window makes the panel
// inside its tab or child window, which owns it (IAppFrame::AddDocument). Each command tells the user itself
// what fails, and each save asks before it replaces what somebody else has written
// (window/ReplaceQuestion.h).
class IDocument {
public:
    virtual ~IDocument() = default;

    virtual DocumentKind GetKind() const = 0;
    virtual wxWindow* GetPanel() = 0; // itself
    // For the Window menu, with the kind's own mark of unsaved work.
    virtual wxString GetDocumentTitle() const = 0;
    // For a new tab or child window; later changes go through IAppFrame::SetDocumentTitle.
    virtual wxString GetCaption() const { return GetDocumentTitle(); }

    // Fill a new panel. What the user has to know of a failure stands in `error`.
    virtual bool LoadFile(const wxString& path, wxString& error) = 0;
    // From the copy of unsaved work at Autosave::ContentPath. The document gets the path that the copy names,
    // or none, counts as modified and takes the copy over (RecoveryCopy::TakeOver).
    virtual bool Recover(const AutosaveInfo& /*copy*/, wxString& /*error*/) { return false; }
    // The game that it is for; None for kinds that don't care.
    virtual NamedGame GetIntendedGame() const { return {}; }
    // Whose words its text has.
    GameVersion GetVersionOr(GameVersion current) const {
        const GameVersion intended = GetIntendedGame().version;
        return intended == GameVersion::None ? current : intended;
    }
    // The user wants it to be for this game, if it can be.
    virtual bool MayBeFor(GameVersion) const { return false; }
    virtual void SetGame(const NamedGame&) {}
    virtual void GameIsBack(const NamedGame&) {} // the user has let another one stand in for it

    // Its own file; empty when it has none. Opening a path that it holds brings it to the front instead.
    virtual wxString GetDocumentPath() const = 0;
    virtual bool HoldsPath(const wxString& path) const { return !path.empty() && path == GetDocumentPath(); }
    // All files whose outside changes concern it, for the file watcher; those of an owned tab are its
    // owner's.
    virtual std::vector<DocumentFile> GetFiles() const = 0;
    // Somebody has written its file since. A script inside a file looks only for its own text there. A
    // document that shows just what stands there counts as saved from then on.
    virtual TextOnDisk LookAtDisk(ReadOnce& /*file*/) { return TextOnDisk::Other; }
    // Where it can be reloaded from, for the user to read; empty: nowhere.
    virtual wxString GetReloadSource() const { return GetDocumentPath(); }

    // Also true when only a script tab that was opened from it has unsaved changes.
    virtual bool IsModified() const = 0;
    // The script tabs that a reload closes.
    virtual int CountTabs() const { return 0; }
    // A script tab that was opened from another document. When the program closes, that one asks about it.
    virtual bool HasOwner() const { return false; }
    virtual bool OwnsTab(const IDocument* /*tab*/) const { return false; }
    // Shaders say no: for the File menu they are no documents, only Save All and Close All reach them.
    virtual bool UsesFileMenu() const { return true; }

    // The commands of the File menu.
    virtual void Save(bool mayAskForFile) = 0; // without asking, a document that has no file stays as it is
    virtual void SaveAs() = 0;
    virtual void Reload(bool ask) = 0; // `ask`: before unsaved changes are dropped
    // Another document has written its file. Nobody asked for the new text, so no undo takes it back.
    virtual void FollowFile() { Reload(false); }
    // The question about unsaved changes. False: the user cancelled or saving failed, so the window stays.
    virtual bool ConfirmClose() = 0;

    // What happens around it.
    virtual void CameToFront() {
    } // shows its path and caret in the status line, where both fields are empty now
    virtual void WindowWillClose() {} // nothing is asked any more: closes its script tabs, tells its owner
    virtual void ApplyPreferences(const ThemeColors&) {}
    virtual void GameChanged() {}     // the main window has the new game's data already
    virtual void MarkModified() = 0;  // also when its file has vanished and its text is all that is left
    virtual void KeepUnsavedWork() {} // the program ends without asking (RecoveryCopy::Keep)
};
