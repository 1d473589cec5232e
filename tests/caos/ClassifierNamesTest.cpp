/*
 * Checks the names given to families, genera, species and events. Load reads them from lines of
 * three numbers and a name split by bars, adding to what the object already holds. The other tests
 * fill the maps directly and then query, search or build titles from them.
 */
#include "caos/ClassifierNames.h"
#include "support/TestFolder.h"

TEST(CaosClassifierNames, ReadsNamesOfEveryLevel) {
    const TestFolder folder;
    ClassifierNames names;
    // Numbers are read leniently, so " 2x" is 2, and a species without a genus, as in
    // "3||9|Compound", names the family. A name ends at the next bar but keeps its trailing space.
    // The lines from "4|1|" on lack a name or a family, or hold something that is no usable
    // number, and are dropped.
    ASSERT_TRUE(names.Load(folder.Write("ClassifierNames.txt", "# names\r\n"
                                                               "\r\n"
                                                               " 2x|||Simple objects\r\n"
                                                               "3||9|Compound\n"
                                                               "2|21||Eggs |more\n"
                                                               "2|21|30000|\xC3\x89gg\n"
                                                               "4|1|\n4||\n4|||\n|1|2|nobody\n"
                                                               "a|||x\n4|99999999999||x\n4|1|x|x\n")));
    EXPECT_EQ(names.familyNames, (std::map<int, std::string>{{2, "Simple objects"}, {3, "Compound"}}));
    EXPECT_EQ(names.GenusName(2, 21), "Eggs ");
    EXPECT_EQ(names.SpeciesName(2, 21, 30000), "\xC3\x89gg");
    EXPECT_EQ(names.SpeciesName(2, 21, 1), "");
    // One genus and one species in total, which proves that none of the dropped lines left an
    // entry.
    EXPECT_EQ(names.genusNames.size() + names.speciesNames.size(), 2u);

    // The byte E4 is not valid UTF-8 here and is converted. The second file replaces family 2 and
    // leaves family 3 from the first.
    ASSERT_TRUE(names.Load(folder.Write("game.txt", "2|||N\xE4he\n")));
    EXPECT_EQ(names.FamilyName(2), "N\xC3\xA4he");
    EXPECT_EQ(names.FamilyName(3), "Compound");
    EXPECT_FALSE(names.Load(folder.Path("missing")));
    // A failed load must not clear the names already there.
    EXPECT_EQ(names.FamilyName(3), "Compound");
}

TEST(CaosClassifierNames, NamesEventsAsTheGameDoes) {
    struct Case {
        GameVersion version;
        int event;
        const char* name;
    };
    // The same number can mean different events: 7 is "Bump" in C3 but "Enter Scope" in C1.
    // Numbers without an event give an empty name, -1 and 256 among them.
    const Case cases[] = {
        {GameVersion::C3, 7, "Bump"},
        {GameVersion::SM, 255, "Agent Exception"},
        {GameVersion::C3, 256, ""},
        {GameVersion::CV, -1, ""},
        {GameVersion::C1, 7, "Enter Scope"},
        {GameVersion::C1, 10, ""},
        {GameVersion::None, 71, "Involuntary 7"},
        {GameVersion::C2, 10, "Push Left"},
        {GameVersion::C2, 9, "Timer"},
        {GameVersion::C2, 200, "Donate Sperm"},
    };
    ClassifierNames names;
    for (const Case& c : cases) {
        // One object serves all cases, so the version has to take effect at the next query.
        names.gameVersion = c.version;
        EXPECT_EQ(names.EventName(c.event), c.name) << GameDisplayName(c.version) << " " << c.event;
    }
}

TEST(CaosClassifierNames, SearchesAllLevels) {
    ClassifierNames names;
    names.familyNames = {{2, "Plants"}, {3, "Toys"}};
    names.genusNames = {{{2, 5}, "Seed"}};
    names.speciesNames = {{{2, 5, 1}, "Bean plant"}, {{1, 1, 1}, "plant pot"}};
    std::string found;
    for (const ClassifierMatch& match : names.Search("PLANT"))
        found += match.name + ' ' + std::to_string(match.family) + ' ' + std::to_string(match.genus) + ' ' +
                 std::to_string(match.species) + '\n';
    // Matches come by level, families first, and by number within a level, so 1 1 1 precedes 2 5
    // 1. Levels a match doesn't reach are -1. Case is ignored, and a match may lie anywhere in the
    // name.
    EXPECT_EQ(found, "Plants 2 -1 -1\nplant pot 1 1 1\nBean plant 2 5 1\n");
    EXPECT_TRUE(names.Search("").empty());
}

TEST(CaosClassifierNames, TitlesLeaveOutWhatHasNoName) {
    ClassifierNames names;
    names.gameVersion = GameVersion::C3;
    names.speciesNames = {{{2, 15, 1000}, "Caf\xc3\xa9"}};
    // The name goes in parentheses and the event in square brackets. Each part vanishes with its
    // brackets if unknown, until only the four numbers remain.
    EXPECT_EQ(names.ScriptTitle({2, 15, 1000, 9}), wxString::FromUTF8("2 15 1000 9 (Café) [Timer]"));
    EXPECT_EQ(names.ScriptTitle({2, 15, 1001, 9}), "2 15 1001 9 [Timer]");
    EXPECT_EQ(names.ScriptTitle({2, 15, 1001, 999}), "2 15 1001 999");
}
