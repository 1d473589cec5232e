/*
 * Runs CAOS source through the formatter and compares the result with the exact text expected. The
 * helpers fix the dictionary and the options, so that a test mostly has to give input and output.
 * The tests go from telling scripts from notes, over line breaks, comments, blocks and whole
 * scripts, to random input and to the functions that put a script on a single line. Random input
 * has no expected text and is judged by two rules instead: a second pass changes nothing, and the
 * tokens survive.
 */
#include "caos/CAOSFormatter.h"

#include <random>

#include "app/AsciiText.h"
#include "caos/CAOSTokens.h"
#include "support/SmallSyntax.h"

namespace {

struct Case {
    const char* text;
    const char* expected;
};

// The dictionary is built on the first call and then shared, as the random test alone gets here
// 80,000 times. The 2 is the width of an indent.
std::string Reformat(const std::string& text, bool keepBlankLines = false) {
    static const CAOSSyntax syntax = SmallSyntax();
    return CAOSFormatter::Reformat(wxString::FromUTF8(text), syntax, 2, keepBlankLines, true, false)
        .utf8_string();
}

// The numbers 1 2 3 4 come back as the header scrp 1 2 3 4. The dictionary is a parameter because
// one test passes an empty one.
std::string FormatScript(const std::string& text, const CAOSSyntax& syntax) {
    return CAOSFormatter::FormatScript(text, syntax, 1, 2, 3, 4, 2, false, false).utf8_string();
}

// The tokens in their order, and the comments behind them: these may change their places.
std::vector<std::string> Tokens(const std::string& text) {
    std::vector<std::string> code;
    std::vector<std::string> comments;
    for (const CAOSToken& token : Tokenize(text)) {
        // Blanks at the end of a comment do not have to survive, and line ends are left out
        // because the formatter is free to move them.
        if (token.kind == CAOSTokenKind::Comment)
            comments.emplace_back(TrimAsciiEnd(token.text));
        else if (token.kind != CAOSTokenKind::Newline)
            code.push_back(token.text);
    }
    // Sorting makes the place of a comment irrelevant, yet a lost or doubled one still shows, as
    // the list keeps duplicates. The code tokens stay unsorted, so a changed order among them
    // fails.
    std::ranges::sort(comments);
    code.insert(code.end(), comments.begin(), comments.end());
    return code;
}

} // namespace

// The two questions are not opposites. A text can be neither, which is why both are asked for each
// sample and the last group expects two refusals.
TEST(CaosFormatter, KnowsScriptsFromNotes) {
    const CAOSSyntax syntax = SmallSyntax();
    const auto isScript = [&](const std::string& text) {
        return CAOSFormatter::IsScript(wxString::FromUTF8(text), syntax);
    };
    const auto isNotes = [&](const std::string& text) {
        return CAOSFormatter::IsNotes(wxString::FromUTF8(text), syntax);
    };
    // Neither an unknown word such as wat nor a string left open keeps a text from being a script.
    for (const char* script :
         {"doif va00 eq 1\nand va01 eq 2\nstop\nendi", "NEW: simp 1 2 3\n\"a\"\n1 2 3",
          "* Hello\n\n  iscr,inst", "slow\nstop\ninst\nslow\nwat", "slow * and then it rolls away",
          "outs \"It rolls\nand never comes to rest\nagain\" slow", "outs \"It never comes to rest\nslow"}) {
        EXPECT_TRUE(isScript(script)) << script;
        EXPECT_FALSE(isNotes(script)) << script;
    }
    // Command words within prose do not make a script: two of these end in stop, and another
    // begins with New: as a command would. An empty text counts as notes.
    for (const char* notes :
         {"", "Toys\n  ball\n  duck", "New: ball, duck", "<li>Ball</li>\nstop", "A ball.\nIt rolls.\nstop"}) {
        EXPECT_FALSE(isScript(notes)) << notes;
        EXPECT_TRUE(isNotes(notes)) << notes;
    }
    // One sentence between two copies of this code turns the whole text into notes, though nearly
    // all of its lines are code.
    const std::string code = "\nscrp 1 2 3 4\nslow\nstop\ninst\nslow\nstop\ninst\nslow\nendm\n";
    for (const char* sentence : {"New: a ball, red or blue.", "- a red one", "<p>This stops it, at last.</p>",
                                 "\u00c0 \u00e9couter \u00e9galement"}) {
        EXPECT_FALSE(isScript(code + sentence + code)) << sentence;
        EXPECT_TRUE(isNotes(code + sentence + code)) << sentence;
    }
    // What has just been begun, or is for another game.
    for (const char* either : {"reps 3\nfoo", "scrp 1 2 3 4\nsetv va00 gnus\nattr 5\nelas 9"}) {
        EXPECT_FALSE(isScript(either)) << either;
        EXPECT_FALSE(isNotes(either)) << either;
    }
}

