/*
 * Derives the argument slots of a slash command from the placeholders in its body, then edits and
 * queries them by position in the line.
 */
#include "commandline/ArgumentSlots.h"

TEST(CommandlineArgumentSlots, FollowTheBodysArguments) {
    const auto line = [](const char* body) { return ArgumentSlots("name", body).Line(); };
    // A repeated number shares one slot, and the highest number sets how many there are, so "%3"
    // alone gives three. "%%", "%0" and a lone "%" give none.
    EXPECT_EQ(line("setv va00 %1 setv va01 %2 outv %1"), "/name %1 %2");
    EXPECT_EQ(line("outv %3"), "/name %1 %2 %3");
    EXPECT_EQ(line("100%% %0 %"), "/name");
    EXPECT_EQ(line("outs %*"), "/name %*");
    EXPECT_EQ(line("%* %1"), "/name %1");

    EXPECT_TRUE(ArgumentSlots("n", "%*").All().back().isOptional);
    EXPECT_TRUE(ArgumentSlots("n", "%1 %2 %*").All().back().takesBlanks);
    EXPECT_FALSE(ArgumentSlots("n", "%1 %2 %*").All().front().takesBlanks);
}

TEST(CommandlineArgumentSlots, MoveWithEditsOfTheActiveOne) {
    ArgumentSlots slots("\xC3\xA9", "%1 %2"); // "/é %1 %2"
    // Positions count UTF-8 bytes: one for the slash, two for the letter and one for the space put
    // the first slot at 4.
    EXPECT_EQ(slots.All()[0].start, 4);
    EXPECT_TRUE(slots.Remove(4, 2));
    EXPECT_TRUE(slots.Insert(4, 3));
    EXPECT_EQ(slots.All()[0].end, 7);
    EXPECT_EQ(slots.All()[1].start, 8);
    // Edits are accepted only within the active slot, which now spans 4 to 7. Position 8 belongs
    // to the next slot, and removing 2 from 6 would cross the end.
    EXPECT_FALSE(slots.Insert(8, 1));
    EXPECT_FALSE(slots.Remove(6, 2));
    slots.Activate(1);
    EXPECT_FALSE(slots.Insert(4, 1));
    EXPECT_EQ(slots.NextIndex(false), 0);
    EXPECT_EQ(slots.IndexHolding(5, 7), 0);
    EXPECT_EQ(slots.IndexHolding(5, 8), -1);
}

TEST(CommandlineArgumentSlots, OnlyTheLoneRestMayStayEmpty) {
    ArgumentSlots two("n", "%1 %2");
    two.At(0)->isFilled = true;
    EXPECT_EQ(two.FirstMissing(), 1);
    ArgumentSlots rest("n", "%*");
    EXPECT_EQ(rest.FirstMissing(), -1);
    // In "/n %*" the slot begins at 3, so leaving it empty also cuts the blank before it and gives
    // 2.
    EXPECT_EQ(rest.EndOfFilled(5), 2);
    rest.At(0)->isFilled = true;
    EXPECT_EQ(rest.EndOfFilled(5), 5);
}
