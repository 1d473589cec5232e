/*
 * Checks what a preview says about a file's bytes: the page it opens on, the summary line, the
 * number of pictures and the label of each picture. The sample sprites come from shared helpers,
 * while WAV files are put together here from chunks, so that single fields can be wrong or cut
 * off. The expected texts hold byte counts and durations that follow from those pieces, so a
 * change to a helper changes them too.
 */
#include "agenteditor/FileSummary.h"

#include "agenteditor/WavSummary.h"
#include "formats/SampleSprites.h"
#include "formats/ShaderPack.h"

namespace {

std::string WavChunk(const char* type, const std::string& content) {
    return type + Counted(content);
}

// Builds a format chunk of 16 bytes: 2 + 2 + 4 + 4 + 2 + 2. Only the channels and the bytes per
// second vary; the block size stays 2 even for several channels, which the summaries don't show.
std::string WavFormat(std::uint32_t channels, std::uint32_t bytesPerSecond = 44100) {
    return WavChunk("fmt ", Number(1, 2) + Number(channels, 2) + Number(22050) + Number(bytesPerSecond) +
                                Number(2, 2) + Number(16, 2));
}

// The RIFF size is left at 0, and the cases below are still read, so the reader can't depend on
// it.
std::string Wav(const std::string& chunks) {
    return "RIFF" + Number(0) + "WAVE" + chunks;
}

std::string Summary(const std::string& wav) {
    return SummarizeWav(Bytes(wav)).utf8_string();
}

} // namespace

// The extension picks the reader, in upper or lower case, and the content then decides whether
// that reader succeeds. S16 bytes named a.s32 are thus an S32 parse error, not an S16 picture.
// Empty content is answered before any parsing: a.c16 holding "x" is a parse error, but without
// bytes it is "(empty file)". In a.b\c the backslash ends a folder name, so the dot before it
// starts no extension.
TEST(AgenteditorFileSummary, ThePageFollowsTheName) {
    const struct {
        const char* name;
        std::string content;
        PreviewPage page;
        std::string summary;
        // Counts what can be shown, not only frames: the background of 2 x 2 tiles has its
        // composite and 4 tiles, which makes 5.
        int pictures = 0;
    } cases[] = {
        {"a.C16", C16Sprite(c16Lines), PreviewPage::Image, "C16  1 frame  (32 bytes)", 1},
        {"a.s16", S16Sprite(), PreviewPage::Image, "S16  2 frames  (28 bytes)", 2},
        {"a.blk", BlkBackground(), PreviewPage::Image, "BLK  2 x 2 tiles  (composite + 4 tiles, 54 bytes)",
         5},
        {"a.c16", "x", PreviewPage::Info, "C16 parse error: "},
        {"a.s32", S16Sprite(), PreviewPage::Info, "S32 parse error: "},
        {"a.blk32", "x", PreviewPage::Info, "BLK parse error: "},
        {"a.oeshad", "x", PreviewPage::Info, "Shader pack (.oeshad) could not be read: file is too small"},
        {"a.wav", "x", PreviewPage::Sound, "WAV (unparseable header)  1 byte"},
        {"a.catal", "TAG", PreviewPage::Catalogue, ""},
        {"a.txt", "x", PreviewPage::Info, "Preview unavailable for TXT files. Use Export to save a copy."},
        {"a.b\\c", "x", PreviewPage::Info,
         "Preview unavailable for (no extension) files. Use Export to save a copy."},
        {"a.c16", "", PreviewPage::Info, "(empty file)"},
    };
    for (const auto& c : cases) {
        const FileSummary summary = SummarizeFile(Bytes(c.content), c.name);
        EXPECT_EQ(summary.page, c.page) << c.name;
        // Only the beginning is compared, since parse errors go on with details of their own.
        EXPECT_TRUE(summary.summary.StartsWith(wxString::FromUTF8(c.summary))) << summary.summary;
        EXPECT_EQ(summary.pictureCount, c.pictures) << c.name;
    }
    const std::string s32 = S32Sprite();
    EXPECT_TRUE(SummarizeFile(Bytes(s32), "a.s32").summary.StartsWith("S32  2 frames  (32-bit RGBA, "));
    const std::string blk32 = PngBackground();
    EXPECT_TRUE(
        SummarizeFile(Bytes(blk32), "a.blk32").summary.StartsWith("BLK32 (32-bit RGBA)  1 x 2 tiles  ("));
    // The pieces hold 4 + 3 + 1 = 8 bytes, so 96 of the 104 in the summary are the container's
    // own. The first piece is the GLSL, which is also the text to show.
    const FileSummary shader = SummarizeFile(
        WriteShaderPack(Bytes("void"), Bytes("spv"), Bytes("x"), Bytes(""), Bytes(""), Bytes(""), Bytes("")),
        "a.oeshad");
    EXPECT_EQ(shader.page, PreviewPage::Shader);
    EXPECT_EQ(shader.summary,
              "OESHAD pack - container v1 / interface v1\n"
              "GLSL 4 bytes  |  SPIR-V 3 bytes  |  MSL 1 byte  |  HLSL 0 bytes   (104 bytes total)");
    EXPECT_EQ(shader.text, "void");
    // The UTF-8 mark at the start is dropped, and the bytes C3 A4 become one character.
    EXPECT_EQ(SummarizeFile(Bytes("\xef\xbb\xbfTAG \xc3\xa4"), "a.catalogue").text, L"TAG \u00e4");
}

