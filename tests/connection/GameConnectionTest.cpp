/*
 * Tests how a GameConnection finds an engine, stays with it and keeps scripts away from others.
 * Some tests hand it a RecordingConnection, which notes what would be sent; most start FakeEngine
 * processes that the connection has to find itself. The typical path is to connect, stop or
 * replace the engine, and then compare the result of the next call with the requests the fakes
 * received. The selected installation and the remembered engines live outside any single
 * connection, so the fixture clears them after each test.
 */
#include "connection/GameConnection.h"

#include <csignal>
#include <fstream>
#include <thread>

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/RecordingConnection.h"
#include "connection/SocketConnection.h"
#include "support/FakeEngine.h"

using namespace CreatureConnection;

namespace {

std::string Sent(const std::string& script, GameVersion version, Transport transport) {
    auto recording = std::make_unique<RecordingConnection>(transport);
    // The reference stays valid after the move below, since moving a unique_ptr does not move the
    // object it owns. The last entry is copied out before the connection, and the recording with
    // it, is destroyed.
    const auto& sent = recording->sent;
    GameConnection connection(std::move(recording), version);
    std::string reply;
    int code = 0;
    EXPECT_TRUE(connection.Execute(script, reply, code));
    return sent.back();
}

// For tests that ask only whether a script got through; reply and code are dropped.
bool Runs(GameConnection& connection, const std::string& script) {
    std::string reply;
    int code = 0;
    return connection.Execute(script, reply, code);
}

// Port 0 keeps the default transport of the fake. A given port switches to TCP, which lets a test
// put a new engine where an old one listened.
std::unique_ptr<FakeEngine> StartEngine(const std::string& gameName, int port = 0) {
    auto setup = FakeEngine::Setup{.gameName = gameName, .port = port};
    if (port != 0) setup.transport = FakeEngine::Transport::Tcp;
    return std::make_unique<FakeEngine>(setup);
}

// Announces itself in the port file.
std::unique_ptr<FakeEngine> StartTcpEngine(const std::string& gameName) {
    auto engine = std::make_unique<FakeEngine>(
        FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp, .gameName = gameName});
    engine->AnnouncePort();
    return engine;
}

// Searches inside each request because framing adds text: "outv 1" may arrive as "execute\noutv
// 1". It would also match "outv 10", so scripts that a test has to tell apart need different
// numbers.
bool Got(const FakeEngine& engine, const std::string& script) {
    for (const auto& request : engine.Requests())
        if (request.find(script) != std::string::npos) return true;
    return false;
}

// Compares process ids, not names, so it picks the right one of two copies with the same name.
// FAIL leaves only this function; the calling test goes on.
void SelectRunningCopy(const FakeEngine& engine) {
    for (const auto& copy : EnumerateRunningEngines())
        if (copy.processId == engine.ProcessId()) return SelectGameInstallation(copy);
    FAIL() << "the engine was not found";
}

class ConnectionGame : public testing::Test {
protected:
    ConnectionGame() { FakeEngine::TakeTurn(); }
    // Without this, a selection made in one test would still bind the connections of the next, and
    // a remembered engine could steer their search.
    ~ConnectionGame() override {
        ClearGameInstallation();
        ForgetEngines();
    }
};

} // namespace

TEST_F(ConnectionGame, FramesScriptsForTheirEngine) {
    // The capitals, the indentation before "inst", the closing endm and the last line break are
    // there to show which of them framing changes for each engine.
    const std::string script = "SCRP 2 5 3 100\n  inst\n    outv 1\nendm\n";
    const std::string header = "scrp 2 5 3 100\n";
    struct Case {
        GameVersion version;
        Transport transport;
        std::string script, sent;
    };
    // Shared memory drops the endm that TCP keeps. A header needs four numbers: "scrp 2 5 3 100
    // outv 1" is split after the 100, while "scrp 2 5 3 outv 1" is sent behind "execute" like any
    // other script. The old games get their text unchanged, capitals included.
    const Case cases[] = {
        {GameVersion::C3, SharedMemory, script, header + "inst\n    outv 1"},
        {GameVersion::C3, TcpSocket, script, header + "inst\n    outv 1\nendm"},
        {GameVersion::C3, TcpSocket, "scrp 2 5 3 100 outv 1", header + "outv 1"},
        {GameVersion::CV, SharedMemory, "outv 1", "execute\noutv 1"},
        {GameVersion::SM, TcpSocket, "outv 1", "outv 1"},
        {GameVersion::C3, SharedMemory, "scrp 2 5 3 outv 1", "execute\nscrp 2 5 3 outv 1"},
        {GameVersion::C2, SfcSocket, script, script},
        {GameVersion::C1, OleAutomation, "dde: putv 1", "dde: putv 1"},
    };
    for (const auto& [version, transport, text, sent] : cases)
        EXPECT_EQ(Sent(text, version, transport), sent);
}

