/*
 * Shows the present shortcut of a command and closes at the first usable key combination. Keys
 * reach OnKeyDown before the buttons see them, and ShortcutText decides which of them count. Both
 * a pressed shortcut and the Remove button end in Choose, so the caller gets wxID_OK either way
 * and tells them apart by whether the text is empty.
 */
#include "preferences/ShortcutCaptureDialog.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "preferences/ShortcutText.h"

ShortcutCaptureDialog::ShortcutCaptureDialog(wxWindow* parent, const wxString& commandLabel,
                                             const wxString& currentShortcut)
    : wxDialog(parent, wxID_ANY, "Set Shortcut"), shortcut(currentShortcut) {
    const int border = FromDIP(12);
    const wxSizerFlags below = wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, border);
    auto* column = new wxBoxSizer(wxVERTICAL);
    // Escaped, or an ampersand in the command's label would vanish and underline the next letter.
    column->Add(
        new wxStaticText(this, wxID_ANY,
                         "Press the new shortcut for \"" + wxControl::EscapeMnemonics(commandLabel) + "\"."),
        wxSizerFlags().Border(wxALL, border));

    shortcutLabel =
        new wxStaticText(this, wxID_ANY, shortcut.empty() ? "(unbound)" : shortcut, wxDefaultPosition,
                         FromDIP(wxSize(260, -1)), wxALIGN_CENTRE_HORIZONTAL | wxST_NO_AUTORESIZE);
    wxFont large = GetFont().Bold();
    large.SetPointSize(large.GetPointSize() + 3);
    // Set before the sizer is fitted, so that the dialog leaves room for the larger text.
    shortcutLabel->SetFont(large);
    column->Add(shortcutLabel, below);

    auto* hint = new wxStaticText(this, wxID_ANY,
                                  "Escape cancels. Use Remove to leave the command without a shortcut.");
    hint->Wrap(FromDIP(280));
    column->Add(hint, below);

    auto* buttons = new wxBoxSizer(wxHORIZONTAL);
    auto* remove = new wxButton(this, wxID_REMOVE, "Remove");
    buttons->Add(remove, wxSizerFlags().Border(wxRIGHT, FromDIP(8)));
    buttons->AddStretchSpacer();
    buttons->Add(new wxButton(this, wxID_CANCEL, "Cancel"));
    column->Add(buttons, below);
    SetSizerAndFit(column);
    CentreOnParent();

    remove->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { Choose(""); });
    // The char hook gets a key whichever child has the focus, and before Enter or Space can press
    // a button.
    Bind(wxEVT_CHAR_HOOK, &ShortcutCaptureDialog::OnKeyDown, this);
}

// Keys that make no shortcut are held back, too: none of them may press a button.
void ShortcutCaptureDialog::OnKeyDown(wxKeyEvent& event) {
    // Looks at the key alone, so Escape cancels with modifiers held as well and can never become
    // part of a shortcut here.
    if (event.GetKeyCode() == WXK_ESCAPE) return EndModal(wxID_CANCEL);
    // Ctrl+K gives "Ctrl+K" and closes the dialog. K alone gives an empty text, and the dialog
    // goes on waiting.
    const wxString pressed = ShortcutText(event.GetKeyCode(), event.GetModifiers());
    if (!pressed.empty()) Choose(pressed);
}

// An empty text is a valid choice and means removal. After a cancel this does not run, and the
// member still holds the shortcut that the dialog was opened with.
void ShortcutCaptureDialog::Choose(const wxString& chosen) {
    shortcut = chosen;
    shortcutLabel->SetLabelText(chosen);
    EndModal(wxID_OK);
}
