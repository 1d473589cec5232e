/*
 * Turns a CobDocument back into the bytes of a C1 or C2 file and saves it. WriteCob first checks
 * through ValidateCob that the game's format can hold the document, then writes either the one C1
 * agent or the cob2 mark and a series of blocks. BlockWriter chooses the order of the blocks, and
 * the static CobWriter functions lay out their payloads. The layouts mirror those in CobReader.cpp
 * field by field, so a change to one needs the same change to the other.
 */
#include "formats/CobWriter.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/CobBytes.h"
#include "formats/PrayFile.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// The largest number a 16-bit count or size can hold.
constexpr std::size_t mostCounted = 0xFFFF;

// Returns an empty text if there is no fault. The agent count is tested first because the later
// checks read agents[0].
std::string FindC1Fault(const CobDocument& document) {
    if (document.agents.size() != 1) return "Creatures 1 COBs must contain exactly one agent";
    if (!document.embeddedFiles.empty()) return "Creatures 1 COBs cannot contain embedded files";
    if (document.author.present) return "Creatures 1 COBs cannot contain an author info block";
    const CobAgent& agent = document.agents[0];
    if (!agent.removeScript.empty()) return "Creatures 1 COBs cannot contain a remove script";
    if (!agent.requiredFiles.empty()) return "Creatures 1 COBs cannot contain a required-files list";
    return "";
}

std::string FindFault(const CobDocument& document) {
    if (document.game == CobGame::Creatures1) return FindC1Fault(document);
    // For a game that is neither C1 nor C2 the only demand is that there is an agent. A C2
    // document without agents passes, as all_of holds for an empty list.
    if (document.game != CobGame::Creatures2) return document.agents.empty() ? "COB contains no agents" : "";
    const bool isSound = std::ranges::all_of(
        document.agents, [](const CobAgent& agent) { return agent.installScripts.size() <= 1; });
    return isSound ? "" : "Creatures 2 agents may have at most one install script";
}

// An empty picture is written as two zero sizes and the word, which is all ReadC1Picture expects
// then. Otherwise the rows are copied from the end of the indices: with width 2 and height 3 these
// are 4-5, 2-3 and 0-1.
void AppendC1Picture(Bytes& bytes, const CobAgent& agent) {
    const RgbaImage& picture = agent.picture;
    if (picture.IsEmpty()) {
        AppendU32LE(bytes, 0);
        AppendU32LE(bytes, 0);
        return AppendU16LE(bytes, agent.c1PictureWord);
    }
    // Indices kept from the file are written unchanged, which avoids matching colours to the
    // palette again. Only their number is compared with the pixels, so code that changes the
    // picture must keep them in step or clear them.
    Bytes indices = agent.c1PictureIndices;
    if (indices.size() != picture.pixels.size())
        CobImageCodec::EncodeC1Picture(picture, CobImageCodec::LoadC1Palette(), indices);
    AppendU32LE(bytes, picture.width);
    AppendU32LE(bytes, picture.height);
    AppendU16LE(bytes, agent.c1PictureWord);
    // The bottom row comes first.
    for (auto end = indices.end(); end != indices.begin(); end -= picture.width)
        bytes.insert(bytes.end(), end - picture.width, end);
}

bool AppendC1Agent(Bytes& bytes, const CobAgent& agent, wxString& error) {
    // Both counts are checked before the first byte is added, since they go into 16-bit fields.
    if (agent.eventScripts.size() > mostCounted)
        return Fail(error, "C1 COB cannot store more than 65535 event scripts");
    if (agent.installScripts.size() > mostCounted)
        return Fail(error, "C1 COB cannot store more than 65535 install scripts");
    constexpr std::size_t version = 1;
    AppendU16LE(bytes, version);
    AppendU16LE(bytes, agent.quantity);
    AppendU32LE(bytes, agent.expiryMonth);
    AppendU32LE(bytes, agent.expiryDay);
    AppendU32LE(bytes, agent.expiryYear);
    AppendU16LE(bytes, agent.eventScripts.size());
    AppendU16LE(bytes, agent.installScripts.size());
    AppendU16LE(bytes, agent.c1HeaderWord);
    AppendU16LE(bytes, agent.sprinkle);
    // Event scripts come first, in the order of the two counts above.
    for (const auto* scripts : {&agent.eventScripts, &agent.installScripts})
        for (const std::string& script : *scripts)
            CobWriter::WriteC1String(bytes, script);
    AppendC1Picture(bytes, agent);
    CobWriter::WriteC1String(bytes, agent.name);
    // The flag keeps a description that was present but empty, so such a file is saved with its
    // zero length byte. Without flag or text nothing is written and the agent ends at its name.
    if (agent.c1HasDescription || !agent.description.empty())
        CobWriter::WriteC1String(bytes, agent.description);
    AppendPart(bytes, agent.trailingBytes);
    return true;
}

