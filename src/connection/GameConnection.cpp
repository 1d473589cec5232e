#include "connection/GameConnection.h"

#include "app/CreaturesText.h"
#include "app/Utf8Text.h"
#include "caos/CAOSTokens.h"
#include "connection/ConnectionBase.h"
#include "connection/ConnectionFactory.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameInstallation.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "connection/SharedMemoryConnection.h"
#include "platform/Automation.h"

using namespace CreatureConnection;

namespace {

const char* UsualGameName(GameVersion version) {
    if (version == GameVersion::CV) return "Creatures Village";
    if (version == GameVersion::SM) return "Sea-Monkeys";
    return "Docking Station";
}

// They lead to the selected copy, if there is one.
ConnectionSettings SettingsForGame(GameVersion version) {
    ConnectionSettings settings;
    if (IsC3Era(version)) {
        settings.serverName = UsualGameName(version);
        ApplySelectedInstallation(settings);
    } else {
        settings.gameVersion = static_cast<int>(version);
    }
    return settings;
}

// The engine that a shared-memory connection with these settings reaches; empty when none runs.
std::string ReachableGameName(const ConnectionSettings& settings) {
    for (const auto& name : GameNamesToTry(settings))
        if (EnginePidFromSharedMemory(name) != 0) return name;
    return {};
}

// Where a game can be reached now: engines of this system listen on a TCP port, others share memory.
int TransportForGame(GameVersion version, const ConnectionSettings& settings) {
    if (!IsC3Era(version)) return platform::AutomationBackend() ? OleAutomation : SfcSocket;
    return settings.fixedPort || ReachableGameName(settings).empty() ? TcpSocket : SharedMemory;
}

// Windows-1252, with '?' for what it lacks.
std::string CreaturesTextFromUtf8(const std::string& reply) {
    const wxString text = DecodeUtf8Text(reply.data(), reply.size());
    std::string encoded;
    if (EncodeCreaturesText(text, encoded)) return encoded;
    encoded.clear();
    for (const wxUniChar character : text) {
        std::string byte;
        encoded += EncodeCreaturesText(wxString(character), byte) ? byte : "?";
    }
    return encoded;
}

// What an engine wants to get for a CAOS text. An engine with shared memory installs an event script without
// its closing "endm", and runs any other text after the line "execute".
std::string FrameScript(const std::string& script, GameVersion version, int transport) {
    if (!IsC3Era(version)) return script;
    std::string header, body;
    bool hadEndm = false;
    if (SplitScrpBlock(script, header, body, hadEndm))
        return header + "\n" + body + (hadEndm && transport != SharedMemory ? "\nendm" : "");
    return transport == SharedMemory ? "execute\n" + script : script;
}

} // namespace

GameConnection::GameConnection(std::unique_ptr<IConnection> connection, GameVersion version)
    : connection(std::move(connection)), gameVersion(version),
      transport(this->connection->GetStatus().transport) {}

GameConnection::~GameConnection() {
    Disconnect();
}

void GameConnection::Disconnect() {
    if (connection) connection->Disconnect();
    connection.reset();
    gameVersion = GameVersion::None;
    transport = NoTransport;
    folderCache.clear();
    tcpEngine.Forget();
    isSilent = false;
}

bool GameConnection::Open(GameVersion version) {
    Disconnect();
    if (IsC3Era(version) && SelectedGameInstallation() && !SelectedCopyIsRunning())
        return Fail("The selected game is not running");
    auto settings = SettingsForGame(version);
    transport = TransportForGame(version, settings);
    connection = CreateConnection(transport);
    if (IsTcpEngine()) settings.port = FindEnginePort(settings.serverName);
    connection->SetSettings(settings);
    gameVersion = version;
    return true;
}

// Ties a shared-memory connection to one engine, so that no later request meets another game.
void GameConnection::StayWith(const std::string& gameName) {
    auto settings = connection->GetSettings();
    settings.serverName = gameName;
    settings.autoDetectGame = false;
    connection->SetSettings(settings);
}

// Waits for an engine of the game, or for any C3-era engine, and stays with the one that answers.
bool GameConnection::MeetEngine(GameVersion version, int attempts, int delayMs) {
    if (!Open(version)) return false;
    const ShortTimeout patience(*connection);
    if (!connection->WaitForEngine(attempts, delayMs)) return Fail(FailureOf(*connection));
    if (!AnswersAsEngine()) return false;
    StayWith(connection->GetSettings().serverName);
    TakeIdentifiedVersion();
    return true;
}

bool GameConnection::Connect(GameVersion version) {
    if (MeetEngine(version, 3, 500)) return true;
    Disconnect();
    return false;
}

bool GameConnection::Connect(const EngineRecord& engine) {
    const bool isAnyEngine = engine == EngineRecord{engine.version};
    if (engine.version != GameVersion::None && Connect(engine.version) &&
        (isAnyEngine ? gameVersion == engine.version : GetEngine() == engine))
        return true;
    Disconnect();
    return false;
}

