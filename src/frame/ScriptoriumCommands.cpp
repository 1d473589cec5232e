/*
 * Switches the source of the Scriptorium, goes to scripts by their numbers or names, and opens
 * scripts of the running game. With a file or folder the answer comes at once from the panel's own
 * scripts; a live script is asked for through the asynchronous executor and handled in a callback
 * under the lifetime guard. Such a callback compares the engine it asked with the current one
 * before it reports a failure. The TypingPlace taken at the start tells it whether the result may
 * still take the keyboard.
 */
#include "frame/ScriptoriumCommands.h"

#include <algorithm>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>
#include <wx/weakref.h>

#include "app/Preferences.h"
#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptDefinitions.h"
#include "caos/ScriptLayout.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "frame/KeepsPrompt.h"
#include "panes/ScriptoriumPanel.h"
#include "search/FindClassifierByNameDialog.h"
#include "search/GoToClassifierDialog.h"
#include "search/ScriptCacheBuilder.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ProgressTask.h"

namespace {

const char runningEngineHint[] = "\n\nTo inject scripts again, choose Scriptorium > Source > Running Engine.";

// An editor in front goes to the line. Any other is only scrolled and highlighted, so that the
// user's place elsewhere is not disturbed. A negative line does nothing.
void RevealLine(CaosEditorPanel& editor, int line, bool isInFront) {
    if (line < 0) return;
    if (isInFront) return CaosEditorPanel::GoToLine(&editor, line);
    if (CaosEditorPanel::Around(wxWindow::FindFocus()) == &editor) return; // the user types there
    const int start = editor.control->PositionFromLine(line);
    ShowRange(*editor.control, start, start);
    editor.HighlightLine(line);
}

// Every species that has scripts; empty with the reason.
std::set<SpeciesKey> ListClassifiers(const EngineRecord& engine, const std::stop_token& stop,
                                     std::string& error) {
    // This runs as the work of a progress task, so it opens a connection of its own instead of
    // using that of the frame.
    GameConnection game;
    if (!game.Connect(engine)) {
        error = "Failed to connect to game.";
        return {};
    }
    const std::vector<SpeciesKey> species = ScriptCacheBuilder::BuildCache(game, stop, error);
    return {species.begin(), species.end()};
}

} // namespace

void ScriptoriumCommands::UseFile() {
    // Read before loading, to tell a real switch from loading another file while already offline.
    // Only the switch ends the connection and shows the message; a load that leaves the
    // Scriptorium attached does neither.
    const bool wasOffline = frame.IsScriptoriumDetached();
    frame.ScriptoriumLoadFromFile();
    if (wasOffline || !frame.IsScriptoriumDetached()) return;
    GoOffline("Offline Mode", "Loaded the scriptorium from a file.");
}

void ScriptoriumCommands::UseBootstrapFolder() {
    const bool wasOffline = frame.IsScriptoriumDetached();
    frame.ScriptoriumLoadBootstrapDir();
    // Going from a file to the folder counts as no switch either, since the Scriptorium was
    // detached before.
    if (wasOffline || !frame.IsScriptoriumBootstrapMode()) return;
    GoOffline("Bootstrap Mode",
              "Loaded scripts from the bootstrap folder. Edits save to the original .cos files.");
}

void ScriptoriumCommands::GoOffline(const wxString& mode, const wxString& message) {
    // The connection ends first, because the message box blocks until the user closes it.
    frame.EndConnection();
    wxMessageBox(message + runningEngineHint, mode, wxOK | wxICON_INFORMATION, frame.GetFrameWindow());
}

void ScriptoriumCommands::UseRunningEngine() {
    ScriptoriumPanel* panel = frame.ShowScriptorium();
    if (!panel) return;
    const bool isConnected = frame.GetGameConnection().IsOpen();
    // The engine is the source already, so the caches stay and only the connection is refreshed.
    if (isConnected && panel->GetSource() == ScriptoriumSource::Engine) return frame.RefreshConnection();
    frame.InvalidateScriptCaches();
    panel->ResetForGameChange(isConnected);
    // A connection made just now ends the command here. The game data is loaded below only when a
    // connection existed before or none could be made, and in the latter case detection starts as
    // well.
    if (!isConnected && frame.EnsureConnected()) {
        if (!CurrentPreferences().scriptoriumAutoLoad) panel->RefreshTree(); // the user has asked for it
        return;
    }
    loadGameData();
    if (!isConnected) frame.StartGameDetection();
}

