/*
 * Reads COB files of both games into a CobDocument. ReadCob loads the file and looks at its first
 * four bytes: the cob2 mark leads to a series of typed blocks, anything else is read as a single
 * C1 agent. ReadBlock gives each C2 payload to a PayloadReader and notes its place in blockOrder,
 * from which CobWriter can restore the order. Bytes and blocks that are not understood are kept
 * rather than dropped. Fields are read strictly in file order, so the order of the calls is the
 * file format.
 */
#include "formats/CobReader.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/CobBytes.h"
#include "formats/CobWriter.h"
#include "formats/ContainerScripts.h"
#include "formats/PrayFile.h"

namespace {

constexpr std::uint32_t c2Magic = PackChunkType("cob2");
constexpr std::uint32_t agentBlock = PackChunkType("agnt");
constexpr std::uint32_t authorBlock = PackChunkType("auth");

// The file is cut off inside a number of so many bits.
bool CutOff(wxString& error, int bits) {
    return Fail(error, wxString::Format("Unexpected end of file (uint%d)", bits));
}

bool ReadU16(ByteReader& reader, std::uint16_t& value, wxString& error) {
    return reader.ReadU16(value) || CutOff(error, 16);
}

bool ReadU32(ByteReader& reader, std::uint32_t& value, wxString& error) {
    return reader.ReadU32(value) || CutOff(error, 32);
}

// The length takes one byte, or 0xFF and two bytes, or 0xFF, 0xFFFF and four bytes. A text of 300
// bytes starts with FF 2C 01. Each wider read overwrites length, and the last test can only hold
// after the 16-bit read, since one byte cannot reach 0xFFFF.
bool ReadC1String(ByteReader& reader, std::string& text, wxString& error) {
    std::uint32_t length = 0;
    if (!reader.ReadU8(length)) return CutOff(error, 8);
    if (length == 0xFF && !reader.ReadU16(length)) return CutOff(error, 16);
    if (length == 0xFFFF && !reader.ReadU32(length)) return CutOff(error, 32);
    return reader.ReadText(length, text) || Fail(error, "C1 string length exceeds file size");
}

bool ReadC1Strings(ByteReader& reader, std::uint16_t count, std::vector<std::string>& texts,
                   wxString& error) {
    // The count comes from the file and is not used to reserve memory; the list grows only as
    // strings are found. After a failure its last entry is the string that could not be read.
    for (; count > 0; --count)
        if (!ReadC1String(reader, texts.emplace_back(), error)) return false;
    return true;
}

bool ReadC1Picture(ByteReader& reader, CobAgent& agent, wxString& error) {
    std::uint32_t width = 0, height = 0;
    // The word follows the size even when the picture is empty, so it is read before the size is
    // tested.
    if (!ReadU32(reader, width, error) || !ReadU32(reader, height, error) ||
        !ReadU16(reader, agent.c1PictureWord, error))
        return false;
    if (width == 0 || height == 0) return true;
    std::span<const std::uint8_t> indices;
    // The product is taken in 64 bits; two 32-bit sizes could wrap to a small number and pass the
    // length check.
    if (!reader.ReadBytes(std::uint64_t{width} * height, indices))
        return Fail(error, "C1 picture data extends past EOF");
    // The file holds the bottom row first.
    agent.c1PictureIndices.reserve(indices.size());
    // Turns the rows over so that the stored indices start at the top. With height 3 the rows are
    // taken as 2, 1, 0; testing before the decrement lets the unsigned counter stop at zero.
    for (std::size_t row = height; row-- > 0;) {
        const auto pixels = indices.subspan(row * width, width);
        agent.c1PictureIndices.insert(agent.c1PictureIndices.end(), pixels.begin(), pixels.end());
    }
    return CobImageCodec::DecodeC1Picture(agent.c1PictureIndices, static_cast<std::int32_t>(width),
                                          static_cast<std::int32_t>(height), CobImageCodec::LoadC1Palette(),
                                          agent.picture);
}

// The game reads no further than the name. Other tools add a description, or bytes that are none.
void ReadC1End(ByteReader& reader, CobAgent& agent) {
    const std::size_t nameEnd = reader.Position();
    wxString noDescription;
    // A failed read is no error here, so its message goes into a string that is thrown away.
    agent.c1HasDescription = ReadC1String(reader, agent.description, noDescription);
    // Goes back over whatever the failed attempt consumed, so that trailingBytes receives all
    // bytes after the name.
    if (!agent.c1HasDescription) reader.Seek(nameEnd);
    reader.ReadBytes(reader.Remaining(), agent.trailingBytes);
}

// Both script counts come before the scripts, and the picture stands between scripts and name. The
// chain stops at the first failed read, so the message names that one.
bool ReadC1Agent(ByteReader& reader, CobAgent& agent, wxString& error) {
    std::uint16_t version = 0, eventCount = 0, installCount = 0;
    if (!ReadU16(reader, version, error)) return false;
    if (version != 1) return Fail(error, wxString::Format("Unexpected C1 COB version: %u", version));
    if (!ReadU16(reader, agent.quantity, error) || !ReadU32(reader, agent.expiryMonth, error) ||
        !ReadU32(reader, agent.expiryDay, error) || !ReadU32(reader, agent.expiryYear, error) ||
        !ReadU16(reader, eventCount, error) || !ReadU16(reader, installCount, error) ||
        !ReadU16(reader, agent.c1HeaderWord, error) || !ReadU16(reader, agent.sprinkle, error) ||
        !ReadC1Strings(reader, eventCount, agent.eventScripts, error) ||
        !ReadC1Strings(reader, installCount, agent.installScripts, error) ||
        !ReadC1Picture(reader, agent, error) || !ReadC1String(reader, agent.name, error))
        return false;
    ReadC1End(reader, agent);
    return true;
}

// The payload of one block of a Creatures 2 file.
class PayloadReader {
public:
    // Keeps a reference to error, and reads from the payload it is given, so both must outlive the
    // reader.
    PayloadReader(std::span<const std::uint8_t> payload, wxString& error) : reader(payload), error(error) {}

