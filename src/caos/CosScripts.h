#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ScriptTuple.h"

enum class CosScriptKind : int { Install = 0, Remove = 1, Event = 2 };

// Which script of a file. Only event scripts have a classifier.
struct ScriptHeader : ScriptTuple {
    CosScriptKind kind = CosScriptKind::Install;

    bool operator==(const ScriptHeader&) const = default;
};

// "scrp 2 21 30000 9", "rscr" or "iscr".
std::string ScriptHeaderText(const ScriptHeader& header);

// One script of a CAOS file.
struct CosScriptBlock : ScriptHeader {
    std::string text = {}; // as written, without its header, its "endm" and the white space at its end
};

// Cuts a CAOS file into its scripts, in their order. Code outside any script becomes install scripts.
std::vector<CosScriptBlock> SplitCosScripts(const std::string& text);

// The header that begins with this word, in lower case. `at` moves from behind the word behind its numbers.
// None for other words and when a number is missing.
std::optional<ScriptHeader> ReadScriptHeader(std::string_view word, std::string_view text, std::size_t& at);

// The next token that is no comment; empty at the end of the text. `at` moves behind it.
std::string_view NextCosToken(std::string_view text, std::size_t& at);

// The word that ends a script. Found only where it ends the code of a text; npos otherwise.
inline constexpr std::string_view closingWord = "endm";
std::size_t FindClosingWord(std::string_view text);

bool IsBlankOrComment(std::string_view line);

// The four whole numbers that stand behind a "scrp" or "scrx"; `at` moves behind them. None when one is
// missing.
std::optional<ScriptTuple> ReadScriptClassifier(std::string_view text, std::size_t& at);

// Leaves out a "scrp" with its four numbers that stands before all other code.
std::string WithoutScriptHeader(std::string_view text);

// Leaves out an "iscr" or "rscr" that stands before all other code. Both begin a script of a text file;
// Creatures 1 and 2 know neither, and later games run nothing behind an "rscr".
std::string WithoutSectionWord(std::string_view text);
