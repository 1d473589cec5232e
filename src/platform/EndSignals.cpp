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

} // namespace

void SaveWhenToldToEnd(std::function<void()> save) {
    const bool isFirst = !saveWork;
    saveWork = std::move(save);
    if (!isFirst) return;
    g_unix_signal_add(SIGTERM, OnSignal<SIGTERM>, nullptr);
    g_unix_signal_add(SIGHUP, OnSignal<SIGHUP>, nullptr);
    g_unix_signal_add(SIGINT, OnSignal<SIGINT>, nullptr);
}
