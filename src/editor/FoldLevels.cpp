#include "editor/FoldLevels.h"

#include "caos/CAOSSyntax.h"
#include "caos/TokenEnds.h"

namespace {

struct BlockWordCount {
    int openers = 0;
    int closers = 0;
};

// "else" and "elif" close one part of their block and open the next.
BlockWordCount CountBlockWords(std::string_view line, const CAOSSyntax& syntax) {
    BlockWordCount count;
    const std::string_view code = line.substr(0, CodeEnd(line));
    std::size_t at = 0;
    for (std::string_view word; !(word = NextToken(code, at)).empty();) {
        if (!IsAsciiLetter(word.front())) continue;
        const bool isMiddle = syntax.IsBlockMiddle(word);
        count.openers += isMiddle || syntax.IsBlockOpener(word);
        count.closers += isMiddle || syntax.IsBlockCloser(word);
    }
    return count;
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
            levels.push_back(inMetadata ? foldLevelBase + 1 : foldLevelBase | foldHeaderFlag);
            inMetadata = true;
        } else {
            const BlockWordCount count = CountBlockWords(line, syntax);
            level = std::max(foldLevelBase, level - count.closers);
            levels.push_back(count.openers > 0 ? level | foldHeaderFlag : level);
            level += count.openers;
            inMetadata = false;
        }
        if (end == text.size()) return levels;
        at = NextLine(text, end);
    }
}
