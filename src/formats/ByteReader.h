#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Reads little-endian values from bytes that somebody else owns. A read that does not fit returns false and
// leaves the position and the target as they were.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::uint8_t> bytes, std::size_t position = 0)
        : bytes(bytes), position(std::min(position, bytes.size())) {}

    std::size_t Size() const { return bytes.size(); }
    std::size_t Position() const { return position; }
    std::size_t Remaining() const { return bytes.size() - position; }
    bool Has(std::uint64_t count) const { return count <= Remaining(); }

    bool Seek(std::uint64_t target) {
        if (target > bytes.size()) return false;
        position = static_cast<std::size_t>(target);
        return true;
    }
    bool Skip(std::uint64_t count) { return Has(count) && Seek(position + count); }

    // The target may be any number or enumeration that is wide enough.
    bool ReadU8(auto& value) { return ReadNumber(1, value); }
    bool ReadU16(auto& value) { return ReadNumber(2, value); }
    bool ReadU32(auto& value) { return ReadNumber(4, value); }

    bool ReadBytes(std::uint64_t count, std::span<const std::uint8_t>& part) {
        if (!Has(count)) return false;
        part = bytes.subspan(position, static_cast<std::size_t>(count));
        position += part.size();
        return true;
    }
    bool ReadBytes(std::uint64_t count, std::vector<std::uint8_t>& copy) {
        std::span<const std::uint8_t> part;
        if (!ReadBytes(count, part)) return false;
        copy.assign(part.begin(), part.end());
        return true;
    }
    bool ReadText(std::uint64_t count, std::string& text) {
        std::span<const std::uint8_t> part;
        if (!ReadBytes(count, part)) return false;
        text.assign(reinterpret_cast<const char*>(part.data()), part.size());
        return true;
    }
    // Up to the next NUL byte, which is taken but not part of the text. False when none follows.
    bool ReadNulText(std::string& text) {
        const auto rest = bytes.subspan(position);
        const auto end = std::find(rest.begin(), rest.end(), 0);
        return end != rest.end() && ReadText(static_cast<std::size_t>(end - rest.begin()), text) && Skip(1);
    }

private:
    template <typename Value>
    bool ReadNumber(std::size_t width, Value& value) {
        if (!Has(width)) return false;
        std::uint32_t number = 0;
        for (std::size_t i = 0; i < width; ++i)
            number |= std::uint32_t{bytes[position + i]} << 8 * i;
        value = static_cast<Value>(number);
        position += width;
        return true;
    }

    std::span<const std::uint8_t> bytes;
    std::size_t position;
};
