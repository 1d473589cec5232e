#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// 8-bit texts of the games: only A to Z have a case, whatever the locale says.
constexpr char ToLowerAscii(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c;
}
constexpr char ToUpperAscii(char c) {
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c;
}
constexpr bool IsAsciiDigit(char c) {
    return c >= '0' && c <= '9';
}
constexpr bool IsAsciiLetter(char c) {
    return ToLowerAscii(c) >= 'a' && ToLowerAscii(c) <= 'z';
}
// The bytes of which the words of code are made.
constexpr bool IsAsciiWordByte(char c) {
    return IsAsciiLetter(c) || IsAsciiDigit(c) || c == '_';
}
constexpr bool IsAsciiBlank(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

inline std::string ToLowerCopy(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        c = ToLowerAscii(c);
    return lower;
}

inline std::string ToUpperCopy(std::string_view text) {
    std::string upper(text);
    for (char& c : upper)
        c = ToUpperAscii(c);
    return upper;
}

// Without the blanks and line ends at its end.
constexpr std::string_view TrimAsciiEnd(std::string_view text) {
    while (!text.empty() && IsAsciiBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

// Without the blanks and line ends around it.
constexpr std::string_view TrimAscii(std::string_view text) {
    while (!text.empty() && IsAsciiBlank(text.front()))
        text.remove_prefix(1);
    return TrimAsciiEnd(text);
}

// A whole number of 32 bits with an optional sign, and nothing else.
inline std::optional<int> ParseInteger(std::string_view text) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || stop != end) return {};
    return number;
}

// Cuts the first word, up to the next blank, from the text.
constexpr std::string_view TakeWord(std::string_view& text) {
    while (!text.empty() && IsAsciiBlank(text.front()))
        text.remove_prefix(1);
    std::size_t length = 0;
    while (length < text.size() && !IsAsciiBlank(text[length]))
        ++length;
    const std::string_view word = text.substr(0, length);
    text.remove_prefix(length);
    return word;
}

// The pieces between line feeds, each without a carriage return at its end. After a last line feed comes one
// more, empty line.
inline std::vector<std::string_view> SplitLines(std::string_view text) {
    std::vector<std::string_view> lines;
    for (;;) {
        const auto end = text.find('\n');
        std::string_view line = text.substr(0, end);
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.push_back(line);
        if (end == text.npos) return lines;
        text.remove_prefix(end + 1);
    }
}
