#include "editor/TextReplacement.h"

#include <algorithm>
#include <cstdlib>

#include "caos/TokenEnds.h"

namespace {

bool IsInsideCharacter(std::string_view text, std::size_t position) {
    return position < text.size() && (text[position] & 0xC0) == 0x80;
}

std::size_t CharacterStart(std::string_view text, std::size_t position) {
    while (IsInsideCharacter(text, position))
        --position;
    return position;
}

// What a new layout keeps.
bool IsCode(char byte) {
    return byte != '\t' && byte != '\n' && byte != '\r' && byte != ' ' && byte != ',';
}

// Behind the given number of code bytes.
std::size_t SkipCode(std::string_view text, std::size_t count) {
    std::size_t at = 0;
    for (; at < text.size() && count > 0; ++at)
        count -= IsCode(text[at]);
    return at;
}

} // namespace

TextDifference FindDifference(std::string_view oldText, std::string_view newText) {
    const std::size_t shorter = std::min(oldText.size(), newText.size());
    std::size_t start = 0;
    while (start < shorter && oldText[start] == newText[start])
        ++start;
    while (start > 0 && (IsInsideCharacter(oldText, start) || IsInsideCharacter(newText, start)))
        --start;

    std::size_t oldEnd = oldText.size();
    std::size_t newEnd = newText.size();
    while (oldEnd > start && newEnd > start && oldText[oldEnd - 1] == newText[newEnd - 1]) {
        --oldEnd;
        --newEnd;
    }
    while (IsInsideCharacter(oldText, oldEnd)) {
        ++oldEnd;
        ++newEnd;
    }
    return {start, oldEnd, newEnd};
}

std::size_t MapPositionToReformattedText(std::string_view oldText, std::string_view newText,
                                         std::size_t position) {
    position = std::min(position, oldText.size());
    const auto codeBefore = static_cast<std::size_t>(
        std::count_if(oldText.begin(), oldText.begin() + static_cast<std::ptrdiff_t>(position), IsCode));
    std::size_t mapped = SkipCode(newText, codeBefore);
    if (position == 0 || !IsCode(oldText[position - 1]))
        while (mapped < newText.size() && !IsCode(newText[mapped]))
            ++mapped;
    return CharacterStart(newText, mapped);
}

LinePosition MapPositionToNewText(std::string_view newText, int oldLine, int column,
                                  std::string_view oldLineText) {
    struct Line {
        int number;
        std::size_t start;
        std::size_t end;
    };
    const bool searchText = !TrimAscii(oldLineText).empty();
    const auto distance = [&](const Line& line) { return std::abs(line.number - oldLine); };
    Line sameNumber{0, 0, 0}; // or the last line
    Line sameText{-1, 0, 0};
    Line line{0, 0, 0};
    for (;; ++line.number) {
        line.end = CommentEnd(newText, line.start);
        if (line.number <= oldLine) sameNumber = line;
        if (searchText && newText.substr(line.start, line.end - line.start) == oldLineText &&
            (sameText.number < 0 || distance(line) < distance(sameText)))
            sameText = line;
        if (line.end == newText.size()) break;
        line.start = NextLine(newText, line.end);
    }
    const Line& found = sameText.number < 0 ? sameNumber : sameText;
    const std::size_t position = std::min(found.start + static_cast<std::size_t>(column), found.end);
    return {found.number, static_cast<int>(CharacterStart(newText, position))};
}

std::string CollapseWhitespace(std::string_view text) {
    std::string result;
    for (std::string_view word; !(word = TakeWord(text)).empty();)
        result.append(result.empty() ? "" : " ").append(word);
    return result;
}
