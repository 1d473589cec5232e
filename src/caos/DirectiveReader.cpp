#include "caos/DirectiveReader.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/AsciiText.h"

namespace {

constexpr std::string_view blanks = " \t";

std::size_t SkipBlanks(std::string_view text, std::size_t position) {
    return std::min(text.find_first_not_of(blanks, position), text.size());
}

std::size_t EndOfWord(std::string_view text, std::size_t position) {
    return std::min(text.find_first_of(blanks, position), text.size());
}

// Behind the string that begins at the position; npos when nothing closes it.
std::size_t FindStringEnd(std::string_view text, std::size_t position) {
    for (++position; position < text.size(); ++position) {
        if (text[position] == '"') return position + 1;
        if (text[position] == '\\') ++position;
    }
    return std::string_view::npos;
}

// The first '=' outside double quotes; backslashes mean nothing here.
std::size_t FindEquals(std::string_view text, std::size_t position) {
    bool isQuoted = false;
    for (; position < text.size(); ++position) {
        if (text[position] == '"') isQuoted = !isQuoted;
        if (text[position] == '=' && !isQuoted) return position;
    }
    return std::string_view::npos;
}

// "*#CLASS", "*#SCRIPT" and "*#VAR" describe the script, not the file to build from it.
bool IsMetadata(std::string_view body) {
    const auto end = std::find_if_not(body.begin(), body.end(), IsAsciiLetter);
    const std::string word = ToLowerCopy({body.begin(), end});
    return word == "class" || word == "script" || word == "var";
}

} // namespace

bool IsDirectiveInteger(std::string_view value) {
    if (value.starts_with('-')) value.remove_prefix(1);
    const std::size_t digits = std::min(value.find_first_not_of("0123456789"), value.size());
    return digits > 0 && SkipBlanks(value, digits) == value.size();
}

bool IsClosedString(std::string_view value) {
    return FindStringEnd(value, 0) != std::string_view::npos;
}

DirectiveReader::DirectiveReader(std::string kind) : kind(std::move(kind)) {}

bool DirectiveReader::Read(std::string_view text) {
    diagnostics.clear();
    nameDirectives.clear();
    firstDirective = {};

    lineNumber = 0;
    for (const std::string_view line : SplitLines(text)) {
        ++lineNumber;
        const std::size_t start = SkipBlanks(line, 0);
        if (start == line.size()) continue;
        if (line[start] != '*') break;
        if (line.substr(start).starts_with("*#")) ReadDirective(line, start);
    }
    return firstDirective.line != 0;
}

void DirectiveReader::ReadDirective(std::string_view line, std::size_t star) {
    const std::size_t start = SkipBlanks(line, star + 2);
    if (IsMetadata(line.substr(start))) return;

    const Piece mark = PieceOf(line, star, star + 2);
    if (firstDirective.line == 0) firstDirective = mark;
    if (start == line.size()) {
        AddDiagnostic(mark, "Empty " + kind + " directive");
        return;
    }
    const std::size_t equals = FindEquals(line, start);
    if (equals == std::string_view::npos) {
        ReadCommand(line, start);
    } else {
        ReadTag(line, start, equals);
    }
}

void DirectiveReader::ReadTag(std::string_view line, std::size_t start, std::size_t equals) {
    const std::size_t nameLength = line.substr(start, equals - start).find_last_not_of(blanks) + 1;
    const Piece name = PieceOf(line, start, start + nameLength);
    CheckTagName(name);

    const std::size_t value = SkipBlanks(line, equals + 1);
    if (value == line.size()) {
        AddDiagnostic(PieceOf(line, equals, equals + 1), "Tag value missing after '='");
    } else {
        CheckTagValue(name, PieceOf(line, value, line.size()));
    }
}

void DirectiveReader::ReadCommand(std::string_view line, std::size_t start) {
    const std::size_t end = EndOfWord(line, start);
    const std::size_t arguments = SkipBlanks(line, end);
    CheckCommand(PieceOf(line, start, end), arguments < line.size());
    CheckArguments(line, arguments);
}

void DirectiveReader::CheckArguments(std::string_view line, std::size_t position) {
    while (position < line.size()) {
        const std::size_t end =
            line[position] == '"' ? FindStringEnd(line, position) : EndOfWord(line, position);
        if (end == std::string_view::npos) {
            AddDiagnostic(PieceOf(line, position, line.size()), "Unterminated quoted string");
            return;
        }
        position = SkipBlanks(line, end);
    }
}

DirectiveReader::Piece DirectiveReader::PieceOf(std::string_view line, std::size_t start,
                                                std::size_t end) const {
    return {std::string(line.substr(start, end - start)), lineNumber, static_cast<int>(start) + 1};
}

void DirectiveReader::AddDiagnostic(const Piece& marked, const std::string& message) {
    diagnostics.push_back({marked.line, marked.column, static_cast<int>(marked.text.size()), message});
}

void DirectiveReader::AddAtFirstDirective(const std::string& message) {
    AddDiagnostic(firstDirective, kind + ": " + message);
}

// One finding for every pair of equal names; with very many of them, only one for every repetition.
void DirectiveReader::AddDuplicateNames() {
    constexpr std::size_t manyFindings = 1000;
    const std::size_t count = nameDirectives.size();

    std::map<std::string, std::size_t> first;
    std::vector<std::size_t> nextEqual(count);
    for (std::size_t i = count; i-- > 0;) {
        const auto entry = first.try_emplace(ToLowerCopy(nameDirectives[i].key), count).first;
        nextEqual[i] = std::exchange(entry->second, i);
    }
    for (std::size_t i = 0; i < count; ++i) {
        const bool isFirst = first[ToLowerCopy(nameDirectives[i].key)] == i;
        if (!isFirst && diagnostics.size() > manyFindings) continue;
        for (std::size_t next = nextEqual[i]; next < count; next = nextEqual[next]) {
            const NameDirective& name = nameDirectives[next];
            AddDiagnostic({name.key, name.line, 1}, "Duplicate '" + name.key + "' directive");
        }
    }
}
