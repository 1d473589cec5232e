/*
 * Reads and writes PRAY files: a magic number, then chunks that each have a fixed header and
 * content that may be compressed with zlib. Reading goes in two steps: the headers are walked one
 * after the other, since each tells where the next begins, and then the contents are unpacked on
 * several cores. FindPrayChunks does just the first step, and ReadPrayChunk reads a single chunk
 * from a place found that way. Writing packs the contents on several cores before it appends them
 * in order. Packed bytes are kept beside the plain ones, so unchanged content need not be
 * compressed again.
 */
#include "formats/PrayFile.h"

#include <algorithm>

#include <zlib.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/AppendBytes.h"
#include "formats/ByteReader.h"
#include "formats/OnAllCores.h"

namespace {

constexpr std::uint32_t magic = PackChunkType("PRAY");
// The type, the name and three numbers: stored size, content size and flags.
constexpr std::size_t headerSize = 4 + prayNameFieldSize + 3 * 4;
constexpr std::uint32_t compressedFlag = 1;

void ReadName(ByteReader& reader, PrayChunk& chunk) {
    std::string field;
    reader.ReadText(prayNameFieldSize, field);
    chunk.name = field.substr(0, field.find('\0'));
    // A name ends at its first zero. If other bytes follow that zero, the whole field is kept, so
    // that AppendName can write it back unchanged.
    if (field.find_first_not_of('\0', chunk.name.size()) != field.npos)
        chunk.headerRest.nameField = std::move(field);
}

void AppendName(std::vector<std::uint8_t>& bytes, const PrayChunk& chunk) {
    const std::string& field = chunk.headerRest.nameField;
    // `c_str` compares the old field up to its first zero, so this holds as long as the chunk has
    // not been renamed. After a new name the old leftover bytes are dropped and the field is
    // filled with zeros.
    const bool isAsRead = field.size() == prayNameFieldSize && chunk.name == field.c_str();
    const std::string_view name = isAsRead ? field : chunk.name;
    // A name that is not written as read is cut to leave room for at least one closing zero.
    const std::size_t length = isAsRead ? prayNameFieldSize : std::min(name.size(), prayNameFieldSize - 1);
    bytes.insert(bytes.end(), name.begin(), name.begin() + length);
    bytes.resize(bytes.size() + prayNameFieldSize - length);
}

bool Decompress(const std::vector<std::uint8_t>& stored, std::uint32_t size, std::vector<std::uint8_t>& data,
                wxString& error) {
    // No stream grows more than this, so a damaged size in a small file claims little memory.
    constexpr std::size_t largestGrowth = 1032;
    // Ten stored bytes that claim 4 GB get 11 * 1032 = 11,352 bytes of memory. A stream that needs
    // more room than it gets makes `uncompress` fail.
    data.resize(std::min<std::size_t>(size, (stored.size() + 1) * largestGrowth));
    // Goes in as the room in `data` and comes back as the number of bytes written.
    uLongf produced = data.size();
    const int code = uncompress(data.data(), &produced, stored.data(), stored.size());
    if (code != Z_OK) return Fail(error, wxString::Format("zlib decompression failed (code %d)", code));
    return produced == size ||
           Fail(error, wxString::Format("Decompressed size mismatch: expected %u, got %lu", size, produced));
}

// A chunk whose content still stands in the file.
struct StoredChunk {
    PrayChunk chunk;
    // A view of the file's bytes, which must stay until ReadContent has copied it.
    std::span<const std::uint8_t> stored;
    std::uint32_t contentSize = 0;
};

// Moves on to the next chunk.
bool ReadHeader(ByteReader& reader, StoredChunk& read, wxString& error) {
    // Checked once for the whole header, so the reads below need no checks of their own.
    if (!reader.Has(headerSize))
        return Fail(error,
                    wxString::Format("PRAY file has %zu trailing bytes after the last complete chunk header",
                                     reader.Remaining()));
    PrayChunk& chunk = read.chunk;
    std::uint32_t storedSize = 0;
    reader.ReadU32(chunk.type);
    ReadName(reader, chunk);
    reader.ReadU32(storedSize);
    reader.ReadU32(read.contentSize);
    reader.ReadU32(chunk.headerRest.flags);
    // This bit lives in `compressed` from here on, and AppendPrayChunk puts it back. The other
    // flags are kept as they were read.
    chunk.compressed = chunk.headerRest.flags & compressedFlag;
    chunk.headerRest.flags &= ~compressedFlag;
    // Leaves the reader at the next header. Since a chunk takes at least the header's length, the
    // loops over chunks come to an end.
    return reader.ReadBytes(storedSize, read.stored) ||
           Fail(error, wxString::Format("PRAY chunk '%s' data extends past EOF (offset=%zu, "
                                        "compressedSize=%u, fileSize=%zu)",
                                        DecodeCreaturesText(chunk.name), reader.Position(), storedSize,
                                        reader.Size()));
}

// `total` counts the content of all compressed chunks so far.
bool HasPlausibleSize(const StoredChunk& read, std::size_t& total, wxString& error) {
    const std::uint32_t size = read.contentSize;
    const wxString name = DecodeCreaturesText(read.chunk.name);
    if (!read.chunk.compressed)
        return read.stored.size() == size ||
               Fail(error, wxString::Format("Chunk '%s': uncompressed chunk has size mismatch (%zu != %u)",
                                            name, read.stored.size(), size));
    // `total` does not exceed the limit before this line, so the subtraction cannot wrap, as a sum
    // of the two might. ReadPray runs this check for all chunks before it unpacks any.
    if (size > largestPrayTotal - total)
        return Fail(error,
                    wxString::Format("Refusing to decompress chunk '%s': the file's chunks declare more "
                                     "than %zu bytes in total (likely malformed file)",
                                     name, largestPrayTotal));
    total += size;
    return size <= largestPrayContent ||
           Fail(error,
                wxString::Format("Chunk '%s': Refusing to decompress: declared uncompressed size %u exceeds "
                                 "%zu-byte safety cap (likely malformed file)",
                                 name, size, largestPrayContent));
}

bool ReadContent(StoredChunk& read, wxString& error) {
    std::vector<std::uint8_t> stored(read.stored.begin(), read.stored.end());
    if (!read.chunk.compressed) {
        read.chunk.data = std::move(stored);
        return true;
    }
    wxString reason;
    std::vector<std::uint8_t> data;
    if (!Decompress(stored, read.contentSize, data, reason))
        return Fail(error, wxString::Format("Chunk '%s': %s", DecodeCreaturesText(read.chunk.name), reason));
    // Keeps the stored bytes as the packed form, which lets PackContents skip this chunk when it
    // is saved again.
    read.chunk.data = {std::move(data), std::move(stored)};
    return true;
}

bool PassMagic(ByteReader& reader, wxString& error) {
    std::uint32_t start = 0;
    return (reader.ReadU32(start) && start == magic) ||
           Fail(error, "Not a valid PRAY file (missing 'PRAY' magic)");
}

} // namespace

