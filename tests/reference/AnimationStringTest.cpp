/*
 * Runs a table of pose ranges through MakeAnimationString and compares the animation text and the
 * status line for each game. A refused range gives an empty text and its reason as the status.
 */
#include "reference/AnimationString.h"

#include <gtest/gtest.h>

using enum GameVersion;

TEST(ReferenceAnimationString, WritesARunAsEachGameReadsIt) {
    // A range may run backwards, as 3 to 1 gives "[321]". The limits count digits in C2: poses 0
    // to 10 at three digits each make 33, one more than allowed. In CV the loop marker 255 counts
    // as a frame, so 100 poses with repeat make 101.
    const struct {
        GameVersion game;
        PoseRun run;
        const char* text;
        const char* status;
    } cases[] = {
        {C1, {0, 9, true}, "[0123456789R]", "10 digits + repeat"},
        {C1, {3, 1}, "[321]", "3 digits"},
        {C1, {0, 10}, "", "Object poses must be single-digit (0-9)."},
        {C1, {8, 10, false, true}, "[080910]", "6 digits"},
        {C1, {0, 100, false, true}, "", "Creature poses must be 0-99 (2 digits)."},
        {C2, {998, 1000, false, true}, "", "Creature poses must be 0-999 (3 digits)."},
        {C2, {0, 9, true, true}, "[000001002003004005006007008009R]", "30 digits + repeat"},
        {C2, {0, 10, false, true}, "", "Exceeds C2's 32-digit animation string limit (33 digits)."},
        {C3, {0, 9, true}, "[0 1 2 3 4 5 6 7 8 9 255]", "11 frames"},
        {C3, {12, 10, false, true}, "[12 11 10]", "3 frames"},
        {SM, {7, 7, true}, "[7 255]", "2 frames"},
        {CV, {0, 99, true}, "", "Exceeds the 100-frame animation limit (101 frames)."},
        {C3, {254, 255}, "", "Pose 255 is reserved as the loop marker."},
    };
    for (const auto& [game, run, text, status] : cases) {
        const AnimationString made = MakeAnimationString(game, run);
        EXPECT_EQ(made.text, text);
        EXPECT_EQ(made.status, status);
    }
    // The longest ranges that still fit: 100 poses of two digits make 200 digits, and 100 frames
    // without a loop marker just meet the limit.
    EXPECT_EQ(MakeAnimationString(C1, {0, 99, false, true}).status, "200 digits");
    EXPECT_EQ(MakeAnimationString(C3, {0, 99}).status, "100 frames");
}
