#pragma once

#include <mutex>

#include "connection/ConnectionBase.h"
#include "connection/LocalSocket.h"

namespace CreatureConnection {

// The port that the native engine writes into its port file in the user's home folder, else 20001.
int DefaultSocketPort();

// An engine that listens on a TCP port: one TCP conversation for each request. The result code is always 0,
// an engine's error arrives as reply text.
class SocketConnection : public ConnectionBase {
public:
    SocketConnection();
    ~SocketConnection() override;

    bool Connect() override;
    void Disconnect() override;
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override;
    bool Ping() override { return PingEngine(); }

private:
    bool EngineAnswers() override;
    bool ConnectSocket(int port);

    LocalSocket socket;
    std::mutex requestMutex;
};

} // namespace CreatureConnection
