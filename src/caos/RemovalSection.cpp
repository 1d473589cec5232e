/*
 * Finds the removal section of a script file and keeps other scripts above it. Searches work on
 * lines that are views into the text, and line numbers are turned back into byte offsets for
 * cutting. To move scripts, the ranges behind the section are collected first, then the text is
 * dealt out into a part above and a part below, and the two are joined.
 */
#include "caos/RemovalSection.h"

#include <algorithm>
#include <set>
#include <vector>

#include "app/AsciiText.h"
#include "caos/ScriptRanges.h"
#include "caos/StatementHeads.h"

namespace {

using Lines = std::vector<std::string_view>;

std::string_view LineAt(const Lines& lines, int number) {
    return lines[static_cast<std::size_t>(number)];
}

std::size_t StartOfLine(std::string_view text, const Lines& lines, int number) {
    if (number >= static_cast<int>(lines.size())) return text.size();
    // Pointer arithmetic gives the offset, so the lines must be views into this same text and not
    // into a copy.
    return static_cast<std::size_t>(LineAt(lines, number).data() - text.data());
}

std::optional<CodeLine> FindRemovalLine(std::string_view text) {
    std::vector<CodeLine> lines = ReadCodeLines(text);
    const auto found = std::ranges::find(lines, "rscr", &CodeLine::head);
    // The first "rscr" counts. The text of the line found is still a view, so the searched text
    // must outlive it.
    return found == lines.end() ? std::nullopt : std::optional(std::move(*found));
}

// The first line after what stands above the removal section and its comments.
int FindLineAboveRemoval(const Lines& lines, int removalLine) {
    int line = removalLine;
    while (line > 0 && IsBlankOrComment(LineAt(lines, line - 1)))
        --line;
    if (line > 0) return line;
    // What stands above all code is about the whole file, unless it touches the section.
    const auto isBlank = [&](int number) { return TrimAscii(LineAt(lines, number)).empty(); };
    line = removalLine;
    while (line > 0 && !isBlank(line - 1))
        --line;
    while (line > 0 && isBlank(line - 1))
        --line;
    return line;
}

// Whether an event script has no code but such as a removal section has.
bool LooksLikeRemoval(const std::string& script) {
    static const std::set<std::string> removalWords{"scrx", "enum", "rtar", "kill", "next"};
    const std::string code = SplitCosScripts(script).front().text;
    // A script without any code passes as well.
    return std::ranges::all_of(ReadCodeLines(code),
                               [](const CodeLine& line) { return removalWords.contains(line.head); });
}

// The event and install scripts behind the removal section, with the comments above them.
std::vector<ScriptRange> FindScriptsBelow(const std::string& text, const Lines& lines, int removalLine) {
    std::vector<ScriptRange> found;
    std::set<ScriptTuple> above;
    bool isInRemoval = false;
    for (ScriptRange script : FindScriptRanges(text)) {
        const bool isEvent = script.header.kind == CosScriptKind::Event;
        if (script.firstLine < removalLine) {
            if (isEvent) above.insert(script.header);
            continue;
        }
        // Stops at the latest at the first line of the range, which holds code.
        while (IsBlankOrComment(LineAt(lines, script.endLine - 1))) // about the next script
            --script.endLine;
        const bool isClosed = FindClosingWord(LineAt(lines, script.endLine - 1)) != std::string_view::npos;
        const std::size_t start = StartOfLine(text, lines, script.firstLine);
        const std::string code = text.substr(start, StartOfLine(text, lines, script.endLine) - start);
        // Uses the state that the scripts before this one have left, so it must come before the
        // update of `isInRemoval`.
        const bool isRepeated = isInRemoval && above.contains(script.header);
        // Most likely a "scrx" of the removal: it would take the place of the real script.
        const bool isMistyped = isEvent && (!isClosed || (isRepeated && LooksLikeRemoval(code)));
        // An unclosed removal section goes on through further unclosed scripts; the first closed
        // one ends it.
        isInRemoval = !isClosed && (isInRemoval || script.header.kind == CosScriptKind::Remove);

        std::size_t at = 0;
        // Asks for the word itself, so code that merely stands between scripts without a header is
        // not moved.
        const bool isInstall = ToLowerCopy(NextCosToken(LineAt(lines, script.firstLine), at)) == "iscr";
        if (isMistyped || !(isEvent || isInstall)) continue;
        while (IsBlankOrComment(LineAt(lines, script.firstLine - 1)))
            --script.firstLine;
        // Blank lines before the comments stay behind with the text below.
        while (TrimAscii(LineAt(lines, script.firstLine)).empty())
            ++script.firstLine;
        found.push_back(script);
    }
    return found;
}

} // namespace

std::optional<std::size_t> FindRemovalSection(std::string_view text) {
    const auto line = FindRemovalLine(text);
    if (!line) return {};
    // The head ends at `headEnd`, so its length is taken off again. For a line at offset 40 with "
    // rscr", that is 40 + 6 - 4 = 42.
    return static_cast<std::size_t>(line->text.data() - text.data()) + line->headEnd - line->head.size();
}

std::size_t PlaceForNewScript(std::string_view text) {
    const auto removal = FindRemovalLine(text);
    if (!removal) return text.size();
    const Lines lines = SplitLines(text);
    return StartOfLine(text, lines, FindLineAboveRemoval(lines, removal->number));
}

std::string WithScriptsAboveRemoval(const std::string& text) {
    const auto removal = FindRemovalLine(text);
    if (!removal) return text;
    const Lines lines = SplitLines(text);
    const std::vector<ScriptRange> scripts = FindScriptsBelow(text, lines, removal->number);
    if (scripts.empty()) return text;

    // From here on, `rest` marks where the text not yet dealt out begins. It only moves forward,
    // which relies on the scripts being in file order.
    std::size_t rest = PlaceForNewScript(text);
    std::string above = text.substr(0, rest);
    std::string below;
    for (const ScriptRange& script : scripts) {
        const std::size_t start = StartOfLine(text, lines, script.firstLine);
        // What lies between two moved scripts stays below. With `rest` at 100 and a script from
        // 150 to 200, bytes 100 to 149 go below, 150 to 199 go above, and `rest` becomes 200.
        below += text.substr(rest, start - rest);
        rest = StartOfLine(text, lines, script.endLine);
        if (!above.empty()) above += '\n';
        above += text.substr(start, rest - start);
        // The last script may end with the file and have no line break of its own.
        if (!above.ends_with('\n')) above += '\n';
    }
    below += text.substr(rest);
    // Adds a blank line only where the lower part does not already begin with one.
    const bool isApart = TrimAscii(below.substr(0, below.find('\n'))).empty();
    return above + (isApart ? "" : "\n") + below;
}
