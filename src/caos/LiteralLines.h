#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

// Strings and byte strings may run over several lines. So does one that has lost its closing mark, as far as
// the next mark: from there on, texts read like code and code like texts.

// Where the first literal begins that looks as if its closing mark was forgotten; `npos` when there is none.
std::size_t FindOpenLiteral(std::string_view text);
bool HasOpenLiteral(std::string_view text);

// For each line whether it begins inside a literal. One without its closing mark ends with its line.
std::vector<bool> FindLinesInLiterals(std::string_view text);
