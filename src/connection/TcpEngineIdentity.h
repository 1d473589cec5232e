#pragma once

#include <cstdint>
#include <string>

#include "GameVersion.h"
#include "connection/IConnection.h"

// Over TCP only a port leads to an engine, and another one may listen there by the next request. This knows
// the game that a connection belongs to, and follows it to another port.
class TcpEngineIdentity {
public:
    // What the engine calls its game; empty when it does not answer.
    const std::string& GameName(CreatureConnection::IConnection& connection);

    // Why a script for this game must not be sent; empty when it may. A new listener is asked for its game
    // first.
    std::string Refusal(CreatureConnection::IConnection& connection, GameVersion version);

    // Whether the engine that gave its name has gone, to be asked right after a request.
    bool HasDied(const CreatureConnection::IConnection& connection) const;

    void Forget() { *this = {}; }

private:
    std::string gameName;
    std::uint64_t listener = 0; // the socket on which the engine gave its name
};
