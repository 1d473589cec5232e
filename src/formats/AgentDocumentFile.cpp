/*
 * Turns a PRAY file into an editable document and back. Loading sorts the chunks into agents,
 * bundled files and chunks kept as they are, and notes their order. Saving checks the document,
 * lists its chunks in that order, tests them against the limits of loading and writes the bytes.
 * An agent keeps its raw chunk beside its parsed fields, so that writing can tell whether it was
 * edited and reuse the old bytes if not.
 */
#include "formats/AgentDocumentFile.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/AgentTags.h"

namespace {

constexpr std::uint32_t fileChunk = PackChunkType("FILE");

// The budget comes before the parse, so a chunk beyond the limits is refused before its tags are
// built. On success the chunk's data and header rest are moved into the agent.
bool LoadAgent(PrayChunk& chunk, AgentType type, AgentTagBudget& budget, AgentBlock& agent, wxString& error) {
    if (!budget.Take(chunk, error)) return false;
    TagBlock tags;
    wxString reason;
    if (!ReadTagBlock(chunk.data, tags, reason) || !AgentFromTags(tags, type, chunk.name, agent, reason))
        return Fail(error, wxString::Format("Failed to parse %s chunk '%s': %s", AgentTypeCode(type),
                                            DecodeCreaturesText(chunk.name), reason));
    // AgentFromTags starts by clearing the agent, so these fields can only be set after it.
    agent.compressed = chunk.compressed;
    agent.rawChunk = std::move(chunk.data);
    agent.headerRest = std::move(chunk.headerRest);
    return true;
}

template <typename Item>
void AddLoaded(AgentDocument& document, ChunkKind kind, std::vector<Item>& items, Item item) {
    // The size before the push is the index of the new item: with two files loaded, the third gets
    // index 2. Swapping the two pushes would make each entry point one too far.
    document.chunkOrder.push_back({kind, static_cast<std::int32_t>(items.size())});
    items.push_back(std::move(item));
}

// Whether the chunk as loaded still says the same as the agent's fields. The written tags can't tell: an
// empty animation string is written like one of "0".
bool IsAsLoaded(const AgentBlock& agent) {
    TagBlock tags;
    AgentBlock loaded;
    wxString ignored;
    if (!ReadTagBlock(agent.rawChunk, tags, ignored) ||
        !AgentFromTags(tags, agent.type, agent.chunkName, loaded, ignored))
        return false;
    // No tag holds these.
    loaded.compressed = agent.compressed;
    // Copied so that the comparison below depends only on what the tags say.
    loaded.rawChunk = agent.rawChunk;
    loaded.headerRest = agent.headerRest;
    return loaded == agent;
}

// An unedited agent gives back its raw bytes, which keeps details that a rebuild would change,
// such as the order of its tags. After an edit the whole block is written anew from the fields.
ChunkContent ContentOf(const AgentBlock& agent) {
    if (IsAsLoaded(agent)) return agent.rawChunk;
    TagBlock tags;
    AgentToTags(agent, tags);
    return WriteTagBlock(tags);
}

PrayChunk ChunkOf(const AgentBlock& agent) {
    return {PackChunkType(AgentTypeCode(agent.type)), agent.chunkName, ContentOf(agent), agent.compressed,
            agent.headerRest};
}

PrayChunk ChunkOf(const BundledFile& file) {
    return {fileChunk, file.name, file.data, file.compressed, file.headerRest};
}

// Each item once, whatever the order says: first those that it names, then the others by kind.
std::vector<PrayChunk> ListChunks(const AgentDocument& document) {
    // A kind cast to a number picks its list, so these must stand in the order of the ChunkKind
    // values.
    std::vector<bool> written[] = {std::vector<bool>(document.agents.size()),
                                   std::vector<bool>(document.files.size()),
                                   std::vector<bool>(document.preservedChunks.size())};
    std::vector<PrayChunk> chunks;
    const auto build = [&](std::size_t kind, std::size_t index) {
        // Drops an unknown kind, an index beyond its list and an item that is already written, so
        // an order that names file 0 twice still gives one chunk.
        if (kind >= std::size(written) || index >= written[kind].size() || written[kind][index]) return;
        written[kind][index] = true;
        switch (static_cast<ChunkKind>(kind)) {
        case ChunkKind::Agent:
            chunks.push_back(ChunkOf(document.agents[index]));
            break;
        case ChunkKind::File:
            chunks.push_back(ChunkOf(document.files[index]));
            break;
        case ChunkKind::Preserved:
            chunks.push_back(document.preservedChunks[index]);
            break;
        }
    };
    // A negative index becomes one beyond every list.
    for (const ChunkOrderEntry& entry : document.chunkOrder)
        build(static_cast<std::size_t>(entry.kind), static_cast<std::size_t>(entry.index));
    // Picks up what the order does not name. With two files and an order that names only file 1,
    // file 1 comes out before file 0.
    for (std::size_t kind = 0; kind < std::size(written); ++kind)
        for (std::size_t index = 0; index < written[kind].size(); ++index)
            build(kind, index);
    return chunks;
}

// A file beyond the limits of loading could never be opened again.
bool CanBeLoaded(const std::vector<PrayChunk>& chunks, wxString& error) {
    // The same budget as in loading, fed in the order of writing, so both sides refuse at the same
    // limits.
    AgentTagBudget budget;
    std::size_t total = 0;
    for (const PrayChunk& chunk : chunks) {
        AgentType type;
        // Not shown: its words are about loading, while the user needs to hear what to change
        // before saving.
        wxString fault;
        if (AgentTypeFromChunkType(chunk.type, type) && !budget.Take(chunk, fault))
            return Fail(error,
                        wxString::Format("With agent '%s', the texts and tags of all agents are more than "
                                         "one file can hold. Put some of them into another file.",
                                         DecodeCreaturesText(chunk.name)));
        // The size limits below hold for compressed chunks only, which is why the messages advise
        // to store a file uncompressed.
        if (!chunk.compressed) continue;
        total += chunk.data.size();
        // Tested before the total, so that a single file that is too large is named as the cause
        // itself.
        if (chunk.data.size() > largestPrayContent)
            return Fail(error, wxString::Format("'%s' is larger than %s, too large to be compressed. Untick "
                                                "\"Store compressed\" for it.",
                                                DecodeCreaturesText(chunk.name),
                                                FormatByteSize(largestPrayContent)));
        if (total > largestPrayTotal)
            return Fail(error,
                        wxString::Format("All compressed files together are larger than %s. Untick "
                                         "\"Store compressed\" for some, such as '%s'.",
                                         FormatByteSize(largestPrayTotal), DecodeCreaturesText(chunk.name)));
    }
    return true;
}

} // namespace

