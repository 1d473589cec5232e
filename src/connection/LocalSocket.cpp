/*
 * Carries one request to an engine on a loopback port and reads its reply, with a deadline for
 * each step. A caller connects, sends, then receives; the sockets are non-blocking, so the waiting
 * is done in poll. The peer ends a reply by closing the connection. All sockets of the program
 * share a table of the last answer from each port, from which a receiver learns how much longer it
 * may wait.
 */
#include "connection/LocalSocket.h"

#include <algorithm>
#include <cerrno>
#include <map>
#include <mutex>
#include <vector>

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "platform/ListeningSocket.h"

namespace CreatureConnection {

namespace {

using Clock = std::chrono::steady_clock;

// Requests that come so close together may be taken in another order.
constexpr std::chrono::milliseconds sameMoment{50};

// An engine answers one request after another, whichever connection they come from, so that a slow one keeps
// the later ones waiting.
struct Answer {
    Clock::time_point requestStart;
    Clock::time_point end;
};
std::mutex answersLock;
std::map<int, Answer> lastAnswers; // by port

void NoteAnswer(int port, Clock::time_point requestStart) {
    const std::lock_guard hold(answersLock);
    lastAnswers[port] = {requestStart, Clock::now()};
}

// How long the engine was busy with requests before this one, as far as their answers have shown.
Clock::duration TimeForOthers(int port, Clock::time_point requestStart) {
    const std::lock_guard hold(answersLock);
    // A port without an answer gets an empty entry here, whose end lies at the clock's epoch and
    // therefore adds no time.
    const Answer& last = lastAnswers[port];
    // For a request started at 1000 ms, an answer to one started at 1030 that ended at 3000 gives
    // 2000 ms. Had that one started at 1100, it would count as later and give nothing.
    const bool isOfOthers = last.requestStart <= requestStart + sameMoment && last.end > requestStart;
    return isOfOthers ? last.end - requestStart : Clock::duration();
}

enum class Readiness { Ready, TimedOut, Failed };

Readiness WaitUntilReady(int descriptor, short events, Deadline deadline) {
    while (true) {
        // Rounded up, so that a remaining 0.4 ms is still waited for instead of counting as a
        // time-out. An interrupted poll comes back here and gets only the time that is left.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now());
        if (left.count() <= 0) return Readiness::TimedOut;
        pollfd waiting{descriptor, events, 0};
        const int ready = poll(&waiting, 1, static_cast<int>(left.count()));
        // Errors and hang-ups also count as ready; the call that follows reports them.
        if (ready > 0) return Readiness::Ready;
        if (ready < 0 && errno != EINTR) return Readiness::Failed;
    }
}

bool MayTryAgain() {
    return errno == EINTR || errno == EAGAIN;
}

int PendingError(int descriptor) {
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &error, &size) == 0 ? error : errno;
}

LocalSocket::ConnectResult ConnectToPort(int descriptor, int port, Deadline deadline) {
    using Result = LocalSocket::ConnectResult;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (connect(descriptor, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return Result::Connected;
    // A non-blocking connect normally ends with EINPROGRESS, and an interrupted one also goes on
    // by itself. Both are finished by waiting until the socket is writable.
    if (errno != EINPROGRESS && errno != EINTR) return Result::Refused;

    switch (WaitUntilReady(descriptor, POLLOUT, deadline)) {
    case Readiness::TimedOut:
        return Result::TimedOut;
    case Readiness::Failed:
        return Result::WaitFailed;
    case Readiness::Ready:
        break;
    }
    // A socket becomes writable after a failed attempt too; only its pending error tells the two
    // apart.
    return PendingError(descriptor) == 0 ? Result::Connected : Result::Refused;
}

} // namespace

Deadline DeadlineAfter(int milliseconds) {
    return Clock::now() + std::chrono::milliseconds(milliseconds);
}

LocalSocket::ConnectResult LocalSocket::ConnectWithTimeout(int port, int timeoutMs) {
    Close();
    if (platform::BelongsToOthers(port)) return ConnectResult::Refused;
    const Deadline deadline = DeadlineAfter(timeoutMs);
    descriptor = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (descriptor < 0) return ConnectResult::NoSocket;
    const ConnectResult result = ConnectToPort(descriptor, port, deadline);
    if (result != ConnectResult::Connected) Close();
    this->port = port;
    // Taken after connecting, so that the time for others is measured from when the request can be
    // sent.
    start = Clock::now();
    return result;
}

bool LocalSocket::SendAll(const std::string& bytes, Deadline deadline) {
    std::size_t sent = 0;
    while (sent < bytes.size()) {
        // The deadline covers the whole text, however many pieces it takes. After a failure, part
        // of it may already have been sent.
        if (WaitUntilReady(descriptor, POLLOUT, deadline) != Readiness::Ready) return false;
        // Without MSG_NOSIGNAL a peer that has gone would end the program.
        const auto count = send(descriptor, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count > 0)
            sent += static_cast<std::size_t>(count);
        else if (count == 0 || !MayTryAgain())
            return false;
    }
    return true;
}

LocalSocket::ReceiveResult LocalSocket::ReceiveToEnd(std::string& reply, Deadline deadline) {
    reply.clear();
    std::vector<char> buffer(65536);
    while (true) {
        const auto timeForOthers = TimeForOthers(port, start);
        const Readiness readiness = WaitUntilReady(descriptor, POLLIN, deadline + timeForOthers);
        // Another connection's answer may have come in during the wait. With a deadline 5 s after
        // the start and such an answer ending at 4 s, the wait goes on until 9 s. It ends once the
        // allowance has stopped growing.
        if (readiness == Readiness::TimedOut && TimeForOthers(port, start) > timeForOthers) continue;
        if (readiness == Readiness::TimedOut) return ReceiveResult::TimedOut;
        if (readiness == Readiness::Failed) return ReceiveResult::Failed;
        const auto count = recv(descriptor, buffer.data(), buffer.size(), 0);
        if (count == 0) {
            // Only a complete reply is noted; a request that timed out gives others no extra time.
            NoteAnswer(port, start);
            return ReceiveResult::Complete;
        }
        if (count < 0) {
            if (MayTryAgain()) continue;
            return ReceiveResult::Failed;
        }
        reply.append(buffer.data(), static_cast<std::size_t>(count));
        // Checked after appending, so the text may exceed the limit by up to one buffer.
        if (reply.size() > maxReplySize) return ReceiveResult::TooLarge;
    }
}

void LocalSocket::Close() {
    if (descriptor >= 0) close(descriptor);
    // The reset makes a second Close harmless; otherwise it could close a descriptor that has been
    // reused.
    descriptor = -1;
}

} // namespace CreatureConnection
