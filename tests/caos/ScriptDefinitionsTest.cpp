/*
 * Reads names for classifiers and scripts from "*#CLASS" and "*#SCRIPT" comments and writes such
 * lines again.
 */
#include "caos/ScriptDefinitions.h"

#include <gtest/gtest.h>

TEST(CaosScriptDefinitions, ReadsTheNamesThatLinesGive) {
    // A CLASS line names no event, so classifierEvent fills the fourth place, and the same value
    // makes FormatScriptDefinition write CLASS instead of SCRIPT.
    const ScriptTuple robot{2, 15, 1000, classifierEvent};
    const ScriptTuple tick{2, 15, 1000, 9};
    const struct {
        const char* text;
        ScriptDefinitions expected;
    } cases[] = {
        {"*#CLASS 2 15 1000 - Robot", {{robot, "Robot"}}},
        {" \t*# class 2,15,1000 the -  Ro - bot \r\n", {{robot, "Ro - bot"}}},
        {"*#CLASS 2 15 1000 - Old\n*#CLASS 2 15 1000 - New\n*#CLASS 2 15 1000", {{robot, "New"}}},
        {"*#SCRIPT 2 15 1000 9 - Tick", {{tick, "Tick"}}},
        {"*#CLASS 2 15 1000 Robot\n*#CLASS 2 15 - Robot\n*#SCRIPT 2 15 1000 9x - Tick\n"
         "*#SCRIPT 2 15 1000 99999999999 - Tick\n* #CLASS 2 15 1000 - Robot\n*#VAR va00 - Robot",
         {}},
    };
    // The last name given wins, but a later line without a name does not erase it. The name starts
    // behind the first dash, so "Ro - bot" keeps its own. Numbers too large for an int void the
    // line.
    for (const auto& each : cases)
        EXPECT_EQ(CollectScriptDefinitions(each.text), each.expected) << each.text;
    EXPECT_EQ(FormatScriptDefinition({robot, "Robot"}), "*#CLASS 2 15 1000 - Robot");
    EXPECT_EQ(FormatScriptDefinition({tick, "Tick"}), "*#SCRIPT 2 15 1000 9 - Tick");
}
