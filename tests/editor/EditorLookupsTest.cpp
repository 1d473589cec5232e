/*
 * Checks the functions that find out what a place in a script means: which command a number is an
 * argument of, whether it has a value worth decoding, and which classifier a command names.
 * MarkedView loads a text, remembers where its bar was and styles it, and the lookup then gets the
 * control, that position and the syntax of the game. Results are turned into short strings to
 * compare with the tables.
 */
#include "editor/EditorLookups.h"

#include <wx/frame.h>
#include <wx/stc/stc.h>

#include "app/ThemeColors.h"
#include "caos/CAOSLexer.h"
#include "caos/CodeTheme.h"
#include "support/ShippedGame.h"
#include "window/CodeText.h"

namespace {

using enum GameVersion;

const CAOSSyntax& ShippedSyntax(GameVersion game) {
    return ShippedGame::Of(game).syntax;
}

// A code view whose text has a '|' before the character that a test asks about.
class MarkedView : public wxFrame {
public:
    MarkedView(GameVersion game, std::string text)
        : wxFrame(nullptr, wxID_ANY, "Code"), control(*new wxStyledTextCtrl(this)) {
        // Ties the lexer to the syntax of the game, so it has to come before the styling below.
        ApplyEditorTheme(lexer, &control, &ShippedSyntax(game), ThemeColors(0));
        // The text needs a bar: the position is taken before the bar is removed, so it then
        // belongs to the character that followed it.
        position = static_cast<int>(text.find('|'));
        text.erase(position, 1);
        SetCodeText(control, wxString::FromUTF8(text));
        // Styles the whole text at once, because this view is never painted.
        lexer.Style(&control, control.GetLength());
    }

    CAOSLexer lexer;
    wxStyledTextCtrl& control;
    int position;
};

// An argument place without a command means that nothing was found, and becomes an empty string.
std::string Describe(const ArgumentPlace& place) {
    return place.command.empty() ? "" : place.command + ' ' + std::to_string(place.argument);
}

} // namespace

TEST(EditorLookups, FindsTheArgumentThatANumberIs) {
    // Arguments count from 0. The statement is the command that begins the instruction, and the
    // function is the word nearest to the number that yields a value. In "setv va00 rand 1 5" the
    // 5 is argument 1 of both. A word without arguments counts too, as "va00 0" in the first case.
    // A compared number comes after the function's own arguments: in "chem 5 gt 100", 5 is
    // argument 0 and 100 is argument 1.
    const struct {
        GameVersion game;
        const char* text;
        const char* statement;
        const char* function;
    } cases[] = {
        {C3, "inst setv va00 |5", "setv 1", "va00 0"},
        {C3, "attr |198", "attr 0", ""},
        {C3, "bhvr 1\nattr |198", "attr 0", ""},
        {C3, "setv va00 rand 1 |5", "setv 1", "rand 1"},
        {C3, "setv va00 rand va01 |5", "setv 1", "rand 1"},
        {C3, "urge writ agnt 5 |12 1.0 3 1.0", "urge writ 1", "agnt 1"},
        {C3, "NEW: SIMP 2 15 1000 \"plant\" |5 10 0", "new: simp 4", ""},
        {C3, "doif cage eq |3", "doif 0", "cage 0"},
        {C3, "doif va00 gt 1 and cage <> |3", "doif 0", "cage 0"},
        {C3, "doif chem 5 gt |100", "doif 0", "chem 1"},
        {C3, "doif chem |5 gt 100", "doif 0", "chem 0"},
        {C3, "setv va00 prt: from |2", "setv 1", "prt: from 0"},
        {C3, "hello |5", "", ""},
        {C3, "* 1\n|5", "", ""},
        {C2, "stm# writ norn |12", "stm# writ 1", "norn 0"},
        {C2, "dde: gids gnus 2 |13", "dde: gids gnus 1", ""},
        {C2, "inst,dde: putv |5", "dde: putv 0", ""},
    };
    for (const auto& c : cases) {
        MarkedView view(c.game, c.text);
        const ArgumentOwner owner = FindArgumentOwner(view.control, view.position, ShippedSyntax(c.game));
        EXPECT_EQ(Describe(owner.statement), c.statement) << c.text;
        EXPECT_EQ(Describe(owner.function), c.function) << c.text;
    }
}

