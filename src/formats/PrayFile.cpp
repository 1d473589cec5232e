#include "formats/PrayFile.h"

#include <algorithm>

#include <zlib.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/AppendBytes.h"
#include "formats/ByteReader.h"

namespace {

constexpr std::uint32_t magic = PackChunkType("PRAY");
constexpr std::size_t headerSize = 4 + prayNameFieldSize + 3 * 4;
constexpr std::size_t largestContent = 0x10000000;
constexpr std::size_t largestTotal = 0x40000000;
constexpr std::uint32_t compressedFlag = 1;

void ReadName(ByteReader& reader, PrayChunk& chunk) {
    std::string field;
    reader.ReadText(prayNameFieldSize, field);
    chunk.name = field.substr(0, field.find('\0'));
    if (field.find_first_not_of('\0', chunk.name.size()) != field.npos) chunk.storedName = std::move(field);
}

void AppendName(std::vector<std::uint8_t>& bytes, const PrayChunk& chunk) {
    const bool isAsRead =
        chunk.storedName.size() == prayNameFieldSize && chunk.name == chunk.storedName.c_str();
    const std::string_view name = isAsRead ? chunk.storedName : chunk.name;
    const std::size_t length = isAsRead ? prayNameFieldSize : std::min(name.size(), prayNameFieldSize - 1);
    bytes.insert(bytes.end(), name.begin(), name.begin() + length);
    bytes.resize(bytes.size() + prayNameFieldSize - length);
}

bool Decompress(const std::vector<std::uint8_t>& stored, std::uint32_t size, std::vector<std::uint8_t>& data,
                wxString& error) {
    if (size > largestContent)
        return Fail(error, wxString::Format("Refusing to decompress: declared uncompressed size %u exceeds "
                                            "%zu-byte safety cap (likely malformed file)",
                                            size, largestContent));
    // No stream grows more than this, so a damaged size in a small file claims little memory.
    constexpr std::size_t largestGrowth = 1032;
    data.resize(std::min<std::size_t>(size, (stored.size() + 1) * largestGrowth));
    uLongf produced = data.size();
    const int code = uncompress(data.data(), &produced, stored.data(), stored.size());
    if (code != Z_OK) return Fail(error, wxString::Format("zlib decompression failed (code %d)", code));
    return produced == size ||
           Fail(error, wxString::Format("Decompressed size mismatch: expected %u, got %lu", size, produced));
}

// `total` counts the content of all compressed chunks so far.
bool ReadCompressedContent(PrayChunk& chunk, std::vector<std::uint8_t> stored, std::uint32_t size,
                           std::size_t& total, wxString& error) {
    if (size > largestTotal - total)
        return Fail(error,
                    wxString::Format("Refusing to decompress chunk '%s': the file's chunks declare more "
                                     "than %zu bytes in total (likely malformed file)",
                                     DecodeCreaturesText(chunk.name), largestTotal));
    wxString reason;
    std::vector<std::uint8_t> data;
    if (!Decompress(stored, size, data, reason))
        return Fail(error, wxString::Format("Chunk '%s': %s", DecodeCreaturesText(chunk.name), reason));
    chunk.data = {std::move(data), std::move(stored)};
    total += size;
    return true;
}

struct ChunkSizes {
    std::uint32_t stored = 0;
    std::uint32_t content = 0;
};

// Everything but the content, which stands behind it and is all there.
bool ReadHeader(ByteReader& reader, PrayChunk& chunk, ChunkSizes& sizes, wxString& error) {
    if (!reader.Has(headerSize))
        return Fail(error,
                    wxString::Format("PRAY file has %zu trailing bytes after the last complete chunk header",
                                     reader.Remaining()));
    std::uint32_t flags = 0;
    reader.ReadU32(chunk.type);
    ReadName(reader, chunk);
    reader.ReadU32(sizes.stored);
    reader.ReadU32(sizes.content);
    reader.ReadU32(flags);
    chunk.compressed = flags & compressedFlag;
    return reader.Has(sizes.stored) ||
           Fail(error, wxString::Format("PRAY chunk '%s' data extends past EOF (offset=%zu, "
                                        "compressedSize=%u, fileSize=%zu)",
                                        DecodeCreaturesText(chunk.name), reader.Position(), sizes.stored,
                                        reader.Size()));
}

bool ReadChunk(ByteReader& reader, PrayChunk& chunk, std::size_t& total, wxString& error) {
    ChunkSizes sizes;
    if (!ReadHeader(reader, chunk, sizes, error)) return false;
    std::vector<std::uint8_t> stored;
    reader.ReadBytes(sizes.stored, stored);
    if (chunk.compressed) return ReadCompressedContent(chunk, std::move(stored), sizes.content, total, error);
    chunk.data = std::move(stored);
    return sizes.stored == sizes.content ||
           Fail(error, wxString::Format("Chunk '%s': uncompressed chunk has size mismatch (%u != %u)",
                                        DecodeCreaturesText(chunk.name), sizes.stored, sizes.content));
}

bool PassMagic(ByteReader& reader, wxString& error) {
    std::uint32_t start = 0;
    return (reader.ReadU32(start) && start == magic) ||
           Fail(error, "Not a valid PRAY file (missing 'PRAY' magic)");
}

} // namespace

