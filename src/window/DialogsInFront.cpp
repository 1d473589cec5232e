#include "window/DialogsInFront.h"

#include <utility>

#include <wx/dialog.h>
#include <wx/weakref.h>

namespace {

int holders = 0;
std::vector<wxWindowRef> lowered; // stay on top again afterwards

} // namespace

NothingStaysOnTop::NothingStaysOnTop() {
    ++holders;
    for (wxWindow* window : wxTopLevelWindows) {
        if (!window->HasFlag(wxSTAY_ON_TOP)) continue;
        window->ToggleWindowStyle(wxSTAY_ON_TOP);
        lowered.emplace_back(window);
    }
}

NothingStaysOnTop::~NothingStaysOnTop() {
    if (--holders > 0) return;
    for (const wxWindowRef& window : std::exchange(lowered, {}))
        if (window && !window->HasFlag(wxSTAY_ON_TOP)) window->ToggleWindowStyle(wxSTAY_ON_TOP);
}

int DialogsInFront::Enter(wxDialog*) {
    openDialogs.push_back(std::make_unique<NothingStaysOnTop>());
    return wxID_NONE;
}

void DialogsInFront::Exit(wxDialog*) {
    if (!openDialogs.empty()) openDialogs.pop_back();
}
