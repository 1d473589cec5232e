#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

// The bytes of a chunk, with their packed form as far as it is known. New bytes have none yet: the old one
// never gets into a file in their place. Copies share both, since the files of an agent can be large.
class ChunkContent {
public:
    using Bytes = std::vector<std::uint8_t>;

    ChunkContent() = default;
    ChunkContent(Bytes bytes) : bytes(Share(std::move(bytes))) {}
    ChunkContent(std::initializer_list<std::uint8_t> bytes) : bytes(Share(bytes)) {}
    ChunkContent(Bytes bytes, Bytes packed)
        : bytes(Share(std::move(bytes))), packed(Share(std::move(packed))) {}

    operator const Bytes&() const { return Get(bytes); }
    bool empty() const { return Get(bytes).empty(); }
    std::size_t size() const { return Get(bytes).size(); }
    const std::uint8_t* data() const { return Get(bytes).data(); }
    std::uint8_t operator[](std::size_t place) const { return Get(bytes)[place]; }
    auto begin() const { return Get(bytes).begin(); }
    auto end() const { return Get(bytes).end(); }
    bool operator==(const ChunkContent& other) const {
        return bytes == other.bytes || Get(bytes) == Get(other.bytes);
    }

    const Bytes& Packed() const { return Get(packed); } // empty: not known
    void SetPacked(Bytes form) { packed = Share(std::move(form)); }

private:
    using Shared = std::shared_ptr<const Bytes>; // null: no bytes

    static Shared Share(Bytes bytes) { return std::make_shared<const Bytes>(std::move(bytes)); }
    static const Bytes& Get(const Shared& shared) {
        static const Bytes none;
        return shared ? *shared : none;
    }

    Shared bytes;
    Shared packed;
};
