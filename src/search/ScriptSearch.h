#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <variant>
#include <vector>

#include <wx/string.h>

#include "caos/ScriptLayout.h"
#include "connection/EngineRecord.h"
#include "search/ScriptHits.h"

// What a search of a running game needs; a thread gets its own copy of everything.
struct ScriptSearchRequest {
    EngineRecord engine;
    std::shared_ptr<const CAOSSyntax> syntax;
    ScriptLayout layout;
    ScriptMatcher match;
};

// The scripts are searched one after another, so hits come while the rest is still being fetched.
struct SearchProgress {
    int position = 0; // from 1
    int total = 0;
};

struct SearchEnd {
    wxString error{};                    // why nothing could be searched
    std::vector<CachedScript> scripts{}; // all that were read
    int scriptsWithHits = 0;
    int unreadScripts = 0;
};

using SearchReport = std::variant<SearchProgress, std::vector<ScriptHit>, SearchEnd>;

// Searches every installed script over a connection of its own. The last report is a SearchEnd, but for a
// search that was stopped: its reports mean nothing.
void SearchRunningGame(const std::stop_token& stop, const ScriptSearchRequest& request,
                       const std::function<void(SearchReport)>& report);