// Where a statement ends follows from the arguments of its command and not from the line breaks.
// In the second case setv takes va00 and 1, the next setv takes va01 and the value rand 1 agnt 2,
// and so outs begins the third line.
TEST(CaosFormatter, OneStatementALine) {
    // Commas and no-break spaces separate words as blanks do, but within strings and comments they
    // are kept. Surplus words, like the 2 3 and 4 behind setv va00 1, stay where they stand, line
    // break included. A command that lacks an argument reaches into the next line only for a word
    // that starts no statement: gsub takes end as its label, but not stop.
    const Case cases[] = {
        {"", ""},
        {"setv va00 1 setv va01 rand 1 agnt 2 outs \"a  b\"",
         "setv va00 1\nsetv va01 rand 1 agnt 2\nouts \"a  b\""},
        {"setv,va00,1,,outv 2", "setv va00 1\noutv 2"},
        {"\u00a0\u00a0setv\u00a0va00 1 outs \"a\u00a0b\"\u00a0*\u00a0c\n \u00a0\nstop",
         "*\u00a0c\nsetv va00 1\nouts \"a\u00a0b\"\nstop"},
        {"doif va00 eq 1 and va01 <> 2 or va00=3 outv 1 else outv 2 endi",
         "doif va00 eq 1 and va01 <> 2 or va00 = 3\n  outv 1\nelse\n  outv 2\nendi"},
        {"new: simp 1 2 3 \"a\" 1 2 3 new:simp 1 2 3 \"a\" 1 2 3 dde: getb cnam inst",
         "new: simp 1 2 3 \"a\" 1 2 3\nnew: simp 1 2 3 \"a\" 1 2 3\ndde: getb cnam\ninst"},
        {"sets game \"a\" vtos 1 outv game \"b\"", "sets game \"a\" vtos 1\noutv game \"b\""},
        {"gsub rand outv 1", "gsub rand\noutv 1"},
        {"anim [1 2 3] outv 'a' outv ',' outv '\xc3\xa9' 5",
         "anim [1 2 3]\noutv 'a'\noutv ','\noutv '\xc3\xa9' 5"},
        {"outs\"a,  b\"anim[1  2]outv' '", "outs \"a,  b\"\nanim [1  2]\noutv ' '"},
        {"outs {1 {\"}\" 2} * }\n 3} inst", "outs {1 {\"}\" 2} * }\n3}\ninst"},
        {"setv va00\nouts\nloop\nouts \"a\"\never", "setv va00\nouts\nloop\n  outs \"a\"\never"},
        {"hello 5 \"a\" world setv va00 1 2 3\n4", "hello 5 \"a\" world\nsetv va00 1 2 3\n4"},
        {"setv va00\nnew: simp 1\nouts\nnew: stop 1 new:\nstop",
         "setv va00\nnew: simp 1\nouts\nnew: stop 1\nnew:\nstop"},
        // What is half written does not take the next line, whose word could be a value or a label.
        {"seta va00\ntarg ownr seta va00\ntarg", "seta va00\ntarg ownr\nseta va00\ntarg"},
        {"gsub\nstop gsub\nend", "gsub\nstop\ngsub end"},
        {"seta va00\nagnt 5 doif\ntarg", "seta va00 agnt 5\ndoif\n  targ"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Reformat(c.text), c.expected) << c.text;
}

// A quote without a partner leaves open which of the later quotes begin a string, so such a text
// has to come back as it was.
TEST(CaosFormatter, StringsBehindAnOpenLiteralStay) {
    // The double blanks and commas in these strings would be tidied away if a closing quote were
    // taken for an opening one.
    const std::string behind = "\n\nscrp 1 2 3 4\nouts \"one,  two\"\nouts \" three,  four\"\nendm";
    for (const std::string text :
         {"outs \"a\ninst  outs \"stop  it\" inst", "anim [1 2\nouts  \"a  b\"", "outs \"Hi", "outs Hi\"",
          "outs \"Hi\nouts \"there", "outs \"Hi\nouts \"say \\\"yes\\\"\"", "outs \"Hi\nouts \"a * b\"",
          "outs \"Hi\nouts \"a [b\"", "outs \"Hi\nouts \"norns'\"", "outs \"Hi\n* a \" in a comment",
          "outs \"Hi\n* a \"\nouts \" there"}) {
        EXPECT_EQ(Reformat(text), text);
        EXPECT_EQ(Reformat(text + behind), text + behind);
        // The header is still put in front. The scrp further down stays, because it does not stand
        // at the start of the text.
        EXPECT_EQ(FormatScript(text + behind, SmallSyntax()), "scrp 1 2 3 4\n" + text + behind);
    }
    // A string over several lines is fine once it is closed. The star and the escaped quotes in it
    // are text, so the stop behind it moves to its own line.
    const std::string book = "outs \"one\n* two\n  \\\"three\\\"\nfour\"";
    EXPECT_EQ(Reformat(book + " stop"), book + "\nstop");
}

// A comment behind a statement moves above the first statement of its line, as * all does above
// doif. Behind elif or else it goes below instead, into the branch it speaks of, and behind endi
// it takes the indent of the block that ends there.
TEST(CaosFormatter, CommentsStandAboveTheirLine) {
    // A comment right below another in the same column continues it: * b stands in column 5 under
    // * a, so both move above stop, while * c stays with inst. A comment that begins with *# goes
    // below its statement, since above the first code it would read as a directive.
    const Case cases[] = {
        {"setv va00 1 * one\n* two\nsetv va00 * three\n  2\n * four",
         "* one\nsetv va00 1\n* two\n* three\nsetv va00 2\n* four"},
        {"inst outv 1* both\n* alone\nouts\n\"a\" inst * rest",
         "* both\ninst\noutv 1\n* alone\nouts \"a\"\n* rest\ninst"},
        {"doif va00 eq 1 inst endi * all", "* all\ndoif va00 eq 1\n  inst\nendi"},
        {"doif va00 eq 1\ninst\nendi * end", "doif va00 eq 1\n  inst\n  * end\nendi"},
        {"doif va00 eq 1 * a\nelif va00 eq 2 * b\nelse * c\ninst endi",
         "* a\ndoif va00 eq 1\nelif va00 eq 2\n  * b\nelse\n  * c\n  inst\nendi"},
        {"stop * a\n     * b\n* c\ninst", "* a\n* b\nstop\n* c\ninst"},
        {"inst *# no directive", "inst\n*# no directive"},
        {"setv va00 *# none\n1 inst", "setv va00 1\n*# none\ninst"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Reformat(c.text), c.expected) << c.text;
}

TEST(CaosFormatter, Blocks) {
    // A closer ends a block only if it fits the innermost one: ever within reps is indented like a
    // plain statement, and an endi without doif changes no depth. A script header or endm returns
    // to the margin even with a doif still open. Block words used as labels or arguments, as in
    // gsub loop or dde: scrp, open nothing.
    const Case cases[] = {
        {"dde: scrp 2 13 12 1\ninst", "dde: scrp 2 13 12 1\ninst"},
        {"scrp 1 2 3 4 econ ownr inst next endm", "scrp 1 2 3 4\n  econ ownr\n    inst\n  next\nendm"},
        {"loop reps 2 ever repe endi", "loop\n  reps 2\n    ever\n  repe\n  endi"},
        {"DOIF va00 eq 1 ELIF va00 eq 2 inst ENDI", "DOIF va00 eq 1\nELIF va00 eq 2\n  inst\nENDI"},
        {"scrp 1 2 3 4 doif va00 eq 1 inst endm scrp 5 6 7 8 inst endm doif va00 eq 1 iscr inst",
         "scrp 1 2 3 4\n  doif va00 eq 1\n    inst\nendm\nscrp 5 6 7 8\n  inst\nendm\ndoif va00 eq "
         "1\niscr\ninst"},
        {"gsub loop inst subr reps inst retn inst", "gsub loop\ninst\nsubr reps\n  inst\nretn\ninst"},
        {"outs \"loop it\" anim [loop] inst", "outs \"loop it\"\nanim [loop]\ninst"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Reformat(c.text), c.expected) << c.text;
}

TEST(CaosFormatter, BlankLinesStayWhereTheyAreWanted) {
    // With blank lines dropped, setv finds its value 1 across the gap and becomes whole. With
    // blank lines kept, the gap stays and 1 has to remain on its own line. The empty lines inside
    // the string survive both ways, and CRLF becomes LF.
    const std::string text = "\nsetv va00\n\n \n1 inst\r\n\r\n* a\n\n\nouts \"b\n\n\n  c\"\n\n";
    EXPECT_EQ(Reformat(text), "setv va00 1\ninst\n* a\nouts \"b\n\n\n  c\"");
    EXPECT_EQ(Reformat(text, true), "\nsetv va00\n\n\n1\ninst\n\n* a\n\n\nouts \"b\n\n\n  c\"\n\n");
}

TEST(CaosFormatter, WholeScripts) {
    const CAOSSyntax syntax = SmallSyntax();
    // A header in the text gives way to the one asked for, here 9 9 9 9 to 1 2 3 4, and a comment
    // above it ends up below the new one. A missing endm is added, while an existing one is kept
    // in its own spelling.
    const Case cases[] = {
        {"", "scrp 1 2 3 4\nendm"},
        {"loop,inst,ever", "scrp 1 2 3 4\n  loop\n    inst\n  ever\nendm"},
        {"* a\nscrp 9 9 9 9\ninst EndM", "scrp 1 2 3 4\n* a\n  inst\nEndM"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(FormatScript(c.text, syntax), c.expected) << c.text;
    // With -1 for the four numbers, neither header nor endm is put around the code.
    EXPECT_EQ(CAOSFormatter::FormatScript("loop ever", syntax, -1, -1, -1, -1, 4, true, true), "loop\never");
}

TEST(CaosFormatter, WithoutADictionaryLinesAreOnlyIndented) {
    // Without words, arguments cannot be counted, so setv va00 1 inst stays on one line. The block
    // words loop and ever still set the indent, although no dictionary was loaded.
    const CAOSSyntax none;
    EXPECT_EQ(CAOSFormatter::Reformat("loop\n\nsetv va00 1 inst * a\never\n", none, 1, true, false, true),
              "loop\n\n\tsetv va00 1 inst * a\never\n");
    // The old header is replaced here too, and the endm behind the comma is noticed, so that no
    // second one is added.
    EXPECT_EQ(FormatScript("scrp 9 9 9 9,setv va00 1,endm", none), "scrp 1 2 3 4\n  setv va00 1,endm");
}

TEST(CaosFormatter, ASecondPassChangesNothingAndNoTokenIsLost) {
    const std::vector<std::string> pieces = {
        " ",  "\n",   "\r\n", ",",    "\t",   "\"",   "'",    "[",    "]",        "{",    "}",    "*",
        "\\", "doif", "endi", "else", "loop", "ever", "scrp", "endm", "new:",     "simp", "setv", "va00",
        "1",  "-2.5", "=",    "<>",   "and",  "eq",   "game", "outs", "\xc3\xa9", "dde:", "getb", "%101"};
    // The fixed seed gives the same texts on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int run = 0; run < 20000; ++run) {
        std::string text;
        for (auto count = random() % 30; count > 0; --count) {
            text += pieces[random() % pieces.size()];
            // About two in three pieces get no blank behind them, so that words, quotes and
            // numbers also run together.
            if (random() % 3 == 0) text += ' ';
        }
        for (const bool keepBlankLines : {false, true}) {
            const std::string once = Reformat(text, keepBlankLines);
            ASSERT_EQ(Reformat(once, keepBlankLines), once) << text;
            ASSERT_EQ(Tokens(once), Tokens(text)) << text;
        }
    }
}

TEST(CaosFormatter, DeepNestingStaysSmall) {
    std::string text;
    for (int i = 0; i < 100000; ++i)
        text += i % 2 ? "loop " : "setv va00 rand ";
    // 50,000 open loops that each added two columns would give billions of blanks, so the indent
    // has to stop growing at some depth.
    EXPECT_LT(Reformat(text).size(), 50'000'000u);
}

TEST(CaosFormatter, CommentsAreCutFromALine) {
    // The blanks before a comment go with it, but a line without one keeps the blank at its end.
    // Stars in strings, brackets and character literals start no comment, not even behind an
    // escaped quote.
    const Case cases[] = {
        {"  inst  * a", "  inst"},
        {"  inst ", "  inst "},
        {R"(outs "a * \" *" [*] '*' * b)", R"(outs "a * \" *" [*] '*')"},
        {"* a", ""},
    };
    for (const Case& c : cases)
        EXPECT_EQ(StripCaosComment(c.text), c.expected) << c.text;
}

TEST(CaosFormatter, SingleLine) {
    // Lines are joined with commas, and comments, empty lines and a header at the start fall away.
    // An endm goes only at the very end, so the one in endm inst stays. A line end within a string
    // turns into a blank: a, that blank and the indent of the next line give two blanks before *
    // b.
    const Case cases[] = {
        {"", ""},
        {"* a\n\n  * b", ""},
        {"scrp 2 21 3 9\n  setv va00 1 * a\n* b\nendm\n", "setv va00 1"},
        {"SCRP 2 21 3 9 setv va00 1 ENDM", "setv va00 1"},
        {"scrp 2 21 3 9,setv va00 1,endm", "setv va00 1"},
        {"scrp 2 21 3 9\nendm", ""},
        {",wait 2", "wait 2"},
        {"scrpx\n  inst  outs \"a * b\"\nendm inst", "scrpx,inst  outs \"a * b\",endm inst"},
        {"inst\nscrp 2 21 3 9\nendm", "inst,scrp 2 21 3 9"},
        {"outs \"a\n * b\"\r\ninst", "outs \"a  * b\",inst"},
    };
    for (const Case& c : cases) {
        const wxString line = CAOSFormatter::ToSingleLine(c.text);
        EXPECT_EQ(line, c.expected) << c.text;
        // An empty script gives a bare endm, without a comma before it.
        EXPECT_EQ(CAOSFormatter::ToSingleLineWithEndm(c.text), line.empty() ? "endm" : line + ",endm");
    }
    // JoinCodeLines puts blanks instead of commas between the lines, and its flag decides whether
    // header and endm are taken off.
    const wxString script = "scrp 1 2 3 4\n inst * a\n outv 1\nendm";
    EXPECT_EQ(CAOSFormatter::JoinCodeLines(script, true), "inst outv 1");
    EXPECT_EQ(CAOSFormatter::JoinCodeLines(script, false), "scrp 1 2 3 4 inst outv 1 endm");
}
