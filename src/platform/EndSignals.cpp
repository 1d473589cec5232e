#include "platform/EndSignals.h"

#include <csignal>
#include <utility>

#include <glib-unix.h>

namespace {

std::function<void()> saveWork;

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

} // namespace

void SaveWhenToldToEnd(std::function<void()> save) {
    const bool isFirst = !saveWork;
    saveWork = std::move(save);
    if (!isFirst) return;
    Watch<SIGTERM>();
    Watch<SIGHUP>();
    Watch<SIGINT>();
}
