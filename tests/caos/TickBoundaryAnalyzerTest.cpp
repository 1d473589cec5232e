/*
 * Feeds short scripts to TickBoundaryAnalyzer::Compute and compares the lines at which a tick
 * ends. The lines count from 0, come in ascending order and appear once each. The analyzer walks
 * the commands from the top, follows gsub into subroutines and carries the inst state along. The
 * game decides whether ticks also end by the number of commands.
 */
#include "caos/TickBoundaryAnalyzer.h"

#include "support/SmallSyntax.h"

namespace {

constexpr auto C2 = GameVersion::C2;
constexpr auto C3 = GameVersion::C3;

// The result has count + 1 lines. With an empty first line the text starts with a line break, so
// it can be appended to another text.
std::string Lines(const std::string& first, const std::string& repeated, int count) {
    std::string text = first;
    for (int i = 0; i < count; ++i)
        text += "\n" + repeated;
    return text;
}

} // namespace

TEST(CaosTickBoundaries, LinesAtWhichATickEnds) {
    struct Case {
        GameVersion game;
        std::string text;
        std::vector<int> lines;
    };
    const Case cases[] = {
        {C3, "", {}},
        {C3, "* stop\n \n5 [stop stop] -1 \"stop\n * stop\" bogus va00", {}},
        // The first command, then every fifth one.
        {C3, Lines("* a", "outv 5 * stop", 12), {1, 6, 11}},
        {C3, "stop\ninst\n" + Lines("stop", "stop", 9) + "\nslow" + Lines("", "stop", 5), {0, 16}},
        {C3, "stop\ninst\nwait 1\nstop" + Lines("", "stop", 5), {0, 2, 7}},
        {C3, Lines("stop", "new: simp 1", 5), {0, 5}},
        {C3, "outs \"wait over\"\nouts \"* a\" wait 1", {0, 1}},
        {C3, "stop endm\nwait 1", {0}},
        {C2, Lines("stop", "stop", 9), {}},
        {C2, "stop\nwait 1\ninst\nwait 1\nslow\nwait 1", {1, 4, 5}},
        {GameVersion::None, "stop wait 1", {0}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(TickBoundaryAnalyzer::Compute(c.text, SmallSyntax(), c.game), c.lines) << c.text;
}

// Labels ignore case, a gsub without a target is passed over, and of two equal labels the last one
// is used. The inst state goes in and comes back out: slow in the subroutine makes the wait after
// the gsub end a tick.
TEST(CaosTickBoundaries, FollowsSubroutines) {
    const std::pair<std::string, std::vector<int>> cases[] = {
        {"gsub A\ngsub b\nendm\nsubr a\nwait 1\nretn\nwait 2", {4}},
        {"inst gsub a\nwait 1 endm\nsubr a slow\nretn", {1, 2}},
        {"gsub a endm\nsubr a wait 1\nretn\nsubr a\nwait 1 retn", {4}},
        {"gsub a endm subr a\nwait 1 gsub a\nwait 1 retn", {1, 2}},
        // The walk goes on into a subroutine that stands in its way.
        {"subr wait\nwait 1\nretn", {1}},
    };
    for (const auto& [text, lines] : cases)
        EXPECT_EQ(TickBoundaryAnalyzer::Compute(text, SmallSyntax(), C2), lines) << text;
}

TEST(CaosTickBoundaries, FollowsSixteenLevels) {
    // Subroutine i stands on line i and calls the next one, so the lines found show how deep the
    // walk went: 1 to 16 out of 20.
    std::string text = "gsub 1 endm";
    for (int i = 1; i <= 20; ++i)
        text += "\nsubr " + std::to_string(i) + " wait 1 gsub " + std::to_string(i + 1) + " retn";
    const std::vector<int> lines = TickBoundaryAnalyzer::Compute(text, SmallSyntax(), C2);
    EXPECT_EQ(lines.size(), 16u);
    EXPECT_EQ(lines.back(), 16);
}

// Three calls in each subroutine over sixteen levels would make 3^16, about 43 million walks, if
// nothing were remembered. No result is compared; the test passes by coming to an end.
TEST(CaosTickBoundaries, ManySubroutinesThatCallEachOtherEndSoon) {
    std::string text;
    for (int i = 0; i < 30'000; ++i) {
        const std::string next = std::to_string(i + 1);
        text += "\nsubr " + std::to_string(i) + " stop gsub " + next + " gsub 0 gsub " + next + " retn";
    }
    for (const GameVersion game : {C2, C3})
        TickBoundaryAnalyzer::Compute(text, SmallSyntax(), game);
}
