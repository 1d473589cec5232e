#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

enum class CAOSTokenKind : int {
    Word = 0,
    Number = 1,     // also binary numbers and character literals
    ByteString = 2, // in square brackets
    String = 3,     // in double quotes
    Comment = 4,
    Newline = 5,
    Operator = 6, // comparison operators and braces
    Other = 7,    // any other character
};

struct CAOSToken {
    CAOSTokenKind kind = CAOSTokenKind::Other;
    std::string text; // as in the source, but a line end is always one line feed
    int line = 0;     // from 1
    int column = 0;   // from 1, in bytes
    std::size_t offset = 0;

    bool IsTrivia() const;          // a comment or a line end
    bool IsLogicalOperator() const; // "and" or "or", in any case
};

// All tokens of a CAOS text. Spaces, tabs and commas only separate.
std::vector<CAOSToken> Tokenize(std::string_view text);

// Cuts a text that begins with an event script's header into "scrp" with its four numbers and the code below.
// Returns false, and leaves the results alone, for any other text.
bool SplitScrpBlock(const std::string& text, std::string& header, std::string& body, bool& hadEndm);
