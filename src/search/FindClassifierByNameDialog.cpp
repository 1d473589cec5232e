/*
 * Looks up classifiers by a part of their name while the user types, drops those without scripts,
 * and leaves the picked one in `chosen`. Each change of the search text rebuilds `matches`;
 * FillList then sorts it in place and writes it out row by row. Row i is therefore matches[i],
 * which Accept relies on, so whatever reorders or replaces `matches` has to call FillList
 * afterwards. The OK button follows the selection in the list.
 */
#include "search/FindClassifierByNameDialog.h"

#include <limits>

#include <wx/button.h>
#include <wx/listctrl.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>
#include <wx/wupdlock.h>

#include "app/ThemeColors.h"
#include "window/ListColours.h"
#include "window/WindowHelpers.h"

namespace {

enum Column { NameColumn, LevelColumn, FamilyColumn, GenusColumn, SpeciesColumn };

// The deepest number that is not negative decides: family 2, genus 21, species -1 gives "Genus".
const char* LevelName(const ClassifierMatch& match) {
    if (match.species >= 0) return "Species";
    return match.genus < 0 ? "Family" : "Genus";
}

// 0 for a family, 1 for a genus, 2 for a species.
int Level(const ClassifierMatch& match) {
    return (match.genus >= 0) + (match.species >= 0);
}

int Compare(const ClassifierMatch& a, const ClassifierMatch& b, int column) {
    switch (column) {
    case NameColumn:
        return wxString::FromUTF8(a.name).CmpNoCase(wxString::FromUTF8(b.name));
    case LevelColumn:
        return Level(a) - Level(b);
    case FamilyColumn:
        return a.family - b.family;
    case GenusColumn:
        // A missing number is negative, so a family compares as less than any genus that has a
        // number.
        return a.genus - b.genus;
    default:
        return a.species - b.species;
    }
}

wxString NumberText(int number) {
    return number < 0 ? wxString() : wxString::Format("%d", number);
}

} // namespace

FindClassifierByNameDialog::FindClassifierByNameDialog(wxWindow* parent, const ClassifierNames& names,
                                                       std::set<SpeciesKey> present)
    : wxDialog(parent, wxID_ANY, "Find Classifier by Name", wxDefaultPosition, wxDefaultSize,
               wxDEFAULT_DIALOG_STYLE | wxRESIZE_BORDER),
      names(names), present(std::move(present)) {
    auto* label = new wxStaticText(this, wxID_ANY, "Search:");
    searchField = new wxTextCtrl(this, wxID_ANY);
    resultList = MakeList();

    const int border = FromDIP(10);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(label, 0, wxTOP | wxLEFT | wxRIGHT, border);
    sizer->Add(searchField, 0, wxEXPAND | wxTOP | wxLEFT | wxRIGHT, border);
    sizer->Add(resultList, 1, wxEXPAND | wxALL, border);
    sizer->Add(CreateStdDialogButtonSizer(wxOK | wxCANCEL), 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM,
               border);
    SetSizer(sizer);
    SetSize(TextWidth(*this, 500), FromDIP(400));
    CentreOnParent();
    ApplyPanelColours(*this, CurrentThemeColors());

    searchField->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { OnSearchText(); });
    // This handler does not skip the event, so the dialog's own handling of OK, which would close
    // it without setting `chosen`, does not run.
    Bind(
        wxEVT_BUTTON, [this](wxCommandEvent&) { Accept(); }, wxID_OK);
    // Has to come after the button sizer is created, since EnableOk looks the OK button up by its
    // id and uses it at once.
    EnableOk();
    searchField->SetFocus();
}

