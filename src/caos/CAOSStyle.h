#pragma once

// The style bytes that the lexer writes into a code view.
enum class CAOSStyle : unsigned char {
    Default = 0,
    Command = 1,
    Flow = 2,
    Keyword = 3,
    Prefix = 4,
    Number = 5,
    String = 6,
    Comment = 7,
    Unknown = 8,
    Directive = 9,
    SlashBuiltin = 10,
    SlashSnippet = 11,
    Substitution = 12,
};
inline constexpr int caosStyleCount = 13;
