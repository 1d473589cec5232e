/*
 * Feeds short scripts to the checker and compares its findings, as text, with the expected ones.
 * Describe gives a finding as line:column+length and message, and the comparison is exact, so
 * number, order, place and wording all count. Tables of cases go through ExpectFindings with a
 * small syntax, while other tests add entries to that syntax to reach one rule. The cases also pin
 * where the checker picks up again behind a mistake.
 */
#include "caos/CAOSChecker.h"

#include <random>

#include "caos/CAOSSyntax.h"
#include "caos/Findings.h"
#include "support/SmallSyntax.h"

namespace {

constexpr auto C1 = GameVersion::C1;
constexpr auto C2 = GameVersion::C2;
constexpr auto C3 = GameVersion::C3;

struct Case {
    GameVersion game;
    std::string text;
    Findings expected = {};
};

// Each case gets a checker of its own, so nothing carries over from one text to the next.
void ExpectFindings(const std::vector<Case>& cases) {
    const CAOSSyntax syntax = SmallSyntax();
    for (const Case& c : cases) {
        EXPECT_EQ(Describe(CAOSChecker(syntax, c.game).Check(c.text)), c.expected) << c.text;
    }
}

std::string Repeat(const std::string& text, int count) {
    std::string result;
    for (int i = 0; i < count; ++i)
        result += text;
    return result;
}

} // namespace

// A wrong closing word is reported where it stands, an opening word without its end at its own
// place once the text is over. In "doif va00 eq 1 repe" the repe at column 16 comes first, then
// the doif at column 1, which repe did not close. An endm differs: it ends its scrp together with
// the blocks still open in it, so a missing endi gives one finding. A second iscr or rscr is a
// mistake in C2 but passes in C1.
TEST(CaosChecker, Blocks) {
    ExpectFindings({
        {C3, ""},
        {C3, " ,\n* outv\r\n"},
        {C3, "scrp 1 2 3 4 DOIF va00 eq 1 outv 1 Endi endm"},
        {C3, "    SCRP 1 2 3 4", {"1:5+4 'endm' expected for 'scrp', got end-of-source"}},
        {C3, "loop", {"1:1+4 'untl' or 'ever' expected for 'loop', got end-of-source"}},
        {C3,
         "\nreps 2\n\n\nloop",
         {"2:1+4 'repe' expected for 'reps', got end-of-source",
          "5:1+4 'untl' or 'ever' expected for 'loop', got end-of-source"}},
        {C3, "outv 1\n  endi", {"2:3+4 No matching 'doif' for 'endi'"}},
        {C3, "ENDM"},
        {C3, "endm endm", {"1:6+4 No matching 'scrp' for 'endm'"}},
        {C3, "rscr kill ownr endm scrp 1 2 3 4 endm outv 1 endm outv 2"},
        {C3,
         "doif va00 eq 1 repe",
         {"1:16+4 'endi' expected for 'doif' (line 1), got 'repe'",
          "1:1+4 'endi' expected for 'doif', got end-of-source"}},
        {C3,
         "doif va00 eq 1 else else endi",
         {"1:21+4 'endi' expected for 'else' (line 1), got 'else'",
          "1:16+4 'endi' expected for 'else', got end-of-source"}},
        {C3, "doif va00 eq 1 elif va00 eq 2 else endi"},
        // One missing word is one mistake, in the last script as in the others.
        {C3,
         "scrp 1 2 3 4 doif va00 eq 1 endm\nscrp 1 2 3 4 doif va00 eq 1 endm",
         {"1:29+4 'endi' expected for 'doif' (line 1), got 'endm'",
          "2:29+4 'endi' expected for 'doif' (line 2), got 'endm'"}},
        {C3, "loop outv 1 ever loop outv 1 untl va00 eq 1"},
        {C3, "enum 1 2 3 next econ ownr next escn 1 2 3 nscn"},
        {C3, "escn 1 2 3\nnext\nnscn", {"2:1+4 'nscn' expected for 'escn' (line 1), got 'next'"}},
        {C3, "doif va00 eq 1 scrp 1 2 3 4 endm endi", {"1:16+4 'scrp' cannot be nested inside other blocks"}},
        {C3,
         "loop iscr rscr ever endm endi",
         {"1:6+4 'iscr' cannot be nested inside other blocks", "1:26+4 No matching 'doif' for 'endi'"}},
        // A block that is not finished yet is one mistake, and the scripts behind it have none.
        {C3,
         "scrp 1 2 3 4\ndoif va00 eq 1\nendm\nscrp 1 2 3 5\nendm\nrscr\nendm",
         {"3:1+4 'endi' expected for 'doif' (line 2), got 'endm'"}},
        {C3,
         "scrp 1 2 3 4\ndoif va00 eq 1\nscrp 1 2 3 5\nendm\nscrp 1 2 3 6\nendm",
         {"3:1+4 'scrp' cannot be nested inside other blocks"}},
        {C3,
         "loop\nendm\never\nloop\nscrp 1 2 3 4\nendm",
         {"2:1+4 'untl' or 'ever' expected for 'loop' (line 1), got 'endm'",
          "5:1+4 'scrp' cannot be nested inside other blocks"}},
        {C3, "scrp 1 2 3 4\ngsub\nendm\nscrp 1 2 3 5\nendm", {"2:1+4 Label expected after 'gsub'"}},
        {C3, "gsub\nscrp 1 2 3 5\nendm gsub rscr", {"1:1+4 Label expected after 'gsub'"}},
        {C2, "iscr endm iscr endm", {"1:11+4 Only one install script allowed"}},
        {C2, "rscr endm rscr endm", {"1:11+4 Only one remove script allowed"}},
        {C1, "iscr endm iscr endm rscr rscr"},
    });
}

