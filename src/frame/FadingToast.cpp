/*
 * Shows a brief borderless message window that is hidden rather than destroyed, so one object
 * serves for message after message. ShowAt resets the text, colours, place and countdown, then
 * starts the timer. OnTimer uses up the hold ticks first and then lowers the opacity until the
 * window hides. Moving the mouse over it ends this early.
 */
#include "frame/FadingToast.h"

#include <wx/display.h>
#include <wx/panel.h>
#include <wx/settings.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "window/ScreenPlacement.h"

namespace {

constexpr int tickMilliseconds = 30;
constexpr int holdTicksBeforeFading = 30;
constexpr int holdTicksWithoutFading = 60;
constexpr int opacityStep = 8;

wxRect DisplayAreaAt(const wxPoint& point) {
    const int display = wxDisplay::GetFromPoint(point);
    // A point on no display gives wxNOT_FOUND, which is -1; the first display then stands in.
    return wxDisplay(static_cast<unsigned int>(std::max(display, 0))).GetClientArea();
}

} // namespace

FadingToast::FadingToast(wxWindow* parent)
    : wxFrame(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
              wxBORDER_NONE | wxFRAME_NO_TASKBAR | wxFRAME_TOOL_WINDOW | wxFRAME_FLOAT_ON_PARENT),
      panel(new wxPanel(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxBORDER_SIMPLE)),
      label(new wxStaticText(panel, wxID_ANY, "")), timer(this), canFade(CanSetTransparent()) {
    auto* textSizer = new wxBoxSizer(wxHORIZONTAL);
    textSizer->Add(label, 0, wxALL, FromDIP(6));
    panel->SetSizer(textSizer);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(panel, 1, wxEXPAND);
    SetSizer(sizer);
    Bind(wxEVT_TIMER, &FadingToast::OnTimer, this);
    // It makes way for the mouse: a click is meant for what lies below, such as the next script's tab.
    for (wxWindow* part : std::initializer_list<wxWindow*>{panel, label})
        part->Bind(wxEVT_MOTION, [this](wxMouseEvent&) { Close(); });
    // The user has closed it; the next message needs it again.
    Bind(wxEVT_CLOSE_WINDOW, [this](wxCloseEvent&) {
        // Without Skip the default handler, which would destroy the window, doesn't run.
        timer.Stop();
        Hide();
    });
}

void FadingToast::ShowAt(const wxString& text, int x, int y) {
    timer.Stop();
    // The theme may have changed since the last message.
    panel->SetBackgroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_INFOBK));
    label->SetForegroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_INFOTEXT));
    label->SetLabel(text);
    panel->Layout();
    // The size must fit the new text before Move, which places the toast by GetSize.
    Fit();
    Move(ScreenPlacement::PlaceToast({x, y}, GetSize(), DisplayAreaAt({x, y})));

    opacity = 255;
    holdTicks = canFade ? holdTicksBeforeFading : holdTicksWithoutFading;
    if (canFade) SetTransparent(255);
    ShowWithoutActivating();
    timer.Start(tickMilliseconds);
}

void FadingToast::OnTimer(wxTimerEvent&) {
    if (holdTicks > 0) {
        --holdTicks;
        // Without fading, the last hold tick goes on to hide the window, after 60 * 30 = 1800 ms.
        if (holdTicks > 0 || canFade) return;
    }
    // From 255 in steps of 8, the 31st leaves 7 and the 32nd hides the window.
    opacity -= opacityStep;
    if (canFade && opacity > 0) {
        SetTransparent(static_cast<wxByte>(opacity));
        return;
    }
    timer.Stop();
    Hide();
}
