/*
 * Fills the General page with its groups of settings. Controls made by the Make functions are tied
 * to a member of Preferences and leave their own storing behind, so nothing here reads them back.
 * The file association buttons work differently: they act as soon as they are pressed, and
 * cancelling the dialog does not take that back.
 */
#include "preferences/GeneralPage.h"

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "app/ProductInfo.h"
#include "preferences/FileAssociations.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

using P = Preferences;

// Each call appends a group to the page, so their order here is the order from top to bottom.
GeneralPage::GeneralPage(wxWindow* notebook, const Preferences& shown) : SettingsPage(notebook, shown) {
    AddScriptorium();
    AddAppearance();
    AddFileAssociations();
    AddLinks();
}

void GeneralPage::AddScriptorium() {
    wxSizer* group = AddGroup("Scriptorium");
    AddToGroup(group,
               MakeCheck(&P::scriptoriumAutoLoad, "Load the scriptorium automatically when a game connects",
                         "Turn this off to load the scriptorium manually with Scriptorium > Refresh "
                         "(F5)."));
    AddToGroup(group,
               MakeCheck(&P::confirmReplaceScript, "Confirm before replacing existing scriptorium scripts",
                         "Ask before an injected event script replaces a script with the same classifier."));
}

void GeneralPage::AddAppearance() {
    wxSizer* group = AddGroup("Appearance");
    PropertyForm* form = AddForm(group);
    constexpr int width = 220;
    // The numbers are the stored values, not positions in the list: "Dark" comes third but stores
    // 1. The 0 behind the list is a position, the fallback. A stored value without an option, say
    // 7, therefore shows "Automatic" and is stored back as 2.
    form->AddRow(
        "Theme:", MakeChoice<int>(&P::theme, {{"Automatic", 2}, {"Light", 0}, {"Dark", 1}}, 0, width),
        PropertyForm::Width::Natural);
    // Here values and positions agree, so an unknown value shows the first layout and is stored
    // back as 0.
    form->AddRow(
        "Layout:", MakeChoice<int>(&P::layoutMode, {{"MDI (Classic)", 0}, {"IDE (Tabbed)", 1}}, 0, width),
        PropertyForm::Width::Natural);
    AddHint(group, "Layout changes take effect on restart.");
}

void GeneralPage::AddFileAssociations() {
    wxSizer* group = AddGroup("File Associations");
    AddToGroup(group, new wxStaticText(
                          this, wxID_ANY,
                          wxString::Format("Set %s as the default application for:", ProductInfo::title)));
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    for (const char* extension : {"cos", "cob", "agent", "seamonkeys"}) {
        auto* button = new wxButton(this, wxID_ANY, wxString(".") + extension, wxDefaultPosition,
                                    wxDefaultSize, wxBU_EXACTFIT);
        // Captures by value, because the button is pressed long after the loop variable is gone.
        // The copied pointer stays good, since it points to a string literal.
        button->Bind(wxEVT_BUTTON, [=, this](wxCommandEvent&) {
            wxString message;
            const bool isRegistered = RegisterFileAssociation(extension, message);
            // The same box reports success and failure; only the icon differs, as the message
            // already says what happened. Its parent is the dialog around this page.
            wxMessageBox(message, "File Associations",
                         wxOK | (isRegistered ? wxICON_INFORMATION : wxICON_EXCLAMATION),
                         wxGetTopLevelParent(this));
        });
        row->Add(button, InRow(*this, 5));
    }
    group->Add(row, wxSizerFlags().Border(wxLEFT | wxRIGHT | wxBOTTOM, FromDIP(5)));
}

void GeneralPage::AddLinks() {
    wxSizer* group = AddGroup("Links");
    wxTextCtrl* address = AddForm(group)->AddRow("Wiki URL:", MakeText(&P::wikiUrlTemplate));
    address->SetMinSize(FromDIP(wxSize(300, -1)));
    // Joined, not formatted: the %s in this text is meant for the user's eyes and must not be
    // taken for an argument.
    AddHint(group, wxString("Use %s as a placeholder for the command name (e.g. ") +
                       ProductInfo::wikiUrlTemplate + ")");
}
