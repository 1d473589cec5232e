#pragma once

#include <wx/frame.h>
#include <wx/timer.h>

class wxPanel;
class wxStaticText;

// A short message that fades away by itself and never takes the focus. Its parent owns it; it can be shown
// again and again.
class FadingToast : public wxFrame {
public:
    explicit FadingToast(wxWindow* parent);

    // The point is the toast's top right corner on the screen.
    void ShowAt(const wxString& text, int x, int y);

private:
    void OnTimer(wxTimerEvent& event);

    wxPanel* panel;
    wxStaticText* label;
    wxTimer timer;
    int holdTicks = 0;
    int opacity = 255;
    bool canFade;
};