TEST_F(ConnectionGame, TellsEngineErrors) {
    struct Case {
        GameVersion version;
        Transport transport;
        int code;
        std::string reply;
        bool isError;
    };
    // Over TCP both rows have code 0 and the text decides: white space passes, "bad token" is an
    // error. The other two transports go by the code, so "text" with 0 is a normal reply and an
    // empty reply with 1 is an error.
    const Case cases[] = {
        {GameVersion::C3, TcpSocket, 0, " \r\n\t", false}, {GameVersion::C3, TcpSocket, 0, "bad token", true},
        {GameVersion::C3, SharedMemory, 0, "text", false}, {GameVersion::C3, SharedMemory, 1, "", true},
        {GameVersion::C2, SfcSocket, 0, "text", false},    {GameVersion::C2, SfcSocket, -1, "text", true},
    };
    for (const auto& [version, transport, code, reply, isError] : cases) {
        const GameConnection connection(std::make_unique<RecordingConnection>(transport), version);
        EXPECT_EQ(connection.ReplyReportsError(code, reply), isError) << reply;
    }
}

TEST_F(ConnectionGame, RepliesOfTheAutomationServerBecomeCreaturesText) {
    auto recording = std::make_unique<RecordingConnection>(OleAutomation);
    // The umlaut exists in the games' single-byte text and becomes the byte FC; the Chinese
    // character has no place there and becomes a question mark.
    recording->reply = "gr\u00fcn \u4e2d";
    GameConnection connection(std::move(recording), GameVersion::C2);
    std::string reply;
    int code = 0;
    EXPECT_TRUE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(reply, "gr\xFCn ?");
}

TEST_F(ConnectionGame, WithoutAnEngineThereIsNoConnection) {
    GameConnection connection;
    EXPECT_EQ(connection.DetectRunningGame(), GameVersion::None);
    EXPECT_FALSE(connection.IsOpen());
    EXPECT_FALSE(Runs(connection, "outv 1"));
    EXPECT_EQ(connection.GameDisplayName(), "Unknown");
    // Covers an old game and a newer one. With nothing to wait for, each failed attempt has to end
    // within 400 ms, measured on a clock that does not jump when the system time is set.
    for (const GameVersion game : {GameVersion::C1, GameVersion::C3}) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_FALSE(connection.Connect(game));
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(400));
    }
}

// The socket belongs to another user's game, and the program runs as a third one.
TEST_F(ConnectionGame, AnotherUsersGameIsNotReached) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can act for other users";
    constexpr uid_t player = 12345, developer = 12346;
    // A socket belongs to the user in effect when it is created, so the switch has to come before
    // the call to socket. Only the effective id changes, which is why root can be taken back
    // later.
    ASSERT_EQ(seteuid(player), 0);
    const int game = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(DefaultSocketPort()));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const bool listens =
        bind(game, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 && listen(game, 1) == 0;
    // Root is restored before the assertion, because a failing ASSERT leaves the test at once and
    // the following tests would otherwise run as the player.
    EXPECT_EQ(seteuid(0), 0);
    ASSERT_TRUE(listens);
    // Connect fails for either user, since nobody accepts or answers on this socket. What differs
    // is whether a caller is waiting in its queue, and poll with a timeout of 0 reads that without
    // blocking.
    const auto isReached = [game](uid_t user) {
        EXPECT_EQ(seteuid(user), 0);
        GameConnection connection;
        EXPECT_FALSE(connection.Connect(GameVersion::C3));
        EXPECT_EQ(seteuid(0), 0);
        pollfd caller{game, POLLIN, 0};
        return poll(&caller, 1, 0) > 0;
    };
    // The developer must go first. A queued call is never accepted, so after the player's attempt
    // the socket would stay readable and the developer would seem to have reached it too.
    EXPECT_FALSE(isReached(developer));
    EXPECT_TRUE(isReached(player));
    close(game);
}

