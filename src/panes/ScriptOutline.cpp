/*
 * Notes the lines, counted from 0, where event, install and removal scripts and the subroutines of
 * event scripts begin. The first word of a line decides; the names come from a search of their
 * own.
 */
#include "panes/ScriptOutline.h"

#include "app/AsciiText.h"
#include "caos/CosScripts.h"

ScriptOutline ReadScriptOutline(std::string_view text) {
    ScriptOutline outline;
    outline.names = CollectScriptDefinitions(text);
    bool isInEventScript = false;
    int lineNumber = -1;
    for (const std::string_view line : SplitLines(text)) {
        ++lineNumber;
        std::size_t at = 0;
        const std::string word = ToLowerCopy(NextCosToken(line, at));
        // The flag is set only after a script was added, so back() has an element here.
        if (word == "subr" && isInEventScript) {
            const std::string_view name = NextCosToken(line, at);
            if (!name.empty())
                outline.eventScripts.back().subroutines.push_back({std::string(name), lineNumber});
        } else if (word == "scrp") {
            const auto script = ReadScriptClassifier(line, at);
            if (script) outline.eventScripts.push_back({*script, lineNumber, {}});
            // A "scrp" line without a readable classifier also ends the script before it, so
            // subroutines below are not ascribed to that one.
            isInEventScript = script.has_value();
        } else if (word == "endm" || word == "iscr" || word == "rscr") {
            isInEventScript = false;
            if (word == "iscr") outline.installScripts.push_back(lineNumber);
            if (word == "rscr") outline.removalScripts.push_back(lineNumber);
        }
    }
    return outline;
}
