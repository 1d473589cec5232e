#include "frame/CurrentGame.h"

#include <algorithm>
#include <system_error>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/ProductInfo.h"
#include "app/Fail.h"
#include "commandline/CommandLineSession.h"
#include "connection/EngineDiscovery.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/GameDriver.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/DebugMonitorPanel.h"
#include "panes/ScriptoriumPanel.h"

void CurrentGame::SetGameVersion(GameVersion newVersion) {
    const bool stopsDetection = std::exchange(detectionPending, false);
    // The next request must not reach the game before.
    const bool leavesGame = connection.IsOpen() && connection.GetGameVersion() != newVersion;
    if (leavesGame || (stopsDetection && !connection.IsOpen())) EndConnection();

    if (auto* monitor = window.GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->Clear();
    ClearAgentInspector();
    version = newVersion;
    window.controller->UpdateForGameVersion(version);
    ForgetLiveScripts();
    window.ShowActiveDocument();
    window.UpdateLayout();
}

void CurrentGame::OnGameVersionChanged(GameVersion newVersion) {
    detectionPending = false; // its result would replace a connection that works
    ClearAgentInspector();
    version = newVersion;
    if (!GetEngine().IsSameCopyAs(shownEngine)) ForgetLiveScripts();
    window.controller->UpdateForGameVersion(version);
    window.UpdateLayout();
}

// Their documents stay, but no longer stand for scripts of the game that is shown.
void CurrentGame::ForgetLiveScripts() {
    for (CaosEditorPanel* editor : window.CaosEditors())
        if (editor->GetSourceKind() == ScriptOrigin::RunningEngine)
            editor->SetScriptClassifier(-1, -1, -1, -1);
    shownEngine = GetEngine();
}

// Its agents are those of the game before.
void CurrentGame::ClearAgentInspector() {
    if (auto* inspector = window.GetPanel<AgentInspectorPanel>(ToolWindow::AgentInspector))
        inspector->Clear();
}

bool CurrentGame::Connect() {
    const wxBusyCursor busy;
    if (version == GameVersion::None || !connection.Connect(version)) return false;
    FollowConnection();
    return true;
}

void CurrentGame::FollowConnection() {
    executor.ConfigureForGame(GetEngine());
    OnGameVersionChanged(GetEngine().version);
}

bool CurrentGame::EnsureConnected(bool reportFailure) {
    if (connection.IsOpen()) DropDetection();
    if (connection.IsOpen() || Connect()) return true;
    if (reportFailure) ReportSilence(connection.FailureReason());
    return false;
}

bool CurrentGame::EnsureChosenGame(const wxString& consequence) {
    if (connection.IsOpen()) {
        DropDetection();
        return true;
    }
    const wxBusyCursor busy;
    if (version == GameVersion::None || !connection.Connect(version)) {
        if (!consequence.empty()) ReportSilence(connection.FailureReason());
        return false;
    }
    const GameVersion answering = connection.GetGameVersion();
    if (answering == version) {
        FollowConnection();
        return true;
    }
    connection.Disconnect();
    if (!consequence.empty())
        window.ReportError(wxString::Format("%s is running, not %s. %s", GameDisplayName(answering),
                                            GameDisplayName(version), consequence));
    return false;
}

void CurrentGame::TakeEngine(const EngineRecord& met) {
    if (detectionPending || met.version != version || connection.HasAnswered()) return;
    if (connection.IsOpen()) {
        if (connection.IsAnswering()) window.controller->UpdateTitleAndStatus();
    } else if (connection.ConfigureForGame(met)) {
        FollowConnection();
    }
}

// Whoever uses the connection goes on with its game: a search would turn the window to another one meanwhile.
void CurrentGame::DropDetection() {
    if (std::exchange(detectionPending, false)) window.controller->UpdateTitleAndStatus();
}

void CurrentGame::ReportSilence(const std::string& reason) {
    window.ReportError("Cannot connect to game engine.");
    ReportReason(reason);
}

void CurrentGame::ReportReason(const std::string& reason) {
    if (!reason.empty()) window.ReportError(ReasonLine(reason));
}

void CurrentGame::EndConnection() {
    detectionPending = false;
    if (auto* monitor = window.GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->StopContext();
    window.controller->Driver().Forget();
    connection.Disconnect();
    executor.Disconnect();
    if (ScriptoriumPanel* scripts = window.GetScriptoriumPanel()) scripts->ConnectionEnded();
    window.controller->UpdateTitleAndStatus();
}

EngineRecord CurrentGame::GetEngine() {
    return connection.IsOpen() ? connection.GetEngine() : EngineRecord{version};
}

void CurrentGame::StartDetection(GameVersion sought) {
    if (detectionPending) return;
    window.SetConnectionStatus("Detecting game...");
    std::erase_if(detections, [](const Detection& detection) { return detection.finished->load(); });

    auto finished = std::make_shared<std::atomic<bool>>(false);
    const auto detect = [this, finished, sought, copy = SelectedGameDirectory()] {
        GameConnection probe;
        probe.DetectRunningGame(sought == GameVersion::None ? GameVersion::C3 : sought);
        window.CallAfter(
            [this, detected = probe.GetEngine(), sought, copy] { OnGameDetected(detected, sought, copy); });
        finished->store(true);
    };
    try {
        detections.push_back({finished, std::jthread(detect)});
        detectionPending = true;
    } catch (const std::system_error&) {
        window.controller->UpdateTitleAndStatus();
    }
}

void CurrentGame::StopDetection() {
    detectionPending = false;
    detections.clear();
}

void CurrentGame::OnGameDetected(const EngineRecord& detected, GameVersion sought,
                                 const std::string& soughtCopy) {
    if (!detectionPending) return;
    detectionPending = false;
    // The user has chosen another copy meanwhile.
    if (soughtCopy != SelectedGameDirectory()) return StartDetection(sought);
    RefreshRunningEngines();
    const bool isDriven = window.controller->Driver().IsDriving() && connection.IsAnswering();
    if (isDriven || LeadsTo(detected)) return window.controller->UpdateTitleAndStatus();
    EndConnection();
    if (!connection.ConfigureForGame(detected)) return;
    FollowConnection();
    if (sought == GameVersion::None || sought == version) return;
    window.GetCommandLineSession()->Print(
        LineKind::Info, wxString::Format("%s is not running. Connected to %s instead.",
                                         GameDisplayName(sought), GameDisplayName(version)));
}

// Whether the connection still serves for this very run of a game.
bool CurrentGame::LeadsTo(const EngineRecord& engine) {
    return connection.IsOpen() && connection.GetEngine() == engine &&
           (connection.HasAnswered() || connection.IsAnswering());
}

void CurrentGame::RefreshRunningEngines() {
    runningEngines = EnumerateRunningEngines();
    RefreshSelectedInstallation(runningEngines);
    int selected = -1;
    if (const auto copy = SelectedGameInstallation()) {
        const auto entry = std::ranges::find_if(
            runningEngines, [&](const GameInstallation& engine) { return IsSameCopy(engine, *copy); });
        selected = static_cast<int>(entry - runningEngines.begin());
        if (entry == runningEngines.end()) runningEngines.push_back(*copy);
    }
    if (wxMenuBar* menuBar = window.GetMenuBar())
        AppController::UpdateConnectToMenu(menuBar, runningEngines, selected);
}

void CurrentGame::SelectEngine(int index) {
    bool staysConnected = true; // until another game was found
    if (index < 0) {
        ClearGameInstallation();
    } else {
        if (static_cast<std::size_t>(index) >= runningEngines.size()) return;
        const GameInstallation engine = runningEngines[static_cast<std::size_t>(index)];
        if (!engine.connectable) {
            wxMessageBox(wxString::FromUTF8(engine.statusMessage), ProductInfo::title,
                         wxOK | wxICON_INFORMATION, &window);
            return RefreshRunningEngines();
        }
        SelectGameInstallation(engine);
        if (const GameVersion chosen = GameVersionFromGameName(engine.gameName); chosen != GameVersion::None)
            LetFetchedScriptsInto(chosen, window);
        const EngineRecord current = connection.GetEngine();
        staysConnected = engine.gameName == current.gameName && engine.directory == current.directory;
    }
    const wxBusyCursor busy;
    window.InvalidateScriptCaches();
    if (!staysConnected) EndConnection();
    StartDetection();
    RefreshRunningEngines();
}
