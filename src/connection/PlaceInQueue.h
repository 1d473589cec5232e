#pragma once

#include <chrono>

namespace CreatureConnection {

// The place of a request among those of this program that an engine has yet to answer. It answers one after
// another, whichever connection they come from, so that a slow one keeps the later ones waiting.
class PlaceInQueue {
public:
    using Clock = std::chrono::steady_clock;

    explicit PlaceInQueue(int port);
    ~PlaceInQueue();
    PlaceInQueue(const PlaceInQueue&) = delete;
    PlaceInQueue& operator=(const PlaceInQueue&) = delete;

    void NoteAnswer(); // the engine turns to the next request
    // How long it was busy with earlier ones, as far as their answers have shown.
    Clock::duration TimeForOthers() const;

private:
    const int port;
    const Clock::time_point start = Clock::now();
    Clock::time_point turn = start;
};

} // namespace CreatureConnection
