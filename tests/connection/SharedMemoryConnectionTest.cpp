/*
 * Runs SharedMemoryConnection against a FakeEngine that shares a lock, two events and a memory
 * block with it under names derived from the game's name. A request takes the lock, puts the
 * script into the block, signals the request event and waits for the result event. The cases go
 * through normal replies, the buffer's limits, silent and dead engines, the search for a running
 * game and the message for each object that cannot be opened.
 */
#include "connection/SharedMemoryConnection.h"

#include <chrono>
#include <cstring>
#include <thread>

#include "support/FakeEngine.h"

using namespace CreatureConnection;
using Fault = FakeEngine::Fault;

namespace {

// The starting values are ones no engine sends, so a test can tell whether a failed request left
// the caller's variables alone.
struct Answer {
    bool answered = false;
    std::string reply = "untouched";
    int resultCode = -99;
};

Answer Ask(IConnection& connection, const std::string& script) {
    Answer answer;
    answer.answered = connection.Execute(script, answer.reply, answer.resultCode);
    return answer;
}

// Edits a copy and sets it as a whole, so settings that the callback does not touch keep their
// values.
void Change(IConnection& connection, const std::function<void(ConnectionSettings&)>& change) {
    auto settings = connection.GetSettings();
    change(settings);
    connection.SetSettings(settings);
}

} // namespace

TEST(ConnectionSharedMemory, CarriesScriptsAndReplies) {
    FakeEngine engine;
    engine.Answer("outv 6", "6");
    engine.Answer("no such", "unknown command", 3);
    SharedMemoryConnection connection;

    Answer answer = Ask(connection, "outv 6");
    EXPECT_TRUE(answer.answered);
    EXPECT_EQ(answer.reply, "6");
    EXPECT_EQ(answer.resultCode, 0);
    EXPECT_EQ(connection.LastReplySize(), 1u);
    EXPECT_EQ(connection.GetStatus().lastReply, "6");
    EXPECT_FALSE(connection.IsConnected()) << "a request closes what it opened";

    Change(connection, [](auto& settings) { settings.prefixExecute = true; });
    answer = Ask(connection, "no such");
    // An error code from the engine is still an answer; Execute returns false when no answer came.
    EXPECT_TRUE(answer.answered);
    EXPECT_EQ(answer.resultCode, 3);
    EXPECT_EQ(Ask(connection, "outs \"\"").reply, "");
    EXPECT_EQ(engine.Requests(),
              (std::vector<std::string>{"outv 6", "execute\nno such", "execute\nouts \"\""}));
}

TEST(ConnectionSharedMemory, StaysConnectedOnlyWhenAsked) {
    FakeEngine engine;
    SharedMemoryConnection connection;
    // An engine is running, yet Ping fails because the connection has not been opened; it does not
    // connect by itself.
    EXPECT_FALSE(connection.Ping());
    ASSERT_TRUE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().state, Connected);
    EXPECT_TRUE(connection.Ping());
    // Ping closes the connection like any other request unless keeping it open was asked for.
    EXPECT_FALSE(connection.IsConnected());

    connection.SetKeepConnected(true);
    ASSERT_TRUE(connection.WaitForEngine(1, 0));
    EXPECT_TRUE(Ask(connection, "outs \"a\"").answered);
    EXPECT_TRUE(connection.IsConnected());
    connection.Disconnect();
    EXPECT_EQ(connection.GetStatus().state, Idle);
}

TEST(ConnectionSharedMemory, RefusesWhatDoesNotFitTheBuffer) {
    FakeEngine engine({.capacity = 20});
    SharedMemoryConnection connection;
    // Before connecting the size of the engine's buffer is unknown, so a general limit of 1 MiB
    // applies; afterwards the engine's own 20 bytes count.
    EXPECT_EQ(connection.MaxScriptSize(), 0x100000);
    connection.SetKeepConnected(true);
    ASSERT_TRUE(connection.Connect());
    EXPECT_EQ(connection.MaxScriptSize(), 20);

    // The buffer must also hold one byte besides the script, so 19 characters fit into 20 and 20
    // do not. The refused script never reaches the engine, which still has one request.
    EXPECT_TRUE(Ask(connection, std::string(19, 'x')).answered);
    const Answer answer = Ask(connection, std::string(20, 'x'));
    EXPECT_FALSE(answer.answered);
    EXPECT_EQ(answer.reply, "untouched");
    EXPECT_EQ(connection.GetStatus().message, "Script too large for buffer");
    EXPECT_EQ(engine.Requests().size(), 1u);
}

