/*
 * Turns the text of a shortcut into a key grabbed from the whole system, and each way this can
 * fail into a message for the user.
 */
#include "preferences/GlobalHotkey.h"

#include <wx/accel.h>

#include "app/Fail.h"
#include "preferences/ShortcutText.h"

bool GlobalHotkey::Register(const wxString& shortcut, std::function<void()> action, wxString& error) {
    // Stands before all checks, so that the early returns below leave no earlier key held.
    Unregister();
    if (shortcut.empty()) return true;

    wxAcceleratorEntry entry;
    if (!entry.FromString(shortcut) || entry.GetKeyCode() == WXK_NONE)
        return Fail(error, "That shortcut cannot be used.");
    // "F9" alone passes, "K" alone does not: grabbed system-wide, a plain letter could no longer
    // be typed in other programs.
    if (entry.GetFlags() == wxACCEL_NORMAL && !IsFunctionKey(entry.GetKeyCode()))
        return Fail(error, "A global shortcut needs a modifier key, or a function key on its own.");

    switch (key.Grab(entry.GetFlags(), entry.GetKeyCode(), std::move(action))) {
    case GlobalKey::Result::Registered:
        return true;
    case GlobalKey::Result::UnknownKey:
        return Fail(error, "That key cannot be used as a global shortcut.");
    case GlobalKey::Result::Taken:
        return Fail(error, "Another application is already using that shortcut.");
    case GlobalKey::Result::NotAvailable:
        // Leaves the switch for the message at the end.
        break;
    }
    return Fail(error, "The main window is not ready to receive a global shortcut.");
}
