/*
 * Appends numbers, lowest byte first, and whole ranges of bytes to a growing vector.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// Writes the little-endian values that ByteReader reads.

inline void AppendU16LE(std::vector<std::uint8_t>& bytes, std::size_t value) {
    // The cast keeps the lowest 8 bits: 0x1234 gives 34 12, and higher bits are dropped.
    for (int shift = 0; shift < 16; shift += 8)
        bytes.push_back(static_cast<std::uint8_t>(value >> shift));
}

inline void AppendU32LE(std::vector<std::uint8_t>& bytes, std::size_t value) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<std::uint8_t>(value >> shift));
}

// The part must not be the target vector itself.
void AppendPart(std::vector<std::uint8_t>& bytes, const auto& part) {
    bytes.insert(bytes.end(), part.begin(), part.end());
}
