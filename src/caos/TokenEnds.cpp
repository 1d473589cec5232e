/*
 * Finds the ends of literals, words and comments by moving an index over the bytes, without
 * checking whether the text makes sense. TokenEnd chooses the rule by the first byte, and the
 * functions for lists, lines and comments step from token to token with it, so a bracket, "*" or
 * line break inside a string does not count. TokenEnd moves on by at least one byte, which is what
 * lets these loops end.
 */
#include "caos/TokenEnds.h"

#include <array>

namespace {

// The bytes that end a word, looked up by unsigned value. Bytes from 0x80 on are not among them,
// so UTF-8 characters stay inside words.
constexpr auto endsWord = [] {
    std::array<bool, 256> table{};
    for (const unsigned char byte : std::string_view(" \t\n\v\f\r,;\"'[]{}*<=>"))
        table[byte] = true;
    return table;
}();

} // namespace

std::size_t NextCharacter(std::string_view text, std::size_t at) {
    // From 0xC0 on a byte leads a longer character, and those of the form 10xxxxxx continue it: C3
    // A9 is one step of two bytes. A stray continuation byte is a step of its own.
    const bool isLong = static_cast<unsigned char>(text[at]) >= 0xC0;
    ++at;
    while (isLong && at < text.size() && (text[at] & 0xC0) == 0x80)
        ++at;
    return at;
}

std::size_t StringEnd(std::string_view text, std::size_t start, bool inOneLine) {
    for (std::size_t at = start + 1; at < text.size(); ++at) {
        if (text[at] == '"') return at + 1;
        if (inOneLine && IsLineBreak(text[at])) return at;
        // Comes after the line break check, so an escaped break is skipped even with `inOneLine`.
        // A backslash at the very end moves `at` past the text, and the result is still its size.
        if (text[at] == '\\') ++at;
    }
    return text.size();
}

std::size_t CharacterEnd(std::string_view text, std::size_t start) {
    std::size_t at = start + 1;
    // A line break is not taken as the character, and '' ends right behind its second quote. An
    // unclosed 'a ends after the "a".
    if (at < text.size() && !IsLineBreak(text[at]) && text[at] != '\'') {
        const bool isEscape = text[at] == '\\' && at + 1 < text.size() && !IsLineBreak(text[at + 1]);
        at = NextCharacter(text, isEscape ? at + 1 : at);
    }
    return at < text.size() && text[at] == '\'' ? at + 1 : at;
}

std::size_t ByteStringEnd(std::string_view text, std::size_t start) {
    const std::size_t end = text.find(']', start);
    return end == text.npos ? text.size() : end + 1;
}

// In {1 {2 "}"}} the depth goes 1, 2, 1, 0; the brace in the string is jumped over with its token.
std::size_t ListEnd(std::string_view text, std::size_t start) {
    int depth = 1;
    std::size_t at = start + 1;
    while (at < text.size() && depth > 0) {
        if (text[at] == '{') ++depth;
        if (text[at] == '}') --depth;
        const bool isOneByte = IsCaosSeparator(text[at]) || text[at] == '{' || text[at] == '}';
        at = isOneByte ? at + 1 : TokenEnd(text, at);
    }
    return at;
}

std::size_t CommentEnd(std::string_view text, std::size_t start) {
    while (start < text.size() && !IsLineBreak(text[start]))
        ++start;
    return start;
}

// A point counts only with digits behind it: "5." ends before the point, while ".5" is taken
// whole. A lone "-" or "%" gives `start`, and "%102" ends after "%10".
std::size_t NumberEnd(std::string_view text, std::size_t start) {
    const auto skipDigits = [&](std::size_t at, char last) {
        while (at < text.size() && text[at] >= '0' && text[at] <= last)
            ++at;
        return at;
    };
    if (text[start] == '%') {
        const std::size_t end = skipDigits(start + 1, '1');
        return end > start + 1 ? end : start;
    }
    const std::size_t first = text[start] == '-' ? start + 1 : start;
    const std::size_t point = skipDigits(first, '9');
    if (point < text.size() && text[point] == '.') {
        const std::size_t end = skipDigits(point + 1, '9');
        if (end > point + 1) return end;
    }
    return point > first ? point : start;
}

std::size_t WordEnd(std::string_view text, std::size_t start) {
    // "<", "=" and ">" follow each other in ASCII. A run of them is one token, so "a<=5" falls
    // into "a", "<=" and "5".
    const auto isComparison = [](char byte) { return byte >= '<' && byte <= '>'; };
    const auto isWord = [](char byte) { return !endsWord[static_cast<unsigned char>(byte)]; };
    std::size_t at = start + 1;
    if (isComparison(text[start])) {
        while (at < text.size() && isComparison(text[at]))
            ++at;
    } else if (isWord(text[start])) {
        while (at < text.size() && isWord(text[at]))
            ++at;
    }
    return at;
}

std::size_t TokenEnd(std::string_view text, std::size_t start) {
    switch (text[start]) {
    case '"':
        return StringEnd(text, start);
    case '\'':
        return CharacterEnd(text, start);
    case '[':
        return ByteStringEnd(text, start);
    case '*':
        return CommentEnd(text, start);
    default:
        return WordEnd(text, start);
    }
}

std::string_view NextToken(std::string_view text, std::size_t& at) {
    while (at < text.size() && IsCaosSeparator(text[at]))
        ++at;
    const std::size_t start = at;
    if (at < text.size()) at = TokenEnd(text, at);
    return text.substr(start, at - start);
}

std::string WithPlainBlanks(std::string text) {
    constexpr std::string_view hardBlank = "\u00a0";
    if (text.find(hardBlank) == text.npos) return text;
    std::size_t at = 0;
    for (std::string_view token; !(token = NextToken(text, at)).empty();) {
        if (std::string_view("\"'[*").find(token[0]) != token.npos) continue;
        const std::size_t start = at - token.size();
        // The two bytes of the hard blank become two blanks, so the length stays the same and both
        // `at` and the view of the token remain valid. The view shows the changed text, so the
        // search goes on to the next one.
        for (std::size_t i = token.find(hardBlank); i != token.npos; i = token.find(hardBlank, i))
            text.replace(start + i, hardBlank.size(), hardBlank.size(), ' ');
    }
    return text;
}

// A break inside a string or byte string is passed over with its token; a comment stops before its
// break, so the line ends there.
std::size_t LineEnd(std::string_view text, std::size_t start) {
    while (start < text.size() && !IsLineBreak(text[start]))
        start = IsCaosSeparator(text[start]) ? start + 1 : TokenEnd(text, start);
    return start;
}

// Expects a line break at `at`. At the end of the text the result would lie behind it, so callers
// check first.
std::size_t NextLine(std::string_view text, std::size_t at) {
    return text.substr(at).starts_with("\r\n") ? at + 2 : at + 1;
}

std::size_t CodeEnd(std::string_view line) {
    std::size_t at = 0;
    while (at < line.size() && line[at] != '*')
        at = IsCaosSeparator(line[at]) ? at + 1 : TokenEnd(line, at);
    return at;
}

bool HasComment(std::string_view text) {
    for (std::size_t at = 0; at < text.size(); ++at) {
        const std::string_view line = text.substr(at, CommentEnd(text, at) - at);
        if (CodeEnd(line) < line.size()) return true;
        // Puts `at` on the line break, which the loop then steps over. Between "\r" and "\n" this
        // gives an empty line, which holds no comment.
        at += line.size();
    }
    return false;
}
