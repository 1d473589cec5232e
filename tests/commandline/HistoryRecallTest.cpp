/*
 * Steps one recall object through a short history with Older and Newer, and checks where each walk
 * ends.
 */
#include "commandline/HistoryRecall.h"

TEST(CommandlineHistoryRecall, StepsThroughLinesThatBeginAlike) {
    const std::vector<wxString> history{"outv 3", "scrp 2 3 4 5", "outv 1", "outvx"};
    HistoryRecall recall;
    EXPECT_FALSE(recall.Newer(history));
    EXPECT_EQ(recall.Older(history, "outv", false), "outv 3");
    EXPECT_EQ(recall.Older(history, "outv 3", false), "outv 1"); // the first text counts
    EXPECT_EQ(recall.Older(history, "", false), "outvx");
    // The history lists its newest line first, so Older moves to higher indexes. Past the last
    // match it gives nothing and stays on outvx, from where Newer goes back to outv 1.
    EXPECT_FALSE(recall.Older(history, "", false));
    EXPECT_EQ(recall.Newer(history), "outv 1");
    EXPECT_EQ(recall.Newer(history), "outv 3");
    EXPECT_FALSE(recall.Newer(history));
    EXPECT_EQ(recall.StartText(), "outv");

    recall.Older(history, "outv", false);
    recall.Older(history, "outv", false);
    // The walk stands at index 2, which an empty history does not have.
    EXPECT_FALSE(recall.Newer({})) << "another game has no history yet";

    recall.Reset();
    // With true, outvx is passed over, as it begins with outv but is another word.
    EXPECT_EQ(recall.Older(history, "outv", true), "outv 3");
    EXPECT_EQ(recall.Older(history, "outv", true), "outv 1");
    EXPECT_FALSE(recall.Older(history, "outv", true));
    EXPECT_FALSE(HistoryRecall().Older(history, "none", false));
}
