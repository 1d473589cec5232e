/*
 * Checks the text side of the agent tools without a window or an engine: what is sent to each
 * game, how replies are read, and how two agent lists are compared. Expected commands are whole
 * strings, so even a changed separator makes a test fail.
 */
#include <gtest/gtest.h>

#include "inspect/AgentCommands.h"
#include "inspect/AgentList.h"

TEST(InspectAgentListTest, ReadsTheRepliesOfAllGames) {
    // Sorted and without duplicates, though 43 comes first and twice. Of the C3 lines, "2 13 7" is
    // too short and dropped, while the 9 after 42 is ignored.
    const std::vector<AgentKey> expected{{1, 2, 3, -1}, {2, 13, 7, 42}, {2, 13, 7, 43}};
    EXPECT_EQ(ReadAgentList(GameVersion::C3,
                            "2 13 7 43\n\n2 13 7\n2 13 7 42 9\n1 2 3 -5\n1 2 3 -1\nx\n2 13 7 43\n"),
              expected);
    // Creatures 2 sends no line breaks, so the numbers are taken four at a time: 43, then 1 2 3
    // -1, then 42. The last 5 5 makes no agent.
    EXPECT_EQ(ReadAgentList(GameVersion::C2, "|2 13 7 43 1 2 3 -1 2 13 7 42 5 5|"), expected);
    EXPECT_TRUE(ReadAgentList(GameVersion::C3, "").empty());
}

TEST(InspectAgentListTest, AsksEachGameInItsWords) {
    EXPECT_EQ(BuildAgentListQuery(GameVersion::C3),
              "inst\nenum 0 0 0\noutv fmly\nouts \" \"\noutv gnus\nouts \" \"\noutv spcs\nouts \" \"\n"
              "outv unid\nouts \"\\n\"\nnext");
    EXPECT_EQ(BuildAgentListQuery(GameVersion::C2),
              "inst\nenum 0 0 0\ndde: putv fmly\ndde: puts [ ]\ndde: putv gnus\ndde: puts [ ]\n"
              "dde: putv spcs\ndde: puts [ ]\ndde: putv unid\ndde: puts [ ]\nnext");
}

TEST(InspectAgentListTest, TellsWhatChanged) {
    const std::vector<AgentKey> before{{1, 1, 1, 1}, {1, 1, 1, 2}, {2, 1, 1, 5}};
    const std::vector<AgentKey> now{{1, 1, 1, 2}, {1, 1, 1, 3}, {2, 1, 1, 5}};
    const auto [removed, added] = CompareAgentLists(before, now);
    EXPECT_EQ(removed, (std::vector<AgentKey>{{1, 1, 1, 1}}));
    EXPECT_EQ(added, (std::vector<AgentKey>{{1, 1, 1, 3}}));
}

TEST(InspectAgentListTest, CommandsForOneAgent) {
    const AgentKey agent{2, 13, 7, 42};
    EXPECT_EQ(BuildKillAgent(GameVersion::C2, agent), "enum 2 13 7,doif unid eq 42,kill targ,endi,next");
    EXPECT_EQ(BuildKillAgent(GameVersion::C3, agent), "kill agnt 42");
    EXPECT_EQ(BuildKillAllOfType(GameVersion::C2, agent), "enum 2 13 7,kill targ,next");
    EXPECT_EQ(BuildKillAllOfType(GameVersion::C3, agent), "enum 2 13 7\nkill targ\nnext");
    EXPECT_EQ(BuildClassifierQuery(GameVersion::C3, 42),
              "targ agnt 42\noutv fmly\nouts \" \"\noutv gnus\nouts \" \"\noutv spcs");
    EXPECT_EQ(ReadClassifier(GameVersion::C2, "|2 13 7|"), (SpeciesKey{2, 13, 7}));
    EXPECT_FALSE(ReadClassifier(GameVersion::C3, "2 13 Invalid"));
    // va01 is the first agent of the type, va99 turns 1 at agent 42, and va00 is the first one
    // after that. With 40, 42, 50 the answer is 50; with 40, 42 va00 stays null and the search
    // wraps round to 40. If 42 is gone, rtar picks some agent of the type.
    EXPECT_EQ(BuildNextOfTypeQuery(GameVersion::C3, agent),
              "doif agnt 42 <> null seta va00 null seta va01 null setv va99 0 enum 2 13 7 doif va01 eq null "
              "seta va01 targ endi doif va99 eq 1 doif va00 eq null seta va00 targ endi endi doif unid = 42 "
              "setv va99 1 endi next doif va00 eq null seta va00 va01 endi targ va00 else rtar 2 13 7 endi "
              "outv unid");
}

// The engines take a 0 for any number.
TEST(InspectAgentListTest, ATypeWithAZeroStandsForNoOther) {
    const AgentKey agent{2, 0, 100, 42};
    // enum 2 0 100 would also visit 2 5 100, so the body has to compare all three numbers.
    EXPECT_EQ(BuildKillAllOfType(GameVersion::C2, agent),
              "enum 2 0 100,doif fmly eq 2 and gnus eq 0 and spcs eq 100,kill targ,endi,next");
    EXPECT_EQ(BuildKillAllOfType(GameVersion::C3, agent),
              "enum 2 0 100\ndoif fmly eq 2 and gnus eq 0 and spcs eq 100\nkill targ\nendi\nnext");
    // There is no rtar branch, because rtar has the same wildcard. If 42 is gone, va00 stays null
    // and the first agent of the type is taken.
    EXPECT_EQ(
        BuildNextOfTypeQuery(GameVersion::C3, agent),
        "seta va00 null seta va01 null setv va99 0 enum 2 0 100 doif fmly eq 2 and gnus eq 0 and spcs eq "
        "100 doif va01 eq null seta va01 targ endi doif va99 eq 1 doif va00 eq null seta va00 targ endi "
        "endi doif unid = 42 setv va99 1 endi endi next doif va00 eq null seta va00 va01 endi targ va00 "
        "outv unid");
}
