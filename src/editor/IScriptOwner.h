#pragma once

#include <wx/string.h>

class CaosEditorPanel;

// The agent or COB document that owns a text open in a tab. It finds its script by the tab.
class IScriptOwner {
public:
    virtual ~IScriptOwner() = default;

    virtual bool StoreTab(CaosEditorPanel& tab, const wxString& text, wxString& error) = 0;
    virtual void TabModified(CaosEditorPanel& tab, bool modified) = 0;
    virtual void TabClosed(CaosEditorPanel& tab) = 0;
    virtual wxString OwnerPath() const = 0;
};