// Writes the blocks in the order of the file they came from, then those that were added since.
class BlockWriter {
public:
    // Gives every item a mark for whether it was written. The author gets one even when absent, so
    // its index 0 is always valid. Document, bytes and error are held by reference and must
    // outlive the writer.
    BlockWriter(const CobDocument& document, Bytes& bytes, wxString& error)
        : document(document), bytes(bytes), error(error) {
        Written(CobBlockKind::Agent).resize(document.agents.size());
        Written(CobBlockKind::Author).resize(1);
        Written(CobBlockKind::EmbeddedFile).resize(document.embeddedFiles.size());
        Written(CobBlockKind::Unknown).resize(document.unknownBlocks.size());
    }

    bool WriteAll() {
        // First pass: the recorded order. Kinds beyond Unknown have no list here and are passed
        // over.
        for (const CobBlockRef& block : document.blockOrder)
            if (block.kind <= CobBlockKind::Unknown && !Write(block)) return false;
        // Second pass: what blockOrder did not name, such as an agent added in an editor. The
        // marks keep blocks from the first pass from being written again.
        for (const CobBlockKind kind :
             {CobBlockKind::Author, CobBlockKind::Agent, CobBlockKind::EmbeddedFile, CobBlockKind::Unknown}) {
            for (std::uint32_t i = 0; i < Written(kind).size(); ++i)
                if (!Written(kind)[i] && !Write({kind, i})) return false;
        }
        return true;
    }

private:
    // The kind's number is the index, so the enumerators have to run from 0 to 3.
    std::vector<bool>& Written(CobBlockKind kind) { return isWritten[static_cast<std::size_t>(kind)]; }

    bool Write(const CobBlockRef& block) {
        // Also indexed by kind. The author's text is empty because its index cannot be out of
        // range.
        static constexpr const char* missing[] = {"blockOrder references missing agent", "",
                                                  "blockOrder references missing embedded file",
                                                  "blockOrder references missing unknown block"};
        // There is one author, so whatever index its entry carries is ignored.
        const std::uint32_t index = block.kind == CobBlockKind::Author ? 0 : block.index;
        if (index >= Written(block.kind).size())
            return Fail(error, missing[static_cast<std::size_t>(block.kind)]);
        // Set before writing and even for an absent author, so that the second pass does not come
        // back to it.
        Written(block.kind)[index] = true;

        switch (block.kind) {
        case CobBlockKind::Agent:
            return CobWriter::WriteAgentBlock(bytes, document.agents[index], error);
        case CobBlockKind::Author:
            // An entry left over from a removed author writes nothing and is no error.
            if (document.author.present) CobWriter::WriteAuthBlock(bytes, document.author);
            return true;
        case CobBlockKind::EmbeddedFile:
            CobWriter::WriteFileBlock(bytes, document.embeddedFiles[index]);
            return true;
        case CobBlockKind::Unknown:
            WriteUnknown(document.unknownBlocks[index]);
        }
        return true;
    }

    // An earlier author would come back in the place of the one that was removed.
    void WriteUnknown(const CobUnknownBlock& block) {
        // Auth blocks kept by the reader are thus written only beside a present author; unknown
        // blocks of other types are written in either case.
        if (document.author.present || block.type != PackChunkType("auth"))
            AppendCob2Block(bytes, block.type, block.payload);
    }

    const CobDocument& document;
    Bytes& bytes;
    wxString& error;
    std::array<std::vector<bool>, 4> isWritten; // by CobBlockKind
};

// What the counts and sizes of an agent block have no room for.
wxString FindOversize(const CobAgent& agent) {
    // Reports the first limit that is broken; an empty text means the agent fits.
    if (const std::size_t count = agent.installScripts.size(); count > 1)
        return wxString::Format("C2 agnt block stores at most one install script (have %zu)", count);
    if (const std::size_t count = agent.eventScripts.size(); count > mostCounted)
        return wxString::Format("C2 agnt block cannot store more than 65535 event scripts (have %zu)", count);
    if (const std::size_t count = agent.requiredFiles.size(); count > mostCounted)
        return wxString::Format("C2 agnt block cannot store more than 65535 required files (have %zu)",
                                count);
    const RgbaImage& picture = agent.picture;
    // A width of 70000 would leave only 4464 in a 16-bit field, and the pixels behind it would no
    // longer match.
    if (!picture.IsEmpty() && std::max(picture.width, picture.height) > static_cast<int>(mostCounted))
        return wxString::Format(
            "picture dimensions %dx%d don't fit in the agnt block's uint16 width/height fields",
            picture.width, picture.height);
    return "";
}

} // namespace

// Sets error only when there is a fault; otherwise the caller's text stays as it was.
bool ValidateCob(const CobDocument& document, std::string& error) {
    const std::string fault = FindFault(document);
    if (fault.empty()) return true;
    error = fault;
    return false;
}

