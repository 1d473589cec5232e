#include "window/LastFocus.h"

#include "platform/KeyboardFocus.h"

LastFocus::LastFocus(wxWindow& window) : window(window) {
    window.Bind(wxEVT_CHILD_FOCUS, &LastFocus::OnChildFocus, this);
}

LastFocus::~LastFocus() {
    window.Unbind(wxEVT_CHILD_FOCUS, &LastFocus::OnChildFocus, this);
}

void LastFocus::OnChildFocus(wxChildFocusEvent& event) {
    event.Skip();
    control = event.GetWindow();
}

bool LastFocus::GiveBack() const {
    if (!control || !control->IsShownOnScreen()) return false;
    control->UpdateWindowUI(); // not done while it was hidden
    if (!control->IsEnabled()) return false;
    FocusAsItWas(*control);
    return true;
}
