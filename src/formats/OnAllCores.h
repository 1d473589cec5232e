#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <future>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

#include <wx/string.h>

// Calls `step(place, error)` for each place below `count`, several at a time when all of them have enough
// bytes to work on. After a failure no further ones begin, and `error` tells about the first place that
// failed, as if they had run one after the other.
template <typename Step>
bool ForEachOnAllCores(std::size_t count, std::size_t bytes, wxString& error, const Step& step) {
    std::atomic<std::size_t> next = 0;
    std::mutex mutex;
    std::size_t failed = count;
    const auto work = [&] {
        wxString reason;
        for (std::size_t place = next++; place < count; place = next++) {
            if (step(place, reason)) continue;
            next = count;
            const std::lock_guard lock(mutex);
            if (place > failed) return;
            failed = place;
            error = reason;
            return;
        }
    };
    constexpr std::size_t worthAThread = 100'000;
    const std::size_t workers =
        std::min<std::size_t>({count, 1 + bytes / worthAThread, std::thread::hardware_concurrency()});
    std::vector<std::future<void>> others;
    try {
        while (others.size() + 1 < workers)
            others.push_back(std::async(std::launch::async, work));
    } catch (const std::system_error&) {
        // The system gives no further thread: those that there are do the rest.
    }
    work();
    for (std::future<void>& other : others)
        other.get();
    return failed == count;
}
