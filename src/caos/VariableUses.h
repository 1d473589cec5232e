#pragma once

#include <set>
#include <string>
#include <vector>

#include "caos/ScriptRanges.h"

// The first use of an indexed variable: in its script, or in the whole text for an object's variable.
struct VariableUse {
    std::string variable; // lower case
    bool isObjectVariable = false;
    int scriptIndex = -1; // into the ranges; -1 for an object's variable and outside of every range
    int firstLine = 0;
};

// Object variables first, then by script; each part by name.
std::vector<VariableUse> CollectIndexedVariableUses(const std::string& text,
                                                    const std::vector<ScriptRange>& ranges);

// The first assignment of a named variable, such as game "eggs".
struct NamedVariableUse {
    std::string namedWord; // lower case
    std::string namedText; // between the quotes, as written
    std::string key;
    int line = 0;
};

// `variableCommands` are the words whose first argument is a variable. The result is ordered by key.
std::vector<NamedVariableUse> CollectVariableUses(const std::string& text,
                                                  const std::set<std::string>& namedWords,
                                                  const std::set<std::string>& variableCommands);
