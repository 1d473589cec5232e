/*
 * Compares the event scripts of a file with the "scrx" lines of its removal section, in both
 * directions. One pass over the code lines gathers both sides, and the check then looks for
 * classifiers that only one side has.
 */
#include "caos/RemoveScriptCheck.h"

#include <set>

#include "caos/CosScripts.h"
#include "caos/StatementHeads.h"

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
    for (const CodeLine& line : ReadCodeLines(text)) {
        std::size_t position = line.headEnd;
        const auto script = ReadScriptClassifier(line.text, position);
        // A "scrp" whose numbers can't be read matches no branch, so it neither counts as an event
        // nor ends the removal section.
        if (line.head == "scrp" && script) {
            scripts.events.insert(*script);
            isInRemoval = false;
        } else if (line.head == "iscr" || line.head == "endm") {
            isInRemoval = false;
        } else if (line.head == "rscr") {
            // Lines count from 0 in `CodeLine` but from 1 here, which keeps 0 free to mean that
            // there is no section.
            scripts.removalLine = line.number + 1;
            isInRemoval = true;
        } else if (line.head == "scrx" && script && isInRemoval) {
            // The column counts from 1 too: a "scrx" behind two blanks is at column 3.
            const int column = static_cast<int>(line.text.find_first_not_of(" \t")) + 1;
            scripts.removals.push_back({*script, line.number + 1, column});
        }
    }
    return scripts;
}

} // namespace

std::vector<CAOSDiagnostic> CheckRemoveScript(const std::string& text) {
    const FileScripts scripts = ReadScripts(text);
    if (scripts.removalLine == 0) return {};

    // A set, as the same script may be removed on several lines.
    std::set<ScriptTuple> removed;
    for (const Removal& removal : scripts.removals)
        removed.insert(removal.script);

    std::vector<CAOSDiagnostic> warnings;
    for (const ScriptTuple& event : scripts.events) {
        if (removed.contains(event)) continue;
        // A missing line has no place of its own, so the warning goes to the "rscr" line.
        warnings.push_back(
            {scripts.removalLine, 1, 4, "Removal section is missing scrx " + ClassifierText(event), true});
    }
    for (const Removal& removal : scripts.removals) {
        if (scripts.events.contains(removal.script)) continue;
        warnings.push_back(
            {removal.line, removal.column, 4,
             "scrx " + ClassifierText(removal.script) + " does not match any event script in this file"});
    }
    return warnings;
}