bool LoadAgentDocument(const wxString& path, AgentDocument& document, wxString& error) {
    document = {};
    std::vector<PrayChunk> chunks;
    if (!LoadPrayFile(path, chunks, error)) return false;

    // One budget for the whole loop, since the limits hold for the agents together and not for
    // each.
    AgentTagBudget budget;
    for (PrayChunk& chunk : chunks) {
        AgentType type;
        if (AgentTypeFromChunkType(chunk.type, type)) {
            AgentBlock agent;
            if (!LoadAgent(chunk, type, budget, agent, error)) return false;
            AddLoaded(document, ChunkKind::Agent, document.agents, std::move(agent));
        } else if (chunk.type == fileChunk) {
            AddLoaded(document, ChunkKind::File, document.files,
                      BundledFile{std::move(chunk.name), chunk.compressed, std::move(chunk.data),
                                  std::move(chunk.headerRest)});
        } else {
            // A chunk of any other type is kept whole, so that saving can write it back.
            AddLoaded(document, ChunkKind::Preserved, document.preservedChunks, std::move(chunk));
        }
    }
    return true;
}

bool CompressFiles(AgentDocument& document, wxString& error) {
    // The pointers lead into document.files, so that list must not grow or shrink until the
    // packing is done.
    std::vector<ChunkContent*> contents;
    for (BundledFile& file : document.files)
        if (file.compressed) contents.push_back(&file.data);
    return PackContents(contents, error);
}

bool SerializeAgentDocument(const AgentDocument& document, std::vector<std::uint8_t>& bytes,
                            wxString& error) {
    // Listed once for both steps, so the limits are tested on the very chunks that are written. If
    // the test fails, the bytes stay untouched.
    const std::vector<PrayChunk> chunks = ListChunks(document);
    return CanBeLoaded(chunks, error) && WritePray(chunks, bytes, error);
}

bool SaveAgentDocument(const wxString& path, const AgentDocument& document, wxString& error) {
    std::string fault;
    if (!ValidateAgentDocument(document, fault)) return Fail(error, DecodeCreaturesText(fault));
    // The whole content is built in memory first; a fault up to that point leaves the file on disk
    // as it was.
    std::vector<std::uint8_t> bytes;
    return SerializeAgentDocument(document, bytes, error) && AtomicWriteFile(path, bytes, error);
}
