#include "formats/ImagePixels.h"

#include <wx/image.h>
#include <wx/log.h>
#include <wx/mstream.h>

#include "app/Fail.h"

namespace CobImageCodec {

namespace {

// A packed byte gives at most 1032 bytes, and each of them eight pixels.
constexpr std::uint64_t mostPixelsPerByte = 1032 * 8;

// Before the toolkit claims memory and time for whatever size a damaged file names. A picture may be smaller
// than its entry in the file's table.
bool HasPlausibleSize(std::span<const std::uint8_t> png, const FramePlace& entry) {
    constexpr std::size_t width = 16;
    constexpr std::size_t height = 20;
    if (png.size() < height + 4) return false;
    const auto number = [&](std::size_t at) {
        return std::uint64_t{png[at]} << 24 | png[at + 1] << 16 | png[at + 2] << 8 | png[at + 3];
    };
    const auto [columns, rows] = std::pair(number(width), number(height));
    return columns <= entry.width && rows <= entry.height &&
           columns * rows <= std::min(largestDecodedPicture, png.size() * mostPixelsPerByte);
}

bool DecodePng(std::span<const std::uint8_t> bytes, const FramePlace& entry, RgbaImage& out) {
    if (!HasPlausibleSize(bytes, entry)) return false;
    const wxLogNull silent;
    wxMemoryInputStream stream(bytes.data(), bytes.size());
    wxImage image;
    if (!wxPNGHandler().LoadFile(&image, stream)) return false;
    out = FromToolkitImage(image);
    return true;
}

} // namespace

RgbaImage ExpandPixels(std::span<const std::uint8_t> pixels, std::int32_t width, std::int32_t height,
                       PixelFormat format, ZeroPixel zero) {
    RgbaImage out{width, height, std::vector<std::uint32_t>(pixels.size() / 2)};
    ByteReader reader(pixels);
    for (std::uint32_t& pixel : out.pixels) {
        reader.ReadU16(pixel);
        if (pixel != 0 || zero == ZeroPixel::Black) pixel = ExpandPixel(pixel, format);
    }
    return out;
}

RgbaImage FromToolkitImage(const wxImage& image) {
    RgbaImage out{image.GetWidth(), image.GetHeight(), {}};
    const std::uint8_t* colours = image.GetData();
    const std::uint8_t* alpha = image.GetAlpha();
    out.pixels.resize(static_cast<std::size_t>(out.width) * static_cast<std::size_t>(out.height));
    for (std::uint32_t& pixel : out.pixels) {
        pixel = PackPixel(colours[0], colours[1], colours[2]);
        if (alpha) pixel = (pixel & ~opaque) | std::uint32_t{*alpha++} << 24;
        colours += 3;
    }
    return out;
}

wxImage ToToolkitImage(const RgbaImage& image) {
    if (image.pixels.empty()) return {};
    wxImage out(image.width, image.height, false);
    out.SetAlpha();
    std::uint8_t* colours = out.GetData();
    std::uint8_t* alpha = out.GetAlpha();
    for (const std::uint32_t pixel : image.pixels) {
        for (const int shift : {0, 8, 16})
            *colours++ = static_cast<std::uint8_t>(pixel >> shift);
        *alpha++ = static_cast<std::uint8_t>(pixel >> 24);
    }
    return out;
}

bool DecodePngFrame(std::span<const std::uint8_t> file, std::size_t table, std::int32_t index,
                    std::int32_t count, const PngFrameErrors& errors, RgbaImage& out, wxString& error) {
    ByteReader reader(file);
    FramePlace frame;
    std::uint64_t end = file.size();
    if (!reader.Seek(table + frameEntrySize * static_cast<std::uint32_t>(index)) ||
        !ReadFrameEntry(reader, frame) || (index + 1 < count && !reader.ReadU32(end)))
        return Fail(error, errors.truncatedTable);
    if (frame.offset >= end || end > file.size()) return Fail(error, errors.pastEnd);
    return DecodePng(file.subspan(frame.offset, end - frame.offset), frame, out) ||
           Fail(error, errors.unreadable);
}

} // namespace CobImageCodec
