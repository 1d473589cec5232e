#pragma once

#include <wx/dialog.h>

class wxStaticText;

// Waits for one key combination.
class ShortcutCaptureDialog : public wxDialog {
public:
    ShortcutCaptureDialog(wxWindow* parent, const wxString& commandLabel, const wxString& currentShortcut);

    wxString shortcut; // the pressed one after wxID_OK; empty when there is to be none

private:
    void OnKeyDown(wxKeyEvent& event);
    void Choose(const wxString& chosen);

    wxStaticText* shortcutLabel;
};
