#include "caos/VariableDescriptions.h"

#include "app/AsciiText.h"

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
    if (ToLowerCopy(line.substr(2, end - 2)) != "var") return false;
    line.remove_prefix(end);
    return true;
}

// Cuts the script that a line is about, such as "scrp 2 21 30000 9". `kind` is its lower-case first word.
bool TakeScript(std::string_view kind, std::string_view& rest, VarMeta& meta) {
    meta.isScriptScoped = true;
    meta.scriptKind = kind == "scrp"   ? ScriptKind::Event
                      : kind == "rscr" ? ScriptKind::Remove
                                       : ScriptKind::Install;
    if (meta.scriptKind != ScriptKind::Event) return true;
    for (int* number : {&meta.family, &meta.genus, &meta.species, &meta.event}) {
        const auto value = ParseInteger(TakeWord(rest));
        if (!value) return false;
        *number = *value;
    }
    return true;
}

bool ReadIndexedVariable(std::string_view firstWord, std::string_view rest, VarMeta& meta) {
    std::string word = ToLowerCopy(firstWord);
    const bool namesScript = word == "scrp" || word == "rscr" || word == "iscr";
    if (namesScript) {
        if (!TakeScript(word, rest, meta)) return false;
        word = ToLowerCopy(TakeWord(rest));
    }
    meta.isLocal = !IsUsableVariableAlias(word);
    if (!IsCaosVariableName(word) || (namesScript && !meta.isLocal)) return false;
    meta.variable = word;
    meta.alias = TrimAscii(rest);
    meta.key = word;
    if (namesScript) {
        const ScriptHeader header = {meta.scriptKind, meta.family, meta.genus, meta.species, meta.event};
        meta.key = ScriptHeaderText(header) + ' ' + word;
    }
    return true;
}

bool ReadNamedVariable(const std::string& word, std::string_view rest, VarMeta& meta) {
    rest = TrimAscii(rest);
    std::string_view name;
    if (!TakeQuotedName(rest, name)) return false;
    meta.kind = VarKind::Named;
    meta.namedWord = word;
    meta.namedText = name;
    meta.key = NamedVariableKey(word, name);
    return true;
}

} // namespace

bool IsCaosVariableName(std::string_view word) {
    if (word.size() != 4 || !IsAsciiDigit(word[3])) return false;
    const std::string lower = ToLowerCopy(word);
    if (lower.starts_with("var") || lower.starts_with("obv")) return true;
    return IsAsciiDigit(lower[2]) &&
           (lower.starts_with("va") || lower.starts_with("ov") || lower.starts_with("mv"));
}

bool IsUsableVariableAlias(std::string_view word) {
    const std::string start = ToLowerCopy(word.substr(0, 3));
    return !(start == "var" || (start.size() == 3 && start.starts_with("va") && IsAsciiDigit(start[2])));
}

std::string ScriptHeaderText(const ScriptHeader& header) {
    if (header.kind == ScriptKind::Install) return "iscr";
    if (header.kind == ScriptKind::Remove) return "rscr";
    std::string text = "scrp";
    for (const int number : {header.family, header.genus, header.species, header.event})
        text += ' ' + std::to_string(number);
    return text;
}

std::string NamedVariableKey(std::string_view word, std::string_view name) {
    return std::string(word) + " \"" + std::string(name) + '"';
}

bool TakeQuotedName(std::string_view& text, std::string_view& name) {
    if (!text.starts_with('"')) return false;
    for (std::size_t end = 1; end < text.size() && text[end] != '\n'; ++end) {
        if (text[end] == '"') {
            name = text.substr(1, end - 1);
            text.remove_prefix(end + 1);
            return true;
        }
        if (text[end] == '\\' && text.substr(end + 1, 1) != "\n") ++end;
    }
    return false;
}

bool ParseMetadata(std::string_view line, const std::set<std::string>& namedWords, VarMeta& meta) {
    if (!TakeVarKeyword(line)) return false;
    const std::size_t split = std::min(line.find(separator), line.size());
    std::string_view variable = line.substr(0, split);
    VarMeta read;
    if (split < line.size()) read.description = TrimAscii(line.substr(split + separator.size()));

    const std::string word = ToLowerCopy(TakeWord(variable));
    const bool isNamed = namedWords.contains(word);
    if (!(isNamed ? ReadNamedVariable(word, variable, read) : ReadIndexedVariable(word, variable, read)))
        return false;
    meta = std::move(read);
    return true;
}

std::string FormatVarMetadata(const VarMeta& meta) {
    std::string line = "*#VAR " + meta.key;
    if (meta.kind == VarKind::Indexed && !meta.alias.empty()) line += ' ' + meta.alias;
    return line + " -|- " + meta.description;
}