TEST_F(ConnectionGame, ANativeEngineIsReachedOverTcp) {
    const auto engine = StartTcpEngine("Creatures Village");
    // The families come in the order 2, 1 and are expected back as 1, 2.
    engine->Answer("gids root", "2 1");
    GameConnection connection;
    EXPECT_EQ(connection.DetectRunningGame(), GameVersion::CV);
    EXPECT_EQ(connection.GameDisplayName(), "Creatures Village");
    EXPECT_EQ(connection.ListScriptFamilies(), (std::vector{1, 2}));

    GameConnection window;
    // The second connection takes its engine from the record of the first and needs no Connect
    // before its first script.
    ASSERT_TRUE(window.ConfigureForGame(connection.GetEngine()));
    EXPECT_TRUE(Runs(window, "outv 1"));
    EXPECT_TRUE(Got(*engine, "outv 1"));

    // Only Creatures Village runs here, so asking for C3 still succeeds, but the version is taken
    // from the engine that answered.
    ASSERT_TRUE(window.Connect(GameVersion::C3));
    EXPECT_EQ(window.GetGameVersion(), GameVersion::CV) << "the game that answered counts";
}

TEST_F(ConnectionGame, AGameThatTakesThePortOverGetsNoScripts) {
    auto station = StartTcpEngine("Docking Station");
    const int port = station->Port();
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    EXPECT_TRUE(Runs(connection, "outv 1"));

    // The first engine has to end before the next line, or its port would still be taken.
    station.reset();
    const auto village = StartEngine("Creatures Village", port);
    // The script fails without reaching the new game, so the connection finds out who serves the
    // port before it sends anything.
    EXPECT_FALSE(Runs(connection, "outv 2"));
    EXPECT_FALSE(Got(*village, "outv 2"));
    EXPECT_FALSE(connection.IsAnswering());
    EXPECT_EQ(connection.FailureReason(), "Port " + std::to_string(port) + " now serves Creatures Village");
    ASSERT_TRUE(connection.Connect(GameVersion::C3)) << "now the user asks for what runs";
    EXPECT_EQ(connection.GetGameVersion(), GameVersion::CV);
    EXPECT_TRUE(Runs(connection, "outv 3"));
}

TEST_F(ConnectionGame, FollowsItsGameButNoOtherCopyOfIt) {
    for (const auto transport : {FakeEngine::Transport::SharedMemory, FakeEngine::Transport::Tcp}) {
        // Declared outside the engine so that the folder outlives it. The restarted engine gets
        // the same folder and the same machine.cfg, while the copy, which is given no folder,
        // differs from it in that respect alone.
        const TestFolder folder;
        folder.Write("machine.cfg", "\"Game Name\" \"Docking Station\"\n");
        const FakeEngine::Setup game{.transport = transport, .folder = folder.path};
        auto engine = std::make_unique<FakeEngine>(game);
        GameConnection connection;
        ASSERT_TRUE(connection.Connect(GameVersion::C3));
        const int port = engine->Port();

        engine.reset();
        // Takes over the port of the ended game under the same name, the closest a different copy
        // can come to it.
        auto copy = std::make_unique<FakeEngine>(FakeEngine::Setup{.transport = transport, .port = port});
        EXPECT_FALSE(Runs(connection, "outv 1"));
        if (transport == FakeEngine::Transport::Tcp)
            EXPECT_TRUE(connection.FailureReason().ends_with(" now serves another copy of Docking Station"));
        EXPECT_FALSE(connection.IsAnswering());
        // The record leads a new connection to the lost game only, so the copy is refused there as
        // well, and the record does not take on the copy's process id.
        EXPECT_FALSE(GameConnection().Connect(connection.GetEngine()));
        EXPECT_NE(connection.GetEngine().processId, copy->ProcessId());
        EXPECT_TRUE(copy->Requests().empty());
        EXPECT_EQ(connection.MachineConfigFile(), (folder.path / "machine.cfg").string());

        if (transport == FakeEngine::Transport::SharedMemory) copy.reset(); // there is one for each name
        // Over TCP the copy is still running on the old port, so the game comes back on another
        // one. The connection has to follow it there without a new Connect.
        engine = std::make_unique<FakeEngine>(game);
        EXPECT_TRUE(Runs(connection, "outv 2")) << "it has only been started again";
        EXPECT_TRUE(Got(*engine, "outv 2"));
        EXPECT_EQ(connection.GetEngine().processId, engine->ProcessId());
    }
}

