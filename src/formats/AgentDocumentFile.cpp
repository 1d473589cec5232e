#include "formats/AgentDocumentFile.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/AgentTags.h"

namespace {

constexpr std::uint32_t fileChunk = PackChunkType("FILE");

bool LoadAgent(PrayChunk& chunk, AgentType type, AgentTagBudget& budget, AgentBlock& agent, wxString& error) {
    if (!budget.Take(chunk, error)) return false;
    TagBlock tags;
    wxString reason;
    if (!ReadTagBlock(chunk.data, tags, reason) || !AgentFromTags(tags, type, chunk.name, agent, reason))
        return Fail(error, wxString::Format("Failed to parse %s chunk '%s': %s", AgentTypeCode(type),
                                            DecodeCreaturesText(chunk.name), reason));
    agent.compressed = chunk.compressed;
    agent.rawChunk = std::move(chunk.data);
    agent.storedName = std::move(chunk.storedName);
    return true;
}

template <typename Item>
void AddLoaded(AgentDocument& document, ChunkKind kind, std::vector<Item>& items, Item item) {
    document.chunkOrder.push_back({kind, static_cast<std::int32_t>(items.size())});
    items.push_back(std::move(item));
}

// These leave the item empty: the files of an agent can be large.
PrayChunk TakeAgentChunk(AgentBlock& agent) {
    PrayChunk chunk;
    chunk.type = PackChunkType(AgentTypeCode(agent.type));
    chunk.name = agent.chunkName;
    chunk.storedName = agent.storedName;
    chunk.compressed = agent.compressed;
    if (!agent.rawChunk.empty()) {
        chunk.data = std::move(agent.rawChunk);
    } else {
        TagBlock tags;
        AgentToTags(agent, tags);
        chunk.data = WriteTagBlock(tags);
    }
    return chunk;
}

PrayChunk TakeFileChunk(BundledFile& file) {
    return {fileChunk, std::move(file.name), std::move(file.data), file.compressed,
            std::move(file.storedName)};
}

// Each item once, whatever the order says: first those that it names, then the others by kind.
std::vector<PrayChunk> TakeChunks(AgentDocument& document) {
    std::vector<bool> written[] = {std::vector<bool>(document.agents.size()),
                                   std::vector<bool>(document.files.size()),
                                   std::vector<bool>(document.preservedChunks.size())};
    std::vector<PrayChunk> chunks;
    const auto build = [&](std::size_t kind, std::size_t index) {
        if (kind >= std::size(written) || index >= written[kind].size() || written[kind][index]) return;
        written[kind][index] = true;
        switch (static_cast<ChunkKind>(kind)) {
        case ChunkKind::Agent:
            chunks.push_back(TakeAgentChunk(document.agents[index]));
            break;
        case ChunkKind::File:
            chunks.push_back(TakeFileChunk(document.files[index]));
            break;
        case ChunkKind::Preserved:
            chunks.push_back(std::move(document.preservedChunks[index]));
            break;
        }
    };
    // A negative index becomes one beyond every list.
    for (const ChunkOrderEntry& entry : document.chunkOrder)
        build(static_cast<std::size_t>(entry.kind), static_cast<std::size_t>(entry.index));
    for (std::size_t kind = 0; kind < std::size(written); ++kind)
        for (std::size_t index = 0; index < written[kind].size(); ++index)
            build(kind, index);
    return chunks;
}

} // namespace

bool LoadAgentDocument(const wxString& path, AgentDocument& document, wxString& error) {
    document = {};
    std::vector<PrayChunk> chunks;
    if (!LoadPrayFile(path, chunks, error)) return false;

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
                                  std::move(chunk.storedName)});
        } else {
            AddLoaded(document, ChunkKind::Preserved, document.preservedChunks, std::move(chunk));
        }
    }
    return true;
}

bool CompressFiles(AgentDocument& document, wxString& error) {
    return std::ranges::all_of(document.files, [&](BundledFile& file) {
        if (!file.compressed || !file.data.Packed().empty()) return true;
        std::vector<std::uint8_t> packed;
        if (!CompressChunk(file.data, packed, error)) return false;
        file.data.SetPacked(std::move(packed));
        return true;
    });
}

bool SerializeAgentDocument(AgentDocument document, std::vector<std::uint8_t>& bytes, wxString& error) {
    return WritePray(TakeChunks(document), bytes, error);
}

bool SaveAgentDocument(const wxString& path, AgentDocument document, wxString& error) {
    std::string fault;
    if (!ValidateAgentDocument(document, fault)) return Fail(error, DecodeCreaturesText(fault));
    std::vector<std::uint8_t> bytes;
    return SerializeAgentDocument(std::move(document), bytes, error) && AtomicWriteFile(path, bytes, error);
}
