/*
 * Turns agent tags into a text to edit and back. Writing is one pass over the document that quotes
 * names and values. Reading has two layers: a lexer cuts the text into tokens and drops comments,
 * and a parser that holds one current token builds blocks from them. The first refusal ends the
 * reading; its message goes out with a line number, and the blocks finished before it stay in the
 * document.
 */
#include "formats/PraySource.h"

#include <charconv>
#include <limits>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"

namespace {

struct Escape {
    char letter;
    char byte;
};
// One table serves both directions, so what is written with a backslash reads back as the same
// byte. Bare, a quote would end the string, a backslash would start an escape, and ScanString
// refuses a line feed.
constexpr Escape escapes[] = {{'0', '\0'}, {'t', '\t'}, {'n', '\n'}, {'r', '\r'}, {'"', '"'}, {'\\', '\\'}};

// Bytes without an escape go out as they are. The name a"b becomes "a\"b", and an empty text
// becomes "", which still reads as a string token.
void AppendPrayQuoted(std::string& out, std::string_view bytes) {
    out += '"';
    for (const char byte : bytes) {
        const auto* escape = std::find_if(std::begin(escapes), std::end(escapes),
                                          [&](const Escape& candidate) { return candidate.byte == byte; });
        if (escape == std::end(escapes)) {
            out += byte;
        } else {
            out += '\\';
            out += escape->letter;
        }
    }
    out += '"';
}

// An escaped apostrophe is accepted but never written, so it stands outside of the table.
bool Unescape(char letter, char& byte) {
    if (letter == '\'') {
        byte = letter;
        return true;
    }
    for (const Escape& escape : escapes) {
        if (escape.letter != letter) continue;
        byte = escape.byte;
        return true;
    }
    return false;
}

// A blank must end a word, so the space is left out. Bytes above 126 fail whether char is signed
// (they are negative) or unsigned (they lie beyond '~').
constexpr bool IsPrintable(char c) {
    return c > ' ' && c <= '~';
}

// A Number is digits without a sign: -5 starts with a printable character that is no digit, so it
// becomes a Word, which ParseTag refuses as a value.
enum class PraySourceToken { End, String, Number, Word, Error };

class PraySourceLexer {
public:
    explicit PraySourceLexer(std::string_view text) : text(text) {}

    // The next token that stands outside of comments. For an error `token` is the message.
    PraySourceToken Next(std::string& token) {
        PraySourceToken kind = Scan(token);
        // Both marks count only as words of their own: (-note is an ordinary word. What lies
        // between them is scanned as tokens too, so a -) inside quotes does not end the comment.
        // The outer loop takes comments that follow each other.
        while (kind == PraySourceToken::Word && token == "(-") {
            do {
                kind = Scan(token);
                if (kind == PraySourceToken::End || kind == PraySourceToken::Error)
                    return Refuse(token, "unterminated (- ... -) comment");
            } while (kind != PraySourceToken::Word || token != "-)");
            kind = Scan(token);
        }
        return kind;
    }

    int Line() const { return line; }
    std::size_t Position() const { return position; }

private:
    PraySourceToken Scan(std::string& token) {
        token.clear();
        SkipBlanksAndLineComments();
        if (AtEnd()) return PraySourceToken::End;
        const char first = text[position];
        if (first == '"') return ScanString(token);
        // Digits are printable too, so this test must come before the one for words. 12ab gives
        // the Number 12 and then the Word ab.
        if (IsAsciiDigit(first)) return ScanRun(token, IsAsciiDigit, PraySourceToken::Number);
        if (IsPrintable(first)) return ScanRun(token, IsPrintable, PraySourceToken::Word);
        Take();
        return Refuse(token, "unexpected character");
    }

    void SkipBlanksAndLineComments() {
        while (!AtEnd()) {
            const char c = text[position];
            // Tested only where a token may begin; inside a word or a string these characters
            // belong to it.
            if (c == '#' || c == '*') {
                while (!AtEnd() && Take() != '\n') {
                }
            } else if (IsAsciiBlank(c)) {
                Take();
            } else {
                return;
            }
        }
    }

    PraySourceToken ScanRun(std::string& token, bool (*belongs)(char), PraySourceToken kind) {
        while (!AtEnd() && belongs(text[position]))
            token += Take();
        return kind;
    }

    PraySourceToken ScanString(std::string& token) {
        Take();
        while (!AtEnd()) {
            char c = Take();
            if (c == '"') return PraySourceToken::String;
            if (c == '\n') return RefuseString(token, "unexpected end of line inside string");
            // The character after the backslash is taken here, so an escaped quote never reaches
            // the test for the closing one. Unescape then replaces the backslash in c by the byte
            // that is meant.
            if (c == '\\' && (AtEnd() || !Unescape(Take(), c)))
                return RefuseString(token, "unknown escape sequence in string");
            token += c;
        }
        return Refuse(token, "unterminated string");
    }

    // What is missing belongs at the end of the string's own line.
    PraySourceToken RefuseString(std::string& token, const char* message) {
        // A backslash at the end of a line comes here too, as its line feed was taken for the
        // escape letter. The opening quote has been taken by now, so there is a character before
        // the position.
        if (text[position - 1] == '\n') --position;
        return Refuse(token, message);
    }

    static PraySourceToken Refuse(std::string& token, const char* message) {
        token = message;
        return PraySourceToken::Error;
    }

    bool AtEnd() const { return position == text.size(); }
    // Callers check AtEnd() first. This is the only step forward, so no line feed goes uncounted.
    char Take() {
        if (text[position] == '\n') ++line;
        return text[position++];
    }

