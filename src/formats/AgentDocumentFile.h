#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"

// On failure the document holds only a part of the file.
bool LoadAgentDocument(const wxString& path, AgentDocument& document, wxString& error);

// The whole file as it would be saved. What was not edited since loading comes out byte for byte.
bool SerializeAgentDocument(const AgentDocument& document, std::vector<std::uint8_t>& bytes, wxString& error);
bool SaveAgentDocument(const wxString& path, const AgentDocument& document, wxString& error);

// Whether the document may be saved. `message` names the first fault as bytes of Creatures text.
bool ValidateAgentDocument(const AgentDocument& document, std::string& message);