TEST_F(ConnectionGame, EachRunOfAGameHasItsOwnRecord) {
    using Transport = FakeEngine::Transport;
    const TestFolder folder;
    folder.Write("machine.cfg", "\"Game Name\" \"Docking Station\"\n");
    const std::pair<FakeEngine::Setup, GameVersion> games[] = {
        {{.transport = Transport::SharedMemory, .folder = folder.path}, GameVersion::C3},
        {{.transport = Transport::Tcp, .folder = folder.path}, GameVersion::C3},
        {{.transport = Transport::SfcCaos, .port = 20104}, GameVersion::C2},
    };
    // Taken by value because the port is filled in below. The second run then listens where the
    // first did, so a difference between the two records comes from the run and not from the port.
    for (auto [game, version] : games) {
        SCOPED_TRACE(static_cast<int>(game.transport));
        auto engine = std::make_unique<FakeEngine>(game);
        if (game.transport == Transport::Tcp) engine->AnnouncePort();
        game.port = engine->Port();
        GameConnection connection;
        ASSERT_TRUE(connection.Connect(version));
        EXPECT_TRUE(Runs(connection, "dde: putv 1"));
        const EngineRecord first = connection.GetEngine();
        engine.reset();
        // An ended engine keeps its record, and it still counts as that run as long as no new run
        // has taken its place.
        EXPECT_EQ(connection.GetEngine(), first);
        EXPECT_TRUE(IsStillThatRun(first, {version}));

        engine = std::make_unique<FakeEngine>(game);
        // No Connect is needed: asking for the record finds the new run. It is unequal to the
        // first record but still names the same copy, and so the old record can be used to connect
        // below.
        const EngineRecord second = connection.GetEngine();
        EXPECT_NE(second, first);
        EXPECT_TRUE(second.IsSameCopyAs(first));
        EXPECT_FALSE(IsStillThatRun(first, {version}));
        // The record of an old game has process id 0, so its runs have to be told apart by
        // something else.
        EXPECT_EQ(second.processId, IsC3Era(version) ? engine->ProcessId() : 0);
        EXPECT_TRUE(GameConnection().Connect(first)) << "the same game";
    }
}

TEST_F(ConnectionGame, AnOldGameIsFollowedToAnotherPort) {
    using Transport = FakeEngine::Transport;
    auto engine = std::make_unique<FakeEngine>(
        FakeEngine::Setup{.transport = Transport::SfcCaos, .legacyGame = 2, .port = 20104});
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C2));
    const EngineRecord first = connection.GetEngine();
    engine.reset();
    // Takes the same port with the other old game, which must not be mistaken for a new run of the
    // first.
    const FakeEngine other({.transport = Transport::SfcCaos, .legacyGame = 1, .port = 20104});
    EXPECT_EQ(connection.GetEngine(), first) << "the other game has taken its port";
    EXPECT_TRUE(IsStillThatRun(first, {GameVersion::C2}));

    const FakeEngine again({.transport = Transport::SfcCaos, .legacyGame = 2, .port = 20107});
    // On a busy machine its answer can be late, and it is asked again after a while.
    for (int tries = 0; tries < 50 && connection.GetEngine() == first; ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    // The other game still holds 20104, so the new port shows that the search went past it to the
    // game that was wanted.
    EXPECT_EQ(connection.GetEngine().port, 20107);
    EXPECT_FALSE(IsStillThatRun(first, {GameVersion::C2}));
}

