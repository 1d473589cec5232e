#pragma once

#include <map>
#include <set>
#include <string>

// What a text says of its variables, ready to be shown. The keys are those of the "*#VAR" lines: "ov00", or
// "scrp 2 21 30000 9 va00" for a variable of one script.
using VariableHelp = std::map<std::string, std::string>;

VariableHelp CollectVariableHelp(const std::string& text, const std::set<std::string>& namedWords);

// The help for a lower-case word in a line (from 0) of that text; empty when there is none.
std::string FindVariableHelp(const VariableHelp& help, const std::string& text, const std::string& word,
                             int line);
