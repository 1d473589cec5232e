#pragma once

#include <mutex>

#include "connection/ConnectionBase.h"
#include "connection/SfcProtocol.h"

namespace CreatureConnection {

// A Creatures 1 or 2 engine over SFC-CAOS/1. Connected means that the engine's port has been found, which the
// settings then name; when the engine has moved, or serves the other game now, it is searched again once.
class C1C2SocketConnection : public ConnectionBase {
public:
    explicit C1C2SocketConnection(int firstPort = firstEnginePort, int lastPort = lastEnginePort);

    bool Connect() override;
    void Disconnect() override;
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override;
    bool Ping() override;
    void SetSettings(const ConnectionSettings& newSettings) override;
    std::int32_t ConnectedGameVersion() const override { return engineGame; }

private:
    struct Answer {
        SfcExchange exchange;
        bool good = false; // `reply` holds a well-formed one
        SfcReply reply;
    };

    bool FindEngine();
    bool AskPort(int port, int wantedGame);
    bool SearchPorts(int wantedGame);
    bool UseEngine(int port, int game);
    Answer Send(const std::string& script) const;
    bool TakeAnswer(const SfcReply& answer, std::string& reply, int& resultCode);

    const int firstPort;
    const int lastPort;
    int enginePort = 0; // 0: none remembered
    int engineGame = 0;
    std::recursive_mutex requestMutex;
};

} // namespace CreatureConnection