std::string UnpackChunkType(std::uint32_t type) {
    std::string characters;
    // The lowest byte is the first character: 0x59415250 gives "PRAY".
    for (int shift = 0; shift < 32; shift += 8)
        characters += static_cast<char>(type >> shift);
    return characters;
}

bool ReadPray(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunk>& chunks, wxString& error) {
    chunks.clear();
    ByteReader reader(bytes);
    if (!PassMagic(reader, error)) return false;
    std::vector<StoredChunk> read;
    std::size_t total = 0;
    // Held back at first, because damage in the content of an earlier chunk is to be reported
    // before it.
    wxString fault; // of the chunk behind those that were read
    while (reader.Remaining() > 0 && fault.empty()) {
        StoredChunk next;
        if (ReadHeader(reader, next, fault) && HasPlausibleSize(next, total, fault))
            read.push_back(std::move(next));
    }
    // Runs on several threads at once. Each call touches just its own element of `read`, which
    // must not grow meanwhile.
    const auto unpack = [&](std::size_t place, wxString& reason) { return ReadContent(read[place], reason); };
    if (!ForEachOnAllCores(read.size(), bytes.size(), error, unpack)) return false;
    // Chunks before a faulty header are still handed over, although the result is then false. If
    // unpacking fails, `chunks` stays empty.
    for (StoredChunk& each : read)
        chunks.push_back(std::move(each.chunk));
    return fault.empty() || Fail(error, fault);
}

bool FindPrayChunks(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunkPlace>& places,
                    wxString& error) {
    places.clear();
    ByteReader reader(bytes);
    if (!PassMagic(reader, error)) return false;
    while (reader.Remaining() > 0) {
        // Taken before ReadHeader moves the reader on. A place reaches from here to the end of the
        // chunk's stored bytes.
        const std::size_t start = reader.Position();
        StoredChunk read;
        if (!ReadHeader(reader, read, error)) return false;
        places.push_back({read.chunk.type, read.chunk.name, start, reader.Position()});
    }
    return true;
}

