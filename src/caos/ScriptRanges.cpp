#include "caos/ScriptRanges.h"

#include <array>

#include "app/AsciiText.h"
#include "caos/CosScripts.h"

namespace {

using VariableDescriptions::VarMeta;

// The description in a comment line such as "* ov00: speed"; the line goes on after the asterisk.
bool ReadLegacyComment(std::string_view line, LegacyVariableComment& comment) {
    line = TrimAscii(line);
    std::size_t end = 0;
    while (end < line.size() && IsAsciiWordByte(line[end]))
        ++end;
    comment.variable = ToLowerCopy(line.substr(0, end));
    line.remove_prefix(end);
    constexpr std::string_view marks = "-:=";
    const bool isSeparated = !line.empty() && (IsAsciiBlank(line[0]) || marks.find(line[0]) != marks.npos);
    if (!isSeparated || !IsCaosVariableName(comment.variable)) return false;

    line = TrimAscii(line);
    if (marks.find(line[0]) != marks.npos) line = TrimAscii(line.substr(1));
    comment.description = line;
    return !line.empty();
}

} // namespace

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
        const auto numbers = word == "scrp" ? ReadScriptClassifier(line, at) : std::nullopt;
        if (numbers)
            open->header = {ScriptKind::Event, numbers->family, numbers->genus, numbers->species,
                            numbers->event};
        if (word == "rscr") open->header.kind = ScriptKind::Remove;
    }
    close(lineNumber);
    return ranges;
}

std::vector<VarMeta> ScriptMetadataList(const std::string& text, const std::set<std::string>& namedWords) {
    std::vector<VarMeta> list;
    std::set<std::string> keys;
    int lineNumber = 0;
    for (const std::string_view line : SplitLines(text)) {
        VarMeta meta;
        if (ParseMetadata(line, namedWords, meta) && keys.insert(meta.key).second) {
            meta.line = lineNumber;
            list.push_back(std::move(meta));
        }
        ++lineNumber;
    }
    return list;
}

std::map<std::string, LegacyVariableComment> CollectMetadata(const std::string& text) {
    std::map<std::string, LegacyVariableComment> comments;
    int lineNumber = 0;
    for (std::string_view line : SplitLines(text)) {
        LegacyVariableComment comment;
        comment.line = lineNumber++;
        line = TrimAscii(line);
        if (line.starts_with('*') && ReadLegacyComment(line.substr(1), comment))
            comments.try_emplace(comment.variable, comment);
    }
    return comments;
}
