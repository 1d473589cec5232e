#include "connection/GameConnection.h"

#include <utility>

#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "caos/CAOSTokens.h"
#include "connection/ConnectionFactory.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameInstallation.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "connection/SharedMemoryLayout.h"
#include "platform/Automation.h"
#include "platform/ListeningSocket.h"

using namespace CreatureConnection;

namespace {

const char* UsualGameName(GameVersion version) {
    if (version == GameVersion::CV) return "Creatures Village";
    if (version == GameVersion::SM) return "Sea-Monkeys";
    return "Docking Station";
}

void PointAtGame(GameVersion version, ConnectionSettings& settings) {
    if (!IsC3Era(version)) {
        settings.gameVersion = static_cast<int>(version);
        return;
    }
    settings.serverName = UsualGameName(version);
    ApplySelectedInstallation(settings);
}

// The engine that a shared-memory connection with these settings reaches; empty when none runs.
std::string ReachableGameName(const ConnectionSettings& settings) {
    if (EnginePidFromSharedMemory(settings.serverName) != 0) return settings.serverName;
    if (settings.autoDetectGame)
        for (const auto& name : KnownGameNames())
            if (EnginePidFromSharedMemory(name) != 0) return name;
    return {};
}

// Where a game can be reached now: engines of this system listen on a TCP port, others share memory.
int TransportForGame(GameVersion version) {
    if (!IsC3Era(version)) return platform::AutomationBackend() ? OleAutomation : SfcSocket;
    ConnectionSettings settings;
    PointAtGame(version, settings);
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
    tcpGameName.clear();
    tcpListener = 0;
}

bool GameConnection::Open(GameVersion version) {
    Disconnect();
    if (IsC3Era(version) && SelectedGameInstallation() && !SelectedCopyIsRunning()) return false;
    connection = CreateConnection(TransportForGame(version));
    transport = connection->GetStatus().transport;
    auto settings = connection->GetSettings();
    PointAtGame(version, settings);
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

bool GameConnection::Connect(GameVersion version) {
    // Any program may accept a TCP connection, but only an engine answers the probe.
    if (Open(version) && connection->WaitForEngine(3, 500) &&
        (transport != TcpSocket || EngineAnswersProbe())) {
        StayWith(connection->GetSettings().serverName);
        TakeIdentifiedVersion();
        return true;
    }
    Disconnect();
    return false;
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

GameVersion GameConnection::DetectRunningGame() {
    for (const GameVersion version : {GameVersion::C3, GameVersion::C2, GameVersion::C1})
        if (Probe(version)) return gameVersion;
    Disconnect();
    return GameVersion::None;
}

bool GameConnection::Probe(GameVersion version) {
    if (!Open(version)) return false;
    auto settings = connection->GetSettings();
    settings.timeoutMs = 1000;
    connection->SetSettings(settings);
    if (!connection->WaitForEngine(1, 200) || !EngineAnswersProbe()) return false;
    StayWith(connection->GetSettings().serverName);
    TakeIdentifiedVersion();
    return true;
}

bool GameConnection::EngineAnswersProbe() {
    std::string reply;
    int resultCode = 0;
    if (!IsC3Era(gameVersion))
        return connection->Execute("dde: putv 1", reply, resultCode) && resultCode == 0;
    const std::string probe = FrameScript("outs \"c3ds\"", gameVersion, transport);
    return connection->Execute(probe, reply, resultCode) && resultCode == 0 &&
           reply.find("c3ds") != std::string::npos;
}

bool GameConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    if (!connection) return false;
    if (transport == TcpSocket && IsC3Era(gameVersion) && !PortServesThisGame()) return false;
    const bool answered = connection->Execute(FrameScript(script, gameVersion, transport), reply, resultCode);
    if (transport == OleAutomation) {
        const auto converted = CreaturesTextFromUtf8(reply);
        if (!converted.empty()) reply = converted;
    }
    return answered;
}

bool GameConnection::ReplyReportsError(int resultCode, const std::string& reply) const {
    if (resultCode != 0) return true;
    return transport == TcpSocket && IsC3Era(gameVersion) && !TrimReply(reply).empty();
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
    if (transport == TcpSocket) return TcpGameName();
    if (!SelectedGameInstallation()) {
        const auto settings = connection->GetSettings();
        const auto name = settings.autoDetectGame ? ReachableGameName(settings) : settings.serverName;
        if (!name.empty()) return name;
    }
    return IdentifyGameFromMachineConfig(SelectedMachineConfigPath());
}

// After the engine has ended, another one may be the game to talk to: the user asked for it.
void GameConnection::LookForEngineAgain() {
    tcpGameName.clear();
    if (!connection || transport != SharedMemory || SelectedGameInstallation()) return;
    auto settings = connection->GetSettings();
    settings.autoDetectGame = true;
    const auto running = ReachableGameName(settings);
    if (!running.empty()) StayWith(running);
}

const std::string& GameConnection::TcpGameName() {
    if (!tcpGameName.empty()) return tcpGameName;
    tcpListener = platform::ListeningSocket(connection->GetSettings().port);
    std::string reply;
    int resultCode = 0;
    if (!connection->Execute("outs gnam", reply, resultCode)) return tcpGameName;
    tcpGameName = TrimReply(reply);
    if (tcpGameName.empty()) tcpGameName = IdentifyGameFromMachineConfig(SelectedMachineConfigPath());
    return tcpGameName;
}

// Another engine may have taken the port since the last request: a new listener is asked for its name before
// it gets a script.
bool GameConnection::PortServesThisGame() {
    const auto listener = platform::ListeningSocket(connection->GetSettings().port);
    if (listener == 0) return true;
    if (listener != tcpListener) {
        if (SelectedGameInstallation() && !SelectedCopyIsRunning()) return false;
        const auto known = std::exchange(tcpGameName, {});
        const bool isSame = !TcpGameName().empty() && (known.empty() || tcpGameName == known);
        if (!isSame) {
            tcpGameName = known;
            tcpListener = 0;
            return false;
        }
    }
    return GameVersionFromGameName(tcpGameName) == gameVersion;
}
