#pragma once

#include <string_view>
#include <vector>

class CAOSSyntax;

// Fold levels as code views number them.
inline constexpr int foldLevelBase = 0x400;
inline constexpr int foldHeaderFlag = 0x2000; // on a line that opens a fold

// The level of each line: blocks fold, and so do the "*#" lines before the first line of code.
std::vector<int> ComputeFoldLevels(std::string_view text, const CAOSSyntax& syntax);
