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
    if (setChoice->GetSelection() < 0 || chosen == sets.end()) return;
    values.clear();
    list->DeleteAllItems();
    ExpressionsChanged();
    for (const WatchExpression& expression : chosen->expressions)
        AddExpression(expression);
}

void WatchFrame::SaveExpressionSet() {
    const wxString caption = "Save Expression Set";
    if (values.empty()) {
        wxMessageBox("No expressions to save.", caption, wxOK | wxICON_INFORMATION, this);
        return;
    }
    wxTextEntryDialog dialog(this, "Expression set name:", caption, setChoice->GetStringSelection());
    if (dialog.ShowModal() != wxID_OK) return;
    const wxString name = dialog.GetValue().Trim(true).Trim(false);
    if (name.empty()) return;
    Preferences& preferences = CurrentPreferences();
    preferences.SetWatchSet({name, Expressions()});
    preferences.Save();
    FillSetChoice();
    setChoice->SetStringSelection(name);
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
    FillSetChoice();
}
