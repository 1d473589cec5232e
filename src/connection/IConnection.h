#pragma once

#include <cstdint>
#include <string>

namespace CreatureConnection {

// The ways to reach an engine, by the numbers that a status reports.
enum Transport : int { NoTransport = 0, TcpSocket = 1, SharedMemory = 2, OleAutomation = 3, SfcSocket = 4 };

enum ConnectionState : int { Idle = 0, Connecting = 1, Connected = 2, ConnectFailed = 3 };

struct ConnectionSettings {
    std::int32_t port = 20001;
    bool fixedPort = false;                     // the game is met at `port` and nowhere else
    std::string serverName = "Docking Station"; // game name that the engine's shared objects carry
    bool autoDetectGame = true;                 // also try the other known game names
    std::string engineDirectory;                // shared memory: only the engine that runs in this folder
    std::int32_t timeoutMs = 5000;              // one request; below 1 means 5000
    std::int32_t connectTimeoutMs = 2000;       // connecting; below 1 means as long as one request
    bool keepConnected = false;                 // stay connected after a request
    // The last request to a game: one time-out for all that it waits for, also for other requests, and a busy
    // engine that has not taken it by then finds it later.
    bool isLastWord = false;
    bool prefixExecute = false;   // put "execute\n" in front of every script; GameConnection does it itself
    std::int32_t gameVersion = 0; // 1 or 2: only that game; else Creatures 2, then Creatures 1
};

struct ConnectionStatus {
    std::int32_t state = Idle;
    std::int32_t transport = NoTransport;
    std::string message;      // why the last operation failed
    bool mayStillRun = false; // the engine got the last request, but its time ran out
    std::string lastReply;    // of the last request that was answered
};

// One conversation with a running engine. It belongs to one thread at a time and never throws for a failure
// of the engine: operations return false and leave the reason in the status.
class IConnection {
public:
    virtual ~IConnection() = default;

    virtual bool Connect() = 0;
    virtual void Disconnect() = 0;
    virtual bool IsConnected() const = 0;
    // Runs one 8-bit CAOS text. True when the engine answered; a result code other than 0 is the engine's
    // error.
    virtual bool Execute(const std::string& script, std::string& reply, int& resultCode) = 0;
    // A trivial request that may take one second.
    virtual bool Ping() = 0;
    // Connects and pings until the engine answers, with pauses that double up to ten seconds.
    virtual bool WaitForEngine(int attempts, int initialDelayMs) = 0;
    virtual ConnectionStatus GetStatus() const = 0;
    virtual ConnectionSettings GetSettings() const = 0;
    // Ignored while connected.
    virtual void SetSettings(const ConnectionSettings& settings) = 0;
    // These may change while connected.
    virtual void SetTimeouts(std::int32_t requestMs, std::int32_t connectMs) = 0;
    // The largest request in bytes; 0 when no limit is known.
    virtual std::int32_t MaxScriptSize() const = 0;
    virtual std::uint64_t LastReplySize() const = 0;
    virtual void SetKeepConnected(bool keep) = 0;
    virtual bool KeepConnected() const = 0;
    // 1 or 2 when a Creatures 1 or Creatures 2 engine was reached, else 0.
    virtual std::int32_t ConnectedGameVersion() const = 0;
};

} // namespace CreatureConnection
