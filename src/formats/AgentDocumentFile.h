#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"

// On failure the document holds only a part of the file.
bool LoadAgentDocument(const wxString& path, AgentDocument& document, wxString& error);

// Once for all writes to come: fills the caches of the stored files.
bool CompressFiles(AgentDocument& document, wxString& error);

// The whole file. What was not edited since loading comes out byte for byte. Also writes documents that may
// not be saved: a copy of unsaved work takes them as they are.
bool SerializeAgentDocument(const AgentDocument& document, std::vector<std::uint8_t>& bytes, wxString& error);
// Refuses a document that the games could not use.
bool SaveAgentDocument(const wxString& path, const AgentDocument& document, wxString& error);

// Whether the document may be saved. `message` names the first fault as bytes of Creatures text.
bool ValidateAgentDocument(const AgentDocument& document, std::string& message);
