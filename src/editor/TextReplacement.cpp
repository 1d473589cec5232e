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
    // All code keeps its order, and so do all comments: count what stands before the position, of its kind.
    const auto isComment = [](std::string_view token) { return token.starts_with('*'); };
    const auto isKept = [](char byte) { return !IsCaosSeparator(byte); };
    std::size_t before[] = {0, 0};
    std::string_view token;
    std::size_t at = 0;
    do {
        token = NextToken(oldText, at);
        const std::size_t start = at - token.size();
        if (start < position)
            before[isComment(token)] += std::ranges::count_if(token.substr(0, position - start), isKept);
    } while (!token.empty() && at < position);

    const bool isInComment = isComment(token);
    const bool isBehindByte = position > 0 && isKept(oldText[position - 1]);
    std::size_t left = before[isInComment] - isBehindByte;
    for (at = 0; !(token = NextToken(newText, at)).empty();) {
        if (isComment(token) != isInComment) continue;
        for (std::size_t i = at - token.size(); i < at; ++i)
            if (isKept(newText[i]) && left-- == 0) return i + isBehindByte;
    }
    return newText.size();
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