    bool Agent(CobAgent& agent) {
        std::string installScript;
        // The numbers before the reserved bytes take 14 of these 26. Checking the sum once is why
        // the reads below ignore their results.
        if (!Require(26, "agnt block too small for fixed header")) return false;
        reader.ReadU16(agent.quantity);
        reader.ReadU32(agent.lastInjection);
        reader.ReadU32(agent.reuseDelay);
        reader.ReadU8(agent.expiryDay);
        reader.ReadU8(agent.expiryMonth);
        reader.ReadU16(agent.expiryYear);
        for (std::uint8_t& byte : agent.reserved)
            reader.ReadU8(byte);
        if (!NulTexts({&agent.name, &agent.description, &installScript, &agent.removeScript})) return false;
        // Added even when empty, so an agent read from a C2 file has exactly one install script.
        agent.installScripts.push_back(std::move(installScript));
        return EventScripts(agent) && RequiredFiles(agent) && Picture(agent) && Rest(agent.trailingBytes);
    }

    bool Author(CobAuthorInfo& author) {
        if (!Require(6, "auth block too small for fixed header")) return false;
        reader.ReadU8(author.day);
        reader.ReadU8(author.month);
        reader.ReadU16(author.year);
        reader.ReadU8(author.version);
        reader.ReadU8(author.revision);
        // Marks the block as found; ValidateCob and BlockWriter go by this flag, not by the texts.
        author.present = true;
        return NulTexts({&author.name, &author.email, &author.url, &author.comments}) &&
               Rest(author.trailingBytes);
    }

