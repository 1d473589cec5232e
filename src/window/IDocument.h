#pragma once

#include <optional>
#include <vector>

#include <wx/string.h>

#include "safety/FileState.h"

class ThemeColors;
class wxWindow;

// In the order of the Window menu. "Close All" asks in this order, too: script tabs before their owners.
enum class DocumentKind { None, Caos, Cob, Agent, Shader, Patch };

// A file that a document shows, as it was when the document last read or wrote it; no state: not known.
struct DocumentFile {
    wxString path;
    std::optional<FileState> state;
};

// What the rest of the program knows of a document. Its panel implements it, is made with its parent window
// and belongs to that. Each command tells the user itself what fails, and each save asks before it replaces
// what another program has written meanwhile (window/ReplaceQuestion.h).
class IDocument {
public:
    virtual ~IDocument() = default;

    virtual DocumentKind GetKind() const = 0;
    virtual wxWindow* GetPanel() = 0; // itself
    // For the Window menu, with the kind's own mark of unsaved work. The caption of the tab or child window
    // is what the document last gave to IAppFrame::SetDocumentTitle.
    virtual wxString GetDocumentTitle() const = 0;

    // Its own file; empty when it has none. Opening a path that it holds brings it to the front instead.
    virtual wxString GetDocumentPath() const = 0;
    virtual bool HoldsPath(const wxString& path) const { return !path.empty() && path == GetDocumentPath(); }
    // All files whose outside changes concern it, for the file watcher; those of an owned tab are its
    // owner's.
    virtual std::vector<DocumentFile> GetFiles() const = 0;
    // Where it can be reloaded from, for the user to read; empty: nowhere.
    virtual wxString GetReloadSource() const { return GetDocumentPath(); }

    // Also true when only a script tab that was opened from it has unsaved changes.
    virtual bool IsModified() const = 0;
    // The script tabs that a reload closes.
    virtual int CountTabs() const { return 0; }
    // A script tab that was opened from another document: that one asks about it, saves it and closes it.
    virtual bool HasOwner() const { return false; }
    // Shaders say no: only Save All and Close All reach them, as if no document were active.
    virtual bool UsesFileMenu() const { return true; }

    // The commands of the File menu.
    virtual void Save(bool mayAskForFile) = 0; // Save All must not ask: what has no file stays as it is
    virtual void SaveAs() = 0;
    virtual void Reload(bool ask) = 0; // `ask`: before unsaved changes are dropped
    // The question about unsaved changes. False: the user cancelled or saving failed, so the window stays.
    virtual bool ConfirmClose() = 0;

    // What happens around it; most documents need few of these.
    virtual void CameToFront() {} // shows its path and caret; both fields of the status line are empty now
    virtual void WindowWillClose() {} // nothing is asked any more: closes its script tabs, tells its owner
    virtual void ApplyPreferences(const ThemeColors&) {}
    virtual void SetZoom(int) {}
    virtual void GameChanged() {}    // the main window has the new game's data already
    virtual void MarkModified() = 0; // its file has vanished, so that its text is all that is left
    // The program ends without asking: unsaved work stays as a recovery copy (RecoveryCopy::Keep).
    virtual void KeepUnsavedWork() {}
};
