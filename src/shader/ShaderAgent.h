#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/PrayFile.h"

// A shader's name as the games store it. It becomes a file name and part of a script, and can come out of a
// foreign file: false, with the reason, when it can't be used for both.
bool EncodeShaderName(const wxString& name, std::string& encoded, wxString& error);

// An agent that brings a shader pack into the game that it is injected into. The name is encoded.
std::vector<PrayChunk> MakeShaderAgent(const std::string& name, const std::vector<std::uint8_t>& pack);
