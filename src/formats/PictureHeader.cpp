/*
 * Tells a picture's format and number of pixels from its header without decoding it.
 * ReadPictureHeader compares the file's first bytes with the table `formats` and calls the
 * counting function of the entry that matches. Sizes come from the file as they stand, so the
 * functions multiply them in 64 bits.
 */
#include "formats/PictureHeader.h"

#include <cstdlib>
#include <string_view>

#include "formats/ByteReader.h"
#include "formats/GifPicture.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

bool StartsWith(Bytes file, std::string_view magic) {
    // The length is compared first, since `equal` reads as many bytes of the file as the magic
    // has.
    return file.size() >= magic.size() &&
           std::equal(magic.begin(), magic.end(), file.begin(), [](char character, std::uint8_t byte) {
               // A char may be signed: 0x89 would then be -119 and differ from the byte 137.
               return static_cast<std::uint8_t>(character) == byte;
           });
}

// PNG and JPEG have the highest byte first.
std::uint64_t ReadBackwards(ByteReader& reader, int width) {
    std::uint64_t number = 0;
    // The bytes 00 00 01 2C give 300. If the file ends early, the number is made of the bytes that
    // were there.
    for (std::uint32_t byte = 0; width > 0 && reader.ReadU8(byte); --width)
        number = number << 8 | byte;
    return number;
}

std::uint64_t CountPngPixels(Bytes file) {
    constexpr std::size_t sizes = 16;
    ByteReader reader(file, sizes);
    // Read in a statement of its own, because C++ does not fix which side of a product is
    // evaluated first.
    const std::uint64_t width = ReadBackwards(reader, 4);
    return width * ReadBackwards(reader, 4);
}

// The picture's size stands in the first of the segments that begin a frame.
std::uint64_t CountJpegPixels(Bytes file) {
    ByteReader reader(file, 2);
    std::uint32_t marker = 0;
    while (reader.ReadU8(marker)) {
        while (marker == 0xFF && reader.ReadU8(marker)) {
        }
        // The three exceptions lie in the range of the frame markers but begin other segments,
        // which hold no size.
        const bool isFrame =
            marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        const std::uint64_t length = ReadBackwards(reader, 2);
        if (isFrame) {
            reader.Skip(1);
            const std::uint64_t height = ReadBackwards(reader, 2);
            return height * ReadBackwards(reader, 2);
        }
        // The length counts its own two bytes, so one of 16 leaves 14 to pass. Below 2 the
        // subtraction would wrap.
        if (length < 2 || !reader.Skip(length - 2)) return 0;
    }
    return 0;
}

// The oldest header has short numbers. Rows from the top count as negative; a width must not.
std::uint64_t CountBmpPixels(Bytes file) {
    constexpr std::size_t headerSize = 14;
    constexpr std::uint32_t oldest = 12;
    ByteReader reader(file, headerSize);
    std::uint32_t size = 0;
    std::int32_t width = 0, height = 0;
    reader.ReadU32(size);
    if (size == oldest) {
        reader.ReadU16(width);
        reader.ReadU16(height);
    } else {
        reader.ReadU32(width);
        reader.ReadU32(height);
    }
    // The height is widened before `abs`, since the lowest 32-bit number has no positive
    // counterpart in 32 bits.
    return width < 0 ? 0 : static_cast<std::uint64_t>(width * std::abs(std::int64_t{height}));
}

constexpr struct {
    std::string_view magic;
    wxBitmapType type;
    std::uint64_t (*countPixels)(Bytes file);
} formats[] = {
    {"\x89PNG", wxBITMAP_TYPE_PNG, CountPngPixels},
    {"\xFF\xD8", wxBITMAP_TYPE_JPEG, CountJpegPixels},
    {"GIF8", wxBITMAP_TYPE_GIF, CountGifPixels},
    {"BM", wxBITMAP_TYPE_BMP, CountBmpPixels},
};

} // namespace

PictureHeader ReadPictureHeader(Bytes file) {
    for (const auto& format : formats)
        if (StartsWith(file, format.magic)) return {format.type, format.countPixels(file)};
    // An unknown format gives the invalid type, while a known one with a damaged header keeps its
    // type and may have 0 pixels.
    return {};
}
