/*
 * Turns the bytes of a sprite or sound into one line of text, with a frame count for sprites. The
 * caller says which of the two it is. For a sound, ReadSound walks the chunks of the WAV file and
 * gathers what it finds in a Sound, from which DescribeSound makes the text; CobImageCodec reads
 * the sprites. Bytes that cannot be parsed still get a line with their size.
 */
#include "cobeditor/CobFileSummary.h"

#include "formats/ByteReader.h"
#include "formats/CobImageCodec.h"
#include "formats/PrayFile.h"

namespace {

struct Sound {
    bool hasFormat = false;
    std::uint16_t channels = 0;
    std::uint32_t samplesPerSecond = 0;
    std::uint16_t bitsPerSample = 0;
    std::uint32_t dataSize = 0;

    // 88200 bytes of 16-bit mono at 22050 Hz give 16 * 0.125 * 22050 * 1 = 44100 bytes per second,
    // so 2 seconds. A field left at 0 makes the rate 0, which must not become a divisor.
    double GetSeconds() const {
        const double bytesPerSecond = bitsPerSample * 0.125 * samplesPerSecond * channels;
        return bytesPerSecond > 0 ? dataSize / bytesPerSecond : 0;
    }
};

// The reader comes by value, so the caller still stands at the start of the chunk and can skip it
// by its full size. The reads and skips add up to the 16 bytes that the caller checks for.
void ReadFormat(ByteReader chunk, Sound& sound) {
    sound.hasFormat = chunk.Skip(2) && chunk.ReadU16(sound.channels) &&
                      chunk.ReadU32(sound.samplesPerSecond) && chunk.Skip(6) &&
                      chunk.ReadU16(sound.bitsPerSample);
}

// As far as the file goes: a chunk that it cuts off leaves the length unknown.
Sound ReadSound(std::span<const std::uint8_t> file) {
    constexpr std::size_t smallestFile = 44;
    ByteReader reader(file);
    Sound sound;
    std::uint32_t riff = 0, wave = 0, type = 0, size = 0;
    if (file.size() < smallestFile || !reader.ReadU32(riff) || !reader.Skip(4) || !reader.ReadU32(wave) ||
        riff != PackChunkType("RIFF") || wave != PackChunkType("WAVE"))
        return sound;
    while (reader.ReadU32(type) && reader.ReadU32(size)) {
        if (!reader.Has(size)) {
            sound.dataSize = 0;
            break;
        }
        if (type == PackChunkType("fmt ") && size >= 16) ReadFormat(reader, sound);
        if (type == PackChunkType("data")) sound.dataSize = size;
        // Chunks are padded to an even length: one of 5 bytes takes 6. The sum is made in 64 bits
        // so that the largest odd size cannot wrap to 0.
        if (!reader.Skip(std::uint64_t{size} + size % 2)) break;
    }
    return sound;
}

wxString DescribeSound(std::span<const std::uint8_t> file) {
    const Sound sound = ReadSound(file);
    if (!sound.hasFormat) return wxString::Format("WAV (unparseable header)  %zu bytes", file.size());
    const char* channels = sound.channels == 1 ? "mono" : sound.channels == 2 ? "stereo" : "multichannel";
    return wxString::Format("WAV  %u Hz  %u-bit  %s  %.2f s  (%zu bytes)", sound.samplesPerSecond,
                            sound.bitsPerSample, channels, sound.GetSeconds(), file.size());
}

} // namespace

CobFileSummary SummarizeCobFile(std::span<const std::uint8_t> file, bool isSound) {
    if (isSound) return {DescribeSound(file)};
    std::vector<FrameSize> frames;
    wxString error;
    if (!CobImageCodec::ReadS16FrameSizes(file, frames, error) || frames.empty())
        return {wxString::Format("S16 (unparseable)  %zu bytes", file.size())};
    return {wxString::Format("S16  %zu frame%s  (%zu bytes)", frames.size(), frames.size() == 1 ? "" : "s",
                             file.size()),
            static_cast<int>(frames.size())};
}
