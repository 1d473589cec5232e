/*
 * Keeps the connection to the game and what the window shows of it in step. EnsureConnected and
 * RefreshConnection both come to Connect when no usable connection is there, and it hands a fresh
 * one on through FollowConnection to the executor and the frame. RefreshRunningEngines fills
 * runningEngines in the order given to the Connect menu, and SelectEngine takes an index into that
 * same list, so the two must be renewed together.
 */
#include "frame/AppController.h"

#include <algorithm>
#include <cstdlib>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "app/Utf8Text.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"

wxString AppController::ConnectedGameName() {
    const std::string name = owner->GetGameConnection().GameDisplayName();
    return DecodeUtf8Text(name.data(), name.size());
}

// The one writer of title and connection field: both name the game that answers, or tell that none does.
void AppController::UpdateTitleAndStatus() {
    const bool isConnected = owner->GetGameConnection().HasAnswered();
    const wxString game =
        isConnected ? ConnectedGameName() : wxString(GameDisplayName(owner->GetGameVersion()));
    owner->GetFrameWindow()->SetTitle(wxString(ProductInfo::title) + " - " + game);
    if (isConnected)
        owner->SetConnectionStatus("Connected: " + game);
    else
        owner->SetConnectionStatus(SelectedGameInstallation() && !SelectedCopyIsRunning()
                                       ? "Disconnected: selected game is not running"
                                       : "Disconnected");
}

bool AppController::Connect() {
    const wxBusyCursor busy;
    const GameVersion game = owner->GetGameVersion();
    if (game == GameVersion::None || !owner->GetGameConnection().Connect(game)) return false;
    FollowConnection();
    return true;
}

void AppController::FollowConnection() {
    // The executor comes first, so that whatever the frame asks of it on the change goes to the
    // right engine.
    owner->GetAsyncExecutor().ConfigureForGame(owner->GetEngine());
    owner->OnGameVersionChanged(owner->GetEngine().version);
}

bool AppController::EnsureConnected(bool reportFailure) {
    const GameConnection& connection = owner->GetGameConnection();
    // After a switch between games of one engine, the connection may still lead to a relative.
    if (connection.IsOpen() && connection.GetGameVersion() != owner->GetGameVersion()) owner->EndConnection();
    // connection refers to the live object, so after EndConnection this reads its new state and
    // Connect is tried for the chosen game.
    if (connection.IsOpen() || Connect()) return true;
    if (reportFailure) {
        owner->ReportError("Cannot connect to game engine.");
        ReportReason(connection.FailureReason());
    }
    return false;
}

void AppController::ReportReason(const std::string& reason) {
    if (!reason.empty()) owner->ReportError("Reason: " + DecodeUtf8Text(reason.data(), reason.size()));
}

void AppController::RefreshConnection(bool hasJustAnswered) {
    owner->InvalidateScriptCaches();
    const auto reloadScripts = [this] {
        if (ScriptoriumPanel* panel = owner->GetScriptoriumPanel()) panel->RefreshTree();
    };
    // With a detached Scriptorium only the tree is read again; this method then leaves the
    // connection and the title as they are.
    if (owner->IsScriptoriumDetached()) return reloadScripts();
    if (hasJustAnswered || owner->GetGameConnection().IsAnswering()) {
        UpdateTitleAndStatus();
        return reloadScripts();
    }
    // The engine is gone, and the user asks for one. Turning to it loads its scripts, unless the settings say no.
    owner->EndConnection();
    if (!Connect() || !CurrentPreferences().scriptoriumAutoLoad) reloadScripts();
}

void AppController::QueryEngineEdition() {
    // Zero stands for unknown and stays after a closed connection, a failed command or a reply
    // without a number at its start.
    legacyEngineVersion = editionVersion = 0;
    GameConnection& connection = owner->GetGameConnection();
    if (!connection.IsOpen()) return;
    const bool isC3Era = IsC3Era(connection.GetGameVersion());
    std::string reply;
    int resultCode = 0;
    const char* question = isC3Era ? "outv eame \"engine_orvane_edition\"" : "dde: putv vrsn";
    if (!connection.Execute(question, reply, resultCode) || resultCode != 0) return;
    (isC3Era ? editionVersion : legacyEngineVersion) = std::atoi(StripPipeCharacters(reply).c_str());
}

void AppController::RefreshRunningEngines() {
    runningEngines = EnumerateRunningEngines();
    RefreshSelectedInstallation(runningEngines);
    int selected = -1;
    if (const auto copy = SelectedGameInstallation()) {
        const auto entry = std::ranges::find_if(
            runningEngines, [&](const GameInstallation& engine) { return IsSameCopy(engine, *copy); });
        // Taken before push_back, which would invalidate entry. With three engines running and the
        // chosen copy not among them, this gives 3, just where the copy is then appended.
        selected = static_cast<int>(entry - runningEngines.begin());
        if (entry == runningEngines.end()) runningEngines.push_back(*copy);
    }
    if (wxMenuBar* menuBar = owner->GetFrameWindow()->GetMenuBar())
        UpdateConnectToMenu(menuBar, runningEngines, selected);
}

void AppController::SelectEngine(int index) {
    if (index < 0) {
        ClearGameInstallation();
    } else {
        if (static_cast<std::size_t>(index) >= runningEngines.size()) return;
        // A copy, because the message box lets other events run, and RefreshRunningEngines may
        // replace the list meanwhile.
        const GameInstallation engine = runningEngines[static_cast<std::size_t>(index)];
        if (!engine.connectable) {
            wxMessageBox(wxString::FromUTF8(engine.statusMessage), ProductInfo::title,
                         wxOK | wxICON_INFORMATION, owner->GetFrameWindow());
            return RefreshRunningEngines();
        }
        SelectGameInstallation(engine);
    }
    const wxBusyCursor busy;
    // The choice is already stored here. The old connection ends before detection starts, and the
    // menu is renewed last so that it marks the new choice.
    owner->InvalidateScriptCaches();
    owner->EndConnection();
    owner->StartGameDetection();
    RefreshRunningEngines();
}