wxListView* FindClassifierByNameDialog::MakeList() {
    auto* list =
        new wxListView(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxLC_REPORT | wxLC_SINGLE_SEL);
    list->AppendColumn("Name", wxLIST_FORMAT_LEFT, TextWidth(*this, 200));
    list->AppendColumn("Level", wxLIST_FORMAT_LEFT, TextWidth(*this, 70));
    for (const char* number : {"Family", "Genus", "Species"})
        list->AppendColumn(number, wxLIST_FORMAT_RIGHT, TextWidth(*this, 60));
    list->Bind(wxEVT_SET_FOCUS, [this](wxFocusEvent& event) {
        // The native control needs the focus event too, so it is passed on.
        event.Skip();
        SelectFirst();
    });
    list->Bind(wxEVT_LIST_ITEM_ACTIVATED, [this](wxListEvent&) { Accept(); });
    list->Bind(wxEVT_LIST_ITEM_SELECTED, [this](wxListEvent&) { EnableOk(); });
    list->Bind(wxEVT_LIST_ITEM_DESELECTED, [this](wxListEvent&) { EnableOk(); });
    list->Bind(wxEVT_LIST_COL_CLICK, [this](wxListEvent& event) { OnColumnClick(event.GetColumn()); });
    return list;
}

void FindClassifierByNameDialog::OnSearchText() {
    matches = names.Search(searchField->GetValue().utf8_string());
    // Filtered before the rows are written, so that row numbers and indexes of `matches` agree.
    std::erase_if(matches, [this](const ClassifierMatch& match) { return !HasScripts(match); });
    FillList();
}

// Looks for the first key in the set that could belong to the match and tests whether it does.
// This needs SpeciesKey to order by family, then genus, then species. For genus 2 21 the search
// starts at {2, 21, lowest}: it may land on {2, 21, 30000}, which fits, or on {2, 22, 1}, which
// shows that the genus has no scripts. Numbers that the match lacks are not compared.
bool FindClassifierByNameDialog::HasScripts(const ClassifierMatch& match) const {
    constexpr int lowest = std::numeric_limits<int>::min();
    const bool isFamily = match.genus < 0, isSpecies = match.species >= 0;
    const auto first = present.lower_bound(
        {match.family, isFamily ? lowest : match.genus, isSpecies ? match.species : lowest});
    return first != present.end() && first->family == match.family &&
           (isFamily || first->genus == match.genus) && (!isSpecies || first->species == match.species);
}

void FindClassifierByNameDialog::OnColumnClick(int column) {
    order.Click(column);
    FillList();
}

void FindClassifierByNameDialog::FillList() {
    // Until a column has been clicked, the matches stay in the order in which the search gave
    // them.
    if (order.column >= 0 && !matches.empty()) {
        order.Sort(matches, [this](const auto& a, const auto& b) { return Compare(a, b, order.column); });
        resultList->ShowSortIndicator(order.column, order.isAscending);
    }
    // Holds back repainting until the function returns, so that emptying and refilling the list
    // does not flicker.
    const wxWindowUpdateLocker freeze(resultList);
    resultList->DeleteAllItems();
    for (long row = 0; const ClassifierMatch& match : matches) {
        resultList->InsertItem(row, wxString::FromUTF8(match.name));
        resultList->SetItem(row, LevelColumn, LevelName(match));
        resultList->SetItem(row, FamilyColumn, NumberText(match.family));
        resultList->SetItem(row, GenusColumn, NumberText(match.genus));
        // The row number advances only with the last cell, since all the cells before it belong to
        // the same row.
        resultList->SetItem(row++, SpeciesColumn, NumberText(match.species));
    }
    // The rows are new and none is selected, so this disables OK until the user picks one.
    EnableOk();
}

// Whoever comes with the keyboard can take the first row at once.
void FindClassifierByNameDialog::SelectFirst() {
    // A row that is already selected is kept when the list gets the focus again.
    if (resultList->GetItemCount() == 0 || resultList->GetFirstSelected() >= 0) return;
    resultList->Select(0);
    resultList->Focus(0);
}

void FindClassifierByNameDialog::EnableOk() {
    FindWindow(wxID_OK)->Enable(resultList->GetFirstSelected() >= 0);
}

void FindClassifierByNameDialog::Accept() {
    const long row = resultList->GetFirstSelected();
    // Without a selection the dialog stays open and `chosen` is left alone.
    if (row < 0) return;
    // A copy, taken before the dialog closes, so that the caller can read it after ShowModal
    // returns.
    chosen = matches[static_cast<std::size_t>(row)];
    EndModal(wxID_OK);
}
