/*
 * Checks how a connection finds the wanted engine within a range of ports, stays with that game
 * and explains a failure. Fake engines on neighbouring ports form the range, and AskFor sets the
 * wanted game and the timeout. Some tests stop engines and start others on the same ports, to see
 * that no script reaches the wrong game after such a change. The last test gives the engine one
 * fault after another and checks the message, the time taken and that the connection is closed.
 */
#include "connection/C1C2SocketConnection.h"

#include <chrono>

#include "support/FakeEngine.h"

using namespace CreatureConnection;
using Fault = FakeEngine::Fault;

namespace {

// With port 0 the engine picks a port itself, which Port() then tells.
std::unique_ptr<FakeEngine> StartGame(int game, int port = 0) {
    return std::make_unique<FakeEngine>(
        FakeEngine::Setup{.transport = FakeEngine::Transport::SfcCaos, .legacyGame = game, .port = port});
}

// Two engines on ports side by side, the range that a connection searches.
struct TwoGames {
    TwoGames(int lowerGame, int upperGame) {
        // If the next port is taken, upper stays null and the loop tries again. The new lower
        // engine is made before the old one is destroyed, so it gets another port.
        while (!upper) {
            lower = StartGame(lowerGame);
            try {
                upper = StartGame(upperGame, lower->Port() + 1);
            } catch (const std::runtime_error&) {
                // The next port is taken.
            }
        }
        port = lower->Port();
    }
    std::unique_ptr<FakeEngine> lower, upper;
    int port = 0;
};

void AskFor(IConnection& connection, int game, int timeoutMs = 5000) {
    // Starts from the current settings, so a fixed port that was set before stays in force.
    auto settings = connection.GetSettings();
    settings.gameVersion = game;
    settings.timeoutMs = timeoutMs;
    connection.SetSettings(settings);
}

} // namespace

TEST(ConnectionC1C2Socket, FindsTheWantedGame) {
    TwoGames games(1, 2);
    C1C2SocketConnection connection(games.port, games.port + 1);
    // A wanted game of 0 accepts either one, and game 2 is found although game 1 has the lower
    // port.
    const std::pair<int, int> cases[] = {{0, 2}, {1, 1}, {2, 2}};
    for (const auto& [wanted, found] : cases) {
        AskFor(connection, wanted);
        ASSERT_TRUE(connection.WaitForEngine(1, 0)) << connection.GetStatus().message;
        EXPECT_EQ(connection.ConnectedGameVersion(), found);
        EXPECT_FALSE(connection.IsConnected()) << "the ping has closed it";
    }
    std::string reply;
    int code = 0;
    games.upper->Answer("dde: putv vrsn", "44");
    games.upper->Answer("dde: nonsense", "no such command", 1);
    ASSERT_TRUE(connection.Execute("dde: putv vrsn", reply, code));
    EXPECT_EQ(reply, "44");
    // Execute returns true because a reply came, while the engine's result code of 1 is passed on
    // as -1.
    ASSERT_TRUE(connection.Execute("dde: nonsense", reply, code));
    EXPECT_EQ(reply, "no such command");
    EXPECT_EQ(code, -1);
}

TEST(ConnectionC1C2Socket, FollowsAnEngineThatMoved) {
    TwoGames games(2, 1);
    C1C2SocketConnection connection(games.port, games.port + 1);
    AskFor(connection, 2);
    ASSERT_TRUE(connection.WaitForEngine(1, 0));

    // The two games change places.
    games.lower.reset();
    games.upper.reset();
    games.lower = StartGame(1, games.port);
    games.upper = StartGame(2, games.port + 1);
    std::string reply;
    int code = 5;
    // The port found earlier now serves game 1. Execute has to notice this before it sends the
    // script, and find game 2 one port higher.
    EXPECT_TRUE(connection.Execute("dde: putv 1", reply, code)) << connection.GetStatus().message;
    EXPECT_EQ(reply, "1");
    EXPECT_TRUE(games.lower->Requests().empty());

    // Game 1 still runs within the range but must not stand in for game 2.
    games.upper.reset();
    EXPECT_FALSE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(connection.GetStatus().message, "Creatures 2 is not serving its CAOS socket on ports " +
                                                  std::to_string(games.port) + " to " +
                                                  std::to_string(games.port + 1));
    EXPECT_TRUE(games.lower->Requests().empty());
}

