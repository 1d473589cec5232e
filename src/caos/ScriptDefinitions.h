#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "ScriptTuple.h"

// The names that a text gives in "*#CLASS 2 15 1000 - Robot" and "*#SCRIPT 2 15 1000 9 - Tick" lines. A
// classifier has the event -1.
using ScriptDefinitions = std::map<ScriptTuple, std::string>;

constexpr int classifierEvent = -1;

// One such line. The name is empty when the line gives none.
struct ScriptDefinition {
    ScriptTuple script;
    std::string name;
};

std::optional<ScriptDefinition> ReadScriptDefinition(std::string_view line);
std::string FormatScriptDefinition(const ScriptDefinition& definition);

// Of several lines for the same numbers the last one counts.
ScriptDefinitions CollectScriptDefinitions(std::string_view text);

// "2 15 1000", with the event unless it is that of a classifier.
std::string DefinitionKey(const ScriptTuple& script);