TEST_F(ConnectionGame, AnOldGameThatIsBusyIsNotCalledMissing) {
    FakeEngine engine({.transport = FakeEngine::Transport::SfcCaos, .legacyGame = 2, .port = 20104});
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C2));
    RememberEngine(connection.GetEngine());
    bool isStuck = false; // a busy machine can make the last answer late
    // Each try lets the engine run and answer once, since being stuck is judged against earlier
    // answers, and then stops the process. A stopped process keeps its socket open but says
    // nothing. The result of the first question is dropped on purpose, and the loop ends with the
    // engine still stopped, as the checks below require.
    for (int tries = 0; tries < 6 && !isStuck; ++tries) {
        kill(engine.ProcessId(), SIGCONT);
        connection.IsAnswering();
        kill(engine.ProcessId(), SIGSTOP);
        isStuck = !connection.IsAnswering() && connection.IsStuckWith(GameVersion::C2);
    }
    EXPECT_TRUE(isStuck) << "a search would only lead back to it";
    EXPECT_FALSE(connection.IsStuckWith(GameVersion::C1));
    EXPECT_FALSE(connection.Connect(GameVersion::C2));
    EXPECT_EQ(connection.FailureReason(), "The game is running, but does not answer");
    engine.Kill();
    // With the process gone, the same request fails for another reason: the game is no longer
    // called busy but not serving.
    EXPECT_FALSE(connection.Connect(GameVersion::C2));
    EXPECT_TRUE(connection.FailureReason().starts_with("Creatures 2 is not serving"));
}

TEST_F(ConnectionGame, AnEngineWithoutAKnownNameIsMetAgain) {
    FakeEngine first({.transport = FakeEngine::Transport::Tcp, .executableName = "mygame"});
    first.AnnouncePort();
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    // Started after the record was taken. A fresh search could now choose between two engines, but
    // the record must lead to the first.
    const auto second = StartTcpEngine("Docking Station");
    GameConnection other;
    EXPECT_TRUE(other.Connect(connection.GetEngine())) << other.FailureReason();
    EXPECT_TRUE(Runs(other, "outv 1"));
    EXPECT_TRUE(Got(first, "outv 1"));
    EXPECT_FALSE(Got(*second, "outv 1"));
}

TEST_F(ConnectionGame, OtherConnectionsReachTheSameEngine) {
    const auto station = StartEngine("Docking Station");
    for (const bool overTcp : {false, true}) {
        const auto creatures = overTcp ? StartTcpEngine("Creatures 3") : StartEngine("Creatures 3");
        // Docking Station runs as well, so the selection is what makes Connect meet Creatures 3.
        SelectRunningCopy(*creatures);
        GameConnection connection;
        ASSERT_TRUE(connection.Connect(GameVersion::C3));
        // Cleared so that the next connection has nothing but the record to go by.
        ClearGameInstallation();

        GameConnection other;
        ASSERT_TRUE(other.Connect(connection.GetEngine()));
        EXPECT_EQ(other.GetEngine(), connection.GetEngine());
        EXPECT_TRUE(Runs(other, "outv 1"));
        EXPECT_TRUE(Got(*creatures, "outv 1"));
    }
    EXPECT_TRUE(station->Requests().empty());
    GameConnection any;
    // A record with only a version accepts an engine of that version. Unlike a plain Connect with
    // a version, it does not fall back to another game, and an empty record matches nothing. The
    // connection is closed after these failures.
    EXPECT_TRUE(any.Connect(EngineRecord{GameVersion::C3}));
    EXPECT_FALSE(any.Connect(EngineRecord{GameVersion::CV})) << "another game than asked for";
    EXPECT_FALSE(any.Connect(EngineRecord{}));
    EXPECT_FALSE(any.IsOpen());
}

TEST_F(ConnectionGame, OfTwoNativeEnginesTheWantedOneIsMet) {
    const auto station = StartTcpEngine("Docking Station");
    const auto village = StartTcpEngine("Creatures Village");
    GameConnection connection;
    // One connection serves both rounds, so the second has to leave the engine met in the first.
    // The path of the config file proves which engine it is.
    for (const auto& [version, engine] :
         {std::pair(GameVersion::C3, station.get()), {GameVersion::CV, village.get()}}) {
        ASSERT_TRUE(connection.Connect(version));
        EXPECT_EQ(connection.GetGameVersion(), version);
        EXPECT_EQ(connection.MachineConfigFile(), (engine->Folder() / "machine.cfg").string());
    }
    const FakeEngine creatures(
        {.transport = FakeEngine::Transport::SfcCaos, .port = 20104, .executableName = "creatures"});
    for (const auto version : {GameVersion::CV, GameVersion::C2, GameVersion::C3})
        EXPECT_EQ(connection.DetectRunningGame(version), version);
    // C1 is not running, so the wish has no effect and C3 is chosen before CV and C2, which both
    // run.
    EXPECT_EQ(connection.DetectRunningGame(GameVersion::C1), GameVersion::C3) << "the usual order";
}

