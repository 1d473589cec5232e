/*
 * Finds a script in the file's text and builds a new text from the slices around it and the
 * changed lines. ReplaceScript, CutScript and AppendScript each return a fresh string, or nothing
 * when they can't apply. The offsets in a ScriptBlock belong to the text it was read from: `old`
 * has those of the file, while the editor's block gives only its header, remark and body.
 */
#include "panes/BootstrapFileEdits.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/RemovalSection.h"
#include "caos/ScriptDefinitions.h"

namespace {

// The first line end from `start` on decides for all inserted lines; a text without one gets a
// plain line feed.
std::string_view LineEndAfter(std::string_view text, std::size_t start) {
    const std::size_t end = text.find('\n', start);
    return end != text.npos && end > 0 && text[end - 1] == '\r' ? "\r\n" : "\n";
}

// The lines, each with this end; nothing for an empty text.
std::string WithLineEnds(std::string_view text, std::string_view lineEnd) {
    std::string lines;
    if (text.empty()) return lines;
    for (const std::string_view line : SplitLines(text))
        lines.append(line).append(lineEnd);
    return lines;
}

std::string ScrpLine(const ScriptBlock& script, std::string_view lineEnd) {
    const std::string remark = script.remark.empty() ? "" : " " + script.remark;
    return "scrp " + ClassifierText(script.script) + remark + std::string(lineEnd);
}

// Where the last line of a text starts.
std::size_t LastLineStart(std::string_view text) {
    // The final line feed is left out of the search, so the one before it is found: in "ab\ncd\n"
    // that is at 2 and the result is 3. Without an earlier one, npos + 1 wraps to 0.
    return text.substr(0, text.size() - 1).rfind('\n') + 1;
}

// True for an empty text as well, so the end of the file counts as a blank line below a script.
bool BeginsWithBlankLine(std::string_view text) {
    return TrimAscii(text.substr(0, text.find('\n'))).empty();
}

// Where the comments begin that no blank line separates from the script.
std::size_t FindTouchingComments(std::string_view text, const ScriptBlock& script) {
    std::size_t start = script.start;
    while (start > script.headerStart) {
        const std::size_t line = LastLineStart(text.substr(0, start));
        if (BeginsWithBlankLine(text.substr(line))) break;
        start = line;
    }
    return start;
}

// The comments above a script that are about others, too: those that don't touch it and, at the top of the
// file, the "*#" lines.
std::string CommentsAboutOthers(std::string_view text, const ScriptBlock& script) {
    const bool isAtTop = TrimAscii(text.substr(0, script.headerStart)).empty();
    const std::size_t touching = FindTouchingComments(text, script);
    std::string comments;
    for (std::size_t start = script.headerStart, next; start < script.start; start = next) {
        next = text.find('\n', start) + 1;
        const std::string_view line = text.substr(start, next - start);
        const auto definition = ReadScriptDefinition(line);
        // A line that defines this script's name goes with the script even when a blank line parts
        // them.
        const bool isName = definition && definition->script == script.script;
        const bool isAboutFile = isAtTop && TrimAscii(line).starts_with("*#");
        if (!isName && (start < touching || isAboutFile)) comments += line;
    }
    return comments;
}

// Cuts a blank line from the end of `above`, unless it keeps a comment there apart from the script below.
void CutBlankLine(std::string& above, std::string_view below) {
    if (above.empty()) return;
    const std::size_t blank = LastLineStart(above);
    if (!BeginsWithBlankLine(above.substr(blank))) return;
    const std::string_view rest = std::string_view(above).substr(0, blank);
    // With "* note" and a blank line above and a scrp line right below, the blank line stays;
    // otherwise the note would touch that script and pass for its comment. If another blank line
    // follows below, this one can go.
    const bool isBelowComment = !rest.empty() && TrimAscii(rest.substr(LastLineStart(rest))).starts_with('*');
    if (!isBelowComment || BeginsWithBlankLine(below)) above.resize(blank);
}

// Leaves out the comments above those that the editor got with the script.
void DropOtherComments(std::string_view text, ScriptBlock& script, std::string_view known) {
    if (!EndsInComments(script, known)) return;
    const std::string others = script.header.substr(0, script.header.size() - known.size());
    // Each line feed in the surplus is one line to skip: "* a\n* b\n* c" with "* c" known moves
    // headerStart down two lines.
    for (auto line = std::ranges::count(others, '\n'); line > 0; --line)
        script.headerStart = text.find('\n', script.headerStart) + 1;
    if (known.empty()) script.headerStart = script.start;
    script.header = known;
}

} // namespace

