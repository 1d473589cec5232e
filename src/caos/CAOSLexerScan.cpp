/*
 * Turns script text into one style per byte in a single pass from left to right. A token is
 * recognised by its first byte and set against a stack of expected arguments, whose back is what
 * comes next. A command pushes its argument kinds; a function used as a value takes one argument
 * off and pushes its own. Names of several words gather in a prefix until the dictionary has no
 * longer one. A line break, a comment or a byte that fits nothing empties both stack and prefix.
 */
#include "caos/CAOSLexerScan.h"

#include "app/AsciiText.h"
#include "app/SnippetStore.h"
#include "caos/CAOSExpectation.h"
#include "caos/CAOSLexer.h"
#include "caos/DirectiveReader.h"
#include "caos/TokenEnds.h"
#include "caos/WordLookup.h"

namespace {

CAOSStyle StyleOfKind(CAOSSyntaxKind kind) {
    switch (kind) {
    case CAOSSyntaxKind::Unknown:
        return CAOSStyle::Unknown;
    case CAOSSyntaxKind::Command:
        return CAOSStyle::Command;
    case CAOSSyntaxKind::Flow:
        return CAOSStyle::Flow;
    case CAOSSyntaxKind::Prefix:
        return CAOSStyle::Prefix;
    // Kinds without a case of their own, such as ObjRef, look like keywords.
    default:
        return CAOSStyle::Keyword;
    }
}

// var0 to var9 and obv0 to obv2 are variables even where the dictionary lacks them.
bool IsOldVariable(std::string_view word) {
    // The length comes first because the digit is read at index 3. VAR7 passes, obv3 does not.
    if (word.size() != 4) return false;
    const std::string lower = ToLowerCopy(word);
    const char digit = lower[3];
    return (lower.starts_with("var") && IsAsciiDigit(digit)) ||
           (lower.starts_with("obv") && digit >= '0' && digit <= '2');
}

CAOSStyle WordStyle(std::string_view word, const WordFacts& facts) {
    if (facts.Kind() == CAOSSyntaxKind::Unknown && IsOldVariable(word)) return CAOSStyle::Keyword;
    return StyleOfKind(facts.Kind());
}

// Goes once over a text and remembers which arguments are still to come.
class CodeScan {
public:
    // The lexer's syntax must be set, as it is dereferenced here. The snippet store may be null,
    // which turns substitutions and placeholders off.
    CodeScan(const CAOSLexer& lexer, std::string_view text, bool codeSeen)
        : text(text), bytes(text, lexer.snippetStore), hasSubstitutions(lexer.snippetStore),
          lookup(*lexer.syntax), codeSeen(codeSeen) {}

    std::string Scan() {
        // Every branch of ScanToken has to move `at` forward, or this loop would not end.
        while (at < text.size())
            ScanToken();
        return std::move(bytes.styles);
    }

private:
    void ScanToken() {
        const char byte = text[at];
        if (byte == ' ' || byte == '\t' || byte == ',') {
            ++at;
        } else if (IsLineBreak(byte)) {
            ++at;
            Reset();
        } else if (byte == '*') {
            Reset();
            ScanComment();
        } else {
            // Stays set for the rest of the text, so a "*#" on any later line is painted as a
            // comment.
            codeSeen = true;
            ScanCodeToken(byte);
        }
    }

    void ScanCodeToken(char byte) {
        if (IsAsciiLetter(byte) || byte == '_') {
            ScanWord();
        } else if (const std::size_t end = NumberEnd(text, at); end > at) {
            ScanNumber(end);
        } else if (byte == '"') {
            ScanLiteral(StringEnd(text, at, true));
        } else if (byte == '[') {
            ScanLiteral(ByteStringEnd(Line(), at));
        } else if (byte == '{') {
            ScanLiteral(ListEnd(Line(), at));
        } else if (byte == '\'') {
            ScanArgument(CharacterEnd(text, at), CAOSStyle::Number);
        } else if (byte >= '<' && byte <= '>') {
            ScanComparison();
        } else if (byte == '$' && hasSubstitutions) {
            ScanSubstitution();
        } else if (byte == '%' && hasSubstitutions) {
            // Reached only where NumberEnd finds no number, since a number may begin with '%' too.
            ScanPlaceholder();
        } else {
            ++at;
            Reset();
        }
    }