TEST_F(ConnectionGame, AnEngineThatDoesNotKnowItsNameIsNamedByItsFolder) {
    const auto engine = StartTcpEngine("Creatures Village");
    // The engine answers the question for its name with an error text, which must not end up as
    // the display name.
    engine->AnswerStarting("outs gnam", {"Unknown command: gnam"});
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    EXPECT_EQ(connection.GameDisplayName(), "Creatures Village");
}

TEST_F(ConnectionGame, ADeadEngineIsNotTakenForOneThatHasSaidAll) {
    for (const auto fault : {FakeEngine::Fault::Die, FakeEngine::Fault::DieSpeaking}) {
        const auto engine = StartTcpEngine("Docking Station");
        // The engine ends during this script, once with part of a reply already given. Over TCP a
        // closed connection could pass for the end of a reply, so the failure has to come from the
        // death of the process.
        engine->AnswerWith("kill ownr", {.text = "half a reply", .fault = fault});
        GameConnection connection;
        ASSERT_TRUE(connection.Connect(GameVersion::C3));
        // Shows that the connection works first, so the failure below belongs to the script that
        // ends the engine.
        EXPECT_TRUE(Runs(connection, "stop"));
        EXPECT_FALSE(Runs(connection, "kill ownr"));
        EXPECT_EQ(connection.FailureReason(), "Engine process has exited");
    }
}

TEST_F(ConnectionGame, ASlowGameIsReachedByWhoAsksForIt) {
    for (const bool overTcp : {false, true}) {
        const auto engine = overTcp ? StartTcpEngine("Docking Station") : StartEngine("Docking Station");
        // This is the question a connection asks to see whether an engine answers. A delay of 2000
        // ms is too long for a search but not for a Connect that names the game.
        engine->AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 2000});
        GameConnection connection;
        EXPECT_EQ(connection.DetectRunningGame(), GameVersion::None) << "the search does not wait for it";
        EXPECT_TRUE(connection.Connect(GameVersion::C3)) << connection.FailureReason();
        EXPECT_TRUE(Runs(connection, "outv 1"));
        EXPECT_TRUE(connection.HasAnswered());
    }
}

TEST_F(ConnectionGame, AGameThatIsAlwaysSlowIsAskedWithPatience) {
    const auto engine = StartTcpEngine("Docking Station");
    engine->AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 1500});
    engine->AnswerWith("outv 1", {.text = "1", .delayMs = 1500});
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    EXPECT_TRUE(connection.IsAnswering());
    // A new connection finds the engine although it takes 1500 ms, so the knowledge that this game
    // is slow is not kept in the first connection alone.
    EXPECT_EQ(GameConnection().DetectRunningGame(), GameVersion::C3);
    GameConnection second;
    ASSERT_TRUE(second.ConfigureForGame(connection.GetEngine()));
    EXPECT_TRUE(Runs(second, "outv 1"));
}

TEST_F(ConnectionGame, ASearchDoesNotLeaveTheSoughtGameWhileItIsBusy) {
    const FakeEngine creatures(
        {.transport = FakeEngine::Transport::SfcCaos, .port = 20104, .executableName = "creatures"});
    auto station = StartTcpEngine("Docking Station");
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    RememberEngine(connection.GetEngine());
    // From here on the question whether the engine answers gets no reply, though its process still
    // runs.
    station->AnswerWith("outs \"c3ds\"", {.fault = FakeEngine::Fault::Stall});
    // Creatures 2 could be found, but the sought game is only silent, so the search reports
    // nothing and keeps the record. Once the process has ended, the same call below accepts
    // Creatures 2.
    EXPECT_EQ(connection.DetectRunningGame(GameVersion::C3), GameVersion::None);
    EXPECT_EQ(connection.GetEngine().port, station->Port());
    EXPECT_EQ(connection.DetectRunningGame(), GameVersion::C2) << "any game will do";
    station.reset();
    EXPECT_EQ(connection.DetectRunningGame(GameVersion::C3), GameVersion::C2);
}

