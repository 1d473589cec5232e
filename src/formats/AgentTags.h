#pragma once

#include <string>
#include <string_view>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "formats/PrayFile.h"

// Bounds what the agents of one file may hold: tags take many times the memory of their bytes, and each
// becomes a row of the editor, so a small compressed file could claim all there is.
class AgentTagBudget {
public:
    bool Take(const PrayChunk& agent, wxString& error);

private:
    std::size_t bytes = 0;
    std::size_t tags = 0;
};

// The tags that the game reads for an agent. Tags without a field of their own stay as custom tags.
void AgentToTags(const AgentBlock& agent, TagBlock& tags);
bool AgentFromTags(const TagBlock& tags, AgentType type, const std::string& chunkName, AgentBlock& agent,
                   wxString& error);

inline constexpr const char* removeScriptTag = "Remove script";
inline constexpr const char* scriptCountTag = "Script Count";
// "Script 1" and the like.
std::string NumberedTagName(std::string_view prefix, std::size_t number);

// Whether an agent of this type has a field that writes a tag of this name. Numbered names are not looked at.
bool IsFixedIntTag(AgentType type, std::string_view name);
bool IsFixedStringTag(AgentType type, std::string_view name);
