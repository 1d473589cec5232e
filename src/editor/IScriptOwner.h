#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"

class CaosEditorPanel;

// The agent or COB document that owns a text open in a tab. It finds its script by the tab.
class IScriptOwner {
public:
    virtual ~IScriptOwner() = default;

    virtual bool StoreTab(CaosEditorPanel& tab, const wxString& text, wxString& error) = 0;
    virtual void TabModified(CaosEditorPanel& tab, bool modified) = 0;
    virtual void TabClosed(CaosEditorPanel& tab) = 0;
    virtual wxString OwnerPath() const = 0;
    // The document's name while it has changes that its file lacks, else empty.
    virtual wxString GetUnsavedName() const { return {}; }
    // As IDocument has them, for the text of the tab.
    virtual NamedGame GetIntendedGame(const CaosEditorPanel&) const { return {}; }
    virtual bool MayBeFor(const CaosEditorPanel&, GameVersion) const { return false; }
    virtual void SetGame(const CaosEditorPanel&, const NamedGame&) {}
    // Whether the tab holds what removes an agent from the game. Such a text has no "rscr" line.
    virtual bool IsRemoveScript(const CaosEditorPanel&) const { return false; }
    // What the agent of the tab's script brings into the game: the texts of all its scripts but the one that
    // removes it, as their tabs show them.
    virtual std::vector<std::string> GetInstallingScripts(const CaosEditorPanel&) const { return {}; }
    // Brings the tab of the one that removes it to the front; an agent without it gets one.
    virtual CaosEditorPanel* OpenRemoveScript(const CaosEditorPanel&) { return nullptr; }
};