    void ScanComment() {
        const std::size_t end = CommentEnd(text, at);
        if (codeSeen || !BeginsDirective(text.substr(at))) {
            PaintUpTo(end, CAOSStyle::Comment);
        } else {
            PaintDirective(bytes, at, end);
            at = end;
        }
    }

    // The text up to the end of the line at hand.
    std::string_view Line() {
        // The end is kept until `at` has passed it, so a line with many literals is not searched
        // again for each. The cut keeps an unclosed bracket from running into the next line.
        if (at >= lineEnd) lineEnd = CommentEnd(text, at);
        return text.substr(0, lineEnd);
    }

    void ScanLiteral(std::size_t end) {
        bytes.StyleWithSubstitutions(at, end, CAOSStyle::String, CAOSStyle::String);
        at = end;
        prefix.clear();
        ConsumeArgument();
    }

    void ScanArgument(std::size_t end, CAOSStyle style) {
        PaintUpTo(end, style);
        prefix.clear();
        ConsumeArgument();
    }

    void ScanNumber(std::size_t end) {
        // Must be read before ScanArgument takes the argument off. For "12_a" a bareword takes all
        // four bytes as a string; otherwise 12 is a number and "_a" is scanned as a word of its
        // own. "12ab" is one word in both cases.
        const bool isBareword = Expected() == CAOSExpectation::Bareword;
        const char next = end < text.size() && text[at] != '%' ? text[end] : ' ';
        if (!IsAsciiLetter(next) && !(next == '_' && isBareword)) return ScanArgument(end, CAOSStyle::Number);
        end = WordEnd(text, end);
        const std::string_view word = text.substr(at, end - at);
        ScanArgument(end, isBareword ? CAOSStyle::String : WordStyle(word, lookup.Find(word)));
    }

    void ScanComparison() {
        const std::string_view two = text.substr(at, 2);
        // Only these three pairs are one operator; "=>" is read as two.
        at += two == ">=" || two == "<=" || two == "<>" ? 2 : 1;
        prefix.clear();
        if (Expected() == CAOSExpectation::Operator) expected.pop_back();
    }

    // "%2" or "%*" in a snippet; "%%" is a percent sign.
    void ScanPlaceholder() {
        const char next = at + 1 < text.size() ? text[at + 1] : ' ';
        if (next == '*' || IsAsciiDigit(next)) return ScanArgument(at + 2, CAOSStyle::Number);
        at += next == '%' ? 2 : 1;
        Reset();
    }

    void ScanSubstitution() {
        prefix.clear();
        // An escaped dollar sign uses up no argument.
        if (text.substr(at).starts_with("$$")) {
            at += 2;
            return;
        }
        std::size_t end = 0;
        if (const SnippetEntry* substitution = bytes.FindSubstitution(at, end)) {
            PaintUpTo(end, CAOSStyle::Substitution);
            const std::string value = substitution->body.utf8_string();
            std::string_view rest = value;
            // Each word of the body fills one argument, so a body of "1 2 3" takes up to three off
            // the stack and an empty one takes none. `rest` points into `value`, which must
            // therefore outlive the loop.
            while (!TakeWord(rest).empty())
                ConsumeArgument();
        } else {
            PaintUpTo(bytes.SubstitutionNameEnd(at), CAOSStyle::Unknown);
        }
    }

    void ScanWord() {
        const std::string_view word = lookup.FirstWord(text.substr(at, WordEnd(text, at) - at));
        PaintUpTo(at + word.size(), ReadWord(word));
    }

