#pragma once

#include <cstdint>
#include <string>

#include "GameVersion.h"
#include "connection/IConnection.h"

// Over TCP only a port leads to an engine, and another one may listen there by the next request. This knows
// the game that a connection belongs to.
class TcpEngineIdentity {
public:
    // What the engine calls its game; empty when it does not answer.
    const std::string& GameName(CreatureConnection::IConnection& connection);

    // Whether a script may be sent. A new listener on the port is asked for its game first.
    bool IsGame(CreatureConnection::IConnection& connection, GameVersion version);

    void Forget() { *this = {}; }

private:
    bool MeetNewListener(CreatureConnection::IConnection& connection);

    std::string gameName;
    std::uint64_t listener = 0; // the socket on which the engine gave its name
};
