#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "GameVersion.h"

// Runs engine requests one after another on a worker thread with a connection of its own. All operations are
// called on the user-interface thread, and all completions run there, in posting order.
class AsyncGameExecutor {
public:
    // (answered, reply, result code). A request that a game switch or Disconnect cancelled gets
    // (false, "", -1); one that reached no engine gets (false, "", 0).
    using Completion = std::function<void(bool, const std::string&, int)>;

    AsyncGameExecutor();
    // Never waits for an engine. Completions of waiting requests are not called.
    ~AsyncGameExecutor();
    AsyncGameExecutor(const AsyncGameExecutor&) = delete;
    AsyncGameExecutor& operator=(const AsyncGameExecutor&) = delete;

    void Post(const std::string& script, Completion callback);
    // New requests go to `version` only; older ones are cancelled. Neither call contacts an engine.
    void ConfigureForGame(GameVersion version);
    void Disconnect();

    void GetScriptAsync(int family, int genus, int species, int event,
                        std::function<void(bool, std::string)> callback);
    void GetEventsAsync(int family, int genus, int species,
                        std::function<void(bool, std::vector<int>)> callback);
    void GetSpeciesAsync(int family, int genus, std::function<void(bool, std::vector<int>)> callback);

private:
    struct Job;
    struct Shared; // what the worker uses; it lives as long as the worker

    GameVersion targetGame = GameVersion::None;
    std::shared_ptr<Shared> shared;
    std::jthread worker;
};
