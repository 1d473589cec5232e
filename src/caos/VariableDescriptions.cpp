/*
 * Reads descriptions of variables from two kinds of comment, "*#VAR" lines and plain ones such as
 * "* ov00: speed", and writes the first kind. ParseMetadata splits off the description and leaves
 * the rest to the reader for named or for indexed variables. Both build a key that tells variables
 * apart, and the two collecting functions keep the first description for a key. A local variable
 * can have the header of its script in the key, because the same name may be described again for
 * another script.
 */
#include "caos/VariableDescriptions.h"

#include "app/AsciiText.h"
#include "caos/ScriptRanges.h"
#include "caos/StatementHeads.h"

using VariableDescriptions::VarKind;
using VariableDescriptions::VarMeta;

namespace {

constexpr std::string_view separator = "-|-";

// Cuts "*#VAR" from the line.
bool TakeVarKeyword(std::string_view& line) {
    line = TrimAscii(line);
    if (!line.starts_with("*#")) return false;
    std::size_t end = 2;
    while (end < line.size() && IsAsciiWordByte(line[end]))
        ++end;
    // The whole word is compared, in any case of letters, so "*#VARS" is not taken.
    if (ToLowerCopy(line.substr(2, end - 2)) != "var") return false;
    line.remove_prefix(end);
    return true;
}

// Cuts the script that a line is about, such as "scrp 2 21 30000 9". `word` is its lower-case first word.
std::optional<ScriptHeader> TakeScript(std::string_view word, std::string_view& rest) {
    ScriptHeader header;
    if (word == "rscr") header.kind = CosScriptKind::Remove;
    // Only "scrp" is followed by numbers; for the other headers `rest` stays where it is.
    if (word != "scrp") return header;
    header.kind = CosScriptKind::Event;
    // The numbers are read in this order, and a missing or unreadable one gives no script at all.
    for (int* number : {&header.family, &header.genus, &header.species, &header.event}) {
        const auto value = ParseInteger(TakeWord(rest));
        if (!value) return {};
        *number = *value;
    }
    return header;
}

bool ReadIndexedVariable(std::string_view firstWord, std::string_view rest, VarMeta& meta) {
    std::string word = ToLowerCopy(firstWord);
    const bool namesScript = IsScriptHeader(word);
    if (namesScript) {
        meta.script = TakeScript(word, rest);
        if (!meta.script) return false;
        word = ToLowerCopy(TakeWord(rest));
    }
    meta.isLocal = !IsUsableVariableAlias(word);
    // A script may only be named for a local variable: "scrp 2 21 30000 9 va00" is accepted, the
    // same with "ov00" is not.
    if (!IsCaosVariableName(word) || (namesScript && !meta.isLocal)) return false;
    meta.variable = word;
    meta.alias = TrimAscii(rest);
    // The key holds the header and the variable but not the alias, so two lines that differ only
    // in the alias describe the same variable.
    meta.key = namesScript ? ScriptHeaderText(*meta.script) + ' ' + word : word;
    return true;
}

bool ReadNamedVariable(const std::string& word, std::string_view rest, VarMeta& meta) {
    rest = TrimAscii(rest);
    std::string_view name;
    if (!TakeQuotedName(rest, name)) return false;
    meta.kind = VarKind::Named;
    meta.namedWord = word;
    // The name keeps its backslashes as they were written, so the key can go back into a line
    // unchanged.
    meta.namedText = name;
    meta.key = NamedVariableKey(word, name);
    return true;
}

// The description in a comment line such as "* ov00: speed"; the line goes on after the asterisk.
bool ReadLegacyComment(std::string_view line, LegacyVariableComment& comment) {
    line = TrimAscii(line);
    std::size_t end = 0;
    while (end < line.size() && IsAsciiWordByte(line[end]))
        ++end;
    comment.variable = ToLowerCopy(line.substr(0, end));
    line.remove_prefix(end);
    constexpr std::string_view marks = "-:=";
    // The variable has to end at a blank or a mark. "ov00speed" is read as one word and refused.
    const bool isSeparated = !line.empty() && (IsAsciiBlank(line[0]) || marks.find(line[0]) != marks.npos);
    if (!isSeparated || !IsCaosVariableName(comment.variable)) return false;

    line = TrimAscii(line);
    // line[0] exists: the line was trimmed at the start and something follows the variable, so a
    // byte that is not blank remains. One mark is dropped, which makes "ov00 - speed" and "ov00:
    // speed" give the same description.
    if (marks.find(line[0]) != marks.npos) line = TrimAscii(line.substr(1));
    comment.description = line;
    // "ov00:" with nothing behind it is no description.
    return !line.empty();
}

// The script of the code that follows; -1 when the comment is part of the file's heading, which is about all.
int ScriptOfComment(const std::vector<ScriptRange>& scripts, const std::vector<std::string_view>& lines,
                    std::size_t comment) {
    bool hasGap = false;
    std::size_t code = comment;
    // Goes past further comments and empty lines to the next code, and remembers whether an empty
    // line lay between.
    for (; code < lines.size(); ++code) {
        const std::string_view line = TrimAscii(lines[code]);
        if (!line.empty() && line.front() != '*') break;
        hasGap = hasGap || line.empty();
    }
    const int line = static_cast<int>(comment);
    // With no code below, the comment's own line decides.
    const int script = ScriptAt(scripts, code < lines.size() ? static_cast<int>(code) : line);
    const bool isHeading = hasGap && script == 0 && line < scripts.front().firstLine;
    return isHeading ? -1 : script;
}

} // namespace

