/*
 * Walks the blocks of a GIF up to its first picture and unpacks that picture into 32-bit pixels.
 * FindFirstPicture gathers the palette, the transparent index and the size in a GifPicture and
 * leaves a reader where the packed data begins. CountGifPixels stops there, so the size is known
 * before memory is taken for pixels. DecodeGif goes on: it joins the data blocks, turns their
 * codes into colour indices and puts the rows in their places. The palette is a view of the file's
 * bytes, which must outlive the GifPicture.
 */
#include "formats/GifPicture.h"

#include <optional>

#include "formats/ImagePixels.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

struct GifPicture {
    std::uint16_t width = 0;
    std::uint16_t height = 0;
    bool isInterlaced = false;
    Bytes colours;
    // While it is empty it equals no index, so ColourOf needs no separate test.
    std::optional<std::uint32_t> transparent; // a colour's index
    std::uint32_t codeSize = 0;
    // A copy of the reader, standing at the length of the first data block.
    ByteReader packed{{}};

    // One side is widened first: 65535 * 65535 does not fit the int that two short numbers would
    // be multiplied in.
    std::size_t PixelCount() const { return std::size_t{width} * height; }
};

bool ReadColours(ByteReader& reader, std::uint32_t flags, Bytes& colours) {
    // Bit 0x80 says that a table follows, and the lowest three bits give its size: 0 means 6 bytes
    // for 2 colours, 7 means 768 bytes for 256. Without a table the call succeeds and leaves
    // `colours` alone, so a picture without its own table keeps the screen's.
    return !(flags & 0x80) || reader.ReadBytes(std::uint64_t{6} << (flags & 7), colours);
}

// Blocks that begin with their length. The last one is empty.
bool ReadBlocks(ByteReader& reader, std::vector<std::uint8_t>& data) {
    std::uint32_t length = 0;
    Bytes block;
    while (reader.ReadU8(length) && reader.ReadBytes(length, block)) {
        // Data that stops before the empty block counts as damaged, even when the blocks before it
        // were complete.
        if (length == 0) return true;
        data.insert(data.end(), block.begin(), block.end());
    }
    return false;
}

bool ReadExtension(ByteReader& reader, GifPicture& picture) {
    constexpr std::uint32_t graphicControl = 0xF9;
    std::uint32_t kind = 0;
    std::vector<std::uint8_t> data;
    if (!reader.ReadU8(kind) || !ReadBlocks(reader, data)) return false;
    // The lowest bit of the first byte says whether the fourth one names a transparent colour.
    // Other extensions are read just to get past them.
    if (kind == graphicControl && data.size() >= 4 && data[0] & 1) picture.transparent = data[3];
    return true;
}

bool ReadPictureStart(ByteReader& reader, GifPicture& picture) {
    std::uint32_t flags = 0;
    // The four bytes passed over are the picture's place on the screen, which does not matter for
    // a picture taken by itself.
    if (!reader.Skip(4) || !reader.ReadU16(picture.width) || !reader.ReadU16(picture.height) ||
        !reader.ReadU8(flags) || !ReadColours(reader, flags, picture.colours) ||
        !reader.ReadU8(picture.codeSize))
        return false;
    picture.isInterlaced = flags & 0x40;
    picture.packed = reader;
    // With at most 8 bits a colour's index fits the single byte that UnpackPixels stores for it.
    return picture.codeSize >= 1 && picture.codeSize <= 8;
}

bool FindFirstPicture(Bytes file, GifPicture& picture) {
    constexpr std::size_t screenFlags = 10;
    constexpr std::uint32_t extension = 0x21, start = 0x2C, end = 0x3B;
    ByteReader reader(file, screenFlags);
    std::uint32_t flags = 0, block = 0;
    // The two bytes between the flags and the colours must be passed, or the table would be read
    // from the wrong place.
    if (!reader.ReadU8(flags) || !reader.Skip(2) || !ReadColours(reader, flags, picture.colours))
        return false;
    // A byte that begins neither an extension nor a picture is passed over by itself. Reaching the
    // end mark or the end of the file means that there is no picture.
    while (reader.ReadU8(block) && block != end) {
        if (block == start) return ReadPictureStart(reader, picture);
        if (block == extension && !ReadExtension(reader, picture)) return false;
    }
    return false;
}

// Codes of a changing number of bits, the lowest bit first.
class CodeReader {
public:
    explicit CodeReader(Bytes bytes) : reader(bytes) {}

