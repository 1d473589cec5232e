#include "caos/CAOSChecker.h"

#include "caos/CAOSSyntax.h"
#include "support/SmallSyntax.h"

namespace {

using Findings = std::vector<std::string>;

// Every finding as "line:column+length message".
Findings Describe(const std::vector<CAOSDiagnostic>& diagnostics) {
    Findings findings;
    for (const CAOSDiagnostic& finding : diagnostics) {
        findings.push_back(std::to_string(finding.line) + ":" + std::to_string(finding.column) + "+" +
                           std::to_string(finding.length) + " " + finding.message);
    }
    return findings;
}

struct Case {
    GameVersion game;
    std::string text;
    Findings expected = {};
};

void ExpectFindings(const std::vector<Case>& cases) {
    const CAOSSyntax syntax = SmallSyntax();
    for (const Case& c : cases) {
        EXPECT_EQ(Describe(CAOSChecker(syntax, c.game).Check(c.text)), c.expected) << c.text;
    }
}

bool UsesEdition(const CAOSSyntax& syntax, const std::string& text) {
    CAOSChecker checker(syntax, GameVersion::C3);
    checker.Check(text);
    return checker.usesEditionCommand;
}

std::string Repeat(const std::string& text, int count) {
    std::string result;
    for (int i = 0; i < count; ++i)
        result += text;
    return result;
}

constexpr auto C1 = GameVersion::C1;
constexpr auto C2 = GameVersion::C2;
constexpr auto C3 = GameVersion::C3;

} // namespace

TEST(CaosChecker, Blocks) {
    ExpectFindings({
        {C3, ""},
        {C3, " ,\n* outv\r\n"},
        {C3, "scrp 1 2 3 4 DOIF va00 eq 1 outv 1 Endi endm"},
        {C3, "    SCRP 1 2 3 4", {"1:1+4 'endm' expected for 'scrp', got end-of-source"}},
        {C3, "loop", {"1:1+4 'untl' or 'ever' expected for 'loop', got end-of-source"}},
        {C3,
         "\nreps 2\n\n\nloop",
         {"2:1+4 'repe' expected for 'reps', got end-of-source",
          "5:1+4 'untl' or 'ever' expected for 'loop', got end-of-source"}},
        {C3, "outv 1\n  endi", {"2:1+4 No matching 'doif' for 'endi'"}},
        {C3, "ENDM"},
        {C3, "endm endm", {"1:1+4 No matching 'scrp' for 'endm'"}},
        {C3, "rscr kill ownr endm scrp 1 2 3 4 endm"},
        {C3,
         "doif va00 eq 1 repe",
         {"1:1+4 'endi' expected for 'doif' (line 1), got 'repe'",
          "1:1+4 'endi' expected for 'doif', got end-of-source"}},
        {C3,
         "doif va00 eq 1 else else endi",
         {"1:1+4 'endi' expected for 'else' (line 1), got 'else'",
          "1:1+4 'endi' expected for 'else', got end-of-source"}},
        {C3, "doif va00 eq 1 elif va00 eq 2 else endi"},
        {C3, "loop outv 1 ever loop outv 1 untl va00 eq 1"},
        {C3, "enum 1 2 3 next econ ownr next escn 1 2 3 nscn"},
        {C3,
         "escn 1 2 3\nnext\nnscn",
         {"2:1+4 'nscn' expected for 'escn' (line 1), got 'next'"}},
        {C3,
         "doif va00 eq 1 scrp 1 2 3 4 endm endi",
         {"1:16+4 'scrp' cannot be nested inside other blocks"}},
        {C3, "loop iscr rscr ever",
         {"1:6+4 'iscr' cannot be nested inside other blocks", "1:11+4 'rscr' cannot be nested inside other blocks"}},
        {C2, "iscr endm iscr endm", {"1:11+4 Only one install script allowed"}},
        {C2, "rscr endm rscr endm", {"1:11+4 Only one remove script allowed"}},
        {C1, "iscr endm iscr endm rscr rscr"},
    });
}

TEST(CaosChecker, ReturnInsideACondition) {
    const std::string text = "subr lbl doif va00 eq 1 doif va00 eq 1 retn endi endi retn";
    ExpectFindings({
        {C2, text},
        {C2, "subr lbl reps 2 doif va00 eq 1 retn endi repe retn",
         {"1:1+4 'endi' expected for 'doif' (line 1), got 'retn'"}},
        {C3, text, {"1:1+4 'endi' expected for 'doif' (line 1), got 'retn'"}},
    });
}

TEST(CaosChecker, Statements) {
    const std::string noCommand = " is not a command. It produces a value and can only appear inside an expression.";
    ExpectFindings({
        {C3, "12 outv 3 bogus", {"1:1+2 Command expected, got '12'", "1:11+5 Unknown command 'bogus'"}},
        {C3, "bogus 1 2 outv", {"1:1+5 Unknown command 'bogus'",
          "1:1+0 Expected a numeric value for 'outv' before the end of the script."}},
        {C3, "\"a\" eq\nEq", {"1:1+3 Command expected, got '\"a\"'", "2:1+2 Command expected, got 'Eq'"}},
        {C3, "Ownr va00\noutv 1", {"1:1+4 'Ownr'" + noCommand}},
        {C3, "clas 1", {"1:1+4 'clas'" + noCommand + " It must be the target of a setter such as 'setv clas ...'."}},
        {C3, "reps", {"1:1+4 'repe' expected for 'reps', got end-of-source"}},
        {C3, "reps stop repe", {"1:1+4 Integer rvalue expected after 'reps'"}},
        {C3, "gsub", {"1:1+4 Label expected after 'gsub'"}},
        {C3, "GOTO * there\n here subr 5 retn", {"2:7+4 Label expected after 'subr'"}},
        {C3, "new: simp 1 2 3 \"a\" 1 2 3 NEW:\n* a\nSIMP 1 2 3 [a] 1 2 3 new:simp 1 2 3 \"a\" 1 2 3"},
        {C3, "dde: getb cnam"},
        {C3, "dde: getb 5", {"1:6+4 Expected subcommand after 'dde: getb'", "1:11+1 Command expected, got '5'"}},
        {C3, "NEW: BOGUS 1", {"1:6+5 Unknown command 'NEW: BOGUS'"}},
        {C3, "new:", {"1:1+4 Expected subcommand after 'new:'"}},
    });
}
