/*
 * Turns agents into a text with one block for each, and such a text back into agents. Whether an
 * agent is compressed isn't taken from the text but from the earlier agent at the same place.
 */
#include "agenteditor/AgentSource.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "formats/AgentTags.h"
#include "formats/PraySource.h"

std::string WriteAgentSource(const std::vector<AgentBlock>& agents) {
    PraySourceDocument source;
    for (const AgentBlock& agent : agents) {
        PraySourceBlock& block = source.blocks.emplace_back();
        block.chunkType = AgentTypeCode(agent.type);
        block.chunkName = agent.chunkName;
        AgentToTags(agent, block.tags);
    }
    return WritePraySource(source);
}

bool ReadAgentSource(const std::string& text, const std::vector<AgentBlock>& before,
                     std::vector<AgentBlock>& agents, bool& sawInline, wxString& error,
                     std::optional<std::size_t>* mistake) {
    PraySourceDocument source;
    std::size_t end = 0;
    if (!ParsePraySource(text, source, error, &sawInline, &end)) {
        // Only a failed parse sets the place; the errors further down leave `mistake` as it was.
        if (mistake) *mistake = end;
        return false;
    }
    if (source.blocks.empty()) return Fail(error, "At least one agent must remain in the document.");

    // From here on a failure leaves `agents` with only the blocks read so far, so use it only
    // after true. It must not be the same vector as `before`.
    agents.clear();
    for (const PraySourceBlock& block : source.blocks) {
        AgentType type;
        if (block.chunkType.size() != 4 || !AgentTypeFromChunkType(PackChunkType(block.chunkType), type))
            return Fail(error, wxString::Format("Unknown agent chunk type '%s'.",
                                                DecodeCreaturesText(block.chunkType)));
        AgentBlock agent;
        if (!AgentFromTags(block.tags, type, block.chunkName, agent, error)) return false;
        // The size is this agent's place, as it isn't added yet. Agents beyond the earlier ones
        // are compressed.
        agent.compressed = agents.size() >= before.size() || before[agents.size()].compressed;
        agents.push_back(std::move(agent));
    }
    return true;
}
