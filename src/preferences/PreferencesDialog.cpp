/*
 * Puts the settings pages into a notebook and leaves the storing to them. AddPages keeps one
 * function for each page, and StoreInto runs them when the caller asks; until then, what the user
 * entered lives in the controls. A reset takes another way: it queues an event for the application
 * and closes the dialog as if cancelled.
 */
#include "preferences/PreferencesDialog.h"

#include <algorithm>

#include <wx/app.h>
#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/notebook.h>
#include <wx/settings.h>
#include <wx/sizer.h>

#include "platform/NotebookTabs.h"
#include "platform/WindowPlace.h"
#include "preferences/ColorsPage.h"
#include "preferences/CommandLinePage.h"
#include "preferences/EditorPage.h"
#include "preferences/GeneralPage.h"
#include "preferences/PathsPage.h"
#include "preferences/ShortcutsPage.h"
#include "window/WindowHelpers.h"

wxDEFINE_EVENT(EVT_RESTART_WITH_DEFAULTS, wxCommandEvent);

// The pages built on SettingsPage keep a reference to the shown record, so it has to outlive the
// dialog. The size is converted with the parent's scale, since the dialog's own window does not
// exist yet at this point.
PreferencesDialog::PreferencesDialog(wxWindow* parent, const Preferences& shown,
                                     std::function<void(int)> previewOpacity)
    : wxDialog(parent, wxID_ANY, "Preferences", wxDefaultPosition, FromDIP(wxSize(600, 650), parent),
               wxDEFAULT_DIALOG_STYLE | wxRESIZE_BORDER) {
    auto* notebook = new wxNotebook(this, wxID_ANY);
    AddPages(*notebook, shown, std::move(previewOpacity));

    const int border = FromDIP(10);
    auto* column = new wxBoxSizer(wxVERTICAL);
    column->Add(notebook, wxSizerFlags(1).Expand().Border(wxALL, border));
    column->Add(MakeButtons(), wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, border));
    SetSizer(column);
    SetMinSize(FromDIP(wxSize(400, 400)));
    // Large text needs more than the usual width; the pages scroll only from top to bottom.
    const int pages = column->CalcMin().x + wxSystemSettings::GetMetric(wxSYS_VSCROLL_X, this);
    const int tabs = WidthOfTabs(*notebook) + 2 * border;
    // This can only widen: with a client width of 590, pages of 640 and tabs of 560 it becomes
    // 640. The height stays as it was.
    SetClientSize(std::max({GetClientSize().x, pages, tabs}), GetClientSize().y);
    // Has to follow the widening, because centring uses the size of the moment.
    CentreOnParent();
    FitFrameToDisplay(*this);
    KeepPlaceWhenShown(*this);
}

void PreferencesDialog::AddPages(wxNotebook& notebook, const Preferences& shown,
                                 std::function<void(int)> previewOpacity) {
    // Takes each page by its own type, since StoreInto is not virtual in SettingsPage: a page with
    // a version of its own gets that one called. The notebook owns the pages, so the captured
    // pointers last as long as the dialog's windows.
    const auto add = [&](auto* page, const char* title) {
        notebook.AddPage(page, title);
        stores.push_back([page](Preferences& preferences) { page->StoreInto(preferences); });
    };
    add(new GeneralPage(&notebook, shown), "General");
    add(new EditorPage(&notebook, shown), "Editor");
    add(new CommandLinePage(&notebook, shown, std::move(previewOpacity)), "Command Line");
    add(new ShortcutsPage(&notebook, shown), "Shortcuts");
    // Kept apart from the others because ColoursWereReset has to ask this page later.
    add(colours = new ColorsPage(&notebook, shown), "Colors");
    add(new PathsPage(&notebook, shown), "Paths");
}

wxSizer* PreferencesDialog::MakeButtons() {
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    auto* reset = new wxButton(this, wxID_ANY, "Reset to Defaults");
    reset->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ResetToDefaults(); });
    row->Add(reset, wxSizerFlags().CentreVertical());
    row->AddStretchSpacer();
    row->Add(CreateButtonSizer(wxOK | wxCANCEL), wxSizerFlags().CentreVertical());
    return row;
}

void PreferencesDialog::StoreInto(Preferences& preferences) const {
    for (const auto& store : stores)
        store(preferences);
}

// Asks the page itself, so it has to be called before the dialog is destroyed.
bool PreferencesDialog::ColoursWereReset() const {
    return colours->WasReset();
}

void PreferencesDialog::ResetToDefaults() {
    if (wxMessageBox("Reset all preferences to their defaults?\n\nThe application will restart.",
                     "Reset to Defaults", wxYES_NO | wxYES_DEFAULT | wxICON_WARNING, this) != wxYES)
        return;
    // The answer comes when this dialog has gone.
    wxQueueEvent(wxTheApp, new wxCommandEvent(EVT_RESTART_WITH_DEFAULTS));
    // Not wxID_OK, or the caller would go on to store the values that are still in the controls.
    EndModal(wxID_CANCEL);
}
