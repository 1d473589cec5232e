/*
 * Keeps the main window, its documents and its connection turned to the same game. A search for
 * running games works on its own thread with its own connection and hands the result to the main
 * thread, which decides whether to follow it. A connection that is followed is first made known to
 * the executor and the preferences, and then the window is turned to the game that answered. The
 * flag detectionPending ties these paths together: clearing it makes the result of a running
 * search void, so code that settles on a game or a connection clears it first.
 */
#include "frame/CurrentGame.h"

#include <algorithm>
#include <system_error>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/Fail.h"
#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "app/Utf8Text.h"
#include "commandline/CommandLineSession.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameProcess.h"
#include "connection/MachineConfig.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/GameDriver.h"
#include "frame/MenuLabels.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/DebugMonitorPanel.h"
#include "panes/ScriptoriumPanel.h"

namespace {

// False whenever no copy is selected, as under Auto-detect.
bool IsSelected(const EngineRecord& engine) {
    const auto selected = SelectedGameInstallation();
    return selected && IsSameCopy(engine, *selected);
}

wxString NameOf(const EngineRecord& engine) {
    return DecodeUtf8Text(NameOfGame(engine.GetGame()));
}

// What the user has to know when another game answers than the one that was sought, or another copy of it
// than the last one; else empty.
wxString DescribeSubstitute(const NamedGame& sought, const EngineRecord& met) {
    if (sought.version == GameVersion::None) return {};
    if (met.version != sought.version)
        return wxString::Format("%s %s. Connected to %s instead.", GameDisplayName(sought.version),
                                IsGameRunning(sought) ? "does not answer" : "is not running",
                                GameDisplayName(met.version));
    // With the right game but another copy, the user is told only if a different copy was used
    // last and the one that answers is not the selected one.
    const auto last = LastUsedEngine(sought);
    if (!last || last->IsSameCopyAs(met) || IsSelected(met)) return {};
    const auto describe = [&](const EngineRecord& copy) {
        // Two copies with one name would read as "X is not running. Connected to X instead.", so
        // the folder is added in that case.
        return last->gameName == met.gameName ? DecodeUtf8Text(NameWithFolder(copy)) : NameOf(copy);
    };
    return describe(*last) + " is not running. Connected to " + describe(met) + " instead.";
}

// Copies that were used on another day are still the user's: which one it is today must be seen.
std::vector<GameInstallation> KnownCopies(std::vector<GameInstallation> copies) {
    for (const wxString& folder : CurrentPreferences().gameFolders) {
        GameInstallation copy;
        copy.directory = folder.utf8_string();
        copy.gameName = IdentifyGameFromMachineConfig(MachineConfigPath(copy.directory));
        if (copy.gameName != unknownGame) copies.push_back(copy); // it is still there
    }
    return copies;
}

} // namespace

