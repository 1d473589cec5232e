#include "caos/CAOSStatements.h"

#include <algorithm>
#include <vector>

#include "app/AsciiText.h"
#include "caos/CAOSExpectation.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"
#include "caos/WordLookup.h"

namespace {

struct Token {
    std::string_view text;
    bool beginsLine;
    bool followsComma;
};

struct Comment {
    std::string_view text;
    std::size_t lineStart; // the index of the first token in its line
    std::size_t position;  // and of the first token behind it: the same where no code stands before it
    std::size_t column;
};

struct Statement {
    std::size_t begin; // index of a token
    std::size_t end;
    BlockRole role;
};

// What stands between two blank lines that must stay.
struct Chunk {
    std::vector<Token> tokens;
    std::vector<Comment> comments;
};

class ChunkReader {
public:
    ChunkReader(std::string_view text, WordLookup& lookup, bool keepBlankLines)
        : text(text), lookup(lookup), keepBlankLines(keepBlankLines) {}

    // Fills the chunk up to a blank line or the end of the text. True when a blank line ended it.
    bool Read(Chunk& chunk) {
        chunk.tokens.clear();
        chunk.comments.clear();
        lineStart = 0;
        while (position < text.size()) {
            const char byte = text[position];
            if (IsLineBreak(byte)) {
                lineOffset = position = NextLine(text, position);
                if (std::exchange(isLineBlank, true) && keepBlankLines) return true;
                lineStart = chunk.tokens.size();
            } else if (IsCaosSeparator(byte)) {
                if (byte == ',') isLineBlank = false;
                hasComma = hasComma || byte == ',';
                ++position;
            } else {
                ReadToken(chunk);
                isLineBlank = false;
            }
        }
        return std::exchange(isLineBlank, false) && keepBlankLines;
    }

    bool IsAtEnd() const { return position == text.size() && !isLineBlank; }

private:
    void ReadToken(Chunk& chunk) {
        const std::size_t start = position;
        position = PieceEnd();
        const std::string_view piece = text.substr(start, position - start);
        if (piece.starts_with('*')) {
            AddComment(chunk, piece);
        } else {
            chunk.tokens.push_back({piece, lineStart == chunk.tokens.size(), std::exchange(hasComma, false)});
        }
    }

    void AddComment(Chunk& chunk, std::string_view text) {
        Comment comment{TrimAscii(text), lineStart, chunk.tokens.size(), position - text.size() - lineOffset};
        // One that stands right below another continues it.
        if (!chunk.comments.empty()) {
            const Comment& last = chunk.comments.back();
            if (last.position == comment.position && last.column == comment.column)
                comment.lineStart = last.lineStart;
        }
        chunk.comments.push_back(comment);
    }

    std::size_t PieceEnd() {
        if (text[position] == '{') return ListEnd(text, position);
        const std::size_t end = TokenEnd(text, position);
        if (!IsAsciiLetter(text[position])) return end;
        return position + lookup.FirstWord(text.substr(position, end - position)).size();
    }

    const std::string_view text;
    WordLookup& lookup;
    const bool keepBlankLines;
    std::size_t position = 0;
    std::size_t lineStart = 0;  // of the line at hand: its first token
    std::size_t lineOffset = 0; // and its first byte
    bool isLineBlank = true;
    bool hasComma = false; // since the last token
};

// Finds the tokens of one statement after the other.
class StatementReader {
public:
    StatementReader(const std::vector<Token>& tokens, WordLookup& lookup) : tokens(tokens), lookup(lookup) {}

    bool IsAtEnd() const { return next == tokens.size(); }

    Statement TakeStatement() {
        const std::size_t begin = next;
        const std::string_view first = tokens[next++].text;
        const WordFacts& word = lookup.Find(first);
        if (StartsStatement(word)) {
            const CAOSSyntaxEntry* command =
                word.Kind() == CAOSSyntaxKind::Prefix ? TakeLongerName(first) : word.command;
            if (command) ConsumeArguments(command->argumentTypes);
        }
        // Whoever wrote what the dictionary does not know also knows where its line ends, or its part of one.
        while (!IsAtEnd() && !tokens[next].beginsLine && !tokens[next].followsComma &&
               !StartsStatement(lookup.Find(tokens[next].text)))
            ++next;
        return {begin, next, word.block.role};
    }

private:
    // Whether the next word, which could be an argument, begins a statement of its own: many are both, and a
    // half-written statement does not take the one below it.
    bool IsNextStatement(const WordFacts& word) const {
        return tokens[next].beginsLine && word.Kind() != CAOSSyntaxKind::ObjRef && StartsStatement(word);
    }

    static bool StartsStatement(const WordFacts& word) {
        switch (word.Kind()) {
        case CAOSSyntaxKind::Command:
        case CAOSSyntaxKind::Flow:
        case CAOSSyntaxKind::Prefix:
            return true;
        case CAOSSyntaxKind::ObjRef:
            return !word.command->argumentTypes.empty();
        default:
            return word.block.role != BlockRole::None;
        }
    }

    // Takes the rest of a name of several words, such as "dde: getb cnam". An unknown word behind the prefix
    // belongs to it, but not one that begins a statement in another line.
    const CAOSSyntaxEntry* TakeLongerName(std::string_view prefix) {
        std::string name(prefix);
        while (!IsAtEnd()) {
            const std::string_view word = tokens[next].text;
            if (IsNextStatement(lookup.Find(word))) break;
            name.append(1, ' ').append(word);
            const WordFacts& facts = lookup.Find(name);
            ++next;
            if (facts.command || !facts.beginsLongerName) return facts.command;
        }
        return nullptr;
    }

