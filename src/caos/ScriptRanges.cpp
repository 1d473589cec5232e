/*
 * Divides a text into the line ranges of its scripts and finds the range that a line belongs to.
 * At most one range is open at a time.
 */
#include "caos/ScriptRanges.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/StatementHeads.h"

std::vector<ScriptRange> FindScriptRanges(const std::string& text) {
    std::vector<ScriptRange> ranges;
    std::optional<ScriptRange> open;
    const auto close = [&](int endLine) {
        if (!open) return;
        open->endLine = endLine;
        ranges.push_back(*open);
        open.reset();
    };

    for (const CodeLine& line : ReadCodeLines(text)) {
        if (line.head == "endm") {
            // The end is the line behind the last one, so "endm" itself is still inside.
            close(line.number + 1);
            continue;
        }
        if (IsScriptHeader(line.head)) close(line.number);
        if (open) continue;
        std::size_t at = line.headEnd;
        // Code without a header opens a range as well, with a default header.
        open = {ReadScriptHeader(line.head, line.text, at).value_or(ScriptHeader()), line.number, 0};
    }
    close(static_cast<int>(SplitLines(text).size()));
    return ranges;
}

int ScriptAt(const std::vector<ScriptRange>& scripts, int line) {
    const auto found = std::ranges::upper_bound(scripts, line, {}, &ScriptRange::endLine);
    return found != scripts.end() && found->firstLine <= line ? static_cast<int>(found - scripts.begin())
                                                              : -1;
}
