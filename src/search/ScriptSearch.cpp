/*
 * Connects to a game, lists its scripts, then fetches, lays out and matches them one by one,
 * telling the caller of progress, hits and the end through one callback. It works on the calling
 * thread and shares no state with a window; the callback has to carry the reports elsewhere.
 */
#include "search/ScriptSearch.h"

#include "connection/GameConnection.h"
#include "search/ScriptCacheBuilder.h"

void SearchRunningGame(const std::stop_token& stop, const ScriptSearchRequest& request,
                       const std::function<void(SearchReport)>& report) {
    if (stop.stop_requested()) return; // while an earlier search was ending
    GameConnection connection;
    if (!connection.Connect(request.engine)) {
        report(
            SearchEnd{"Couldn't connect to the game to search its scripts: " + connection.FailureReason()});
        return;
    }
    std::string error;
    const auto installed = ScriptCacheBuilder::ListScripts(connection, stop, error);
    // An empty list ends the search here, with whatever reason ListScripts gave.
    if (installed.empty()) {
        report(SearchEnd{error});
        return;
    }

    SearchEnd end;
    end.scripts.reserve(installed.size());
    std::vector<ScriptHit> found; // since the last report
    const auto search = [&](const ScriptTuple& script, const std::string& bytes) {
        // A script without text is neither kept nor matched.
        if (bytes.empty()) return;
        // The matcher sees the laid-out text, not the fetched bytes, so that the line of a hit is
        // the line in the editor.
        const wxString text = LayOutFetchedScript(bytes, script, *request.syntax, request.layout);
        end.scripts.push_back({script, text.utf8_string()});
        auto hits = request.match(end.scripts.back());
        if (!hits.empty()) ++end.scriptsWithHits;
        std::ranges::move(hits, std::back_inserter(found));
    };
    const auto fetched = ScriptCacheBuilder::FetchScripts(connection, installed, stop,
                                                          {.onProgress =
                                                               [&](int position, int total) {
                                                                   report(SearchProgress{position, total});
                                                               },
                                                           .onScript = search,
                                                           .onBatchDone =
                                                               [&] {
                                                                   // A batch without hits sends nothing. The exchange
                                                                   // empties `found`, so no hit is reported twice.
                                                                   if (!found.empty())
                                                                       report(std::exchange(found, {}));
                                                               }});
    end.unreadScripts = fetched.unreadScripts;
    report(std::move(end));
}
