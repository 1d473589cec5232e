#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "GameVersion.h"
#include "connection/EngineRecord.h"
#include "connection/IConnection.h"

// The kinds of files that a game keeps in folders of their own.
enum class GameDirectoryKind : int {
    Images = 0,
    Sounds = 1,
    Backgrounds = 2,
    Genetics = 3,
    BodyData = 4,
    OverlayData = 5,
    Catalogue = 6,
    ExportedCreatures = 7,
    ResourceFiles = 8,
    Shaders = 9,
};

// The handle on one running game. It belongs to one thread; every thread that talks to an engine makes its
// own. Texts are 8-bit as the engine has them, paths are UTF-8.
class GameConnection {
public:
    GameConnection() = default;
    // For tests: talks to `connection` as to an engine of `version`.
    GameConnection(std::unique_ptr<CreatureConnection::IConnection> connection, GameVersion version);
    ~GameConnection();
    GameConnection(const GameConnection&) = delete;
    GameConnection& operator=(const GameConnection&) = delete;

    // Waits for an engine, best of this game, and stays with the one that answers: when it has gone, requests
    // reach the engine that runs in the same folder or none.
    bool Connect(const NamedGame& game, Copies copies = Copies::Meant);
    // Reaches this engine or fails.
    bool Connect(const EngineRecord& engine);
    // As Connect, but the first request meets the engine, which has just answered another connection and so
    // gets no more than a second for it, unless it is slow.
    bool ConfigureForGame(const EngineRecord& engine);
    void Disconnect();
    // Keeps the connection to the engine that answered; None when none did. A game that is sought comes
    // first, and while the copy that is meant by it runs, the search goes no further: the connection then
    // stays open to it, without an answer.
    GameVersion DetectRunningGame(const NamedGame& sought = {});

    // As Connect to this engine, but in the background, where one that is in the middle of something can be
    // found later: waits for a second at most.
    bool Probe(const EngineRecord& target);

    // Open does not mean that the engine still runs: this asks it, for a second at most. One whose last
    // answer was slow gets the time of any other request.
    bool IsAnswering();
    // Whether the last request was answered. After one, there is no need to ask again.
    bool HasAnswered() const { return IsOpen() && !isSilent; }
    // For whoever got no answer over another connection: HasAnswered then tells when the game has ended.
    void NoticeEnd();
    // Whether the engine used to answer at once and has stopped to, and a search for this game would only
    // lead back to it.
    bool IsStuckWith(const NamedGame& game) const;
    bool IsOpen() const { return connection && engine.version != GameVersion::None; }
    GameVersion GetGameVersion() const { return engine.version; }
    NamedGame GetGame() const { return engine.GetGame(); }
    // The engine that this connection belongs to, in its last run; an empty record without an open
    // connection.
    EngineRecord GetEngine() const;

    // Runs a CAOS text. False when no answer came, or when the game of this connection no longer runs.
    bool Execute(const std::string& script, std::string& reply, int& resultCode);
    // The last text of a conversation, whose answer does not matter: also to an engine that was silent. Waits
    // for no more than one time-out; a busy engine runs the text later.
    void SayLastWord(const std::string& text);
    // Whether the last text reached an engine that had no time to answer.
    bool MayStillRun() const { return mayStillRun; }
    // Why the last Connect or Execute failed, for the user to read.
    const std::string& FailureReason() const { return failureReason; }
    // Whether an answer reports an engine error. Later games tell it over TCP by a text, so that any text
    // counts as one: ask only for scripts that write nothing themselves.
    bool ReplyReportsError(int resultCode, const std::string& reply) const;

    std::string GameDisplayName() const;

    // The installed scripts. Lists are ascending.
    // As BuildListQuery. None when the game does not answer; empty when there are no scripts.
    std::optional<std::vector<int>> ListScripts(const std::vector<int>& parents);
    // The same for who does not care: empty when the game does not answer.
    std::vector<int> ListScriptFamilies();
    std::vector<int> ListScriptGenera(int family);
    std::vector<int> ListScriptSpecies(int family, int genus);
    std::vector<int> ListScriptEvents(int family, int genus, int species);
    std::string GetScript(int family, int genus, int species, int event);
    // None when the game does not answer; empty when it has no such script.
    std::optional<std::string> ReadScript(int family, int genus, int species, int event);
    bool RemoveScript(int family, int genus, int species, int event, std::string* errorText = nullptr);

    // The machine.cfg of the C3-era engine that this connection belongs to, also after that has ended. Empty
    // when there is none.
    std::string MachineConfigFile() const;
    // Existing folders of a C3-era game; empty for Creatures 1 and 2.
    std::vector<std::string> CatalogueDirectories() const;
    std::vector<std::string> BootstrapDirectories() const;
    // Where a C3-era game looks for shaders. It need not exist yet; empty when the game names no place.
    std::string ShadersDirectory() const;
    // Finds a file of the game by its bare name (Windows-1252, as add-ons carry it).
    bool FindGameFile(const std::string& fileName, GameDirectoryKind kind, std::string& path);

private:
    void Open(const EngineRecord& target);
    bool Meet(const EngineRecord& target);
    bool Ask(const std::string& text, std::string& reply, int& resultCode);
    bool AnswersAsEngine();
    bool LearnsItsGame();
    bool ReachesItsEngine();
    void MoveTo(const EngineRecord& run);
    void NoteRun();
    bool HasDied() const;
    bool IsTcpEngine() const;
    bool Fail(const std::string& reason);

    std::vector<std::string> FoldersOfKind(GameDirectoryKind kind) const;

    std::unique_ptr<CreatureConnection::IConnection> connection;
    EngineRecord engine;
    int transport = CreatureConnection::NoTransport;
    std::map<GameDirectoryKind, std::vector<std::string>> folderCache;
    std::string failureReason;
    bool isSilent = false; // the last request got no answer
    bool mayStillRun = false;
    bool isConfigured = false;                          // there was no request yet
    std::chrono::steady_clock::duration answerTime{};   // of the last answer
    std::chrono::steady_clock::time_point askAgainAt{}; // until then a silent engine stays so
};

// The engines that answer now, those of the later games first. Each is asked, for a second at most.
std::vector<EngineRecord> FindAnsweringEngines();