TEST(EditorLookups, FindsNumbersWithAMeaning) {
    // An empty answer stands for no number to decode: a binary or fractional number, one too large
    // for an integer, a word, or a plain value for a variable. If the function gives a meaning, it
    // is named instead of the statement, as in "setv va00 chem 5".
    const struct {
        GameVersion game;
        const char* text;
        const char* answer;
    } cases[] = {
        {C3, "attr 1|98", "attr 0 = 198"},
        {C3, "setv va00 chem |5", "chem 0 = 5"},
        {C3, "doif cage = |3", "cage 0 = 3"},
        {C3, "urge writ agnt 5 |12 1.0 3 1.0", "urge writ 1 = 12"},
        {C3, "scrp 2 15 1000 |9", "scrp 3 = 9"},
        {C3, "attr %0|101", ""},
        {C3, "attr 1.|5", ""},
        {C3, "attr 9999999999|9", ""},
        {C3, "|attr 198", ""},
        {C3, "setv va00 |5", ""},
        {C1, "setv actv |1", "actv 0 = 1"},
    };
    for (const auto& c : cases) {
        MarkedView view(c.game, c.text);
        const auto number = FindDecodableNumber(view.control, view.position, ShippedSyntax(c.game), c.game);
        const std::string answer =
            number ? Describe({number->command, number->argument}) + " = " + std::to_string(number->value)
                   : "";
        EXPECT_EQ(answer, c.answer) << c.text;
    }
}

TEST(EditorLookups, FindsTheClassifierOfACommand) {
    // The place may be on the command or on one of its three classifier numbers. The 9 after "scrp
    // 2 15 1000" is a further argument and does not count, and neither do two numbers alone,
    // numbers without a fitting command, or the end of the text.
    const struct {
        const char* text;
        bool isFound;
    } cases[] = {
        {"n|ew: simp 2 15 1000 \"plant\" 5 10 0", true},
        {"new: |SIMP\t2 15 1000", true},
        {"new:simp |2 15 1000", true},
        {"new: simp 2 15 10|00", true},
        {"setv va00 totl 2 1|5 1000", true},
        {"scrp 2 |15 1000 9", true},
        {"scrp 2 15 1000 |9", false},
        {"enum |2 15", false},
        {"setv va00 |2 15 1000", false},
        {"* enum 2 |15 1000", false},
        {"enum 2 15 1000|", false},
    };
    for (const auto& c : cases) {
        MarkedView view(C3, c.text);
        const auto classifier = FindClassifierAt(view.control, view.position, ShippedSyntax(C3));
        // Stops the test on a mismatch, so the values below are read only if a classifier was
        // expected and found.
        ASSERT_EQ(classifier.has_value(), c.isFound) << c.text;
        if (!classifier) continue;
        EXPECT_EQ(classifier->family, 2) << c.text;
        EXPECT_EQ(classifier->genus, 15) << c.text;
        EXPECT_EQ(classifier->species, 1000) << c.text;
    }
}

TEST(EditorLookups, ReadsNumbersOneAfterTheOther) {
    std::size_t position = 0;
    const std::string text = ", 12,7 99999999999 -1";
    EXPECT_EQ(ParseNextNumber(text, position), 12);
    // The position moves behind the number just read, so the next call goes on from there. The
    // comma and space before 12 are skipped, and its last digit is at 3.
    EXPECT_EQ(position, 4u);
    EXPECT_EQ(ParseNextNumber(text, position), 7);
    // 99999999999 does not fit an int and gives -1. The last call also gives -1, so the result
    // alone does not tell the two apart.
    EXPECT_EQ(ParseNextNumber(text, position), -1);
    EXPECT_EQ(ParseNextNumber(text, position), -1);
}
