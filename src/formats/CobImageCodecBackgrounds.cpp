/*
 * Reads BLK backgrounds: a header, a table with an entry for each tile, then the tiles' pixels.
 * The public functions begin with ReadBlkHeader, which leaves the reader at the table, where
 * ReadBlkTileTable has to start. Files with the PNG flag take a path of their own that works on
 * the whole file and does not use the computed places. Failures return false with a text in
 * `error`.
 */
#include "app/Fail.h"
#include "formats/ImagePixels.h"

namespace CobImageCodec {

namespace {

// One field of four bytes and three of two.
constexpr std::size_t headerSize = 10;

struct BlkHeader {
    std::uint32_t typeFlag = 0;
    std::uint16_t tilesWide = 0;
    std::uint16_t tilesTall = 0;
    std::uint16_t numTiles = 0;
};

// Of its 16-bit pixels.
std::uint64_t StoredSize(const FramePlace& tile) {
    // A tile of 128 by 128 takes 32768 bytes.
    return 2 * tile.PixelCount();
}

// Takes the reader by value, so seeking here does not move the caller's, and one reader can serve
// all tiles.
bool DecodePixels(ByteReader reader, const FramePlace& tile, PixelFormat format, RgbaImage& out) {
    std::span<const std::uint8_t> pixels;
    if (!reader.Seek(tile.offset) || !reader.ReadBytes(StoredSize(tile), pixels)) return false;
    out = ExpandPixels(pixels, tile.width, tile.height, format, ZeroPixel::Black);
    return true;
}

// What reaches over the right or lower edge is cut off.
void Draw(const RgbaImage& tile, std::int32_t x, std::int32_t y, RgbaImage& picture) {
    // A tile 130 wide at x 128 in a picture 256 wide gives 128 columns. A tile smaller than its
    // cell leaves the rest of the cell as it was.
    const std::int32_t columns = std::min(tile.width, picture.width - x);
    const std::int32_t rows = std::min(tile.height, picture.height - y);
    for (std::int32_t row = 0; row < rows; ++row)
        std::copy_n(tile.pixels.begin() + std::ptrdiff_t{row} * tile.width, columns,
                    picture.pixels.begin() + std::ptrdiff_t{y + row} * picture.width + x);
}

bool ReadBlkHeader(ByteReader& reader, BlkHeader& header, wxString& error) {
    // One check covers the four reads below, whose results are therefore not looked at.
    if (!reader.Has(headerSize)) return Fail(error, "BLK file too small for header");
    reader.ReadU32(header.typeFlag);
    reader.ReadU16(header.tilesWide);
    reader.ReadU16(header.tilesTall);
    reader.ReadU16(header.numTiles);
    // DecodeBlkComposite relies on this when it takes the last tile of the table and divides by
    // tilesTall.
    if (header.numTiles == 0) return Fail(error, "BLK has zero tiles");
    // Two 16-bit numbers multiplied fit into 32 unsigned bits, even 65535 times 65535.
    const std::uint32_t gridSize = std::uint32_t{header.tilesWide} * header.tilesTall;
    return header.numTiles == gridSize ||
           Fail(error, wxString::Format("BLK numTiles (%u) doesn't match tilesWide*tilesTall (%u)",
                                        header.numTiles, gridSize));
}

// Where the 16-bit pixels of each tile stand. The table follows the header.
bool ReadBlkTileTable(ByteReader& reader, std::uint16_t numTiles, std::vector<FramePlace>& tiles,
                      wxString& error) {
    if (!reader.Has(numTiles * frameEntrySize)) return Fail(error, "BLK tile header truncated");
    tiles.resize(numTiles);
    // The offsets in the table are no use: the tiles follow it one after the other.
    std::uint64_t offset = headerSize + numTiles * frameEntrySize;
    for (FramePlace& tile : tiles) {
        ReadFrameEntry(reader, tile);
        // Replaces what came from the entry, so it has to follow the read. The size just read then
        // moves the offset on to the next tile. In 64 bits the sum cannot overflow, even with
        // 65535 tiles of the largest size.
        tile.offset = offset;
        offset += StoredSize(tile);
    }
    return true;
}

bool DecodeBlkPngTile(std::span<const std::uint8_t> file, std::int32_t index, std::uint16_t numTiles,
                      RgbaImage& out, wxString& error) {
    constexpr PngFrameErrors errors{"BLK tile header truncated", "BLK tile PNG data extends past EOF",
                                    "BLK tile failed to decode as PNG"};
    return DecodePngFrame(file, headerSize, index, numTiles, errors, out, error);
}

} // namespace

bool ReadBlkLayout(std::span<const std::uint8_t> file, std::int32_t& tilesWide, std::int32_t& tilesTall,
                   std::vector<FrameSize>& sizes, wxString& error) {
    sizes.clear();
    ByteReader reader(file);
    BlkHeader header;
    std::vector<FramePlace> tiles;
    if (!ReadBlkHeader(reader, header, error) || !ReadBlkTileTable(reader, header.numTiles, tiles, error))
        return false;
    // Set only once header and table are good. After a failure both numbers keep their old values,
    // while `sizes` is empty.
    tilesWide = header.tilesWide;
    tilesTall = header.tilesTall;
    for (const FramePlace& tile : tiles)
        sizes.push_back({tile.width, tile.height});
    return true;
}

bool DecodeBlkTile(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error) {
    ByteReader reader(file);
    BlkHeader header;
    if (!ReadBlkHeader(reader, header, error)) return false;
    if (index < 0 || index >= header.numTiles) return Fail(error, "BLK tile index out of range");
    if (header.typeFlag & pngFlag) return DecodeBlkPngTile(file, index, header.numTiles, out, error);

    std::vector<FramePlace> tiles;
    // The last message is for pixels alone: when the table fails, its own message stays.
    return ReadBlkTileTable(reader, header.numTiles, tiles, error) &&
           (DecodePixels(reader, tiles[index], FormatOf(header.typeFlag), out) ||
            Fail(error, "BLK tile pixel data extends past EOF"));
}

bool DecodeBlkComposite(std::span<const std::uint8_t> file, RgbaImage& out, wxString& error) {
    ByteReader reader(file);
    BlkHeader header;
    if (!ReadBlkHeader(reader, header, error)) return false;
    // The first tile's size is taken for every cell of the grid.
    FramePlace first;
    if (!ReadFrameEntry(reader, first)) return Fail(error, "BLK tile header truncated");
    if (first.width == 0 || first.height == 0) return Fail(error, "BLK first tile has zero dimension");

    const std::uint64_t width = std::uint64_t{first.width} * header.tilesWide;
    const std::uint64_t height = std::uint64_t{first.height} * header.tilesTall;
    // Each side is a product of two 16-bit numbers, so even the largest area still fits into 64
    // bits. The check comes before the sides are narrowed and memory is taken.
    if (width * height > largestPicture) return Fail(error, "BLK is too large to show as one image");

    const bool isPng = header.typeFlag & pngFlag;
    std::vector<FramePlace> tiles;
    if (!isPng) {
        // The first entry has been read already, so the reader must go back to the start of the
        // table.
        reader.Seek(headerSize);
        if (!ReadBlkTileTable(reader, header.numTiles, tiles, error)) return false;
        // The tiles follow one another without gaps, so if the last one ends inside the file, they
        // all do. That is why the loop below can ignore the result of DecodePixels.
        if (tiles.back().offset + StoredSize(tiles.back()) > file.size())
            return Fail(error, "BLK tile pixels extend past EOF");
    }

    RgbaImage picture{static_cast<std::int32_t>(width), static_cast<std::int32_t>(height), {}};
    RgbaImage tile;
    for (std::int32_t i = 0; i < header.numTiles; ++i) {
        if (isPng && !DecodeBlkPngTile(file, i, header.numTiles, tile, error)) return false;
        if (!isPng) DecodePixels(reader, tiles[i], FormatOf(header.typeFlag), tile);
        // Only now, as most damaged files fail at their first tile.
        if (i == 0) picture.pixels.resize(width * height);
        // Tiles run down each column: with 4 in a column, tile 6 goes to column 6 / 4 = 1 and row
        // 6 % 4 = 2, both counted from 0.
        Draw(tile, i / header.tilesTall * first.width, i % header.tilesTall * first.height, picture);
    }
    // The caller's picture is replaced only when every tile has been drawn; a failure on the way
    // leaves it untouched.
    out = std::move(picture);
    return true;
}

} // namespace CobImageCodec
