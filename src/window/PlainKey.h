#pragma once

#include <wx/defs.h>

// The key with the same meaning on the main part of the keyboard: the number pad has codes of its own.
inline int PlainKey(int key) {
    switch (key) {
    case WXK_NUMPAD_SPACE:
        return WXK_SPACE;
    case WXK_NUMPAD_TAB:
        return WXK_TAB;
    case WXK_NUMPAD_ENTER:
        return WXK_RETURN;
    case WXK_NUMPAD_INSERT:
        return WXK_INSERT;
    case WXK_NUMPAD_DELETE:
        return WXK_DELETE;
    case WXK_NUMPAD_HOME:
        return WXK_HOME;
    case WXK_NUMPAD_END:
        return WXK_END;
    case WXK_NUMPAD_PAGEUP:
        return WXK_PAGEUP;
    case WXK_NUMPAD_PAGEDOWN:
        return WXK_PAGEDOWN;
    case WXK_NUMPAD_LEFT:
        return WXK_LEFT;
    case WXK_NUMPAD_RIGHT:
        return WXK_RIGHT;
    case WXK_NUMPAD_UP:
        return WXK_UP;
    case WXK_NUMPAD_DOWN:
        return WXK_DOWN;
    default:
        return key;
    }
}