TEST(ConnectionSharedMemory, ReadsNoMoreThanTheBufferHolds) {
    FakeEngine engine({.capacity = 100});
    engine.AnswerWith("lie", {.text = "short", .fault = Fault::Garbage});
    SharedMemoryConnection connection;
    const Answer answer = Ask(connection, "lie");
    EXPECT_TRUE(answer.answered);
    // Whatever size the engine claims, the reply must stay within the 100 bytes of the buffer.
    EXPECT_LE(answer.reply.size(), 100u);
    EXPECT_EQ(answer.reply.substr(0, 5), "short");
}

TEST(ConnectionSharedMemory, GivesUpOnASilentEngineInTime) {
    FakeEngine engine;
    // The answer takes 1500 ms and the limit is 150 ms, so the engine is still busy when the first
    // request gives up.
    engine.AnswerWith("slow", {.text = "late", .delayMs = 1500});
    SharedMemoryConnection connection;
    Change(connection, [](auto& settings) { settings.timeoutMs = 150; });

    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(Ask(connection, "slow").answered);
    EXPECT_EQ(connection.GetStatus().message, "Timeout waiting for response");
    // The same connection remembers its unanswered request and refuses to send another; "lost" is
    // missing from the engine's list below.
    EXPECT_FALSE(Ask(connection, "outs \"lost\"").answered) << "it is still at work";
    // A second connection with the default time-out has no such memory. It can take the lock,
    // waits for the engine to finish and must not mistake "late" for its own reply.
    SharedMemoryConnection other;
    const Answer answer = Ask(other, "outs \"next\"");
    EXPECT_TRUE(answer.answered) << "the lock was given back";
    EXPECT_EQ(answer.reply, "next") << "not the late answer";
    EXPECT_EQ(engine.Requests(), (std::vector<std::string>{"slow", "outs \"next\""}));

    engine.HoldLock();
    EXPECT_FALSE(Ask(connection, "outs \"x\"").answered);
    EXPECT_EQ(connection.GetStatus().message, "Failed to acquire mutex");
    // Covers the 1500 ms of the slow answer and the short time-outs, with room to spare.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST(ConnectionSharedMemory, NoticesADeadEngineAtOnce) {
    // The engine dies either while handling the script or beforehand while holding the lock. Both
    // must be noticed by the process ending, not by waiting for the time-out.
    for (const bool holdingLock : {false, true}) {
        SCOPED_TRACE(holdingLock);
        FakeEngine engine;
        engine.AnswerWith("die", {.fault = Fault::Die});
        SharedMemoryConnection connection;
        connection.SetKeepConnected(true);
        ASSERT_TRUE(connection.Connect());
        if (holdingLock) {
            engine.HoldLock();
            engine.Kill();
        }
        const auto start = std::chrono::steady_clock::now();
        EXPECT_FALSE(Ask(connection, "die").answered);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
        EXPECT_EQ(connection.GetStatus().message, "Engine process has exited");
        EXPECT_FALSE(connection.IsConnected());

        // A new engine under the same name must be reachable through the old connection, so
        // nothing of the dead one may be kept.
        FakeEngine restarted;
        EXPECT_TRUE(Ask(connection, "outs \"again\"").answered);
    }
}

