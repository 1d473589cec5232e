#include "preferences/ShortcutText.h"

#include <algorithm>

#include <wx/accel.h>

namespace {

// Keys that only change others, and Tab, which the toolkit keeps for itself.
constexpr int unusableKeys[] = {
    WXK_SHIFT,         WXK_ALT,     WXK_CONTROL, WXK_RAW_CONTROL, WXK_WINDOWS_LEFT,
    WXK_WINDOWS_RIGHT, WXK_CAPITAL, WXK_NUMLOCK, WXK_TAB,         WXK_NUMPAD_TAB,
};

wxString KeyName(int keyCode) {
    // The toolkit has other names for these, and reads both.
    if (keyCode == WXK_PAGEUP) return "PgUp";
    if (keyCode == WXK_PAGEDOWN) return "PgDn";
    return wxAcceleratorEntry(wxACCEL_NORMAL, keyCode).ToString();
}

} // namespace

bool IsFunctionKey(int keyCode) {
    return keyCode >= WXK_F1 && keyCode <= WXK_F24;
}

wxString ShortcutText(int keyCode, int modifiers) {
    const bool isUnusable = std::ranges::find(unusableKeys, keyCode) != std::end(unusableKeys);
    modifiers &= wxMOD_CONTROL | wxMOD_ALT | wxMOD_SHIFT;
    // With Shift alone one types and selects.
    const bool isForText = !(modifiers & ~wxMOD_SHIFT) && !IsFunctionKey(keyCode);
    if (keyCode == WXK_NONE || isUnusable || isForText) return {};

    const wxString name = KeyName(keyCode);
    if (name.empty()) return {};
    wxString text;
    if (modifiers & wxMOD_CONTROL) text += "Ctrl+";
    if (modifiers & wxMOD_ALT) text += "Alt+";
    if (modifiers & wxMOD_SHIFT) text += "Shift+";
    text += name;
    return wxAcceleratorEntry().FromString(text) ? text : wxString();
}
