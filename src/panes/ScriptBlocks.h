#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ScriptTuple.h"

// One event script of a file, from its "scrp" line to its "endm", and where it stands. Places are byte
// offsets into the text.
struct ScriptBlock {
    ScriptTuple script;
    std::string header; // the comment lines above it; blank lines between them belong to it
    std::string remark; // a comment behind the four numbers
    std::string body;   // the lines between "scrp" and "endm"; in both texts lines end in a line feed alone

    std::size_t headerStart = 0; // the topmost of these comments; without any, the "scrp" line
    std::size_t start = 0;       // the "scrp" line
    std::size_t bodyStart = 0;   // code behind the four numbers belongs to the body
    std::size_t end = 0;         // behind "endm"; a comment in its line stays outside
};

// All event scripts of the text in their order. A script without an "endm" at the end of a line is left out,
// and so is everything outside of the scripts.
std::vector<ScriptBlock> ReadScriptBlocks(std::string_view text);

// A script with the comments above it, as an editor shows it.
std::string ScriptWithHeader(const ScriptTuple& script, const std::string& header, const std::string& body);

// The script of a text that holds nothing else but comments above it.
std::optional<ScriptBlock> ReadOnlyScript(std::string_view text);

// The classifier on a "scrp" line; none on any other line.
std::optional<ScriptTuple> ReadScrpLine(std::string_view line);
