/*
 * Takes the stay-on-top style from the program's windows while a `NothingStaysOnTop` lives, and
 * gives it back when the last one goes. `DialogsInFront` makes one for each modal dialog that
 * opens and drops one when a dialog closes, so nested dialogs share the count and the list below.
 */
#include "window/DialogsInFront.h"

#include <algorithm>
#include <utility>

#include <wx/app.h>
#include <wx/dialog.h>
#include <wx/weakref.h>

#include "platform/WindowPlace.h"

namespace {

int holders = 0;
// Weak references, since a window may be destroyed before its style is due back.
std::vector<wxWindowRef> lowered; // stay on top again afterwards

} // namespace

bool DoesAnythingStayOnTop() {
    return std::ranges::any_of(wxTopLevelWindows, [](const wxWindow* window) {
        return window->IsShown() && window->HasFlag(wxSTAY_ON_TOP);
    });
}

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

DialogsInFront::DialogsInFront() {
    Register();
    wxTheApp->Bind(wxEVT_ACTIVATE, &DialogsInFront::OnActivate, this);
}

DialogsInFront::~DialogsInFront() {
    // The application object may be gone already when the program ends.
    if (wxTheApp) wxTheApp->Unbind(wxEVT_ACTIVATE, &DialogsInFront::OnActivate, this);
}

// Child windows send this event, too, and lie behind no dialog.
void DialogsInFront::OnActivate(wxActivateEvent& event) {
    event.Skip();
    if (event.GetActive() && wxDynamicCast(event.GetEventObject(), wxTopLevelWindow)) RaiseOpenDialog();
}

int DialogsInFront::Enter(wxDialog*) {
    openDialogs.push_back(std::make_unique<NothingStaysOnTop>());
    // Lets the dialog open as usual; another value would become its answer without showing it.
    return wxID_NONE;
}

void DialogsInFront::Exit(wxDialog*) {
    if (!openDialogs.empty()) openDialogs.pop_back();
}
