/*
 * Keeps three things in step: the game, the list of rows and the page of the chosen row. SetGame
 * has the derived window load its data, the search text goes through FindRows to fill the list,
 * and the chosen row goes through MakePage to the page. Rows are known by their position, so what
 * FindRows returns and what MakePage looks up must have the same order. For each game the last row
 * and scroll position are kept, and restored on return.
 */
#include "reference/ReferenceBrowser.h"

#include <wx/checkbox.h>
#include <wx/choice.h>
#include <wx/listbox.h>
#include <wx/menu.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "window/Clipboard.h"
#include "window/HtmlView.h"
#include "window/ListColours.h"
#include "window/PopupMenu.h"
#include "window/WindowHelpers.h"

namespace {

// The index is the version less one: "C1" is entry 0 and version 1.
const wxString gameNames[] = {"C1", "C2", "C3/DS", "CV", "SM"}; // in the order of their versions
constexpr int choiceWidth = 80;
constexpr int listWidth = 180;

} // namespace

// Loads no game, because LoadGame, FindRows and MakePage belong to the derived class, which does
// not exist yet. searchRow and bottomRow are placed empty, for that class to fill.
ReferenceBrowser::ReferenceBrowser(wxWindow* parent, const wxString& title, const wxSize& size)
    : PopupFrame(parent, title, size), colours(CurrentThemeColors()), searchRow(new wxBoxSizer(wxHORIZONTAL)),
      bottomRow(new wxBoxSizer(wxHORIZONTAL)),
      list(new wxListBox(panel, wxID_ANY, wxDefaultPosition, FromDIP(wxSize(listWidth, -1)))),
      page(new HtmlView(panel, wxDefaultSize, wxHW_SCROLLBAR_AUTO)),
      gameChoice(new wxChoice(panel, wxID_ANY, wxDefaultPosition, wxSize(TextWidth(*this, choiceWidth), -1),
                              static_cast<int>(std::size(gameNames)), gameNames)),
      searchField(new wxTextCtrl(panel, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxTE_PROCESS_ENTER)) {
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(new wxStaticText(panel, wxID_ANY, "Game:"), InRow(*this, 5));
    row->Add(gameChoice, InRow(*this, 15));
    row->Add(new wxStaticText(panel, wxID_ANY, "Search:"), InRow(*this, 5));
    row->Add(searchField, InRow(*this).Proportion(1));
    row->Add(searchRow, InRow(*this));

    auto* content = new wxBoxSizer(wxHORIZONTAL);
    content->Add(list, wxSizerFlags().Expand().Border(wxRIGHT, FromDIP(5)));
    content->Add(page, wxSizerFlags(1).Expand());

    auto* bottom = new wxBoxSizer(wxHORIZONTAL);
    bottom->Add(bottomRow, InRow(*this));
    bottom->AddStretchSpacer();
    bottom->Add(MakeStayOnTopBox(), InRow(*this));

    auto* rows = new wxBoxSizer(wxVERTICAL);
    rows->Add(row, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
    rows->Add(content, wxSizerFlags(1).Expand().Border(wxLEFT | wxRIGHT, FromDIP(5)));
    rows->Add(bottom, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
    panel->SetSizer(rows);
    // Tab follows the order of creation, in which the list comes before both fields. After these
    // two moves it goes from the game to the search text and then to the list.
    gameChoice->MoveBeforeInTabOrder(list);
    searchField->MoveBeforeInTabOrder(list);

    gameChoice->SetSelection(0);
    gameChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent& event) {
        SetGame(static_cast<GameVersion>(event.GetSelection() + 1));
    });
    // Comes with each change of the text, so the list follows the typing.
    searchField->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { RefreshList(); });
    list->Bind(wxEVT_LISTBOX, [this](wxCommandEvent&) { ShowPageFromTop(); });
    page->Bind(wxEVT_RIGHT_UP, &ReferenceBrowser::OnPageMenu, this);
}

