#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include <wx/string.h>

// Row by row from the top. Each pixel is red, green, blue and alpha, red in the lowest byte.
struct RgbaImage {
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::vector<std::uint32_t> pixels;

    bool IsEmpty() const { return width <= 0 || height <= 0 || pixels.empty(); }
};

struct FrameSize {
    std::int32_t width = 0;
    std::int32_t height = 0;
};

// Where a file holds a frame of a sprite or a tile of a background.
struct FramePlace {
    std::uint64_t offset = 0;
    std::uint16_t width = 0;
    std::uint16_t height = 0;

    std::uint64_t PixelCount() const { return std::uint64_t{width} * height; }
};

// Reads the pictures of the games from the bytes of a whole file, and writes those that COB files hold.
namespace CobImageCodec {

struct PaletteColour {
    std::uint8_t red = 0;
    std::uint8_t green = 0;
    std::uint8_t blue = 0;
};
using Palette = std::array<PaletteColour, 256>;

// The colours of Creatures 1: this file in the data folder, else that of an installed game.
constexpr const char* c1PaletteFile = "c1_palette.dta";
std::optional<Palette> ReadC1Palette();
// The same, read until they are found once; shades of grey as long as there are none. Any thread may call it.
Palette LoadC1Palette();

// Palette indices, one byte for each pixel, from the top row.
bool DecodeC1Picture(const std::vector<std::uint8_t>& indices, std::int32_t width, std::int32_t height,
                     const Palette& palette, RgbaImage& out);
bool EncodeC1Picture(const RgbaImage& picture, const Palette& palette, std::vector<std::uint8_t>& out);

// Two bytes for each pixel, the low one first; 0 is transparent.
bool DecodeRgb565Pixels(std::span<const std::uint8_t> pixels, std::int32_t width, std::int32_t height,
                        RgbaImage& out);
bool EncodeC2Picture(const RgbaImage& picture, std::vector<std::uint8_t>& out);
// Leaves the picture that comes back from a file: with fewer colours, and without half transparent pixels.
void ReduceToC2Picture(RgbaImage& picture);

// Sprites: the sizes of all frames, and the picture of one.
bool ReadS16FrameSizes(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error);
bool ReadS32FrameSizes(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error);
bool ReadC16Header(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error);
bool DecodeS16Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error);
bool DecodeS32Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error);
bool DecodeC16Frame(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error);

// Backgrounds consist of tiles, column by column.
bool ReadBlkLayout(std::span<const std::uint8_t> file, std::int32_t& tilesWide, std::int32_t& tilesTall,
                   std::vector<FrameSize>& sizes, wxString& error);
bool DecodeBlkTile(std::span<const std::uint8_t> file, std::int32_t index, RgbaImage& out, wxString& error);
// All tiles in one picture.
bool DecodeBlkComposite(std::span<const std::uint8_t> file, RgbaImage& out, wxString& error);

} // namespace CobImageCodec