bool WriteCob(const CobDocument& document, std::vector<std::uint8_t>& bytes, wxString& error) {
    std::string fault;
    if (!ValidateCob(document, fault)) return Fail(error, DecodeCreaturesText(fault));
    // Cleared only after validation, so a document that is refused leaves the caller's bytes
    // alone. An error during writing can leave a part of the file in them.
    bytes.clear();
    if (document.game == CobGame::Creatures1) return AppendC1Agent(bytes, document.agents[0], error);
    AppendU32LE(bytes, PackChunkType("cob2"));
    return BlockWriter(document, bytes, error).WriteAll();
}

bool SaveCob(const wxString& path, const CobDocument& document, wxString& error) {
    std::vector<std::uint8_t> bytes;
    // The whole file is built in memory first, so the file at path is not touched when WriteCob
    // fails.
    return WriteCob(document, bytes, error) && AtomicWriteFile(path, bytes, error);
}

// Writes the length forms that ReadC1String takes apart. 254 bytes fit the single byte; 255 must
// use FF FF 00, because 0xFF alone announces a wider length. From 65534 bytes on the 32-bit form
// is used, which keeps 0xFFFF free as its mark.
void CobWriter::WriteC1String(std::vector<std::uint8_t>& bytes, const std::string& text) {
    if (text.size() < 0xFF) {
        bytes.push_back(static_cast<std::uint8_t>(text.size()));
    } else if (text.size() < 0xFFFE) {
        bytes.push_back(0xFF);
        AppendU16LE(bytes, text.size());
    } else {
        bytes.push_back(0xFF);
        AppendU16LE(bytes, 0xFFFF);
        AppendU32LE(bytes, text.size());
    }
    AppendPart(bytes, text);
}

// Also called by KeepEarlierAuthor in the reader, which cuts off the block header and keeps the
// payload.
void CobWriter::WriteAuthBlock(std::vector<std::uint8_t>& bytes, const CobAuthorInfo& author) {
    Bytes payload{author.day, author.month};
    AppendU16LE(payload, author.year);
    payload.push_back(author.version);
    payload.push_back(author.revision);
    for (const std::string* text : {&author.name, &author.email, &author.url, &author.comments})
        AppendNulText(payload, *text);
    AppendPart(payload, author.trailingBytes);
    AppendCob2Block(bytes, PackChunkType("auth"), payload);
}

bool CobWriter::WriteAgentBlock(std::vector<std::uint8_t>& bytes, const CobAgent& agent, wxString& error) {
    // Checked before anything is added to bytes, so an agent that does not fit leaves no partial
    // block.
    if (const wxString fault = FindOversize(agent); !fault.empty())
        return Fail(error,
                    wxString::Format("Cannot save agent '%s': %s", DecodeCreaturesText(agent.name), fault));

    Bytes payload;
    AppendU16LE(payload, agent.quantity);
    AppendU32LE(payload, agent.lastInjection);
    AppendU32LE(payload, agent.reuseDelay);
    // The C1 layout stores day and month in 32 bits; here just the low eight are kept.
    payload.push_back(static_cast<std::uint8_t>(agent.expiryDay));
    payload.push_back(static_cast<std::uint8_t>(agent.expiryMonth));
    AppendU16LE(payload, agent.expiryYear);
    AppendPart(payload, agent.reserved);
    // The block has a fixed slot for one install script, so an agent without any gets an empty
    // text there.
    const std::string installScript = agent.installScripts.empty() ? "" : agent.installScripts[0];
    for (const std::string* text : {&agent.name, &agent.description, &installScript, &agent.removeScript})
        AppendNulText(payload, *text);
    AppendU16LE(payload, agent.eventScripts.size());
    for (const std::string& script : agent.eventScripts)
        AppendNulText(payload, script);
    AppendU16LE(payload, agent.requiredFiles.size());
    for (const CobRequiredFile& file : agent.requiredFiles) {
        AppendU16LE(payload, file.type);
        AppendNulText(payload, file.name);
    }
    Bytes pixels;
    const bool hasPicture = CobImageCodec::EncodeC2Picture(agent.picture, pixels);
    // When there is no encoded picture both sizes are 0, which tells the reader that no pixels
    // follow, so it goes straight on to the trailing bytes.
    AppendU16LE(payload, hasPicture ? agent.picture.width : 0);
    AppendU16LE(payload, hasPicture ? agent.picture.height : 0);
    AppendPart(payload, pixels);
    AppendPart(payload, agent.trailingBytes);
    AppendCob2Block(bytes, PackChunkType("agnt"), payload);
    return true;
}

void CobWriter::WriteFileBlock(std::vector<std::uint8_t>& bytes, const CobEmbeddedFile& file) {
    Bytes payload;
    AppendU16LE(payload, file.type);
    AppendU32LE(payload, file.reserved);
    // The size counts the data alone, not the name that is written between them.
    AppendU32LE(payload, file.data.size());
    AppendNulText(payload, file.name);
    AppendPart(payload, file.data);
    AppendPart(payload, file.trailingBytes);
    AppendCob2Block(bytes, PackChunkType("file"), payload);
}
