#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "caos/CosScripts.h"

namespace VariableDescriptions {

enum class VarKind : std::int32_t { Indexed = 0, Named = 1 };

// One "*#VAR" line: what a file says about one of its variables.
struct VarMeta {
    VarKind kind = VarKind::Indexed;
    std::string key;                    // unique within a file, such as "va00" or "scrp 2 21 30000 9 va00"
    std::string namedWord;              // of a named variable: the word before its name, lower case
    std::string namedText;              // of a named variable: the name between the quotes, as written
    std::string alias;                  // of an indexed variable
    std::string description;            // may be empty
    int line = -1;                      // from 0; -1 when it comes from no text
    std::string variable;               // of an indexed variable: its word, lower case
    bool isLocal = false;               // va00 to va99, var0 to var9
    std::optional<ScriptHeader> script; // the one that the line is about, if it names one
};

} // namespace VariableDescriptions

// va00, ov00, mv00, var0, obv0 and their like, in any case.
bool IsCaosVariableName(std::string_view word);
// Tells an object's variable from a script's own, such as va00 or var0: false for those.
bool IsUsableVariableAlias(std::string_view word);

// The word and the name in quotes.
std::string NamedVariableKey(std::string_view word, std::string_view name);
// Cuts a name in quotes from the front of the text. It ends on its line; escapes stay as written.
bool TakeQuotedName(std::string_view& text, std::string_view& name);

// Reads a "*#VAR" line. `meta` changes only when the line is one.
bool ParseMetadata(std::string_view line, const std::set<std::string>& namedWords,
                   VariableDescriptions::VarMeta& meta);
std::string FormatVarMetadata(const VariableDescriptions::VarMeta& meta);

// The "*#VAR" lines of a text; of several with one key only the first.
std::vector<VariableDescriptions::VarMeta> ScriptMetadataList(const std::string& text,
                                                              const std::set<std::string>& namedWords);

// A plain comment that describes a variable, such as "* ov00: speed".
struct LegacyVariableComment {
    std::string key;      // as a "*#VAR" line would have it
    std::string variable; // lower case
    std::string description;
    int line = 0;
};

// Not the "*#VAR" lines: the first plain comment of every variable, by its key. That of a script's variable
// is about the script in which it stands or above which it stands.
std::map<std::string, LegacyVariableComment> CollectMetadata(const std::string& text);
