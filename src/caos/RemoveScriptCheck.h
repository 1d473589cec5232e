#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "caos/CAOSDiagnostic.h"
#include "search/ScriptTuple.h"

// Warns where the removal section of a file and its event scripts do not match. Nothing without a removal
// section.
std::vector<CAOSDiagnostic> CheckRemoveScript(const std::string& text);

// The next word of a line; blanks and commas separate words. Empty at the end of the line.
std::string_view ReadScriptWord(std::string_view line, std::size_t& position);

// Reads four words that must be whole numbers.
bool ReadScriptClassifier(std::string_view line, std::size_t position, ScriptTuple& classifier);
