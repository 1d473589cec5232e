/*
 * Checks the one-line description and frame count of sprites and sounds, including cut or
 * mismatched data.
 */
#include "cobeditor/CobFileSummary.h"

#include "formats/SampleSprites.h"

namespace {

// The byte rate stays at 44100 even for stereo. Length must come from rate, channels and sample
// size: 44100 / (22050 * 2 * 2) is 0.50 s.
std::string Sound(std::uint32_t dataSize, const std::string& data, std::uint32_t channels = 1) {
    return "RIFF" + Number(36 + dataSize) + "WAVEfmt " + Number(16) + Number(1, 2) + Number(channels, 2) +
           Number(22050) + Number(44100) + Number(2, 2) + Number(16, 2) + "data" + Number(dataSize) + data;
}

} // namespace

TEST(CobeditorCobFileSummary, TellsWhatTheFileHolds) {
    const std::string second(44100, 'x');
    const struct {
        std::string file;
        bool isSound;
        const char* text;
        int frames;
    } cases[] = {
        {Sound(44100, second), true, "WAV  22050 Hz  16-bit  mono  1.00 s  (44144 bytes)", 0},
        {Sound(44100, second, 2), true, "WAV  22050 Hz  16-bit  stereo  0.50 s  (44144 bytes)", 0},
        {Sound(44100, "cut off"), true, "WAV  22050 Hz  16-bit  mono  0.00 s  (51 bytes)", 0},
        {S16Sprite(), true, "WAV (unparseable header)  28 bytes", 0},
        {S16Sprite(), false, "S16  2 frames  (28 bytes)", 2},
        {Sound(0, ""), false, "S16 (unparseable)  44 bytes", 0},
        {"", false, "S16 (unparseable)  0 bytes", 0},
    };
    // The cut sound claims 44100 bytes but has 7, so its length is 0.00 s and its size 44 + 7 =
    // 51.
    for (const auto& each : cases) {
        const CobFileSummary summary = SummarizeCobFile(Bytes(each.file), each.isSound);
        EXPECT_EQ(summary.text, each.text);
        EXPECT_EQ(summary.frameCount, each.frames);
    }
}
