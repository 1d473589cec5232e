/*
 * Runs SocketConnection against a FakeEngine listening on TCP. It begins with the port, which is
 * read from a file under the home directory or falls back to 20001, and goes on to requests that
 * each open and close their own conversation. The remaining cases measure time: a faulty engine
 * may not hold a caller much beyond its time-out, and callers waiting behind others must not be
 * charged for that wait.
 */
#include "connection/SocketConnection.h"

#include <chrono>
#include <fstream>
#include <future>
#include <vector>

#include "support/FakeEngine.h"

using namespace CreatureConnection;
using Fault = FakeEngine::Fault;

namespace {

std::filesystem::path PortFile() {
    return std::filesystem::path(std::getenv("HOME")) / ".orvaneengine/port";
}

// Points the connection at the port this engine listens on, so the port file plays no part in
// these tests.
void TalkTo(const FakeEngine& engine, SocketConnection& connection, int timeoutMs = 5000) {
    auto settings = connection.GetSettings();
    settings.port = engine.Port();
    settings.timeoutMs = timeoutMs;
    connection.SetSettings(settings);
}

} // namespace

TEST(ConnectionSocket, PortFile) {
    std::filesystem::create_directories(PortFile().parent_path());
    // Blanks before the number and text after it are ignored. Anything outside 1 to 65535, too
    // large to read or not a number gives the default.
    const std::pair<const char*, int> cases[] = {
        {" 30000 and more", 30000},
        {"65535", 65535},
        {"", 20001},
        {"port", 20001},
        {"0", 20001},
        {"65536", 20001},
        {"-1", 20001},
        {"99999999999", 20001},
    };
    for (const auto& [content, port] : cases) {
        // The temporary stream is closed at the end of this statement, so the content is written
        // before the port is read.
        std::ofstream(PortFile()) << content;
        EXPECT_EQ(DefaultSocketPort(), port) << content;
    }
    std::filesystem::remove(PortFile());
    EXPECT_EQ(DefaultSocketPort(), 20001);
}

TEST(ConnectionSocket, OneConversationForEachRequest) {
    FakeEngine engine({.transport = FakeEngine::Transport::Tcp});
    engine.Answer("outv 1", "1");
    SocketConnection connection;
    TalkTo(engine, connection);
    // One attempt without a pause suffices because the engine is already listening.
    EXPECT_TRUE(connection.WaitForEngine(1, 0));
    EXPECT_TRUE(connection.Ping());

    std::string reply;
    int code = 5;
    ASSERT_TRUE(connection.Execute("outv 1", reply, code));
    EXPECT_EQ(reply, "1");
    EXPECT_EQ(code, 0);
    EXPECT_EQ(connection.LastReplySize(), 1u);
    EXPECT_FALSE(connection.IsConnected());

    auto settings = connection.GetSettings();
    settings.prefixExecute = true;
    connection.SetSettings(settings);
    EXPECT_TRUE(connection.Execute("outv 2", reply, code));
    EXPECT_EQ(reply, "");
    // The prefix is a line of its own in front of the script; the reply is not affected.
    EXPECT_EQ(engine.Requests().back(), "execute\noutv 2");
}

TEST(ConnectionSocket, NoFaultOfAnEngineOutlastsTheTimeout) {
    const std::pair<Fault, const char*> cases[] = {{Fault::Stall, "stall"},
                                                   {Fault::CutShort, "cut short"},
                                                   {Fault::Endless, "endless"},
                                                   {Fault::Die, "die"}};
    for (const auto& [fault, name] : cases) {
        SCOPED_TRACE(name);
        FakeEngine engine({.transport = FakeEngine::Transport::Tcp});
        engine.AnswerWith("outv 1", {.text = "a long reply", .fault = fault});
        SocketConnection connection;
        // The limit is 300 ms, and the check below allows 1000 ms so that a slow machine does not
        // fail the test.
        TalkTo(engine, connection, 300);
        std::string reply;
        int code = 5;
        const auto start = std::chrono::steady_clock::now();
        const bool answered = connection.Execute("outv 1", reply, code);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(1000));
        // Reaching the engine worked, so a lost reply leaves the state at Idle and not at
        // ConnectFailed.
        EXPECT_EQ(connection.GetStatus().state, Idle);
        // An engine that dies closes its connection, as one does that has nothing to say.
        if (fault == Fault::Die) continue;
        EXPECT_FALSE(answered);
        EXPECT_EQ(code, 5);
        EXPECT_EQ(connection.GetStatus().message, "Failed to receive response from engine");
        // An endless answer ends at the time-out or, on a fast machine, at the largest size before it.
        if (fault != Fault::Endless) {
            // A stalled engine may yet carry out the script, so the caller is warned; a reply that
            // was cut short shows that the engine is done with it.
            EXPECT_EQ(connection.GetStatus().mayStillRun, fault == Fault::Stall);
        }
    }
}

TEST(ConnectionSocket, NobodyRunsOutOfTimeWhileEarlierRequestsAreAnswered) {
    FakeEngine engine({.transport = FakeEngine::Transport::Tcp});
    // Four answers of 600 ms given in turn take about 2400 ms, more than the 1000 ms each caller
    // allows. They succeed only if waiting for earlier requests does not use up a caller's time.
    engine.AnswerStarting("outv", {.text = "1", .delayMs = 600});
    engine.AnswerWith("hang", {.fault = Fault::Stall});
    const auto ask = [&](const char* text) {
        SocketConnection connection;
        TalkTo(engine, connection, 1000);
        std::string reply;
        int code = 0;
        return connection.Execute(text, reply, code);
    };
    std::vector<std::future<bool>> answers;
    for (int i = 0; i < 4; ++i)
        answers.push_back(std::async(std::launch::async, ask, "outv 1"));
    for (auto& answer : answers)
        EXPECT_TRUE(answer.get());

    const auto start = std::chrono::steady_clock::now();
    // The futures have given up their results and cannot be asked again, so the list starts
    // afresh.
    answers.clear();
    for (int i = 0; i < 3; ++i)
        answers.push_back(std::async(std::launch::async, ask, "hang"));
    for (auto& answer : answers)
        EXPECT_FALSE(answer.get());
    // Three time-outs of 1000 ms one after another would take 3000 ms; side by side they stay
    // below this bound.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(1900))
        << "they wait at once";
}

TEST(ConnectionSocket, SaysWhereNobodyListens) {
    SocketConnection connection;
    {
        // The engine lives just long enough to lend its port; after this block nobody listens
        // there.
        FakeEngine engine({.transport = FakeEngine::Transport::Tcp});
        TalkTo(engine, connection);
    }
    std::string reply;
    int code = 0;
    EXPECT_FALSE(connection.Execute("outv 1", reply, code));
    EXPECT_EQ(connection.GetStatus().message, "Failed to connect to Creatures engine on port " +
                                                  std::to_string(connection.GetSettings().port));
    EXPECT_EQ(connection.GetStatus().state, ConnectFailed);
}
