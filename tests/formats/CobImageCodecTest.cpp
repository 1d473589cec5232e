/*
 * Decodes small sprites and backgrounds built from strings, and encodes pictures for COB files,
 * comparing exact pixels, sizes and messages. Frame is the way in for files that should decode,
 * ErrorOf for damaged ones and Sizes for headers alone. They are templates over the codec's
 * function, and Composite and TileSizes give the background functions the parameters that these
 * templates call with. Pixels are 32-bit numbers with alpha in the highest byte, then blue, green
 * and red. The last test looks up palettes through an environment variable and the user's data
 * folder, so it has to put both in order again.
 */
#include "formats/CobImageCodec.h"

#include "DataDirectoryManager.h"
#include "formats/SampleSprites.h"
#include "support/TestFolder.h"

namespace {

using namespace CobImageCodec;
using Pixel = std::uint32_t;

constexpr Pixel black = 0xFF000000;
// The shift binds more tightly than the bitwise or, so Blue(0x21) is 0xFF210000.
constexpr Pixel Blue(Pixel shade) {
    return black | shade << 16;
}

template <typename Decode>
RgbaImage Frame(const Decode& decode, const std::string& file, int index) {
    RgbaImage image;
    wxString error;
    EXPECT_TRUE(decode(Bytes(file), index, image, error)) << error;
    return image;
}

// Besides the message, this checks that a failed decode leaves no half-filled image behind.
// Success gives an empty string, which no expected message equals.
template <typename Decode>
std::string ErrorOf(const Decode& decode, const std::string& file, int index = 0) {
    RgbaImage image;
    wxString error;
    if (decode(Bytes(file), index, image, error)) return "";
    EXPECT_TRUE(image.IsEmpty()) << error;
    return error.utf8_string();
}

// The whole background has no frame index, so the parameter is ignored.
bool Composite(std::span<const std::uint8_t> file, std::int32_t, RgbaImage& out, wxString& error) {
    return DecodeBlkComposite(file, out, error);
}

// Gives the message on failure, and otherwise the sizes with a space after each one. A file
// without frames therefore gives an empty string.
template <typename Read>
std::string Sizes(const Read& read, const std::string& file) {
    std::vector<FrameSize> sizes;
    wxString error;
    if (!read(Bytes(file), sizes, error)) return error.utf8_string();
    std::string text;
    for (const FrameSize& size : sizes)
        text += std::to_string(size.width) + "x" + std::to_string(size.height) + " ";
    return text;
}

bool TileSizes(std::span<const std::uint8_t> file, std::vector<FrameSize>& sizes, wxString& error) {
    std::int32_t columns = 0, rows = 0;
    // Folds the check of the grid into the result: a wrong number of columns or rows makes the
    // whole call count as failed.
    return ReadBlkLayout(file, columns, rows, sizes, error) && columns * rows == int(sizes.size());
}

std::string BlkHeader(std::uint32_t typeFlag, std::uint32_t columns, std::uint32_t rows) {
    // The tile count keeps the low 16 bits of the product. For 65535 columns and 3 rows the
    // product is 196605 and the stored count 65533, which is the mismatch one of the tests relies
    // on.
    return Number(typeFlag) + Number(columns, 2) + Number(rows, 2) + Number(columns * rows, 2);
}

} // namespace

TEST(FormatsCobImageCodec, ListsTheFrames) {
    EXPECT_EQ(Sizes(ReadS16FrameSizes, S16Sprite(2)), "2x1 1x1 ");
    EXPECT_EQ(Sizes(ReadC16Header, C16Sprite(c16Lines)), "3x2 ");
    // A header that announces no frames is accepted and gives an empty list.
    EXPECT_EQ(Sizes(ReadC16Header, Number(2) + Number(0, 2)), "");
    EXPECT_EQ(Sizes(ReadS32FrameSizes, S32Sprite()), "2x1 1x1 ");
    EXPECT_EQ(Sizes(TileSizes, BlkBackground()), "2x1 2x1 1x1 1x1 ");
}

