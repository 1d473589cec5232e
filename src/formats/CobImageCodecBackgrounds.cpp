#include "app/Fail.h"
#include "formats/ImagePixels.h"

namespace CobImageCodec {

namespace {

constexpr std::size_t headerSize = 10;

// Of its 16-bit pixels.
std::uint64_t StoredSize(const FramePlace& tile) {
    return 2 * tile.PixelCount();
}

bool DecodePixels(ByteReader reader, const FramePlace& tile, PixelFormat format, RgbaImage& out) {
    std::span<const std::uint8_t> pixels;
    if (!reader.Seek(tile.offset) || !reader.ReadBytes(StoredSize(tile), pixels)) return false;
    out = ExpandPixels(pixels, tile.width, tile.height, format, ZeroPixel::Black);
    return true;
}

// What reaches over the right or lower edge is cut off.
void Draw(const RgbaImage& tile, std::int32_t x, std::int32_t y, RgbaImage& picture) {
    const std::int32_t columns = std::min(tile.width, picture.width - x);
    const std::int32_t rows = std::min(tile.height, picture.height - y);
    for (std::int32_t row = 0; row < rows; ++row)
        std::copy_n(tile.pixels.begin() + std::ptrdiff_t{row} * tile.width, columns,
                    picture.pixels.begin() + std::ptrdiff_t{y + row} * picture.width + x);
}

} // namespace

bool ReadBlkHeader(const std::uint8_t* data, std::size_t size, std::uint32_t& typeFlag,
                   std::uint16_t& tilesWide, std::uint16_t& tilesTall, std::uint16_t& numTiles,
                   wxString& error) {
    ByteReader reader({data, size});
    if (!reader.Has(headerSize)) return Fail(error, "BLK file too small for header");
    reader.ReadU32(typeFlag);
    reader.ReadU16(tilesWide);
    reader.ReadU16(tilesTall);
    reader.ReadU16(numTiles);
    if (numTiles == 0) return Fail(error, "BLK has zero tiles");
    const std::uint32_t gridSize = std::uint32_t{tilesWide} * tilesTall;
    return numTiles == gridSize ||
           Fail(error, wxString::Format("BLK numTiles (%u) doesn't match tilesWide*tilesTall (%u)", numTiles,
                                        gridSize));
}

bool ReadBlkLayout(const std::uint8_t* data, std::size_t size, std::int32_t& tilesWide,
                   std::int32_t& tilesTall, std::vector<FrameSize>& sizes, wxString& error) {
    sizes.clear();
    std::uint32_t typeFlag = 0;
    std::uint16_t columns = 0, rows = 0, numTiles = 0;
    std::vector<FramePlace> tiles;
    if (!ReadBlkHeader(data, size, typeFlag, columns, rows, numTiles, error) ||
        !ReadBlkTileTable(data, size, numTiles, tiles, error))
        return false;
    tilesWide = columns;
    tilesTall = rows;
    for (const FramePlace& tile : tiles)
        sizes.push_back({tile.width, tile.height});
    return true;
}

bool ReadBlkTileTable(const std::uint8_t* data, std::size_t size, std::uint16_t numTiles,
                      std::vector<FramePlace>& tiles, wxString& error) {
    ByteReader reader({data, size}, headerSize);
    if (!reader.Has(numTiles * frameEntrySize)) return Fail(error, "BLK tile header truncated");
    tiles.resize(numTiles);
    // The offsets in the table are no use: the tiles follow it one after the other.
    std::uint64_t offset = headerSize + numTiles * frameEntrySize;
    for (FramePlace& tile : tiles) {
        ReadFrameEntry(reader, tile);
        tile.offset = offset;
        offset += StoredSize(tile);
    }
    return true;
}

bool DecodeBlkTile(const std::uint8_t* data, std::size_t size, std::int32_t index, RgbaImage& out,
                   wxString& error) {
    std::uint32_t typeFlag = 0;
    std::uint16_t tilesWide = 0, tilesTall = 0, numTiles = 0;
    if (!ReadBlkHeader(data, size, typeFlag, tilesWide, tilesTall, numTiles, error)) return false;
    if (index < 0 || index >= numTiles) return Fail(error, "BLK tile index out of range");
    if (typeFlag & pngFlag) return DecodeBlkPngTile(data, size, index, numTiles, out, error);

    std::vector<FramePlace> tiles;
    return ReadBlkTileTable(data, size, numTiles, tiles, error) &&
           (DecodePixels(ByteReader({data, size}), tiles[index], FormatOf(typeFlag), out) ||
            Fail(error, "BLK tile pixel data extends past EOF"));
}

bool DecodeBlkPngTile(const std::uint8_t* data, std::size_t size, std::int32_t index, std::uint16_t numTiles,
                      RgbaImage& out, wxString& error) {
    constexpr PngFrameErrors errors{"BLK tile header truncated", "BLK tile PNG data extends past EOF",
                                    "BLK tile failed to decode as PNG"};
    return DecodePngFrame({data, size}, headerSize, index, numTiles, errors, out, error);
}

bool DecodeBlkComposite(const std::uint8_t* data, std::size_t size, RgbaImage& out, wxString& error) {
    std::uint32_t typeFlag = 0;
    std::uint16_t tilesWide = 0, tilesTall = 0, numTiles = 0;
    if (!ReadBlkHeader(data, size, typeFlag, tilesWide, tilesTall, numTiles, error)) return false;
    ByteReader reader({data, size}, headerSize);
    FramePlace first;
    if (!ReadFrameEntry(reader, first)) return Fail(error, "BLK tile header truncated");
    if (first.width == 0 || first.height == 0) return Fail(error, "BLK first tile has zero dimension");

    const std::uint64_t width = std::uint64_t{first.width} * tilesWide;
    const std::uint64_t height = std::uint64_t{first.height} * tilesTall;
    if (width * height > largestPicture) return Fail(error, "BLK is too large to show as one image");

    const bool isPng = typeFlag & pngFlag;
    std::vector<FramePlace> tiles;
    if (!isPng) {
        if (!ReadBlkTileTable(data, size, numTiles, tiles, error)) return false;
        if (tiles.back().offset + StoredSize(tiles.back()) > size)
            return Fail(error, "BLK tile pixels extend past EOF");
    }

    out = {static_cast<std::int32_t>(width), static_cast<std::int32_t>(height), {}};
    RgbaImage tile;
    for (std::int32_t i = 0; i < numTiles; ++i) {
        if (isPng && !DecodeBlkPngTile(data, size, i, numTiles, tile, error)) return false;
        if (!isPng) DecodePixels(reader, tiles[i], FormatOf(typeFlag), tile);
        // Only now, as most damaged files fail at their first tile.
        if (i == 0) out.pixels.resize(width * height);
        Draw(tile, i / tilesTall * first.width, i % tilesTall * first.height, out);
    }
    return true;
}

} // namespace CobImageCodec
