#include "caos/LiteralLines.h"

#include <algorithm>

#include "caos/DirectiveReader.h"
#include "caos/TokenEnds.h"

namespace {

bool BeginsLiteral(char byte) {
    return byte == '"' || byte == '[';
}

bool IsClosed(std::string_view literal) {
    return literal.starts_with('[') ? literal.ends_with(']') : IsClosedString(literal);
}

// Read by itself, the last line of the literal tells what its closing mark belongs to.
bool EndsInComment(std::string_view text, std::size_t end) {
    const std::size_t line = text.find_last_of("\r\n", end - 1) + 1;
    const std::string_view before = text.substr(line, end - 1 - line);
    return CodeEnd(before) < before.size();
}

// A literal over several lines that has code right beside it is the text between two others.
bool LooksOpen(std::string_view text, std::size_t start, std::size_t end) {
    const std::string_view literal = text.substr(start, end - start);
    if (!IsClosed(literal)) return true;
    if (std::ranges::none_of(literal, IsLineBreak)) return false;
    const bool hasCodeBefore = start > 0 && !IsCaosSeparator(text[start - 1]);
    const bool hasCodeBehind = end < text.size() && !IsCaosSeparator(text[end]);
    return hasCodeBefore || hasCodeBehind || EndsInComment(text, end);
}

} // namespace

std::size_t FindOpenLiteral(std::string_view text) {
    std::size_t at = 0;
    for (std::string_view token; !(token = NextToken(text, at)).empty();) {
        const std::size_t start = at - token.size();
        if (BeginsLiteral(token[0]) && LooksOpen(text, start, at)) return start;
    }
    return text.npos;
}

bool HasOpenLiteral(std::string_view text) {
    return FindOpenLiteral(text) != text.npos;
}

std::vector<bool> FindLinesInLiterals(std::string_view text) {
    int mostOpen = 100; // each of them may be read up to the end of the text
    const auto pieceEnd = [&](std::size_t start) {
        if (IsCaosSeparator(text[start])) return start + 1;
        if (!BeginsLiteral(text[start])) return TokenEnd(text, start);
        if (mostOpen > 0) {
            const std::size_t end = TokenEnd(text, start);
            if (!LooksOpen(text, start, end)) return end;
            --mostOpen;
        }
        return CommentEnd(text, start);
    };
    std::vector<bool> lines{false};
    for (std::size_t at = 0; at < text.size();) {
        const bool isLiteral = BeginsLiteral(text[at]);
        for (const std::size_t end = pieceEnd(at); at < end;) {
            const bool isLineOver = IsLineBreak(text[at]);
            if (isLineOver) lines.push_back(isLiteral);
            at = isLineOver ? NextLine(text, at) : at + 1;
        }
    }
    return lines;
}
