#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <thread>

#include "connection/EngineRecord.h"

class GameConnection;

// The Scriptorium's conversations with the engine, one after another, on a thread with a connection of its
// own. All operations are called on the user-interface thread.
class ScriptoriumWorker {
public:
    // What a job leads to; runs on the user-interface thread, unless the job has become void meanwhile.
    using Result = std::function<void()>;
    // Runs on the worker and touches no window. Without a connection its requests fail.
    using Task =
        std::function<Result(GameConnection& connection, bool connected, const std::stop_token& stop)>;

    ScriptoriumWorker();
    // Waits for an engine only a moment.
    ~ScriptoriumWorker();
    ScriptoriumWorker(const ScriptoriumWorker&) = delete;
    ScriptoriumWorker& operator=(const ScriptoriumWorker&) = delete;

    // The job reaches this engine or none.
    void Submit(const EngineRecord& engine, Task task);
    // The user waits for this one: it goes before all others, and a reset leaves it alone.
    void SubmitLasting(const EngineRecord& engine, Task task);
    // Makes all other jobs void, with the results that are on their way.
    void Reset();

private:
    struct Shared; // the queue; both threads hold it

    static void Work(std::shared_ptr<Shared> shared);

    std::stop_source untilReset;
    std::stop_source untilEnd;
    std::shared_ptr<Shared> shared;
    std::thread thread;
};