TEST(ConnectionC1C2Socket, ASilentProgramOnAnotherPortCostsASecondOnce) {
    std::unique_ptr<FakeEngine> engine, silent;
    // Starts over until the silent engine gets the port right after the real one.
    while (!silent) {
        engine = StartGame(2);
        try {
            silent = std::make_unique<FakeEngine>(
                FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp, .port = engine->Port() + 1});
        } catch (const std::runtime_error&) {
            // The next port is taken.
        }
    }
    const auto timeToConnect = [&](C1C2SocketConnection& connection) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_TRUE(connection.Connect());
        return std::chrono::steady_clock::now() - start;
    };
    C1C2SocketConnection first(engine->Port(), engine->Port() + 1);
    EXPECT_LT(timeToConnect(first), std::chrono::milliseconds(2000));
    C1C2SocketConnection second(engine->Port(), engine->Port() + 1);
    // The second connection begins with the settings of the first, taken after that one had
    // connected, and its limit leaves no time to wait for the silent port again.
    second.SetSettings(first.GetSettings());
    EXPECT_LT(timeToConnect(second), std::chrono::milliseconds(500));
}

TEST(ConnectionC1C2Socket, AFixedPortIsTheOnlyOneAsked) {
    TwoGames games(1, 2);
    C1C2SocketConnection connection(games.port, games.port + 1);
    auto settings = connection.GetSettings();
    // Game 2 runs one port higher and within the range, but a fixed port rules out the search.
    settings.fixedPort = true;
    settings.port = games.port;
    settings.gameVersion = 2;
    connection.SetSettings(settings);
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message,
              "Port " + std::to_string(games.port) + " serves Creatures 1, not Creatures 2");

    // Now either game would do for Connect, which meets game 1.
    AskFor(connection, 0);
    ASSERT_TRUE(connection.Connect());
    games.lower.reset();
    games.lower = StartGame(2, games.port);
    std::string reply;
    int code = 0;
    // Having met game 1, the connection refuses game 2 on the same port, even though no particular
    // game was asked for.
    EXPECT_FALSE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(connection.GetStatus().message,
              "Port " + std::to_string(games.port) + " now serves Creatures 2");
}

TEST(ConnectionC1C2Socket, NoFaultOfAnEngineOutlastsTheTimeout) {
    const std::pair<Fault, const char*> cases[] = {
        {Fault::Stall, "No reply within 300 ms"},
        {Fault::Endless, ""}, // too long or too large, whichever comes first
        {Fault::CutShort, "The engine's reply was cut short"},
        {Fault::Garbage, "The reply is not an SFC-CAOS/1 reply"},
        {Fault::Die, "The engine closed the connection without replying"},
    };
    for (const auto& [fault, message] : cases) {
        const auto engine = StartGame(2);
        engine->AnswerWith("dde: putv 2", {.text = "a long reply", .fault = fault});
        C1C2SocketConnection connection(engine->Port(), engine->Port());
        AskFor(connection, 2, 300);
        // A connection that is kept would stay open after a good reply, so the last check shows
        // that the fault itself closes it.
        connection.SetKeepConnected(true);
        ASSERT_TRUE(connection.Connect());
        std::string reply;
        int code = 0;
        const auto start = std::chrono::steady_clock::now();
        EXPECT_FALSE(connection.Execute("dde: putv 2", reply, code));
        // An endless reply keeps sending data, so the limit must apply to the reply as a whole and
        // not start again with each read.
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(1000));
        EXPECT_EQ(code, -1);
        // An empty text in the table leaves the message unchecked.
        if (*message) {
            EXPECT_EQ(connection.GetStatus().message, message);
        }
        EXPECT_FALSE(connection.IsConnected());
    }
}
