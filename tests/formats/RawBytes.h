/*
 * Turns numbers and texts into the raw bytes of test files, and builds whole PRAY chunks from
 * them. Strings serve as byte buffers, so pieces can be joined with + and may contain NULs.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include <zlib.h>

// Small pieces from which tests put files together by hand.

inline std::vector<std::uint8_t> Bytes(std::string_view text) {
    // A plain literal becomes a string_view that ends at its first NUL, so callers with NULs
    // inside pass a std::string of known length.
    return {text.begin(), text.end()};
}

inline std::string Text(const std::vector<std::uint8_t>& bytes) {
    return {bytes.begin(), bytes.end()};
}

// Lowest byte first, cut to the width: 1998 in two bytes is CE 07, and -1 in one byte is FF. The
// width must not exceed 4, as a shift by 32 is undefined.
inline std::string Number(std::uint32_t value, int width = 4) {
    std::string bytes;
    for (int i = 0; i < width; ++i)
        bytes += static_cast<char>(value >> 8 * i);
    return bytes;
}

// The length, then the text.
inline std::string Counted(std::string_view text) {
    return Number(static_cast<std::uint32_t>(text.size())).append(text);
}

inline std::string PrayHeader(std::string_view type, std::string name, std::uint32_t storedSize,
                              std::uint32_t contentSize, std::uint32_t flags) {
    // Fills a short name with NULs and cuts a long one, so the header has 144 bytes for a type of
    // four characters.
    name.resize(128);
    return std::string(type) + name + Number(storedSize) + Number(contentSize) + Number(flags);
}

inline std::string PlainChunk(std::string_view type, const std::string& name, std::string_view content) {
    const auto size = static_cast<std::uint32_t>(content.size());
    return PrayHeader(type, name, size, size, 0).append(content);
}

// A level other than the program's own, as another tool would choose it.
inline std::string Deflate(std::string_view content, int level = Z_BEST_SPEED) {
    // compress2 takes the room in length and leaves the used size there, to which the string is
    // then cut.
    uLongf length = compressBound(content.size());
    std::string packed(length, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &length,
              reinterpret_cast<const Bytef*>(content.data()), content.size(), level);
    packed.resize(length);
    return packed;
}

inline std::string PackedChunk(std::string_view type, const std::string& name, std::string_view content) {
    const std::string packed = Deflate(content);
    return PrayHeader(type, name, static_cast<std::uint32_t>(packed.size()),
                      static_cast<std::uint32_t>(content.size()), 1) +
           packed;
}
