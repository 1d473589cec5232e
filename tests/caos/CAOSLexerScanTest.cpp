/*
 * Checks how the lexer styles CAOS code and slash commands. A scan returns a style for each byte,
 * which Letters turns into readable letters that can be compared with a string lined up under the
 * input. Plain code needs only a dictionary in the lexer, while the command line test also hangs
 * in built-in names and a store with a snippet and a substitution. The last test scans random
 * bytes and asks that styling can begin at the start of a line without changing the result.
 */
#include "caos/CAOSLexerScan.h"

#include <random>

#include "app/SnippetStore.h"
#include "caos/CAOSLexer.h"
#include "support/SmallSyntax.h"
#include "support/TestFolder.h"

namespace {

struct Case {
    const char* text;
    // One letter for each byte and not for each character: a quoted \xc3\xa9 takes four.
    const char* styles;
};

// One letter for each style: default, command, flow, keyword, prefix, number, string, comment, unknown,
// directive, built-in, snippet, substitution; a question mark for what is not styled.
std::string Letters(std::string styles) {
    for (char& style : styles)
        style = style == keepStyle ? '?' : ".cfkpnsxu#bz$"[static_cast<int>(style)];
    return styles;
}

// The lexer holds just a pointer to the dictionary, which is static and so outlives it. With
// hasCodeBefore true, a line that begins with *# is a comment and no directive.
std::string Scan(const std::string& text, bool hasCodeBefore = true) {
    static const CAOSSyntax syntax = SmallSyntax();
    CAOSLexer lexer;
    lexer.syntax = &syntax;
    return Letters(ScanCode(lexer, text, hasCodeBefore));
}

} // namespace

TEST(CaosLexerScan, Code) {
    // A line end closes an open string unless a backslash stands before it. The words behind a
    // command matter: loop is a label after gsub, and %2 is no binary number, so its percent sign
    // stays plain.
    const Case cases[] = {
        {"", ""},
        {"doif va00 eq 5 and va01 < 3 setv", "ffff.kkkk.kk.n.kkk.kkkk...n.cccc"},
        {"new: simp 1 new:simp 1 dde: getb cnam", "pppp.cccc.n.pppp"
                                                  "cccc.n.pppp.cccc.cccc"},
        {"setv va00 prt: itot setv", "cccc.kkkk.pppp.kkkk.cccc"},
        {"sets game \"a\" vtos 1 setv", "cccc.kkkk.sss.kkkk.n.cccc"},
        {"gsub 5_a gsub loop gsub 5", "ffff.sss.ffff.ssss.ffff.n"},
        {"setv 5abc VAR1 obv2 obv3 hi_1", "cccc.uuuu.kkkk.kkkk.uuuu.uuuu"},
        {"-1.5 .5 %101 %2 - 'a' '\\'' '\xc3\xa9'", "nnnn.nn.nnnn..n...nnn.nnnn.nnnn"},
        {"outs \"a\\\"\"outv{1 {\"}\"}}[1 2]inst*;", "cccc.sssssccccssssssssssssssccccxx"},
        {"outs \"ab\ninst", "cccc.sss.cccc"},
        {"outs \"a\\\nb\" inst", "cccc.ssssss.cccc"},
        {"doif va00\neq", "ffff.kkkk.kk"},
        {"inst * va00\r\ninst", "cccc.xxxxxx..cccc"},
        {"$a & inst", ".u..."
                      "cccc"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Scan(c.text), c.styles) << c.text;
}

TEST(CaosLexerScan, DirectivesStandAboveTheCode) {
    // Ordinary comments between directives do not end them, but the first code does, as *#a after
    // inst shows. What follows a value on its line is left without a style.
    const Case cases[] = {
        {"*# Pray-File \"a b\" 5\n* x\n*#c", "##.#########.sssss..\nxxx\n###"},
        {"*# Key = \"a=b\" rest", "##.###...sssss?????"},
        {"*#\"a=\" = -5 6", "######...nn??"},
        {"*#a = 5b\r\n*#", "###.......##"},
        {"inst\n*#a", "cccc.xxx"},
    };
    for (const Case& c : cases) {
        std::string expected = c.styles;
        // The expected styles are broken where the text is, to be readable. A line end itself has
        // the default style.
        std::ranges::replace(expected, '\n', '.');
        EXPECT_EQ(Scan(c.text, false), expected) << c.text;
    }
}

TEST(CaosLexerScan, CommandLine) {
    const CAOSSyntax syntax = SmallSyntax();
    const std::vector<wxString> builtin = {"help"};
    SnippetStore store;
    const TestFolder folder;
    store.baseFolder = folder.Path();
    wxString error;
    ASSERT_TRUE(store.SaveSnippet("my-sn", "outv %1", true, error)) << error;
    ASSERT_TRUE(store.SaveSubstitution("me", "va00 5", true, error)) << error;
    // The lexer only points to the dictionary, the names and the store, so these have to live as
    // long as it does.
    CAOSLexer lexer;
    lexer.syntax = &syntax;
    lexer.builtinSlashNames = &builtin;
    lexer.snippetStore = &store;

    // Inside a string a known substitution stands out, while the unknown $you keeps the string
    // style. Doubled percent signs are no placeholder, so the star behind %% starts a comment.
    const Case code[] = {
        {"setv $me $you $$ \"$me $you\" setv", "cccc.$$$.uuuu....s$$$ssssss.cccc"},
        {"outs %* setv %2 %%* x", "cccc.nn.cccc.nn...xxx"},
    };
    for (const Case& c : code)
        EXPECT_EQ(Letters(ScanCode(lexer, c.text, true)), c.styles) << c.text;

    // Case does not matter for a built-in name. Its arguments show no substitutions, whereas those
    // of a snippet show them even within a word, as in a$me.
    const Case slashes[] = {
        {" /HELP 5 5. -.5 - %10 \"a\" a$me", ".bbbbb.n....nnn...nnn.sss....."},
        {"/my-sn 5 a$me $you \"$me\n$$", "zzzzzz.n..$$$.uuuu.s$$$..."},
        {"/ a", "u.."},
        {"/x", "uu"},
    };
    for (const Case& c : slashes)
        EXPECT_EQ(Letters(StyleSlashLine(lexer, c.text)), c.styles) << c.text;
}

TEST(CaosLexerScan, AnyTextFromAnyLine) {
    using namespace std::string_literals;
    // The line end is listed twice to come up more often. No piece has a backslash, since one
    // before a line end carries a string over to the next line, which could then not be scanned
    // alone. The s suffix keeps the zero byte, which a plain literal would lose.
    const std::string pieces[] = {"\n", "\n", " ",    "\"",       "'",    "[",    "{",    "}",    "*#",
                                  "*",  "=",  "doif", "va00",     "eq",   "and",  "new:", "simp", "5",
                                  "-",  ".",  "%1",   "\xc3\xa9", "\xff", "gsub", "game", "\0"s};
    std::mt19937 random(1);
    for (int run = 0; run < 20000; ++run) {
        std::string text;
        for (auto count = random() % 30; count > 0; --count)
            text += pieces[random() % std::size(pieces)];
        const std::string styles = Scan(text);
        ASSERT_EQ(styles.size(), text.size());
        // Scanning from the start of a later line has to give the same styles as the tail of the
        // full scan.
        for (std::size_t line = text.find('\n'); line != text.npos; line = text.find('\n', line + 1))
            ASSERT_EQ(Scan(text.substr(line + 1)), styles.substr(line + 1)) << text;
    }
}
