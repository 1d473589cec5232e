/*
 * Tests ReadPictureFile on sprites, PNG, JPEG, GIF and BMP, mostly with small files put together
 * byte by byte so that the expected pixels can be worked out by hand. The fixture writes the bytes
 * to its folder, reads them back through the public function and keeps the picture and the frame
 * question for the checks. Pixels hold alpha in the top byte, then blue, green and red in the
 * lowest. Other tests cut files short, damage them or let them claim huge sizes, and expect a
 * refusal or a usable picture.
 */
#include "formats/PictureFile.h"

#include <wx/image.h>
#include <wx/quantize.h>
#include <zlib.h>

#include "formats/DamagedBytes.h"
#include "formats/ImagePixels.h"
#include "formats/SampleSprites.h"
#include "support/TestFolder.h"

namespace {

struct FormatsPictureFile : testing::Test {
    // Returns an empty text on success and the error otherwise, so one EXPECT_EQ covers both. An
    // empty optional as frame plays the user who cancels. The question keeps its old value when a
    // read asks nothing.
    std::string Read(const std::string& name, const std::string& file, std::optional<int> frame = 0) {
        const auto choose = [&](const wxString& title, const std::vector<FrameSize>& sizes) {
            question = title + wxString::Format(" %zu", sizes.size());
            return frame;
        };
        // Without this the pixels of an earlier Read could pass for the result of this one.
        out = {};
        wxString error;
        return ReadPictureFile(folder.Write(name, file), choose, out, error) ? "" : error.utf8_string();
    }

    TestFolder folder;
    wxString question;
    RgbaImage out;
};

// Frames of 2 x 1 and 1 x 1 pixels. The game counts them in two bytes, some tools in four.
std::string Spr(int countSize) {
    // Two frame entries of 8 bytes follow the count. With a count of 2 bytes the pixels start at
    // 18, the second frame at 20, and the file has 21 bytes; with 4 bytes these are 20, 22 and 23.
    const std::size_t start = static_cast<std::size_t>(countSize) + 16;
    return Number(2, countSize) + FrameEntry(start, 2, 1) + FrameEntry(start + 2, 1, 1) +
           std::string("\0\x01\x02", 3);
}

} // namespace

TEST_F(FormatsPictureFile, ReadsBothKindsOfSprites) {
    for (const int countSize : {2, 4}) {
        EXPECT_EQ(Read("a.Spr", Spr(countSize)), "");
        EXPECT_EQ(question, "Select SPR Frame 2");
        // The first frame holds the colour numbers 0 and 1, the second the number 2.
        EXPECT_EQ(out.pixels, (std::vector<std::uint32_t>{0xFF000000, 0xFF010101}));
        EXPECT_EQ(Read("a.spr", Spr(countSize), 1), "");
        EXPECT_EQ(out.pixels, std::vector<std::uint32_t>{0xFF020202});
    }
    EXPECT_EQ(Read("a.S16", S16Sprite()), "");
    EXPECT_EQ(question, "Select S16 Frame 2");
    EXPECT_EQ(out.width, 2);
}

TEST_F(FormatsPictureFile, ReadsOtherPictures) {
    EXPECT_EQ(Read("a.png", Png(2, 1, 9, 50)), "");
    // The alpha of 50 is 0x32 in the top byte, and the 9 is in the red byte.
    EXPECT_EQ(out.pixels, (std::vector<std::uint32_t>{0x32000009, 0x32000009}));
    const std::vector<std::uint32_t> pixels = out.pixels;
    ASSERT_TRUE(CobImageCodec::ToToolkitImage(out).SaveFile(folder.Path("saved.png")));
    EXPECT_EQ(Read("again.png", folder.Read("saved.png")), "");
    EXPECT_EQ(out.pixels, pixels);
    // Its first colour is transparent.
    const std::string gif = "GIF89a" + Number(2, 2) + Number(1, 2) + Number(0x80, 3) + "\1\2\3\4\5\6" +
                            "!\xF9\4\1" + Number(0) + "," + Number(0) + Number(2, 2) + Number(1, 2) +
                            std::string("\0\2\2D\n\0;", 7);
    // The data bytes 0x44 and 0x0A hold four codes of 3 bits, lowest bits first: 4 to clear, the
    // colours 0 and 1, and 5 to end. Colour 0 is marked as transparent, so just its alpha is
    // checked.
    EXPECT_EQ(Read("a.gif", gif), "");
    EXPECT_EQ(out.pixels[0] >> 24, 0u);
    EXPECT_EQ(out.pixels[1], 0xFF060504u);
    // The cuts run from the bare 6 bytes of the signature to a file without its last two bytes. A
    // file that lacks only the closing semicolon is not among them.
    for (std::size_t length = 6; length < gif.size() - 1; ++length)
        EXPECT_NE(Read("cut.gif", gif.substr(0, length)), "") << length;
    EXPECT_EQ(Read("a.png", "no picture"), ("Failed to load image: " + folder.Path("a.png")).utf8_string());
}

