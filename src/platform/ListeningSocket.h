#pragma once

#include <cstdint>

namespace platform {

// A number for the socket that listens on a TCP port of this machine now; a program that takes the port over
// later gets another one. 0 when nothing listens or the system does not tell.
std::uint64_t ListeningSocket(int port);

} // namespace platform
