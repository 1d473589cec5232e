/*
 * Pins the exact CAOS texts for pausing, stepping and tracking in each game, and how replies are
 * read.
 */
#include <gtest/gtest.h>

#include "frame/DebuggerTexts.h"

TEST(FrameDebuggerTextsTest, EachGameHasItsWords) {
    EXPECT_EQ(PauseStateQuery(GameVersion::C1), "dde: putv paws");
    EXPECT_EQ(PauseStateQuery(GameVersion::C2), "dde: putv paus");
    EXPECT_EQ(PauseStateQuery(GameVersion::C3), "outv paws");
    EXPECT_EQ(TogglePauseText(GameVersion::C2), "doif paus eq 1 dbg: play else dbg: paws endi");
    // C2 wraps its value in bars, C3 sends it bare. "10" must not pass for 1.
    EXPECT_TRUE(ReadPauseState(GameVersion::C2, "|1|"));
    EXPECT_FALSE(ReadPauseState(GameVersion::C3, "10"));
    EXPECT_EQ(TrackedAgentQuery(GameVersion::C3), "doif tack eq null outv -1 else targ tack outv unid endi");
}

TEST(FrameDebuggerTextsTest, OnlyANumberNamesATrackedAgent) {
    EXPECT_EQ(ReadTrackedAgent(GameVersion::C2, "|42|"), 42);
    // The C3 query prints -1 for no agent; empty and error replies give the same, and StepText
    // then names no agent.
    for (const char* reply : {"-1", "", "Invalid TARG"})
        EXPECT_EQ(ReadTrackedAgent(GameVersion::C3, reply), -1) << reply;
    EXPECT_EQ(StepText(-1), "dbg: tock");
    EXPECT_EQ(StepText(42), "dbg: tack agnt 42");
}
