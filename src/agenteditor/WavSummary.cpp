/*
 * Describes a WAV sound in one line from its header alone. ReadHeader checks the RIFF and WAVE
 * marks and walks from chunk to chunk up to the data, and ReadFormat takes the numbers from the
 * format chunk. The samples are not read, so the length is what the header claims.
 */
#include "agenteditor/WavSummary.h"

#include "app/FileBytes.h"
#include "formats/ByteReader.h"
#include "formats/PrayFile.h"

namespace {

struct WavFormat {
    std::uint16_t channels = 0;
    std::uint32_t samplesPerSecond = 0;
    std::uint32_t bytesPerSecond = 0;
    std::uint16_t bitsPerSample = 0;
};

// Gets the reader by value, so the caller's place stays at the start of the chunk and the whole
// chunk can be skipped by its size.
bool ReadFormat(ByteReader reader, WavFormat& format) {
    return reader.Skip(2) && reader.ReadU16(format.channels) && reader.ReadU32(format.samplesPerSecond) &&
           reader.ReadU32(format.bytesPerSecond) && reader.Skip(2) && reader.ReadU16(format.bitsPerSample);
}

// Finds the format and the length that the sound's data claims to have. False when there is no format.
bool ReadHeader(std::span<const std::uint8_t> file, WavFormat& format, std::uint32_t& dataSize) {
    constexpr std::size_t smallestFile = 44;
    ByteReader reader(file);
    std::uint32_t riff = 0;
    std::uint32_t wave = 0;
    if (file.size() < smallestFile || !reader.ReadU32(riff) || !reader.Skip(4) || !reader.ReadU32(wave) ||
        riff != PackChunkType("RIFF") || wave != PackChunkType("WAVE"))
        return false;

    bool hasFormat = false;
    std::uint32_t type = 0;
    std::uint32_t size = 0;
    while (reader.ReadU32(type) && reader.ReadU32(size)) {
        if (type == PackChunkType("data")) {
            // The walk ends here, so a format chunk has to come before the data. Without a data
            // chunk the size stays 0.
            dataSize = size;
            break;
        }
        if (type == PackChunkType("fmt ") && size >= 16 && reader.Has(size))
            hasFormat = ReadFormat(reader, format);
        // Chunks are padded to an even length: one of 5 bytes takes 6. The sum has 64 bits,
        // because 0xFFFFFFFF + 1 would be 0 in 32.
        if (!reader.Skip(std::uint64_t{size} + size % 2)) break;
    }
    return hasFormat;
}

} // namespace

wxString SummarizeWav(std::span<const std::uint8_t> file) {
    const wxString fileSize = FormatByteSize(file.size());
    WavFormat format;
    std::uint32_t dataSize = 0;
    if (!ReadHeader(file, format, dataSize)) return "WAV (unparseable header)  " + fileSize;

    // 176400 bytes at 88200 a second are 2.00 s. A rate of 0 gives 0 instead of a division by it.
    const double seconds = format.bytesPerSecond == 0 ? 0 : 1.0 * dataSize / format.bytesPerSecond;
    const char* channels = format.channels == 1 ? "mono" : format.channels == 2 ? "stereo" : "multichannel";
    return wxString::Format("WAV  %u Hz  %u-bit  %s  %.2f s  (%s)", format.samplesPerSecond,
                            format.bitsPerSample, channels, seconds, fileSize);
}