TEST_F(FormatsPictureFile, ReadsEachFormatOfItsDialog) {
    wxImage image(3, 2);
    for (const char* extension : {"png", "jpg", "bmp"}) {
        const wxString path = folder.Path("a.") + extension;
        ASSERT_TRUE(image.SaveFile(path));
        // The name says nothing about the format, so it must be found from the content. Black also
        // survives the lossy JPEG unchanged.
        EXPECT_EQ(Read("another.name", folder.Read(std::string("a.") + extension)), "");
        EXPECT_EQ(out.pixels, std::vector<std::uint32_t>(6, 0xFF000000)) << extension;
    }
    // The old header has 12 bytes and sides of two bytes each, so the pixels start at 14 + 12 =
    // 26. The pixel is stored as blue 2, green 3, red 4, and a zero fills the row up to four
    // bytes.
    const std::string oldBmp = "BM" + Number(30) + Number(0) + Number(26) + Number(12) + Number(1, 2) +
                               Number(1, 2) + Number(1, 2) + Number(24, 2) + Number(0x040302);
    EXPECT_EQ(Read("a.bmp", oldBmp), "");
    EXPECT_EQ(out.pixels, std::vector<std::uint32_t>{0xFF020304});
}

// Many colours without order use codes of every length.
TEST_F(FormatsPictureFile, ReadsLargeGifs) {
    wxImage noise(150, 90), image;
    std::mt19937 random(1);
    // Six levels from 0 to 250 for each channel allow 216 colours, more than the 200 asked of
    // Quantize. The result is therefore compared with the quantized image and not with the noise.
    // The fixed seed repeats the same noise in each run.
    std::generate_n(noise.GetData(), 3 * 150 * 90,
                    [&] { return static_cast<unsigned char>(random() % 6 * 50); });
    ASSERT_TRUE(wxQuantize::Quantize(noise, image, 200));
    ASSERT_TRUE(image.SaveFile(folder.Path("a.gif"), wxBITMAP_TYPE_GIF));
    EXPECT_EQ(Read("b.gif", folder.Read("a.gif")), "");
    EXPECT_TRUE(std::equal(image.GetData(), image.GetData() + 3 * 150 * 90,
                           CobImageCodec::ToToolkitImage(out).GetData()));
}

TEST_F(FormatsPictureFile, ReadsInterlacedGifs) {
    const std::string colours("\0\0\0\1\0\0\2\0\0\3\0\0", 12);
    // Codes have 3 bits until the table is full at 8 entries, which happens after colour 2. From
    // bit 12 on they take 4 bits, hence the shifts by 16 and 20. The 4 clears the table and the 5
    // ends the data.
    const int codes = 4 | 0 << 3 | 1 << 6 | 2 << 9 | 3 << 12 | 0 << 16 | 5 << 20; // of the rows 0, 4, 2, 1, 3
    const std::string gif = "GIF89a" + Number(1, 2) + Number(5, 2) + Number(0x81, 3) + colours + "," +
                            Number(0) + Number(1, 2) + Number(5, 2) + "\x40\2\3" + Number(codes, 3) +
                            std::string("\0;", 2);
    EXPECT_EQ(Read("a.gif", gif), "");
    // In the order of storage row 0 gets colour 0, row 4 colour 1, row 2 colour 2, row 1 colour 3
    // and row 3 colour 0 again.
    EXPECT_EQ(out.pixels,
              (std::vector<std::uint32_t>{0xFF000000, 0xFF000003, 0xFF000002, 0xFF000000, 0xFF000001}));
}

