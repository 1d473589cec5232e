/*
 * Brings event scripts from the current source into editor tabs, or hands the text of one to a
 * receiver. The source in store decides the way. A single engine script is read by a job on the
 * worker thread, and the function that job returns shows it on the user-interface thread; a script
 * from a file or bootstrap folder is delivered before the call returns. Fetching one script first
 * looks for a tab with the same source, path and script, while a species gets a new tab with its
 * scripts joined. Offline lookups come after the reread of the file, since that can remove a
 * script.
 */
#include <wx/frame.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/Preferences.h"
#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptDefinitions.h"
#include "caos/ScriptLayout.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "panes/ScriptCollection.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"

ScriptOrigin ScriptoriumPanel::OriginOf(const ScriptTuple& script) const {
    ScriptOrigin origin;
    // The cast relies on both enums giving the same source the same number. Reordering one of them
    // alone would mark tabs with the wrong source.
    origin.kind = static_cast<ScriptOrigin::Kind>(store.source);
    // Engine scripts leave path and state at their defaults, so FindOpenEditor in effect tells
    // their tabs apart by kind and script.
    if (store.source == ScriptoriumSource::Engine) return origin;
    const bool isInBootstrap = store.source == ScriptoriumSource::Bootstrap;
    origin.path = isInBootstrap ? store.FindBootstrapFile(script) : store.path;
    origin.state = ReadFileState(origin.path);
    if (isInBootstrap && store.scripts.contains(script))
        origin.storedText = wxString::FromUTF8(store.TextWithHeader(script));
    return origin;
}

// The same script of another file or folder is another document.
CaosEditorPanel* ScriptoriumPanel::FindOpenEditor(const ScriptTuple& script, bool activate) const {
    const ScriptOrigin origin = OriginOf(script);
    for (int i = 0; i < appFrame->GetCaosEditorCount(); ++i) {
        CaosEditorPanel* editor = appFrame->GetCaosEditor(i);
        if (!editor || editor->GetSourceKind() != origin.kind || editor->GetOrigin().path != origin.path ||
            editor->GetScript() != script)
            continue;
        if (activate) appFrame->ActivateCaosChild(editor);
        return editor;
    }
    return nullptr;
}

void ScriptoriumPanel::FetchSelectedScript() {
    const auto node = GetSelectedNode();
    if (!node) return;
    const ScriptTuple script = node->script;
    if (node->level == NodeKey::Species) return FetchSpecies(script);
    // While a listing is under way the tree is about to be rebuilt. Remembering the script lets
    // ApplyPendingSelection select it again afterwards.
    if (loading) pendingSelection = script;
    // An open tab comes to the front here, before any request. For the engine its text is still
    // read anew, because the game may hold another version by now; offline the tab is enough.
    const bool isOpen = FindOpenEditor(script, true);
    if (store.source == ScriptoriumSource::Engine) return FetchFromEngine(script, isOpen);
    if (isOpen) return;
    // The reread must come before the lookup: the file may have changed since it was loaded, and
    // OfflineText needs an entry that is still in the store.
    ReadFileAgain(store.FindBootstrapFile(script));
    if (!store.scripts.contains(script))
        return appFrame->ReportError("Script " + ClassifierText(script) + " not found in cached scripts");
    CaosEditorPanel* editor = appFrame->NewCaosScriptWithText(
        appFrame->GetClassifierNames().ScriptTitle(script), OfflineText(script), script.family, script.genus,
        script.species, script.event, true);
    if (editor) editor->SetOrigin(OriginOf(script));
}

void ScriptoriumPanel::FetchFromEngine(const ScriptTuple& script, bool wasOpen) {
    const EngineRecord asked = appFrame->GetEngine();
    const EngineRecord engine = shownEngine; // the same, or the one that was found without a connection
    // Everything is captured by value, since the job runs after this function has returned. A
    // lasting job outlives the worker's Reset, so refreshing the tree does not cancel the fetch.
    worker.SubmitLasting(engine, [=, this](GameConnection& game, bool, const std::stop_token&) {
        const auto read = game.ReadScript(script.family, script.genus, script.species, script.event);
        const std::string bytes = read.value_or("");
        const std::string reason = game.HasAnswered() ? "" : game.FailureReason();
        // A tab that was open then shows an old text.
        const bool isOld =
            game.HasAnswered() ? DecodeFetchedScript(bytes).empty() : StillRuns(game.GetEngine());
        return [=, this] {
            // The user has turned to something else.
            const EngineRecord now = appFrame->GetEngine();
            const bool isSameGame = now.IsSameCopyAs(asked) || now.IsSameCopyAs(engine);
            if (store.source != ScriptoriumSource::Engine || !isSameGame) return;
            const bool activate = !wasOpen && MayActivateArrival(); // else it has come to the front at once
            const bool isShown = ShowFetchedScript(*appFrame, script, bytes, activate, wasOpen);
            // A new tab that could not be shown is reported. With a tab that was open, the report
            // comes if it is still shown but its text could not be renewed.
            if (wasOpen ? isShown && isOld : !isShown) ReportUnfetchedScript(*appFrame, script, reason);
        };
    });
}