TEST(FormatsCobImageCodec, DecodesSprites) {
    // Only a whole zero is transparent; in 5-5-5 the highest bit means nothing.
    EXPECT_EQ(Frame(DecodeS16Frame, S16Sprite(0), 0).pixels, (std::vector<Pixel>{0, black}));
    EXPECT_EQ(Frame(DecodeS16Frame, S16Sprite(0), 1).pixels, std::vector<Pixel>{0xFFFFFFFF});
    // The same stored values as above, now read as 5-6-5. The highest bit alone is red 16 of 31,
    // widened to 16 << 3 | 16 >> 2 = 132 = 0x84. In the next line red is 15, which becomes 120 + 3
    // = 0x7B.
    EXPECT_EQ(Frame(DecodeS16Frame, S16Sprite(1), 0).pixels, (std::vector<Pixel>{0, 0xFF000084}));
    EXPECT_EQ(Frame(DecodeS16Frame, S16Sprite(1), 1).pixels, std::vector<Pixel>{0xFFFFFF7B});

    const RgbaImage c16 = Frame(DecodeC16Frame, C16Sprite(c16Lines), 0);
    EXPECT_EQ(c16.pixels, (std::vector<Pixel>{0, black, 0xFF0000FF, 0, 0, 0}));

    EXPECT_EQ(Frame(DecodeS32Frame, S32Sprite(), 0).pixels, (std::vector<Pixel>{0xFF0000C8, 0xFF0000C8}));
    // Partial transparency of a PNG frame is kept: alpha is 0x32 beside a red of 0x64.
    EXPECT_EQ(Frame(DecodeS32Frame, S32Sprite(), 1).pixels, std::vector<Pixel>{0x32000064});
}

TEST(FormatsCobImageCodec, DecodesBackgrounds) {
    EXPECT_EQ(Frame(DecodeBlkTile, BlkBackground(), 2).pixels, std::vector<Pixel>{Blue(0x21)});
    const RgbaImage whole = Frame(Composite, BlkBackground(), 0);
    EXPECT_EQ(whole.width, 4);
    // Tiles run down the columns: the second tile lies below the first, and the third starts the
    // next column. Each place is as large as the first tile, here 2 x 1, so the narrower tiles of
    // the second column leave a transparent pixel at the right.
    EXPECT_EQ(whole.pixels, (std::vector<Pixel>{black, Blue(0x08), Blue(0x21), 0, //
                                                Blue(0x10), Blue(0x18), Blue(0x29), 0}));

    EXPECT_EQ(Frame(DecodeBlkTile, PngBackground(), 1).pixels, std::vector<Pixel>{0xFF000064});
    EXPECT_EQ(Frame(Composite, PngBackground(), 0).pixels,
              (std::vector<Pixel>{0xFF0000C8, 0xFF0000C8, 0xFF000064, 0}));
}

TEST(FormatsCobImageCodec, NamesTheDamageInSprites) {
    const std::string s32 = S32Sprite();
    // The values are the 16-bit words of the compressed lines. A run is its length shifted left by
    // one, plus 1 when pixels follow, and a zero ends the line. So 4 << 1 = 8 is a transparent run
    // of four, too long for a line of three pixels.
    const auto c16 = [](std::initializer_list<Pixel> values) { return C16Sprite(Pixels(values)); };
    // The decoders run while the table is built, so the loop below just compares messages. Many
    // files are cut one byte short of a part: the header takes 6 bytes and a frame entry 8, so 13
    // bytes miss the end of the first entry and 21 that of the second.
    const std::pair<std::string, const char*> cases[] = {
        {ErrorOf(DecodeS16Frame, "12345"), "S16 file too small for header"},
        {ErrorOf(DecodeS16Frame, S16Sprite(), 2), "S16 frame index out of range"},
        {ErrorOf(DecodeS16Frame, S16Sprite(2)), "Unsupported S16 type flag: 2"},
        {ErrorOf(DecodeS16Frame, S16Sprite().substr(0, 13)), "S16 frame table truncated"},
        {ErrorOf(DecodeS16Frame, S16Sprite().substr(0, 27), 1), "S16 pixel data extends past EOF"},
        {ErrorOf(DecodeS16Frame, Number(1) + Number(1, 2) + FrameEntry(0, 0, 9)), "S16 frame has no pixels"},
        {Sizes(ReadS16FrameSizes, S16Sprite().substr(0, 21)), "S16 frame table truncated"},

        {ErrorOf(DecodeS32Frame, "12345"), "S32 file too small for header"},
        {ErrorOf(DecodeS32Frame, S16Sprite()), "Not an S32 file (32-bit flag missing in typeFlag)"},
        {ErrorOf(DecodeS32Frame, s32, -1), "S32 frame index out of range"},
        {ErrorOf(DecodeS32Frame, s32.substr(0, 17)), "S32 frame table truncated"},
        {ErrorOf(DecodeS32Frame, s32.substr(0, 80)), "S32 PNG data extends past EOF"},
        {ErrorOf(DecodeS32Frame, s32.substr(0, s32.size() - 40), 1), "S32 frame failed to decode as PNG"},
        {ErrorOf(DecodeS32Frame, Number(5) + Number(1, 2) + FrameEntry(14, 1, 1) + Png(2, 1, 9)),
         "S32 frame failed to decode as PNG"},

        {ErrorOf(DecodeC16Frame, c16({}), -1), "Negative C16 frame index"},
        {ErrorOf(DecodeC16Frame, "12345"), "C16 file too small"},
        {Sizes(ReadC16Header, "12345"), "C16 file too small for header"},
        {ErrorOf(DecodeC16Frame, S16Sprite()), "Not a C16 file (compressed flag missing in typeFlag)"},
        {ErrorOf(DecodeC16Frame, c16({}), 1), "C16 frame index out of range"},
        {Sizes(ReadC16Header, c16({}).substr(0, 13)), "C16 frame header truncated"},
        {Sizes(ReadC16Header, c16({}).substr(0, 17)), "C16 line offset table truncated"},
        {ErrorOf(DecodeC16Frame, c16({0})), "C16 frame data extends past EOF"},
        {ErrorOf(DecodeC16Frame,
                 Number(2) + Number(1, 2) + FrameEntry(0, 65535, 2049) + std::string(9999, 0)),
         "C16 frame is too large to show"},
        {ErrorOf(DecodeC16Frame, c16({2 << 1, 0, 0})), "C16 scanline 0 filled 2 of 3 pixels"},
        {ErrorOf(DecodeC16Frame, c16({3 << 1, 0})), "C16 RLE stream extends past EOF"},
        {ErrorOf(DecodeC16Frame, c16({4 << 1, 0})), "C16 transparent run overflows scanline width"},
        {ErrorOf(DecodeC16Frame, c16({4 << 1 | 1, 0})), "C16 pixel run overflows scanline width"},
        {ErrorOf(DecodeC16Frame, c16({3 << 1 | 1, 0})), "C16 pixel run extends past EOF"},
    };
    for (const auto& [error, expected] : cases)
        EXPECT_EQ(error, expected);
}