// Of 8 bits for each pixel, with the colours 0, 0x010101, 0x020202 and so on.
std::string CompressedBmp(int width, int height, const std::string& data) {
    std::string colours;
    for (std::uint32_t i = 0; i < 256; ++i)
        colours += Number(0x010101 * i);
    // The pixels start after 54 bytes of headers and 256 colours of 4 bytes. The Number(1) after
    // the bit depth selects run-length coding with 8 bits.
    return "BM" + Number(0) + Number(0) + Number(54 + 1024) + Number(40) + Number(width) + Number(height) +
           Number(1, 2) + Number(8, 2) + Number(1) + Number(0) + Number(0) + Number(0) + Number(0) +
           Number(0) + colours + data;
}

TEST_F(FormatsPictureFile, ReadsCompressedBmps) {
    // A row of single pixels with a byte to fill up, and a run.
    const std::string rows("\0\3\1\2\3\0\0\0\3\7\0\1", 12);
    // The bytes 0 and 3 announce three single pixels, 0 and 0 end the row, 3 and 7 repeat colour 7
    // three times, and 0 and 1 end the picture. Rows are stored from the bottom, so the run comes
    // out on top.
    EXPECT_EQ(Read("a.bmp", CompressedBmp(3, 2, rows)), "");
    EXPECT_EQ(out.pixels, (std::vector<std::uint32_t>{0xFF070707, 0xFF070707, 0xFF070707, 0xFF010101,
                                                      0xFF020202, 0xFF030303}));
    std::string endless;
    // Forty stretches of 255 pixels without an end mark, for a picture of just 16 pixels.
    for (int i = 0; i < 40; ++i)
        endless += std::string("\0\xFF", 2) + std::string(255, '\5') + '\0';
    EXPECT_EQ(Read("a.bmp", CompressedBmp(4, 4, endless)),
              ("Failed to load image: " + folder.Path("a.bmp")).utf8_string());
}

TEST_F(FormatsPictureFile, ReadsTheTransparencyOfBmps) {
    const auto read = [&](std::uint32_t height, std::uint32_t lower, std::uint32_t upper) {
        EXPECT_EQ(Read("a.bmp", "BM" + Number(0) + Number(0) + Number(54) + Number(40) + Number(1) +
                                    Number(height) + Number(1, 2) + Number(32, 2) + std::string(24, '\0') +
                                    Number(lower) + Number(upper)),
                  "");
        return out.pixels;
    };
    using Pixels = std::vector<std::uint32_t>;
    // The first value has the bytes 1, 2, 3 and 0x80 for blue, green, red and alpha. A positive
    // height stores the bottom row first; -2u is a negative height in the file and stores the top
    // row first.
    EXPECT_EQ(read(2, 0x80030201, 0x06050400), (Pixels{0x06000405, 0x80010203}));
    EXPECT_EQ(read(-2u, 0x80030201, 0x06050400), (Pixels{0x80010203, 0x06000405}));
    // When the fourth byte is zero in each pixel, it does not count as alpha and the picture is
    // opaque.
    EXPECT_EQ(read(2, 0x00030201, 0x00050400), (Pixels{0xFF000405, 0xFF010203})) << "it has none";
}

TEST_F(FormatsPictureFile, DamagedPicturesAreReadOrRefused) {
    wxImage picture(40, 30), image;
    std::generate_n(picture.GetData(), 3 * 40 * 30,
                    [byte = 0]() mutable { return static_cast<unsigned char>(byte += 7); });
    // GIF holds at most 256 colours in a frame, so they are reduced before the same image is saved
    // in all four formats.
    ASSERT_TRUE(wxQuantize::Quantize(picture, image, 100));
    std::vector<std::vector<std::uint8_t>> files;
    for (const char* extension : {"gif", "png", "jpg", "bmp"}) {
        ASSERT_TRUE(image.SaveFile(folder.Path("a.") + extension));
        const std::string file = folder.Read(std::string("a.") + extension);
        files.emplace_back(file.begin(), file.end());
    }
    ForEachDamage([&](unsigned seed) {
        // The seed itself picks the file, so successive rounds take turns through the formats:
        // seed 4 damages the GIF, seed 5 the PNG.
        const std::vector<std::uint8_t> file = DamagedBytes(seed).Damage(files[seed % files.size()]);
        if (Read(std::to_string(seed), {file.begin(), file.end()}).empty()) {
            EXPECT_FALSE(out.IsEmpty());
        }
    });
}

// A chunk of a PNG file, without its length.
std::string WithChecksum(const std::string& chunk) {
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), static_cast<uInt>(chunk.size()));
    // PNG stores the checksum with its highest byte first, while Number puts the lowest first, so
    // the bytes are reversed.
    const std::string number = Number(static_cast<std::uint32_t>(sum));
    return chunk + std::string(number.rbegin(), number.rend());
}

