/*
 * Maps a transport number to a newly made connection object, which the caller owns.
 */
#include "connection/ConnectionFactory.h"

#include "connection/C1C2SocketConnection.h"
#include "connection/OLEConnection.h"
#include "connection/SharedMemoryConnection.h"
#include "connection/SocketConnection.h"

namespace CreatureConnection {

std::unique_ptr<IConnection> CreateConnection(int transport) {
    switch (transport) {
    case NoTransport:
    case SharedMemory:
        return std::make_unique<SharedMemoryConnection>();
    case OleAutomation:
        return std::make_unique<OLEConnection>();
    case SfcSocket:
        return std::make_unique<C1C2SocketConnection>();
    // Numbers without a case of their own end here, so the caller never gets a null pointer.
    default:
        return std::make_unique<SocketConnection>();
    }
}

} // namespace CreatureConnection
