/*
 * Compares two versions of a text and carries positions from one to the other. FindDifference
 * narrows a change to the bytes between the common start and the common end, and IsReformatted
 * uses that as a quick test before it reads both texts in full. For reformatted texts a position
 * is found by counting the bytes that a new layout keeps, with code and comments counted apart
 * because comments may move. Empty lines have no such bytes and are counted behind the code before
 * them. For other changes MapPositionToNewText looks for a line with the same text.
 */
#include "editor/TextReplacement.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <optional>
#include <vector>

#include "caos/TokenEnds.h"

namespace {

bool IsInsideCharacter(std::string_view text, std::size_t position) {
    // In UTF-8 each byte of a character after its first has the form 10xxxxxx. The end of the text
    // is never inside one.
    return position < text.size() && (text[position] & 0xC0) == 0x80;
}

std::size_t CharacterStart(std::string_view text, std::size_t position) {
    // Needs valid UTF-8: the first byte of the text then starts a character and ends the loop at 0
    // at the latest.
    while (IsInsideCharacter(text, position))
        --position;
    return position;
}

// Whether the token that holds the position, ends there or comes next is a comment.
bool IsAtComment(std::string_view text, std::size_t position) {
    std::size_t at = 0;
    std::string_view token;
    // `at` is the end of the token just read, so a position right at a token's end still belongs
    // to that token, and one in the gap behind it to the next.
    do {
        token = NextToken(text, at);
    } while (!token.empty() && at < position);
    return token.starts_with('*');
}

// The places of all bytes that reformatting keeps in their order: those of the code, or those of the
// comments. Strings keep their blanks, too.
std::vector<std::size_t> FindKeptBytes(std::string_view text, bool ofComments) {
    std::vector<std::size_t> places;
    std::size_t at = 0;
    for (std::string_view token; !(token = NextToken(text, at)).empty();) {
        if (token.starts_with('*') != ofComments) continue;
        // Blanks in strings and brackets are content: "a b" with its quotes gives five places,
        // while the comment * a b gives three.
        const bool keepsBlanks = token.starts_with('"') || token.starts_with('[');
        for (std::size_t place = at - token.size(); place < at; ++place)
            if (keepsBlanks || !IsCaosSeparator(text[place])) places.push_back(place);
    }
    return places;
}

// Where the empty lines end that stand between a piece of code and the next one, or at 0 before the first.
std::vector<std::size_t> FindEmptyLines(std::string_view text, std::size_t codeEnd) {
    std::vector<std::size_t> ends;
    // For code that ends at 1 in "a\n\n* c\n\nb" this gives 2 and 7: comment lines are passed
    // over, and b ends the search.
    for (std::size_t start = codeEnd;;) {
        const std::size_t end = CommentEnd(text, start);
        const std::string_view line = text.substr(start, end - start);
        const std::size_t content = line.find_first_not_of(" \t,");
        if (content != line.npos && line[content] != '*') return ends;
        // The first piece is only the rest of the line that holds the code, so it does not count
        // unless it starts the text.
        const bool isWholeLine = start == 0 || start > codeEnd;
        if (isWholeLine && line.find_first_not_of(" \t") == line.npos) ends.push_back(end);
        if (end == text.size()) return ends;
        start = NextLine(text, end);
    }
}

bool IsInEmptyLine(std::string_view text, std::size_t position) {
    // Position 0 is taken apart because position - 1 would wrap around.
    const std::size_t start = position == 0 ? 0 : text.find_last_of("\r\n", position - 1) + 1;
    return TrimAscii(text.substr(start, CommentEnd(text, position) - start)).empty();
}

// Comments change their places: an empty line is found again behind the same code. The layout may have taken
// it away.
std::optional<std::size_t> FindSameEmptyLine(std::string_view oldText, std::string_view newText,
                                             std::size_t position) {
    const std::vector<std::size_t> oldCode = FindKeptBytes(oldText, false);
    const std::vector<std::size_t> newCode = FindKeptBytes(newText, false);
    // The number of code bytes in front of the position. The same number in the new text leads to
    // the same piece of code.
    const auto before =
        static_cast<std::size_t>(std::ranges::lower_bound(oldCode, position) - oldCode.begin());
    // Keeps code[before - 1] within the new list.
    if (before > newCode.size()) return {};
    const auto emptyLines = [&](std::string_view text, const std::vector<std::size_t>& code) {
        return FindEmptyLines(text, before > 0 ? code[before - 1] + 1 : 0);
    };
    const std::vector<std::size_t> oldLines = emptyLines(oldText, oldCode);
    const std::vector<std::size_t> newLines = emptyLines(newText, newCode);
    const auto line = std::ranges::find(oldLines, CommentEnd(oldText, position));
    // The second empty line maps to the second one. If the layout has left only one, there is no
    // answer and the caller counts bytes instead.
    const auto number = static_cast<std::size_t>(line - oldLines.begin());
    if (line == oldLines.end() || number >= newLines.size()) return {};
    return newLines[number];
}

} // namespace

