#pragma once

#include <wx/window.h>

// The first of the windows and those inside them that has the type and meets the condition; null when none
// does.
template <typename Window, typename Condition>
Window* Find(const wxWindowList& windows, Condition isWanted) {
    for (wxWindow* window : windows) {
        auto* found = dynamic_cast<Window*>(window);
        if (found && isWanted(*found)) return found;
        if (auto* inside = Find<Window>(window->GetChildren(), isWanted)) return inside;
    }
    return nullptr;
}
