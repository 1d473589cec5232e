/*
 * Checks how MatchOperation decides whether an operation can be applied to a script, has already
 * been applied or doesn't fit, and what script results. Each case pairs an operation with a
 * script, where an empty script means that the game has none.
 */
#include "patch/OperationMatcher.h"

using namespace WorldPatch;

TEST(PatchOperationMatcher, DecidesWhatFits) {
    using enum OperationKind;
    using enum MatchState;
    struct Case {
        PatchOperation operation;
        const char* script;
        MatchState state;
        const char* result = "";
    };
    const auto edit = [](std::vector<Fragment> fragments) { return PatchOperation{Edit, {}, fragments}; };
    const PatchOperation add{Add, {}, {}, "a,endm"}, removal{Remove, {}, {{"x", ""}}};
    // New text is looked for before old: "xaby" already holds "ab", so the "a" inside it isn't
    // replaced again. Old text must occur once and fragments must not overlap, which rules out
    // "abc" with "cd" in "abcd". Their order in the operation doesn't matter.
    const Case cases[] = {
        {edit({{"a", "ab"}}), "xaby", AlreadyApplied},
        {edit({{"a", "ab"}}), "xay", Applicable, "xaby"},
        {edit({{"x", "y"}}), "x,x", NotApplicable},
        {edit({{"x", "y"}}), "", NotApplicable},
        {edit({}), "x", AlreadyApplied},
        {edit({{"abc", "X"}, {"cd", "Y"}}), "abcd", NotApplicable},
        {edit({{"cd", "Y"}, {"ab", "X"}}), "abcd", Applicable, "XY"},
        {edit({{"a", "b"}, {"c", "d"}}), "bc", NotApplicable},
        {edit({{"a", ""}}), "xay", Applicable, "xy"},
        {edit({{"a", ""}}), "xy", AlreadyApplied},
        {add, "", Applicable, "a,endm"},
        {add, "a,endm", AlreadyApplied},
        {add, "b,endm", NotApplicable},
        {removal, "x,x", Applicable},
        {removal, "y", NotApplicable},
        {removal, "", AlreadyApplied},
        {ReverseOperation(add), "a,endm", Applicable},
        {ReverseOperation(add), "b,endm", NotApplicable},
        {ReverseOperation(add), "", AlreadyApplied},
        {ReverseOperation(edit({{"a", "b"}})), "xby", Applicable, "xay"},
    };
    for (const Case& c : cases) {
        // The difference of the pointers is the index of the case in the table.
        SCOPED_TRACE(testing::Message() << &c - cases << " on " << c.script);
        const MatchResult result = MatchOperation(c.operation, c.script);
        EXPECT_EQ(result.state, c.state);
        EXPECT_EQ(result.resultText, c.result);
        // An applicable operation with an empty result takes the script out of the game.
        EXPECT_EQ(result.removesScript, c.state == Applicable && !*c.result);
    }
    // Overlapping places count, so "aa" is found at 0 and 1. Empty text is found at each position,
    // the end included.
    EXPECT_EQ(CountOccurrences("aaa", "aa"), 2u);
    EXPECT_EQ(CountOccurrences("ab", "abc"), 0u);
    EXPECT_EQ(CountOccurrences("ab", ""), 3u);
}
