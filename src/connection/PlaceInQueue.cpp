#include "connection/PlaceInQueue.h"

#include <mutex>
#include <vector>

namespace CreatureConnection {

namespace {

// Requests that come so close together may be taken in another order.
constexpr std::chrono::milliseconds sameMoment{50};

std::mutex lock;
std::vector<PlaceInQueue*> queue; // of all engines

} // namespace

PlaceInQueue::PlaceInQueue(int port) : port(port) {
    const std::lock_guard hold(lock);
    queue.push_back(this);
}

PlaceInQueue::~PlaceInQueue() {
    const std::lock_guard hold(lock);
    std::erase(queue, this);
}

void PlaceInQueue::NoteAnswer() {
    const std::lock_guard hold(lock);
    for (PlaceInQueue* other : queue)
        if (other->port == port && other->start + sameMoment >= start) other->turn = Clock::now();
}

PlaceInQueue::Clock::duration PlaceInQueue::TimeForOthers() const {
    const std::lock_guard hold(lock);
    return turn - start;
}

} // namespace CreatureConnection
