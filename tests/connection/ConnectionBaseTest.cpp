/*
 * Tests the retry loop, the ping and the handling of settings that connections share, without any
 * engine. RetryWithBackOff gets lambdas that count attempts and record pauses, so no time passes.
 * For the rest, a small subclass counts its connects and notes the timeout in force during a
 * request.
 */
#include "connection/ConnectionBase.h"

using namespace CreatureConnection;

namespace {

// Connects and pings as often as told; every request fails after that.
class ShakyConnection : public ConnectionBase {
public:
    ShakyConnection() : ConnectionBase(SharedMemory, "ping", Pauses::Exact) {}
    bool Connect() override {
        ++connects;
        return connected = true;
    }
    void Disconnect() override { connected = false; }
    bool Execute(const std::string&, std::string&, int& code) override {
        timeoutOfPing = settings.timeoutMs;
        // A failed ping still returns true and shows its failure in the code alone, so the caller
        // has to look at both.
        code = goodPings-- > 0 ? 0 : 5;
        return true;
    }
    int connects = 0;
    int goodPings = 0;
    int timeoutOfPing = 0;
};

} // namespace

TEST(ConnectionBase, PausesDoubleUpToTenSeconds) {
    struct Case {
        int attempts, delay;
        std::vector<int> pauses;
    };
    // Pauses lie between attempts, so 5 attempts have 4: 4000, 8000, then 16000 cut to 10000, and
    // 10000 again. A delay of 0 gives no pauses at all.
    const Case cases[] = {
        {0, 500, {}},
        {1, 500, {}},
        {3, 500, {500, 1000}},
        {5, 4000, {4000, 8000, 10000, 10000}},
        {3, 6000, {6000, 10000}},
        {3, 0, {}},
    };
    for (const auto& [attempts, delay, expected] : cases) {
        int tried = 0;
        std::vector<int> pauses;
        const bool answered = RetryWithBackOff(
            attempts, delay, [&] { return ++tried, false; }, [] { return 0; },
            [&](int pause) { pauses.push_back(pause); });
        EXPECT_FALSE(answered);
        EXPECT_EQ(tried, attempts);
        EXPECT_EQ(pauses, expected);
    }
}

TEST(ConnectionBase, PausesNeedNotBeAndAttemptsEndWithSuccess) {
    int tried = 0;
    std::vector<int> pauses;
    // The third attempt succeeds, so two pauses come up. The -200 is added to each, and the
    // callback is not called for a pause of zero or less.
    EXPECT_TRUE(RetryWithBackOff(
        9, 100, [&] { return ++tried == 3; }, [] { return -200; },
        [&](int pause) { pauses.push_back(pause); }));
    EXPECT_EQ(tried, 3);
    EXPECT_TRUE(pauses.empty()) << "100 - 200 and 200 - 200 leave nothing to wait for";
}

TEST(ConnectionBase, PingIsShortAndLeavesTheTimeoutAlone) {
    ShakyConnection connection;
    EXPECT_FALSE(connection.Ping()) << "not connected";
    // The value is still 0, so no request was made.
    EXPECT_EQ(connection.timeoutOfPing, 0);

    connection.goodPings = 1;
    EXPECT_TRUE(connection.WaitForEngine(1, 0));
    // The ping runs with a timeout of 1000, and the 5000 of the settings is back afterwards.
    EXPECT_EQ(connection.timeoutOfPing, 1000);
    EXPECT_EQ(connection.GetSettings().timeoutMs, 5000);

    connection.Disconnect();
    EXPECT_FALSE(connection.WaitForEngine(2, 0));
    // One connect came from the first wait and two from the second, as each failed ping closes the
    // connection before the next attempt.
    EXPECT_EQ(connection.connects, 3);
    EXPECT_FALSE(connection.IsConnected());
}

TEST(ConnectionBase, SettingsStandWhileConnected) {
    ShakyConnection connection;
    auto settings = connection.GetSettings();
    settings.port = 7;
    connection.Connect();
    connection.SetSettings(settings);
    // The new settings are ignored while connected, so the default port remains.
    EXPECT_EQ(connection.GetSettings().port, 20001);
    connection.Disconnect();
    connection.SetSettings(settings);
    EXPECT_EQ(connection.GetSettings().port, 7);
}
