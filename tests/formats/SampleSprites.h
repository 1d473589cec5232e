/*
 * Builds small sprite and background files in several formats. Each has a header, a table of
 * eight-byte frame entries and then the frames, either as 16-bit pixels or as PNG pictures. The
 * offsets in the tables are counted by hand, so a change to a header or to the number of frames
 * must change them as well.
 */
#pragma once

#include <wx/image.h>
#include <wx/mstream.h>

#include "formats/RawBytes.h"

inline std::string Pixels(std::initializer_list<std::uint32_t> values) {
    std::string bytes;
    for (const std::uint32_t value : values)
        bytes += Number(value, 2);
    return bytes;
}

inline std::string FrameEntry(std::size_t offset, std::uint32_t width, std::uint32_t height) {
    return Number(static_cast<std::uint32_t>(offset)) + Number(width, 2) + Number(height, 2);
}

// A picture of one colour.
inline std::string Png(int width, int height, int red, int alpha = 255) {
    wxImage image(width, height);
    image.SetRGB(wxRect(0, 0, width, height), static_cast<unsigned char>(red), 0, 0);
    // An opaque picture gets no alpha channel at all, so readers meet both kinds of PNG.
    if (alpha != 255) {
        image.InitAlpha();
        std::fill_n(image.GetAlpha(), width * height, static_cast<unsigned char>(alpha));
    }
    wxMemoryOutputStream stream;
    wxPNGHandler().SaveFile(&image, stream, false);
    std::string bytes(stream.GetSize(), '\0');
    stream.CopyTo(bytes.data(), bytes.size());
    return bytes;
}

// Two frames: 2 x 1 and 1 x 1.
inline std::string S16Sprite(std::uint32_t typeFlag = 1) {
    // The header has 6 bytes and the two entries 16, so the first frame starts at 22. Its two
    // pixels take 4 bytes, which puts the second at 26.
    return Number(typeFlag) + Number(2, 2) + FrameEntry(22, 2, 1) + FrameEntry(26, 1, 1) +
           Pixels({0, 0x8000, 0x7FFF});
}

// One frame of 3 x 2 pixels.
inline std::string C16Sprite(const std::string& lines) {
    // 18 is 6 for the header, 8 for the entry and 4 for the number 0xBAD. That is 2989, far behind
    // the end of the 32 bytes which c16Lines gives, so it is of no use for finding a line.
    return Number(3) + Number(1, 2) + FrameEntry(18, 3, 2) + Number(0xBAD) + lines;
}
// A run starts with its length times two, plus 1 if colours follow; 0 ends the line. The first
// line is one clear pixel and two coloured ones, of which the first has the colour 0, and the
// second line is three clear pixels.
inline const std::string c16Lines = Pixels({1 << 1, 2 << 1 | 1, 0, 0xF800, 0, 3 << 1, 0});

// Frames of 2 x 1 and 1 x 1 pixels.
inline std::string S32Sprite() {
    const std::string first = Png(2, 1, 200);
    return Number(5) + Number(2, 2) + FrameEntry(22, 2, 1) + FrameEntry(22 + first.size(), 1, 1) + first +
           Png(1, 1, 100, 50);
}

// Two columns of tiles, each with two rows. The last column is narrower.
inline std::string BlkBackground() {
    // All offsets are 0, so the pixels have to be found by their order, column by column: 2 + 2 +
    // 1 + 1 make the six values.
    return Number(1) + Number(2, 2) + Number(2, 2) + Number(4, 2) + FrameEntry(0, 2, 1) +
           FrameEntry(0, 2, 1) + FrameEntry(0, 1, 1) + FrameEntry(0, 1, 1) +
           Pixels({0x0000, 0x0001, 0x0002, 0x0003, 0x0004, 0x0005});
}

inline std::string PngBackground() {
    const std::string first = Png(1, 2, 200);
    // The second picture has one row, although its entry says two.
    return Number(4) + Number(1, 2) + Number(2, 2) + Number(2, 2) + FrameEntry(26, 1, 2) +
           FrameEntry(26 + first.size(), 1, 2) + first + Png(1, 1, 100);
}
