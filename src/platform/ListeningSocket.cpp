#include "platform/ListeningSocket.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>

namespace platform {

namespace {

// One line a socket: number, local address with its port in hexadecimal, remote address, state, queues,
// timer, retransmissions, user, time-out and the socket's own number.
std::uint64_t FindInTable(const char* table, int port) {
    const std::string listening = "0A";
    std::ifstream file(table);
    std::string line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        std::istringstream fields(line);
        std::string number, local, remote, state, skipped;
        std::uint64_t socket = 0;
        fields >> number >> local >> remote >> state >> skipped >> skipped >> skipped >> skipped >> skipped >>
            socket;
        const auto colon = local.rfind(':');
        if (!fields || state != listening || colon == std::string::npos) continue;
        if (std::strtol(local.c_str() + colon + 1, nullptr, 16) == port) return socket;
    }
    return 0;
}

} // namespace

std::uint64_t ListeningSocket(int port) {
    const auto socket = FindInTable("/proc/net/tcp", port);
    return socket != 0 ? socket : FindInTable("/proc/net/tcp6", port);
}

} // namespace platform
