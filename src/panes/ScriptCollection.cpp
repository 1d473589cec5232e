/*
 * Fetches the texts of many scripts from the game while a progress dialog is shown. CollectScripts
 * starts a task that opens its own connection, lists the scripts and has them fetched, with a
 * callback that files each text in the caller's collection. Reasons for failure are gathered as
 * UTF-8 and turned into a wxString once the task is over.
 */
#include "panes/ScriptCollection.h"

#include "app/Fail.h"
#include "app/Utf8Text.h"
#include "caos/ScriptLayout.h"
#include "connection/GameConnection.h"
#include "search/ScriptCacheBuilder.h"
#include "window/ProgressTask.h"

namespace {

std::vector<ScriptTuple> ListScripts(GameConnection& game, const std::optional<SpeciesKey>& species,
                                     const std::stop_token& stop, std::string& error) {
    if (!species) return ScriptCacheBuilder::ListScripts(game, stop, error);
    const auto [family, genus, number] = *species;
    std::vector<ScriptTuple> scripts;
    const auto events = game.ListScripts({family, genus, number});
    for (const int event : events.value_or(std::vector<int>()))
        scripts.push_back({family, genus, number, event});
    // No value means that the game gave no answer, an empty list that it knows no script; the user
    // is told which.
    if (scripts.empty()) error = events ? "No scripts found for this species." : "The game did not answer.";
    return scripts;
}

// Runs on the thread of the task.
void Collect(const EngineRecord& engine, const std::optional<SpeciesKey>& species, TaskProgress& progress,
             ScriptCollection& collection, std::string& error) {
    GameConnection game;
    if (!game.Connect(engine)) {
        error = "Failed to connect to game.";
        return;
    }
    const std::vector<ScriptTuple> scripts = ListScripts(game, species, progress.stop, error);
    progress.total = static_cast<int>(scripts.size());
    const auto keep = [&](const ScriptTuple& script, const std::string& bytes) {
        ++progress.done;
        // A script without text is counted, not stored, so entries and missing together make up
        // the scripts reported so far.
        if (bytes.empty())
            ++collection.missing;
        else
            collection.entries.push_back({script, DecodeFetchedScript(bytes).utf8_string()});
    };
    const auto fetched = ScriptCacheBuilder::FetchScripts(game, scripts, progress.stop, {.onScript = keep});
    // A part could replace a file that has them all.
    if (fetched.hasLostEngine)
        error = "The game no longer answers. " + std::to_string(collection.missing) + " of " +
                std::to_string(scripts.size()) + " scripts are missing.";
    else if (!scripts.empty() && collection.entries.empty())
        error = "The game gave the text of no script.";
}

} // namespace

bool CollectScripts(wxWindow* parent, const wxString& title, const EngineRecord& engine,
                    const std::optional<SpeciesKey>& species, ScriptCollection& collection, wxString& error) {
    // The task writes it through a reference; it is read only after RunWithProgress has returned.
    std::string reason;
    const bool hasEnded = RunWithProgress(
        parent, {title, "Listing scripts...", "Fetching scripts (%d/%d)..."},
        // With a copy of the record: the Scriptorium's own can change meanwhile.
        [&, engine](TaskProgress& progress) { Collect(engine, species, progress, collection, reason); });
    // Comes before the look at the reason, so a cancelled task shows no message that it may have
    // left.
    if (!hasEnded) return Fail(error, "");
    return reason.empty() || Fail(error, DecodeUtf8Text(reason));
}
