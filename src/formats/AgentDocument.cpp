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

bool AgentTypeFromChunkType(std::uint32_t chunkType, AgentType& type) {
    for (std::uint32_t i = 0; i < std::size(AgentTypeCodes); ++i) {
        if (PackChunkType(AgentTypeCodes[i]) != chunkType) continue;
        type = static_cast<AgentType>(i);
        return true;
    }
    return false;
}