// A string may run over lines, so an open one swallows text up to the next mark or the end, yet
// the finding covers just its first line. An escaped mark does not close it. In the case with
// stop, the string takes in the line break, outs and the second mark; stop is then a command, and
// the last mark at 2:11 is left over. The report still points to 1:6, where the trouble began.
TEST(CaosChecker, LiteralsThatAreNeverClosed) {
    ExpectFindings({
        {C3, "outv 1\nouts \"one\noutv 2\n", {"2:6+4 Unterminated quoted string"}},
        {C3, "outs \"one\\\"", {"1:6+6 Unterminated quoted string"}},
        {C3, "outs \"one\ntwo\""},
        // The next string's mark has closed it.
        {C3,
         "outs \"one\nouts \"stop\"",
         {"1:6+4 Unterminated quoted string", "2:11+1 Command expected, got '\"'"}},
        {C3, "anim [1 2\noutv 1", {"1:6+4 ']' expected for '[', got end-of-source"}},
        {C3, "anim [1 2]"},
    });
}

// C2 allows retn inside nested doif blocks, but not with a reps around them; C3 wants the blocks
// closed first. The finding names the innermost open block and leaves it open, so the endi and
// repe that follow still find their partners.
TEST(CaosChecker, ReturnInsideACondition) {
    const std::string text = "subr lbl doif va00 eq 1 doif va00 eq 1 retn endi endi retn";
    ExpectFindings({
        {C2, text},
        {C2,
         "subr lbl reps 2 doif va00 eq 1 retn endi repe retn",
         {"1:32+4 'endi' expected for 'doif' (line 1), got 'retn'"}},
        {C3, text, {"1:40+4 'endi' expected for 'doif' (line 1), got 'retn'"}},
    });
}

