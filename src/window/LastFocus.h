#pragma once

#include <wx/weakref.h>
#include <wx/window.h>

// Remembers which control inside a window had the keyboard last. A member of that window, which gets the
// keyboard itself when that control loses it to nobody.
class LastFocus {
public:
    explicit LastFocus(wxWindow& window);
    ~LastFocus();
    LastFocus(const LastFocus&) = delete;
    LastFocus& operator=(const LastFocus&) = delete;

    // The control gets the keyboard back, with its caret and selection as they were. False when there is none
    // or it can't take it: it may be greyed or hidden by now.
    bool GiveBack() const;

private:
    void OnChildFocus(wxChildFocusEvent& event);
    void OnIdle(wxIdleEvent& event);

    wxWindow& window;
    wxWeakRef<wxWindow> control;
    const wxWindow* focusWhenIdle = nullptr;
};