TextDifference FindDifference(std::string_view oldText, std::string_view newText) {
    const std::size_t shorter = std::min(oldText.size(), newText.size());
    std::size_t start = 0;
    while (start < shorter && oldText[start] == newText[start])
        ++start;
    // Characters can share their first bytes: C3 A9 and C3 A8 differ at 1, so the start goes back
    // to 0.
    while (start > 0 && (IsInsideCharacter(oldText, start) || IsInsideCharacter(newText, start)))
        --start;

    std::size_t oldEnd = oldText.size();
    std::size_t newEnd = newText.size();
    // Stopping at `start` keeps the common end from overlapping the common start: "aa" and "aaa"
    // give start 2, oldEnd 2 and newEnd 3.
    while (oldEnd > start && newEnd > start && oldText[oldEnd - 1] == newText[newEnd - 1]) {
        --oldEnd;
        --newEnd;
    }
    // The common end may begin with the last byte of two different characters. The bytes behind
    // both ends are equal, so a look at the old text is enough and both ends move together.
    while (IsInsideCharacter(oldText, oldEnd)) {
        ++oldEnd;
        ++newEnd;
    }
    return {start, oldEnd, newEnd};
}

// With "a\na\n" turned into "a\na\na\n" and newEnd 2, the result is an insertion at 0 to 2, where
// FindDifference would put it at 4 to 6. newEnd must not lie behind the end of the new text.
TextDifference FindDifferenceUpTo(std::size_t newEnd, std::string_view oldText, std::string_view newText) {
    const std::string_view rest = newText.substr(newEnd);
    if (!oldText.ends_with(rest)) return FindDifference(oldText, newText);
    const std::size_t oldEnd = oldText.size() - rest.size();
    return {FindDifference(oldText.substr(0, oldEnd), newText.substr(0, newEnd)).start, oldEnd, newEnd};
}

std::size_t MapPositionToReformattedText(std::string_view oldText, std::string_view newText,
                                         std::size_t position) {
    if (IsInEmptyLine(oldText, position))
        if (const auto line = FindSameEmptyLine(oldText, newText, position)) return *line;
    // The number of the byte beside the position is the same in both texts.
    const bool inComment = IsAtComment(oldText, position);
    const std::vector<std::size_t> oldBytes = FindKeptBytes(oldText, inComment);
    const std::vector<std::size_t> newBytes = FindKeptBytes(newText, inComment);
    auto beside = std::ranges::lower_bound(oldBytes, position);
    // A position right behind a byte stays with it, so one at the end of a word does not jump to
    // the next word when the gap between them changes.
    const bool isBehindByte = beside != oldBytes.begin() && *std::prev(beside) + 1 == position;
    if (isBehindByte) --beside;
    const auto number = static_cast<std::size_t>(beside - oldBytes.begin());
    // Behind the last kept byte there is nothing to hold on to, which leaves the end of the text.
    return number < newBytes.size() ? newBytes[number] + isBehindByte : newText.size();
}

bool IsReformatted(std::string_view oldText, std::string_view newText) {
    const auto [start, oldEnd, newEnd] = FindDifference(oldText, newText);
    const std::string_view taken = oldText.substr(start, oldEnd - start);
    const std::string_view given = newText.substr(start, newEnd - start);
    // Mostly this tells already, without a look at the whole text.
    const auto code = std::ranges::count_if(taken, std::not_fn(IsCaosSeparator));
    // False as well when no code or comment byte of the old text lies in the changed part: "a b"
    // to "a  b" stops here, while "a b c" to "a  b  c" has the b in it and goes on.
    if (code == 0 || code != std::ranges::count_if(given, std::not_fn(IsCaosSeparator))) return false;
    const auto reads = [](std::string_view text, bool comments) {
        std::string bytes;
        for (const std::size_t place : FindKeptBytes(text, comments))
            bytes += text[place];
        return bytes;
    };
    // Compared apart, so that a comment may change its place among the code but not its wording.
    return reads(oldText, false) == reads(newText, false) && reads(oldText, true) == reads(newText, true);
}

LinePosition MapPositionToNewText(std::string_view newText, int oldLine, int column,
                                  std::string_view oldLineText) {
    struct Line {
        int number;
        std::size_t start;
        std::size_t end;
    };
    // A blank line would match any other blank one, so only the line number counts for it.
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
    // A column beyond a shorter line gives its end. The resulting position counts from the start
    // of the text, not of the line.
    const std::size_t position = std::min(found.start + static_cast<std::size_t>(column), found.end);
    return {found.number, static_cast<int>(CharacterStart(newText, position))};
}

std::string CollapseWhitespace(std::string_view text) {
    std::string result;
    // TakeWord cuts each word off the front of `text`, and an empty one ends the loop.
    for (std::string_view word; !(word = TakeWord(text)).empty();)
        result.append(result.empty() ? "" : " ").append(word);
    return result;
}
