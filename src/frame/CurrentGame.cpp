#include "frame/CurrentGame.h"

#include <algorithm>
#include <system_error>
#include <tuple>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/ProductInfo.h"
#include "app/Utf8Text.h"
#include "commandline/CommandLineSession.h"
#include "connection/EngineDiscovery.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/GameDriver.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/DebugMonitorPanel.h"

namespace {

// Games of one engine understand each other's requests.
bool HaveSameEngine(GameVersion one, GameVersion other) {
    return one == other || (IsC3Era(one) && IsC3Era(other));
}

// Also after it was started again.
bool IsSameCopy(const EngineRecord& one, const EngineRecord& other) {
    return std::tie(one.version, one.gameName, one.directory) ==
           std::tie(other.version, other.gameName, other.directory);
}

} // namespace

void CurrentGame::SetGameVersion(GameVersion newVersion) {
    const bool stopsDetection = std::exchange(detectionPending, false);
    // The next request must not reach the engine of the game before.
    const bool leavesEngine = connection.IsOpen() && !HaveSameEngine(connection.GetGameVersion(), newVersion);
    if (leavesEngine || (stopsDetection && !connection.IsOpen())) EndConnection();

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
    if (!IsSameCopy(GetEngine(), shownEngine)) ForgetLiveScripts();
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
    // After a switch between games of one engine, the connection may still lead to a relative.
    if (connection.IsOpen() && connection.GetGameVersion() != version) EndConnection();
    if (connection.IsOpen() || Connect()) return true;
    if (reportFailure) {
        window.ReportError("Cannot connect to game engine.");
        ReportReason(connection.FailureReason());
    }
    return false;
}

void CurrentGame::ReportReason(const std::string& reason) {
    if (!reason.empty()) window.ReportError("Reason: " + DecodeUtf8Text(reason.data(), reason.size()));
}

void CurrentGame::EndConnection() {
    detectionPending = false;
    if (auto* monitor = window.GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->StopContext();
    window.controller->Driver().Forget();
    connection.Disconnect();
    executor.Disconnect();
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
    if (connection.IsOpen() && !IsSameCopy(connection.GetEngine(), detected)) EndConnection();
    if (!connection.ConfigureForGame(detected)) return EndConnection();
    FollowConnection();
    if (sought == GameVersion::None || sought == version) return;
    window.GetCommandLineSession()->Print(
        LineKind::Info, wxString::Format("%s is not running. Connected to %s instead.",
                                         GameDisplayName(sought), GameDisplayName(version)));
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
    }
    const wxBusyCursor busy;
    window.InvalidateScriptCaches();
    EndConnection();
    StartDetection();
    RefreshRunningEngines();
}