TEST(CaosChecker, Statements) {
    const std::string noCommand =
        " is not a command. It produces a value and can only appear inside an expression.";
    ExpectFindings({
        {C3, "\u201cx\u201d", {"1:1+3 Command expected, got '\u201c'"}},
        {C3, "snde \u201cx\u201d", {"1:6+3 String expected for 'snde', got '\u201c'"}},
        {C3, "12 outv 3 bogus", {"1:1+2 Command expected, got '12'", "1:11+5 Unknown command 'bogus'"}},
        {C3,
         "bogus 1 2 outv",
         {"1:1+5 Unknown command 'bogus'",
          "1:1+0 Expected a numeric value for 'outv' before the end of the script."}},
        {C3, "\"a\" eq\nEq", {"1:1+3 Command expected, got '\"a\"'", "2:1+2 Command expected, got 'Eq'"}},
        {C3, "Ownr va00\noutv 1", {"1:1+4 'Ownr'" + noCommand}},
        {C3,
         "clas 1",
         {"1:1+4 'clas'" + noCommand + " It must be the target of a setter such as 'setv clas ...'."}},
        {C3,
         "reps",
         {"1:1+4 Integer rvalue expected after 'reps'",
          "1:1+4 'repe' expected for 'reps', got end-of-source"}},
        {C3, "reps stop repe", {"1:1+4 Integer rvalue expected after 'reps'"}},
        {C3, "gsub", {"1:1+4 Label expected after 'gsub'"}},
        {C3, "GOTO * there\n here subr 5 retn", {"2:7+4 Label expected after 'subr'"}},
        {C3, "new: simp 1 2 3 \"a\" 1 2 3 NEW:\n* a\nSIMP 1 2 3 [a] 1 2 3 new:simp 1 2 3 \"a\" 1 2 3"},
        {C3, "dde: getb cnam"},
        {C3,
         "dde: getb 5",
         {"1:6+4 Expected subcommand after 'dde: getb'", "1:11+1 Command expected, got '5'"}},
        {C3, "NEW: BOGUS 1", {"1:6+5 Unknown command 'NEW: BOGUS'"}},
        {C3, "new:", {"1:1+4 Expected subcommand after 'new:'"}},
    });
}

// A rejected argument is used up by its message, so the bogus behind OUTV is not reported again as
// an unknown command. The open string before endm gives two findings at 1:6: the wrong type with
// all 7 characters, line break included, and the missing mark with the 2 on the first line.
TEST(CaosChecker, Arguments) {
    ExpectFindings({
        {C3, "setv va00\n* a\n5 setv clas rand 1 2 seta va01 12 targ agnt 5"},
        {C3, "outs \"a\" outs [a] outs 5 outs vtos 1 outs name \"a\" sets game \"a\" [b] anim [1 2]"},
        {C3, "setv va00 targ outv abso abso -1"},
        {C3, "setv va00", {"1:1+0 Expected a numeric value for 'setv' before the end of the script."}},
        {C3, "outv \"a\" 5", {"1:6+3 Expected a numeric value for 'outv', got '\"a\"'."}},
        {C3, "OUTV\n\nbogus outv 1", {"3:1+5 Expected a numeric value for 'OUTV', got 'bogus'."}},
        {C3, "outv stop", {"1:6+4 Expected a numeric value for 'outv', got 'stop'."}},
        {C3, "anim \"1\"", {"1:6+3 Byte string expected for 'anim', got '\"1\"'"}},
        {C3,
         "anim \"1\nendm",
         {"1:6+7 Byte string expected for 'anim', got '\"1...'", "1:6+2 Unterminated quoted string"}},
        {C3, "outs", {"1:1+0 String expected for 'outs', got end-of-source"}},
        {C3, "setv rand 1", {"1:6+4 Variable expected for 'setv', got 'rand'"}},
        {C3, "targ (", {"1:6+1 Agent rvalue expected for 'targ', got '('"}},
        {C3, "outs name stop", {"1:11+4 Value expected for 'name', got 'stop'"}},
        {C3, "outv prt:", {"1:6+4 Expected subcommand after 'prt:'"}},
        {C3, "outv PRT:\nitot outv Prt: bogus", {"2:16+5 Unknown command 'Prt: bogus'"}},
        // The outer command goes on behind the mistake.
        {C3,
         "outv rand ( 1\n5",
         {"1:11+1 Expected a numeric value for 'rand', got '('.", "2:1+1 Command expected, got '5'"}},
    });
}

TEST(CaosChecker, ConstantsOfTheOlderGames) {
    CAOSSyntax syntax = SmallSyntax();
    // tokn takes two arguments. In the older games a constant may begin with a digit or hold signs
    // such as - and !, and a label may begin with a digit too, as 1st_ does.
    syntax.AddEntry({.name = "tokn", .argumentTypes = "I*7S", .kind = CAOSSyntaxKind::Command});
    const auto check = [&](GameVersion game, const char* text) {
        return Describe(CAOSChecker(syntax, game).Check(text));
    };
    EXPECT_EQ(check(C1, "tokn 4tst ball"), Findings{});
    EXPECT_EQ(check(C1, "tokn b-ll !2.5"), Findings{});
    EXPECT_EQ(check(C1, "tokn 4 tst"), Findings{});
    EXPECT_EQ(check(C1, "tokn 4tests"), Findings{});
    EXPECT_EQ(check(C2, "gsub 1st_ subr 1st_ retn"), Findings{});
    EXPECT_EQ(check(C3, "tokn 4tst"), Findings{});
    EXPECT_EQ(check(C1, "tokn 4tst [a]"), Findings{"1:11+3 Constant token expected for 'tokn', got '[a]'"});
}

