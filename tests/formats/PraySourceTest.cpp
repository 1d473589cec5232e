/*
 * Checks the text form of PRAY files in both directions. WritePraySource gives one fixed layout,
 * so the tests parse a text, write it again and compare the result with that layout. For faulty
 * texts they compare the message, its line number and, for a missing quote, the position at which
 * the parser stopped.
 */
#include "formats/PraySource.h"

namespace {

std::string ErrorOf(const std::string& text) {
    PraySourceDocument document;
    wxString error;
    return ParsePraySource(text, document, error) ? "" : error.utf8_string();
}

// What is left of a text without its comments, inline statements and free layout.
std::string Normalised(const std::string& text) {
    // Parsing alone would not show what was understood; writing the document again turns it into a
    // text that can be compared.
    PraySourceDocument document;
    wxString error;
    EXPECT_TRUE(ParsePraySource(text, document, error)) << error;
    return WritePraySource(document);
}

} // namespace

TEST(FormatsPraySource, WritesWhatItReads) {
    // The length is given since the text begins with a NUL. Of the 12 bytes the first six are
    // written as escapes and the other six as they are. In a chunk type even a quote or a comment
    // sign stands for itself.
    const std::string bytes("\0\t\n\r\"\\\x01\x80\xff'#*", 12);
    const PraySourceDocument document{
        "de",
        {{"DSAG", "Pump", {{{"Agent Type", 0xFFFFFFFF}}, {{"Script 1", "inst"}}}},
         {"E*#\"", bytes, {{}, {{bytes, bytes}}}}}};
    const std::string text = WritePraySource(document);
    EXPECT_EQ(text, "\"de\"\n\ngroup DSAG \"Pump\"\n\"Agent Type\" 4294967295\n\"Script 1\" \"inst\"\n\n"
                    "group E*#\" \"\\0\\t\\n\\r\\\"\\\\\x01\x80\xff'#*\"\n"
                    "\"\\0\\t\\n\\r\\\"\\\\\x01\x80\xff'#*\" \"\\0\\t\\n\\r\\\"\\\\\x01\x80\xff'#*\"\n\n");
    EXPECT_EQ(Normalised(text), text);
}

TEST(FormatsPraySource, ReadsFreelyLaidOutText) {
    const std::string head = "\"en-GB\"\n\n";
    // An empty text gets the language "en-GB". Blanks between symbols may be missing, so "b"12"c"
    // ends one tag and begins the next, whose value may follow lines later. 99999999999 does not
    // fit in 32 bits and becomes 4294967295. The inline statement leaves no trace in the output.
    const struct {
        const char* text;
        std::string expected;
    } cases[] = {
        {"", head},
        {" \t# nothing\n* \"\n(- group \"(-\" 1 -) #", head},
        {"\"fr\"group DSAG \"a\"\"b\"12\"c\"\n\n\"d\\'\"",
         "\"fr\"\n\ngroup DSAG \"a\"\n\"b\" 12\n\"c\" \"d'\"\n\n"},
        {"group DSAG \"a\" (- \"x\" -) (- 2 -) \"b\" 99999999999 # 1",
         head + "group DSAG \"a\"\n\"b\" 4294967295\n\n"},
        {"inline FILE \"a.wav\" \"a.wav\" group AGNT \"a\"", head + "group AGNT \"a\"\n\n"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Normalised(c.text), c.expected) << c.text;
}

TEST(FormatsPraySource, TellsOfInlineStatements) {
    PraySourceDocument document;
    wxString error;
    // Starts as true so that the first parse has to clear it; a parser that merely sets it would
    // fail here.
    bool sawInline = true;
    EXPECT_TRUE(ParsePraySource("group DSAG \"a\"", document, error, &sawInline));
    EXPECT_FALSE(sawInline);
    EXPECT_TRUE(ParsePraySource("inline FILE \"a\" \"b\"", document, error, &sawInline));
    EXPECT_TRUE(sawInline);
}

TEST(FormatsPraySource, NamesLineAndFault) {
    const struct {
        // A std::string and not a pointer, since one case consists of a single NUL.
        std::string text;
        const char* error;
    } cases[] = {
        {"\"en-GB\"\n\"de\"", "2: expected 'group' or 'inline'"},
        {"12", "1: expected 'group' or 'inline'"},
        {"\n\nGroup DSAG", "3: unexpected symbol 'Group'; expected 'group' or 'inline'"},
        {"-)", "1: unexpected symbol '-)'; expected 'group' or 'inline'"},
        {"(-x-)", "1: unexpected symbol '(-x-)'; expected 'group' or 'inline'"},
        {"group \"DSAG\"", "1: expected a 4-character chunk type after 'group'"},
        {"group DS \"a\"", "1: chunk type 'DS' must be exactly 4 characters"},
        {"group DSAG Pump", "1: expected a quoted chunk name"},
        {"group DSAG \"a\"\n\"caf\xe9\" -1", "2: expected a number or string value for tag 'caf\u00e9'"},
        {"group DSAG \"a\" \"b\"\n", "2: expected a number or string value for tag 'b'"},
        {"group DSAG \"a\" \"b\" 0x10", "1: unexpected symbol 'x10'; expected 'group' or 'inline'"},
        {"group DSAG \"a\" \"b\" @ \"c\"",
         "1: '@ file' tag values are not supported in the in-editor PRAY source; use an inline value"},
        {"group DSAG \"a\" \"b\" \"c\nd\"", "2: unexpected end of line inside string"},
        {"group DSAG \"a\" \"b\" \"\\x\"", "1: unknown escape sequence in string"},
        {"\"\\\n\"", "2: unknown escape sequence in string"},
        {"\"\\", "1: unknown escape sequence in string"},
        {"\n\"abc", "2: unterminated string"},
        {"inline FILE \"a\"\n", "2: unexpected end of file in 'inline' chunk"},
        {"inline \"", "1: unterminated string"},
        {"(- \n\"x\n-)", "3: unterminated (- ... -) comment"},
        {"group DSAG \"a\" (-", "1: unterminated (- ... -) comment"},
        {"\x01", "1: unexpected character"},
        {std::string(1, '\0'), "1: unexpected character"},
        {"\xa0", "1: unexpected character"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ErrorOf(c.text), std::string("PRAY source line ") + c.error) << c.text;
}

TEST(FormatsPraySource, AClosingQuoteIsMissedAtTheEndOfItsLine) {
    // The expected end is the offset of the newline, 16 for the first line and 17 for the second.
    // There the backslash must not swallow the newline, or the fault would seem to lie in the next
    // line, whose quotes are in order.
    for (const std::string line : {"group DSAG \"Pump", "group DSAG \"Pump\\"}) {
        PraySourceDocument document;
        wxString error;
        std::size_t end = 0;
        EXPECT_FALSE(ParsePraySource(line + "\n\"Agent Type\" 0\n", document, error, nullptr, &end));
        EXPECT_EQ(end, line.size()) << line;
    }
}