void ScriptoriumPanel::FetchSpecies(const ScriptTuple& species) {
    // A file that opens meanwhile can turn the window to another game.
    const NamedGame gameThen = appFrame->GetGame();
    const GameVersion game = gameThen.version;
    const std::string numbers = DefinitionKey(species);
    ScriptCollection collection;
    wxString error;
    // A false result with an empty error ends the fetch without a message.
    if (!CollectSpeciesScripts(species, "Fetch Scripts", shownEngine, collection, error)) {
        if (!error.empty()) appFrame->ReportError("Fetch scripts for " + numbers + ": " + error);
        return;
    }
    const std::string name =
        appFrame->GetClassifierNames(game).SpeciesName(species.family, species.genus, species.species);
    wxString title = numbers;
    if (!name.empty()) title += " (" + DecodeUtf8Text(name) + ")";
    // The four -1 stand where a single script passes family, genus, species and event, because
    // this text belongs to no one script.
    CaosEditorPanel* editor = appFrame->NewCaosScriptWithText(
        title + " [all scripts]", BuildSpeciesText(collection.entries, game), -1, -1, -1, -1, true);
    if (editor && store.source == ScriptoriumSource::Engine) {
        editor->BindToGame(gameThen);
        // Records what the game holds for each script, in the game's own encoding rather than
        // UTF-8. An entry that cannot be encoded gets no such record, but its text stays in the
        // tab.
        for (const ScriptEntry& entry : collection.entries)
            if (std::string bytes; EncodeCreaturesText(wxString::FromUTF8(entry.text), bytes))
                editor->versions.ScriptFetched({game, entry.script}, bytes);
    }
    if (collection.missing > 0)
        appFrame->ReportError(wxString::Format("Fetch scripts for %s: the game gave no text for %d of them.",
                                               numbers, collection.missing));
}

bool ScriptoriumPanel::CollectSpeciesScripts(const ScriptTuple& species, const wxString& title,
                                             const EngineRecord& engine, ScriptCollection& collection,
                                             wxString& error) {
    const SpeciesKey key = SpeciesOf(species);
    if (store.source == ScriptoriumSource::Engine)
        return CollectScripts(appFrame->GetFrameWindow(), title, engine, key, collection, error);
    // Walks the whole store, as species are not indexed. The entry takes the bare text; for a
    // bootstrap, BuildSpeciesText goes back to the store for the version with its header.
    for (const auto& [script, stored] : store.scripts)
        if (SpeciesOf(script) == key) collection.entries.push_back({script, stored.text});
    return !collection.entries.empty() || Fail(error, "No scripts found for this species.");
}

wxString ScriptoriumPanel::OfflineText(const ScriptTuple& script) const {
    if (store.source == ScriptoriumSource::Bootstrap) return wxString::FromUTF8(store.TextWithHeader(script));
    // at() throws for an unknown script, so callers check store.scripts.contains first.
    return LayOut({script, store.scripts.at(script).text}, appFrame->GetGameVersion());
}

wxString ScriptoriumPanel::LayOut(const ScriptEntry& entry, GameVersion game) const {
    return LayOutEventScript(wxString::FromUTF8(entry.text), entry.script, appFrame->GetSyntax(game),
                             ScriptLayout(CurrentPreferences()));
}

wxString ScriptoriumPanel::BuildSpeciesText(const std::vector<ScriptEntry>& entries, GameVersion game) const {
    wxString text;
    for (const ScriptEntry& entry : entries) {
        // Separates the scripts by an extra line break, with none before the first. Laid-out
        // scripts already end with one of their own, so two of them come out as A, break, break,
        // B, break.
        if (!text.empty()) text += "\n";
        text += store.source == ScriptoriumSource::Bootstrap
                    ? wxString::FromUTF8(store.TextWithHeader(entry.script))
                    : LayOut(entry, game) + "\n";
    }
    return text;
}

// The receiver gets the text, whether it was found, and the engine's raw bytes, which stay empty
// for offline sources. Offline it is called before this function returns, for the engine later
// from the event loop, so callers must not count on either order.
void ScriptoriumPanel::FetchFormattedScriptAsync(const ScriptTuple& script, ScriptReceiver receive) {
    if (store.source == ScriptoriumSource::Engine) {
        worker.SubmitLasting(
            appFrame->GetEngine(), [=, this](GameConnection& game, bool, const std::stop_token&) {
                const std::string bytes =
                    game.GetScript(script.family, script.genus, script.species, script.event);
                return [=, this] {
                    if (bytes.empty()) return receive("", false, "");
                    const ScriptLayout layout(CurrentPreferences());
                    receive(LayOutFetchedScript(bytes, script, appFrame->GetSyntax(), layout), true, bytes);
                };
            });
        return;
    }
    if (store.source == ScriptoriumSource::File) {
        // Loading into a separate object keeps the present store and tree when the file can no
        // longer be read. Once loaded, it replaces them before the lookup below.
        OfflineScripts now;
        if (now.LoadFile(store.path) != OfflineScripts::Outcome::Loaded) return receive("", false, "");
        ShowOfflineScripts(std::move(now));
    }
    ReadFileAgain(store.FindBootstrapFile(script));
    if (store.scripts.contains(script))
        receive(OfflineText(script), true, "");
    else
        receive("", false, "");
}