bool IsCaosVariableName(std::string_view word) {
    // Four bytes with a digit at the end: "var0" and "obv9", or two digits as in "va00", "ov15"
    // and "mv99".
    if (word.size() != 4 || !IsAsciiDigit(word[3])) return false;
    const std::string lower = ToLowerCopy(word);
    if (lower.starts_with("var") || lower.starts_with("obv")) return true;
    return IsAsciiDigit(lower[2]) &&
           (lower.starts_with("va") || lower.starts_with("ov") || lower.starts_with("mv"));
}

bool IsUsableVariableAlias(std::string_view word) {
    const std::string start = ToLowerCopy(word.substr(0, 3));
    // Refuses whatever begins like a local variable, so "variable" and "va1x" are out, while
    // "vast" and the short "va" are usable. Other functions here use the opposite of this result
    // to recognize local variables.
    return !(start == "var" || (start.size() == 3 && start.starts_with("va") && IsAsciiDigit(start[2])));
}

std::string NamedVariableKey(std::string_view word, std::string_view name) {
    return std::string(word) + " \"" + std::string(name) + '"';
}

// Moves `text` behind the closing quote. When the quote is missing in the line, both arguments
// stay unchanged.
bool TakeQuotedName(std::string_view& text, std::string_view& name) {
    if (!text.starts_with('"')) return false;
    for (std::size_t end = 1; end < text.size() && text[end] != '\n'; ++end) {
        if (text[end] == '"') {
            name = text.substr(1, end - 1);
            text.remove_prefix(end + 1);
            return true;
        }
        // A backslash hides the byte behind it, so \" does not close the name. A line break is not
        // hidden, because it has to end the search.
        if (text[end] == '\\' && text.substr(end + 1, 1) != "\n") ++end;
    }
    return false;
}

bool ParseMetadata(std::string_view line, const std::set<std::string>& namedWords, VarMeta& meta) {
    if (!TakeVarKeyword(line)) return false;
    // Without a separator the whole line is the variable part and the description stays empty. The
    // first separator counts, so a description may contain another.
    const std::size_t split = std::min(line.find(separator), line.size());
    std::string_view variable = line.substr(0, split);
    // Filled apart from `meta`, so that a line that is refused leaves the caller's value as it
    // was.
    VarMeta read;
    if (split < line.size()) read.description = TrimAscii(line.substr(split + separator.size()));

    const std::string word = ToLowerCopy(TakeWord(variable));
    const bool isNamed = namedWords.contains(word);
    if (!(isNamed ? ReadNamedVariable(word, variable, read) : ReadIndexedVariable(word, variable, read)))
        return false;
    meta = std::move(read);
    return true;
}

// Writes a line that ParseMetadata can read back, such as "*#VAR va00 count -|- Number of eggs".
std::string FormatVarMetadata(const VarMeta& meta) {
    std::string line = "*#VAR " + meta.key;
    if (meta.kind == VarKind::Indexed && !meta.alias.empty()) line += ' ' + meta.alias;
    return line + " -|- " + meta.description;
}

std::vector<VarMeta> ScriptMetadataList(const std::string& text, const std::set<std::string>& namedWords) {
    std::vector<VarMeta> list;
    std::set<std::string> keys;
    int lineNumber = 0;
    for (const std::string_view line : SplitLines(text)) {
        VarMeta meta;
        // The key is entered only after the line was read successfully, so a faulty line does not
        // block a later good one.
        if (ParseMetadata(line, namedWords, meta) && keys.insert(meta.key).second) {
            meta.line = lineNumber;
            list.push_back(std::move(meta));
        }
        ++lineNumber;
    }
    return list;
}

std::map<std::string, LegacyVariableComment> CollectMetadata(const std::string& text) {
    const std::vector<std::string_view> lines = SplitLines(text);
    const std::vector<ScriptRange> scripts = FindScriptRanges(text);
    std::map<std::string, LegacyVariableComment> comments;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const std::string_view line = TrimAscii(lines[i]);
        LegacyVariableComment comment;
        if (!line.starts_with('*') || !ReadLegacyComment(line.substr(1), comment)) continue;
        comment.line = static_cast<int>(i);
        comment.key = comment.variable;
        // Variables that are not local get -1 and are keyed by name alone, wherever the comment
        // stands. Local ones are keyed by script, unless the comment belongs to the heading.
        const int script = IsUsableVariableAlias(comment.variable) ? -1 : ScriptOfComment(scripts, lines, i);
        if (script >= 0)
            comment.key =
                ScriptHeaderText(scripts[static_cast<std::size_t>(script)].header) + ' ' + comment.key;
        // Does nothing when the key exists, so the topmost comment holds.
        comments.try_emplace(comment.key, comment);
    }
    return comments;
}
