/*
 * Puts a new text in place of one script inside an agent or COB file and writes the whole file
 * anew. WriteContainerScript reads the file again, tells its kind from its first bytes and passes
 * the key, without its first five characters, to the writer for that kind. Each writer looks the
 * script up in the bytes as they are now, copies what stands around the changed part and calls
 * AtomicWriteFile as its last step. So a key that no longer fits ends in an error before anything
 * is written.
 */
#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "caos/CosScripts.h"
#include "caos/DataFile.h"
#include "caos/ScriptLayout.h"
#include "formats/AgentTags.h"
#include "formats/CobBytes.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/ContainerLayout.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

bool IsGone(wxString& error) {
    return Fail(error, goneFromContainer);
}

bool EncodeScript(const wxString& text, std::string& script, wxString& error) {
    wxString unsupported;
    return EncodeCreaturesText(text, script, &unsupported) ||
           Fail(error, FormatUnsupportedCharsMessage(unsupported));
}

struct PrayPlace {
    std::uint32_t type = 0;
    std::string name;
    int copy = 1;        // which of several agents with that type and name
    std::string tagName; // empty for a number that no script has

    // Takes a key such as "AGNT2:Ball:script:3" apart: type AGNT, copy 2, name Ball and the tag of
    // script 3. False means that the key has no such form. A script number of 0 or less gives true
    // with an empty tagName, which WritePrayScript reports as a script that has gone.
    bool Parse(const wxString& key) {
        constexpr std::size_t typeSize = 4;
        std::string text;
        if (!EncodeCreaturesText(key, text)) return false;
        const std::size_t typeEnd = text.find(':', typeSize);
        if (text.size() <= typeSize + 1 || typeEnd == text.npos) return false;
        if (typeEnd > typeSize) {
            const auto number = ParseInteger(std::string_view(text).substr(typeSize, typeEnd - typeSize));
            if (!number || *number < 2) return false;
            copy = *number;
        }
        type = PackChunkType(text);
        name = text.substr(typeEnd + 1);

        // The agent's name may hold either mark, too.
        constexpr std::string_view removeMark = ":remove";
        constexpr std::string_view scriptMark = ":script:";
        if (name.ends_with(removeMark)) {
            name.resize(name.size() - removeMark.size());
            tagName = removeScriptTag;
            return true;
        }
        // The last mark counts: in "A:script:B:script:4" the agent is "A:script:B" and the number
        // 4.
        const std::size_t mark = name.rfind(scriptMark);
        if (mark == name.npos) return false;
        const std::int32_t number = ReadLeadingNumber(name.substr(mark + scriptMark.size())).value_or(0);
        if (number > 0) tagName = NumberedTagName("Script", number);
        name.resize(mark);
        return true;
    }
};

// Keeps all other tags, and what a tool may have left behind them.
bool ReplaceTag(Bytes& data, const std::string& name, const std::string& value, wxString& error) {
    TagBlock tags;
    if (!ReadTagBlock(data, tags, error)) return false;
    const auto tag = std::ranges::find(tags.stringTags, name, &StringTag::name);
    if (tag == tags.stringTags.end()) return IsGone(error);
    // The block written with its old values shows how many bytes it takes in the data, so that
    // those behind it can be carried over. This has to happen before the new value goes in.
    const Bytes before = WriteTagBlock(tags);
    tag->value = value;
    Bytes after = WriteTagBlock(tags);
    after.insert(after.end(), data.begin() + std::ssize(before), data.end());
    data = std::move(after);
    return true;
}

// All other chunks stay as they are stored.
bool WritePrayScript(const wxString& path, const Bytes& bytes, const wxString& key, const wxString& newText,
                     wxString& error) {
    std::vector<PrayChunkPlace> places;
    PrayPlace wanted;
    std::string script;
    if (!FindPrayChunks(bytes, places, error)) return false;
    if (!wanted.Parse(key)) return Fail(error, "Invalid PRAY key");
    if (!EncodeScript(newText, script, error)) return false;
    if (wanted.tagName == removeScriptTag) script = WithoutSectionWord(script);

    // The copy number falls only when type and name match: for copy 2 the first match brings it to
    // 1, the second to 0, and that one is taken.
    const auto place = std::ranges::find_if(places, [&](const PrayChunkPlace& chunk) {
        return chunk.type == wanted.type && chunk.name == wanted.name && --wanted.copy == 0;
    });
    if (place == places.end() || wanted.tagName.empty()) return IsGone(error);
    PrayChunk chunk;
    if (!ReadPrayChunk(bytes, *place, chunk, error)) return false;
    Bytes content = chunk.data;
    if (!ReplaceTag(content, wanted.tagName, script, error)) return false;
    chunk.data = std::move(content);

    Bytes changed(bytes.data(), bytes.data() + place->start);
    if (!AppendPrayChunk(changed, chunk, error)) return false;
    AppendPart(changed, std::span(bytes).subspan(place->end));
    return AtomicWriteFile(path, changed, error);
}

// Cuts the key's text up to the next colon off. Without a colon it is all of it.
std::string TakePart(std::string& key) {
    const std::size_t colon = std::min(key.find(':'), key.size());
    const std::string part = key.substr(0, colon);
    key.erase(0, colon + 1);
    return part;
}

// The script that the key's end names, if the agent has one.
std::string* FindScript(Cob2Agent& agent, std::string key) {
    if (key == "install") return &agent.installScript;
    if (key == "remove") return &agent.removeScript;
    const bool isEvent = TakePart(key) == "event";
    // Without a number the -1 becomes the largest index there is, which the check against the size
    // refuses.
    const auto index = static_cast<std::size_t>(ReadLeadingNumber(key).value_or(-1));
    return isEvent && index < agent.eventScripts.size() ? &agent.eventScripts[index] : nullptr;
}

