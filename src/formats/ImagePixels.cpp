/*
 * Converts pixels between the forms that the program uses: two-byte ones to 32 bits, and those to
 * a wxImage with separate colours and transparency. It also cuts one PNG frame out of a sprite
 * file, taking its place and size from the table and leaving the decoding to DecodePng.
 */
#include "formats/ImagePixels.h"

#include <wx/image.h>

#include "app/Fail.h"
#include "formats/PictureDecoder.h"

namespace CobImageCodec {

RgbaImage ExpandPixels(std::span<const std::uint8_t> pixels, std::int32_t width, std::int32_t height,
                       PixelFormat format, ZeroPixel zero) {
    RgbaImage out{width, height, std::vector<std::uint32_t>(pixels.size() / 2)};
    ByteReader reader(pixels);
    for (std::uint32_t& pixel : out.pixels) {
        reader.ReadU16(pixel);
        // ExpandPixel makes every pixel opaque, so a zero must stay untouched to remain
        // transparent.
        if (pixel != 0 || zero == ZeroPixel::Black) pixel = ExpandPixel(pixel, format);
    }
    return out;
}

wxImage ToToolkitImage(const RgbaImage& image) {
    if (image.pixels.empty()) return {};
    wxImage out(image.width, image.height, false);
    // Without this the image has no transparency bytes, and GetAlpha would give null.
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
    // After the frame's own entry the reader stands at the next one, whose first number is the
    // offset where this frame ends. The last frame keeps the file's size as its end.
    if (!reader.Seek(table + frameEntrySize * static_cast<std::uint32_t>(index)) ||
        !ReadFrameEntry(reader, frame) || (index + 1 < count && !reader.ReadU32(end)))
        return Fail(error, errors.truncatedTable);
    // Must come before the subtraction below, which would wrap if the end lay before the offset.
    if (frame.offset >= end || end > file.size()) return Fail(error, errors.pastEnd);
    return DecodePng(file.subspan(frame.offset, end - frame.offset), {frame.width, frame.height}, out) ||
           Fail(error, errors.unreadable);
}

} // namespace CobImageCodec
