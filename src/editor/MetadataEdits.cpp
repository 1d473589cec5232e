/*
 * Works out the line edits that name scripts and variables in the "*#" lines of a text, without
 * changing the text itself. DefineName and DescribeVariable bring the input onto one line, look
 * for a line that already speaks of the same thing, and let PutLine replace it or insert a new
 * one. ConvertibleComments lists the older comments, and ConvertComments turns such a list into
 * deletions followed by insertions.
 */
#include "editor/MetadataEdits.h"

#include <algorithm>

#include "app/AsciiText.h"

using VariableDescriptions::VarKind;
using VariableDescriptions::VarMeta;

namespace {

// A text field can hold pasted line breaks: the second line would become code.
std::string AsOneLine(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    std::ranges::replace(text, '\r', ' ');
    return std::string(TrimAscii(text));
}

// The line that counts; -1 when there is none.
int FindDefinitionLine(const std::vector<std::string_view>& lines, const ScriptTuple& script) {
    int found = -1;
    bool isNamed = false;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const auto definition = ReadScriptDefinition(lines[i]);
        if (!definition || definition->script != script || (isNamed && definition->name.empty())) continue;
        found = static_cast<int>(i);
        isNamed = !definition->name.empty();
    }
    return found;
}

int FindMetadataLine(const std::string& text, const std::string& key,
                     const std::set<std::string>& namedWords) {
    const std::vector<VarMeta> list = ScriptMetadataList(text, namedWords);
    const auto found = std::ranges::find(list, key, &VarMeta::key);
    return found == list.end() ? -1 : found->line;
}

LineEdit PutLine(const std::vector<std::string_view>& lines, int existingLine, const std::string& text) {
    if (existingLine >= 0) return {LineEdit::Replace, existingLine, text};
    return {LineEdit::Insert, MetadataInsertLine(lines), text};
}

} // namespace

int MetadataInsertLine(const std::vector<std::string_view>& lines) {
    int result = 0;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const std::string_view line = TrimAscii(lines[i]);
        // Blank lines don't end the comments at the top, the first line of code does. With "*# a",
        // "* b", "*# c" and then code the result is 3; without a "*#" line it is 0.
        if (!line.empty() && line.front() != '*') break;
        if (line.starts_with("*#")) result = static_cast<int>(i) + 1;
    }
    return result;
}

std::vector<LineEdit> DefineName(const std::string& text, const ScriptDefinition& definition) {
    const std::string name = AsOneLine(definition.name);
    if (name.empty()) return {};
    const std::vector<std::string_view> lines = SplitLines(text);
    return {PutLine(lines, FindDefinitionLine(lines, definition.script),
                    FormatScriptDefinition({definition.script, name}))};
}

std::vector<LineEdit> DescribeVariable(const std::string& text, const VarMeta& meta,
                                       const std::set<std::string>& namedWords) {
    VarMeta written = meta;
    written.alias = AsOneLine(meta.alias);
    written.description = AsOneLine(meta.description);
    // Only an indexed variable has an alias that counts: for another kind an alias alone is
    // nothing to write, and an existing line is deleted.
    const bool hasAlias = meta.kind == VarKind::Indexed && !written.alias.empty();
    const int line = FindMetadataLine(text, meta.key, namedWords);
    if (hasAlias || !written.description.empty())
        return {PutLine(SplitLines(text), line, FormatVarMetadata(written))};
    if (line < 0) return {};
    return {{LineEdit::Delete, line}};
}

std::vector<LegacyVariableComment> ConvertibleComments(const std::string& text,
                                                       const std::set<std::string>& namedWords) {
    std::map<std::string, LegacyVariableComment> found = CollectMetadata(text);
    for (const VarMeta& meta : ScriptMetadataList(text, namedWords))
        found.erase(meta.key);
    std::vector<LegacyVariableComment> comments;
    for (const auto& [variable, comment] : found)
        comments.push_back(comment);
    // The map is ordered by variable, but ConvertComments relies on ascending line numbers.
    std::ranges::sort(comments, {}, &LegacyVariableComment::line);
    return comments;
}

std::vector<LineEdit> ConvertComments(const std::string& text,
                                      const std::vector<LegacyVariableComment>& comments, bool useAsNames) {
    std::vector<std::string_view> lines = SplitLines(text);
    std::vector<LineEdit> edits;
    for (auto comment = comments.rbegin(); comment != comments.rend(); ++comment) {
        edits.push_back({LineEdit::Delete, comment->line});
        lines.erase(lines.begin() + comment->line);
    }
    int line = MetadataInsertLine(lines);
    for (const LegacyVariableComment& comment : comments) {
        VarMeta meta;
        meta.key = comment.key;
        (useAsNames ? meta.alias : meta.description) = comment.description;
        edits.push_back({LineEdit::Insert, line++, FormatVarMetadata(meta)});
    }
    return edits;
}
