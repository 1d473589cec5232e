/*
 * Lets the user edit the colour overrides of two palettes with a single set of pickers. The
 * pickers hold the colours of the shown palette, while `palettes` holds those of the other.
 * ShowPalette therefore saves the pickers before it loads them anew, and StoreInto reads one
 * palette from the pickers and the other from `palettes`.
 */
#include "preferences/ColorsPage.h"

#include <wx/button.h>
#include <wx/clrpicker.h>
#include <wx/radiobut.h>
#include <wx/sizer.h>
#include <wx/statbox.h>

#include "app/Preferences.h"
#include "window/PropertyForm.h"
#include "window/ScrolledForm.h"

ColorsPage::ColorsPage(wxWindow* notebook, const Preferences& shown)
    : wxPanel(notebook), palettes{{{shown.lightColourOverrides}, {shown.darkColourOverrides}}},
      shownPalette(ThemeColors::ResolveTheme(shown.theme) == 1) {
    // The order matters: both Add methods put their parts into this sizer, and LoadColorPickers
    // looks up the pickers that AddPickers has made.
    SetSizer(new wxBoxSizer(wxVERTICAL));
    AddThemeChoice();
    AddPickers();
    LoadColorPickers();
}

void ColorsPage::AddThemeChoice() {
    auto* group = new wxStaticBoxSizer(wxHORIZONTAL, this, "Editing colors for");
    const auto add = [&](const char* label, std::size_t palette, long style) {
        auto* button = new wxRadioButton(this, wxID_ANY, label, wxDefaultPosition, wxDefaultSize, style);
        button->SetValue(palette == shownPalette);
        button->Bind(wxEVT_RADIOBUTTON, [this, palette](wxCommandEvent&) { ShowPalette(palette); });
        group->Add(button, wxSizerFlags().CentreVertical().Border(wxALL, FromDIP(5)));
    };
    // The number is the index into `palettes` and the theme number of ThemeColors. wxRB_GROUP on
    // the first button alone makes the two exclude each other.
    add("Light", 0, wxRB_GROUP);
    add("Dark", 1, 0);
    GetSizer()->Add(group, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
}

void ColorsPage::AddPickers() {
    auto* list = new ScrolledForm(this);
    list->SetScrollRate(0, FromDIP(10));
    auto* column = new wxBoxSizer(wxVERTICAL);
    wxString group;
    PropertyForm* form = nullptr;
    for (const ThemeColorKey& key : ThemeColors::Keys()) {
        // A box begins wherever the group differs from that of the key before, so the keys of a
        // group have to be neighbours: the order A, B, A would give three boxes. The first key
        // needs a group name, as `form` is null until a box is made.
        if (group != key.group) {
            group = key.group;
            auto* box = new wxStaticBoxSizer(wxVERTICAL, list, group);
            form = new PropertyForm(list, {FromDIP(4), FromDIP(10)});
            box->Add(form, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
            column->Add(box, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, FromDIP(5)));
        }
        colorPickers[key.key] =
            form->AddRow(key.label, new wxColourPickerCtrl(list, wxID_ANY), PropertyForm::Width::Natural);
    }
    column->AddSpacer(FromDIP(5));
    auto* reset = new wxButton(list, wxID_ANY, "Reset Colors to Theme Defaults");
    reset->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ResetColors(); });
    column->Add(reset, wxSizerFlags().Border(wxLEFT | wxBOTTOM, FromDIP(10)));
    list->SetSizer(column);
    GetSizer()->Add(list, wxSizerFlags(1).Expand());
}

void ColorsPage::StoreInto(Preferences& preferences) const {
    // With the dark palette shown, the light overrides come from palettes[0] and the dark ones
    // from the pickers.
    preferences.lightColourOverrides = shownPalette == 0 ? PickedOverrides() : palettes[0].overrides;
    preferences.darkColourOverrides = shownPalette == 1 ? PickedOverrides() : palettes[1].overrides;
}

// A colour that equals the palette's own is no override. Unknown keys stay.
ColorsPage::Overrides ColorsPage::PickedOverrides() const {
    Overrides overrides = palettes[shownPalette].overrides;
    const ThemeColors plain(static_cast<int>(shownPalette));
    for (const ThemeColorKey& key : ThemeColors::Keys()) {
        const wxColour picked = colorPickers.at(key.key)->GetColour();
        // Picking the default again erases an earlier override. With a black default and a red
        // override, picking black removes the key rather than storing black.
        if (picked == plain.*key.member)
            overrides.erase(key.key);
        else
            overrides[key.key] = picked;
    }
    return overrides;
}

void ColorsPage::LoadColorPickers() {
    // Starts from the theme's defaults, so a colour without an override shows its default.
    ThemeColors colours(static_cast<int>(shownPalette));
    colours.ApplyOverrides(palettes[shownPalette].overrides);
    for (const ThemeColorKey& key : ThemeColors::Keys())
        colorPickers.at(key.key)->SetColour(colours.*key.member);
}

void ColorsPage::ShowPalette(std::size_t palette) {
    // Has to come before the index changes: PickedOverrides compares with the defaults of
    // shownPalette, so light picks would otherwise be measured against the dark theme and stored
    // there.
    palettes[shownPalette].overrides = PickedOverrides();
    shownPalette = palette;
    LoadColorPickers();
}

void ColorsPage::ResetColors() {
    palettes[shownPalette].overrides.clear();
    // Stays set when the user picks new colours afterwards. The clearing above also drops
    // overrides whose keys have no picker.
    palettes[shownPalette].wasReset = true;
    LoadColorPickers();
}
