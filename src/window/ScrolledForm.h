#pragma once

#include <wx/scrolwin.h>

#include "platform/KeyboardFocus.h"

// Fields that scroll when their window is too small for all. One that the Tab key reaches comes into sight;
// what is clicked stays under the mouse, or a second click would meet something else.
class ScrolledForm : public wxScrolledWindow {
public:
    using wxScrolledWindow::wxScrolledWindow;

protected:
    bool ShouldScrollToChildOnFocus(wxWindow*) override { return !IsFocusFromClick(); }
};