    std::string_view text;
    std::size_t position = 0;
    int line = 1;
};

// Looks one token ahead: kind and token describe the current one, and Advance overwrites both. The
// text, the document and the error are only referred to and must outlive the parser.
class PraySourceParser {
public:
    PraySourceParser(std::string_view text, PraySourceDocument& document, wxString& error)
        : lexer(text), document(document), error(error) {}

    bool Parse() {
        Advance();
        // Without a leading string the document keeps its default language.
        if (kind == PraySourceToken::String) {
            document.language = token;
            Advance();
        }
        while (kind == PraySourceToken::Word)
            if (!ParseStatement()) return false;
        // An error token ends the loop as well; its own message says more than the general one
        // below.
        if (kind == PraySourceToken::Error) return Refuse(token);
        return kind == PraySourceToken::End || Refuse("expected 'group' or 'inline'");
    }

    bool SawInline() const { return sawInline; }
    std::size_t Position() const { return lexer.Position(); }

private:
    // Each of these leaves the token after its last one as the current token.
    bool ParseStatement() {
        if (token == "group") return ParseGroup();
        if (token == "inline") return SkipInline();
        return Refuse(wxString::Format("unexpected symbol '%s'; expected 'group' or 'inline'",
                                       DecodeCreaturesText(token)));
    }

    // The block joins the document only when it is complete, so a refused tag drops its whole
    // group. The first token that is no string ends the tags, and Parse judges what it is.
    bool ParseGroup() {
        PraySourceBlock block;
        Advance();
        if (kind != PraySourceToken::Word) return Refuse("expected a 4-character chunk type after 'group'");
        if (token.size() != 4)
            return Refuse(
                wxString::Format("chunk type '%s' must be exactly 4 characters", DecodeCreaturesText(token)));
        block.chunkType = token;
        Advance();
        if (kind != PraySourceToken::String) return Refuse("expected a quoted chunk name");
        block.chunkName = token;
        Advance();
        while (kind == PraySourceToken::String)
            if (!ParseTag(block.tags)) return false;
        document.blocks.push_back(std::move(block));
        return true;
    }

    bool ParseTag(TagBlock& tags) {
        // A copy, because Advance puts the value into token.
        const std::string name = token;
        Advance();
        // Tags are appended without a search, so a repeated name gives two tags.
        if (kind == PraySourceToken::String)
            tags.stringTags.push_back({name, token});
        else if (kind == PraySourceToken::Number)
            tags.intTags.push_back({name, NumberOf(token)});
        else if (kind == PraySourceToken::Error)
            return Refuse(token);
        else if (kind == PraySourceToken::Word && token == "@")
            return Refuse("'@ file' tag values are not supported in the in-editor PRAY source; "
                          "use an inline value");
        else
            return Refuse(wxString::Format("expected a number or string value for tag '%s'",
                                           DecodeCreaturesText(name)));
        Advance();
        return true;
    }

    // An inline chunk names its type, its name and a file.
    bool SkipInline() {
        // The operands are counted, not checked: any three tokens pass, even the word group.
        for (int operand = 0; operand < 3; ++operand) {
            Advance();
            if (kind == PraySourceToken::End) return Refuse("unexpected end of file in 'inline' chunk");
            if (kind == PraySourceToken::Error) return Refuse(token);
        }
        sawInline = true;
        Advance();
        return true;
    }

    // The lexer lets only digits through, so overflow is the one way to fail: 4294967296 becomes
    // 4294967295.
    static std::uint32_t NumberOf(const std::string& digits) {
        std::uint32_t number = 0;
        const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        return result.ec == std::errc() ? number : std::numeric_limits<std::uint32_t>::max();
    }

    void Advance() { kind = lexer.Next(token); }
    // The lexer has already read the current token, so when a tag lacks its value, the line is
    // that of the token found in its place.
    bool Refuse(const wxString& message) {
        return Fail(error, wxString::Format("PRAY source line %d: %s", lexer.Line(), message));
    }

    PraySourceLexer lexer;
    PraySourceToken kind = PraySourceToken::End;
    std::string token; // for an error its message
    PraySourceDocument& document;
    wxString& error;
    bool sawInline = false;
};

} // namespace

// Number tags go before string tags, whatever their order in a text that was read, since TagBlock
// keeps two lists. A tag Count of 3 becomes the line "Count" 3. The chunk type stays unquoted
// because ParseGroup wants a word there.
std::string WritePraySource(const PraySourceDocument& document) {
    std::string text;
    AppendPrayQuoted(text, document.language);
    text += "\n\n";
    for (const PraySourceBlock& block : document.blocks) {
        text += "group " + block.chunkType + ' ';
        AppendPrayQuoted(text, block.chunkName);
        text += '\n';
        for (const IntTag& tag : block.tags.intTags) {
            AppendPrayQuoted(text, tag.name);
            text += ' ' + std::to_string(tag.value) + '\n';
        }
        for (const StringTag& tag : block.tags.stringTags) {
            AppendPrayQuoted(text, tag.name);
            text += ' ';
            AppendPrayQuoted(text, tag.value);
            text += '\n';
        }
        text += '\n';
    }
    return text;
}

bool ParsePraySource(const std::string& text, PraySourceDocument& document, wxString& error, bool* sawInline,
                     std::size_t* end) {
    document = {};
    PraySourceParser parser(text, document, error);
    const bool isParsed = parser.Parse();
    // Both results are set after a refusal too. After a success the end is the length of the text.
    if (sawInline) *sawInline = parser.SawInline();
    if (end) *end = parser.Position();
    return isParsed;
}
