#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

enum class CosScriptKind : int { Install = 0, Remove = 1, Event = 2 };

// One script of a CAOS file.
struct CosScriptBlock {
    CosScriptKind kind = CosScriptKind::Install;
    int family = 0; // the four numbers belong to event scripts
    int genus = 0;
    int species = 0;
    int event = 0;
    std::string text = {}; // as written, without its header, its "endm" and the white space at its end
};

// Cuts a CAOS file into its scripts, in their order. Code outside any script becomes install scripts.
std::vector<CosScriptBlock> SplitCosScripts(const std::string& text);

// Leaves out a "scrp" with its four numbers that stands before all other code.
std::string WithoutScriptHeader(std::string_view text);

// Gives every line break of any kind the form "\r\n".
wxString ToCrLfLineEndings(const wxString& text);
