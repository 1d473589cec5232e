/*
 * Holds the settings, status and time-outs that transports share, and builds pinging and waiting
 * on their Connect, Execute and Disconnect. WaitForEngine repeats EngineAnswers with growing
 * pauses; each attempt connects and then pings by running a small script under short time-outs.
 * The failure helpers return false, so a transport can store a reason and leave in one statement.
 */
#include "connection/ConnectionBase.h"

#include <chrono>
#include <random>
#include <thread>

#include "GameVersion.h"

namespace CreatureConnection {

namespace {

constexpr int defaultTimeoutMs = 5000;
constexpr int pingTimeoutMs = 1000;
constexpr int longestDelayMs = 10000;

// Spreads the attempts of several programs that wait for one engine.
int RandomJitter() {
    thread_local std::minstd_rand random{std::random_device{}()};
    return std::uniform_int_distribution<int>{-250, 249}(random);
}

int NoJitter() {
    return 0;
}

void SleepFor(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

} // namespace

bool RetryWithBackOff(int attempts, int initialDelayMs, const std::function<bool()>& attempt,
                      const std::function<int()>& jitter, const std::function<void(int)>& sleep) {
    // With 4 attempts from 3000 ms the pauses are 3000, 6000 and 10000 before jitter. Comparing
    // with half the limit before doubling also keeps the delay from overflowing. With no attempts
    // the result is false and nothing is called.
    int delay = initialDelayMs;
    for (int left = attempts; left > 0; --left) {
        if (attempt()) return true;
        if (left == 1) break;
        const int pause = delay + jitter();
        // Jitter can outweigh a short delay: 100 - 250 gives -150, and the next attempt follows at
        // once.
        if (pause > 0) sleep(pause);
        delay = delay < longestDelayMs / 2 ? delay * 2 : longestDelayMs;
    }
    return false;
}

const char* LegacyGameName(int game) {
    return game == 1 || game == 2 ? GameDisplayName(static_cast<GameVersion>(game)) : "Creatures 1 or 2";
}

std::string FailureOf(const IConnection& connection) {
    const auto reason = connection.GetStatus().message;
    return reason.empty() ? "The answer is not that of a game engine" : reason;
}

ShortTimeout::ShortTimeout(IConnection& connection)
    : connection(connection), usualTimeoutMs(connection.GetSettings().timeoutMs),
      usualConnectTimeoutMs(connection.GetSettings().connectTimeoutMs) {
    // The raw values were saved above, not the effective ones, so a 0 that stands for a default is
    // still 0 after the destructor.
    connection.SetTimeouts(pingTimeoutMs, pingTimeoutMs);
}

ShortTimeout::~ShortTimeout() {
    connection.SetTimeouts(usualTimeoutMs, usualConnectTimeoutMs);
}

ConnectionBase::ConnectionBase(Transport transport, const char* pingScript, Pauses pauses)
    : pingScript(pingScript), pauses(pauses) {
    status.transport = transport;
}

bool ConnectionBase::Ping() {
    // Execute may connect by itself, so without this test a ping could open a connection instead
    // of testing one.
    return connected && PingEngine();
}

bool ConnectionBase::PingEngine() {
    const ShortTimeout patience(*this);
    std::string reply;
    int resultCode = 0;
    return Execute(pingScript, reply, resultCode) && resultCode == 0;
}

bool ConnectionBase::WaitForEngine(int attempts, int initialDelayMs) {
    return RetryWithBackOff(
        attempts, initialDelayMs, [this] { return EngineAnswers(); },
        pauses == Pauses::Jittered ? RandomJitter : NoJitter, SleepFor);
}

bool ConnectionBase::EngineAnswers() {
    if (!Connect()) return false;
    if (Ping()) return true;
    // Without this the next Connect could find the transport still connected and keep an engine
    // that does not answer.
    Disconnect();
    return false;
}

void ConnectionBase::SetSettings(const ConnectionSettings& newSettings) {
    if (!connected) settings = newSettings;
}

// Works while connected, unlike SetSettings, because ShortTimeout changes the time-outs of a live
// connection.
void ConnectionBase::SetTimeouts(std::int32_t requestMs, std::int32_t connectMs) {
    settings.timeoutMs = requestMs;
    settings.connectTimeoutMs = connectMs;
}

int ConnectionBase::RequestTimeout() const {
    return settings.timeoutMs > 0 ? settings.timeoutMs : defaultTimeoutMs;
}

int ConnectionBase::ConnectTimeout() const {
    // An unset connect time-out follows the request time-out: 0 beside 2000 gives 2000, and two
    // zeros give 5000.
    return settings.connectTimeoutMs > 0 ? settings.connectTimeoutMs : RequestTimeout();
}

bool ConnectionBase::Fail(const std::string& reason, bool mayStillRun) {
    // Both fields are written each time, so no earlier mayStillRun outlasts a new failure.
    status.message = reason;
    status.mayStillRun = mayStillRun;
    return false;
}

bool ConnectionBase::FailToConnect(const std::string& reason) {
    status.state = ConnectFailed;
    return Fail(reason);
}

void ConnectionBase::RememberReply(const std::string& reply) {
    status.lastReply = reply;
    lastReplySize = reply.size();
}

void ConnectionBase::CloseUnlessKept(bool wasConnected) {
    if (!wasConnected || !settings.keepConnected) Disconnect();
}

} // namespace CreatureConnection
