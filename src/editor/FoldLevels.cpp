/*
 * Computes one fold level for each line in a single pass over the text. Leading "*#" lines form
 * folds of their own; the other lines go through PassLine, which carries the block depth from line
 * to line.
 */
#include "editor/FoldLevels.h"

#include <algorithm>

#include "caos/CAOSSyntax.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"

namespace {

// Moves the level past a line and gives the line's own. "else" closes one part of its block and opens the
// next.
int PassLine(std::string_view line, const CAOSSyntax& syntax, int& level) {
    // The line's own level is the lowest that it reaches. "else" at 0x401 drops to 0x400 and rises
    // again, so the line gets 0x400 with the header flag. A block that opens and closes on one
    // line ends where it began and gets no flag.
    int lowest = level;
    for (StatementHeads tokens(line); tokens.Next();) {
        const std::string& word = tokens.Word();
        // A block left open in one script must not indent the folds of the next.
        if (IsScriptHeader(word)) level = foldLevelBase;
        const bool isMiddle = syntax.IsBlockMiddle(word);
        if (isMiddle || syntax.IsBlockCloser(word)) level = std::max(foldLevelBase, level - 1);
        lowest = std::min(lowest, level);
        if (isMiddle || syntax.IsBlockOpener(word)) ++level;
    }
    return level > lowest ? lowest | foldHeaderFlag : lowest;
}

} // namespace

std::vector<int> ComputeFoldLevels(std::string_view text, const CAOSSyntax& syntax) {
    std::vector<int> levels;
    int level = foldLevelBase;
    bool seenCode = false;
    bool inMetadata = false;
    for (std::size_t at = 0;;) {
        const std::size_t end = CommentEnd(text, at); // of the whole line
        const std::string_view line = TrimAscii(text.substr(at, end - at));
        seenCode = seenCode || (!line.empty() && line.front() != '*');
        if (!seenCode && line.starts_with("*#")) {
            // The first line of a run is the header and the others lie one level below it. A line
            // of another kind ends the run, so a later "*#" line opens a new fold.
            levels.push_back(inMetadata ? foldLevelBase + 1 : foldLevelBase | foldHeaderFlag);
            inMetadata = true;
        } else {
            levels.push_back(PassLine(line, syntax, level));
            inMetadata = false;
        }
        if (end == text.size()) return levels;
        at = NextLine(text, end);
    }
}
