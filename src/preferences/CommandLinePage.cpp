/*
 * Builds the settings of the command line, its popup and the global shortcut. Simple settings hand
 * a pointer to their Preferences member to the Make methods of the base class. The opacity and the
 * shortcut register a function with StoreLater instead, which writes their value into the
 * Preferences it is given. Until then the shortcut lives in globalHotkeyText, and the opacity in
 * its slider, which also reports each move to the preview.
 */
#include "preferences/CommandLinePage.h"

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/combobox.h>
#include <wx/slider.h>
#include <wx/spinctrl.h>
#include <wx/stattext.h>

#include "app/ProductInfo.h"
#include "preferences/ShortcutCaptureDialog.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

using P = Preferences;

CommandLinePage::CommandLinePage(wxWindow* notebook, const Preferences& shown,
                                 std::function<void(int)> previewOpacity)
    : SettingsPage(notebook, shown), globalHotkeyText(shown.globalHotkey) {
    AddFont();
    AddRunning();
    AddPopup(std::move(previewOpacity));
    AddGlobalHotkey();
}

void CommandLinePage::AddFont() {
    wxSizer* group = AddGroup("Command Line Font");
    wxCheckBox* useEditorFont = MakeCheck(&P::commandLineUseEditorFont, "Use the editor font");
    AddToGroup(group, useEditorFont);

    PropertyForm* form = AddForm(group);
    wxComboBox* name = form->AddRow("Font:", MakeFontName(&P::commandLineFontName));
    name->SetToolTip("The command line always uses a fixed-width font to properly display columns.");
    wxSpinCtrl* size =
        form->AddRow("Size:", MakeNumber(&P::commandLineFontSize, 6, 72), PropertyForm::Width::Natural);

    // Captures the control pointers by value, because the handler below runs long after this
    // method has returned.
    const auto enable = [=] {
        name->Enable(!useEditorFont->GetValue());
        size->Enable(!useEditorFont->GetValue());
    };
    useEditorFont->Bind(wxEVT_CHECKBOX, [=](wxCommandEvent&) { enable(); });
    // Sets the first state, since the handler runs only when the user clicks the box.
    enable();
}

void CommandLinePage::AddRunning() {
    AddToGroup(AddGroup("Running Commands"),
               MakeCheck(&P::assumeHots, "Retry with the agent under the pointer",
                         "If a command fails because its TARG is invalid, retry it with targ hots. Orvane "
                         "Edition uses targ hotr to include click-through agents."));
}

void CommandLinePage::AddPopup(std::function<void(int)> previewOpacity) {
    // As a wxString it can be joined by + with the literals before and after it.
    const wxString product = ProductInfo::name;
    wxSizer* group = AddGroup("Popup Command Line");
    AddToGroup(group, MakeCheck(&P::rememberOverlayPosition, "Remember popup position when reopening",
                                "Reopen the popup where you last moved it. Its position resets when " +
                                    product + " restarts."));
    AddToGroup(group, MakeCheck(&P::attachToGame, "Attach to the bottom of the game window",
                                "The popup attaches to the bottom of the game window. If no game is running, "
                                "it stays with " +
                                    product + ". NOTE: Fullscreen is not supported."));
    AddOpacity(group, std::move(previewOpacity));
}

void CommandLinePage::AddOpacity(wxSizer* group, std::function<void(int)> previewOpacity) {
    auto* title = new wxStaticText(this, wxID_ANY, "Popup Opacity:"); // first: it names the slider
    // The range ends at 20 percent, so the popup cannot be made fully transparent here.
    auto* slider = new wxSlider(this, wxID_ANY, shown.overlayOpacity, 20, 100, wxDefaultPosition,
                                FromDIP(wxSize(180, -1)), wxSL_HORIZONTAL);
    auto* label = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, FromDIP(wxSize(45, -1)));
    // The doubled percent sign prints one: a value of 85 gives "85%".
    const auto showValue = [=] { label->SetLabel(wxString::Format("%d%%", slider->GetValue())); };
    showValue();
    slider->Bind(wxEVT_SLIDER, [=](wxCommandEvent&) {
        showValue();
        // Only tries the value out; the Preferences get it from the function given to StoreLater
        // below. The caller has to pass a callable function, as an empty one throws when it is
        // called.
        previewOpacity(slider->GetValue());
    });
    ScrollInsteadOf(slider);
    // The slider is read when this function runs, not now, so the last position counts.
    StoreLater([=](Preferences& preferences) { preferences.overlayOpacity = slider->GetValue(); });

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(title, InRow(*this, 8));
    row->Add(slider, InRow(*this, 8).Proportion(1));
    row->Add(label, InRow(*this));
    group->Add(row, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
}

