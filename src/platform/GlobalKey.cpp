#include "platform/GlobalKey.h"

#include <algorithm>
#include <cctype>
#include <optional>

#include <wx/accel.h>

#include <glib-unix.h>
#include <gtk/gtk.h>

#include <X11/XKBlib.h>
#include <X11/Xlib.h>
#include <X11/keysym.h>

namespace {

// While the key is down no window has the focus. So long after it was let go, all is as before.
constexpr int focusDelay = 50; // milliseconds

struct NamedKey {
    int keyCode;
    KeySym symbol;
};

constexpr NamedKey namedKeys[] = {
    {WXK_BACK, XK_BackSpace}, {WXK_TAB, XK_Tab},       {WXK_RETURN, XK_Return},  {WXK_ESCAPE, XK_Escape},
    {WXK_SPACE, XK_space},    {WXK_DELETE, XK_Delete}, {WXK_PAGEUP, XK_Page_Up}, {WXK_PAGEDOWN, XK_Page_Down},
    {WXK_END, XK_End},        {WXK_HOME, XK_Home},     {WXK_LEFT, XK_Left},      {WXK_UP, XK_Up},
    {WXK_RIGHT, XK_Right},    {WXK_DOWN, XK_Down},     {WXK_INSERT, XK_Insert},
};

constexpr int modifierMasks[][2] = {
    {wxACCEL_CTRL, ControlMask}, {wxACCEL_ALT, Mod1Mask}, {wxACCEL_SHIFT, ShiftMask}};

// The key works whether or not these are on.
constexpr unsigned int locks[] = {0, LockMask, Mod2Mask, LockMask | Mod2Mask};

bool IsCharacter(int keyCode) {
    return keyCode > ' ' && keyCode < 127;
}

KeySym SymbolOf(int keyCode) {
    // Letters have the codes of their capitals, whose key needs no Shift.
    if (IsCharacter(keyCode)) return static_cast<KeySym>(std::tolower(keyCode));
    if (keyCode >= WXK_F1 && keyCode <= WXK_F24) return static_cast<KeySym>(XK_F1 + keyCode - WXK_F1);
    if (keyCode >= WXK_NUMPAD0 && keyCode <= WXK_NUMPAD9)
        return static_cast<KeySym>(XK_KP_0 + keyCode - WXK_NUMPAD0);
    const auto* named = std::ranges::find(namedKeys, keyCode, &NamedKey::keyCode);
    return named == std::end(namedKeys) ? NoSymbol : named->symbol;
}

bool keyIsTaken = false;

int OnGrabError(Display*, XErrorEvent*) {
    keyIsTaken = true;
    return 0;
}

} // namespace

// A connection to the display of its own, which holds the key as long as it lives.
class GlobalKey::Connection {
public:
    explicit Connection(std::function<void()> action)
        : action(std::move(action)), display(XOpenDisplay(nullptr)) {}
    ~Connection() {
        StopTimer();
        if (source) g_source_remove(source);
        if (display) XCloseDisplay(display);
    }

    bool IsOpen() const { return display; }

    Result Grab(int toolkitModifiers, int keyCode) {
        const KeySym symbol = SymbolOf(keyCode);
        const KeyCode code = symbol == NoSymbol ? KeyCode(0) : XKeysymToKeycode(display, symbol);
        if (!code) return Result::UnknownKey;

        unsigned int modifiers = 0;
        for (const auto& [toolkitModifier, mask] : modifierMasks)
            if (toolkitModifiers & toolkitModifier) modifiers |= static_cast<unsigned int>(mask);
        const bool standsAboveAnother = XkbKeycodeToKeysym(display, code, 0, 0) != symbol;
        if (IsCharacter(keyCode) && standsAboveAnother) modifiers |= ShiftMask;

        if (!Hold(code, modifiers)) return Result::Taken;
        XkbSetDetectableAutoRepeat(display, True, nullptr);
        source = g_unix_fd_add(ConnectionNumber(display), G_IO_IN, OnReadable, this);
        return Result::Registered;
    }

private:
    bool Hold(KeyCode code, unsigned int modifiers) {
        keyIsTaken = false;
        const XErrorHandler before = XSetErrorHandler(OnGrabError);
        for (const unsigned int lock : locks)
            XGrabKey(display, code, modifiers | lock, DefaultRootWindow(display), False, GrabModeAsync,
                     GrabModeAsync);
        XSync(display, False);
        XSetErrorHandler(before);
        return !keyIsTaken;
    }

    static gboolean OnReadable(int, GIOCondition, gpointer data) {
        auto* self = static_cast<Connection*>(data);
        while (XPending(self->display) > 0) {
            XEvent event;
            XNextEvent(self->display, &event);
            // A display that repeats held keys with releases between them starts the time anew.
            if (event.type == KeyPress || event.type == KeyRelease) self->StopTimer();
            if (event.type == KeyRelease) self->timer = g_timeout_add(focusDelay, OnReleased, self);
        }
        return G_SOURCE_CONTINUE;
    }

    static gboolean OnReleased(gpointer data) {
        auto* self = static_cast<Connection*>(data);
        self->timer = 0;
        // The keys that follow would go to what waits for an answer, and answer it.
        const std::function<void()> run = self->action; // which may release the key
        if (!gtk_grab_get_current()) run();
        return G_SOURCE_REMOVE;
    }

    void StopTimer() {
        if (timer) g_source_remove(timer);
        timer = 0;
    }

    const std::function<void()> action;
    Display* const display;
    guint source = 0;
    guint timer = 0;
};

GlobalKey::GlobalKey() = default;
GlobalKey::~GlobalKey() = default;

GlobalKey::Result GlobalKey::Grab(int modifiers, int keyCode, std::function<void()> action) {
    Release();
    auto opened = std::make_unique<Connection>(std::move(action));
    if (!opened->IsOpen()) return Result::NotAvailable;
    const Result result = opened->Grab(modifiers, keyCode);
    if (result == Result::Registered) connection = std::move(opened);
    return result;
}

void GlobalKey::Release() {
    connection.reset();
}
