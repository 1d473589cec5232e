#pragma once

#include <wx/frame.h>

#include "window/LastFocus.h"

class ThemeColors;
class wxCheckBox;
class wxPanel;
class wxTextCtrl;

// A free tool window beside the main window, which owns it. AppController::OpenPopup opens one and gives it
// its colours and keys.
class PopupFrame : public wxFrame {
public:
    // A window that hides keeps what the user did in it until it is opened again.
    enum class WhenClosed { Hide, Destroy };

    PopupFrame(wxWindow* parent, const wxString& title, const wxSize& size, // in device-independent pixels
               WhenClosed whenClosed = WhenClosed::Hide, long style = wxDEFAULT_FRAME_STYLE);

    // Windows with more than a panel and texts colour the rest, too.
    virtual void ApplyTheme(const ThemeColors& colours);
    void SetStayOnTop(bool stay);
    bool Show(bool show = true) override;

protected:
    wxCheckBox* MakeStayOnTopBox(); // "Always on Top", on the panel
    // Gives the field the keyboard with its text selected, once the window is up.
    void FocusField(wxTextCtrl& field);

    wxPanel* const panel; // fills the window

private:
    const LastFocus lastFocus{*this};
};