std::string UnpackChunkType(std::uint32_t type) {
    std::string characters;
    for (int shift = 0; shift < 32; shift += 8)
        characters += static_cast<char>(type >> shift);
    return characters;
}

bool ReadPray(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunk>& chunks, wxString& error) {
    chunks.clear();
    ByteReader reader(bytes);
    if (!PassMagic(reader, error)) return false;
    std::size_t total = 0;
    while (reader.Remaining() > 0) {
        PrayChunk chunk;
        if (!ReadChunk(reader, chunk, total, error)) return false;
        chunks.push_back(std::move(chunk));
    }
    return true;
}

bool FindPrayChunks(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunkPlace>& places,
                    wxString& error) {
    places.clear();
    ByteReader reader(bytes);
    if (!PassMagic(reader, error)) return false;
    while (reader.Remaining() > 0) {
        const std::size_t start = reader.Position();
        PrayChunk chunk;
        ChunkSizes sizes;
        if (!ReadHeader(reader, chunk, sizes, error)) return false;
        reader.Skip(sizes.stored);
        places.push_back({chunk.type, chunk.name, start, reader.Position()});
    }
    return true;
}

bool ReadPrayChunk(const std::vector<std::uint8_t>& bytes, const PrayChunkPlace& place, PrayChunk& chunk,
                   wxString& error) {
    ByteReader reader(bytes, place.start);
    std::size_t total = 0;
    return ReadChunk(reader, chunk, total, error);
}

bool AppendPrayChunk(std::vector<std::uint8_t>& bytes, const PrayChunk& chunk, wxString& error) {
    const bool isPacked = chunk.compressed && !chunk.data.Packed().empty();
    std::vector<std::uint8_t> packed;
    if (chunk.compressed && !isPacked && !CompressChunk(chunk.data, packed, error)) return false;
    const std::vector<std::uint8_t>& content = chunk.data;
    const auto& payload = !chunk.compressed ? content : isPacked ? chunk.data.Packed() : packed;

    AppendU32LE(bytes, chunk.type);
    AppendName(bytes, chunk);
    AppendU32LE(bytes, payload.size());
    AppendU32LE(bytes, chunk.data.size());
    AppendU32LE(bytes, chunk.compressed ? compressedFlag : 0);
    AppendPart(bytes, payload);
    return true;
}

bool WritePray(const std::vector<PrayChunk>& chunks, std::vector<std::uint8_t>& bytes, wxString& error) {
    bytes.clear();
    std::size_t size = sizeof magic;
    for (const PrayChunk& chunk : chunks)
        size += headerSize + (chunk.compressed ? chunk.data.Packed().size() : chunk.data.size());
    bytes.reserve(size);
    AppendU32LE(bytes, magic);
    return std::ranges::all_of(chunks,
                               [&](const PrayChunk& chunk) { return AppendPrayChunk(bytes, chunk, error); });
}

bool LoadPrayFile(const wxString& path, std::vector<PrayChunk>& chunks, wxString& error) {
    std::vector<std::uint8_t> bytes;
    return ReadFileBytes(path, bytes, error) && ReadPray(bytes, chunks, error);
}

bool SavePrayFile(const wxString& path, const std::vector<PrayChunk>& chunks, wxString& error) {
    std::vector<std::uint8_t> bytes;
    return WritePray(chunks, bytes, error) && AtomicWriteFile(path, bytes, error);
}

bool CompressChunk(const std::vector<std::uint8_t>& source, std::vector<std::uint8_t>& target,
                   wxString& error) {
    uLongf length = compressBound(source.size());
    target.assign(length, 0);
    const int code = compress(target.data(), &length, source.data(), source.size());
    if (code != Z_OK) return Fail(error, wxString::Format("zlib compression failed (code %d)", code));
    target.resize(length);
    return true;
}
