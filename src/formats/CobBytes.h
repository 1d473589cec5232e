#pragma once

#include <string_view>

#include "formats/AppendBytes.h"
#include "formats/ByteReader.h"

// The pieces of which COB files are made.

// A NUL inside the text would move all that follows, so the text ends there.
inline void AppendNulText(std::vector<std::uint8_t>& bytes, const std::string& text) {
    AppendPart(bytes, std::string_view(text.c_str()));
    bytes.push_back(0);
}

inline void AppendCob2Block(std::vector<std::uint8_t>& bytes, std::uint32_t type,
                            const std::vector<std::uint8_t>& payload) {
    AppendU32LE(bytes, type);
    AppendU32LE(bytes, payload.size());
    AppendPart(bytes, payload);
}

struct Cob2Block {
    std::uint32_t type = 0;
    std::span<const std::uint8_t> payload;
};

constexpr std::size_t cob2BlockHeaderSize = 8;

// Reads a block whose header is there. False when its payload runs past the end of the file.
inline bool ReadCob2Block(ByteReader& reader, Cob2Block& block) {
    std::uint32_t size = 0;
    reader.ReadU32(block.type);
    reader.ReadU32(size);
    return reader.ReadBytes(size, block.payload);
}
