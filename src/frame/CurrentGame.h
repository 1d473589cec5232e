#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineChoice.h"
#include "connection/EngineRecord.h"
#include "connection/GameConnection.h"
#include "connection/GameInstallation.h"
#include "frame/DocumentGames.h"
#include "frame/GameData.h"
#include "window/IAppFrame.h"

class AppFrameBase;

// The game that the main window is turned to: the connection to it, its data, and the other games that run.
// Each change ends with AppController::UpdateForGameVersion.
class CurrentGame {
public:
    CurrentGame(AppFrameBase& window, GameVersion version)
        : documents(window, *this, version), window(window), game(version) {}
    ~CurrentGame() { ForgetEngines(); }

    const NamedGame& GetGame() const { return game; }
    void SetGame(const NamedGame& newGame);       // turns there without connecting
    void OnGameChanged(const NamedGame& newGame); // a connection was made to it
    // The user has named it, in the command line or under Connect To.
    void ChooseGame(const NamedGame& chosen);
    void ChooseAndConnect(GameVersion chosen); // under Game Syntax
    void SwitchTo(const NamedGame& newGame);   // turns to the game that a document needs and connects to it

    // The connection. Title and status line follow it by themselves.
    bool Connect(Copies copies = Copies::Meant); // the window turns to the game that answers
    // The same for a user who asks for a game that has gone: any other one will do. Tells why there is none.
    bool FindAnyGame();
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
    void Begin(); // when the program starts; of several copies of a game, with the one that was used last
    // Looks for any game, but begins with the one that is given, else in the usual order.
    void StartDetection(const NamedGame& sought = {});
    void StopDetection(); // waits for the threads that still look
    void RefreshRunningEngines();
    std::vector<NamedGame> GetRunningGames() const; // those that are known, as they were last seen
    void SelectEngine(int index);                   // -1: Auto-detect, no copy is the chosen one any more

    void ShowConnection(); // in title and status line, when it has changed
    // Of the game that answers, while another one runs or the user has another copy of it; else empty.
    wxString NameAmongOthers();

    // Its data, or those of another game.
    GameData& GetData(GameVersion version = GameVersion::None);
    void LoadGameData(); // and tells the windows that show it
    void RefreshSyntax();
    void QueryEngineEdition();
    bool HasExtendedDebugSupport() const;
    bool IsOrvaneEdition() const;

    GameConnection connection;
    AsyncGameExecutor executor;
    DocumentGames documents;

private:
    struct Detection {
        std::shared_ptr<std::atomic<bool>> finished;
        std::jthread thread;
    };

    // What title and status line depend on.
    struct ConnectionState {
        GameVersion version = GameVersion::None;
        bool isOpen = false;
        bool isDetecting = false;
        ScriptoriumSource source = ScriptoriumSource::Engine;
        wxString answeringGame{}; // empty when none answers
        int selectedProcess = -1; // of the selected copy
        bool operator==(const ConnectionState&) const = default;
        wxString Describe() const;
    };

    wxString NameAnsweringGame() const;
    // Turns the window to the game that its connection has found. The transcript tells when that is not the
    // one that was sought; None stands for any.
    void FollowConnection(const NamedGame& sought);
    void UseConnection(const NamedGame& sought); // the same without turning the window
    NamedGame Reach(const NamedGame& wanted);    // as its engine names it, if one answers
    void TurnTo(const NamedGame& newGame);
    static void StoreUsedCopy(const EngineRecord& engine);
    bool LeadsTo(const EngineRecord& engine);
    void OnGameDetected(const EngineRecord& detected, bool isAnswering, const NamedGame& sought);
    void ReadGameData(GameData& read, GameVersion version);
    void LoadCatalogueNames();
    void ForgetLiveScripts();
    void ClearAgentInspector();
    bool LoadSyntax(GameData& read, const std::vector<wxString>& paths);

    AppFrameBase& window;
    NamedGame game;
    GameData data;
    std::map<GameVersion, GameData> otherData; // of games that documents are for
    EngineRecord shownEngine;                  // whose scripts the documents show
    int legacyEngineVersion = 0;
    int editionVersion = 0;
    std::set<wxString> damagedDictionaries; // that the user knows of
    std::vector<GameInstallation> runningEngines;
    std::vector<GameInstallation> knownCopies; // that run, or have run and are still there
    bool detectionPending = false;
    int lastDetection = 0; // its number; no other result counts
    std::vector<Detection> detections;
    std::optional<ConnectionState> shownConnection;
};
