/*
 * Offers a list of snippets or substitutions in a panel and reports what the user picks through
 * callbacks. Refill keeps a pointer to the store it is given, and both tooltips and double clicks
 * look their entry up there by the name shown in the row. That store must therefore stay alive
 * until OnSessionClosing or the next Refill. The choice at the top decides which kind is listed,
 * which callback a double click reaches and what the buttons ask of the manager.
 */
#include "commandline/SnippetSidecar.h"

#include <wx/button.h>
#include <wx/choice.h>
#include <wx/listbox.h>
#include <wx/sizer.h>
#include <wx/wupdlock.h>

#include "app/ThemeColors.h"
#include "commandline/SnippetKind.h"

SnippetSidecar::SnippetSidecar(wxWindow* parent)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxNO_BORDER) {
    // The order matters: ShowsSubstitutions takes index 1 for substitutions.
    const wxString kinds[] = {"Snippets", "Substitutions"};
    kindChoice = new wxChoice(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, 2, kinds);
    kindChoice->SetSelection(0);
    list = new wxListBox(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, 0, nullptr, wxLB_SINGLE);

    auto* buttons = new wxBoxSizer(wxHORIZONTAL);
    AddButton(*buttons, "New...", "Use the current command-line text to start a snippet or substitution.",
              [this] {
                  // The choice is read at the click, not when the button is made. The owner has to
                  // set onManager before that, since calling an empty std::function throws.
                  onManager(ShowsSubstitutions() ? SnippetManagerRequest::NewSubstitution
                                                 : SnippetManagerRequest::NewSnippet);
              });
    AddButton(*buttons, "Manage...", "Open the snippet manager", [this] {
        onManager(ShowsSubstitutions() ? SnippetManagerRequest::ShowSubstitutions
                                       : SnippetManagerRequest::ShowSnippets);
    });

    const int border = FromDIP(3);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(kindChoice, 0, wxEXPAND | wxALL, border);
    sizer->Add(list, 1, wxEXPAND | wxLEFT | wxRIGHT, border);
    sizer->Add(buttons, 0, wxEXPAND | wxALL, border);
    SetSizer(sizer);

    kindChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) { OnKindChosen(); });
    list->Bind(wxEVT_LISTBOX_DCLICK, [this](wxCommandEvent&) { OnDoubleClick(); });
    list->Bind(wxEVT_MOTION, [this](wxMouseEvent& event) {
        // Skip lets the list box handle the motion as well.
        event.Skip();
        // The tooltip is set again only when the mouse reaches another row.
        if (const int item = list->HitTest(event.GetPosition()); item != hoveredItem) ShowToolTip(item);
    });
}

void SnippetSidecar::AddButton(wxSizer& row, const wxString& label, const wxString& toolTip,
                               const std::function<void()>& action) {
    auto* button = new wxButton(this, wxID_ANY, label, wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    button->SetToolTip(toolTip);
    // The action is captured by copy because the reference leads to a temporary of the
    // constructor, gone long before a click.
    button->Bind(wxEVT_BUTTON, [action](wxCommandEvent&) { action(); });
    row.Add(button, 1, wxEXPAND | wxRIGHT, FromDIP(3));
}

void SnippetSidecar::ApplyTheme(const ThemeColors& colours) {
    SetBackgroundColour(colours.panelBackground);
    list->SetBackgroundColour(ColourOr(colours.commandLineBackground, wxSYS_COLOUR_WINDOW));
    list->SetForegroundColour(ColourOr(colours.commandLineResult, wxSYS_COLOUR_WINDOWTEXT));
}

bool SnippetSidecar::ShowsSubstitutions() const {
    return kindChoice->GetSelection() == 1;
}

const SnippetKind& SnippetSidecar::ShownKind() const {
    return ShowsSubstitutions() ? substitutionKind : snippetKind;
}

void SnippetSidecar::Refill(const SnippetStore& newStore) {
    store = &newStore;
    // Read before Clear, which drops the selection; it is found again by its text, as row numbers
    // may shift.
    const wxString selected = list->GetStringSelection();
    const SnippetKind& kind = ShownKind();
    {
        const wxWindowUpdateLocker frozen(list);
        list->Clear();
        // The kind holds a pointer to the store's member function that returns its entries.
        // Snippets hidden by a builtin are left out, substitutions never.
        for (const SnippetEntry& entry : (store->*kind.list)())
            if (ShowsSubstitutions() || !IsHiddenByBuiltin(*store, entry.name))
                list->Append(wxString(kind.marker) + entry.name);
    }
    if (!selected.empty()) list->SetStringSelection(selected);
    // Forgets the hovered row, whose number may now belong to another entry.
    ShowToolTip(wxNOT_FOUND);
}

void SnippetSidecar::OnSessionClosing() {
    // The rows stay, but EntryAt now returns null, so a double click does nothing and tooltips
    // show the general hint.
    store = nullptr;
}

const SnippetEntry* SnippetSidecar::EntryAt(int item) const {
    if (!store || item < 0) return nullptr;
    // Refill put the marker before the name, so Mid(1) gives the name back as long as the marker
    // is one character.
    return ShownKind().Find(*store, list->GetString(static_cast<unsigned>(item)).Mid(1));
}

void SnippetSidecar::OnKindChosen() {
    // Otherwise Refill would look for the old kind's row in the new list.
    list->SetSelection(wxNOT_FOUND);
    if (store) Refill(*store);
}

void SnippetSidecar::OnDoubleClick() {
    // Without a selection the index is wxNOT_FOUND, which is negative and yields null.
    const SnippetEntry* entry = EntryAt(list->GetSelection());
    if (entry) (ShowsSubstitutions() ? onSubstitution : onSnippet)(*entry);
}

void SnippetSidecar::ShowToolTip(int item) {
    hoveredItem = item;
    const SnippetEntry* entry = EntryAt(item);
    if (entry)
        list->SetToolTip(entry->body);
    else
        list->SetToolTip(ShowsSubstitutions()
                             ? "Double-click to put $name in the command line"
                             : "Double-click to put /name and its arguments in the command line");
}