void ScriptoriumCommands::GoToClassifier() {
    const TypingPlace typing = TypingPlace::Now(); // to which the closed dialog gives the keyboard back
    GoToClassifierDialog dialog(frame.GetFrameWindow());
    if (dialog.ShowModal() != wxID_OK) return;
    const ScriptTuple script{dialog.family, dialog.genus, dialog.species, dialog.event};
    if (frame.IsScriptoriumDetached())
        GoToOfflineScript(script);
    else
        GoToLiveScript(script, typing);
}

void ScriptoriumCommands::GoToOfflineScript(const ScriptTuple& script) {
    ScriptoriumPanel& panel = *frame.ShowScriptorium();
    // An event below 0 stands for the whole species. The copied key then takes over that event, so
    // that the comparison ignores it: when 2 13 7 -1 is wanted, the stored 2 13 7 9 becomes 2 13 7
    // -1 and matches.
    const auto isMeant = [&](const auto& stored) {
        ScriptTuple key = stored.first;
        if (script.event < 0) key.event = script.event;
        return key == script;
    };
    if (!std::ranges::any_of(panel.GetOfflineScripts().scripts, isMeant)) return TellNotFound(script);
    if (script.event < 0) return GoOnInTree(script);
    panel.SelectScript(script.family, script.genus, script.species, script.event);
    panel.FetchSelectedScript();
}

void ScriptoriumCommands::GoToLiveScript(const ScriptTuple& script, const TypingPlace& typing) {
    // The controller tells why there is no connection.
    if (!connect()) return;
    frame.ShowScriptorium();
    const auto [family, genus, species, event] = script;
    // Builds the callback for both questions below. `wanted` is the number to look for in the
    // answer, and `asked` keeps the engine as it was when the question went out.
    const auto show = [=, this, asked = frame.GetEngine()](int wanted) {
        return lifetime.Guard([=, this](bool answered, const std::vector<int>& numbers) {
            if (!frame.GetEngine().IsSameCopyAs(asked)) return; // the user has turned to another game
            if (!answered) return TellNoAnswer();
            // The numbers must arrive in ascending order, or the binary search can miss one that
            // is there.
            if (!std::ranges::binary_search(numbers, wanted)) return TellNotFound(script);
            // When the user has turned elsewhere in the meantime, the species is still shown
            // below, but the tree does not take the keyboard.
            if (event < 0 && typing.StillHolds()) return GoOnInTree(script);
            frame.ShowScriptInScriptorium(family, genus, species, event);
            // The script can vanish between the list and this second request, so a failure is told
            // here too.
            if (event >= 0) OpenLiveScript(script, -1, typing, true);
        });
    };
    // For 2 13 7 without an event this lists the species of 2 13 and looks for 7. With event 9 it
    // lists the events of 2 13 7 and looks for 9.
    if (event < 0)
        frame.GetAsyncExecutor().GetSpeciesAsync(family, genus, show(species));
    else
        frame.GetAsyncExecutor().GetEventsAsync(family, genus, species, show(event));
}

void ScriptoriumCommands::TellNotFound(const ScriptTuple& script) {
    const wxString kind = script.event < 0 ? "Species" : "Script";
    wxMessageBox(kind + " " + DefinitionKey(script) + " not found in scriptorium.", "Go To Classifier",
                 wxOK | wxICON_WARNING, frame.GetFrameWindow());
}

void ScriptoriumCommands::TellNoAnswer() {
    const std::string& reason = frame.GetAsyncExecutor().FailureReason();
    wxMessageBox("The game does not answer.\n" + DecodeUtf8Text(reason), "Go To Classifier",
                 wxOK | wxICON_WARNING, frame.GetFrameWindow());
}

void ScriptoriumCommands::FindClassifierByName() {
    const ScriptoriumPanel* panel = frame.GetScriptoriumPanel();
    // Without a panel the running game is searched.
    if (panel && panel->GetSource() != ScriptoriumSource::Engine) {
        // The set keeps one entry for a species, however many events it has.
        std::set<SpeciesKey> present;
        for (const auto& [script, unused] : panel->GetOfflineScripts().scripts)
            present.insert({script.family, script.genus, script.species});
        return ChooseClassifier(present);
    }
    // The list is kept between calls. It is made anew after ForgetClassifiers, or when the engine
    // is no longer the run that was listed.
    if (classifiers.empty() || !IsStillThatRun(classifiersEngine, frame.GetEngine())) {
        if (!connect()) return;
        std::set<SpeciesKey> found;
        std::string error;
        const char title[] = "Find Classifier by Name";
        // Copied after connect(), which may have found another game. The task and the remembered
        // list then refer to the same engine.
        const EngineRecord engine = frame.GetEngine();
        if (!RunWithProgress(frame.GetFrameWindow(), {title, "Listing scripts...", ""},
                             [&](TaskProgress& task) { found = ListClassifiers(engine, task.stop, error); }))
            return;
        // An empty result is not remembered, so the next call lists the scripts again.
        if (found.empty()) {
            wxMessageBox(error.empty() ? wxString("No scripts found in scriptorium.") : DecodeUtf8Text(error),
                         title, wxOK | wxICON_INFORMATION, frame.GetFrameWindow());
            return;
        }
        classifiers = std::move(found);
        classifiersEngine = engine;
    }
    ChooseClassifier(classifiers);
}

