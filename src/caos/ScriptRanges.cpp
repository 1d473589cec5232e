#include "caos/ScriptRanges.h"

#include <algorithm>

#include "app/AsciiText.h"

std::vector<ScriptRange> FindScriptRanges(const std::string& text) {
    std::vector<ScriptRange> ranges;
    std::optional<ScriptRange> open;
    const auto close = [&](int endLine) {
        if (!open) return;
        open->endLine = endLine;
        ranges.push_back(*open);
        open.reset();
    };

    int lineNumber = 0;
    for (const std::string_view line : SplitLines(text)) {
        const int thisLine = lineNumber++;
        std::size_t at = 0;
        const std::string word = ToLowerCopy(NextCosToken(line, at));
        if (word.empty()) continue;
        if (word == "endm") {
            close(thisLine + 1);
            continue;
        }
        const bool isHeader = word == "scrp" || word == "iscr" || word == "rscr";
        if (isHeader) close(thisLine);
        if (open) continue;
        open = {{}, thisLine, 0};
        const auto classifier = word == "scrp" ? ReadScriptClassifier(line, at) : std::nullopt;
        if (classifier) open->header = {*classifier, CosScriptKind::Event};
        if (word == "rscr") open->header.kind = CosScriptKind::Remove;
    }
    close(lineNumber);
    return ranges;
}

int ScriptAt(const std::vector<ScriptRange>& scripts, int line) {
    const auto found = std::ranges::upper_bound(scripts, line, {}, &ScriptRange::endLine);
    return found != scripts.end() && found->firstLine <= line ? static_cast<int>(found - scripts.begin())
                                                              : -1;
}
