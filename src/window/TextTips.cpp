#include "window/TextTips.h"

#include <utility>

#include <wx/stc/stc.h>
#include <wx/utils.h>

namespace {

constexpr int roundingError = 3; // pixels, on a scaled display

} // namespace

void OnMouseRest(wxStyledTextCtrl& text, int milliseconds, std::function<void(wxStyledTextEvent&)> show) {
    text.SetMouseDwellTime(milliseconds);
    // The control does not notice that the mouse leaves it: it would show tips for where the mouse was last,
    // and keep them in front of whatever window comes there.
    text.Bind(wxEVT_STC_DWELLSTART, [&text, show = std::move(show)](wxStyledTextEvent& event) {
        const wxRect restingPlace = wxRect(event.GetX(), event.GetY(), 1, 1).Inflate(roundingError);
        if (restingPlace.Contains(text.ScreenToClient(wxGetMousePosition()))) show(event);
    });
    const auto hideTip = [&text](wxEvent& event) {
        event.Skip();
        if (!text.IsBeingDeleted()) text.CallTipCancel();
    };
    text.Bind(wxEVT_STC_DWELLEND, hideTip);
    text.Bind(wxEVT_LEAVE_WINDOW, hideTip);
    text.Bind(wxEVT_KILL_FOCUS, hideTip);
}
