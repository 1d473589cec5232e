#pragma once

#include <functional>
#include <memory>

// One key combination that reaches the program whichever window has the keyboard.
class GlobalKey {
public:
    enum class Result {
        Registered,
        UnknownKey,   // not on this keyboard
        Taken,        // by another program
        NotAvailable, // the display has no such keys
    };

    GlobalKey();
    ~GlobalKey();

    // The toolkit's modifiers and key code. The action runs once for each press, when the key is let go, and
    // never while a dialog or a menu waits for an answer.
    Result Grab(int modifiers, int keyCode, std::function<void()> action);
    void Release();
    bool IsHeld() const { return connection != nullptr; }

private:
    class Connection;
    std::unique_ptr<Connection> connection;
};