EngineRecord GameConnection::GetEngine() const {
    EngineRecord engine{gameVersion};
    if (!IsOpen() || !IsC3Era(gameVersion)) return engine;
    const auto settings = connection->GetSettings();
    if (IsTcpEngine()) {
        const auto copy = FindEngineOnPort(settings.port);
        return {gameVersion, copy.gameName, copy.directory, copy.processId, settings.port};
    }
    engine.gameName = settings.serverName;
    engine.processId = EnginePidFromSharedMemory(settings.serverName);
    if (engine.processId != 0) engine.directory = ProcessWorkingDirectory(engine.processId);
    return engine;
}

GameVersion GameConnection::DetectRunningGame() {
    for (const GameVersion version : {GameVersion::C3, GameVersion::C2, GameVersion::C1})
        if (MeetEngine(version, 1, 200)) return gameVersion;
    Disconnect();
    return GameVersion::None;
}

bool GameConnection::ConfigureForGame(GameVersion version) {
    if (!Open(version)) return false;
    const auto settings = connection->GetSettings();
    if (transport == SharedMemory && settings.autoDetectGame) {
        const auto running = ReachableGameName(settings);
        const bool isThisGame = !running.empty() && GameVersionFromGameName(running) == version;
        StayWith(isThisGame ? running : settings.serverName);
    }
    return true;
}

// Any program may accept a TCP connection.
bool GameConnection::AnswersAsEngine() {
    const bool isC3Era = IsC3Era(gameVersion);
    const auto question = isC3Era ? FrameScript("outs \"c3ds\"", gameVersion, transport) : "dde: putv 1";
    std::string reply;
    int resultCode = 0;
    const bool isEngine = connection->Execute(question, reply, resultCode) && resultCode == 0 &&
                          (!isC3Era || reply.find("c3ds") != std::string::npos);
    return isEngine || Fail(FailureOf(*connection));
}

bool GameConnection::IsAnswering() {
    if (!IsOpen()) return false;
    const ShortTimeout patience(*connection);
    isSilent = !MeetsItsGame() || !AnswersAsEngine();
    return !isSilent;
}

// A port may lead to another game by now.
bool GameConnection::MeetsItsGame() {
    if (!IsTcpEngine()) return true;
    const auto refusal = tcpEngine.Refusal(*connection, gameVersion);
    return refusal.empty() || Fail(refusal);
}

bool GameConnection::Fail(const std::string& reason) {
    failureReason = reason;
    return false;
}

bool GameConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    if (!connection) return false;
    // Whoever has many requests for an engine that hangs shall not wait for the time-out with each of them.
    if (isSilent && !IsAnswering()) return false;
    if (!MeetsItsGame()) return false;
    const bool answered = connection->Execute(FrameScript(script, gameVersion, transport), reply, resultCode);
    if (transport == OleAutomation) {
        const auto converted = CreaturesTextFromUtf8(reply);
        if (!converted.empty()) reply = converted;
    }
    // An engine that dies over a script closes its connection like one that has nothing to say.
    const bool hasDied = answered && reply.empty() && IsTcpEngine() && tcpEngine.HasDied(*connection);
    isSilent = !answered || hasDied;
    if (hasDied) return Fail("Engine process has exited");
    return answered || Fail(FailureOf(*connection));
}

// A C3-era engine without shared memory.
bool GameConnection::IsTcpEngine() const {
    return transport == TcpSocket;
}

bool GameConnection::ReplyReportsError(int resultCode, const std::string& reply) const {
    if (resultCode != 0) return true;
    return IsTcpEngine() && !TrimReply(reply).empty();
}

std::string GameConnection::GameDisplayName() {
    const auto name = IdentifiedGameName();
    return name.empty() ? ::GameDisplayName(gameVersion) : name;
}

GameVersion GameConnection::EffectiveGameVersion() {
    LookForEngineAgain();
    TakeIdentifiedVersion();
    return gameVersion;
}

void GameConnection::TakeIdentifiedVersion() {
    const auto name = IdentifiedGameName();
    if (!name.empty()) gameVersion = GameVersionFromGameName(name);
}

// The name of the C3-era game that this connection talks to; empty for other games.
std::string GameConnection::IdentifiedGameName() {
    if (!connection || !IsC3Era(gameVersion)) return {};
    if (IsTcpEngine()) return tcpEngine.GameName(*connection);
    if (!SelectedGameInstallation()) return connection->GetSettings().serverName;
    return IdentifyGameFromMachineConfig(SelectedMachineConfigPath());
}

// After the engine has ended, another one may be the game to talk to: the user asked for it.
void GameConnection::LookForEngineAgain() {
    tcpEngine.Forget();
    if (!connection || transport != SharedMemory || SelectedGameInstallation()) return;
    auto settings = connection->GetSettings();
    settings.autoDetectGame = true;
    const auto running = ReachableGameName(settings);
    if (!running.empty()) StayWith(running);
}