    bool File(CobEmbeddedFile& file) {
        std::uint32_t size = 0;
        if (!Require(10, "file block too small for fixed header")) return false;
        reader.ReadU16(file.type);
        reader.ReadU32(file.reserved);
        reader.ReadU32(size);
        // The name stands between the size and the data it counts, so it has to be read first.
        return NulTexts({&file.name}) &&
               (reader.ReadBytes(size, file.data) || Fail(error, "file block data extends past block end")) &&
               Rest(file.trailingBytes);
    }

private:
    bool Require(std::size_t size, const char* otherwise) {
        return reader.Has(size) || Fail(error, otherwise);
    }

    // Fills the texts in the order given, which must be their order in the block.
    bool NulTexts(std::initializer_list<std::string*> texts) {
        for (std::string* text : texts)
            if (!reader.ReadNulText(*text)) return Fail(error, "Unterminated NUL string in C2 block");
        return true;
    }

    bool EventScripts(CobAgent& agent) {
        std::uint16_t count = 0;
        if (!reader.ReadU16(count)) return Fail(error, "agnt block truncated before event count");
        for (; count > 0; --count)
            if (!NulTexts({&agent.eventScripts.emplace_back()})) return false;
        return true;
    }

    bool RequiredFiles(CobAgent& agent) {
        std::uint16_t count = 0;
        if (!reader.ReadU16(count)) return Fail(error, "agnt block truncated before reqfile count");
        for (; count > 0; --count) {
            CobRequiredFile& file = agent.requiredFiles.emplace_back();
            if (!reader.ReadU16(file.type)) return Fail(error, "agnt block truncated in reqfile type");
            if (!NulTexts({&file.name})) return false;
        }
        return true;
    }

    bool Picture(CobAgent& agent) {
        std::uint16_t width = 0, height = 0;
        if (!Require(4, "agnt block truncated before picture dims")) return false;
        reader.ReadU16(width);
        reader.ReadU16(height);
        std::span<const std::uint8_t> pixels;
        // Two bytes per pixel, multiplied in 64 bits because 2 * 65535 * 65535 does not fit in 32.
        if (!reader.ReadBytes(std::uint64_t{2} * width * height, pixels))
            return Fail(error, "agnt block picture extends past block end");
        // A width or height of 0 gives no pixels; the agent then keeps its empty picture and the
        // block is still valid.
        return pixels.empty() || CobImageCodec::DecodeRgb565Pixels(pixels, width, height, agent.picture);
    }

    // Takes everything up to the end of the block, so it must come last.
    bool Rest(std::vector<std::uint8_t>& bytes) { return reader.ReadBytes(reader.Remaining(), bytes); }

