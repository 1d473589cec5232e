#pragma once

class wxWindow;

// The text that has the keyboard, and how far the user has come in it. None for other windows.
struct TypingPlace {
    static TypingPlace Now();
    // Whether the user has not typed on since, and so waits for what was asked for.
    bool StillHolds() const;
    bool operator==(const TypingPlace&) const = default;

    const wxWindow* text = nullptr;
    long length = 0;
    long caret = 0;
};
