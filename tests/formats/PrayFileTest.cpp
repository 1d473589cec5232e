/*
 * Checks reading and writing of PRAY files: a four-byte magic, then chunks of a 144-byte header
 * and its data. The tests build files by hand, pass them to ReadPray and compare the chunks, the
 * error text or what WritePray makes of the chunks again. Untouched chunks must come back byte for
 * byte, edited ones are built anew, and damage must be named exactly.
 */
#include "formats/PrayFile.h"

#include "formats/RawBytes.h"

namespace {

std::vector<PrayChunk> Read(const std::string& file) {
    std::vector<PrayChunk> chunks;
    wxString error;
    EXPECT_TRUE(ReadPray(Bytes(file), chunks, error)) << error;
    return chunks;
}

std::string Write(const std::vector<PrayChunk>& chunks) {
    std::vector<std::uint8_t> bytes;
    wxString error;
    EXPECT_TRUE(WritePray(chunks, bytes, error)) << error;
    return Text(bytes);
}

// An empty result means that the file was read, so a case that expects a message also fails when
// the damage goes unnoticed.
std::string ErrorOf(const std::string& file) {
    std::vector<PrayChunk> chunks;
    wxString error;
    return ReadPray(Bytes(file), chunks, error) ? "" : error.utf8_string();
}

} // namespace

// The packed chunks are deflated at Z_BEST_SPEED, while WritePray packs new content at the default
// level. Equal bytes therefore show that the stored stream is kept and not packed again. The
// order, repeated names and the flag 0x100 must survive, too.
TEST(FormatsPrayFile, ComesBackByteForByte) {
    const std::string text(5000, 'x');
    const std::string files[] = {
        "PRAY",
        "PRAY" + PackedChunk("DSAG", "Pump", text) + PlainChunk("FILE", "pump.c16", text) +
            PackedChunk("FILE", "empty", "") + PlainChunk("????", "", "") +
            PlainChunk("FILE", "pump.c16", "2"),
        // Some tools leave old memory behind the name.
        "PRAY" + PlainChunk("FILE", std::string("a.wav\0old memory", 16), "RIFF"),
        "PRAY" + PlainChunk("FILE", std::string(127, 'n'), "RIFF"),
        "PRAY" + PrayHeader("FILE", "a.wav", 4, 4, 0x100) + "RIFF",
    };
    for (const std::string& file : files)
        EXPECT_EQ(Write(Read(file)), file);
}

TEST(FormatsPrayFile, ReadsNamesAndContent) {
    const std::string name128(128, 'n');
    // The first name ends at its NUL. The second fills all 128 bytes without one, so the reader
    // must stop at the end of the field. Of the flags 0xFFFFFFFE bit 0 alone is clear, which makes
    // the data plain.
    const auto chunks = Read("PRAY" + PackedChunk("DSAG", std::string("Pump\0old", 8), "content") +
                             PrayHeader("FILE", name128, 1, 1, 0xFFFFFFFE) + "x");
    ASSERT_EQ(chunks.size(), 2u);
    EXPECT_EQ(UnpackChunkType(chunks[0].type), "DSAG");
    EXPECT_EQ(chunks[0].name, "Pump");
    EXPECT_EQ(Text(chunks[0].data), "content");
    EXPECT_TRUE(chunks[0].compressed);
    EXPECT_EQ(chunks[1].name, name128);
    EXPECT_FALSE(chunks[1].compressed);

    // A name must leave room for a NUL.
    EXPECT_EQ(Write({chunks[1]}), "PRAY" + PrayHeader("FILE", std::string(127, 'n'), 1, 1, 0xFFFFFFFE) + "x");
}

TEST(FormatsPrayFile, WritesEditedChunks) {
    auto chunks = Read("PRAY" + PackedChunk("DSAG", std::string("Pump\0old", 8), "content"));
    // A new name also drops the old bytes behind the NUL: the expected header has zeros after
    // "Pumps".
    chunks[0].name = "Pumps";
    chunks[0].data = Bytes("other content");
    // Without its packed bytes the content is deflated again on writing, here 13 bytes at the
    // default level.
    chunks[0].data.SetPacked({});
    const std::string packed = Deflate("other content", Z_DEFAULT_COMPRESSION);
    EXPECT_EQ(Write(chunks), "PRAY" + PrayHeader("DSAG", "Pumps", packed.size(), 13, 1) + packed);

    chunks[0].compressed = false;
    EXPECT_EQ(Write(chunks), "PRAY" + PlainChunk("DSAG", "Pumps", "other content"));
}