TEST_F(ConnectionGame, AnEngineThatHangsGetsNoScriptUntilItAnswersAgain) {
    auto recording = std::make_unique<RecordingConnection>();
    // Taken before the move so that the test can go on changing the engine's behaviour while the
    // connection owns it.
    auto& engine = *recording;
    GameConnection connection(std::move(recording), GameVersion::C3);
    engine.answers = false;
    engine.mayStillRun = true;
    EXPECT_FALSE(Runs(connection, "outv 1"));
    EXPECT_EQ(connection.FailureReason(), "The game did not answer in time. The script may still run.");
    EXPECT_FALSE(Runs(connection, "outv 2"));
    engine.answers = true;
    engine.reply = "c3ds";
    EXPECT_TRUE(Runs(connection, "outv 3"));
    EXPECT_TRUE(Runs(connection, "outv 4"));
    const std::string question = "execute\nouts \"c3ds\"";
    // "outv 2" is missing: the first question was asked in its place and got no answer. The second
    // question belongs to "outv 3" and is answered, so that script follows it. "outv 4" needs no
    // question any more.
    EXPECT_EQ(engine.sent, (std::vector<std::string>{"execute\noutv 1", question, question, "execute\noutv 3",
                                                     "execute\noutv 4"}));
}

TEST_F(ConnectionGame, OnlyAGameThatUsedToAnswerAtOnceIsStuck) {
    const auto engine = StartTcpEngine("Docking Station");
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    // Sets how long the engine takes, asks once and tells whether the connection now calls the
    // game stuck. The pause afterwards keeps a late answer from running into the next question.
    const auto isStuckAfter = [&](int delayMs) {
        engine->AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = delayMs});
        const bool isAnswering = connection.IsAnswering();
        std::this_thread::sleep_for(std::chrono::milliseconds(400)); // it comes to the end of it
        return !isAnswering && connection.IsStuckWith(GameVersion::C3);
    };
    // Hangs after an answer that took so long. A busy machine can make any answer late: one of some tries
    // counts.
    const auto canBe = [&](bool isStuck, int answerMs) {
        // The first call sets the usual pace and its result is dropped; the second makes the
        // engine take 1200 ms. After an answer at once that means stuck, after one of 600 ms it is
        // only slow.
        for (int tries = 0; tries < 6; ++tries) {
            isStuckAfter(answerMs);
            if (isStuckAfter(1200) == isStuck) return true;
        }
        return false;
    };
    EXPECT_TRUE(canBe(true, 0));
    EXPECT_TRUE(canBe(false, 600)) << "it is slow";
}

TEST_F(ConnectionGame, OfTwoGamesTheWantedOneIsMetAndNoOtherLater) {
    auto village = StartEngine("Creatures Village");
    const auto station = StartEngine("Docking Station");
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::CV));
    EXPECT_EQ(connection.GetGameVersion(), GameVersion::CV);
    EXPECT_EQ(connection.GameDisplayName(), "Creatures Village");
    GameConnection configured;
    ASSERT_TRUE(configured.ConfigureForGame(connection.GetEngine()));
    EXPECT_EQ(configured.GameDisplayName(), "Creatures Village");
    EXPECT_EQ(connection.MachineConfigFile(), (village->Folder() / "machine.cfg").string());

    village.reset();
    // Neither the connection that searched nor the one set up from its record moves over to
    // Docking Station, although that engine is running.
    EXPECT_FALSE(Runs(connection, "outv 1"));
    EXPECT_FALSE(Runs(configured, "outv 1"));
    EXPECT_FALSE(Got(*station, "outv 1"));

    ASSERT_TRUE(connection.Connect(GameVersion::CV));
    EXPECT_EQ(connection.GetGameVersion(), GameVersion::C3) << "asked for, the other game is taken";
    EXPECT_TRUE(Runs(connection, "outv 2"));
    EXPECT_TRUE(Got(*station, "outv 2"));
}

