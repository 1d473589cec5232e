/*
 * Takes a snapshot of the focused editable text and later compares it with a new one to tell
 * whether the user has moved on.
 */
#include "window/TypingPlace.h"

#include <wx/textentry.h>
#include <wx/window.h>

TypingPlace TypingPlace::Now() {
    const wxWindow* focused = wxWindow::FindFocus();
    const auto* text = dynamic_cast<const wxTextEntryBase*>(focused);
    if (!text || !text->IsEditable()) return {};
    return {focused, text->GetLastPosition(), text->GetInsertionPoint()};
}

bool TypingPlace::StillHolds() const {
    const TypingPlace now = Now();
    // Focus on something that is no editable text, such as a button, also counts as still waiting.
    return !now.text || now == *this;
}
