/*
 * Checks the depth and the fold flag that ComputeFoldLevels gives to the lines of a CAOS text.
 * Levels packs these numbers into one short string, so a case is a text beside the digits expected
 * for it.
 */
#include "editor/FoldLevels.h"

#include <gtest/gtest.h>

#include "support/SmallSyntax.h"

namespace {

// For each line: its depth, with a "+" before it when the line opens a fold.
std::string Levels(std::string_view text) {
    static const CAOSSyntax syntax = SmallSyntax();
    std::string result;
    for (const int level : ComputeFoldLevels(text, syntax)) {
        if (level & foldHeaderFlag) result += '+';
        // The flag has to go before the base is subtracted, or a line that opens a fold at depth 1
        // would give a huge number instead of "+1".
        result += std::to_string((level & ~foldHeaderFlag) - foldLevelBase);
    }
    return result;
}

} // namespace

TEST(EditorFoldLevels, FollowBlocksAndTheMetadataAtTheTop) {
    // In the second text, repe has the depth of its reps, 1, and else returns to 0 and opens a
    // fold again.
    const std::pair<const char*, const char*> cases[]{
        {"", "0"},
        {"DOIF va00 eq 1\nstop\nelse\nreps 3\nslow\nrepe\nendi\nstop", "+01+0+12100"},
        {"endi\r\nendi\r\nreps 2\r\nslow", "00+01"},
        {"reps 2\rslow\rrepe", "+010"},
        {"doif va00 eq 1 stop endi\nstop", "00"},
        {"reps 2,slow,repe doif va00 eq 1\nstop", "+01"},
        {"scrp 1 2 3 4\nreps 2\nendm\nscrp 1 2 3 4\nslow\nendm\nreps 2\nrscr\nslow", "+0+11+010+000"},
        {"outs \"reps\" * reps\nouts \"a reps b\"\nstop", "000"},
        {"reps 2\noutv hist next 1\ngsub loop\nrepe\nsubr reps\nretn", "+0110+00"},
        {"*# a\n*# b\n\n  *# c\n* text\n*# d\nreps 1\n*# e\n*# f\nrepe", "+010+00+0+0110"},
    };
    for (const auto& [text, levels] : cases)
        EXPECT_EQ(Levels(text), levels) << text;
}