// What was in memory must not pass for the rest of a picture.
TEST_F(FormatsPictureFile, RefusesPicturesThatEndEarly) {
    const wxImage image(9, 9);
    for (const char* extension : {"png", "bmp"}) {
        ASSERT_TRUE(image.SaveFile(folder.Path("a.") + extension));
        const std::string file = folder.Read(std::string("a.") + extension);
        EXPECT_EQ(Read("whole", file), "") << extension;
        // The last 12 bytes of a PNG are its closing IEND chunk. In the BMP a row takes 28 bytes,
        // so 12 and 20 cut into one row and 60 goes beyond two.
        for (const std::size_t missing : {12, 20, 60})
            EXPECT_NE(Read("cut", file.substr(0, file.size() - missing)), "") << extension << missing;
    }
}

// A few bytes that claim gigabytes, and a format that the system could read, too.
TEST_F(FormatsPictureFile, RefusesPicturesOfAnyContent) {
    const std::string side = Number(26000, 2);
    const std::string gif = "GIF89a" + side + side + Number(0, 3) + "," + Number(0) + side + side +
                            std::string("\0\2\2D\n\0;", 7);
    // A small picture with a large frame, behind colours and a comment.
    const std::string gifFrame = "GIF89a" + Number(1, 2) + Number(1, 2) + Number(0x81, 3) +
                                 std::string(12, '\0') + std::string("!\xFE\2,,\0,", 7) + Number(0) + side +
                                 side + std::string("\0\2\2D\n\0;", 7);
    // Both sides are 0x8000, which makes 32768 x 32768 pixels. The checksums are right, so the
    // size is what remains to refuse.
    const std::string png = std::string("\x89PNG\r\n\x1A\n\0\0\0\x0D", 12) +
                            WithChecksum(std::string("IHDR\0\0\x80\0\0\0\x80\0\x08\2\0\0\0", 17)) +
                            std::string(4, '\0') + WithChecksum("IDAT");
    const std::string jpeg("\xFF\xD8\xFF\xC0\0\x0B\x08\x90\0\x90\0\1\1\x11\0\xFF\xDA\0\x08\1\1\0\0\x3F\0",
                           25);
    const std::string bmp = "BM" + std::string(8, '\0') + Number(54) + Number(40) + Number(30000) +
                            Number(-30000u) + Number(1, 2) + Number(24, 2) + std::string(24, '\0');
    // All go by the name of a PNG, and the size must be found in each format's own header. In
    // gifFrame the commas inside the comment must not be taken for the start of the frame. The
    // negative height of the BMP still means 30000 rows.
    for (const std::string& file : {gif, gifFrame, png, jpeg, bmp})
        EXPECT_EQ(Read("photo.png", file),
                  ("The image is too large to import: " + folder.Path("photo.png")).utf8_string());
    EXPECT_EQ(Read("photo.png", "P2\n1 1\n0\n0\n"),
              ("Failed to load image: " + folder.Path("photo.png")).utf8_string());
}

TEST_F(FormatsPictureFile, NamesTheDamage) {
    EXPECT_EQ(Read("a.spr", "123"), "SPR file too small for frame count");
    EXPECT_EQ(Read("a.spr", Number(0)), "SPR file has no frames");
    // The table ends at byte 18 with the short count and at 20 with the long one, so both cuts are
    // one byte too short.
    EXPECT_EQ(Read("a.spr", Spr(2).substr(0, 17)), "SPR frame table truncated");
    EXPECT_EQ(Read("a.spr", Spr(4).substr(0, 19)), "SPR frame table truncated");
    // Twenty bytes still hold the whole first frame; the pixel of the second would be the next
    // byte.
    EXPECT_EQ(Read("a.spr", Spr(2).substr(0, 20), 1), "SPR pixel data extends past EOF");
    EXPECT_EQ(Read("a.spr", Number(1) + FrameEntry(0, 0, 5)), "SPR frame has no pixels");
    EXPECT_EQ(Read("a.spr", Spr(2), std::nullopt), "Import cancelled");
    EXPECT_EQ(Read("a.s16", "123"), "S16 file too small for header");
    EXPECT_EQ(Read("a.s16", Number(0) + Number(0, 2)), "S16 file has no frames");
    EXPECT_EQ(Read("a.s16", S16Sprite(), std::nullopt), "Import cancelled");
}