TEST(FormatsCobImageCodec, NamesTheDamageInBackgrounds) {
    // The header takes 10 bytes and a tile entry 8. With four tiles the table ends at 42, so 17
    // cuts the first entry, 41 the last one, and 42 leaves a full table without pixels. The
    // oversized 9 x 9 grid has just one entry, so its size must be refused before the other
    // entries are looked for.
    const std::string blk = BlkBackground();
    const std::string png = PngBackground();
    const std::pair<std::string, const char*> cases[] = {
        {ErrorOf(Composite, "123456789"), "BLK file too small for header"},
        {ErrorOf(Composite, BlkHeader(0, 0, 9)), "BLK has zero tiles"},
        {ErrorOf(Composite, BlkHeader(0, 65535, 3)),
         "BLK numTiles (65533) doesn't match tilesWide*tilesTall (196605)"},
        {ErrorOf(Composite, blk.substr(0, 17)), "BLK tile header truncated"},
        {ErrorOf(Composite, blk.substr(0, 41)), "BLK tile header truncated"},
        {ErrorOf(Composite, BlkHeader(0, 1, 1) + FrameEntry(0, 0, 9)), "BLK first tile has zero dimension"},
        {ErrorOf(Composite, BlkHeader(0, 9, 9) + FrameEntry(0, 65535, 65535)),
         "BLK is too large to show as one image"},
        {ErrorOf(Composite, blk.substr(0, blk.size() - 1)), "BLK tile pixels extend past EOF"},
        {ErrorOf(Composite, png.substr(0, png.size() - 40)), "BLK tile failed to decode as PNG"},
        {ErrorOf(DecodeBlkTile, blk, 4), "BLK tile index out of range"},
        {ErrorOf(DecodeBlkTile, blk.substr(0, 42)), "BLK tile pixel data extends past EOF"},
        {ErrorOf(DecodeBlkTile, png.substr(0, 20)), "BLK tile header truncated"},
        {ErrorOf(DecodeBlkTile, png.substr(0, 60)), "BLK tile PNG data extends past EOF"},
        {Sizes(TileSizes, blk.substr(0, 41)), "BLK tile header truncated"},
    };
    for (const auto& [error, expected] : cases)
        EXPECT_EQ(error, expected);
}

