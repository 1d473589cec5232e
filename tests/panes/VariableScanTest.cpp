/*
 * Turns short CAOS texts into the rows of the variable list and compares them with expected
 * strings. Rows scans a text with ScanVariables, feeds the result to MakeVariableRows and flattens
 * what comes out into one line. A variable ends in two line numbers that count from 0, its
 * metadata line and its first use, with -1 for whichever is absent.
 */
#include "panes/VariableScan.h"

#include "caos/ClassifierNames.h"
#include "panes/VariableRows.h"
#include "support/SmallSyntax.h"

namespace {

// The rows without their markup; lines of description and first use behind each variable.
std::string Rows(const std::string& text) {
    static const CAOSSyntax syntax = SmallSyntax();
    ClassifierNames names;
    names.gameVersion = GameVersion::C3;
    const VariableScan scan = ScanVariables(text, syntax, names);
    std::string result;
    for (const VariableRow& row : MakeVariableRows(scan)) {
        // Skips from each '<' through the next '>'. An escaped "&lt;b&gt;" in a description has no
        // such bracket and stays, which shows that the rows escape their text.
        bool isText = true;
        for (const char c : row.html.utf8_string()) {
            if (c == '<') isText = false;
            if (isText) result += c;
            if (c == '>') isText = true;
        }
        // Headings have a negative variable, so they get no numbers and must not be used as an
        // index.
        if (row.variable >= 0) {
            const VariableInfo& variable = scan.variables[static_cast<std::size_t>(row.variable)];
            result +=
                " " + std::to_string(variable.metadataLine) + "," + std::to_string(variable.firstUseLine);
        }
        result += "; ";
    }
    return result;
}

} // namespace

TEST(PanesVariableScan, GroupsVariablesByWhoseTheyAre) {
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"", ""},
        {"* va00\nouts \"ov00\"", ""},
        {"inst\nsetv OV12 va05\nsetv ov02 1\nendm",
         "Object variables; ov02 -1,2; ov12 -1,1; Install script; va05 -1,1; "},
        {"*#VAR ov00 speed -|- how <b> fast", "Object variables; ov00 - speedhow &lt;b&gt; fast 0,-1; "},
        // One line describes the variable of every script that uses it.
        {"*#VAR va00 counter -|- of eggs\nscrp 2 15 1000 9\nsetv va00 1\nendm\nrscr\nsetv va00 1\nsetv va01 "
         "2",
         "Timer scrp 2 15 1000 9; va00 - counterof eggs 0,2; "
         "Removal script; va00 - counterof eggs 0,5; va01 -1,6; "},
        {"*#SCRIPT 2 15 1000 9 - Hatch\n*#VAR scrp 2 15 1000 9 va01 x -|-\nscrp 2 15 1000 9\nsetv va01 "
         "1\nendm",
         "Hatch scrp 2 15 1000 9; va01 - x 1,3; "},
        {"*#VAR scrp 2 15 1000 999 va01 -|- alone", "scrp 2 15 1000 999; va01alone 0,-1; "},
        {"*#VAR game \"eggs\" -|- all\nsetv game \"eggs\" 1\nsetv game \"Ants\" 1",
         "Global variables; Ants -1,2; eggsall 0,1; "},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Rows(each.text), each.expected) << each.text;
}
