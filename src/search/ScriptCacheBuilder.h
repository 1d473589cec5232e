#pragma once

#include <functional>
#include <stop_token>
#include <string>
#include <vector>

#include "ScriptTuple.h"

class GameConnection;

// Lists and fetches the installed scripts of a running game, in few requests. All of it runs on the thread
// that owns the connection, looks for a stop between its requests, and never gives a part as the whole.
namespace ScriptCacheBuilder {

// Every script, sorted. An empty list comes with the reason in `error`, unless a stop was requested.
std::vector<ScriptTuple> ListScripts(GameConnection& connection, const std::stop_token& stop,
                                     std::string& error);
// Every species that has scripts, in the same way.
std::vector<SpeciesKey> BuildCache(GameConnection& connection, const std::stop_token& stop,
                                   std::string& error);

// What happens while scripts are fetched. Any of them may be left out.
struct FetchCallbacks {
    std::function<void(int position, int total)> onProgress{}; // position from 1, of the next script
    // In the order of the list. The text is as the engine sent it, and empty when it could not be read.
    std::function<void(const ScriptTuple& script, const std::string& text)> onScript{};
    std::function<void()> onBatchDone{}; // after every 20 scripts and after the last
};

struct FetchResult {
    bool wasStopped = false; // before every script was delivered
    int unreadScripts = 0;
    bool hasLostEngine = false; // it no longer answered, so that all later scripts are unread
};

FetchResult FetchScripts(GameConnection& connection, const std::vector<ScriptTuple>& scripts,
                         const std::stop_token& stop, const FetchCallbacks& callbacks);

} // namespace ScriptCacheBuilder
