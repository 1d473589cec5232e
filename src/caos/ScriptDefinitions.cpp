/*
 * Reads and writes the comment lines that give names to classifiers and scripts. Collecting runs
 * each line of a text through the reader, and the writer builds on the same key text that others
 * can look up.
 */
#include "caos/ScriptDefinitions.h"

#include <array>

#include "app/AsciiText.h"
#include "caos/CosScripts.h"

std::optional<ScriptDefinition> ReadScriptDefinition(std::string_view line) {
    line = TrimAscii(line);
    if (!line.starts_with("*#")) return {};
    std::size_t at = 2;
    const std::string word = ToLowerCopy(NextCosToken(line, at));
    if (word != "class" && word != "script") return {};

    ScriptDefinition definition{{0, 0, 0, classifierEvent}, {}};
    ScriptTuple& script = definition.script;
    const std::array numbers{&script.family, &script.genus, &script.species, &script.event};
    // A class line fills three numbers and so keeps the event -1 set above; a script line must
    // give all four.
    for (std::size_t i = 0; i < (word == "class" ? 3 : 4); ++i) {
        const std::optional<int> value = ParseInteger(NextCosToken(line, at));
        if (!value) return {};
        *numbers[i] = *value;
    }
    // Searched only behind the numbers, so a minus sign in one of them is not taken for the dash.
    // Later dashes belong to the name.
    const std::size_t dash = line.find('-', at);
    if (dash != line.npos) definition.name = TrimAscii(line.substr(dash + 1));
    return definition;
}

std::string FormatScriptDefinition(const ScriptDefinition& definition) {
    const char* word = definition.script.event == classifierEvent ? "*#CLASS " : "*#SCRIPT ";
    return word + DefinitionKey(definition.script) + " - " + definition.name;
}

ScriptDefinitions CollectScriptDefinitions(std::string_view text) {
    ScriptDefinitions names;
    for (const std::string_view line : SplitLines(text))
        if (const auto definition = ReadScriptDefinition(line); definition && !definition->name.empty())
            names[definition->script] = definition->name;
    return names;
}

std::string DefinitionKey(const ScriptTuple& script) {
    const std::string text = ClassifierText(script);
    // Cuts off the last number with its blank: "2 15 1000 -1" becomes "2 15 1000".
    return script.event == classifierEvent ? text.substr(0, text.rfind(' ')) : text;
}
