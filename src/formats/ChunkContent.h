#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

// The bytes of a chunk, with their packed form as far as it is known. New bytes have none yet: the old one
// never gets into a file in their place.
class ChunkContent {
public:
    using Bytes = std::vector<std::uint8_t>;

    ChunkContent() = default;
    ChunkContent(Bytes bytes) : bytes(std::move(bytes)) {}
    ChunkContent(std::initializer_list<std::uint8_t> bytes) : bytes(bytes) {}
    ChunkContent(Bytes bytes, Bytes packed) : bytes(std::move(bytes)), packed(std::move(packed)) {}

    operator const Bytes&() const { return bytes; }
    bool empty() const { return bytes.empty(); }
    std::size_t size() const { return bytes.size(); }
    const std::uint8_t* data() const { return bytes.data(); }
    std::uint8_t operator[](std::size_t place) const { return bytes[place]; }
    auto begin() const { return bytes.begin(); }
    auto end() const { return bytes.end(); }
    bool operator==(const ChunkContent& other) const { return bytes == other.bytes; }

    const Bytes& Packed() const { return packed; } // empty: not known
    void SetPacked(Bytes form) { packed = std::move(form); }

private:
    Bytes bytes;
    Bytes packed;
};
