#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

enum class ScriptKind : std::int32_t { Install = 0, Event = 1, Remove = 2 };

// Which script of a file. The numbers are 0 for install and remove scripts.
struct ScriptHeader {
    ScriptKind kind = ScriptKind::Install;
    int family = 0;
    int genus = 0;
    int species = 0;
    int event = 0;

    bool operator==(const ScriptHeader&) const = default;
};

namespace VariableDescriptions {

enum class VarKind : std::int32_t { Indexed = 0, Named = 1 };

// One "*#VAR" line: what a file says about one of its variables.
struct VarMeta {
    VarKind kind = VarKind::Indexed;
    std::string key;         // unique within a file, such as "va00" or "scrp 2 21 30000 9 va00"
    std::string namedWord;   // of a named variable: the word before its name, lower case
    std::string namedText;   // of a named variable: the name between the quotes, as written
    std::string alias;       // of an indexed variable
    std::string description; // may be empty
    int line = -1;           // from 0; -1 when it comes from no text
    std::string variable;    // of an indexed variable: its word, lower case
    bool isLocal = false;    // va00 to va99, var0 to var9

    // The one script that the line is about, if it names one.
    bool isScriptScoped = false;
    ScriptKind scriptKind = ScriptKind::Install;
    int family = 0;
    int genus = 0;
    int species = 0;
    int event = 0;
};

} // namespace VariableDescriptions

// va00, ov00, mv00, var0, obv0 and their like, in any case.
bool IsCaosVariableName(std::string_view word);
// False for words that look like a script's local variable.
bool IsUsableVariableAlias(std::string_view word);

// "scrp 2 21 30000 9", "rscr" or "iscr".
std::string ScriptHeaderText(const ScriptHeader& header);
// The word and the name in quotes.
std::string NamedVariableKey(std::string_view word, std::string_view name);
// Cuts a name in quotes from the front of the text. It ends on its line; escapes stay as written.
bool TakeQuotedName(std::string_view& text, std::string_view& name);

// Reads a "*#VAR" line. `meta` changes only when the line is one.
bool ParseMetadata(std::string_view line, const std::set<std::string>& namedWords,
                   VariableDescriptions::VarMeta& meta);
std::string FormatVarMetadata(const VariableDescriptions::VarMeta& meta);
