#pragma once

#include <functional>

#include <wx/string.h>

#include "platform/GlobalKey.h"

// A shortcut that works while other programs have the keyboard.
class GlobalHotkey {
public:
    // Takes the place of the one before, also when it fails. An empty text registers nothing.
    bool Register(const wxString& shortcut, std::function<void()> action, wxString& error);
    void Unregister() { key.Release(); }
    bool IsRegistered() const { return key.IsHeld(); }

private:
    GlobalKey key;
};
