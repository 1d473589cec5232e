/*
 * Asks a running game which scripts it has, and fetches their texts. Listing first tries a dump
 * that holds everything in one reply; without it, the tree is walked from the families down, level
 * by level for the C3 era and node by node otherwise, as far as species or events. A walk that
 * fails drops what it has found and reports an error instead. Fetching sends scripts in batches
 * where the engine allows it, and asks for them one by one when a batch fails.
 */
#include "search/ScriptCacheBuilder.h"

#include <algorithm>
#include <optional>
#include <span>
#include <sstream>

#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"

namespace {

// The way to a node of the scriptorium: a family, then a genus, a species and an event.
using Path = std::vector<int>;

constexpr std::size_t speciesDepth = 3;
constexpr std::size_t scriptDepth = 4;
constexpr const char* nothingFound = "No scripts found in scriptorium.";

std::string FailureAt(std::size_t depth) {
    // The index is the length of the paths that were asked for, so 1 means families. The first
    // entry only fills the place of 0.
    constexpr const char* levels[] = {"", "families", "genera", "species", "events"};
    return std::string("Failed to enumerate ") + levels[depth] + ".";
}

// Parent {2, 21} with the numbers 1 and 5 adds {2, 21, 1} and {2, 21, 5}. A parent without numbers
// adds nothing and so drops out of the walk.
void AppendChildren(const Path& parent, const std::vector<int>& numbers, std::vector<Path>& out) {
    for (const int number : numbers) {
        out.push_back(parent);
        out.back().push_back(number);
    }
}

// The whole list in one request; none when the engine does not know the question.
std::optional<std::vector<ScriptTuple>> ListFromDump(GameConnection& connection) {
    std::string reply, line;
    int resultCode = 0;
    // An empty optional sends the callers to Walk, whereas an empty list is a real answer: no
    // scripts.
    if (!IsC3Era(connection.GetGameVersion())) return std::nullopt;
    if (!connection.Execute("gids dump", reply, resultCode) || resultCode != 0) return std::nullopt;

    std::istringstream lines(reply);
    // The first line must name the expected format; any other reply counts as an engine without
    // this command.
    if (!std::getline(lines, line) || TrimReply(line) != "GIDS1") return std::nullopt;
    std::vector<ScriptTuple> scripts;
    while (std::getline(lines, line)) {
        if (TrimReply(line).empty()) continue;
        std::istringstream numbers(line);
        ScriptTuple script;
        // One line that does not parse discards the whole dump, so that the callers walk the tree
        // rather than show a list with gaps.
        if (!(numbers >> script.family >> script.genus >> script.species >> script.event))
            return std::nullopt;
        scripts.push_back(script);
    }
    // BuildCache needs this order too, since it removes only duplicates that stand next to each
    // other.
    std::ranges::sort(scripts);
    return scripts;
}

// Replaces the nodes by their children, which one request asks for: line i of the reply belongs to node i.
bool Descend(GameConnection& connection, std::vector<Path>& nodes) {
    std::string request, reply, line;
    int resultCode = 0;
    for (const Path& node : nodes) {
        // Makes the engine write a line break between two answers. Three nodes give two breaks and
        // so three lines, one for each node.
        if (!request.empty()) request += "\nouts \"\\n\"\n";
        request += BuildListQuery(connection.GetGameVersion(), node);
    }
    if (!connection.Execute(request, reply, resultCode)) return false;

    std::istringstream lines(reply);
    std::vector<Path> children;
    for (const Path& node : nodes) {
        // Nodes at the end that have no children may leave no line behind them, so a reply that
        // runs out early means no children for the rest.
        if (!std::getline(lines, line)) break;
        AppendChildren(node, ParseSortedIntegers(line), children);
    }
    nodes = std::move(children);
    return true;
}

// One request for each level.
std::vector<Path> WalkLevels(GameConnection& connection, std::size_t depth, const std::stop_token& stop,
                             std::string& error) {
    std::vector<Path> nodes;
    const auto families = connection.ListScripts({});
    if (!families) error = FailureAt(1);
    AppendChildren({}, families.value_or(std::vector<int>()), nodes);
    // All the paths have the same length, so the first speaks for all. For depth 4 the loop runs
    // three times, from families to events; it ends early when a level is empty.
    while (!nodes.empty() && nodes.front().size() < depth) {
        if (stop.stop_requested()) return {};
        const std::size_t nextLevel = nodes.front().size() + 1;
        if (Descend(connection, nodes)) continue;
        error = FailureAt(nextLevel);
        return {};
    }
    return nodes;
}

// One request for each node, as Creatures 1 and 2 want it. Ends with the first that is not answered.
void WalkNodes(GameConnection& connection, const Path& parent, std::size_t depth, const std::stop_token& stop,
               std::vector<Path>& found, std::string& error) {
    // A stop sets no error. The loops of the callers run on, but each further call returns here
    // without a request.
    if (stop.stop_requested()) return;
    const auto numbers = connection.ListScripts(parent);
    if (!numbers) {
        // A parent such as {2, 21} has two numbers and asks for the third level, the species.
        error = FailureAt(parent.size() + 1);
        return;
    }
    std::vector<Path> children;
    AppendChildren(parent, *numbers, children);
    for (const Path& child : children) {
        if (child.size() == depth) {
            found.push_back(child);
        } else {
            WalkNodes(connection, child, depth, stop, found, error);
        }
        // An error from a deeper call ends the loops on all levels above it. This works only if
        // `error` is empty when the walk begins.
        if (!error.empty()) return;
    }
}

std::vector<Path> Walk(GameConnection& connection, std::size_t depth, const std::stop_token& stop,
                       std::string& error) {
    if (stop.stop_requested()) return {};
    // The walk gets a fresh string, because WalkNodes would take a text left in the caller's
    // `error` for a failure and end after its first child.
    std::string failure;
    std::vector<Path> found;
    const bool isC3Era = IsC3Era(connection.GetGameVersion());
    if (isC3Era) {
        found = WalkLevels(connection, depth, stop, failure);
    } else {
        WalkNodes(connection, {}, depth, stop, found, failure);
    }
    // After a stop the result may be a part, so callers have to look at the stop token. No error
    // is set, and the engine is not asked again.
    if (stop.stop_requested()) return found;

    // An engine that ends on the way looks like one that has no more scripts.
    const bool mayLackScripts = !isC3Era || found.empty();
    if (failure.empty() && mayLackScripts && !connection.IsAnswering()) failure = FailureAt(depth);
    if (!failure.empty()) found.clear();
    // An empty list with no failure means that the engine answers but has no scripts.
    if (found.empty()) error = failure.empty() ? nothingFound : failure;
    return found;
}

// Fetches scripts and remembers what it met on the way.
class Fetcher {
public:
    Fetcher(GameConnection& connection, const std::stop_token& stop) : connection(connection), stop(stop) {}