void ScriptoriumCommands::ChooseClassifier(const std::set<SpeciesKey>& present) {
    FindClassifierByNameDialog dialog(frame.GetFrameWindow(), frame.GetClassifierNames(), present);
    if (dialog.ShowModal() != wxID_OK) return;
    const ClassifierMatch& chosen = dialog.chosen;
    // Event -1 selects the species as a branch, not one of its scripts.
    GoOnInTree({chosen.family, chosen.genus, chosen.species, -1});
}

void ScriptoriumCommands::GoOnInTree(const ScriptTuple& branch) {
    ScriptoriumPanel& panel = *frame.ShowScriptorium();
    panel.SelectScript(branch.family, branch.genus, branch.species, branch.event);
    // When the Scriptorium comes into view, the script takes the keyboard once more by such a call.
    frame.GetFrameWindow()->CallAfter([this, tree = wxWeakRef<wxWindow>(panel.tree)] {
        // The pane can be destroyed before the deferred call runs; the weak reference is null
        // then.
        if (!tree) return;
        wxWindow* window = wxGetTopLevelParent(tree);
        if (window != frame.GetFrameWindow()) window->Raise(); // the pane floats
        tree->SetFocus();
    });
}

// Returns whether the script was open. Only an editor with edits gets its line here, since the
// later callback leaves such an editor alone. One without edits waits for the fetched text, whose
// lines may lie elsewhere.
bool ScriptoriumCommands::RevealOpenScript(const ScriptTuple& script, int line, const TypingPlace& typing) {
    const KeepsPrompt keepsPrompt(frame);
    const bool activate = typing.StillHolds();
    CaosEditorPanel* editor = FindLiveScript(frame, script, activate);
    if (editor && editor->IsModified()) RevealLine(*editor, line, activate);
    return editor;
}

void ScriptoriumCommands::OpenLiveScript(const ScriptTuple& script, int line) {
    OpenLiveScript(script, line, TypingPlace::Now(), line >= 0);
}

void ScriptoriumCommands::OpenLiveScript(const ScriptTuple& script, int line, const TypingPlace& typing,
                                         bool tellsWhenMissing) {
    const bool wasOpen = RevealOpenScript(script, line, typing);
    const auto show = [=, this, asked = frame.GetEngine()](bool found, const std::string& bytes) {
        const KeepsPrompt keepsPrompt(frame);
        const bool waits = typing.StillHolds();
        const bool activate = !wasOpen && waits; // else it has come to the front at once
        CaosEditorPanel* editor = ShowFetchedScript(frame, script, found ? bytes : "", activate, wasOpen);
        // A tab that was open then shows an old text.
        const bool isOld = found ? DecodeFetchedScript(bytes).empty() : StillRuns(asked);
        // For a tab that was open before, something is missing only if it still exists and its
        // text is old. Otherwise it is enough that no editor came out of the fetch.
        const bool isMissing = wasOpen ? editor && isOld : !editor;
        if (isMissing && tellsWhenMissing && frame.GetEngine().IsSameCopyAs(asked))
            ReportUnfetchedScript(frame, script, frame.GetAsyncExecutor().FailureReason());
        if (!editor || editor->IsModified()) return; // the user is at work there
        // The editor is in front when it has the focus, or when it is the active one and the user
        // has not begun to type elsewhere. In other cases RevealLine shows the line without moving
        // the keyboard there.
        const bool isInFront = CaosEditorPanel::Around(wxWindow::FindFocus()) == editor ||
                               (waits && frame.GetActiveCaosEditor() == editor);
        RevealLine(*editor, line, isInFront);
    };
    frame.GetAsyncExecutor().GetScriptAsync(script.family, script.genus, script.species, script.event,
                                            lifetime.Guard(show));
}