void CommandLinePage::AddGlobalHotkey() {
    wxSizer* group = AddGroup("Open From Anywhere");
    globalHotkeyEnabledCheck =
        MakeCheck(&P::globalHotkeyEnabled,
                  wxString::Format("Open the popup even when %s is not in front", ProductInfo::name),
                  "Global keyboard shortcut that will invoke the popup command line from anywhere.");
    AddToGroup(group, globalHotkeyEnabledCheck);

    // wxST_NO_AUTORESIZE keeps the label from fitting itself to each new text;
    // UpdateGlobalHotkeyControls sets its width instead.
    globalHotkeyLabel =
        new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, FromDIP(wxSize(140, -1)), wxST_NO_AUTORESIZE);
    globalHotkeyLabel->SetFont(globalHotkeyLabel->GetFont().Bold());
    changeGlobalHotkeyButton = new wxButton(this, wxID_ANY, "Change...");
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(new wxStaticText(this, wxID_ANY, "Shortcut:"), InRow(*this, 8));
    row->Add(globalHotkeyLabel, InRow(*this, 8));
    row->Add(changeGlobalHotkeyButton, InRow(*this));
    group->Add(row, wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));

    changeGlobalHotkeyButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ChangeGlobalHotkey(); });
    globalHotkeyEnabledCheck->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { UpdateGlobalHotkeyControls(); });
    StoreLater([this](Preferences& preferences) {
        preferences.globalHotkey = globalHotkeyText;
        // Without a shortcut nothing could open the popup, so the setting is turned off here even
        // when the box is ticked.
        if (globalHotkeyText.empty()) preferences.globalHotkeyEnabled = false;
    });
    // Fills the label, which was made without text, and needs all three controls to exist.
    UpdateGlobalHotkeyControls();
}

void CommandLinePage::ChangeGlobalHotkey() {
    ShortcutCaptureDialog dialog(wxGetTopLevelParent(this), "the popup command line", globalHotkeyText);
    // Cancel keeps the old shortcut. A new one goes only into globalHotkeyText here and reaches
    // the Preferences through the function registered in AddGlobalHotkey.
    if (dialog.ShowModal() != wxID_OK) return;
    globalHotkeyText = dialog.shortcut;
    UpdateGlobalHotkeyControls();
}

// Brings the label and the button in line with globalHotkeyText and the check box; to be called
// after a change of either. Clearing the box leaves the text as it is, so ticking it again finds
// the old shortcut.
void CommandLinePage::UpdateGlobalHotkeyControls() {
    const bool isEnabled = globalHotkeyEnabledCheck->GetValue();
    const wxString text = globalHotkeyText.empty() ? "(none)" : globalHotkeyText;
    // Unlike SetLabel, SetLabelText shows an & as it is instead of taking it for the mark of an
    // access key.
    globalHotkeyLabel->SetLabelText(text);
    // Keys with long names and all modifiers need more than the usual width.
    const int width = std::max(FromDIP(140), globalHotkeyLabel->GetTextExtent(text).x + FromDIP(4));
    // The sizer goes by the minimum size, and Layout then applies it. At normal scale a text 180
    // pixels wide gives max(140, 184) = 184, while one of 60 keeps 140, so the button moves only
    // for long shortcuts.
    globalHotkeyLabel->SetMinSize(wxSize(width, -1));
    Layout();
    globalHotkeyLabel->Enable(isEnabled);
    changeGlobalHotkeyButton->Enable(isEnabled);
}
