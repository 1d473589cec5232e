#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// What stays in place when a UTF-8 text takes the place of another. Positions count bytes and never lie
// inside a character.

// Both texts are equal before `start` and behind the two ends.
struct TextDifference {
    std::size_t start = 0;
    std::size_t oldEnd = 0;
    std::size_t newEnd = 0;
};
TextDifference FindDifference(std::string_view oldText, std::string_view newText);
// The one that ends at a position of the new text, where the texts allow it: equal lines side by side leave
// the choice.
TextDifference FindDifferenceUpTo(std::size_t newEnd, std::string_view oldText, std::string_view newText);

// A position beside the same character, for texts that differ in white space, commas and the places of
// comments only. An empty line stays the same one as long as it is there.
std::size_t MapPositionToReformattedText(std::string_view oldText, std::string_view newText,
                                         std::size_t position);

// Whether a text has moved to other lines and columns, but reads the same.
bool IsReformatted(std::string_view oldText, std::string_view newText);

struct LinePosition {
    int line = 0;
    int position = 0;
};
// The place in the line that reads like the old one and is nearest to it, or else in the line of the same
// number.
LinePosition MapPositionToNewText(std::string_view newText, int oldLine, int column,
                                  std::string_view oldLineText);

// Each run of white space as one space, with none around the text.
std::string CollapseWhitespace(std::string_view text);
