#include "window/LastFocus.h"

#include <utility>

#include <wx/choice.h>
#include <wx/toplevel.h>

#include "platform/KeyboardFocus.h"

namespace {

const LastFocus* latest = nullptr; // where the keyboard has gone last

} // namespace

LastFocus::LastFocus(wxWindow& window) : window(window) {
    window.Bind(wxEVT_CHILD_FOCUS, &LastFocus::OnChildFocus, this);
    window.Bind(wxEVT_IDLE, &LastFocus::OnIdle, this);
}

LastFocus::~LastFocus() {
    window.Unbind(wxEVT_CHILD_FOCUS, &LastFocus::OnChildFocus, this);
    window.Unbind(wxEVT_IDLE, &LastFocus::OnIdle, this);
}

void LastFocus::OnChildFocus(wxChildFocusEvent& event) {
    event.Skip();
    control = event.GetWindow();
    latest = this;
}

// The toolkit tells nobody when a drop-down list gets the keyboard. A button that its own click has greyed
// leaves it to nobody: a tool window's shortcuts don't work, and an arrow key would go to any pane.
void LastFocus::OnIdle(wxIdleEvent& event) {
    event.Skip();
    if (!window.IsShownOnScreen()) return;
    auto* frame = dynamic_cast<wxTopLevelWindow*>(wxGetTopLevelParent(&window));
    if (!frame || !frame->IsActive()) return;
    wxWindow* focused = FindFocusInside(window);
    if (std::exchange(focusWhenIdle, focused) != focused && dynamic_cast<wxChoice*>(focused)) {
        wxChildFocusEvent childFocus(focused);
        focused->ProcessWindowEvent(childFocus);
    }
    if (focused || wxWindow::FindFocus() || latest != this || !control) return;
    if (!control->IsEnabled() || !control->IsShownOnScreen()) window.SetFocus();
}

bool LastFocus::GiveBack() const {
    if (!control || !control->IsShownOnScreen()) return false;
    control->UpdateWindowUI(); // not done while it was hidden
    if (!control->IsEnabled()) return false;
    FocusAsItWas(*control);
    return true;
}
