#include "panes/ScriptoriumWorker.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>

#include <wx/app.h>

#include "connection/GameConnection.h"

namespace {

// How long the destructor lets a request under way come to its end.
constexpr std::chrono::milliseconds patienceAtEnd{300};

} // namespace

struct ScriptoriumWorker::Shared {
    struct Job {
        EngineRecord engine;
        std::stop_token stop; // the job is void once a stop was requested
        Task task;
        bool isLasting;
    };

    // Lasting jobs stand at the front, in their own order.
    void Add(Job job) {
        const std::lock_guard hold(lock);
        const auto place = job.isLasting ? std::ranges::find(waiting, false, &Job::isLasting) : waiting.end();
        waiting.insert(place, std::move(job));
        wakeUp.notify_one();
    }

    // Waits for the next job; false at the end.
    bool Take(Job& job) {
        std::unique_lock hold(lock);
        if (!wakeUp.wait(hold, end, [this] { return !waiting.empty(); }) || end.stop_requested())
            return false;
        job = std::move(waiting.front());
        waiting.pop_front();
        return true;
    }

    std::stop_token end;
    std::promise<void> ended;
    std::mutex lock; // guards what follows
    std::condition_variable_any wakeUp;
    std::deque<Job> waiting;
};

ScriptoriumWorker::ScriptoriumWorker() : shared(std::make_shared<Shared>()) {
    shared->end = untilEnd.get_token();
    thread = std::thread(Work, shared);
}

ScriptoriumWorker::~ScriptoriumWorker() {
    untilReset.request_stop();
    untilEnd.request_stop();
    // An engine that stalls holds the thread until the time-out of its request. It then ends by itself.
    if (shared->ended.get_future().wait_for(patienceAtEnd) == std::future_status::ready)
        thread.join();
    else
        thread.detach();
}

void ScriptoriumWorker::Submit(const EngineRecord& engine, Task task) {
    shared->Add({engine, untilReset.get_token(), std::move(task), false});
}

void ScriptoriumWorker::SubmitLasting(const EngineRecord& engine, Task task) {
    shared->Add({engine, untilEnd.get_token(), std::move(task), true});
}

void ScriptoriumWorker::Reset() {
    untilReset.request_stop();
    untilReset = std::stop_source();
}

void ScriptoriumWorker::Work(std::shared_ptr<Shared> shared) {
    GameConnection connection;
    EngineRecord connectedTo;
    for (Shared::Job job; shared->Take(job);) {
        if (job.stop.stop_requested()) continue;
        if (!connection.IsOpen() || connectedTo != job.engine) {
            connection.Connect(job.engine);
            connectedTo = job.engine;
        }
        Result result = job.task(connection, connection.IsOpen(), job.stop);
        if (!wxTheApp) continue;
        wxTheApp->CallAfter([stop = job.stop, result = std::move(result)] {
            if (result && !stop.stop_requested()) result();
        });
    }
    connection.Disconnect();
    shared->ended.set_value();
}