TEST(CaosChecker, Conditions) {
    const std::string noValue = " Value expected in condition";
    const std::string noOperator = " Condition operator expected";
    const std::string noCondition = " Expected condition after logical operator";
    ExpectFindings({
        {C3, "doif 1 <> 2 OR \"a\" EQ [b] and va00 = { 1 } endi"},
        {C3, "doif 1 2 endi", {"1:8+1" + noOperator + ", got '2'"}},
        {C3, "loop untl", {"0:1+0" + noValue + ", got end-of-source"}},
        {C3, "loop untl va00", {"0:1+0" + noOperator + ", got end-of-source"}},
        {C3, "loop untl va00 eq", {"0:1+0" + noValue + ", got end-of-source"}},
        {C3, "loop untl 1 eq 1 and", {"0:1+0" + noValue + ", got end-of-source", "0:0+0" + noCondition}},
        {C3, "loop untl 1 eq 1 or ( 1", {"1:21+1" + noValue + ", got '('", "1:21+1" + noCondition}},
    });

    // The operator is an argument of its own, and more comparisons may follow.
    CAOSSyntax syntax = SmallSyntax();
    syntax.AddEntry({.name = "test", .argumentTypes = "dcd", .kind = CAOSSyntaxKind::Command});
    // The first operator is checked as an argument and its message names test; later ones belong
    // to the chain and have shorter messages. In the fourth chain the 4 stands at column 18, where
    // an operator is due.
    const std::pair<const char*, Findings> chains[] = {
        {"test 1 eq 2 or 3 < 4 AND \"a\" ne 5 stop", {}},
        {"test 1 2", {"1:8+1" + noOperator + " for 'test', got '2'"}},
        {"test 1 eq 2 or", {"0:0+0" + noValue}},
        {"test 1 eq 2 or 3 4 stop", {"1:18+1" + noOperator + " in chained condition"}},
        {"test 1 eq 2 or 3 eq ) stop", {"1:21+1" + noValue}},
    };
    for (const auto& [text, expected] : chains)
        EXPECT_EQ(Describe(CAOSChecker(syntax, C2).Check(text)), expected) << text;
}

// Blanks or commas separate the elements, and comments may stand among them. The stray ) is not
// consumed, so each level trips over it in turn: inner list, outer list and name all report 1:15.
TEST(CaosChecker, ListLiterals) {
    const std::string noElement = " Value or '}' expected in list literal";
    ExpectFindings({
        {C3, "outs name {} outs name {1, \"a\", [b], {2}\n* c\n va00}"},
        {C3,
         "outs name { 1 2",
         {"0:0+0 '}' expected to close list literal", "1:1+0 Value expected for 'name', got end-of-source"}},
        {C3,
         "outs name { { ) } }",
         {"1:15+1" + noElement, "1:15+1" + noElement, "1:15+1 Value expected for 'name', got ')'"}},
    });
}

// 511 levels pass, 512 do not. "mark " takes 5 columns, so brace number 512 stands at 517. The
// 1024 braces end at 1029, and bogus behind the blank is still found at 1031, so a refused list is
// skipped as a whole.
TEST(CaosChecker, NestingHasALimit) {
    const auto functions = [](int count) { return "outv " + Repeat("abso ", count) + "1\nstop"; };
    const auto lists = [](int count) { return "mark " + Repeat("{", count) + Repeat("}", count) + " bogus"; };
    CAOSSyntax syntax = SmallSyntax();
    syntax.AddEntry({.name = "mark", .argumentTypes = "m", .kind = CAOSSyntaxKind::Command});
    const auto check = [&](const std::string& text) { return Describe(CAOSChecker(syntax, C3).Check(text)); };

    EXPECT_EQ(check(functions(511)), Findings{});
    EXPECT_EQ(check(functions(512)), Findings{"1:1+0 Expression nesting too deep"});
    const std::string unknown = " Unknown command 'bogus'";
    EXPECT_EQ(check(lists(511)), Findings{"1:1029+5" + unknown});
    EXPECT_EQ(check(lists(512)), (Findings{"1:517+1 List literal nesting too deep", "1:1031+5" + unknown}));
}