// The reverse of Cob2Agent's constructor: the pieces have to follow in the order in which it reads
// them. The payload must hold at least the 26 fixed bytes, which the caller checks.
Bytes Rebuild(std::span<const std::uint8_t> payload, const Cob2Agent& agent) {
    Bytes rebuilt(payload.begin(), payload.begin() + Cob2Agent::fixedSize);
    for (const std::string* text :
         {&agent.name, &agent.description, &agent.installScript, &agent.removeScript})
        AppendNulText(rebuilt, *text);
    if (agent.hasEvents) AppendU16LE(rebuilt, agent.eventCount);
    for (const std::string& script : agent.eventScripts)
        AppendNulText(rebuilt, script);
    AppendPart(rebuilt, agent.rest);
    return rebuilt;
}

// Checks the whole file. The payload stays empty when there is no such agent.
bool FindCob2Agent(const Bytes& bytes, std::int32_t index, std::span<const std::uint8_t>& payload,
                   wxString& error) {
    std::int32_t agentsBefore = 0;
    ByteReader reader(bytes, 4);
    while (reader.Has(cob2BlockHeaderSize)) {
        Cob2Block block;
        if (!ReadCob2Block(reader, block)) return Fail(error, "COB2 block extends past EOF");
        // Only agnt blocks are counted, as in the listing: with another block between two of them,
        // index 1 is the third block. The loop goes on after a match, so a block further on that
        // runs past the end still stops the saving.
        if (block.type == PackChunkType("agnt") && agentsBefore++ == index) payload = block.payload;
    }
    return true;
}

bool WriteCob2Script(const wxString& path, const Bytes& bytes, std::string key, const wxString& newText,
                     wxString& error) {
    std::string script;
    std::span<const std::uint8_t> payload;
    const std::int32_t agentIndex = ReadLeadingNumber(key).value_or(-1);
    if (!EncodeScript(JoinCobLines(newText), script, error) ||
        !FindCob2Agent(bytes, agentIndex, payload, error))
        return false;
    // Also true when no agent has this number, as the payload is empty then.
    if (payload.size() < Cob2Agent::fixedSize) return IsGone(error);
    Cob2Agent agent(payload);
    // A damaged block may name 3 event scripts and hold 1. Empty ones fill the gap, so that the
    // count written back agrees with the scripts behind it.
    agent.eventScripts.resize(agent.eventCount);
    // The key must begin with the number and the name of the agent found. An agent with another
    // name that has moved to this number is left alone.
    const std::string agentKey = Cob2AgentKey(static_cast<std::size_t>(agentIndex), agent).utf8_string();
    std::string* oldScript =
        key.starts_with(agentKey) ? FindScript(agent, key.substr(agentKey.size())) : nullptr;
    if (!oldScript) return IsGone(error);
    *oldScript = script;

    const Bytes rebuilt = Rebuild(payload, agent);
    // The payload is a view into bytes, and its length stands in the four bytes before it. The
    // copy stops ahead of them, and the new length takes their place.
    const std::uint8_t* sizeField = payload.data() - 4;
    Bytes changed(bytes.data(), sizeField);
    AppendU32LE(changed, rebuilt.size());
    AppendPart(changed, rebuilt);
    AppendPart(changed, std::span(payload.data() + payload.size(), bytes.data() + bytes.size()));
    return AtomicWriteFile(path, changed, error);
}

bool WriteCob1Script(const wxString& path, const Bytes& bytes, std::string key, const wxString& newText,
                     wxString& error) {
    if (bytes.size() < cob1HeaderSize) return Fail(error, "COB1 file too small");
    const bool isObjectScript = TakePart(key) == "object";
    const auto index = ParseInteger(key);
    if (!index) return Fail(error, "Invalid COB1 key");
    std::string script;
    if (!EncodeScript(JoinCobLines(newText), script, error)) return false;

    const Cob1Header header(bytes);
    const int count = isObjectScript ? header.objectScripts : header.installScripts;
    if (header.version != 1 || *index < 0 || *index >= count) return IsGone(error);
    // All object scripts come before the install scripts: with 4 object scripts, install script 1
    // is number 5 in the file, counted from 0.
    const int wanted = isObjectScript ? *index : header.objectScripts + *index;
    Bytes changed(bytes.begin(), bytes.begin() + cob1HeaderSize);
    std::size_t position = cob1HeaderSize;
    // Scripts differ in length, so the bytes behind the last one are found only by reading each in
    // turn, which moves position on.
    for (int i = 0; i < header.objectScripts + header.installScripts; ++i) {
        std::string old;
        if (!CobReader::Read(bytes, position, old, error)) return false;
        CobWriter::WriteC1String(changed, i == wanted ? script : old);
    }
    AppendPart(changed, std::span(bytes).subspan(position));
    return AtomicWriteFile(path, changed, error);
}

} // namespace

bool WriteContainerScript(const wxString& path, const wxString& key, const wxString& newText,
                          wxString& error) {
    Bytes bytes;
    ContainerKind kind;
    if (!ReadFileBytes(path, bytes, error) || !TellContainerKind(bytes, kind, error)) return false;
    // "pray:" and the like: the file itself tells its kind.
    const wxString place = key.Mid(5);
    if (kind == PrayContainer) return WritePrayScript(path, bytes, place, newText, error);
    const auto write = kind == Cob2Container ? WriteCob2Script : WriteCob1Script;
    return write(path, bytes, place.utf8_string(), newText, error);
}
