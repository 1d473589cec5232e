#pragma once

#include <atomic>
#include <memory>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineRecord.h"
#include "connection/GameConnection.h"
#include "connection/GameInstallation.h"
#include "reference/ValueDecodeInfo.h"

class AppFrameBase;

// The game that the main window is turned to: the connection to it, its data, and the other games that run.
// Each change ends with AppController::UpdateForGameVersion.
class CurrentGame {
public:
    CurrentGame(AppFrameBase& window, GameVersion version) : window(window), version(version) {}

    GameVersion GetVersion() const { return version; }
    void SetGameVersion(GameVersion newVersion);       // the user or a document chose the game
    void OnGameVersionChanged(GameVersion newVersion); // a connection was made to this game

    // The connection.
    bool Connect(); // the window turns to the game that answers
    bool EnsureConnected(bool reportFailure);
    // For what changes the game: when only another one answers, the window stays with its own, and the answer
    // is false. Tells the user why and what that means ("Nothing was sent."), unless `consequence` is empty.
    bool EnsureChosenGame(const wxString& consequence);
    void TakeEngine(const EngineRecord& met); // by another connection
    void EndConnection();
    // What other connections must reach. Without an open connection it names only the game.
    EngineRecord GetEngine();
    // Says why the game gave no answer; nothing when the reason is empty.
    void ReportReason(const std::string& reason);
    void ReportSilence(const std::string& reason); // of a game that cannot be reached

    // The engines that run.
    // Looks for any game, but begins with the one that is given; without one in the usual order.
    void StartDetection(GameVersion sought = GameVersion::None);
    void StopDetection(); // waits for the threads that still look
    void RefreshRunningEngines();
    void SelectEngine(int index); // -1: the first that runs

    // Its data.
    void LoadGameData();
    void LoadCatalogueNames();
    void RefreshSyntax();
    void QueryEngineEdition();
    bool HasExtendedDebugSupport() const;
    bool IsOrvaneEdition() const;

    GameConnection connection;
    AsyncGameExecutor executor;
    CAOSSyntax syntax;
    CAOSReference reference;
    ClassifierNames classifierNames;
    ValueDecodeInfo decodeInfo;

private:
    struct Detection {
        std::shared_ptr<std::atomic<bool>> finished;
        std::jthread thread;
    };

    void FollowConnection(); // turns the window to the game that its connection has found
    void DropDetection();
    bool LeadsTo(const EngineRecord& engine);
    void OnGameDetected(const EngineRecord& detected, GameVersion sought, const std::string& soughtCopy);
    void ForgetLiveScripts();
    void ClearAgentInspector();
    bool LoadSyntax(const std::vector<wxString>& paths);

    AppFrameBase& window;
    GameVersion version;
    EngineRecord shownEngine; // whose scripts the documents show
    int legacyEngineVersion = 0;
    int editionVersion = 0;
    std::set<wxString> damagedDictionaries; // that the user knows of
    std::vector<GameInstallation> runningEngines;
    bool detectionPending = false;
    std::vector<Detection> detections;
};