    // One text for each script, empty where it could not be read.
    std::vector<std::string> Fetch(std::span<const ScriptTuple> scripts) {
        std::vector<std::string> texts;
        // The usual case is one request for the whole batch. One unreadable script spoils all of
        // it, so the scripts are then asked for singly: of 20 with one bad, 19 still get their
        // text, at the cost of 21 requests.
        if (Request(scripts, texts)) return texts;
        texts.clear();
        for (const ScriptTuple& script : scripts) {
            std::vector<std::string> text;
            // A batch of one has just failed with the same request, so it is not repeated. After a
            // stop the remaining scripts get empty texts and count as unread.
            const bool wasRead = scripts.size() > 1 && !stop.stop_requested() && Request({&script, 1}, text);
            texts.push_back(wasRead ? text.front() : std::string());
            if (!wasRead) ++unreadScripts;
        }
        return texts;
    }

    int unreadScripts = 0;
    bool hasLostEngine = false;

private:
    bool Request(std::span<const ScriptTuple> scripts, std::vector<std::string>& texts) {
        // Once the engine is lost, each remaining script fails here at once instead of waiting for
        // a reply.
        if (hasLostEngine) return false;
        const GameVersion version = connection.GetGameVersion();
        std::string request, reply;
        int resultCode = 0;
        for (const auto& [family, genus, species, event] : scripts) {
            if (!request.empty()) request += '\n';
            request += BuildGetScriptQuery(version, family, genus, species, event);
        }
        // The reply must hold exactly as many texts as scripts were asked for, otherwise texts
        // could end up with the wrong scripts.
        if (connection.Execute(request, reply, resultCode) && resultCode == 0 &&
            ParseCountedStrings(version, reply, scripts.size(), texts))
            return true;
        // Thousands of scripts may still wait; an engine that hangs is asked no more.
        hasLostEngine = !connection.IsAnswering();
        return false;
    }