void ReferenceBrowser::SetGame(GameVersion version) {
    // Must be read before the list is filled anew, which loses the chosen row and the scroll
    // position. It is stored under the game that is being left.
    const Place last{list->GetStringSelection(), page->GetViewStart().y};
    places[game] = last;
    game = version;
    const int choice = static_cast<int>(version) - 1;
    // A version without an entry leaves the choice box as it is.
    if (choice >= 0 && choice < static_cast<int>(std::size(gameNames))) gameChoice->SetSelection(choice);
    LoadGame();
    RefreshList();
    // A game seen before gets its own place back. A new one takes over the name of the row chosen
    // last, at the top of its page, so the same entry can be compared between games.
    const Place& place = places.try_emplace(game, Place{last.row}).first->second;
    const int row = list->FindString(place.row, true);
    // The first row, chosen by RefreshList, then stays.
    if (row == wxNOT_FOUND) return;
    ChooseRow(static_cast<std::size_t>(row));
    // Must follow ChooseRow, which scrolls to the top.
    page->Scroll(0, place.line);
}

void ReferenceBrowser::Reload() {
    // The place is stored and restored under the same game, so the reader stays at the same row
    // and line if the row still exists.
    SetGame(game);
}

void ReferenceBrowser::FocusSearch() {
    FocusField(*searchField);
}

void ReferenceBrowser::ApplyTheme(const ThemeColors& newColours) {
    PopupFrame::ApplyTheme(newColours);
    colours = newColours;
    ApplyListColours(*searchField, colours);
    ApplyListColours(*list, colours);
    // The colours are written into the page's HTML, so it has to be made again, after colours has
    // its new value.
    ShowPage();
}

void ReferenceBrowser::RefreshList() {
    list->Set(FindRows(searchField->GetValue().Strip(wxString::both))); // a copied name can end with a blank
    if (!list->IsEmpty()) list->SetSelection(0);
    // Needed for an empty list too, to clear the page of the row shown before.
    ShowPageFromTop();
}

void ReferenceBrowser::ListEverything(GameVersion version) {
    // ChangeValue sends no text event, unlike SetValue, so the list is not filled for the old game
    // first.
    searchField->ChangeValue("");
    if (version != game) SetGame(version);
    // Needed even after SetGame, which may have gone back to an earlier row; callers start from
    // the first one. With the game unchanged, this is what lifts the old filter.
    RefreshList();
}

void ReferenceBrowser::ChooseRow(std::size_t row) {
    // Setting the selection from code sends no list event, so the page has to be shown here.
    list->SetSelection(static_cast<int>(row));
    list->EnsureVisible(static_cast<int>(row));
    ShowPageFromTop();
}

// The same page can be drawn anew, and then keeps its place. Another one would begin there, too.
void ReferenceBrowser::ShowPageFromTop() {
    ShowPage();
    page->Scroll(0, 0);
}

void ReferenceBrowser::ShowPage() {
    const int row = list->GetSelection();
    // Without a chosen row the page is blank, and MakePage is not called, so it can rely on a row
    // of the list.
    page->SetPage(row == wxNOT_FOUND ? HtmlPageStart(PageColours()) + "</body></html>"
                                     : MakePage(static_cast<std::size_t>(row)));
}

HtmlPageColours ReferenceBrowser::PageColours() const {
    if (!colours.listBackground.IsOk()) return {}; // black on white
    return {HtmlColour(colours.listBackground), HtmlColour(colours.listForeground),
            HtmlColour(colours.syntaxCommand)};
}

void ReferenceBrowser::OnPageMenu(wxMouseEvent&) {
    const wxString selected = page->MarkedText();
    wxMenu menu;
    AppendAction(menu, "Copy", !selected.empty(), [&] { CopyToClipboard(selected); });
    AppendAction(menu, "Select All", !page->ToText().empty(), [this] {
        page->SelectAll();
        // Ctrl+C comes next. SetFocus would take the window of an open menu for focused.
        page->SetFocusIgnoringChildren();
    });
    // Returns only when the menu is closed, so the action may refer to the local text.
    page->PopupMenu(&menu);
}
