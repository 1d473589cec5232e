#include "connection/GameConnection.h"

#include <algorithm>
#include <atomic>
#include <optional>
#include <thread>
#include <utility>

#include "app/CreaturesText.h"
#include "app/Utf8Text.h"
#include "caos/CAOSTokens.h"
#include "connection/ConnectionBase.h"
#include "connection/ConnectionFactory.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameProcess.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "platform/Automation.h"
#include "platform/ListeningSocket.h"
#include "platform/ProcessInfo.h"

using namespace CreatureConnection;

namespace {

using Clock = std::chrono::steady_clock;

const std::string lastWord = "c3ds"; // of an answer that only an engine gives

std::string PortServes(int port, const std::string& gameName) {
    return "Port " + std::to_string(port) + " now serves " +
           (gameName.empty() ? "another program" : gameName);
}

// Tells one run of an engine from all others; 0 when it is not known.
std::uint64_t NumberOf(const EngineRecord& run) {
    return run.port != 0 ? run.listener : static_cast<std::uint64_t>(run.processId);
}

// The run that gave the last answer of all, when that came at once.
std::atomic<std::uint64_t> quickRun = 0;

// The run that took longer for its own last answer.
std::atomic<std::uint64_t> slowRun = 0;

// Some requests wait for no more than a second, lest a game that hangs holds up the user. One that takes
// seconds for each answer would never be met so.
std::optional<ShortTimeout> BeBriefWith(IConnection& connection, std::uint64_t run) {
    const bool isSlow = run != 0 && run == slowRun;
    return isSlow ? std::optional<ShortTimeout>() : std::optional<ShortTimeout>(std::in_place, connection);
}

// Windows-1252, with '?' for what it lacks.
std::string CreaturesTextFromUtf8(const std::string& reply) {
    const wxString text = DecodeUtf8Text(reply);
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
    : connection(std::move(connection)), engine{version}, transport(this->connection->GetStatus().transport) {
}

GameConnection::~GameConnection() {
    Disconnect();
}

void GameConnection::Disconnect() {
    if (connection) connection->Disconnect();
    connection.reset();
    engine = {};
    transport = NoTransport;
    folderCache.clear();
    isSilent = isConfigured = false;
}

void GameConnection::Open(const EngineRecord& target) {
    Disconnect();
    engine = target;
    if (IsC3Era(target.version))
        transport = target.port != 0 ? TcpSocket : SharedMemory;
    else
        transport = platform::AutomationBackend() ? OleAutomation : SfcSocket;
    connection = CreateConnection(transport);
    auto settings = connection->GetSettings();
    settings.serverName = target.gameName;
    settings.autoDetectGame = false;
    settings.engineDirectory = target.directory;
    if (!IsC3Era(target.version)) settings.gameVersion = static_cast<int>(target.version);
    connection->SetSettings(settings);
    MoveTo(target);
}

void GameConnection::MoveTo(const EngineRecord& run) {
    engine.processId = run.processId;
    engine.port = run.port;
    engine.listener = run.listener;
    if (run.port == 0) return;
    auto settings = connection->GetSettings();
    settings.port = run.port;
    connection->SetSettings(settings);
}

// An engine has just answered. One with shared memory may have been started again, one that was still
// starting did not listen before, and that of Creatures 1 or 2 is found by its connection.
void GameConnection::NoteRun() {
    if (transport == SharedMemory) engine = LatestRun(engine);
    if (transport == SfcSocket) engine.port = connection->GetSettings().port;
    if (transport == SfcSocket || (IsTcpEngine() && engine.listener == 0))
        engine.listener = platform::ListeningSocket(engine.port);
    std::uint64_t run = NumberOf(engine);
    const bool isQuick = answerTime < std::chrono::milliseconds(500);
    quickRun = isQuick ? run : 0;
    if (!isQuick)
        slowRun = run;
    else
        slowRun.compare_exchange_strong(run, 0); // another game may be the slow one
}

// For the user, who waits for it: the game may take its time for one answer, or may only just be starting.
bool GameConnection::Meet(const EngineRecord& target) {
    Open(target);
    const auto start = Clock::now();
    if (AnswersAsEngine()) return LearnsItsGame();
    if (Clock::now() - start >= std::chrono::seconds(1) || FindGameProcess(target.GetGame()) == 0)
        return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    const ShortTimeout patience(*connection);
    if (!connection->WaitForEngine(2, 1000)) return Fail(FailureOf(*connection));
    return AnswersAsEngine() && LearnsItsGame();
}

bool GameConnection::Probe(const EngineRecord& target) {
    Open(target);
    const auto patience = BeBriefWith(*connection, NumberOf(engine));
    return AnswersAsEngine() && LearnsItsGame();
}

bool GameConnection::Connect(const NamedGame& game, Copies copies) {
    const auto target = IsC3Era(game.version) ? ChooseEngine(game, copies) : EngineRecord{game.version};
    if (target ? Meet(*target) : Fail(WhyNobodyIsChosen(game))) return true;
    // The search through the ports passes by an engine that is busy.
    if (transport == SfcSocket && IsMeantCopyRunning(game)) Fail("The game is running, but does not answer");
    Disconnect();
    return false;
}

bool GameConnection::Connect(const EngineRecord& target) {
    bool isReached = false;
    if (target.NamesOnlyGame()) {
        const NamedGame game = target.GetGame();
        isReached = game.version != GameVersion::None && Connect(game) &&
                    (engine.GetGame().IsSameAs(game) || Fail("Another game is running"));
    } else {
        // It may have been started again. Creatures 1 and 2 are searched by their connection.
        const bool isSought = IsC3Era(target.version) && (!target.directory.empty() || target.listener != 0);
        const auto run = isSought ? FindEngineAgain(target) : target;
        isReached = run ? Meet(*run) : Fail("The game is no longer running");
    }
    if (!isReached) Disconnect();
    return isReached;
}

bool GameConnection::ConfigureForGame(const EngineRecord& target) {
    if (target.version == GameVersion::None) return false;
    Open(target);
    isConfigured = true;
    return true;
}

GameVersion GameConnection::DetectRunningGame(const NamedGame& sought) {
    // One stands for all later games, since any of them will do.
    const auto selected = SelectedGameInstallation();
    const NamedGame later = IsC3Era(sought.version) ? sought : selected ? GameOf(*selected) : GameVersion::C3;
    std::vector<NamedGame> games{later, GameVersion::C2, GameVersion::C1};
    const auto isSought = [&](const NamedGame& game) { return game.IsSameAs(sought); };
    std::ranges::stable_partition(games, isSought);
    for (const NamedGame& game : games) {
        const auto target =
            IsC3Era(game.version) ? ChooseEngine(game, Copies::Any) : EngineRecord{game.version};
        if (target && Probe(*target)) return engine.version;
        if (isSought(game) && IsMeantCopyRunning(game)) return GameVersion::None;
    }
    Disconnect();
    return GameVersion::None;
}

EngineRecord GameConnection::GetEngine() const {
    return LatestRun(engine);
}

bool GameConnection::Ask(const std::string& text, std::string& reply, int& resultCode) {
    const auto start = Clock::now();
    if (!connection->Execute(text, reply, resultCode)) return false;
    answerTime = Clock::now() - start;
    return true;
}

// Any program may accept a TCP connection.
bool GameConnection::AnswersAsEngine() {
    const bool isC3Era = IsC3Era(engine.version);
    const auto question =
        isC3Era ? FrameScript("outs \"" + lastWord + "\"", engine.version, transport) : "dde: putv 1";
    std::string reply;
    int resultCode = 0;
    const bool isEngine = Ask(question, reply, resultCode) && resultCode == 0 &&
                          (!isC3Era || reply.find(lastWord) != std::string::npos);
    if (!isEngine) return Fail(FailureOf(*connection));
    NoteRun();
    return true;
}

// An engine whose machine.cfg cannot be found or does not name the game is asked itself.
bool GameConnection::LearnsItsGame() {
    if (!IsTcpEngine() || (!engine.directory.empty() && engine.gameName != unknownGame)) return true;
    std::string reply;
    int resultCode = 0;
    if (!Ask("outs gnam\nouts \"" + lastWord + "\"", reply, resultCode)) return Fail(FailureOf(*connection));
    // One that lacks the command answers an error text, without the last word.
    if (!reply.ends_with(lastWord)) return true;
    const auto name = TrimReply(reply.substr(0, reply.size() - lastWord.size()));
    if (name.empty()) return true;
    if (engine.directory.empty() && !engine.gameName.empty() && name != engine.gameName)
        return Fail(PortServes(engine.port, name));
    engine.gameName = name;
    engine.version = GameVersionFromGameName(name);
    return true;
}

bool GameConnection::IsAnswering() {
    const auto start = Clock::now();
    if (!IsOpen() || (isSilent && start < askAgainAt)) return false;
    const auto patience = BeBriefWith(*connection, NumberOf(engine));
    isSilent = !ReachesItsEngine() || !AnswersAsEngine();
    // Whoever has just waited in vain and asks once more shall not wait again.
    if (const auto end = Clock::now(); end - start >= std::chrono::seconds(1))
        askAgainAt = end + std::chrono::milliseconds(100);
    return !isSilent;
}

void GameConnection::NoticeEnd() {
    if (HasAnswered() && !StillRuns(GetEngine())) IsAnswering();
}

bool GameConnection::IsStuckWith(const NamedGame& game) const {
    if (!isSilent) return false;
    const EngineRecord run = GetEngine();
    if (NumberOf(run) == 0 || NumberOf(run) != quickRun) return false;
    return IsC3Era(game.version) ? ChooseEngine(game) == run : run.version == game.version && StillRuns(run);
}

// Over TCP only a port leads to the engine, and another one may listen there by now.
bool GameConnection::ReachesItsEngine() {
    if (!IsTcpEngine()) return true;
    if (const auto run = FindEngineAgain(engine)) {
        if (run->listener != engine.listener) MoveTo(*run);
        return true;
    }
    if (platform::ListeningSocket(engine.port) == 0) return true; // nobody there, as the request will show
    const std::string name = GameNameOnPort(engine.port);
    const bool isSameGame = !name.empty() && name == engine.gameName;
    return Fail(PortServes(engine.port, isSameGame ? "another copy of " + name : name));
}

bool GameConnection::Fail(const std::string& reason) {
    failureReason = reason;
    return false;
}

bool GameConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    mayStillRun = false;
    if (!connection) return false;
    // Whoever has many requests for an engine that hangs shall not wait for the time-out with each of them.
    if (isSilent && !IsAnswering()) return false;
    if (!ReachesItsEngine()) return false;
    const auto patience = std::exchange(isConfigured, false) ? BeBriefWith(*connection, NumberOf(engine))
                                                             : std::optional<ShortTimeout>();
    const bool answered = Ask(FrameScript(script, engine.version, transport), reply, resultCode);
    if (transport == OleAutomation) {
        const auto converted = CreaturesTextFromUtf8(reply);
        if (!converted.empty()) reply = converted;
    }
    const ConnectionStatus status = connection->GetStatus();
    const bool hasDied = status.state != ConnectFailed && HasDied();
    mayStillRun = !answered && status.mayStillRun && !hasDied;
    isSilent = !answered || hasDied;
    if (answered) NoteRun();
    if (hasDied) return Fail("Engine process has exited");
    if (mayStillRun) return Fail("The game did not answer in time. The script may still run.");
    return answered || Fail(FailureOf(*connection));
}

void GameConnection::SayLastWord(const std::string& text) {
    if (!IsOpen()) return;
    auto settings = connection->GetSettings();
    settings.isLastWord = true;
    connection->SetSettings(settings);
    isSilent = isConfigured = false;
    std::string reply;
    int resultCode = 0;
    Execute(text, reply, resultCode);
    settings = connection->GetSettings();
    settings.isLastWord = false;
    connection->SetSettings(settings);
}

// Over TCP, an engine that dies over a script closes its connection like one that has said all.
bool GameConnection::HasDied() const {
    if (!IsTcpEngine()) return false;
    if (engine.processId != 0) return !platform::IsProcessRunning(engine.processId);
    // The sockets of a dying program are closed one after the other.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return engine.listener != 0 && platform::ListeningSocket(engine.port) != engine.listener;
}

// A C3-era engine without shared memory.
bool GameConnection::IsTcpEngine() const {
    return transport == TcpSocket;
}

bool GameConnection::ReplyReportsError(int resultCode, const std::string& reply) const {
    if (resultCode != 0) return true;
    return IsTcpEngine() && !TrimReply(reply).empty();
}

std::string GameConnection::GameDisplayName() const {
    return NameOfGame(engine.GetGame());
}

std::vector<EngineRecord> FindAnsweringEngines() {
    std::vector<EngineRecord> engines = ReachableEngines();
    for (EngineRecord& engine : engines)
        if (engine.version == GameVersion::None) engine.version = GameVersion::C3; // until it says what it is
    engines.insert(engines.end(), {EngineRecord{GameVersion::C2}, EngineRecord{GameVersion::C1}});
    std::vector<EngineRecord> answering;
    GameConnection probe;
    for (const EngineRecord& engine : engines)
        if (probe.Probe(engine)) answering.push_back(probe.GetEngine());
    return answering;
}
