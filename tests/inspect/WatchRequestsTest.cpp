/*
 * Checks the CAOS text that a watch sends to the game and the way its answer becomes readable
 * again. A request object is built from game, target and hotspot variable; Single asks for one
 * expression, while Combined puts several into one request with a mark between them, and CutValues
 * splits the answer at those marks. ScriptPosition and ReadRunningScript form a similar pair of
 * question and answer. The last test runs the built text through the CAOS checker rather than
 * comparing it with a literal.
 */
#include <gtest/gtest.h>

#include "caos/CAOSChecker.h"
#include "inspect/WatchRequests.h"
#include "support/ShippedGame.h"

namespace {

constexpr AgentKey agent{2, 15, 1000, 34};
constexpr AgentKey world{0, 0, 0, globalWatch};
constexpr AgentKey hotspot{0, 0, 0, hotspotWatch};
const WatchExpression age{"Age", "outv tick"};
const WatchExpression unsendable{"?", wxString::FromUTF8("outs \"\xE6\x97\xA5\"")};

WatchRequests For(const AgentKey& target, GameVersion game = GameVersion::C3) {
    return {game, target, "hots"};
}

} // namespace

TEST(InspectWatchRequestsTest, EachTargetHasItsText) {
    EXPECT_EQ(For(world).Single(age), "outv tick");
    // A type mismatch sets targ to null instead of stopping, so outv tick still runs and the game
    // itself reports on the missing target.
    EXPECT_EQ(For(agent).Single(age),
              "targ agnt 34 doif targ <> null doif fmly ne 2 or gnus ne 15 or spcs ne "
              "1000 targ null endi endi outv tick")
        << "another world can have another agent of that number";
    EXPECT_EQ(For({0, 0, 0, 34}).Single(age), "targ agnt 34 outv tick") << "nobody knows its type";
    EXPECT_EQ(For(agent, GameVersion::C2).Single(age), "targ agnt 34 outv tick");
    // The C1 text walks through all agents of 2 15 1000 and compares unid with 34, so the
    // expression has to stand inside the loop.
    EXPECT_EQ(For(agent, GameVersion::C1).Single(age), "enum 2 15 1000 doif unid eq 34 outv tick endi next");
    EXPECT_EQ(For(hotspot).Single(age), "doif hots eq null stop endi targ hots\noutv tick");
    EXPECT_EQ(For(agent).Single(unsendable), "");
}

TEST(InspectWatchRequestsTest, AllValuesComeWithOneRequest) {
    EXPECT_EQ(For(world, GameVersion::C2).Combined({age, age}),
              "inst\noutv tick dde: puts [~!WD!~] outv tick");
    // The unsendable expression leaves two marks with nothing between them, which keeps the third
    // value in third place. The guard is a doif around the expression, because the stop used by
    // Single would also cut off the values behind it.
    EXPECT_EQ(For(hotspot).Combined({age, unsendable, age}),
              "inst\ndoif hots <> null targ hots outv tick endi outs \"~!WD!~\"  outs \"~!WD!~\" "
              "doif hots <> null targ hots outv tick endi");
    // Marks separate values and do not end them: three marks give four values, the last one empty.
    EXPECT_EQ(CutValues("1~!WD!~~!WD!~3~!WD!~"), (std::vector<std::string>{"1", "", "3", ""}));
    EXPECT_EQ(CutValues(""), std::vector<std::string>{""});
}

TEST(InspectWatchRequestsTest, WhatANewWindowWatches) {
    EXPECT_EQ(For(agent).DefaultExpressions().front().caos,
              "outs \"X: \" outv posx outs \"  Y: \" outv posy");
    EXPECT_EQ(For(agent, GameVersion::C2).DefaultExpressions().back().caos, "dde: putv unid");
    EXPECT_EQ(For(world).DefaultExpressions().size(), 2u);
    EXPECT_EQ(For(world, GameVersion::C2).DefaultExpressions().size(), 1u);
    EXPECT_TRUE(For(hotspot).DefaultExpressions().empty());
}

TEST(InspectWatchRequestsTest, ValuesAsTheUserReadsThem) {
    EXPECT_EQ(ShownValue(GameVersion::C3, agent, "12\t \r\n"), "12\t");
    EXPECT_EQ(ShownValue(GameVersion::C2, agent, "12|"), "12");
    // Nothing in front of the C2 bar means that the agent is gone, but with an error code, as
    // below, the code is shown instead.
    EXPECT_EQ(ShownValue(GameVersion::C2, agent, "|"), "Agent not found");
    EXPECT_EQ(ShownValue(GameVersion::C2, world, ""), "");
    EXPECT_EQ(ShownValue(GameVersion::C3, agent, ""), "");
    EXPECT_EQ(ShownValue(GameVersion::C2, agent, "Invalid token|", -1), "Invalid token");
    EXPECT_EQ(ShownValue(GameVersion::C2, agent, "|", -1), "Error -1");
    EXPECT_LT(ShownValue(GameVersion::C3, agent, std::string(1'000'000, 'x')).length(), 10'000u);
    EXPECT_FALSE(UnsupportedCharacters(unsendable).empty());
}

TEST(InspectWatchRequestsTest, WhereTheTargetIsInItsScript) {
    EXPECT_EQ(For(agent, GameVersion::C2).ScriptPosition(),
              "targ agnt 34 doif targ eq null dde: putv 0 else dde: putv 1 dde: puts [ ] dde: putv codf "
              "dde: puts [ ] dde: putv codg dde: puts [ ] dde: putv cods dde: puts [ ] dde: putv code "
              "dde: puts [ ] dde: putv codp dde: puts [ ] endi");
    // The leading 1 says that there is a target; then come the script's four numbers and the
    // position, 120.
    const auto running = ReadRunningScript(GameVersion::C3, "1 2 15 1000 9 120 ");
    ASSERT_TRUE(running);
    EXPECT_TRUE(running->hasTarget && running->IsRunning());
    EXPECT_EQ(running->script, (ScriptTuple{2, 15, 1000, 9}));
    EXPECT_EQ(running->position, 120);
    EXPECT_FALSE(ReadRunningScript(GameVersion::C3, "0")->hasTarget);
    // Here the target exists but runs nothing, which is a different case from the lone 0 above.
    EXPECT_FALSE(ReadRunningScript(GameVersion::C3, "1 -1 -1 -1 -1 -1")->IsRunning());
    EXPECT_FALSE(ReadRunningScript(GameVersion::C3, "Invalid TARG")); // as errors come over TCP
}

TEST(InspectWatchRequestsTest, DictionariesKnowWhatIsAsked) {
    // A word of the request that is missing from a game's dictionary shows up as a diagnostic.
    for (const GameVersion game : {GameVersion::C2, GameVersion::C3, GameVersion::CV, GameVersion::SM})
        for (const AgentKey& target : {agent, hotspot})
            for (const CAOSDiagnostic& mistake :
                 CAOSChecker(ShippedGame::Of(game).syntax, game).Check(For(target, game).ScriptPosition()))
                ADD_FAILURE() << GameFolderName(game) << ": " << mistake.message;
}
