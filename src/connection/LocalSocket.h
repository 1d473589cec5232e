#pragma once

#include <chrono>
#include <string>

namespace CreatureConnection {

using Deadline = std::chrono::steady_clock::time_point;
Deadline DeadlineAfter(int milliseconds);

// A TCP connection to a port of this machine, but to no other user's program. No operation waits past its
// deadline.
class LocalSocket {
public:
    enum class ConnectResult { Connected, NoSocket, Refused, TimedOut, WaitFailed };
    enum class ReceiveResult { Complete, TimedOut, Failed, TooLarge };

    // More than any engine answers; bounds the memory that a peer can claim.
    static constexpr std::size_t maxReplySize = 64 * 1024 * 1024;

    LocalSocket() = default;
    ~LocalSocket() { Close(); }
    LocalSocket(const LocalSocket&) = delete;
    LocalSocket& operator=(const LocalSocket&) = delete;

    ConnectResult ConnectWithTimeout(int port, int timeoutMs);
    bool SendAll(const std::string& bytes, Deadline deadline);
    // Reads until the peer closes. After a failure `reply` holds what came until then. The time in which an
    // engine has answered earlier requests of this program comes on top.
    ReceiveResult ReceiveToEnd(std::string& reply, Deadline deadline);
    void Close();

private:
    int descriptor = -1;
    int port = 0;
    std::chrono::steady_clock::time_point start; // of the request
};

} // namespace CreatureConnection
