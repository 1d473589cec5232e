#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include <wx/choice.h>

#include "app/Preferences.h"
#include "window/ScrolledForm.h"

class PropertyForm;
class wxCheckBox;
class wxComboBox;
class wxSizer;
class wxSpinCtrl;
class wxTextCtrl;

// A page of the preferences dialog: groups of controls, each of which shows a setting and stores it back.
class SettingsPage : public ScrolledForm {
public:
    void StoreInto(Preferences& preferences) const;

protected:
    SettingsPage(wxWindow* notebook, const Preferences& shown);

    wxSizer* AddGroup(const wxString& title);
    PropertyForm* AddForm(wxSizer* group); // rows with labels
    void AddToGroup(wxSizer* group, wxWindow* control);
    void AddHint(wxSizer* group, const wxString& text);

    template <typename Value>
    using Options = std::vector<std::pair<wxString, Value>>; // each label with what it stands for

    wxCheckBox* MakeCheck(bool Preferences::*setting, const wxString& label, const wxString& tip = "");
    wxSpinCtrl* MakeNumber(int Preferences::*setting, int smallest, int largest);
    wxComboBox* MakeFontName(wxString Preferences::*setting);
    wxTextCtrl* MakeText(wxString Preferences::*setting);
    // The fallback is the option that stands for values that have none.
    template <typename Value>
    wxChoice* MakeChoice(Value Preferences::*setting, const Options<Value>& options, int fallback,
                         int width) {
        auto* choice = new wxChoice(this, wxID_ANY);
        for (const auto& [label, value] : options) {
            const int item = choice->Append(label);
            if (value == shown.*setting) choice->SetSelection(item);
        }
        if (choice->GetSelection() == wxNOT_FOUND) choice->SetSelection(fallback);
        choice->SetMinSize(wxSize(std::max(choice->GetBestSize().x, FromDIP(width)), -1));
        ScrollInsteadOf(choice);
        StoreLater([=](Preferences& preferences) {
            preferences.*setting = options[static_cast<std::size_t>(choice->GetSelection())].second;
        });
        return choice;
    }

    // Settings whose controls a page makes itself.
    using Store = std::function<void(Preferences&)>;
    void StoreLater(Store store) { stores.push_back(std::move(store)); }
    // Someone who scrolls the page and passes over the control must not change it.
    void ScrollInsteadOf(wxWindow* control);

    const Preferences& shown;

private:
    std::vector<Store> stores;
};