TEST_F(ConnectionGame, OnlyTheSelectedCopyGetsScripts) {
    auto selected = StartEngine("Docking Station");
    SelectRunningCopy(*selected);
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));
    EXPECT_TRUE(Runs(connection, "outv 1"));

    selected.reset();
    const auto other = StartEngine("Docking Station");
    EXPECT_FALSE(Runs(connection, "outv 2"));
    // Even an explicit Connect is refused here. The selection stands for one copy, so another with
    // the same name does not replace it, whereas without a selection Connect would take what runs.
    EXPECT_FALSE(connection.Connect(GameVersion::C3));
    EXPECT_EQ(connection.DetectRunningGame(), GameVersion::None);
    EXPECT_TRUE(other->Requests().empty());
}

TEST_F(ConnectionGame, TellsWhereItsShadersBelong) {
    const auto engine = StartEngine("Docking Station");
    const std::string game = engine->Folder().string();
    // The mixed case on disk matters, because the configs below spell these folders differently.
    std::filesystem::create_directories(engine->Folder() / "Main Files/My Shaders");
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));

    struct Case {
        std::string config;
        std::string folder;
    };
    // Backslashes become slashes and a closing slash is dropped. Parts that exist take their
    // spelling from the disk, so "MAIN FILES/New" gives "Main Files/New"; parts that do not exist
    // stay as written. Without a shaders entry, "Shaders" is added to the main directory, and
    // without either the result is empty.
    const Case cases[] = {
        {"\"Shaders Directory\" \"main files\\my shaders\\\"", game + "/Main Files/My Shaders"},
        {"\"Shaders Directory\" \"" + game + "/MAIN FILES/New/\"", game + "/Main Files/New"},
        {"\"Main Directory\" \"" + game + "/main files\"", game + "/Main Files/Shaders"},
        {"\"Shaders Directory\" \"" + game + "/a/b\"", game + "/a/b"},
        {"", ""},
    };
    for (const auto& [config, folder] : cases) {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before it is read. The connection stays open throughout and has to notice each new
        // config.
        std::ofstream(engine->Folder() / "machine.cfg") << "\"Game Name\" \"Docking Station\"\n" << config;
        EXPECT_EQ(connection.ShadersDirectory(), folder) << config;
    }
    EXPECT_EQ(GameConnection().ShadersDirectory(), "");
}

TEST_F(ConnectionGame, FindsFilesOfTheGame) {
    const auto engine = StartEngine("Docking Station");
    const auto images = engine->Folder() / "Images";
    std::filesystem::create_directories(images);
    // Images and backgrounds share one folder, so a different result for the same name can only
    // come from the kind that is asked for.
    std::ofstream(engine->Folder() / "machine.cfg")
        << "\"Game Name\" \"Docking Station\"\n\"Images Directory\" Images\n\"Backgrounds Directory\" "
           "Images\n";
    for (const char* name : {"both.c16", "both.s32", "Old.C16", "sky.blk32", "sky.blk"})
        std::ofstream(images / name) << "x";
    GameConnection connection;
    ASSERT_TRUE(connection.Connect(GameVersion::C3));

    struct Case {
        const char* name;
        GameDirectoryKind kind;
        const char* found;
    };
    // The 32-bit file wins over the exact name, and "old.s16" finds "Old.C16" despite its case and
    // ending. Sounds has no entry in the config. The file behind "../machine.cfg" does exist, so
    // the empty result shows that a name may not lead out of the folder.
    const Case cases[] = {
        {"both.c16", GameDirectoryKind::Images, "both.s32"},
        {"old.s16", GameDirectoryKind::Images, "Old.C16"},
        {"sky.blk", GameDirectoryKind::Backgrounds, "sky.blk32"},
        {"sky.blk", GameDirectoryKind::Images, "sky.blk"},
        {"both.c16", GameDirectoryKind::Sounds, ""},
        {"../machine.cfg", GameDirectoryKind::Images, ""},
        {"..\\machine.cfg", GameDirectoryKind::Images, ""},
        {"..", GameDirectoryKind::Images, ""},
        {"", GameDirectoryKind::Images, ""},
    };
    for (const auto& [name, kind, found] : cases) {
        std::string path;
        EXPECT_EQ(connection.FindGameFile(name, kind, path), *found != '\0') << name;
        EXPECT_EQ(path, *found ? (images / found).string() : "");
    }
    std::string path;
    EXPECT_FALSE(GameConnection().FindGameFile("both.c16", GameDirectoryKind::Images, path));
}
