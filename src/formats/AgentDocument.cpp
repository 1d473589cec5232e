/*
 * Translates the numbers of an agent document into codes and names, and tells from the types of
 * its agents which game it is for. The tables stand in the order of their numbers, so a position
 * is the number itself.
 */
#include "formats/AgentDocument.h"

#include <iterator>
#include <span>

namespace {

const char* NameAt(std::span<const char* const> names, std::uint32_t position, const char* otherwise) {
    // The position is unsigned, so this one test covers every number outside of the table.
    return position < names.size() ? names[position] : otherwise;
}

} // namespace

const char* AgentTypeCode(AgentType type) {
    return NameAt(AgentTypeCodes, static_cast<std::uint32_t>(type), "DSAG");
}

const char* DependencyCategoryName(std::uint32_t category) {
    return NameAt(DependencyCategoryNames, category, "Invalid");
}

const char* DescriptionLanguageName(std::uint32_t language) {
    return NameAt(DescriptionLanguageNames, language, "Unknown");
}

const char* DescriptionLanguageSuffix(std::uint32_t language) {
    return NameAt(DescriptionLanguageSuffixes, language, "");
}

bool IsSeaMonkeysDocument(const AgentDocument& document) {
    return std::ranges::any_of(document.agents, IsSeaMonkeysType, &AgentBlock::type);
}

NamedGame GameOfType(AgentType type) {
    if (type == AgentType::AGNT) return {GameVersion::C3, "Creatures 3"};
    if (type == AgentType::DSAG) return {GameVersion::C3, "Docking Station"};
    if (type == AgentType::CVAG) return GameVersion::CV;
    return IsSeaMonkeysType(type) ? GameVersion::SM : GameVersion::None;
}

NamedGame GameOfTypes(const AgentDocument& document) {
    // One agent of Sea-Monkeys decides for the whole document, whatever the others are.
    if (IsSeaMonkeysDocument(document)) return GameVersion::SM;
    NamedGame common;
    for (const AgentBlock& agent : document.agents) {
        const NamedGame game = GameOfType(agent.type);
        // Egg layers name no game and leave the choice to the other agents.
        if (game.version == GameVersion::None) continue;
        if (common.version == GameVersion::None) common = game;
        if (common.version != game.version) return {};
        // AGNT with DSAG gives C3 without a name. A cleared name stays empty, whatever follows.
        if (common.name != game.name) common.name.clear();
    }
    return common;
}

bool AgentTypeFromChunkType(std::uint32_t chunkType, AgentType& type) {
    for (std::uint32_t i = 0; i < std::size(AgentTypeCodes); ++i) {
        if (PackChunkType(AgentTypeCodes[i]) != chunkType) continue;
        // Relies on AgentTypeCodes having the order of AgentType. Without a match `type` keeps its
        // value.
        type = static_cast<AgentType>(i);
        return true;
    }
    return false;
}
