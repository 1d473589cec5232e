#pragma once

#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"

// The agents of a document as one text that the user can edit. Bytes of Creatures text.
std::string WriteAgentSource(const std::vector<AgentBlock>& agents);

// Reads the edited text. The new agents are stored as those before them at the same places. `sawInline` tells
// whether the text has inline statements, which are passed over. `mistake` gets the place of a mistake in the
// text, when it has one.
bool ReadAgentSource(const std::string& source, const std::vector<AgentBlock>& before,
                     std::vector<AgentBlock>& agents, bool& sawInline, wxString& error,
                     std::optional<std::size_t>* mistake = nullptr);
