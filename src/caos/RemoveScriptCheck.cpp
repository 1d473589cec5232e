#include "caos/RemoveScriptCheck.h"

#include <algorithm>
#include <optional>
#include <set>

#include "app/AsciiText.h"

namespace {

struct Removal {
    ScriptTuple script;
    int line;
    int column;
};

struct FileScripts {
    std::set<ScriptTuple> events;
    std::vector<Removal> removals; // the "scrx" lines of the removal section
    int removalLine = 0;           // of the last "rscr", 0 without
};

FileScripts ReadScripts(std::string_view text) {
    FileScripts scripts;
    bool isInRemoval = false;
    int line = 0;
    for (const std::string_view content : SplitLines(text)) {
        ++line;
        std::size_t position = 0;
        const std::string word = ToLowerCopy(ReadScriptWord(content, position));
        ScriptTuple script;
        if (word == "scrp" && ReadScriptClassifier(content, position, script)) {
            scripts.events.insert(script);
            isInRemoval = false;
        } else if (word == "iscr" || word == "endm") {
            isInRemoval = false;
        } else if (word == "rscr") {
            scripts.removalLine = line;
            isInRemoval = true;
        } else if (word == "scrx" && isInRemoval && ReadScriptClassifier(content, position, script)) {
            const int column = static_cast<int>(content.find_first_not_of(" \t")) + 1;
            scripts.removals.push_back({script, line, column});
        }
    }
    return scripts;
}

std::string Numbers(const ScriptTuple& script) {
    return std::to_string(script.family) + ' ' + std::to_string(script.genus) + ' ' +
           std::to_string(script.species) + ' ' + std::to_string(script.event);
}

} // namespace

std::vector<CAOSDiagnostic> CheckRemoveScript(const std::string& text) {
    const FileScripts scripts = ReadScripts(text);
    if (scripts.removalLine == 0) return {};

    std::set<ScriptTuple> removed;
    for (const Removal& removal : scripts.removals)
        removed.insert(removal.script);

    std::vector<CAOSDiagnostic> warnings;
    for (const ScriptTuple& event : scripts.events) {
        if (removed.contains(event)) continue;
        warnings.push_back({scripts.removalLine, 1, 4, "Removal section is missing scrx " + Numbers(event)});
    }
    for (const Removal& removal : scripts.removals) {
        if (scripts.events.contains(removal.script)) continue;
        warnings.push_back(
            {removal.line, removal.column, 4,
             "scrx " + Numbers(removal.script) + " does not match any event script in this file"});
    }
    return warnings;
}

std::string_view ReadScriptWord(std::string_view line, std::size_t& position) {
    const std::size_t start = std::min(line.find_first_not_of(" \t,", position), line.size());
    position = std::min(line.find_first_of(" \t\n\v\f\r,", start), line.size());
    return line.substr(start, position - start);
}

bool ReadScriptClassifier(std::string_view line, std::size_t position, ScriptTuple& classifier) {
    for (int* number : {&classifier.family, &classifier.genus, &classifier.species, &classifier.event}) {
        const std::optional<int> value = ParseInteger(ReadScriptWord(line, position));
        if (!value) return false;
        *number = *value;
    }
    return true;
}
