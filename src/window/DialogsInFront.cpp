#include "window/DialogsInFront.h"

#include <utility>

#include <wx/dialog.h>

int DialogsInFront::Enter(wxDialog*) {
    ++openDialogs;
    for (wxWindow* window : wxTopLevelWindows) {
        if (!window->HasFlag(wxSTAY_ON_TOP)) continue;
        window->ToggleWindowStyle(wxSTAY_ON_TOP);
        lowered.emplace_back(window);
    }
    return wxID_NONE;
}

void DialogsInFront::Exit(wxDialog*) {
    if (--openDialogs > 0) return;
    for (const wxWindowRef& window : std::exchange(lowered, {}))
        if (window && !window->HasFlag(wxSTAY_ON_TOP)) window->ToggleWindowStyle(wxSTAY_ON_TOP);
}
