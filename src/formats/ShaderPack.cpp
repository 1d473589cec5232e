/*
 * Reads and writes a container of shader parts: a header, a table with tag, offset and size of
 * each part, then the parts themselves. Reading checks the header and the table before it uses
 * them, notes the size of each part it knows and looks inside just two, the GLSL source and the
 * META values. Writing lays out the same format, with one table of sections giving the tags for
 * both directions.
 */
#include "formats/ShaderPack.h"

#include "formats/AppendBytes.h"
#include "formats/ByteReader.h"
#include "formats/PrayFile.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

constexpr std::string_view magic = "OESHADPK";
constexpr std::uint32_t writtenVersion = 1;
constexpr std::uint32_t fewestSections = 4;
constexpr std::uint32_t mostSections = 7;
// The magic takes 8 bytes, and four numbers of 4 bytes follow: two versions, the section count and
// one that reading skips. A table entry is three such numbers.
constexpr std::size_t headerSize = 24;
constexpr std::size_t entrySize = 12;

// In the order in which they are written.
struct Section {
    std::uint32_t tag;
    std::uint32_t ShaderPack::*size;
};
// WriteShaderPack pairs this table with its contents by index, so both must keep the same order.
// DXBC has to stay last, since it is left out by shortening the count.
constexpr Section sections[] = {
    {PackChunkType("GLSL"), &ShaderPack::glslSize}, {PackChunkType("SPV "), &ShaderPack::spvSize},
    {PackChunkType("MSL "), &ShaderPack::mslSize},  {PackChunkType("HL51"), &ShaderPack::hlslSize},
    {PackChunkType("META"), &ShaderPack::metaSize}, {PackChunkType("DXIL"), &ShaderPack::dxilSize},
    {PackChunkType("DXBC"), &ShaderPack::dxbcSize}};

// A shorter part leaves the later values as they are.
void ReadMeta(Bytes content, ShaderPack& pack) {
    // A part of 12 bytes sets left, top and right, and leaves bottom at 0 and sceneGrab false.
    // Only the lowest bit of the flags counts.
    ByteReader reader(content);
    std::uint32_t flags = 0;
    if (reader.ReadU32(pack.bleedLeft) && reader.ReadU32(pack.bleedTop) && reader.ReadU32(pack.bleedRight) &&
        reader.ReadU32(pack.bleedBottom) && reader.ReadU32(flags))
        pack.sceneGrab = flags & 1;
}

// An unknown tag is passed over and is no error. If a tag comes twice, the later part replaces the
// earlier one.
void TakeSection(std::uint32_t tag, Bytes content, ShaderPack& pack) {
    const auto* section = std::ranges::find(sections, tag, &Section::tag);
    if (section == std::end(sections)) return;
    pack.*section->size = static_cast<std::uint32_t>(content.size());
    if (tag == PackChunkType("GLSL")) pack.glslSource.assign(content.begin(), content.end());
    if (tag == PackChunkType("META")) ReadMeta(content, pack);
}

// Gives what is wrong with the file, or nothing.
wxString Read(Bytes file, ShaderPack& pack) {
    if (file.size() < headerSize) return "file is too small to be a .oeshad container";
    ByteReader reader(file);
    std::string start;
    std::uint32_t count = 0;
    reader.ReadText(magic.size(), start);
    if (start != magic) return "not a .oeshad container (bad magic)";
    reader.ReadU32(pack.containerVersion);
    reader.ReadU32(pack.interfaceVersion);
    reader.ReadU32(count);
    // Skips the fourth number: the reader stands at 20, the table starts at 24.
    reader.Seek(headerSize);
    if (count < fewestSections || count > mostSections)
        return wxString::Format("unexpected section count %u (expected %u..%u)", count, fewestSections,
                                mostSections);
    // Six sections put the data at 24 + 6 * 12 = 96. The count has been limited by now, so the
    // product stays small.
    const std::size_t dataStart = headerSize + count * entrySize;
    if (file.size() < dataStart) return "truncated .oeshad section table";

    for (std::uint32_t i = 0; i < count; ++i) {
        std::uint32_t tag = 0;
        std::uint32_t offset = 0;
        std::uint32_t size = 0;
        reader.ReadU32(tag);
        reader.ReadU32(offset);
        reader.ReadU32(size);
        // Offsets count from the start of the file. The sum needs 64 bits: 0xFFFFFFF0 + 0x20 would
        // wrap to 0x10 in 32 bits and pass. An empty part may stand right at the end of the file.
        if (offset < dataStart || std::uint64_t{offset} + size > file.size())
            return wxString::Format("section %u runs outside the file (offset %u, size %u)", i, offset, size);
        TakeSection(tag, file.subspan(offset, size), pack);
    }
    return "";
}

} // namespace

ShaderPack ReadShaderPack(Bytes file) {
    ShaderPack pack;
    pack.error = Read(file, pack);
    pack.ok = pack.error.empty();
    return pack;
}

std::vector<std::uint8_t> WriteShaderPack(Bytes glsl, Bytes spv, Bytes msl, Bytes hl51, Bytes meta,
                                          Bytes dxil, Bytes dxbc) {
    const Bytes contents[] = {glsl, spv, msl, hl51, meta, dxil, dxbc};
    // Only an empty dxbc loses its entry; other empty parts keep theirs with size 0.
    const std::size_t count = std::size(contents) - (dxbc.empty() ? 1 : 0);
    std::vector<std::uint8_t> file(magic.begin(), magic.end());
    for (const std::size_t value :
         {std::size_t{writtenVersion}, std::size_t{writtenVersion}, count, std::size_t{0}})
        AppendU32LE(file, value);
    // Offsets are worked out before any part is appended. With six parts and a glsl of 100 bytes,
    // glsl stands at 96 and spv at 196.
    std::size_t offset = headerSize + count * entrySize;
    for (std::size_t i = 0; i < count; ++i) {
        AppendU32LE(file, sections[i].tag);
        AppendU32LE(file, offset);
        AppendU32LE(file, contents[i].size());
        offset += contents[i].size();
    }
    for (std::size_t i = 0; i < count; ++i)
        AppendPart(file, contents[i]);
    return file;
}

// Must keep the order in which ReadMeta reads: four margins, then the flags, 20 bytes in all.
std::vector<std::uint8_t> BuildShaderMeta(const std::array<std::int32_t, 4>& margins, bool sceneGrab) {
    std::vector<std::uint8_t> meta;
    for (const std::int32_t margin : margins)
        AppendU32LE(meta, static_cast<std::uint32_t>(margin));
    AppendU32LE(meta, sceneGrab ? 1 : 0);
    return meta;
}
