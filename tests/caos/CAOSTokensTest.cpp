/*
 * Checks the tokenizer for CAOS text and SplitScrpBlock, which takes a single script apart into
 * header and body. The tokenizer tests compare a compact description of all tokens, then their
 * places. The splitting tests cover both accepted scripts and refused ones, where the output
 * arguments must stay as they were.
 */
#include "caos/CAOSTokens.h"

namespace {

// Every token as its kind's letter and its text, such as "w:setv n:5".
std::string Describe(const std::string& text) {
    std::string result;
    for (const CAOSToken& token : Tokenize(text)) {
        if (!result.empty()) result += ' ';
        // The letters are indexed by the number of the kind, so their order has to follow the
        // enumerators of CAOSTokenKind.
        result += "wnbsclox"[static_cast<int>(token.kind)];
        // The text of a line end is left out, which lets \r\n, \r and \n all read as "l:".
        result += ':' + (token.kind == CAOSTokenKind::Newline ? "" : token.text);
    }
    return result;
}

} // namespace

TEST(CaosTokens, KindsAndEnds) {
    // Numbers end where they can't go on: "%102" gives %10 and 2, "1.5.2" gives 1.5 and .2, and
    // "5-3" gives 5 and -3. A string may run to the end of the text, while a quoted character
    // without its closing quote stops early. A plus sign belongs to a word only after its first
    // letter.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {" ,\t", ""},
        {"setv va00,5", "w:setv w:va00 n:5"},
        {"a\r\nb\rc\n\n", "w:a l: w:b l: w:c l: l:"},
        {"a * b, c\r\nd", "w:a c:* b, c l: w:d"},
        {"%102 %2 %", "n:%10 n:2 x:% n:2 x:%"},
        {"-5 -.5 .5 3.25 5-3 1.5.2 5. - .", "n:-5 n:-.5 n:.5 n:3.25 n:5 n:-3 n:1.5 n:.2 n:5 x:. x:- x:."},
        {"< <= <> > >= = == => {}", "o:< o:<= o:<> o:> o:>= o:= o:= o:= o:= o:> o:{ o:}"},
        {R"("a\"b" "c\\" "d)", R"(s:"a\"b" s:"c\\" s:"d)"},
        {"\"a\\", "s:\"a\\"},
        {"[a \"b] c] [d", "b:[a \"b] w:c x:] b:[d"},
        {"'a' '\\n' '' 'b c", "n:'a' n:'\\n' n:'' n:'b w:c"},
        {"'\n'\\\n'", "n:' l: n:'\\ l: n:'"},
        {"new:simp a+b x$#! +b _c 4tst", "w:new: w:simp w:a+b w:x$#! x:+ w:b w:_c n:4 w:tst"},
        {"\xc3\xa9(\f", "x:\xc3\xa9 x:( x:\f"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(Describe(text), expected) << text;
    }
}

TEST(CaosTokens, PlacesCountBytesFromTheStartOfTheLine) {
    const std::vector<CAOSToken> tokens = Tokenize("\ta\r\n\n  \"b\nc\" d [\n\n] e");
    const std::vector<std::array<int, 3>> expected{{1, 2, 1},  {1, 3, 2},  {2, 1, 4}, {3, 3, 7},
                                                   {4, 4, 13}, {4, 6, 15}, {6, 3, 20}};
    // The loop indexes expected by the number of tokens, so a difference in size has to stop the
    // test here.
    ASSERT_EQ(tokens.size(), expected.size());
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const std::array<int, 3> place{tokens[i].line, tokens[i].column, static_cast<int>(tokens[i].offset)};
        EXPECT_EQ(place, expected[i]) << tokens[i].text;
    }
}

TEST(CaosTokens, SplitScrpBlock) {
    struct Case {
        const char* text;
        const char* header;
        const char* body;
        bool hadEndm;
    };
    // The header comes back in lower case with single spaces, without commas or comments. An endm
    // is cut off only if nothing but comments and space follows, so "endm stop" remains in the
    // body, as does an endm within an unclosed string.
    const Case cases[] = {
        {"* a\n\n scrp 1 2 3 4 outv 1 endm", "scrp 1 2 3 4", "outv 1", true},
        {"SCRP,1,2\n* b\n3\t-4 outv 1,ENDM * c\n\n* d", "scrp 1 2 3 -4", "outv 1", true},
        {"scrp 1 2 3 4 outv 1\r\n", "scrp 1 2 3 4", "outv 1", false},
        {"scrp 1 2 3 4 endm stop", "scrp 1 2 3 4", "endm stop", false},
        {"scrp 1 2 3 4 outs \"endm", "scrp 1 2 3 4", "outs \"endm", false},
        {"scrp 1 2 3 4 endm", "scrp 1 2 3 4", "", true},
        {"scrp 1 2 3 4", "scrp 1 2 3 4", "", false},
    };
    for (const Case& c : cases) {
        std::string header, body;
        // Starts as the opposite of what is expected, so a function that forgets to set it fails
        // the test.
        bool hadEndm = !c.hadEndm;
        ASSERT_TRUE(SplitScrpBlock(c.text, header, body, hadEndm)) << c.text;
        EXPECT_EQ(header, c.header) << c.text;
        EXPECT_EQ(body, c.body) << c.text;
        EXPECT_EQ(hadEndm, c.hadEndm) << c.text;
    }

    for (const char* text :
         {"", "* a", "outv 1", "scrp 1 2 three 4 endm", "scrp 1 2 3", "\"scrp\" 1 2 3 4"}) {
        // A refused text must leave all three outputs alone, and these values would show any
        // change.
        std::string header = "kept", body = "kept";
        bool hadEndm = true;
        EXPECT_FALSE(SplitScrpBlock(text, header, body, hadEndm)) << text;
        EXPECT_TRUE(header == "kept" && body == "kept" && hadEndm) << text;
    }
}
