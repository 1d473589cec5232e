/*
 * Finds and raises windows of other programs by asking the X server through Xlib, on the
 * connection that GDK has open. The public functions first get the X11 display, then set an
 * ErrorTrap that lasts until they return, and only then look at windows. FindLargest goes through
 * the window manager's list, keeps main windows of the process and measures them with Describe.
 * Sizes stay in device pixels until the result is converted for the toolkit. On another kind of
 * display, or in a build without X11, there is no result and nothing is raised.
 */
#include "platform/ProcessWindows.h"

#include <algorithm>
#include <vector>

#include <gdk/gdk.h>
#ifdef GDK_WINDOWING_X11
#include <gdk/gdkx.h>
#endif

#ifdef GDK_WINDOWING_X11
namespace {

// In device pixels and with the frame included; a window must reach it in both directions.
constexpr int leastSide = 200;

struct ForeignWindow {
    Window id = 0;
    wxRect place; // in device pixels
    bool isMinimised = false;
};

// A window can go at any moment. What the display then reports would end the program.
class ErrorTrap {
public:
    explicit ErrorTrap(GdkDisplay* display) : display(display) { gdk_x11_display_error_trap_push(display); }
    // Does not wait for the server: errors that arrive later for requests made under the trap are
    // dropped too.
    ~ErrorTrap() { gdk_x11_display_error_trap_pop_ignored(display); }
    // A copy would pop the same trap twice.
    ErrorTrap(const ErrorTrap&) = delete;
    ErrorTrap& operator=(const ErrorTrap&) = delete;

private:
    GdkDisplay* display;
};

GdkDisplay* X11Display() {
    GdkDisplay* display = gdk_display_get_default();
    // Under Wayland the default display is of another type, which the gdk_x11 functions must not
    // get.
    return display && GDK_IS_X11_DISPLAY(display) ? display : nullptr;
}

// Empty when the window has no such property. The display gives numbers of 32 bits as long ones.
std::vector<long> ReadNumbers(GdkDisplay* display, Window window, const char* property) {
    Atom type = None;
    int format = 0;
    unsigned long count = 0;
    unsigned long rest = 0;
    unsigned char* data = nullptr;
    constexpr long mostNumbers = 4096;
    const int status =
        XGetWindowProperty(gdk_x11_display_get_xdisplay(display), window,
                           gdk_x11_get_xatom_by_name_for_display(display, property), 0, mostNumbers, False,
                           AnyPropertyType, &type, &format, &count, &rest, &data);
    std::vector<long> numbers;
    // A missing property also counts as success, but with format 0. For format 32 Xlib fills an
    // array of long, which takes 8 bytes a number on 64-bit systems, so reading it as 32-bit
    // integers would give wrong values.
    if (status == Success && data && format == 32) {
        const long* values = reinterpret_cast<const long*>(data);
        numbers.assign(values, values + count);
    }
    if (data) XFree(data);
    return numbers;
}

bool BelongsTo(GdkDisplay* display, Window window, int processId) {
    const std::vector<long> owner = ReadNumbers(display, window, "_NET_WM_PID");
    // A window without a process number gives an empty list and never matches. One that is
    // transient for another, such as a dialog, is passed over so that the main window is found.
    return owner == std::vector<long>{processId} && ReadNumbers(display, window, "WM_TRANSIENT_FOR").empty();
}

std::optional<ForeignWindow> Describe(GdkDisplay* gdkDisplay, Window window) {
    Display* display = gdk_x11_display_get_xdisplay(gdkDisplay);
    XWindowAttributes attributes{};
    if (!XGetWindowAttributes(display, window, &attributes)) return {};
    int x = 0;
    int y = 0;
    Window child = 0;
    // The position in the attributes is relative to the parent, which is often the window
    // manager's frame. Translating the window's own corner gives its place on the whole screen.
    XTranslateCoordinates(display, window, attributes.root, 0, 0, &x, &y, &child);

    ForeignWindow found{window, {x, y, attributes.width, attributes.height}};
    const std::vector<long> frame = ReadNumbers(gdkDisplay, window, "_NET_FRAME_EXTENTS"); // left, right, ...
    // The order is left, right, top, bottom. A window of 800 x 600 at (104, 130) with a frame of
    // 4, 4, 30, 4 becomes 808 x 634 at (100, 100). Without the property the bare window counts.
    if (frame.size() == 4)
        found.place = {x - static_cast<int>(frame[0]), y - static_cast<int>(frame[2]),
                       attributes.width + static_cast<int>(frame[0] + frame[1]),
                       attributes.height + static_cast<int>(frame[2] + frame[3])};
    const auto hidden = gdk_x11_get_xatom_by_name_for_display(gdkDisplay, "_NET_WM_STATE_HIDDEN");
    const std::vector<long> states = ReadNumbers(gdkDisplay, window, "_NET_WM_STATE");
    // A window manager may unmap a minimised window or only mark it as hidden, so either sign is
    // enough.
    found.isMinimised =
        attributes.map_state != IsViewable || std::ranges::count(states, static_cast<long>(hidden)) > 0;
    return found;
}

std::optional<ForeignWindow> FindLargest(GdkDisplay* display, int processId, bool withMinimised) {
    std::optional<ForeignWindow> largest;
    const auto area = [](const ForeignWindow& window) { return window.place.width * window.place.height; };
    const Window root = DefaultRootWindow(gdk_x11_display_get_xdisplay(display));
    for (const long id : ReadNumbers(display, root, "_NET_CLIENT_LIST")) {
        const auto window = static_cast<Window>(id);
        if (!BelongsTo(display, window, processId)) continue;
        const auto found = Describe(display, window);
        if (!found || (found->isMinimised && !withMinimised)) continue;
        if (found->place.width < leastSide || found->place.height < leastSide) continue;
        // Of two windows of equal area the one listed first stays.
        if (!largest || area(*found) > area(*largest)) largest = found;
    }
    return largest;
}

wxRect InToolkitPixels(const wxRect& place) {
    // With a scale of 2, a window 1600 device pixels wide is 800 wide for the toolkit; fractions
    // are cut off.
    const int scale = gdk_window_get_scale_factor(gdk_get_default_root_window());
    return {place.x / scale, place.y / scale, place.width / scale, place.height / scale};
}

} // namespace

std::optional<wxRect> WindowPlaceOnDisplay(unsigned long window) {
    GdkDisplay* display = X11Display();
    if (!display) return {};
    const ErrorTrap trap(display);
    const auto found = Describe(display, window);
    if (!found) return {};
    return InToolkitPixels(found->place);
}

std::optional<wxRect> LargestProcessWindow(int processId) {
    GdkDisplay* display = X11Display();
    if (!display || processId <= 0) return {};
    const ErrorTrap trap(display);
    const auto window = FindLargest(display, processId, false);
    if (!window) return {};
    return InToolkitPixels(window->place);
}

void BringProcessWindowToFront(int processId) {
    GdkDisplay* display = X11Display();
    if (!display || processId <= 0) return;
    const ErrorTrap trap(display);
    const auto window = FindLargest(display, processId, true);
    if (!window) return;
    Display* x11 = gdk_x11_display_get_xdisplay(display);
    // Mapping is how an X11 client asks for a minimised window to be shown again; raising alone
    // would leave it hidden.
    if (window->isMinimised) XMapWindow(x11, window->id);
    XRaiseWindow(x11, window->id);
}
#else
std::optional<wxRect> WindowPlaceOnDisplay(unsigned long) {
    return {};
}

std::optional<wxRect> LargestProcessWindow(int) {
    return {};
}

void BringProcessWindowToFront(int) {}
#endif
