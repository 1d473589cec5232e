#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

class CAOSSyntax;

// A stored script, laid out as the user wants code to look. The script itself stays as it is.
wxString FormatScriptPreview(const std::string& script, const CAOSSyntax& syntax);

// The first bytes as hexadecimal numbers and as characters.
wxString FormatHexDump(const std::vector<std::uint8_t>& bytes);