// editionFeature holds the first use of an edition entry, a list literal or a long sound name,
// spelled as in the text. Check has to empty it, since one checker serves all the texts here.
TEST(CaosChecker, NotesWhatOnlyTheEditionKnows) {
    CAOSSyntax syntax = SmallSyntax();
    using enum CAOSSyntaxKind;
    syntax.AddEntry({.name = "newc", .kind = Command, .isEditionCommand = true});
    syntax.AddEntry({.name = "newf", .kind = RValue, .isEditionCommand = true});
    syntax.AddEntry({.name = "newv", .kind = Variable, .isEditionCommand = true});
    syntax.AddEntry({.name = "new: edit", .kind = Command, .isEditionCommand = true});
    syntax.AddEntry({.name = "elst", .kind = Flow, .isEditionCommand = true});

    CAOSChecker checker(syntax, C3);
    const auto isEdition = [&](const char* text) {
        checker.Check(text);
        return !checker.editionFeature.empty();
    };
    for (const char* text : {"newc", "outv newf", "new: edit", "elst next", "outs name {}", "SNDE \"abcde\""})
        EXPECT_TRUE(isEdition(text)) << text;
    // A name for snde counts from five characters on, and an escaped one counts once, so ab\de has
    // four. newv is an edition entry too, but a variable does not count.
    for (const char* text : {"stop", "outv newv", "snde \"abcd\"", "snde \"ab\\de\"", "outs \"abcde\""})
        EXPECT_FALSE(isEdition(text)) << text;
    isEdition("stop New: edit snde \"abcde\"");
    EXPECT_EQ(checker.editionFeature, "New: edit");
    isEdition("SNDE \"abcde\" newc");
    EXPECT_EQ(checker.editionFeature, "SNDE \"abcde\"");

    // With this version, list literals and long names count only if syntaxFeatures lists them. The
    // checker notices the change because it refers to syntax instead of copying it, so syntax must
    // outlive it.
    syntax.editionVersion = 3;
    EXPECT_FALSE(isEdition("snde \"abcde\" outs name {}"));
    syntax.syntaxFeatures = {"longsoundname", "listliteral"};
    EXPECT_TRUE(isEdition("snde \"abcde\""));
    EXPECT_TRUE(isEdition("outs name {}"));
}

// Nothing is compared here; what matters is that each check returns in good time. At 100,000
// repeats, work growing with the square of the length would take some ten billion steps, and the
// nesting goes far beyond 512.
TEST(CaosChecker, AnyTextEndsSoon) {
    const CAOSSyntax syntax = SmallSyntax();
    std::vector<std::string> texts;
    for (const char* word : {"abso ", "name ", "{", "doif va00 eq 1 retn ", "subr a doif 1 eq 1 retn ",
                             "new: ", "dde: getb ", "loop ", "rand ", "outv rand 1\n", "setv ", "1 eq 1 and ",
                             "name {", "elif ", "\"", "[", "'", "outs \"\n"})
        texts.push_back(Repeat(word, 100'000));
    for (const std::string& text : texts) {
        for (const GameVersion game : {C1, C2, C3})
            CAOSChecker(syntax, game).Check(text);
    }

    // Words and signs in any order.
    using namespace std::string_literals;
    // The s suffix keeps the NUL as a string of length 1; a plain "\0" would become an empty one.
    std::vector<std::string> pieces{"\"", "[", "]", "{", "}",  "'", "*",   "\n",  "\r",
                                    "\\", "5", "-", ".", "%1", "<", "\0"s, "\xff"};
    for (const auto& [name, entry] : syntax.entries)
        pieces.push_back(name);
    // The generator starts from its default seed, so each run builds the same texts and a failure
    // can be repeated.
    std::minstd_rand random;
    for (int round = 0; round < 2'000; ++round) {
        std::string text;
        for (int i = 0; i < 40; ++i)
            text += pieces[random() % pieces.size()] + (random() % 4 ? " " : "");
        for (const GameVersion game : {C1, C2, C3})
            CAOSChecker(syntax, game).Check(text);
    }
}
