#include "platform/EndSignals.h"

#include <csignal>
#include <utility>

#include <X11/Xlib.h>
#include <glib-unix.h>
#include <unistd.h>

namespace {

constexpr unsigned patienceSeconds = 10;

std::function<void()> saveWork;
bool isDisplayLost = false;

template <int number>
gboolean OnSignal(gpointer) {
    saveWork();
    std::signal(number, SIG_DFL);
    std::raise(number);
    return G_SOURCE_REMOVE;
}

// A signal that is ignored from the start stays so: nohup and shells ask for it.
template <int number>
void Watch() {
    struct sigaction present {};
    sigaction(number, nullptr, &present);
    if (present.sa_handler != SIG_IGN) g_unix_signal_add(number, OnSignal<number>, nullptr);
}

// Some sessions end with the display, before any signal comes.
int OnDisplayLost(Display*) {
    alarm(patienceSeconds);
    if (!std::exchange(isDisplayLost, true)) saveWork();
    _exit(1);
}

} // namespace

void SaveWhenToldToEnd(std::function<void()> save) {
    const bool isFirst = !saveWork;
    saveWork = std::move(save);
    if (!isFirst) return;
    Watch<SIGTERM>();
    Watch<SIGHUP>();
    Watch<SIGINT>();
    XSetIOErrorHandler(OnDisplayLost);
}

bool HasLostDisplay() {
    return isDisplayLost;
}
