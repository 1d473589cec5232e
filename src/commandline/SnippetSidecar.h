#pragma once

#include <functional>

#include <wx/panel.h>

#include "commandline/SnippetManagerRequest.h"

class SnippetStore;
class ThemeColors;
class wxChoice;
class wxListBox;
struct SnippetEntry;
struct SnippetKind;

// The list of snippets or substitutions beside the prompt.
class SnippetSidecar : public wxPanel {
public:
    explicit SnippetSidecar(wxWindow* parent);

    void ApplyTheme(const ThemeColors& colours);
    void Refill(const SnippetStore& store);
    void OnSessionClosing();

    std::function<void(const SnippetEntry&)> onSnippet; // chosen by a double click
    std::function<void(const SnippetEntry&)> onSubstitution;
    std::function<void(SnippetManagerRequest)> onManager; // a button that leads to the snippet manager

private:
    void AddButton(wxSizer& row, const wxString& label, const wxString& toolTip,
                   const std::function<void()>& action);
    bool ShowsSubstitutions() const;
    const SnippetKind& ShownKind() const;
    const SnippetEntry* EntryAt(int item) const;
    void OnKindChosen();
    void OnDoubleClick();
    void ShowToolTip(int item);

    const SnippetStore* store = nullptr; // null once the session has gone
    wxChoice* kindChoice;
    wxListBox* list;
    int hoveredItem = -1;
};