    // Takes a word into account and gives its style.
    CAOSStyle ReadWord(std::string_view word) {
        // This reference is still used after the prefix is looked up below, so a later Find must
        // not invalidate it.
        const WordFacts& own = lookup.Find(word);
        if (prefix.empty()) {
            // Looks at the stack directly, because Expected() would drop the AndOr that this test
            // is for.
            if (!expected.empty() && expected.back() == CAOSExpectation::AndOr && IsAndOr(word)) {
                expected.pop_back();
                PushCondition(expected);
                return CAOSStyle::Keyword;
            }
            return ReadName(word, own, own);
        }
        prefix.append(1, ' ').append(word);
        const WordFacts& phrase = lookup.Find(prefix);
        if (phrase.beginsLongerName) return CAOSStyle::Command;
        // Cleared before ReadName, which may begin a new prefix that must survive. For "dde: getb
        // cnam" the first two words only extend the prefix, and the third completes the name.
        prefix.clear();
        return ReadName(word, own, phrase);
    }

    // `name` is what the dictionary says of the word together with the words of its prefix.
    CAOSStyle ReadName(std::string_view word, const WordFacts& own, const WordFacts& name) {
        // When the dictionary lacks the whole phrase, the last word is styled as if it stood
        // alone.
        const CAOSStyle style = WordStyle(word, name.command ? name : own);
        const std::optional<CAOSExpectation> argument = Expected();
        if (!argument) {
            if (style == CAOSStyle::Prefix) prefix = word;
            const bool isStatement = style == CAOSStyle::Command || style == CAOSStyle::Flow;
            if (isStatement && name.command) PushArgumentKinds(name.command->argumentTypes, expected);
            return style;
        }
        if (argument == CAOSExpectation::Value || argument == CAOSExpectation::String) {
            // The same object for both means that no prefix came before. The argument stays on the
            // stack here, since only the complete name will fill it.
            if (&name == &own && own.Kind() == CAOSSyntaxKind::Prefix) {
                prefix = word;
                return CAOSStyle::Prefix;
            }
            const bool wantsString = argument == CAOSExpectation::String;
            const CAOSSyntaxEntry* function = wantsString ? name.stringFunction : name.function;
            // The filled argument goes before the function's own are pushed, so that those come
            // next and the outer ones wait beneath them. A word that is no function still uses up
            // its argument.
            expected.pop_back();
            if (!function) return style;
            PushArgumentKinds(function->argumentTypes, expected);
            return CAOSStyle::Keyword;
        }
        // Any word is accepted for an operator or a bareword, without a check against the
        // dictionary.
        expected.pop_back();
        return argument == CAOSExpectation::Bareword ? CAOSStyle::String : CAOSStyle::Keyword;
    }

    static bool IsAndOr(std::string_view word) {
        return word.size() <= 3 && (ToLowerCopy(word) == "and" || ToLowerCopy(word) == "or");
    }

    // What is expected next, once it is sure that a condition does not go on.
    std::optional<CAOSExpectation> Expected() {
        while (!expected.empty() && expected.back() == CAOSExpectation::AndOr)
            expected.pop_back();
        if (expected.empty()) return {};
        if (expected.back() == CAOSExpectation::Condition) {
            expected.pop_back();
            PushCondition(expected);
        }
        return expected.back();
    }

    void ConsumeArgument() {
        const std::optional<CAOSExpectation> argument = Expected();
        // An operator stays expected when a value stands in its place; only a comparison or a word
        // takes it off.
        if (argument && argument != CAOSExpectation::Operator) expected.pop_back();
    }

    void PaintUpTo(std::size_t end, CAOSStyle style) {
        bytes.Paint(at, end, style);
        at = end;
    }

    void Reset() {
        prefix.clear();
        expected.clear();
    }

    const std::string_view text;
    StyledBytes bytes;
    const bool hasSubstitutions;
    WordLookup lookup;
    bool codeSeen;
    std::size_t at = 0;
    std::size_t lineEnd = 0;
    std::string prefix; // the words of a name that is not complete
    CAOSExpectations expected;
};

} // namespace

// No stack or prefix outlives a call; `hasCodeBefore` is all that a scan learns of the text before
// it.
std::string ScanCode(const CAOSLexer& lexer, std::string_view text, bool hasCodeBefore) {
    return CodeScan(lexer, text, hasCodeBefore).Scan();
}