void CurrentGame::SetGame(const NamedGame& newGame) {
    // Reads and clears the flag in one step, so that a result which arrives later is dropped by
    // OnGameDetected.
    const bool stopsDetection = std::exchange(detectionPending, false);
    // The next request must not reach the game before.
    const bool leavesGame = connection.IsOpen() && !connection.GetGame().IsSameAs(newGame);
    // Also called when a search was stopped and no connection is open: besides disconnecting, it
    // resets the driver, the executor and the scriptorium pane.
    if (leavesGame || (stopsDetection && !connection.IsOpen())) EndConnection();

    if (auto* monitor = window.GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->Clear();
    // Has to come before the calls below: they use game.version, and ForgetLiveScripts builds the
    // shown engine from `game` when no connection is open.
    TurnTo(newGame);
    window.controller->UpdateForGameVersion(game.version);
    ForgetLiveScripts();
    window.ShowActiveDocument();
    window.UpdateLayout();
}

void CurrentGame::TurnTo(const NamedGame& newGame) {
    ClearAgentInspector();
    game = newGame;
    documents.GameShown(game);
}

// Naming the game that is already shown keeps the connection and only reads the scripts again.
void CurrentGame::ChooseGame(const NamedGame& chosen) {
    chosen.IsSameAs(game) ? window.controller->ReadScriptsAnew() : SetGame(chosen);
}

// Reach connects before SetGame turns the window. SetGame keeps that connection, because it leads
// to the very game that is passed and Reach has already ended any search.
void CurrentGame::ChooseAndConnect(GameVersion chosen) {
    const NamedGame reached = Reach(chosen);
    documents.ChooseGameSyntax(reached);
    SetGame(reached);
    if (connection.IsOpen()) documents.GameFound(reached);
}

void CurrentGame::SwitchTo(const NamedGame& newGame) {
    const NamedGame reached = Reach(newGame);
    SetGame(reached);
    if (connection.IsOpen()) documents.GameFound(reached);
}

// Ends the old connection in any case, also when the new one then fails. On failure the result is
// the wanted game, so that the callers still turn the window to it, only without a connection.
NamedGame CurrentGame::Reach(const NamedGame& wanted) {
    const wxBusyCursor busy;
    EndConnection();
    if (!connection.Connect(EngineRecord{wanted.version, wanted.name}))
        return wanted.IsSameAs(game) ? game : wanted;
    // Not FollowConnection, since the callers turn the window themselves through SetGame.
    UseConnection(wanted);
    return connection.GetGame();
}

void CurrentGame::OnGameChanged(const NamedGame& newGame) {
    detectionPending = false; // its result would replace a connection that works
    documents.GameFound(newGame);
    TurnTo(newGame);
    // A new connection to the copy whose scripts are already shown leaves the editors tied to
    // their scripts. Another copy of the same game does not, as its scripts may differ.
    if (!GetEngine().IsSameCopyAs(shownEngine)) ForgetLiveScripts();
    window.controller->UpdateForGameVersion(game.version);
    window.UpdateLayout();
}

// Their documents stay, but no longer stand for scripts of the game that is shown.
void CurrentGame::ForgetLiveScripts() {
    for (CaosEditorPanel* editor : window.CaosEditors())
        if (editor->GetSourceKind() == ScriptOrigin::RunningEngine)
            editor->SetScriptClassifier(-1, -1, -1, -1);
    // Set nowhere else, so OnGameChanged compares with the engine for which the scripts were last
    // forgotten.
    shownEngine = GetEngine();
}

// Its agents are those of the game before.
void CurrentGame::ClearAgentInspector() {
    if (auto* inspector = window.GetPanel<AgentInspectorPanel>(ToolWindow::AgentInspector))
        inspector->Clear();
}

bool CurrentGame::Connect(Copies copies) {
    const wxBusyCursor busy;
    // Without a game there is nothing to connect to; finding one is left to the search.
    if (game.version == GameVersion::None || !connection.Connect(game, copies)) return false;
    FollowConnection(game);
    return true;
}

bool CurrentGame::FindAnyGame() {
    if (Connect(Copies::Any)) return true;
    // Kept before the search and the disconnect below, so that the user is told why the game that
    // was asked for did not answer.
    const std::string reason = connection.FailureReason();
    const wxBusyCursor busy;
    // When the meant copy runs but stays silent, no other game is taken in its place. Only when it
    // is gone may any running one step in.
    if (!IsMeantCopyRunning(game) && connection.DetectRunningGame(game) != GameVersion::None) {
        FollowConnection(game);
        return true;
    }
    connection.Disconnect();
    ReportSilence(reason);
    return false;
}

// `sought` can be a reference to the member `game`, as in Connect. It must therefore be used up
// before OnGameChanged, which assigns a new value to that member.
void CurrentGame::FollowConnection(const NamedGame& sought) {
    UseConnection(sought);
    OnGameChanged(connection.GetGame());
}

void CurrentGame::UseConnection(const NamedGame& sought) {
    const EngineRecord engine = GetEngine();
    // The text is built before RememberEngine records the new engine, because it compares that
    // engine with the one used last.
    if (const wxString news = DescribeSubstitute(sought, engine); !news.empty()) {
        window.GetCommandLineSession()->Print(LineKind::Info, news);
        // Title and status line look much as before.
        if (engine.version == sought.version) window.ReportError(news);
    }
    RememberEngine(engine);
    StoreUsedCopy(engine);
    executor.ConfigureForGame(engine);
}

// Creatures 3 and Docking Station are copies of one game here, and a script may do harm in the other one.
void CurrentGame::StoreUsedCopy(const EngineRecord& engine) {
    // An engine whose folder is unknown cannot be found again by folder, so nothing is stored for
    // it.
    if (engine.directory.empty()) return;
    Preferences& preferences = CurrentPreferences();
    if (preferences.UseGameFolder(DecodeUtf8Text(engine.directory))) preferences.Save();
}

bool CurrentGame::EnsureConnected(bool reportFailure) {
    if (connection.IsOpen()) {
        detectionPending = false; // it would turn the window to another game meanwhile
        return true;
    }
    if (Connect()) return true;
    if (reportFailure) ReportSilence(connection.FailureReason());
    return false;
}

bool CurrentGame::EnsureChosenGame(const wxString& consequence) {
    // An open connection is taken as the right one without asking: SetGame ends a connection to
    // another game, and OnGameChanged turns the window to the game that was reached.
    if (connection.IsOpen()) {
        detectionPending = false;
        return true;
    }
    const wxBusyCursor busy;
    if (game.version == GameVersion::None || !connection.Connect(game)) {
        if (!consequence.empty()) ReportSilence(connection.FailureReason());
        return false;
    }
    const NamedGame answering = connection.GetGame();
    // The window may know only the version, with unknownGame as the name. An answer from the
    // selected copy then supplies the name and counts as the chosen game.
    const bool hasToldName = game.name == unknownGame && NamesSelectedCopy(connection.GetEngine());
    if (hasToldName || answering.IsSameAs(game)) {
        FollowConnection(game);
        return true;
    }
    // Comes before both returns below: a connection left open to the other game would be accepted
    // by the next call at its first test.
    connection.Disconnect();
    if (consequence.empty()) return false;
    window.ReportError(wxString::Format("%s is running, not %s. %s", DecodeUtf8Text(NameOfGame(answering)),
                                        DecodeUtf8Text(NameOfGame(game)), consequence));
    return false;
}

// Ignores the news while a search is pending, when it concerns another game, or when this
// connection has had an answer already. What remains is a connection that is open but has not
// answered yet, or none at all.
void CurrentGame::TakeEngine(const EngineRecord& met) {
    if (detectionPending || !met.GetGame().IsSameAs(game) || connection.HasAnswered()) return;
    if (connection.IsOpen())
        connection.IsAnswering(); // it learns that its engine does
    else if (connection.ConfigureForGame(met))
        FollowConnection(game);
}

void CurrentGame::ReportSilence(const std::string& reason) {
    window.ReportError("Cannot connect to game engine.");
    ReportReason(reason);
}

void CurrentGame::ReportReason(const std::string& reason) {
    if (!reason.empty()) window.ReportError(ReasonLine(reason));
}

void CurrentGame::EndConnection() {
    // A search thread may go on running, but its result no longer counts unless a new search sets
    // the flag, and then the search numbers differ.
    detectionPending = false;
    if (auto* monitor = window.GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->StopContext();
    window.controller->Driver().Forget();
    connection.Disconnect();
    executor.Disconnect();
    if (ScriptoriumPanel* scripts = window.GetScriptoriumPanel()) scripts->ConnectionEnded();
}

EngineRecord CurrentGame::GetEngine() {
    return connection.IsOpen() ? connection.GetEngine() : EngineRecord{game.version, game.name};
}

void CurrentGame::Begin() {
    std::vector<std::string> folders;
    for (const wxString& folder : CurrentPreferences().gameFolders)
        folders.push_back(folder.utf8_string());
    // The folders from the preferences are handed over before the search starts, since that runs
    // on another thread.
    RecallEngines(folders);
    StartDetection();
}

void CurrentGame::StartDetection(const NamedGame& sought) {
    if (detectionPending) return;
    // Drops only threads that have set their flag as their last act. The destructor of a jthread
    // joins, so erasing one that still probes would block the window until it is done.
    std::erase_if(detections, [](const Detection& detection) { return detection.finished->load(); });

    auto finished = std::make_shared<std::atomic<bool>>(false);
    // The program begins with the game of the settings, but tells nobody when only another one runs.
    const NamedGame first = documents.IsGameKnown() ? sought : game;
    // The thread works on copies of `first` and `sought` and does not read the members that the
    // main thread changes. The number is drawn here, on the main thread.
    const auto detect = [this, finished, first, sought, number = ++lastDetection] {
        GameConnection probe;
        const bool isAnswering = probe.DetectRunningGame(first) != GameVersion::None;
        // Runs later on the main thread, where the numbers can be compared without a lock. If
        // search 1 was given up and search 2 started, the result of search 1 finds lastDetection
        // at 2 and is dropped.
        window.CallAfter([this, detected = probe.GetEngine(), isAnswering, sought, number] {
            if (number == lastDetection) OnGameDetected(detected, isAnswering, sought);
        });
        finished->store(true);
    };
    try {
        detections.push_back({finished, std::jthread(detect)});
        // Set only once the thread exists: if creating it throws, the flag stays false and a later
        // call can start again. The result cannot overtake this line, as it waits in the event
        // queue.
        detectionPending = true;
    } catch (const std::system_error&) {
        // The user can try again.
    }
}

void CurrentGame::StopDetection() {
    detectionPending = false;
    // Destroying the jthreads joins them. The search does not look at a stop request, so this
    // takes as long as the running probes do. It is needed because the threads use `this`.
    detections.clear();
}

void CurrentGame::OnGameDetected(const EngineRecord& detected, bool isAnswering, const NamedGame& sought) {
    if (!std::exchange(detectionPending, false)) return;
    RefreshRunningEngines();
    // While a game is being driven and still answers, the connection is left alone, whatever the
    // search has found.
    const bool isDriven = window.controller->Driver().IsDriving() && connection.IsAnswering();
    if (isDriven || LeadsTo(detected)) return;
    // A game that was found but is silent does not replace the present connection.
    if (detected.version != GameVersion::None && !isAnswering) {
        window.GetCommandLineSession()->Print(
            LineKind::Info, NameOf(detected) + " is running, but does not answer. Try again later.");
        return;
    }
    // Also reached when nothing was found; then the old connection, which did not pass LeadsTo, is
    // ended.
    EndConnection();
    if (connection.ConfigureForGame(detected)) FollowConnection(sought);
}

// Whether the connection still serves for this very run of a game.
bool CurrentGame::LeadsTo(const EngineRecord& engine) {
    // The engine is asked only if it has not answered before, as the test stops at HasAnswered.
    return connection.IsOpen() && connection.GetEngine() == engine &&
           (connection.HasAnswered() || connection.IsAnswering());
}

void CurrentGame::RefreshRunningEngines() {
    runningEngines = EnumerateRunningEngines();
    knownCopies = KnownCopies(runningEngines);
    RefreshSelectedInstallation(runningEngines);
    documents.NoticeRunningGames();
    int selected = -1;
    if (const auto copy = SelectedGameInstallation()) {
        const auto entry = std::ranges::find_if(
            runningEngines, [&](const GameInstallation& engine) { return IsSameCopy(engine, *copy); });
        // If the selected copy does not run, this is the index at which the next line appends it.
        // With two running engines it becomes 2, and the menu shows that copy as the third entry.
        // The index must be taken first, since push_back can invalidate the iterator.
        selected = static_cast<int>(entry - runningEngines.begin());
        if (entry == runningEngines.end()) runningEngines.push_back(*copy);
    }
    if (wxMenuBar* menuBar = window.GetMenuBar())
        AppController::UpdateConnectToMenu(menuBar, runningEngines, selected);
}

std::vector<NamedGame> CurrentGame::GetRunningGames() const {
    std::vector<NamedGame> games;
    // The game that answers comes first and may appear again among the running engines.
    if (connection.HasAnswered()) games.push_back(connection.GetGame());
    for (const GameInstallation& engine : runningEngines)
        if (engine.processId != 0 && engine.gameName != unknownGame) games.push_back(GameOf(engine));
    return games;
}

void CurrentGame::SelectEngine(int index) {
    NamedGame sought;
    if (index < 0) {
        ClearGameInstallation(); // the window stays connected until another game was found
        documents.ForgetVisit();
    } else {
        // The index refers to the list as RefreshRunningEngines last built it; one beyond its end
        // is ignored.
        if (static_cast<std::size_t>(index) >= runningEngines.size()) return;
        // A copy, not a reference, because RefreshRunningEngines replaces the list.
        const GameInstallation engine = runningEngines[static_cast<std::size_t>(index)];
        if (!engine.connectable) {
            wxMessageBox(wxString::FromUTF8(engine.statusMessage), ProductInfo::title,
                         wxOK | wxICON_INFORMATION, &window);
            return RefreshRunningEngines();
        }
        SelectGameInstallation(engine);
        // ChooseGame compares only games, so it would keep a connection to another copy of the
        // same one. That connection has to end here.
        if (!IsSelected(connection.GetEngine())) EndConnection();
        sought = GameOf(engine);
        documents.GameSelected(sought);
        ChooseGame(sought);
    }
    const wxBusyCursor busy;
    window.InvalidateScriptCaches();
    // Without this StartDetection would return at once.
    detectionPending = false; // it looked for what was chosen before
    StartDetection(sought);
    RefreshRunningEngines();
}

void CurrentGame::ShowConnection() {
    ConnectionState now{.version = game.version,
                        .isOpen = connection.IsOpen(),
                        .isDetecting = detectionPending,
                        .source = static_cast<ScriptoriumSource>(window.GetScriptoriumSource())};
    if (connection.HasAnswered()) now.answeringGame = NameAnsweringGame();
    if (const auto selected = SelectedGameInstallation()) now.selectedProcess = selected->processId;
    // Nothing is drawn while the state stays the same. The first call always gets past this, as
    // shownConnection is still empty then.
    if (now == shownConnection) return;
    shownConnection = now;

    window.SetTitle(
        wxString(ProductInfo::title) + " - " +
        (now.answeringGame.empty() ? wxString(GameDisplayName(game.version)) : now.answeringGame));
    window.SetConnectionStatus(now.Describe());
}

wxString CurrentGame::NameAmongOthers() {
    const EngineRecord engine = GetEngine();
    const auto isOtherCopy = [&](const GameInstallation& copy) { return !IsSameCopy(engine, copy); };
    const auto isOtherGame = [&](const NamedGame& game) { return !game.IsSameAs(engine.GetGame()); };
    const wxString name = NameAnsweringGame();
    // NameAnsweringGame departs from the plain name only when the user has another copy, so a
    // difference reveals one.
    const bool hasOtherCopy = name != DecodeUtf8Text(connection.GameDisplayName());
    const bool isAnotherRunning = std::ranges::any_of(EnumerateRunningEngines(), isOtherCopy) ||
                                  std::ranges::any_of(FindLegacyGames(), isOtherGame);
    return hasOtherCopy || isAnotherRunning ? name : wxString();
}

// When the user has another copy of it, as Connect To tells them apart.
wxString CurrentGame::NameAnsweringGame() const {
    const std::string name = connection.GameDisplayName();
    const auto engine = LastUsedEngine(game); // the connection would look for it at each question
    if (!engine || engine->directory.empty()) return DecodeUtf8Text(name);
    GameInstallation connected;
    connected.gameName = name;
    connected.directory = engine->directory;
    // The connected copy goes in first, so that front() below gives its name. The loop skips it in
    // knownCopies, where it would otherwise count as a second copy.
    std::vector<GameInstallation> copies{connected};
    for (const GameInstallation& copy : knownCopies)
        if (copy.gameName == name && !IsSameCopy(copy, connected)) copies.push_back(copy);
    return copies.size() > 1 ? EngineNames(copies).front() : DecodeUtf8Text(name);
}

wxString CurrentGame::ConnectionState::Describe() const {
    // The order sets what wins: the two sources that need no engine hide the connection, and a
    // pending search hides a game that already answers.
    if (source == ScriptoriumSource::Bootstrap) return "Bootstrap Mode";
    if (source == ScriptoriumSource::File) return "Offline";
    if (isDetecting) return "Detecting game...";
    if (!answeringGame.empty()) return "Connected: " + answeringGame;
    return SelectedGameInstallation() && !SelectedCopyIsRunning()
               ? "Disconnected: selected game is not running"
               : "Disconnected";
}
