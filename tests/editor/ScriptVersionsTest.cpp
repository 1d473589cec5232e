/*
 * Checks what ScriptVersions remembers about a script between fetching it from the game and
 * injecting it. The calls build on each other: a fetch sets the version from which a patch starts,
 * an injection adds one of its own, and later fetches are judged against both.
 */
#include "editor/ScriptVersions.h"

#include <gtest/gtest.h>

namespace {

const ScriptOfGame egg{GameVersion::C2, {2, 3, 4, 9}};
// It has the same numbers as egg and differs in the game alone, so it shows that the two are kept
// apart.
const ScriptOfGame otherGame{GameVersion::C1, {2, 3, 4, 9}};

} // namespace

TEST(EditorScriptVersions, APatchStartsFromWhatTheGameHadFirst) {
    ScriptVersions versions;
    EXPECT_EQ(versions.GetStart(egg), std::nullopt);
    versions.ScriptFetched(egg, "|inst,wait 1|");
    versions.ScriptInjected(egg, "\n  inst\n  wait 2 * slower\n");
    // Versions are compared in a tidied form: the bars are gone and a missing endm is added.
    EXPECT_EQ(versions.GetStart(egg), "inst,wait 1,endm");

    versions.ScriptFetched(egg, "inst,wait 2,endm");
    EXPECT_EQ(versions.GetStart(egg), "inst,wait 1,endm") << "its own version came back";
    EXPECT_TRUE(versions.HasFetchedLast(egg, "inst,wait 2,endm"));
    versions.ScriptFetched(egg, "inst,wait 9,endm");
    EXPECT_EQ(versions.GetStart(egg), "inst,wait 9,endm");
    EXPECT_FALSE(versions.Knows(egg, "inst,wait 2,endm")) << "what came before is past";

    versions.SetStart(otherGame, "");
    EXPECT_EQ(versions.GetStart(otherGame), "");
    EXPECT_EQ(versions.GetStart(egg), "inst,wait 9,endm");
}

TEST(EditorScriptVersions, AnotherVersionIsNewsOnceAfterEachInjection) {
    ScriptVersions versions;
    versions.ScriptFetched(egg, "wait 1");
    // The second round shows that a new injection makes the old version news again after it was
    // reported once.
    for (int injection = 0; injection < 2; ++injection) {
        versions.ScriptInjected(egg, "wait 2");
        EXPECT_FALSE(versions.TakeNews(egg, "wait 2,endm"));
        EXPECT_TRUE(versions.TakeNews(egg, "wait 1,endm")) << "the game runs the old one again";
        EXPECT_FALSE(versions.TakeNews(egg, "wait 1,endm"));
    }
    EXPECT_TRUE(versions.TakeNews(egg, "wait 3,endm"));
    EXPECT_FALSE(versions.Knows(egg, "wait 3,endm")) << "a patch would go over it without a warning";
}