bool ReadPrayChunk(const std::vector<std::uint8_t>& bytes, const PrayChunkPlace& place, PrayChunk& chunk,
                   wxString& error) {
    // `place` must come from these same bytes, since a header is read from wherever it points.
    ByteReader reader(bytes, place.start);
    StoredChunk read;
    std::size_t total = 0;
    if (!ReadHeader(reader, read, error) || !HasPlausibleSize(read, total, error) ||
        !ReadContent(read, error))
        return false;
    chunk = std::move(read.chunk);
    return true;
}

bool AppendPrayChunk(std::vector<std::uint8_t>& bytes, const PrayChunk& chunk, wxString& error) {
    // Packing changes the content, so it is done on a copy. The packed form is made before
    // anything is appended, and a failure leaves `bytes` as it was.
    ChunkContent content = chunk.data;
    if (chunk.compressed && !PackContents({&content}, error)) return false;
    const std::vector<std::uint8_t>& plain = content;
    const std::vector<std::uint8_t>& payload = chunk.compressed ? content.Packed() : plain;

    AppendU32LE(bytes, chunk.type);
    AppendName(bytes, chunk);
    AppendU32LE(bytes, payload.size());
    // The plain size, even for a compressed chunk. Without compression it equals the stored size,
    // as HasPlausibleSize demands on reading.
    AppendU32LE(bytes, content.size());
    AppendU32LE(bytes, chunk.headerRest.flags | (chunk.compressed ? compressedFlag : 0));
    AppendPart(bytes, payload);
    return true;
}

bool WritePray(const std::vector<PrayChunk>& chunks, std::vector<std::uint8_t>& bytes, wxString& error) {
    bytes.clear();
    // A copy, so the caller's chunks stay as they are. `contents` points into it, so it must not
    // grow after this.
    std::vector<PrayChunk> packed = chunks;
    std::vector<ChunkContent*> contents;
    for (PrayChunk& chunk : packed)
        if (chunk.compressed) contents.push_back(&chunk.data);
    // Packs the chunks together so that they share the cores. AppendPrayChunk then finds the
    // packed form ready.
    if (!PackContents(contents, error)) return false;

    std::size_t size = sizeof magic;
    for (const PrayChunk& chunk : packed)
        size += headerSize + (chunk.compressed ? chunk.data.Packed().size() : chunk.data.size());
    bytes.reserve(size);
    AppendU32LE(bytes, magic);
    return std::ranges::all_of(packed,
                               [&](const PrayChunk& chunk) { return AppendPrayChunk(bytes, chunk, error); });
}

bool LoadPrayFile(const wxString& path, std::vector<PrayChunk>& chunks, wxString& error) {
    std::vector<std::uint8_t> bytes;
    return ReadFileBytes(path, bytes, error) && ReadPray(bytes, chunks, error);
}

bool SavePrayFile(const wxString& path, const std::vector<PrayChunk>& chunks, wxString& error) {
    std::vector<std::uint8_t> bytes;
    // The file is not touched until the bytes are complete, so a failure to pack leaves the old
    // one in place.
    return WritePray(chunks, bytes, error) && AtomicWriteFile(path, bytes, error);
}

bool CompressChunk(const std::vector<std::uint8_t>& source, std::vector<std::uint8_t>& target,
                   wxString& error) {
    // The most that zlib can need for this length, so the room suffices. The real length is known
    // only after the call.
    uLongf length = compressBound(source.size());
    target.assign(length, 0);
    const int code = compress(target.data(), &length, source.data(), source.size());
    if (code != Z_OK) return Fail(error, wxString::Format("zlib compression failed (code %d)", code));
    target.resize(length);
    return true;
}

bool PackContents(const std::vector<ChunkContent*>& contents, wxString& error) {
    // Counts just what still needs work, as this decides the number of threads: 250,000 bytes
    // allow at most 3, and none left to pack means a single one. Empty means not packed yet, since
    // zlib gives some bytes even for empty content.
    std::size_t bytes = 0;
    for (const ChunkContent* content : contents)
        if (content->Packed().empty()) bytes += content->size();
    return ForEachOnAllCores(contents.size(), bytes, error, [&](std::size_t place, wxString& reason) {
        // The pointers must differ from each other, or two threads could change the same content
        // at once.
        ChunkContent& content = *contents[place];
        if (!content.Packed().empty()) return true;
        std::vector<std::uint8_t> packed;
        if (!CompressChunk(content, packed, reason)) return false;
        content.SetPacked(std::move(packed));
        return true;
    });
}
