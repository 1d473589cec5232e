#pragma once

#include <memory>

#include "connection/ConnectionBase.h"

namespace CreatureConnection {

struct InvokeResult;

// Creatures 1 and 2 through the automation server that the game registers. Every call to the server runs on a
// worker thread of the connection, so that a hanging game costs the caller no more than its time-out.
class OLEConnection : public ConnectionBase {
public:
    class Worker; // OLEWorker.h

    OLEConnection();
    ~OLEConnection() override;

    bool Connect() override;
    void Disconnect() override;
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override;
    std::int32_t ConnectedGameVersion() const override { return connectedGameVersion; }

private:
    bool TakeResult(const InvokeResult& result, std::string& reply, int& resultCode);

    std::shared_ptr<Worker> worker;
    std::int32_t connectedGameVersion = 0;
};

} // namespace CreatureConnection
