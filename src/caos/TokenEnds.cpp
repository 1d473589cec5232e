#include "caos/TokenEnds.h"

#include <array>

namespace {

constexpr auto endsWord = [] {
    std::array<bool, 256> table{};
    for (const unsigned char byte : std::string_view(" \t\n\v\f\r,\"'[{*<=>"))
        table[byte] = true;
    return table;
}();

bool IsLineBreak(char byte) {
    return byte == '\n' || byte == '\r';
}

// A character of several bytes is one character.
std::size_t NextCharacter(std::string_view text, std::size_t at) {
    const bool isLong = static_cast<unsigned char>(text[at]) >= 0xC0;
    ++at;
    while (isLong && at < text.size() && (text[at] & 0xC0) == 0x80)
        ++at;
    return at;
}

} // namespace

std::size_t StringEnd(std::string_view text, std::size_t start, bool inOneLine) {
    for (std::size_t at = start + 1; at < text.size(); ++at) {
        if (text[at] == '"') return at + 1;
        if (text[at] == '\n' && inOneLine) return at;
        if (text[at] == '\\') ++at;
    }
    return text.size();
}

std::size_t CharacterEnd(std::string_view text, std::size_t start) {
    std::size_t at = start + 1;
    if (at < text.size() && !IsLineBreak(text[at]) && text[at] != '\'') {
        const bool isEscape = text[at] == '\\' && at + 1 < text.size() && !IsLineBreak(text[at + 1]);
        at = NextCharacter(text, isEscape ? at + 1 : at);
    }
    return at < text.size() && text[at] == '\'' ? at + 1 : at;
}

std::size_t ByteStringEnd(std::string_view text, std::size_t start, bool inOneLine) {
    for (std::size_t at = start + 1; at < text.size(); ++at) {
        if (text[at] == ']') return at + 1;
        if (text[at] == '\n' && inOneLine) return at;
    }
    return text.size();
}

std::size_t ListEnd(std::string_view text, std::size_t start, bool inOneLine) {
    int depth = 0;
    for (std::size_t at = start; at < text.size();) {
        if (text[at] == '"') {
            at = StringEnd(text, at);
            continue;
        }
        if (text[at] == '\n' && inOneLine) return at;
        if (text[at] == '{') ++depth;
        if (text[at] == '}') --depth;
        ++at;
        if (depth == 0) return at;
    }
    return text.size();
}

std::size_t CommentEnd(std::string_view text, std::size_t start) {
    while (start < text.size() && !IsLineBreak(text[start]))
        ++start;
    return start;
}

std::size_t WordEnd(std::string_view text, std::size_t start) {
    const auto isComparison = [&](std::size_t at) { return text[at] >= '<' && text[at] <= '>'; };
    std::size_t at = start + 1;
    if (isComparison(start)) {
        while (at < text.size() && isComparison(at))
            ++at;
        return at;
    }
    while (at < text.size() && !endsWord[static_cast<unsigned char>(text[at])])
        ++at;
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
