/*
 * Runs each script in a TCP conversation of its own. Connect only reports readiness; Execute opens
 * the socket through ConnectSocket, sends the script, reads the reply to its end and closes again.
 * The connected flag is therefore true only while a request is under way. A mutex lets one Execute
 * run at a time, as they share the socket and the status.
 */
#include "connection/SocketConnection.h"

#include <cstdlib>
#include <fstream>

namespace CreatureConnection {

namespace {

constexpr int defaultPort = 20001;

} // namespace

// Without HOME, a readable file or a leading number from 1 to 65535, the default applies: a file
// with 70000 gives 20001.
int DefaultSocketPort() {
    const char* home = std::getenv("HOME");
    if (!home) return defaultPort;
    std::ifstream file(std::string(home) + "/.orvaneengine/port");
    int port = 0;
    return file >> port && port >= 1 && port <= 65535 ? port : defaultPort;
}

SocketConnection::SocketConnection() : ConnectionBase(TcpSocket, "outs \"ping\"", Pauses::Jittered) {
    settings.port = DefaultSocketPort();
}

SocketConnection::~SocketConnection() {
    SocketConnection::Disconnect();
}

bool SocketConnection::Connect() {
    status.state = Idle;
    return true;
}

void SocketConnection::Disconnect() {
    if (!connected) return;
    socket.Close();
    connected = false;
    status.state = Idle;
}

bool SocketConnection::ConnectSocket(int port) {
    using Result = LocalSocket::ConnectResult;
    status.state = Connecting;
    status.message.clear();
    const std::string engine = "Creatures engine on port " + std::to_string(port);
    switch (socket.ConnectWithTimeout(port, ConnectTimeout())) {
    case Result::NoSocket:
        return FailToConnect("Failed to create socket");
    case Result::Refused:
        return FailToConnect("Failed to connect to " + engine);
    case Result::TimedOut:
        return FailToConnect("Timed out connecting to " + engine);
    case Result::WaitFailed:
        return FailToConnect("Failed waiting to connect to " + engine);
    case Result::Connected:
        break;
    }
    connected = true;
    status.state = Connected;
    return true;
}

bool SocketConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    // Held for the whole conversation. The time limits start only after it is taken, so waiting
    // for another thread does not use them up.
    const std::lock_guard lock(requestMutex);
    Disconnect();
    if (!ConnectSocket(settings.port)) return false;

    const Deadline deadline = DeadlineAfter(RequestTimeout());
    // With the prefix, the script outs "x" is sent as three lines: execute, outs "x" and rscr.
    const std::string request = (settings.prefixExecute ? "execute\n" : "") + script + "\nrscr";
    if (!socket.SendAll(request, deadline)) {
        Disconnect();
        return Fail("Failed to send script to engine");
    }
    using Result = LocalSocket::ReceiveResult;
    const Result result = socket.ReceiveToEnd(reply, deadline);
    Disconnect();
    if (result != Result::Complete)
        return Fail("Failed to receive response from engine", result == Result::TimedOut);
    resultCode = 0;
    RememberReply(reply);
    return true;
}

bool SocketConnection::EngineAnswers() {
    std::string reply;
    int resultCode = 0;
    // Any complete reply counts as an answer, whatever its text.
    return Execute("outs \"test\"", reply, resultCode) && resultCode == 0;
}

} // namespace CreatureConnection
