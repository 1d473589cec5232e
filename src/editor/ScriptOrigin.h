#pragma once

#include <optional>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "app/FileState.h"
#include "formats/ContainerScripts.h"

class CaosEditorPanel;
class IAppFrame;
class IScriptOwner;
class ReadOnce;

// Where a script comes from: there it is saved, and from there it is reloaded.
struct ScriptOrigin {
    enum Kind : int {
        RunningEngine,   // the first three are numbered like the sources of the Scriptorium
        ScriptoriumFile, // `path` is the exported file
        BootstrapFolder, // `path` is the file of that folder which holds the script
        File,            // a script file of its own
        Container,       // one script of an agent or COB file on disk
        Owner,           // a text of an open agent or COB document
        None
    };

    static ScriptOrigin InFile(const wxString& path);
    static ScriptOrigin InContainer(const wxString& path, const wxString& scriptKey, const wxString& text,
                                    const OtherScripts& others = {});
    static ScriptOrigin InDocument(IScriptOwner& owner);

    NamedGame GetIntendedGame(const CaosEditorPanel& tab) const; // as IDocument has it
    // Open documents and files of agents know themselves which game they are for.
    bool BelongsToDocument() const { return kind == Owner || kind == Container; }
    bool MayBeFor(const CaosEditorPanel& tab, GameVersion wanted) const;
    // Whether the text of this tab removes an agent, as its document or container has it.
    bool IsRemoveScript(const CaosEditorPanel& tab) const;

    // For the status line and for questions; empty when there is nothing to name.
    wxString Describe() const;
    // False when the user has to choose a file first.
    bool CanSave() const { return kind >= BootstrapFolder && kind != None; }
    // Writes the editor's text, that of a bootstrap script excepted. An empty error means that the user kept
    // what somebody else has written.
    bool Save(CaosEditorPanel& editor, wxString& error);
    // What stands in the file in place of this script. When the editor shows just that, it counts as saved.
    TextOnDisk LookAtDisk(CaosEditorPanel& editor, ReadOnce& file);
    // Reads the text again, at once or when the game has answered.
    bool Reload(CaosEditorPanel& editor, wxString& error);

    // What a recovery copy keeps of it. Open documents and running games may be gone by then.
    std::vector<wxString> ToDetails(const wxString& classifier) const;
    static ScriptOrigin FromDetails(const std::vector<wxString>& details);
    wxString GameDetail() const; // empty when it names no game
    void TakeGameDetail(const wxString& detail);

    Kind kind = None;
    wxString path;
    std::optional<FileState> state; // when the file was last read or written; none: not known
    NamedGame game;                 // which the script is for, unless a document knows that
    bool isInGame = false;          // it has given the text or taken it
    wxString scriptKey;             // in a container
    wxString storedText;            // as last read from or written to the container
    OtherScripts others;            // beside it at that time
    bool hasGone = false; // from the container since then; a new text in its place is another script
    IScriptOwner* owner = nullptr;

private:
    TextOnDisk LookAtFile(CaosEditorPanel& editor);
    TextOnDisk LookAtContainer(CaosEditorPanel& editor, ReadOnce& file);
    bool SaveToFile(CaosEditorPanel& editor, wxString& error);
    bool SaveToContainer(CaosEditorPanel& editor, wxString& error);
    bool ReloadFile(CaosEditorPanel& editor, wxString& error);
    bool ReloadContainer(CaosEditorPanel& editor, wxString& error);
};
