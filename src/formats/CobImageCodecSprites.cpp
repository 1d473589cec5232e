/*
 * Lists the frame sizes of S16, S32 and C16 sprite files held in memory and decodes single frames
 * of them to RGBA. Each public function puts its own ByteReader on the whole file and starts again
 * at the header, so the calls share no state and need no order. S16 pixels are one plain run of
 * 16-bit values, S32 frames go to DecodePngFrame, and C16 frames are unpacked line by line by
 * DecodeLine and DecodeRun. A failed check returns false through Fail with a message for the user.
 */
#include "app/Fail.h"
#include "formats/ImagePixels.h"

namespace CobImageCodec {

namespace {

// The four bytes of typeFlag and the two of frameCount; the frame table starts right behind them.
constexpr std::size_t headerSize = 6;

struct SpriteHeader {
    std::uint32_t typeFlag = 0;
    std::uint16_t frameCount = 0;

    bool Read(ByteReader& reader) { return reader.ReadU32(typeFlag) && reader.ReadU16(frameCount); }
    // The index is signed, so negative values are ruled out before it is compared with the count.
    bool HasFrame(std::int32_t index) const { return index >= 0 && index < frameCount; }
};

// Entries must lie back to back, as in S16 and S32. If the table is cut off, the sizes read so far
// stay in the list and the caller words the error.
bool ReadSizes(ByteReader& reader, std::uint16_t count, std::vector<FrameSize>& sizes) {
    for (; count > 0; --count) {
        FramePlace frame;
        if (!ReadFrameEntry(reader, frame)) return false;
        sizes.push_back({frame.width, frame.height});
    }
    return true;
}

bool ReadS32Header(ByteReader& reader, SpriteHeader& header, wxString& error) {
    if (!header.Read(reader)) return Fail(error, "S32 file too small for header");
    return header.typeFlag & pngFlag || Fail(error, "Not an S32 file (32-bit flag missing in typeFlag)");
}

bool CheckIsC16(const SpriteHeader& header, wxString& error) {
    return header.typeFlag & runLengthFlag ||
           Fail(error, "Not a C16 file (compressed flag missing in typeFlag)");
}

bool ReadC16Entry(ByteReader& reader, FramePlace& frame, wxString& error) {
    return ReadFrameEntry(reader, frame) || Fail(error, "C16 frame header truncated");
}

// An entry is followed by the places of all lines but the first.
bool SkipLinePlaces(ByteReader& reader, const FramePlace& frame, wxString& error) {
    // The skip is four bytes per line after the first: a frame of 3 lines skips 8 bytes. Heights
    // of 0 and 1 have nothing to skip, and testing them first keeps height - 1 from going below
    // zero.
    return frame.height <= 1 || reader.Skip(std::uint64_t{4} * (frame.height - 1)) ||
           Fail(error, "C16 line offset table truncated");
}

// The header holds the length of the run; its lowest bit says that pixels follow.
bool DecodeRun(ByteReader& reader, std::uint16_t header, std::uint32_t room, PixelFormat format,
               RgbaImage& out, wxString& error) {
    // A header of 7 is a run of 3 pixels that follow in the file; a header of 6 is 3 transparent
    // pixels with no data behind it.
    const std::uint32_t length = header >> 1;
    const bool isTransparent = !(header & 1);
    if (length > room)
        return Fail(error, isTransparent ? "C16 transparent run overflows scanline width"
                                         : "C16 pixel run overflows scanline width");
    if (isTransparent) {
        // The new pixels are value-initialised, which has to mean transparent for this to work.
        out.pixels.resize(out.pixels.size() + length);
        return true;
    }
    // One check covers the whole run, so the reads in the loop need none of their own.
    if (!reader.Has(2 * length)) return Fail(error, "C16 pixel run extends past EOF");
    for (std::uint32_t i = 0; i < length; ++i) {
        std::uint32_t pixel = 0;
        reader.ReadU16(pixel);
        out.pixels.push_back(ExpandPixel(pixel, format));
    }
    return true;
}

// Appends exactly one line to out. The line begins wherever out.pixels ended before, so lines have
// to be decoded from top to bottom.
bool DecodeLine(ByteReader& reader, std::uint32_t line, PixelFormat format, RgbaImage& out, wxString& error) {
    const auto width = static_cast<std::uint32_t>(out.width);
    const std::size_t start = out.pixels.size();
    for (;;) {
        std::uint16_t header = 0;
        if (!reader.ReadU16(header)) return Fail(error, "C16 RLE stream extends past EOF");
        const auto filled = static_cast<std::uint32_t>(out.pixels.size() - start);
        // Zero ends the line and must be caught before DecodeRun, which would take it for a
        // transparent run of length 0 and go on. A line that ends early is an error, not padded.
        if (header == 0)
            return filled == width || Fail(error, wxString::Format("C16 scanline %u filled %u of %u pixels",
                                                                   line, filled, width));
        // DecodeRun refuses runs longer than the room left, so filled never passes width and the
        // subtraction cannot wrap.
        if (!DecodeRun(reader, header, width - filled, format, out, error)) return false;
    }
}

} // namespace

bool ReadS16FrameSizes(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error) {
    sizes.clear();
    ByteReader reader(file);
    SpriteHeader header;
    if (!header.Read(reader)) return Fail(error, "S16 file too small for header");
    return ReadSizes(reader, header.frameCount, sizes) || Fail(error, "S16 frame table truncated");
}

bool DecodeS16Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error) {
    ByteReader reader(file);
    SpriteHeader header;
    if (!header.Read(reader)) return Fail(error, "S16 file too small for header");
    if (!header.HasFrame(index)) return Fail(error, "S16 frame index out of range");
    if (header.typeFlag > rgb565Flag)
        return Fail(error, wxString::Format("Unsupported S16 type flag: %u", header.typeFlag));

    FramePlace frame;
    // Entries have a fixed size here, so the wanted one is reached directly. HasFrame has already
    // refused negative indices, which the cast would turn into huge ones.
    if (!reader.Seek(headerSize + frameEntrySize * static_cast<std::size_t>(index)) ||
        !ReadFrameEntry(reader, frame))
        return Fail(error, "S16 frame table truncated");
    std::span<const std::uint8_t> pixels;
    if (!reader.Seek(frame.offset) || !reader.ReadBytes(2 * frame.PixelCount(), pixels))
        return Fail(error, "S16 pixel data extends past EOF");

    const PixelFormat format = FormatOf(header.typeFlag);
    // A frame without pixels is an error only in the 565 format; in the other it gives an empty
    // picture.
    if (pixels.empty() && format == PixelFormat::Rgb565) return Fail(error, "S16 frame has no pixels");
    out = ExpandPixels(pixels, frame.width, frame.height, format, ZeroPixel::Transparent);
    return true;
}