    GameConnection& connection;
    const std::stop_token& stop;
};

// The two packs are deduced apart, so the values need only convert to the callback's parameters.
// Calling an empty std::function would throw, hence the test.
template <typename... Arguments, typename... Values>
void Tell(const std::function<void(Arguments...)>& callback, const Values&... values) {
    if (callback) callback(values...);
}

} // namespace

std::vector<ScriptTuple> ScriptCacheBuilder::ListScripts(GameConnection& connection,
                                                         const std::stop_token& stop, std::string& error) {
    if (const auto dump = ListFromDump(connection)) {
        if (dump->empty() && !stop.stop_requested()) error = nothingFound;
        return *dump;
    }
    std::vector<ScriptTuple> scripts;
    // Walk returns only paths of the full depth, so all four numbers are there.
    for (const Path& path : Walk(connection, scriptDepth, stop, error))
        scripts.push_back({path[0], path[1], path[2], path[3]});
    return scripts;
}

std::vector<SpeciesKey> ScriptCacheBuilder::BuildCache(GameConnection& connection,
                                                       const std::stop_token& stop, std::string& error) {
    std::vector<SpeciesKey> species;
    if (const auto dump = ListFromDump(connection)) {
        for (const ScriptTuple& script : *dump)
            species.push_back(SpeciesOf(script));
        // The dump has a line for each event, sorted, so the events 1, 9 and 12 of one species
        // stand together and become one key.
        species.erase(std::unique(species.begin(), species.end()), species.end());
        if (species.empty() && !stop.stop_requested()) error = nothingFound;
        return species;
    }
    // The walk ends at the species, which saves the requests for their events.
    for (const Path& path : Walk(connection, speciesDepth, stop, error))
        species.push_back({path[0], path[1], path[2]});
    return species;
}

ScriptCacheBuilder::FetchResult ScriptCacheBuilder::FetchScripts(GameConnection& connection,
                                                                 const std::vector<ScriptTuple>& scripts,
                                                                 const std::stop_token& stop,
                                                                 const FetchCallbacks& callbacks) {
    constexpr std::size_t batchSize = 20;
    const bool isC3Era = IsC3Era(connection.GetGameVersion());
    const std::size_t perRequest = isC3Era ? batchSize : 1;
    const std::size_t perReport = isC3Era ? batchSize : 5;

    Fetcher fetcher(connection, stop);
    for (std::size_t first = 0; first < scripts.size(); first += perRequest) {
        if (stop.stop_requested()) return {true, fetcher.unreadScripts, fetcher.hasLostEngine};
        // In steps of 1 this reports positions 1, 6, 11 and so on, and the last one; in steps of
        // 20 it reports each request, at 1, 21, 41.
        if (first % perReport == 0 || first + 1 == scripts.size())
            Tell(callbacks.onProgress, static_cast<int>(first + 1), static_cast<int>(scripts.size()));

        // The last request may be smaller: 45 scripts go as 20, 20 and 5.
        const std::size_t next = std::min(first + perRequest, scripts.size());
        const auto texts = fetcher.Fetch(std::span(scripts).subspan(first, next - first));
        // Fetch returns a text for each script, even an empty one, so the index fits both lists.
        for (std::size_t index = 0; index < texts.size(); ++index)
            Tell(callbacks.onScript, scripts[first + index], texts[index]);
        // In steps of 1 this still fires only after 20, 40 and so on. When the last script ends a
        // full batch, as with 40 of 40, it fires once.
        if (next % batchSize == 0 || next == scripts.size()) Tell(callbacks.onBatchDone);
    }
    return {false, fetcher.unreadScripts, fetcher.hasLostEngine};
}
