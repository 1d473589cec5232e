/*
 * Converts pictures between RGBA and the two forms that COB files hold: palette indices for
 * Creatures 1 and 16-bit colours for Creatures 2. The decoders and encoders empty their output
 * first and return false when the picture is empty or has too few values. The Creatures 1
 * functions take the palette from their caller. LoadC1Palette keeps the one palette that all
 * threads share.
 */
#include "formats/CobImageCodec.h"

#include <unordered_map>

#include <wx/log.h>

#include "DataDirectoryManager.h"
#include "app/FileBytes.h"
#include "connection/LegacyGameDirectory.h"
#include "formats/AppendBytes.h"
#include "formats/ImagePixels.h"
#include "platform/FileLookup.h"

namespace CobImageCodec {

namespace {

// Alpha is the highest byte, so comparing a whole pixel with this tests for an alpha of 128 or
// more, whatever its colours.
constexpr std::uint32_t halfOpaque = 0x80000000;

// The game stores each colour in six bits.
std::optional<Palette> ReadPalette(const wxString& path) {
    // A missing palette is an ordinary case here, so wxWidgets must not report it to the user.
    const wxLogNull silent;
    Palette palette;
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (path.empty() || !ReadFileBytes(path, bytes, error) || bytes.size() != 3 * palette.size()) return {};
    // Widens six bits to eight by repeating the top two at the bottom, so that the range is used
    // in full: 63 becomes 255, 32 becomes 130 and 0 stays 0.
    for (std::uint8_t& byte : bytes)
        byte = static_cast<std::uint8_t>(byte << 2 | (byte >> 4 & 3));
    for (std::size_t i = 0; i < palette.size(); ++i)
        palette[i] = {bytes[3 * i], bytes[3 * i + 1], bytes[3 * i + 2]};
    return palette;
}

wxString InstalledPalette() {
    const std::string game = ReadLegacyGameDirectory(1, "Main Directory");
    return game.empty() ? wxString() : FindPathIgnoringCase(wxString::FromUTF8(game), "Palettes/palette.dta");
}

Palette ShadesOfGrey() {
    Palette palette;
    for (std::size_t i = 0; i < palette.size(); ++i) {
        const auto shade = static_cast<std::uint8_t>(i);
        palette[i] = {shade, shade, shade};
    }
    return palette;
}

// Compares squared distances and leaves alpha out. Of equally near colours the one with the lowest
// index wins.
std::uint8_t NearestColour(std::uint32_t pixel, const Palette& palette) {
    const auto square = [&](int shift, std::uint8_t colour) {
        const int difference = static_cast<int>(pixel >> shift & 0xFF) - colour;
        return difference * difference;
    };
    const auto distance = [&](const PaletteColour& colour) {
        return square(0, colour.red) + square(8, colour.green) + square(16, colour.blue);
    };
    return static_cast<std::uint8_t>(std::ranges::min_element(palette, {}, distance) - palette.begin());
}

std::uint16_t PackRgb565(std::uint32_t pixel) {
    if (pixel < halfOpaque) return 0;
    // Drops the low three bits of red and blue and the low two of green. White becomes 0xFFFF, and
    // opaque black becomes 1, the darkest blue.
    const std::uint32_t value = (pixel >> 3 & 31) << 11 | (pixel >> 10 & 63) << 5 | (pixel >> 19 & 31);
    return static_cast<std::uint16_t>(std::max(value, 1u)); // 0 would be transparent
}

// Checks that there are as many values as the picture needs.
bool HasPixels(std::int32_t width, std::int32_t height, std::size_t values) {
    // The signs are checked first, since a negative size would turn into a huge unsigned one. The
    // product is taken in 64 bits, where it cannot overflow.
    return width > 0 && height > 0 && std::uint64_t(width) * std::uint64_t(height) <= values;
}

} // namespace

std::optional<Palette> ReadC1Palette() {
    const std::optional<Palette> own =
        ReadPalette(DataDirectoryManager::ResolveDataFile(GameVersion::C1, c1PaletteFile));
    return own ? own : ReadPalette(InstalledPalette());
}

Palette LoadC1Palette() {
    static std::mutex mutex;
    static std::optional<Palette> known;
    // Held while the file is read too, so that threads calling together do not each read it. They
    // get copies.
    const std::lock_guard lock(mutex);
    if (!known) known = ReadC1Palette();
    return known.value_or(ShadesOfGrey());
}

bool DecodeC1Picture(const std::vector<std::uint8_t>& indices, std::int32_t width, std::int32_t height,
                     const Palette& palette, RgbaImage& out) {
    out = {};
    if (!HasPixels(width, height, indices.size())) return false;
    out = {width, height, {}};
    out.pixels.reserve(indices.size());
    for (const std::uint8_t index : indices)
        out.pixels.push_back(PackPixel(palette[index].red, palette[index].green, palette[index].blue));
    return true;
}

bool EncodeC1Picture(const RgbaImage& picture, const Palette& palette, std::vector<std::uint8_t>& out) {
    out.clear();
    if (picture.IsEmpty()) return false;
    out.reserve(picture.pixels.size());
    std::unordered_map<std::uint32_t, std::uint8_t> known; // pictures have fewer colours than pixels
    for (const std::uint32_t pixel : picture.pixels) {
        // A new pixel starts with index 0, and one that is less than half opaque keeps it. The
        // search through 256 colours runs once for each distinct opaque value.
        const auto [colour, isNew] = known.try_emplace(pixel, 0);
        if (isNew && pixel >= halfOpaque) colour->second = NearestColour(pixel, palette);
        out.push_back(colour->second);
    }
    return true;
}

bool DecodeRgb565Pixels(std::span<const std::uint8_t> pixels, std::int32_t width, std::int32_t height,
                        RgbaImage& out) {
    out = {};
    // Two bytes make a pixel, so an odd last byte does not count.
    if (!HasPixels(width, height, pixels.size() / 2)) return false;
    out = ExpandPixels(pixels, width, height, PixelFormat::Rgb565, ZeroPixel::Transparent);
    return true;
}

bool EncodeC2Picture(const RgbaImage& picture, std::vector<std::uint8_t>& out) {
    out.clear();
    if (picture.IsEmpty()) return false;
    out.reserve(2 * picture.pixels.size());
    for (const std::uint32_t pixel : picture.pixels)
        AppendU16LE(out, PackRgb565(pixel));
    return true;
}

void ReduceToC2Picture(RgbaImage& picture) {
    std::vector<std::uint8_t> pixels;
    EncodeC2Picture(picture, pixels);
    // The picture is source and target at once. This works because width and height are passed by
    // value, before the output is emptied. An empty picture comes back as a blank one.
    DecodeRgb565Pixels(pixels, picture.width, picture.height, picture);
}

} // namespace CobImageCodec
