#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "connection/EngineRecord.h"

// Runs engine requests one after another on a worker thread with a connection of its own. All operations are
// called on the user-interface thread, and all completions run there, in posting order.
class AsyncGameExecutor {
public:
    // (answered, reply, result code). A request that a game switch or Disconnect cancelled gets
    // (false, "", -1); one that reached no engine gets (false, "", 0).
    using Completion = std::function<void(bool, const std::string&, int)>;

    AsyncGameExecutor();
    // Waits for an engine only a moment. Completions of waiting requests are not called; one whose request
    // was under way or answered still gets its cancellation.
    ~AsyncGameExecutor();
    AsyncGameExecutor(const AsyncGameExecutor&) = delete;
    AsyncGameExecutor& operator=(const AsyncGameExecutor&) = delete;

    void Post(const std::string& script, Completion callback);
    // While a completion runs: why its request was not answered, for the user to read.
    const std::string& FailureReason() const;
    // New requests go to this engine only. Older requests are cancelled. Neither call contacts an engine.
    void ConfigureForGame(const EngineRecord& engine);
    void Disconnect();

    void GetScriptAsync(int family, int genus, int species, int event,
                        std::function<void(bool, std::string)> callback);
    void GetEventsAsync(int family, int genus, int species,
                        std::function<void(bool, std::vector<int>)> callback);
    void GetSpeciesAsync(int family, int genus, std::function<void(bool, std::vector<int>)> callback);

private:
    struct Shared; // the requests and their answers; both threads hold it

    void PostListQuery(const std::string& query, std::function<void(bool, std::vector<int>)> callback);
    static void WorkerFunc(std::stop_token stop, std::shared_ptr<Shared> shared);

    std::shared_ptr<Shared> shared;
    EngineRecord target;
    std::jthread worker;
};
