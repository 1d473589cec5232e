#pragma once

#include <string>
#include <vector>

#include "caos/CosScripts.h"

// One script of a text. Lines count from 0.
struct ScriptRange {
    ScriptHeader header;
    int firstLine = 0;
    int endLine = 0; // the first line after the script
};

// Code outside of any script header counts as an install script.
std::vector<ScriptRange> FindScriptRanges(const std::string& text);

// The index of the script that holds a line; -1 when none does.
int ScriptAt(const std::vector<ScriptRange>& scripts, int line);