// Positions count from 0. In a background, position 0 is the composite and the tiles follow, so
// position 4 is Tile 3. A file that can't be read still gets a label, with the size 0x0, and an
// empty image.
TEST(AgenteditorFileSummary, PicturesAreNamed) {
    const auto label = [](const std::string& file, PictureKind kind, int position) {
        return ReadPreviewPicture(Bytes(file), kind, position).label.utf8_string();
    };
    EXPECT_EQ(label(S16Sprite(), PictureKind::S16, 0), "Frame 0  (2x1)");
    EXPECT_EQ(label(C16Sprite(c16Lines), PictureKind::C16, 0), "Frame 0  (3x2)");
    EXPECT_EQ(label(S32Sprite(), PictureKind::S32, 1), "Frame 1  (1x1)");
    EXPECT_EQ(label(BlkBackground(), PictureKind::Background, 0), "Composite (4 x 2)");
    EXPECT_EQ(label(BlkBackground(), PictureKind::Background, 4), "Tile 3  (1x1)");
    EXPECT_EQ(label("x", PictureKind::S16, 0), "Frame 0  (0x0)");
    EXPECT_TRUE(ReadPreviewPicture(Bytes("x"), PictureKind::S16, 0).image.IsEmpty());
}

// The duration is the length of the data divided by the bytes per second: 22050 / 44100 = 0.50 s.
// The size in brackets is that of the whole file: 12 + 24 + 8 + 22050 = 22094 bytes, or 21.6 KB. A
// rate of 0 gives 0.00 s instead of a division by zero.
TEST(AgenteditorFileSummary, SoundsTellTheirFormat) {
    const std::string data = WavChunk("data", std::string(22050, '\0'));
    // The LIST chunk has 3 bytes, so a padding byte must be skipped to find the format behind it.
    // For the file that is cut off, the length in the header counts: 88200 / 44100 = 2.00 s. The
    // junk chunk claims more bytes than any file here has, and the search for data has to end
    // there.
    const std::pair<std::string, std::string> cases[] = {
        {Wav(WavFormat(1) + data), "WAV  22050 Hz  16-bit  mono  0.50 s  (21.6 KB)"},
        {Wav(WavChunk("LIST", "odd") + '\0' + WavFormat(2) + data),
         "WAV  22050 Hz  16-bit  stereo  0.50 s  (21.6 KB)"},
        {Wav(WavFormat(6, 0) + data), "WAV  22050 Hz  16-bit  multichannel  0.00 s  (21.6 KB)"},
        // Cut off behind the header of its data.
        {Wav(WavFormat(1) + "data" + Number(88200)), "WAV  22050 Hz  16-bit  mono  2.00 s  (44 bytes)"},
        {Wav(WavFormat(1) + "junk" + Number(0xFFFFFFFF)), "WAV  22050 Hz  16-bit  mono  0.00 s  (44 bytes)"},
        {Wav(WavChunk("fmt ", "short") + std::string(19, 'x')), "WAV (unparseable header)  44 bytes"},
        {Wav(data), "WAV (unparseable header)  21.6 KB"},
        {"RIFF", "WAV (unparseable header)  4 bytes"},
    };
    for (const auto& [file, summary] : cases)
        EXPECT_EQ(Summary(file), summary);
}
