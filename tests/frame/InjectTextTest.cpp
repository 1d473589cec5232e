/*
 * Checks how a CAOS text is divided for injection: the part before its scrp line, the body to
 * inject and the rest after endm. It also checks how headers are told from plain code and how a
 * second event script with the same four numbers is found.
 */
#include "frame/InjectText.h"

#include <gtest/gtest.h>

TEST(FrameInjectText, TheTextAroundTheScrpLineIsKept) {
    struct Case {
        const char* text;
        int line;
        const char* before;
        const char* body;
        const char* after;
    };
    const Case cases[] = {
        {"* A ball\n\nscrp 2 15 1000 9\ninst\nendm", 2, "* A ball", "inst", ""},
        {"SCRP 2 15 1000 9\r\n\tinst\r\n\r\n  ENDM\r\n", 0, "", "\tinst", "\r\n"},
        {"scrp 2 15 1000 9\ninst\n", 0, "", "inst", ""},
        {"scrp 2 15 1000 9 inst\nstop\nendm", 0, "", "inst\nstop", ""},
        {"scrp 1 2 3 4\ninst\nendm * done\niscr\ninst", 0, "", "inst", " * done\niscr\ninst"},
        {"inst\nendm", -1, "-", "-", "-"},
        {"", -1, "-", "-", "-"},
    };
    for (const Case& each : cases) {
        // The dashes show whether an output was written: with no scrp line the result is -1 and
        // all three keep their dash.
        wxString before = "-";
        wxString body = "-";
        wxString after = "-";
        EXPECT_EQ(SplitScriptAtScrpLine(each.text, before, body, &after), each.line) << each.text;
        EXPECT_EQ(before, each.before) << each.text;
        EXPECT_EQ(body, each.body) << each.text;
        EXPECT_EQ(after, each.after) << each.text;
    }
}

TEST(FrameInjectText, CodeAloneIsNoListOfScripts) {
    // A scrp behind an asterisk is a comment and rscr in quotes is text, so neither counts.
    EXPECT_FALSE(HasScriptHeader("* scrp 1 2 3 4\nouts \"rscr\"\nendm"));
    for (const char* text : {"inst\nScrp 1 2 3 4", "iscr inst", "rscr"})
        EXPECT_TRUE(HasScriptHeader(text)) << text;
}

TEST(FrameInjectText, ARepeatedEventScriptIsFound) {
    const auto scripts = ScriptsToInject("scrp 1 2 3 4\nendm\niscr\ninst\nendm\nscrp 1 2 3 5\nendm\n"
                                         "scrp 1 2 3 4\ninst\nendm\n");
    const CosScriptBlock* repeated = FindRepeatedEventScript(scripts);
    ASSERT_TRUE(repeated);
    EXPECT_EQ(ClassifierText(*repeated), "1 2 3 4");
    // The last numbers 4 and 5 differ, and scrx with equal numbers is no scrp.
    const auto different = ScriptsToInject("scrp 1 2 3 4\nendm\nscrp 1 2 3 5\nendm\nrscr\nscrx 1 2 3 4\n");
    EXPECT_EQ(FindRepeatedEventScript(different), nullptr);
}
