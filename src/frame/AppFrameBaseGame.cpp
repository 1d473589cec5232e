#include "frame/AppFrameBase.h"

#include <algorithm>
#include <system_error>

#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "connection/GameInstallation.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/GameDriver.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/DebugMonitorPanel.h"
#include "window/ToolPanel.h"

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

void AppFrameBase::StartGameDetection() {
    if (detectionPending) return;
    SetConnectionStatus("Detecting game...");
    std::erase_if(detections, [](const Detection& detection) { return detection.finished->load(); });

    auto finished = std::make_shared<std::atomic<bool>>(false);
    const auto detect = [this, finished, copy = SelectedGameDirectory()] {
        GameConnection probe;
        probe.DetectRunningGame();
        CallAfter([this, detected = probe.GetEngine(), copy] { OnGameDetected(detected, copy); });
        finished->store(true);
    };
    try {
        detections.push_back({finished, std::jthread(detect)});
        detectionPending = true;
    } catch (const std::system_error&) {
        controller->UpdateTitleAndStatus();
    }
}

void AppFrameBase::StopGameDetection() {
    detectionPending = false;
    detections.clear(); // waits for those that still look
}

void AppFrameBase::OnGameDetected(const EngineRecord& detected, const std::string& soughtCopy) {
    if (!detectionPending) return;
    detectionPending = false;
    // The user has chosen another copy meanwhile.
    if (soughtCopy != SelectedGameDirectory()) return StartGameDetection();
    controller->RefreshRunningEngines();
    if (connection.IsOpen() && !IsSameCopy(connection.GetEngine(), detected)) EndConnection();
    if (!connection.ConfigureForGame(detected)) return EndConnection();
    controller->FollowConnection();
}

void AppFrameBase::SetGameVersion(GameVersion version) {
    const bool stopsDetection = std::exchange(detectionPending, false);
    // The next request must not reach the engine of the game before.
    const bool leavesEngine = connection.IsOpen() && !HaveSameEngine(connection.GetGameVersion(), version);
    if (leavesEngine || (stopsDetection && !connection.IsOpen())) EndConnection();

    if (auto* monitor = GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->Clear();
    ClearAgentInspector();
    gameVersion = version;
    controller->UpdateForGameVersion(version);
    ForgetLiveScripts();
    ShowActiveDocument();
    UpdateLayout();
}

// Their documents stay, but no longer stand for scripts of the game that is shown.
void AppFrameBase::ForgetLiveScripts() {
    for (CaosEditorPanel* editor : CaosEditors())
        if (editor->GetSourceKind() == ScriptOrigin::RunningEngine)
            editor->SetScriptClassifier(-1, -1, -1, -1);
    shownEngine = GetEngine();
}

void AppFrameBase::OnGameVersionChanged(GameVersion version) {
    detectionPending = false; // its result would replace a connection that works
    ClearAgentInspector();
    gameVersion = version;
    if (!IsSameCopy(GetEngine(), shownEngine)) ForgetLiveScripts();
    controller->UpdateForGameVersion(version);
    UpdateLayout();
}

// Its agents are those of the game before.
void AppFrameBase::ClearAgentInspector() {
    if (auto* inspector = GetPanel<AgentInspectorPanel>(ToolWindow::AgentInspector)) inspector->Clear();
}

EngineRecord AppFrameBase::GetEngine() {
    return connection.IsOpen() ? connection.GetEngine() : EngineRecord{gameVersion};
}

void AppFrameBase::EndConnection() {
    detectionPending = false;
    if (auto* monitor = GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->StopContext();
    controller->Driver().Forget();
    connection.Disconnect();
    executor.Disconnect();
    controller->UpdateTitleAndStatus();
}

bool AppFrameBase::HasExtendedDebugSupport() {
    if (IsC3Era(gameVersion)) return controller->EditionVersion() > 6;
    return gameVersion == GameVersion::C2 && controller->LegacyEngineVersion() > 43;
}

bool AppFrameBase::IsOrvaneEdition() {
    return IsC3Era(gameVersion) && controller->EditionVersion() > 0;
}

void AppFrameBase::ApplyPreferences() {
    const ThemeColors colours = MakeThemeColors(preferences);
    for (int i = 0; i < GetDocumentCount(); ++i)
        GetDocument(i)->ApplyPreferences(colours);
    for (ToolPanel* panel : ToolPanels())
        panel->ApplyTheme(colours);
    controller->ApplyThemeToToolWindows(colours);
    ApplyThemeToFrame(colours);
    Refresh();
}

void AppFrameBase::ApplyThemeToFrame(const ThemeColors& colours) {
    const wxColour background = ColourOr(colours.panelBackground, wxSYS_COLOUR_BTNFACE);
    documentArea->SetBackgroundColour(background);
    SetBackgroundColour(background);
    SetForegroundColour(ColourOr(colours.panelForeground, wxSYS_COLOUR_BTNTEXT));
    UpdateLayout();
}

void AppFrameBase::SetZoom(int step) {
    for (CaosEditorPanel* editor : CaosEditors())
        editor->control->SetZoom(step);
    for (ToolPanel* panel : ToolPanels())
        panel->SetFontSize(step);
    controller->CommandLine().SetZoom(step);
}

void AppFrameBase::ApplyFonts() {
    ApplyThemeToEditors();
    for (ToolPanel* panel : ToolPanels())
        panel->ApplyPreferences();
    controller->CommandLine().ApplyPreferences();
}

void AppFrameBase::ApplyThemeToEditors() {
    const ThemeColors colours = MakeThemeColors(preferences);
    for (CaosEditorPanel* editor : CaosEditors()) {
        if (editor->plainTextMode) continue;
        ApplyEditorTheme(editor->lexer, editor->control, &syntax, colours);
        editor->control->Colourise(0, -1);
        editor->RefreshAnalysis();
    }
}

void AppFrameBase::ConvertIndentationInAllEditors() {
    for (CaosEditorPanel* editor : CaosEditors())
        if (!editor->plainTextMode) editor->ConvertIndentation();
}