// The shared objects belong to the test and so outlive the engine, which merely lends its process
// number. Even a result signal must not be taken for an answer once that process has ended.
TEST(ConnectionSharedMemory, NobodyAnswersForADeadEngine) {
    const std::string name = "Dead engine";
    const auto lock = platform::NamedMutex::Create(name + mutexSuffix);
    const auto request = platform::NamedEvent::Create(name + requestSuffix);
    const auto result = platform::NamedEvent::Create(name + resultSuffix);
    const auto memory = platform::SharedMemory::Create(name + memorySuffix, 1024);
    ASSERT_TRUE(lock && request && result && memory);
    FakeEngine engine;
    auto& header = *reinterpret_cast<SharedMemoryHeader*>(memory->Data());
    std::memcpy(header.magic, sharedMemoryMagic, sizeof header.magic);
    header.processId = static_cast<std::uint32_t>(engine.ProcessId());
    // Together with the 24 bytes in front this fills the block of 1024.
    header.capacity = 1000;
    engine.Kill();

    // Answers the request event in place of the engine, without writing any reply.
    std::thread deputy([&] {
        request->Wait(5000);
        result->Set();
    });
    SharedMemoryConnection connection;
    Change(connection, [&](auto& settings) { settings.serverName = name; });
    EXPECT_FALSE(Ask(connection, "outv 1").answered);
    EXPECT_EQ(connection.GetStatus().message, "Engine process has exited");
    // Wakes the deputy in case the connection gave up before signalling; otherwise join could wait
    // for up to five seconds.
    request->Set();
    deputy.join();
}

TEST(ConnectionSharedMemory, TriesItsOwnGameFirstAndThenTheKnownOnes) {
    SharedMemoryConnection connection;
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message,
              "No running Creatures engine found (tried: Docking Station, Creatures 3, Creatures Village, "
              "Sea-Monkeys)");
    EXPECT_EQ(connection.GetStatus().state, ConnectFailed);

    FakeEngine village({.gameName = "Creatures Village"});
    FakeEngine creatures({.gameName = "Creatures 3"});
    // Both games run, and Creatures 3 wins because it comes earlier in the list of known names,
    // not because of the order of starting. The name found is then stored as serverName.
    EXPECT_EQ(Ask(connection, "outs gnam").reply, "Creatures 3");
    EXPECT_EQ(connection.GetSettings().serverName, "Creatures 3");

    // The configured name is tried before the known ones, so Creatures Village now wins although
    // Creatures 3 still runs.
    Change(connection, [](auto& settings) { settings.serverName = "Creatures Village"; });
    EXPECT_EQ(Ask(connection, "outs gnam").reply, "Creatures Village");

    Change(connection, [](auto& settings) {
        settings.serverName = "Sea-Monkeys";
        // With detection off the configured name is the only candidate, and without a name there
        // is nothing to try at all.
        settings.autoDetectGame = false;
    });
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message, "No running Creatures engine found (tried: Sea-Monkeys)");
    Change(connection, [](auto& settings) { settings.serverName.clear(); });
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message,
              "No game name configured (set serverName or enable autoDetectGame)");
}

TEST(ConnectionSharedMemory, SaysWhatIsWrongWithAnEngineItFound) {
    const std::string name = "Half an engine";
    SharedMemoryConnection connection;
    Change(connection, [&](auto& settings) {
        settings.serverName = name;
        settings.autoDetectGame = false;
    });
    const auto failure = [&] {
        EXPECT_FALSE(connection.Connect());
        return connection.GetStatus().message;
    };
    // The objects are created one at a time in the order the connection opens them, so each step
    // gets past the previous error and meets the next. One with a wrong order would report a
    // different message.
    const auto lock = platform::NamedMutex::Create(name + "_mutex");
    EXPECT_EQ(failure(), "Failed to open request event for 'Half an engine'");
    const auto request = platform::NamedEvent::Create(name + "_request");
    EXPECT_EQ(failure(), "Failed to open result event for 'Half an engine'");
    const auto result = platform::NamedEvent::Create(name + "_result");
    EXPECT_EQ(failure(), "Failed to open memory mapped file for 'Half an engine'");
    // One byte less than the 24 of the header, so mapping must fail.
    auto memory = platform::SharedMemory::Create(name + "_mem", 23);
    EXPECT_EQ(failure(), "Failed to map shared memory for 'Half an engine'");
    // Frees the name first; the assignment alone would create the new block while the old one
    // still exists.
    memory.reset();
    memory = platform::SharedMemory::Create(name + "_mem", 24);
    EXPECT_EQ(failure(), "Invalid shared memory magic cookie for 'Half an engine'");
}
