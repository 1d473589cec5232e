#include "formats/AgentDocument.h"

#include <iterator>
#include <span>

namespace {

const char* NameAt(std::span<const char* const> names, std::uint32_t position, const char* otherwise) {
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

GameVersion GameOfType(AgentType type) {
    if (type == AgentType::AGNT || type == AgentType::DSAG) return GameVersion::C3;
    if (type == AgentType::CVAG) return GameVersion::CV;
    return IsSeaMonkeysType(type) ? GameVersion::SM : GameVersion::None;
}

GameVersion GameOfTypes(const AgentDocument& document) {
    if (IsSeaMonkeysDocument(document)) return GameVersion::SM;
    const auto isFor = [&](GameVersion game) {
        return std::ranges::any_of(
            document.agents, [game](const AgentBlock& agent) { return GameOfType(agent.type) == game; });
    };
    if (isFor(GameVersion::C3) == isFor(GameVersion::CV)) return GameVersion::None;
    return isFor(GameVersion::C3) ? GameVersion::C3 : GameVersion::CV;
}

bool AgentTypeFromChunkType(std::uint32_t chunkType, AgentType& type) {
    for (std::uint32_t i = 0; i < std::size(AgentTypeCodes); ++i) {
        if (PackChunkType(AgentTypeCodes[i]) != chunkType) continue;
        type = static_cast<AgentType>(i);
        return true;
    }
    return false;
}