const ScriptBlock* FindShownBlock(const std::vector<ScriptBlock>& blocks, const ScriptTuple& script) {
    const auto found = std::find_if(blocks.rbegin(), blocks.rend(),
                                    [&](const ScriptBlock& block) { return block.script == script; });
    return found == blocks.rend() ? nullptr : &*found;
}

std::optional<ScriptBlock> FindShownBlock(std::string_view text, const ScriptTuple& script) {
    const std::vector<ScriptBlock> blocks = ReadScriptBlocks(text);
    const ScriptBlock* found = FindShownBlock(blocks, script);
    // Copied, because the pointer leads into the local vector.
    return found ? std::optional(*found) : std::nullopt;
}

bool EndsInComments(const ScriptBlock& script, std::string_view comments) {
    // The line feed makes a partial match begin at the start of a line: "* a * b" doesn't end in
    // the comments "* b".
    return comments.empty() || script.header == comments ||
           script.header.ends_with("\n" + std::string(comments));
}

std::optional<std::string> ReplaceScript(std::string_view text, const ScriptBlock& script,
                                         const std::optional<ScriptBlock>& known) {
    auto old = FindShownBlock(text, script.script);
    if (!old) return {};
    if (known) DropOtherComments(text, *old, known->header);
    const std::string_view lineEnd = LineEndAfter(text, old->start);
    const auto between = [&](std::size_t from, std::size_t to) { return text.substr(from, to - from); };

    std::string result(text.substr(0, old->headerStart));
    // Equal comments are copied with whatever line ends they have; only changed ones are written
    // anew.
    if (script.header == old->header)
        result += between(old->headerStart, old->start);
    else
        result += WithLineEnds(script.header, lineEnd);
    // The file's own line stays, unless the user has written a remark on it.
    const bool hasRemark = !script.remark.empty();
    result += hasRemark ? ScrpLine(script, lineEnd) : std::string(between(old->start, old->bodyStart));
    if (script.body == old->body && !hasRemark) {
        result += between(old->bodyStart, old->end);
    } else {
        if (!result.ends_with('\n')) result += lineEnd; // code stood behind the four numbers
        // The endm gets no line end here, because the text after old->end supplies the rest of
        // that line.
        result += WithLineEnds(script.body, lineEnd) + "endm";
    }
    return result.append(text.substr(old->end));
}

std::optional<std::string> CutScript(std::string_view text, const ScriptTuple& script) {
    const auto old = FindShownBlock(text, script);
    if (!old) return {};
    std::string above(text.substr(0, old->headerStart));
    above += CommentsAboutOthers(text, *old);
    // The rest of the endm line goes, too. Without a line feed there, npos is cut down to size -
    // 1, so `below` starts at the end of the text and is empty.
    const std::string_view below = text.substr(std::min(text.find('\n', old->end), text.size() - 1) + 1);
    CutBlankLine(above, below);
    return above.append(below);
}

std::optional<std::string> AppendScript(std::string_view text, const ScriptBlock& script) {
    for (const std::string_view line : SplitLines(text))
        if (ReadScrpLine(line) == script.script) return {};
    const std::string_view lineEnd = LineEndAfter(text, 0);
    const std::size_t place = PlaceForNewScript(text);
    const std::string_view below = text.substr(place);
    std::string result(text.substr(0, place));
    if (result.ends_with('\r')) result += '\n'; // half a line end
    // A last line "endm" becomes "endm\n\n": one line end finishes it, the next makes a blank
    // line. An empty text gets neither.
    if (!result.empty() && !result.ends_with('\n')) result += lineEnd;
    if (!result.empty()) result += lineEnd;
    result += WithLineEnds(script.header, lineEnd) + ScrpLine(script, lineEnd) +
              WithLineEnds(script.body, lineEnd) + WithLineEnds("endm", lineEnd);
    if (!BeginsWithBlankLine(below)) result += lineEnd;
    return result.append(below);
}
