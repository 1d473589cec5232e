#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "app/AsciiText.h"

// Where a piece of CAOS text ends. `start` is the place of its first byte; what is never closed runs to the
// end of the text.

// A single character, of UTF-8 or of one byte.
std::size_t NextCharacter(std::string_view text, std::size_t start);

// "text", in which a backslash takes the next byte along. In one line, only that byte can be a line break.
std::size_t StringEnd(std::string_view text, std::size_t start, bool inOneLine = false);

// 'c' or '\c'; without its closing quote it ends after the character.
std::size_t CharacterEnd(std::string_view text, std::size_t start);

// [1 2 3]
std::size_t ByteStringEnd(std::string_view text, std::size_t start);

// {1 {2 "text"}}
std::size_t ListEnd(std::string_view text, std::size_t start);

// * to the end of the line
std::size_t CommentEnd(std::string_view text, std::size_t start);

// 5, -5, .5, 1.5 or the binary %101; `start` where no number begins.
std::size_t NumberEnd(std::string_view text, std::size_t start);

// A word, a comparison, or a single byte that belongs to no word.
std::size_t WordEnd(std::string_view text, std::size_t start);

// Any of these but a list, by its first byte.
std::size_t TokenEnd(std::string_view text, std::size_t start);

// Blanks and commas separate tokens, and so do line breaks.
constexpr bool IsLineBreak(char byte) {
    return byte == '\n' || byte == '\r';
}
constexpr bool IsCaosSeparator(char byte) {
    return byte == ' ' || byte == '\t' || byte == ',' || IsLineBreak(byte);
}

// The next token from `at` on, empty at the end of the text. `at` moves behind it.
std::string_view NextToken(std::string_view text, std::size_t& at);

// Web pages and documents indent with non-breaking blanks, which no game reads. In the code each of them
// becomes two plain ones, so that all bytes keep their places.
std::string WithPlainBlanks(std::string text);

// The first line break outside literals.
std::size_t LineEnd(std::string_view text, std::size_t start);

// Behind the line break that stands at `at`; "\r\n" is one.
std::size_t NextLine(std::string_view text, std::size_t at);

// Where the comment of a line begins, or the line's end.
std::size_t CodeEnd(std::string_view line);

// In any of the text's lines, each read for itself: a literal that is never closed hides no later one.
bool HasComment(std::string_view text);
