/*
 * Walks the comment lines at the top of a text and hands the parts of each directive to the checks
 * of a derived class. Read drives it: SplitDirective finds the places of name, "=" and value, and
 * ReadDirective turns them into pieces with line and column for the virtual checks. Findings
 * gather in `diagnostics`. The line number is shared state that Read advances, so pieces are to be
 * made while their line is being read. AddDuplicateNames works on the names that the derived
 * checks have collected.
 */
#include "caos/DirectiveReader.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/AsciiText.h"

namespace {

constexpr std::string_view blanks = " \t";

std::size_t SkipBlanks(std::string_view text, std::size_t position) {
    // The minimum turns npos into the end of the text, so callers can compare with the size alone.
    return std::min(text.find_first_not_of(blanks, position), text.size());
}

std::size_t EndOfWord(std::string_view text, std::size_t position) {
    return std::min(text.find_first_of(blanks, position), text.size());
}

// Behind the string that begins at the position; npos when nothing closes it.
std::size_t FindStringEnd(std::string_view text, std::size_t position) {
    for (++position; position < text.size(); ++position) {
        if (text[position] == '"') return position + 1;
        // The escaped byte is passed over, so a quote behind a backslash closes nothing. A
        // backslash at the very end leads past the text and thus to npos.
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
    // The word ends at the first byte that is no letter, so "VAR=1" counts as well.
    const auto end = std::find_if_not(body.begin(), body.end(), IsAsciiLetter);
    const std::string word = ToLowerCopy({body.begin(), end});
    return word == "class" || word == "script" || word == "var";
}

} // namespace

bool BeginsDirective(std::string_view comment) {
    return comment.starts_with("*#") && !comment.starts_with("*##");
}

DirectiveParts SplitDirective(std::string_view line, std::size_t star) {
    const std::size_t start = SkipBlanks(line, star + 2);
    const std::size_t equals = FindEquals(line, start);
    if (equals == std::string_view::npos) {
        const std::size_t end = EndOfWord(line, start);
        return {start, end, equals, SkipBlanks(line, end)};
    }
    // Blanks before the "=" are no part of the name: in "*# Name = 5" the name spans 3 to 7, the
    // "=" is at 8 and the value at 10. With nothing before the "=", npos + 1 wraps to 0 and the
    // name is empty.
    const std::size_t nameLength = line.substr(start, equals - start).find_last_not_of(blanks) + 1;
    return {start, start + nameLength, equals, SkipBlanks(line, equals + 1)};
}

bool IsDirectiveInteger(std::string_view value) {
    // "-12" passes, also with blanks behind it; "-", "+5" and "1 2" do not.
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
        // The first line that is neither blank nor a comment ends the reading, so directives
        // further down are not seen.
        if (line[start] != '*') break;
        if (BeginsDirective(line.substr(start))) ReadDirective(line, start);
    }
    // Lines count from 1, so 0 means that no directive was found.
    return firstDirective.line != 0;
}

void DirectiveReader::ReadDirective(std::string_view line, std::size_t star) {
    const DirectiveParts parts = SplitDirective(line, star);
    // Must come before the first directive is noted, or a text with nothing but metadata would
    // count as having directives.
    if (IsMetadata(line.substr(parts.nameStart))) return;

    const Piece mark = PieceOf(line, star, star + 2);
    if (firstDirective.line == 0) firstDirective = mark;
    if (parts.nameStart == line.size()) {
        AddDiagnostic(mark, "Empty " + kind + " directive");
        return;
    }
    const Piece name = PieceOf(line, parts.nameStart, parts.nameEnd);
    const bool hasValue = parts.valueStart < line.size();
    if (parts.equals == std::string_view::npos) {
        CheckCommand(name, hasValue);
        CheckArguments(line, parts.valueStart);
        return;
    }
    CheckTagName(name);
    if (hasValue) {
        CheckTagValue(name, PieceOf(line, parts.valueStart, line.size()));
    } else {
        AddDiagnostic(PieceOf(line, parts.equals, parts.equals + 1), "Tag value missing after '='");
    }
}

void DirectiveReader::CheckArguments(std::string_view line, std::size_t position) {
    while (position < line.size()) {
        // The position is never on a blank here, so each round moves on. A quote opens a string
        // only at the beginning of an argument. An unclosed one takes the rest of the line, which
        // leaves nothing more to check.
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
    // Columns count bytes from 1. The text is copied, so a piece does not depend on the line it
    // came from.
    return {std::string(line.substr(start, end - start)), lineNumber, static_cast<int>(start) + 1};
}

void DirectiveReader::AddDiagnostic(const Piece& marked, const std::string& message) {
    diagnostics.push_back({marked.line, marked.column, static_cast<int>(marked.text.size()), message});
}

void DirectiveReader::AddAtFirstDirective(const std::string& message) {
    // For findings about the text as a whole. Needs a Read that returned true, as there is no
    // place to mark otherwise.
    AddDiagnostic(firstDirective, kind + ": " + message);
}

// One finding for each earlier directive of the same name, but no flood of them.
void DirectiveReader::AddDuplicateNames() {
    constexpr int mostFindings = 10;
    std::map<std::string, int> earlier;
    for (const NameDirective& name : nameDirectives) {
        // Names that differ only in case count as the same. The third directive of a name gets 2
        // findings, the twelfth 10 instead of 11.
        int& count = earlier[ToLowerCopy(name.key)];
        for (int i = 0; i < std::min(count, mostFindings); ++i)
            AddDiagnostic({name.key, name.line, 1}, "Duplicate '" + name.key + "' directive");
        ++count;
    }
}
