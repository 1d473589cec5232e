#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "caos/VariableDescriptions.h"

// One script of a text. Lines count from 0.
struct ScriptRange {
    ScriptHeader header;
    int firstLine = 0;
    int endLine = 0; // the first line after the script
};

// Code outside of any script header counts as an install script.
std::vector<ScriptRange> FindScriptRanges(const std::string& text);

// The "*#VAR" lines of a text; of several with one key only the first.
std::vector<VariableDescriptions::VarMeta> ScriptMetadataList(const std::string& text,
                                                              const std::set<std::string>& namedWords);

// A plain comment that describes a variable, such as "* ov00: speed".
struct LegacyVariableComment {
    std::string variable; // lower case
    std::string description;
    int line = 0;
};

// The first such comment of every variable, by its word.
std::map<std::string, LegacyVariableComment> CollectMetadata(const std::string& text);
