/*
 * Gives the settings pages their layout and ties controls to members of Preferences. A Make
 * function does both halves of that: it fills the control from the shown record and leaves a
 * function that later writes the control's value back. StoreInto runs these functions in the order
 * they were added. Making a control does not place it; the page still has to add it to a group or
 * form.
 */
#include "preferences/SettingsPage.h"

#include <wx/checkbox.h>
#include <wx/combobox.h>
#include <wx/fontenum.h>
#include <wx/settings.h>
#include <wx/spinctrl.h>
#include <wx/statbox.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "window/PropertyForm.h"

namespace {

constexpr int pageBorder = 10;
constexpr int groupBorder = 5;
constexpr int hintWidth = 460;

// Those that the program is made for, then all of this system that suit code.
wxArrayString OfferedFonts() {
    wxArrayString fonts;
    // These head the list whether or not they are installed.
    for (const char* known : {"Consolas", "Cascadia Mono", "Courier New", "Lucida Console"})
        fonts.Add(known);
    // The last argument limits the search to fonts of fixed width.
    wxArrayString installed = wxFontEnumerator::GetFacenames(wxFONTENCODING_SYSTEM, true);
    installed.Sort();
    // Ignores case, so an installed "consolas" does not appear a second time beside "Consolas".
    for (const wxString& font : installed)
        if (fonts.Index(font, false) == wxNOT_FOUND) fonts.Add(font);
    return fonts;
}

} // namespace

// Keeps a reference to the record, not a copy, so the record must live as long as the page. A
// horizontal rate of 0 leaves only scrolling up and down.
SettingsPage::SettingsPage(wxWindow* notebook, const Preferences& shown)
    : ScrolledForm(notebook), shown(shown) {
    SetScrollRate(0, FromDIP(10));
    SetSizer(new wxBoxSizer(wxVERTICAL));
    // Groups have no border at the top; the gap above each is the bottom border of the one before.
    // The first needs this space instead.
    GetSizer()->AddSpacer(FromDIP(pageBorder));
}

void SettingsPage::StoreInto(Preferences& preferences) const {
    for (const Store& store : stores)
        store(preferences);
}

wxSizer* SettingsPage::AddGroup(const wxString& title) {
    auto* group = new wxStaticBoxSizer(wxVERTICAL, this, title);
    GetSizer()->Add(group, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, FromDIP(pageBorder));
    return group;
}

PropertyForm* SettingsPage::AddForm(wxSizer* group) {
    auto* form = new PropertyForm(this, {FromDIP(5), FromDIP(10)});
    group->Add(form, 0, wxEXPAND | wxALL, FromDIP(groupBorder));
    return form;
}

// Only the first control gets a border at the top. With one on each, the gap between two controls
// would be 5 + 5 instead of 5.
void SettingsPage::AddToGroup(wxSizer* group, wxWindow* control) {
    const int top = group->IsEmpty() ? wxTOP : 0;
    group->Add(control, 0, wxLEFT | wxRIGHT | wxBOTTOM | top, FromDIP(groupBorder));
}

void SettingsPage::AddHint(wxSizer* group, const wxString& text) {
    auto* hint = new wxStaticText(this, wxID_ANY, text);
    wxFont font = GetFont();
    font.SetPointSize(font.GetPointSize() - 1);
    hint->SetFont(font);
    hint->SetForegroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_GRAYTEXT));
    // Must follow SetFont, because the line breaks are worked out with the font in use at the
    // time.
    hint->Wrap(FromDIP(hintWidth));
    AddToGroup(group, hint);
}

// The stored function holds the pointer to the control and reads it only when it runs, so it gets
// the user's last choice and not the value shown at first.
wxCheckBox* SettingsPage::MakeCheck(bool Preferences::*setting, const wxString& label, const wxString& tip) {
    auto* check = new wxCheckBox(this, wxID_ANY, label);
    check->SetValue(shown.*setting);
    if (!tip.empty()) check->SetToolTip(tip);
    StoreLater([=](Preferences& preferences) { preferences.*setting = check->GetValue(); });
    return check;
}

wxSpinCtrl* SettingsPage::MakeNumber(int Preferences::*setting, int smallest, int largest) {
    auto* number = new wxSpinCtrl(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxSP_ARROW_KEYS,
                                  smallest, largest, shown.*setting);
    ScrollInsteadOf(number);
    StoreLater([=](Preferences& preferences) { preferences.*setting = number->GetValue(); });
    return number;
}

// The user can also type a name, so a stored font that is not in the list is still shown and
// survives storing.
wxComboBox* SettingsPage::MakeFontName(wxString Preferences::*setting) {
    auto* name = new wxComboBox(this, wxID_ANY, shown.*setting, wxDefaultPosition, FromDIP(wxSize(200, -1)),
                                OfferedFonts());
    ScrollInsteadOf(name);
    StoreLater([=](Preferences& preferences) { preferences.*setting = name->GetValue(); });
    return name;
}

wxTextCtrl* SettingsPage::MakeText(wxString Preferences::*setting) {
    auto* text = new wxTextCtrl(this, wxID_ANY, shown.*setting);
    StoreLater([=](Preferences& preferences) { preferences.*setting = text->GetValue(); });
    return text;
}

// Hands the wheel to the page's own scrolling. Number fields, font lists and choices need this,
// since the wheel would change their value; check boxes and text lines do not react that way.
void SettingsPage::ScrollInsteadOf(wxWindow* control) {
    control->Bind(wxEVT_MOUSEWHEEL, [this](wxMouseEvent& event) { HandleOnMouseWheel(event); });
}
