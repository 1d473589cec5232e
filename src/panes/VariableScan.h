#pragma once

#include <string>
#include <vector>

#include "caos/ScriptRanges.h"

class CAOSSyntax;
class ClassifierNames;

enum class VariableScope { Script, Object, Global };

// A variable that a text uses or describes. All texts are UTF-8; lines count from 0, and -1 stands for none.
struct VariableInfo {
    VariableScope scope = VariableScope::Object;
    bool named = false;      // such as game "eggs"; the others are words like ov00
    std::string key;         // as its "*#VAR" line has it
    std::string token;       // of an indexed variable: its word, lower case
    std::string alias;       // of an indexed variable: its name in the "*#VAR" line
    std::string word;        // of a named variable: the word before its name, lower case
    std::string name;        // of a named variable: between the quotes, as written
    std::string description; // may be empty
    int metadataLine = -1;   // its "*#VAR" line
    int firstUseLine = -1;   // of a named variable: where a command first changes it
    int groupIndex = -1;     // of a script's variable

    bool operator==(const VariableInfo&) const = default;
};

// A script whose variables are listed.
struct VariableGroup {
    ScriptHeader header;
    std::string title;
    std::string subtitle; // may be empty

    bool operator==(const VariableGroup&) const = default;
};

struct VariableScan {
    std::vector<VariableInfo> variables;
    std::vector<VariableGroup>
        groups; // those of the text in its order, then scripts that only "*#VAR" lines name

    bool operator==(const VariableScan&) const = default;
};

VariableScan ScanVariables(const std::string& text, const CAOSSyntax& syntax, const ClassifierNames& names);