TEST(FormatsPrayFile, NamesTheDamage) {
    const std::string packed = Deflate("content");
    const auto size = static_cast<std::uint32_t>(packed.size());
    const std::string whole = "PRAY" + PlainChunk("FILE", "a", "12");
    // Data begins at 4 + 144 = 148, and a stored size of 4294967295 would wrap a 32-bit sum to
    // 147, which seems to fit. zlib's -3 is Z_DATA_ERROR; -5 is Z_BUF_ERROR, for a stream cut
    // short as well as for 7 bytes where 6 are declared. One chunk may declare 0x10000000 bytes
    // but not one more. The total is checked before that limit, as the last case shows.
    const struct {
        std::string file;
        const char* error;
    } cases[] = {
        {"", "Not a valid PRAY file (missing 'PRAY' magic)"},
        {"PRA", "Not a valid PRAY file (missing 'PRAY' magic)"},
        {"cob2" + whole, "Not a valid PRAY file (missing 'PRAY' magic)"},
        {whole + "x", "PRAY file has 1 trailing bytes after the last complete chunk header"},
        {whole + std::string(143, '\0'),
         "PRAY file has 143 trailing bytes after the last complete chunk header"},
        {whole.substr(0, whole.size() - 1),
         "PRAY chunk 'a' data extends past EOF (offset=148, compressedSize=2, fileSize=149)"},
        {"PRAY" + PrayHeader("FILE", "\x80", 0xFFFFFFFF, 1, 0),
         "PRAY chunk '\u20ac' data extends past EOF (offset=148, compressedSize=4294967295, fileSize=148)"},
        {"PRAY" + PrayHeader("FILE", "a", 2, 3, 0) + "12",
         "Chunk 'a': uncompressed chunk has size mismatch (2 != 3)"},
        {"PRAY" + PrayHeader("FILE", "a", 2, 3, 1) + "12", "Chunk 'a': zlib decompression failed (code -3)"},
        {"PRAY" + PrayHeader("FILE", "a", 0, 9, 1), "Chunk 'a': zlib decompression failed (code -3)"},
        {"PRAY" + PrayHeader("FILE", "a", size - 1, 7, 1) + packed.substr(0, size - 1),
         "Chunk 'a': zlib decompression failed (code -5)"},
        {"PRAY" + PrayHeader("FILE", "a", size, 6, 1) + packed,
         "Chunk 'a': zlib decompression failed (code -5)"},
        {"PRAY" + PrayHeader("FILE", "a", size, 0x10000000, 1) + packed,
         "Chunk 'a': Decompressed size mismatch: expected 268435456, got 7"},
        {"PRAY" + PrayHeader("FILE", "a", size, 0x10000001, 1) + packed,
         "Chunk 'a': Refusing to decompress: declared uncompressed size 268435457 exceeds 268435456-byte "
         "safety cap (likely malformed file)"},
        {"PRAY" + PackedChunk("FILE", "b", "1") + PrayHeader("FILE", "c", 0, 9, 1) +
             PrayHeader("FILE", "d", 0, 9, 1) + PrayHeader("FILE", "e", 1, 2, 0),
         "Chunk 'c': zlib decompression failed (code -3)"},
        {"PRAY" + PackedChunk("FILE", "b", "1") + PrayHeader("FILE", "a", size, 0x40000000, 1) + packed,
         "Refusing to decompress chunk 'a': the file's chunks declare more than 1073741824 bytes in total "
         "(likely malformed file)"},
    };
    // If several chunks are broken, as c, d and e are, the first one in the file is named.
    for (const auto& c : cases)
        EXPECT_EQ(ErrorOf(c.file), c.error);
}