TEST(FormatsCobImageCodec, PicturesOfCobFilesKeepTheirValues) {
    std::string values;
    // The counter is wider than 16 bits; a 16-bit one would wrap to 0 after 0xFFFF and the loop
    // would not end. The 65536 values fill the 256 x 256 image exactly.
    for (Pixel value = 0; value <= 0xFFFF; ++value)
        values += Number(value, 2);
    RgbaImage image;
    std::vector<std::uint8_t> again;
    ASSERT_TRUE(DecodeRgb565Pixels(Bytes(values), 256, 256, image));
    ASSERT_TRUE(EncodeC2Picture(image, again));
    EXPECT_EQ(Text(again), values);

    // Zero means transparent in the file, so opaque black is stored as 1, the darkest blue. Alpha
    // 0x7F counts as transparent and gives 0, and blue 255 becomes 31, the highest value of five
    // bits.
    ASSERT_TRUE(EncodeC2Picture({3, 1, {black, 0x7FFFFFFF, Blue(255)}}, again));
    EXPECT_EQ(Text(again), Pixels({1, 0, 31}));
    EXPECT_FALSE(EncodeC2Picture({}, again));
    EXPECT_FALSE(DecodeRgb565Pixels(Bytes("123"), 1, 2, image));
}

TEST(FormatsCobImageCodec, Creatures1PicturesUseTheNearestColour) {
    Palette palette;
    palette.fill({200, 200, 200});
    palette[3] = {10, 0, 0};
    palette[7] = {20, 0, 0};
    palette[9] = {15, 0, 0};
    std::vector<std::uint8_t> indices;
    const RgbaImage picture{3, 1, {black | 15, black | 5, 0x7F00000F}};
    ASSERT_TRUE(EncodeC1Picture(picture, palette, indices));
    // Red 15 is entry 9 exactly, and red 5 is nearest to the 10 of entry 3. The last pixel is also
    // red 15, but its alpha of 0x7F makes it index 0, whatever colour stands there.
    EXPECT_EQ(indices, (std::vector<std::uint8_t>{9, 3, 0}));
    // Without the exact match, red 15 is 5 away from both entry 3 and entry 7.
    palette[9] = {200, 200, 200};
    EncodeC1Picture(picture, palette, indices);
    EXPECT_EQ(indices[0], 3) << "the first of two equally near colours";

    RgbaImage image;
    ASSERT_TRUE(DecodeC1Picture({7, 0}, 1, 2, palette, image));
    // When decoding, index 0 is an ordinary opaque colour of the palette.
    EXPECT_EQ(image.pixels, (std::vector<Pixel>{black | 20, 0xFFC8C8C8}));
    EXPECT_FALSE(DecodeC1Picture({7, 0}, 1, 3, palette, image));
}

TEST(FormatsCobImageCodec, Creatures1ColoursComeFromTheUserTheGameOrAGreyRamp) {
    const TestFolder prefix;
    // Sends the search for the game into the empty test folder, so a game installed on the machine
    // cannot change the result.
    setenv("WINEPREFIX", prefix.path.c_str(), 1);
    const auto shades = [] {
        const Palette palette = ReadC1Palette().value();
        // The plus signs turn the colour bytes into int, so they compare with the int literals and
        // are printed as numbers. One channel from three places is enough, as the palettes here
        // are files of one repeated byte.
        return std::tuple(+palette[0].red, +palette[1].green, +palette[255].blue);
    };
    // ReadC1Palette reports that there is no palette, while LoadC1Palette falls back to the grey
    // ramp, where entry 1 has the shade 1.
    EXPECT_FALSE(ReadC1Palette());
    EXPECT_EQ(LoadC1Palette()[1].green, 1);

    prefix.Write("user.reg",
                 "[Software\\\\Cyberlife Technology\\\\Creatures\\\\1.0] 1\n\"Main Directory\"=\"" +
                     (prefix.path / "game").string() + "\"\n");
    // The file holds 256 colours of three bytes. Its values go up to 0x3F and are widened to 8
    // bits: 0x3F becomes 255, and the 1 used further down becomes 4.
    prefix.Write("game/palettes/PALETTE.DTA", std::string(768, '\x3F'));
    EXPECT_EQ(shades(), std::tuple(255, 255, 255));

    const std::filesystem::path own = (GetUserDataDir() + "/data/c1/c1_palette.dta").utf8_string();
    std::filesystem::create_directories(own.parent_path());
    // One byte too long, so the user's own file is passed over and the game's palette still
    // counts. The temporary stream closes at the end of the statement, which puts the bytes on
    // disk before the palette is read.
    std::ofstream(own) << std::string(769, '\x01');
    EXPECT_EQ(shades(), std::tuple(255, 255, 255));
    std::ofstream(own) << std::string(768, '\x01');
    EXPECT_EQ(shades(), std::tuple(4, 4, 4));
    // This file lies outside the test folder and would otherwise change the colours for later
    // tests, as would the variable reset below.
    std::filesystem::remove(own);
    unsetenv("WINEPREFIX");
}
