#pragma once

#include "formats/ByteReader.h"
#include "formats/CobImageCodec.h"

class wxImage;

// What the picture formats share.
namespace CobImageCodec {

// No game has pictures of more pixels. A damaged file may claim any number.
constexpr std::uint64_t largestPicture = 1 << 27;
// While it decodes a file of another format, the system needs several times the memory of the picture.
constexpr std::uint64_t largestDecodedPicture = largestPicture / 4;

constexpr std::uint32_t opaque = 0xFF000000;

constexpr std::uint32_t PackPixel(std::uint32_t red, std::uint32_t green, std::uint32_t blue) {
    return opaque | blue << 16 | green << 8 | red;
}

constexpr std::uint32_t WithAlpha(std::uint32_t pixel, std::uint32_t alpha) {
    return (pixel & ~opaque) | alpha << 24;
}

enum class PixelFormat { Rgb555, Rgb565 };

// Spreads the bits of each colour over its whole range.
constexpr std::uint32_t ExpandPixel(std::uint32_t value, PixelFormat format) {
    const auto five = [](std::uint32_t bits) { return (bits & 31) << 3 | (bits & 31) >> 2; };
    const auto six = [](std::uint32_t bits) { return (bits & 63) << 2 | (bits & 63) >> 4; };
    if (format == PixelFormat::Rgb565) return PackPixel(five(value >> 11), six(value >> 5), five(value));
    return PackPixel(five(value >> 10), five(value >> 5), five(value));
}

// Two bytes for each pixel, as many as width and height ask for.
enum class ZeroPixel { Transparent, Black };
RgbaImage ExpandPixels(std::span<const std::uint8_t> pixels, std::int32_t width, std::int32_t height,
                       PixelFormat format, ZeroPixel zero);

// The first number of sprite and background files.
constexpr std::uint32_t rgb565Flag = 1;
constexpr std::uint32_t runLengthFlag = 2;
constexpr std::uint32_t pngFlag = 4;
constexpr PixelFormat FormatOf(std::uint32_t typeFlag) {
    return typeFlag & rgb565Flag ? PixelFormat::Rgb565 : PixelFormat::Rgb555;
}

constexpr std::size_t frameEntrySize = 8;
inline bool ReadFrameEntry(ByteReader& reader, FramePlace& frame) {
    return reader.Has(frameEntrySize) && reader.ReadU32(frame.offset) && reader.ReadU16(frame.width) &&
           reader.ReadU16(frame.height);
}

wxImage ToToolkitImage(const RgbaImage& image); // with its transparency

// One of `count` frames, each a PNG that reaches to the next one's offset in the table or to the end of the
// file.
struct PngFrameErrors {
    const char* truncatedTable;
    const char* pastEnd;
    const char* unreadable;
};
bool DecodePngFrame(std::span<const std::uint8_t> file, std::size_t table, std::int32_t index,
                    std::int32_t count, const PngFrameErrors& errors, RgbaImage& out, wxString& error);

} // namespace CobImageCodec