    bool Read(std::uint32_t width, std::uint32_t& code) {
        // Bytes go in above the bits left over from the last code. For a width of 9, the bytes
        // 0x04 and 0x03 make 0x304: the code is 260, and 7 bits with the value 1 stay for the next
        // call. At most 11 + 8 bits are held, which fit in 32.
        for (std::uint32_t byte = 0; count < width; count += 8) {
            if (!reader.ReadU8(byte)) return false;
            bits |= byte << count;
        }
        code = bits & ((1u << width) - 1);
        bits >>= width;
        count -= width;
        return true;
    }

private:
    ByteReader reader;
    std::uint32_t bits = 0;
    std::uint32_t count = 0;
};

// A code is a colour, or a run of pixels that stands in the picture already: each code adds the run before
// it, longer by one pixel. A picture that ends early is filled with the first colour.
bool UnpackPixels(Bytes packed, std::uint32_t codeSize, std::size_t count,
                  std::vector<std::uint8_t>& pixels) {
    // Places are indices, since `pixels` may move in memory as it grows.
    struct Run {
        std::size_t start = 0, length = 0;
    };
    constexpr std::uint32_t mostBits = 12;
    // With a code size of 8, the codes 0 to 255 are colours, 256 clears the runs, 257 ends the
    // data and 258 is the first run.
    const std::uint32_t clear = 1u << codeSize, end = clear + 1, firstRun = clear + 2;
    std::vector<Run> runs;
    Run last;
    std::uint32_t width = codeSize + 1, code = 0;
    CodeReader reader(packed);
    while (pixels.size() < count && reader.Read(width, code) && code != end) {
        if (code == clear) {
            runs.clear();
            last = {};
            width = codeSize + 1;
            continue;
        }
        // The run before is longer by the pixel that this code is about to write right behind it.
        // It must be added before the code is looked up, since the code may name this very run.
        // Once the 4096 codes are used up, no runs are added until the next clear code.
        if (last.length > 0 && firstRun + runs.size() < 1u << mostBits)
            runs.push_back({last.start, last.length + 1});
        if (code >= firstRun + runs.size()) return false;
        const Run run = code < clear ? Run{0, 1} : runs[code - firstRun];
        last = {pixels.size(), run.length};
        // Copying goes pixel by pixel because a run may reach into what it is writing. With a code
        // size of 2, the codes 1 and 6 give the pixel 1, then run 6 from place 0 with length 2:
        // its second pixel is the one just copied, and the result is 1, 1, 1.
        if (code < clear)
            pixels.push_back(static_cast<std::uint8_t>(code));
        else
            for (std::size_t i = 0; i < run.length; ++i)
                pixels.push_back(pixels[run.start + i]);
        // Codes widen as soon as the next number would need another bit: from 3 bits to 4 when the
        // next one is 8.
        if (firstRun + runs.size() == 1u << width && width < mostBits) ++width;
    }
    // Also cuts off what a last run wrote past the picture, so that DecodeGif finds exactly
    // `count` indices.
    pixels.resize(count);
    return true;
}

// Interlaced pictures hold every eighth row first, then those between.
std::vector<std::size_t> RowOrder(const GifPicture& picture) {
    struct Pass {
        std::size_t first, step;
    };
    // For ten rows the interlaced passes give 0, 8, then 4, then 2, 6, then 1, 3, 5, 7, 9: each
    // row once, in the order in which the file stores them.
    constexpr Pass plain[] = {{0, 1}}, interlaced[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    std::vector<std::size_t> rows;
    for (const Pass pass : picture.isInterlaced ? std::span<const Pass>(interlaced) : plain)
        for (std::size_t row = pass.first; row < picture.height; row += pass.step)
            rows.push_back(row);
    return rows;
}

std::uint32_t ColourOf(const GifPicture& picture, std::uint8_t index) {
    if (index == picture.transparent) return 0;
    const std::size_t at = std::size_t{3} * index;
    // An index past the end of the table, or a picture without one, gives opaque black.
    if (at + 3 > picture.colours.size()) return CobImageCodec::opaque;
    return CobImageCodec::PackPixel(picture.colours[at], picture.colours[at + 1], picture.colours[at + 2]);
}

} // namespace

std::uint64_t CountGifPixels(Bytes file) {
    GifPicture picture;
    return FindFirstPicture(file, picture) ? picture.PixelCount() : 0;
}

bool DecodeGif(Bytes file, RgbaImage& out) {
    GifPicture picture;
    std::vector<std::uint8_t> packed, indices;
    if (!FindFirstPicture(file, picture) || !ReadBlocks(picture.packed, packed) ||
        !UnpackPixels(packed, picture.codeSize, picture.PixelCount(), indices))
        return false;
    // Set after the last step that can fail, so a damaged file leaves `out` as it was.
    out = {picture.width, picture.height, std::vector<std::uint32_t>(indices.size())};
    auto index = indices.begin();
    for (const std::size_t row : RowOrder(picture))
        for (std::size_t column = 0; column < picture.width; ++column)
            out.pixels[row * picture.width + column] = ColourOf(picture, *index++);
    return true;
}
