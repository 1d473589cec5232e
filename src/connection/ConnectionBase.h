#pragma once

#include <functional>
#include <string>

#include "connection/IConnection.h"

namespace CreatureConnection {

// Calls `attempt` until it succeeds, at most `attempts` times. Each pause is the current delay plus jitter();
// the delay doubles up to ten seconds.
bool RetryWithBackOff(int attempts, int initialDelayMs, const std::function<bool()>& attempt,
                      const std::function<int()>& jitter, const std::function<void(int)>& sleep);

// "Creatures 1", "Creatures 2", or "Creatures 1 or 2" for any other number.
const char* LegacyGameName(int game);

// Why the last request got no answer, or none that an engine gives.
std::string FailureOf(const IConnection& connection);

// While it lives, requests of a connection may take no longer than a ping.
class ShortTimeout {
public:
    explicit ShortTimeout(IConnection& connection);
    ~ShortTimeout();
    ShortTimeout(const ShortTimeout&) = delete;
    ShortTimeout& operator=(const ShortTimeout&) = delete;

private:
    IConnection& connection;
    const std::int32_t usualTimeoutMs;
    const std::int32_t usualConnectTimeoutMs;
};

// What all transports share. A transport writes Connect, Disconnect and Execute, and disconnects in its
// destructor.
class ConnectionBase : public IConnection {
public:
    bool IsConnected() const override { return connected; }
    bool Ping() override;
    bool WaitForEngine(int attempts, int initialDelayMs) override;
    ConnectionStatus GetStatus() const override { return status; }
    ConnectionSettings GetSettings() const override { return settings; }
    void SetSettings(const ConnectionSettings& newSettings) override;
    void SetTimeouts(std::int32_t requestMs, std::int32_t connectMs) override;
    std::int32_t MaxScriptSize() const override { return 0; }
    std::uint64_t LastReplySize() const override { return lastReplySize; }
    void SetKeepConnected(bool keep) override { settings.keepConnected = keep; }
    bool KeepConnected() const override { return settings.keepConnected; }
    std::int32_t ConnectedGameVersion() const override { return 0; }

protected:
    enum class Pauses { Exact, Jittered };
    ConnectionBase(Transport transport, const char* pingScript, Pauses pauses);

    int RequestTimeout() const; // milliseconds, never below 1
    int ConnectTimeout() const;

    // A ping that does not ask whether the transport is connected.
    bool PingEngine();
    // One attempt of WaitForEngine: connect and ping.
    virtual bool EngineAnswers();

    // Both store the reason and return false.
    bool Fail(const std::string& reason, bool mayStillRun = false);
    bool FailToConnect(const std::string& reason);
    void RememberReply(const std::string& reply);
    // After a request: only a connection that stood before it, and is to be kept, stays open.
    void CloseUnlessKept(bool wasConnected);

    ConnectionSettings settings;
    ConnectionStatus status;
    bool connected = false;
    std::uint64_t lastReplySize = 0;

private:
    const char* pingScript;
    Pauses pauses;
};

} // namespace CreatureConnection