    void ConsumeArguments(std::string_view argumentTypes) {
        PushArgumentKinds(argumentTypes, expected);
        while (!expected.empty() && !IsAtEnd()) {
            const CAOSExpectation argument = expected.back();
            expected.pop_back();
            switch (argument) {
            case CAOSExpectation::Condition:
                PushCondition(expected);
                break;
            case CAOSExpectation::Operator:
                TakeComparison();
                break;
            case CAOSExpectation::AndOr:
                if (TakeAndOr()) PushCondition(expected);
                break;
            case CAOSExpectation::Bareword:
                if (!IsLabel(ToLowerCopy(tokens[next].text), tokens[next].beginsLine) ||
                    IsNextStatement(lookup.Find(tokens[next].text)))
                    return expected.clear();
                ++next;
                break;
            default:
                TakeValue(argument == CAOSExpectation::String);
            }
        }
        expected.clear();
    }

    void TakeComparison() {
        constexpr std::string_view comparisons[] = {"eq", "ne", "gt", "lt", "ge", "le", "bt",
                                                    "bf", "=",  "<>", ">=", "<=", ">",  "<"};
        const std::string word = ToLowerCopy(tokens[next].text);
        if (std::ranges::find(comparisons, word) != std::end(comparisons)) ++next;
    }

    bool TakeAndOr() {
        const std::string word = ToLowerCopy(tokens[next].text);
        if (word != "and" && word != "or") return false;
        ++next;
        return true;
    }

    void TakeValue(bool wantsString) {
        const auto functionOf = [&](const WordFacts& word) {
            return wantsString ? word.stringFunction : word.function;
        };
        const std::string_view first = tokens[next].text;
        std::size_t end = next + 1;
        const WordFacts* name = &lookup.Find(first);
        if (name->Kind() == CAOSSyntaxKind::Prefix && end < tokens.size()) {
            const WordFacts& longer = lookup.Find(first, tokens[end].text);
            // A longer name yet is always a command's.
            if (longer.beginsLongerName) return expected.clear();
            if (longer.command) {
                name = &longer;
                ++end;
            }
        }
        const CAOSSyntaxEntry* function = functionOf(*name);
        // A command cannot be a value: an argument is missing. An unknown name may be either.
        const bool isUnknownName = name->Kind() == CAOSSyntaxKind::Prefix && !tokens[next].beginsLine;
        if (IsNextStatement(*name) || (!function && StartsStatement(*name) && !isUnknownName))
            return expected.clear();
        next = end;
        if (function) PushArgumentKinds(function->argumentTypes, expected);
    }

    const std::vector<Token>& tokens;
    WordLookup& lookup;
    std::size_t next = 0;
    CAOSExpectations expected;
};

class ChunkWriter {
public:
    ChunkWriter(const Chunk& chunk, std::string& result) : chunk(chunk), result(result) {}

    void WriteStatement(const Statement& statement) {
        while (comment < chunk.comments.size() && StandsAbove(chunk.comments[comment], statement))
            WriteComment();
        for (std::size_t token = statement.begin; token < statement.end; ++token) {
            const std::string_view text = chunk.tokens[token].text;
            result.append(text).append(1, token + 1 < statement.end && !IsLoneQuote(text) ? ' ' : '\n');
        }
    }

    void WriteOtherComments() {
        while (comment < chunk.comments.size())
            WriteComment();
    }

private:
    void WriteComment() { result.append(chunk.comments[comment++].text).append(1, '\n'); }

    // A comment behind code tells of its whole line and goes above it: but not out of the branch that "else"
    // begins, nor where a "*#" would become a directive.
    static bool StandsAbove(const Comment& comment, const Statement& statement) {
        if (comment.text.starts_with("*#")) return comment.position <= statement.begin;
        if (comment.position < statement.end) return true;
        if (statement.role == BlockRole::Middle) return false;
        if (statement.role != BlockRole::Closer && comment.lineStart <= statement.begin) return true;
        return comment.position == statement.end && comment.lineStart < comment.position;
    }

    // At the end of its line a quote has no character; with a blank behind it, it would get one.
    static bool IsLoneQuote(std::string_view token) { return token == "'" || token == "'\\"; }

    const Chunk& chunk;
    std::string& result;
    std::size_t comment = 0; // the next one to write
};

} // namespace

std::string SplitStatements(std::string_view text, const CAOSSyntax& syntax, bool keepBlankLines) {
    WordLookup lookup(syntax);
    ChunkReader reader(text, lookup, keepBlankLines);
    Chunk chunk;
    std::string result;
    result.reserve(text.size() * 5 / 4);
    while (!reader.IsAtEnd()) {
        const bool isBlankLineNext = reader.Read(chunk);
        StatementReader statements(chunk.tokens, lookup);
        ChunkWriter writer(chunk, result);
        while (!statements.IsAtEnd())
            writer.WriteStatement(statements.TakeStatement());
        writer.WriteOtherComments();
        if (isBlankLineNext) result += '\n';
    }
    if (!result.empty()) result.pop_back();
    return result;
}
