#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "connection/OLEConnection.h"
#include "platform/Automation.h"

namespace CreatureConnection {

// The numbers by which a game's automation server knows its methods.
struct DispatchTable {
    std::int32_t fireCommandId = 10;
    bool useMacros = false; // scripts go through the four macro methods
    std::int32_t createMacroId = -1;
    std::int32_t loadMacroId = -1;
    std::int32_t requestMacroId = -1;
    std::int32_t destroyMacroId = -1;
};

// What the worker thread holds of the automation service. Only the thread and its jobs touch it.
struct ComSession {
    platform::Automation* service = nullptr;
    platform::AutomationCode initResult = platform::automationOk;
    std::unique_ptr<platform::AutomationObject> dispatch; // the engine, while connected
    DispatchTable table;

    // The table of a Creatures 1 engine holds as long as its process runs.
    int cachedProcessId = 0;
    std::int64_t cachedStartTime = 0;
    DispatchTable cachedTable;
};

enum class CallOutcome { Completed = 0, TimedOutRunning = 1, TimedOutQueued = 2 };

// One thread that runs jobs in the order they came. A caller waits for its job no longer than its time-out:
// a job that is still waiting then never runs, one that has begun runs to its end.
class OLEConnection::Worker {
public:
    using Job = std::function<void(ComSession&)>;

    // None when the system gives no thread.
    static std::shared_ptr<Worker> Start();

    CallOutcome Call(Job job, int timeoutMs);
    void Post(Job job);
    // Drops the waiting jobs. A thread that hangs in a job longer than the time-out ends by itself later.
    void Shutdown(int timeoutMs);

private:
    struct WorkerJob {
        std::uint64_t sequence;
        Job run;
    };

    void ThreadMain();
    std::uint64_t Enqueue(Job job);

    std::mutex lock; // guards all that follows
    std::condition_variable jobArrived;
    std::condition_variable jobDone;
    std::deque<WorkerJob> jobs;
    std::uint64_t nextSequence = 0;
    std::uint64_t completedSequence = 0;
    bool stopRequested = false;
    bool finished = false;
    std::thread thread;
};

} // namespace CreatureConnection