    ByteReader reader;
    wxString& error;
};

// The returned reference holds the position of the new item: added to a list of two, it gets index
// 2.
template <typename Item>
CobBlockRef AddTo(std::vector<Item>& items, Item item, CobBlockKind kind) {
    items.push_back(std::move(item));
    return {kind, static_cast<std::uint32_t>(items.size() - 1)};
}

// The document has room for one author, so a further auth block would overwrite the first. The
// earlier one is turned back into bytes, stored as an unknown block, and its entry in blockOrder
// changed to point there. At most one Author entry is left this way, and it must run before
// document.author is reset.
void KeepEarlierAuthor(CobDocument& document) {
    const auto earlier = std::ranges::find(document.blockOrder, CobBlockKind::Author, &CobBlockRef::kind);
    if (earlier == document.blockOrder.end()) return;
    std::vector<std::uint8_t> block;
    CobWriter::WriteAuthBlock(block, document.author);
    // WriteAuthBlock puts a block header in front, but unknown blocks hold the payload alone.
    block.erase(block.begin(), block.begin() + cob2BlockHeaderSize);
    *earlier = AddTo(document.unknownBlocks, {authorBlock, std::move(block)}, CobBlockKind::Unknown);
}

bool ReadBlock(const Cob2Block& block, CobDocument& document, wxString& error) {
    const auto& [type, payload] = block;
    PayloadReader reader(payload, error);
    // Fits the author as it stands, since there is only one; the other kinds replace it with what
    // AddTo returns.
    CobBlockRef place{CobBlockKind::Author, 0};
    if (type == agentBlock) {
        CobAgent agent;
        if (!reader.Agent(agent)) return false;
        place = AddTo(document.agents, std::move(agent), CobBlockKind::Agent);
    } else if (type == authorBlock) {
        KeepEarlierAuthor(document);
        document.author = {};
        if (!reader.Author(document.author)) return false;
    } else if (type == PackChunkType("file")) {
        CobEmbeddedFile file;
        if (!reader.File(file)) return false;
        place = AddTo(document.embeddedFiles, std::move(file), CobBlockKind::EmbeddedFile);
    } else {
        // A type that is not known is copied whole, so that saving can write it back.
        place =
            AddTo(document.unknownBlocks, {type, {payload.begin(), payload.end()}}, CobBlockKind::Unknown);
    }
    // Reached only when the block was read in full, so blockOrder never refers to an item that
    // failed.
    document.blockOrder.push_back(place);
    return true;
}

// Each of them becomes a row in an editor's tree.
std::size_t CountItems(const CobAgent& agent) {
    return agent.eventScripts.size() + agent.installScripts.size() + agent.requiredFiles.size();
}

bool IsPlausible(std::size_t items, wxString& error) {
    return items <= mostContainerScripts ||
           Fail(error,
                wxString::Format("The file holds more than %zu scripts and files (likely malformed file)",
                                 mostContainerScripts));
}

// Runs until less than a block header is left. Leftover bytes too few for a header are an error,
// while a file with nothing after the mark passes with no agents.
bool ReadC2Blocks(ByteReader& reader, CobDocument& document, wxString& error) {
    std::size_t items = 0;
    while (reader.Has(cob2BlockHeaderSize)) {
        Cob2Block block;
        if (!ReadCob2Block(reader, block))
            return Fail(error, wxString::Format("C2 block '%s' extends past EOF",
                                                DecodeCreaturesText(UnpackChunkType(block.type))));
        if (!ReadBlock(block, document, error)) return false;
        // ReadBlock has just added this agent, so it is the last one. An agent counts by its
        // scripts and files, any other block as one.
        items += block.type == agentBlock ? CountItems(document.agents.back()) : 1;
        // Checked after each block, so an overfull file is given up early instead of being read to
        // its end.
        if (!IsPlausible(items, error)) return false;
    }
    return reader.Remaining() == 0 || Fail(error, "C2 COB has trailing bytes after last block");
}

} // namespace

bool ReadCob(const wxString& path, CobDocument& document, wxString& error) {
    std::vector<std::uint8_t> bytes;
    if (!ReadFileBytes(path, bytes, error)) return false;
    // The old content is dropped only once the file has been loaded. A later error leaves a partly
    // filled document, so callers must not use it after false.
    document = {};
    ByteReader reader(bytes);
    std::uint32_t start = 0;
    if (!reader.ReadU32(start)) return Fail(error, "File too small to be a COB");
    if (start == c2Magic) return ReadC2Blocks(reader, document, error);

    document.game = CobGame::Creatures1;
    // A C1 file has no mark: the four bytes just read are already its version and quantity and
    // must be read again.
    reader.Seek(0);
    CobAgent& agent = document.agents.emplace_back();
    return ReadC1Agent(reader, agent, error) && IsPlausible(CountItems(agent), error);
}

// The position moves only on success, so after a failure the caller still stands at the start of
// the string.
bool CobReader::Read(const std::vector<std::uint8_t>& bytes, std::size_t& position, std::string& text,
                     wxString& error) {
    ByteReader reader(bytes, position);
    if (!ReadC1String(reader, text, error)) return false;
    position = reader.Position();
    return true;
}
