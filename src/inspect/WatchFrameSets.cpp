/*
 * Loads, saves and deletes named sets of expressions, which are kept in the preferences that all
 * watch windows share. Loading replaces the rows and keeps a copy of the set in knownSet. Saving
 * compares that copy with the stored set to see whether something else would be overwritten, and
 * then renews it. After a change the choice is filled anew from the preferences.
 */
#include "inspect/WatchFrame.h"

#include <algorithm>

#include <wx/choice.h>
#include <wx/listctrl.h>
#include <wx/msgdlg.h>
#include <wx/textdlg.h>

#include "app/Preferences.h"

void WatchFrame::FillSetChoice() {
    setChoice->Clear();
    for (const WatchSet& set : CurrentPreferences().watchSets)
        setChoice->Append(set.name);
}

void WatchFrame::LoadExpressionSet() {
    const std::vector<WatchSet>& sets = CurrentPreferences().watchSets;
    const auto chosen = std::ranges::find(sets, setChoice->GetStringSelection(), &WatchSet::name);
    // Without a selection the string is empty, so the index is checked as well. A set that is no
    // longer stored leaves the rows untouched.
    if (setChoice->GetSelection() < 0 || chosen == sets.end()) return;
    values.clear();
    list->DeleteAllItems();
    ExpressionsChanged();
    knownSet = *chosen;
    for (const WatchExpression& expression : knownSet.expressions)
        AddExpression(expression);
}

// Asks when the stored set of that name is not the one that this window has loaded or saved last.
bool WatchFrame::MayReplaceSet(const WatchSet& set, const wxString& caption) {
    const std::vector<WatchSet>& sets = CurrentPreferences().watchSets;
    const auto stored = std::ranges::find(sets, set.name, &WatchSet::name);
    // If this window has loaded a set and another then saves different expressions under its name,
    // the stored set equals neither knownSet nor the new one, and the user is asked.
    if (stored == sets.end() || *stored == knownSet || *stored == set) return true;
    const wxString question = wxString::Format(
        "An expression set named \"%s\" already exists. Do you want to replace it?", set.name);
    return wxMessageBox(question, caption, wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, this) == wxYES;
}

void WatchFrame::SaveExpressionSet() {
    const wxString caption = "Save Expression Set";
    if (values.empty()) {
        wxMessageBox("No expressions to save.", caption, wxOK | wxICON_INFORMATION, this);
        return;
    }
    wxTextEntryDialog dialog(this, "Expression set name:", caption, setChoice->GetStringSelection());
    if (dialog.ShowModal() != wxID_OK) return;
    const WatchSet set{dialog.GetValue().Trim(true).Trim(false), Expressions()};
    // The name is tested first, so an empty one raises no question.
    if (set.name.empty() || !MayReplaceSet(set, caption)) return;
    Preferences& preferences = CurrentPreferences();
    preferences.SetWatchSet(set);
    preferences.Save();
    // The next save under this name then asks only if the stored set has changed since.
    knownSet = set;
    FillSetChoice();
    setChoice->SetSelection(setChoice->FindString(set.name, true)); // another one's may differ in case only
}

void WatchFrame::DeleteExpressionSet() {
    const wxString caption = "Delete Expression Set";
    const wxString name = setChoice->GetStringSelection();
    if (setChoice->GetSelection() < 0) {
        wxMessageBox("No expression set selected.", caption, wxOK | wxICON_INFORMATION, this);
        return;
    }
    const wxString question = wxString::Format("Delete expression set \"%s\"?", name);
    if (wxMessageBox(question, caption, wxYES_NO | wxICON_QUESTION, this) != wxYES) return;
    Preferences& preferences = CurrentPreferences();
    preferences.RemoveWatchSet(name);
    preferences.Save();
    // The rows stay in the window, so they can still be saved again.
    FillSetChoice();
}
