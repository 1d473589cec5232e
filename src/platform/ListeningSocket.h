#pragma once

#include <cstdint>
#include <vector>

namespace platform {

// A socket that accepts TCP connections on a port of this machine. Its number is its own: a program that
// takes the port over later gets another one.
struct Listener {
    int port = 0;
    std::uint64_t socket = 0;
    unsigned user = 0;
};

// All that listen now, but for other users' (IsOwnUser); empty when the system does not tell.
std::vector<Listener> Listeners();

// Whether only other users listen on a port.
bool BelongsToOthers(int port);

// The number of the socket that listens on a port, or 0.
std::uint64_t ListeningSocket(int port);

} // namespace platform