bool ReadS32FrameSizes(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error) {
    sizes.clear();
    ByteReader reader(file);
    SpriteHeader header;
    // ReadS32Header sets its own message, so the table message is kept to the right-hand side and
    // cannot replace it.
    return ReadS32Header(reader, header, error) &&
           (ReadSizes(reader, header.frameCount, sizes) || Fail(error, "S32 frame table truncated"));
}

bool DecodeS32Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error) {
    ByteReader reader(file);
    SpriteHeader header;
    if (!ReadS32Header(reader, header, error)) return false;
    if (!header.HasFrame(index)) return Fail(error, "S32 frame index out of range");

    constexpr PngFrameErrors errors{"S32 frame table truncated", "S32 PNG data extends past EOF",
                                    "S32 frame failed to decode as PNG"};
    return DecodePngFrame(file, headerSize, index, header.frameCount, errors, out, error);
}

bool ReadC16Header(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error) {
    sizes.clear();
    ByteReader reader(file);
    SpriteHeader header;
    if (!header.Read(reader)) return Fail(error, "C16 file too small for header");
    if (!CheckIsC16(header, error)) return false;
    // Line places sit between the entries, so ReadSizes cannot be used. Those of the last frame
    // must be complete as well.
    for (std::uint16_t count = header.frameCount; count > 0; --count) {
        FramePlace frame;
        if (!ReadC16Entry(reader, frame, error) || !SkipLinePlaces(reader, frame, error)) return false;
        sizes.push_back({frame.width, frame.height});
    }
    return true;
}

bool DecodeC16Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error) {
    if (index < 0) return Fail(error, "Negative C16 frame index");
    ByteReader reader(file);
    SpriteHeader header;
    if (!header.Read(reader)) return Fail(error, "C16 file too small");
    if (!CheckIsC16(header, error)) return false;
    if (!header.HasFrame(index)) return Fail(error, "C16 frame index out of range");

    FramePlace frame;
    if (!ReadC16Entry(reader, frame, error)) return false;
    // Entries vary in length with the frame height, so the table is walked from the start. For
    // index 2 this skips the lines of frame 0, reads entry 1, skips its lines and reads entry 2.
    for (; index > 0; --index)
        if (!SkipLinePlaces(reader, frame, error) || !ReadC16Entry(reader, frame, error)) return false;
    // Every line needs at least its two-byte end mark, so a height the file cannot hold is refused
    // before memory is reserved.
    if (!reader.Seek(frame.offset) || !reader.Has(std::uint64_t{2} * frame.height))
        return Fail(error, "C16 frame data extends past EOF");
    // The file size sets no useful limit on the width, since a two-byte header can stand for 32767
    // transparent pixels.
    if (frame.PixelCount() > largestPicture) return Fail(error, "C16 frame is too large to show");

    // Decoding goes into a local picture, so out stays as it was if a line fails.
    RgbaImage picture{frame.width, frame.height, {}};
    picture.pixels.reserve(frame.PixelCount());
    for (std::uint32_t line = 0; line < frame.height; ++line)
        if (!DecodeLine(reader, line, FormatOf(header.typeFlag), picture, error)) return false;
    out = std::move(picture);
    return true;
}

} // namespace CobImageCodec
