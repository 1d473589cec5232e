/*
 * Cuts CAOS text into tokens and takes event script blocks apart. A TokenReader walks the text
 * once: ReadToken looks at the byte at position and picks the kind, and Add stores the token and
 * moves position behind it. The line number and lineStart are kept up along the way, so each token
 * knows where it began. SplitScrpBlock works on these tokens, and uses their offsets to cut the
 * body out of the original text unchanged.
 */
#include "caos/CAOSTokens.h"

#include <algorithm>
#include <functional>

#include "app/AsciiText.h"
#include "caos/TokenEnds.h"

namespace {

constexpr bool IsWordStart(char c) {
    return IsAsciiLetter(c) || c == '_';
}

constexpr bool IsWordPart(char c) {
    return IsWordStart(c) || IsAsciiDigit(c) || c == '!' || c == '#' || c == '$' || c == '+';
}

class TokenReader {
public:
    explicit TokenReader(std::string_view text) : text(text) {}

    std::vector<CAOSToken> ReadAll() {
        // A guess of one token for every four bytes; it only saves reallocations.
        tokens.reserve(text.size() / 4);
        while (position < text.size()) {
            ReadToken();
        }
        // The member is moved out rather than copied, so a reader serves for one call.
        return std::move(tokens);
    }

private:
    // The byte at a distance from the position; a zero byte behind the end.
    char Peek(std::size_t distance) const {
        return position + distance < text.size() ? text[position + distance] : '\0';
    }

    // Every branch has to move position forward, or ReadAll would never end. The order of the
    // tests matters: a number is tried before a word, and Other takes what nothing else wanted.
    void ReadToken() {
        const char c = text[position];
        if (IsLineBreak(c)) {
            // "\r\n" is one token of two bytes, so that it counts as one line.
            const bool isPair = c == '\r' && Peek(1) == '\n';
            Add(CAOSTokenKind::Newline, isPair ? 2 : 1);
            // From here on the text may be shorter than the source, so the end of a Newline token
            // cannot be worked out from its offset and text size.
            tokens.back().text = '\n';
            // Add has already moved position to the first byte of the next line.
            BeginLineAt(position);
        } else if (IsCaosSeparator(c)) {
            ++position;
        } else if (c == '"') {
            Add(CAOSTokenKind::String, StringEnd(text, position) - position);
            CountLinesInside();
        } else if (c == '[') {
            Add(CAOSTokenKind::ByteString, ByteStringEnd(text, position) - position);
            CountLinesInside();
        } else if (c == '\'') {
            Add(CAOSTokenKind::Number, CharacterEnd(text, position) - position);
        } else if (c == '*') {
            Add(CAOSTokenKind::Comment, CommentEnd(text, position) - position);
        } else if (const std::size_t length = OperatorLength()) {
            Add(CAOSTokenKind::Operator, length);
        } else if (const std::size_t end = NumberEnd(text, position); end > position) {
            Add(CAOSTokenKind::Number, end - position);
        } else if (IsWordStart(c)) {
            Add(CAOSTokenKind::Word, WordLength());
        } else {
            Add(CAOSTokenKind::Other, NextCharacter(text, position) - position);
        }
    }

    void Add(CAOSTokenKind kind, std::size_t length) {
        // Uses position before it moves. With lineStart 10 and position 12 the column is 3.
        tokens.push_back({kind, std::string(text.substr(position, length)), line,
                          static_cast<int>(position - lineStart) + 1, position});
        position += length;
    }

    void BeginLineAt(std::size_t start) {
        ++line;
        lineStart = start;
    }

    // Runs after Add, so the token keeps the line it starts on and only later tokens see the new
    // one. For a token at offset 10 with a line feed at index 2 of its text, the next line starts
    // at 13.
    void CountLinesInside() {
        const CAOSToken& token = tokens.back();
        for (std::size_t i = token.text.find('\n'); i != std::string::npos;
             i = token.text.find('\n', i + 1)) {
            BeginLineAt(token.offset + i + 1);
        }
    }

    // Zero means that no operator starts here, and ReadToken goes on to its next test.
    std::size_t OperatorLength() const {
        const char next = Peek(1);
        switch (text[position]) {
        case '<':
            return next == '=' || next == '>' ? 2 : 1;
        case '>':
            return next == '=' ? 2 : 1;
        case '=':
        case '{':
        case '}':
            return 1;
        default:
            return 0;
        }
    }

    // A colon ends a word and belongs to it.
    std::size_t WordLength() const {
        // The caller has checked the first byte. Behind the end Peek gives a zero byte, which is
        // no word part and stops the loop.
        std::size_t length = 1;
        while (IsWordPart(Peek(length)))
            ++length;
        return Peek(length) == ':' ? length + 1 : length;
    }

    std::string_view text;
    std::vector<CAOSToken> tokens;
    std::size_t position = 0;
    std::size_t lineStart = 0;
    int line = 1;
};

// The given word must be in lower case, as only the token's text is converted.
bool IsWord(const CAOSToken& token, std::string_view word) {
    return token.kind == CAOSTokenKind::Word && ToLowerCopy(token.text) == word;
}

} // namespace

bool CAOSToken::IsTrivia() const {
    return kind == CAOSTokenKind::Comment || kind == CAOSTokenKind::Newline;
}

bool CAOSToken::IsLogicalOperator() const {
    return IsWord(*this, "and") || IsWord(*this, "or");
}

std::vector<CAOSToken> Tokenize(std::string_view text) {
    return TokenReader(text).ReadAll();
}

bool SplitScrpBlock(const std::string& text, std::string& header, std::string& body, bool& hadEndm) {
    const std::vector<CAOSToken> tokens = Tokenize(text);
    const auto isTrivia = std::mem_fn(&CAOSToken::IsTrivia);
    auto token = std::find_if_not(tokens.begin(), tokens.end(), isTrivia);
    if (token == tokens.end() || !IsWord(*token, "scrp")) return false;

    std::string numbers;
    // Comments and line ends may stand between the numbers; the header joins them again with
    // single spaces. The step to token + 1 is valid because token is never the end here.
    for (int i = 0; i < 4; ++i) {
        token = std::find_if_not(token + 1, tokens.end(), isTrivia);
        if (token == tokens.end() || token->kind != CAOSTokenKind::Number) return false;
        numbers += ' ' + token->text;
    }
    // A number's text is the same as in the source, so this is the first byte behind it. In "scrp
    // 2 15 1000 9" the last number has offset 15, and start is 16.
    std::size_t start = token->offset + token->text.size();

    // Searches backwards, but no further than the last number. An "endm" counts only when nothing
    // but comments and line ends follows it, and these are then left out of the body.
    const auto last = std::find_if_not(tokens.rbegin(), std::make_reverse_iterator(token + 1), isTrivia);
    const bool endsWithEndm = last != std::make_reverse_iterator(token + 1) && IsWord(*last, "endm");
    std::size_t end = endsWithEndm ? last->offset : text.size();

    while (start < end && IsCaosSeparator(text[start]))
        ++start;
    while (start < end && IsCaosSeparator(text[end - 1]))
        --end;

    header = "scrp" + numbers;
    body = text.substr(start, end - start);
    hadEndm = endsWithEndm;
    return true;
}
