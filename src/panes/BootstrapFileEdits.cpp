#include "panes/BootstrapFileEdits.h"

#include <algorithm>

#include "app/AsciiText.h"

namespace {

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

std::string WithoutLastLineFeeds(std::string text) {
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

// Leaves out the comments above those that the editor got with the script.
void DropOtherComments(std::string_view text, ScriptBlock& script, std::string_view known) {
    if (!EndsInComments(script, known)) return;
    const std::string others = script.header.substr(0, script.header.size() - known.size());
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
    return found ? std::optional(*found) : std::nullopt;
}

bool EndsInComments(const ScriptBlock& script, std::string_view comments) {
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
        result += WithLineEnds(script.body, lineEnd) + "endm";
    }
    result += text.substr(old->end);
    return WithoutLastLineFeeds(std::move(result));
}

std::optional<std::string> CutScript(std::string_view text, const ScriptTuple& script) {
    const auto old = FindShownBlock(text, script);
    if (!old) return {};
    std::string_view before = text.substr(0, old->headerTouches ? old->headerStart : old->start);
    if (!before.empty()) {
        const std::size_t lastLine = before.substr(0, before.size() - 1).rfind('\n') + 1;
        if (TrimAscii(before.substr(lastLine)).empty()) before = before.substr(0, lastLine);
    }
    const std::size_t next = std::min(text.find('\n', old->end), text.size() - 1) + 1;
    return WithoutLastLineFeeds(std::string(before).append(text.substr(next)));
}

std::optional<std::string> AppendScript(std::string_view text, const ScriptBlock& script) {
    for (const std::string_view line : SplitLines(text))
        if (ReadScrpLine(line) == script.script) return {};
    const std::string_view lineEnd = LineEndAfter(text, 0);
    std::string result(text);
    if (result.ends_with('\r')) result += '\n'; // a change to another script has left half a line end
    if (!result.empty() && !result.ends_with('\n')) result += lineEnd;
    if (!result.empty()) result += lineEnd;
    return result + WithLineEnds(script.header, lineEnd) + ScrpLine(script, lineEnd) +
           WithLineEnds(script.body, lineEnd) + WithLineEnds("endm", lineEnd);
}
