/*
 * Runs jobs one after another on a single thread that owns the ComSession. Post and Call put jobs
 * into a queue; Call also waits until the number of the last completed job reaches its own.
 * ThreadMain enters the automation service, works through the queue and cleans up on the same
 * thread. Shutdown ends that loop and either joins the thread or lets it go.
 */
#include "connection/OLEWorker.h"

#include <algorithm>
#include <chrono>
#include <system_error>

namespace CreatureConnection {

std::shared_ptr<OLEConnection::Worker> OLEConnection::Worker::Start() {
    const auto worker = std::make_shared<Worker>();
    try {
        // The thread shares the worker: it may outlive the connection.
        worker->thread = std::thread([worker] { worker->ThreadMain(); });
    } catch (const std::system_error&) {
        return nullptr;
    }
    return worker;
}

// The caller must hold `lock`. Numbers start at 1, so a `completedSequence` of 0 means that no job
// has ended.
std::uint64_t OLEConnection::Worker::Enqueue(Job job) {
    jobs.push_back({++nextSequence, std::move(job)});
    jobArrived.notify_one();
    return nextSequence;
}

void OLEConnection::Worker::Post(Job job) {
    const std::lock_guard hold(lock);
    Enqueue(std::move(job));
}

CallOutcome OLEConnection::Worker::Call(Job job, int timeoutMs) {
    std::unique_lock hold(lock);
    const auto sequence = Enqueue(std::move(job));
    const auto done = [&] { return completedSequence >= sequence; };
    if (jobDone.wait_for(hold, std::chrono::milliseconds(timeoutMs), done)) return CallOutcome::Completed;
    // The lock is held again after the wait, so the thread can't take the job between this search
    // and the erase. A job no longer in the queue has already been taken.
    const auto waiting = std::ranges::find(jobs, sequence, &WorkerJob::sequence);
    if (waiting == jobs.end()) return CallOutcome::TimedOutRunning;
    jobs.erase(waiting);
    return CallOutcome::TimedOutQueued;
}

void OLEConnection::Worker::ThreadMain() {
    ComSession session;
    session.service = platform::AutomationBackend();
    if (session.service) session.initResult = session.service->EnterThread();

    std::unique_lock hold(lock);
    while (true) {
        jobArrived.wait(hold, [this] { return stopRequested || !jobs.empty(); });
        // The wait ends with an empty queue only after a stop request.
        if (jobs.empty()) break;
        auto job = std::move(jobs.front());
        jobs.pop_front();
        // Jobs run without the lock, so callers can queue more or time out meanwhile.
        hold.unlock();
        job.run(session);
        // Destroys what the job captured before its completion is announced, and outside the lock.
        job.run = nullptr;
        hold.lock();
        completedSequence = job.sequence;
        jobDone.notify_all();
    }
    hold.unlock();
    // The object must be released before the thread leaves the service it came from.
    session.dispatch.reset();
    if (session.service && session.initResult >= 0) session.service->LeaveThread();
    hold.lock();
    finished = true;
    jobDone.notify_all();
}

void OLEConnection::Worker::Shutdown(int timeoutMs) {
    // Receives the waiting jobs, so that they are destroyed after the lock is released.
    std::deque<WorkerJob> dropped;
    std::unique_lock hold(lock);
    stopRequested = true;
    dropped.swap(jobs);
    jobArrived.notify_one();
    const bool ended =
        jobDone.wait_for(hold, std::chrono::milliseconds(timeoutMs), [this] { return finished; });
    hold.unlock();
    if (ended)
        thread.join();
    else
        thread.detach();
}

} // namespace CreatureConnection
