#include "formats/PictureFile.h"

#include <wx/image.h>
#include <wx/quantize.h>

#include "formats/DamagedBytes.h"
#include "formats/ImagePixels.h"
#include "formats/SampleSprites.h"
#include "support/TestFolder.h"

namespace {

struct FormatsPictureFile : testing::Test {
    std::string Read(const std::string& name, const std::string& file, std::optional<int> frame = 0) {
        const auto choose = [&](const wxString& title, const std::vector<FrameSize>& sizes) {
            question = title + wxString::Format(" %zu", sizes.size());
            return frame;
        };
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
    const std::size_t start = static_cast<std::size_t>(countSize) + 16;
    return Number(2, countSize) + FrameEntry(start, 2, 1) + FrameEntry(start + 2, 1, 1) +
           std::string("\0\x01\x02", 3);
}

} // namespace

TEST_F(FormatsPictureFile, ReadsBothKindsOfSprites) {
    for (const int countSize : {2, 4}) {
        EXPECT_EQ(Read("a.Spr", Spr(countSize)), "");
        EXPECT_EQ(question, "Select SPR Frame 2");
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
    EXPECT_EQ(out.pixels, (std::vector<std::uint32_t>{0x32000009, 0x32000009}));
    EXPECT_EQ(CobImageCodec::FromToolkitImage(CobImageCodec::ToToolkitImage(out)).pixels, out.pixels);
    // Its first colour is transparent.
    const std::string gif = "GIF89a" + Number(2, 2) + Number(1, 2) + Number(0x80, 3) + "\1\2\3\4\5\6" +
                            "!\xF9\4\1" + Number(0) + "," + Number(0) + Number(2, 2) + Number(1, 2) +
                            std::string("\0\2\2D\n\0;", 7);
    EXPECT_EQ(Read("a.gif", gif), "");
    EXPECT_EQ(out.pixels[0] >> 24, 0u);
    EXPECT_EQ(out.pixels[1], 0xFF060504u);
    for (std::size_t length = 6; length < gif.size() - 1; ++length)
        EXPECT_NE(Read("cut.gif", gif.substr(0, length)), "") << length;
    EXPECT_EQ(Read("a.png", "no picture"), ("Failed to load image: " + folder.Path("a.png")).utf8_string());
}

TEST_F(FormatsPictureFile, ReadsEachFormatOfItsDialog) {
    wxImage image(3, 2);
    for (const char* extension : {"png", "jpg", "bmp"}) {
        const wxString path = folder.Path("a.") + extension;
        ASSERT_TRUE(image.SaveFile(path));
        EXPECT_EQ(Read("another.name", folder.Read(std::string("a.") + extension)), "");
        EXPECT_EQ(out.pixels, std::vector<std::uint32_t>(6, 0xFF000000)) << extension;
    }
    const std::string oldBmp = "BM" + Number(30) + Number(0) + Number(26) + Number(12) + Number(1, 2) +
                               Number(1, 2) + Number(1, 2) + Number(24, 2) + Number(0x040302);
    EXPECT_EQ(Read("a.bmp", oldBmp), "");
    EXPECT_EQ(out.pixels, std::vector<std::uint32_t>{0xFF020304});
}

// Many colours without order use codes of every length.
TEST_F(FormatsPictureFile, ReadsLargeGifs) {
    wxImage noise(150, 90), image;
    std::mt19937 random(1);
    std::generate_n(noise.GetData(), 3 * 150 * 90,
                    [&] { return static_cast<unsigned char>(random() % 6 * 50); });
    ASSERT_TRUE(wxQuantize::Quantize(noise, image, 200));
    ASSERT_TRUE(image.SaveFile(folder.Path("a.gif"), wxBITMAP_TYPE_GIF));
    EXPECT_EQ(Read("b.gif", folder.Read("a.gif")), "");
    EXPECT_TRUE(out.pixels == CobImageCodec::FromToolkitImage(image).pixels);
}

TEST_F(FormatsPictureFile, ReadsInterlacedGifs) {
    const std::string colours("\0\0\0\1\0\0\2\0\0\3\0\0", 12);
    const int codes = 4 | 0 << 3 | 1 << 6 | 2 << 9 | 3 << 12 | 0 << 16 | 5 << 20; // of the rows 0, 4, 2, 1, 3
    const std::string gif = "GIF89a" + Number(1, 2) + Number(5, 2) + Number(0x81, 3) + colours + "," +
                            Number(0) + Number(1, 2) + Number(5, 2) + "\x40\2\3" + Number(codes, 3) +
                            std::string("\0;", 2);
    EXPECT_EQ(Read("a.gif", gif), "");
    EXPECT_EQ(out.pixels,
              (std::vector<std::uint32_t>{0xFF000000, 0xFF000003, 0xFF000002, 0xFF000000, 0xFF000001}));
}

TEST_F(FormatsPictureFile, DamagedPicturesAreReadOrRefused) {
    wxImage picture(40, 30), image;
    std::generate_n(picture.GetData(), 3 * 40 * 30,
                    [byte = 0]() mutable { return static_cast<unsigned char>(byte += 7); });
    ASSERT_TRUE(wxQuantize::Quantize(picture, image, 100));
    std::vector<std::vector<std::uint8_t>> files;
    for (const char* extension : {"gif", "png", "jpg", "bmp"}) {
        ASSERT_TRUE(image.SaveFile(folder.Path("a.") + extension));
        const std::string file = folder.Read(std::string("a.") + extension);
        files.emplace_back(file.begin(), file.end());
    }
    ForEachDamage([&](unsigned seed) {
        const std::vector<std::uint8_t> file = DamagedBytes(seed).Damage(files[seed % files.size()]);
        if (Read(std::to_string(seed), {file.begin(), file.end()}).empty()) {
            EXPECT_FALSE(out.IsEmpty());
        }
    });
}

// A few bytes that claim gigabytes, and a format whose loader crashes.
TEST_F(FormatsPictureFile, RefusesPicturesOfAnyContent) {
    const std::string side = Number(26000, 2);
    const std::string gif = "GIF89a" + side + side + Number(0, 3) + "," + Number(0) + side + side +
                            std::string("\0\2\2D\n\0;", 7);
    const std::string png =
        "\x89PNG\r\n\x1A\n" + std::string("\0\0\0\x0DIHDR\0\0\x80\0\0\0\x80\0\x08\2\0\0\0", 21);
    const std::string jpeg = std::string("\xFF\xD8\xFF\xE0\0\4ab\xFF\xC0\0\x11\x08\xFF\xFF\xFF\xFF\3", 18);
    const std::string bmp = "BM" + std::string(12, '\0') + Number(40) + Number(30000) + Number(-30000u);
    for (const std::string& file : {gif, png, jpeg, bmp})
        EXPECT_EQ(Read("photo.png", file),
                  ("The image is too large to import: " + folder.Path("photo.png")).utf8_string());
    EXPECT_EQ(Read("photo.png", "P2\n1 1\n0\n0\n"),
              ("Failed to load image: " + folder.Path("photo.png")).utf8_string());
}

TEST_F(FormatsPictureFile, NamesTheDamage) {
    EXPECT_EQ(Read("a.spr", "123"), "SPR file too small for frame count");
    EXPECT_EQ(Read("a.spr", Number(0)), "SPR file has no frames");
    EXPECT_EQ(Read("a.spr", Spr(2).substr(0, 17)), "SPR frame table truncated");
    EXPECT_EQ(Read("a.spr", Spr(4).substr(0, 19)), "SPR frame table truncated");
    EXPECT_EQ(Read("a.spr", Spr(2).substr(0, 20), 1), "SPR pixel data extends past EOF");
    EXPECT_EQ(Read("a.spr", Number(1) + FrameEntry(0, 0, 5)), "SPR frame has no pixels");
    EXPECT_EQ(Read("a.spr", Spr(2), std::nullopt), "Import cancelled");
    EXPECT_EQ(Read("a.s16", "123"), "S16 file too small for header");
    EXPECT_EQ(Read("a.s16", Number(0) + Number(0, 2)), "S16 file has no frames");
    EXPECT_EQ(Read("a.s16", S16Sprite(), std::nullopt), "Import cancelled");
}
