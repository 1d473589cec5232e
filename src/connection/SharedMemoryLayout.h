#pragma once

#include <cstdint>

namespace CreatureConnection {

// The start of the buffer that a C3-era engine shares under its game name; the texts follow it. Requests go
// in and replies come out at the same place.
struct SharedMemoryHeader {
    char magic[4];
    std::uint32_t processId;
    std::int32_t resultCode;
    std::uint32_t dataLength; // of the text, with its terminating zero
    std::uint32_t capacity;
    std::uint32_t reserved;
};
static_assert(sizeof(SharedMemoryHeader) == 24);

inline constexpr char sharedMemoryMagic[] = {'c', '2', 'e', '@'};

// What follows the game name in the names of an engine's shared objects.
inline constexpr char mutexSuffix[] = "_mutex";
inline constexpr char requestSuffix[] = "_request";
inline constexpr char resultSuffix[] = "_result";
inline constexpr char memorySuffix[] = "_mem";

} // namespace CreatureConnection
