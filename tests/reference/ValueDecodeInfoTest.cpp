/*
 * Checks how numbers in scripts are turned into words: rules tie a command's argument to a table,
 * and the table gives the text for a value in a certain game. Formatting and listing are tested
 * with a few made-up rows, reading with files written into a temporary folder. Two tests go over
 * the rules and shipped data of all five games, so a rule added without its table or without a
 * matching command is found here.
 */
#include "reference/ValueDecodeInfo.h"
#include "DataDirectoryManager.h"
#include "caos/CAOSSyntax.h"
#include "reference/ObjectFlagTables.h"
#include "support/TestFolder.h"

namespace {

using Kind = DecodeTableKind;
constexpr GameVersion allGames[] = {GameVersion::C1, GameVersion::C2, GameVersion::C3, GameVersion::CV,
                                    GameVersion::SM};

ValueDecodeInfo InfoFor(GameVersion version) {
    ValueDecodeInfo info;
    // No file is found there, so the rows below are the ones the cases can rely on. Agent
    // categories need no file and are filled by Load itself.
    info.Load(version, [](const std::string&) { return "/nowhere"; });
    info.chemicals = {{35, "ATP"}};
    // The Decision table belongs to the C3 family, so the older games get no rows for it.
    if (IsC3Era(version)) info.verbs = {{1, "Push"}};
    return info;
}

// Keeps the order of the list, so a changed order fails a test as much as a missing table.
std::string DescribeTables(const std::vector<DecodeTableInfo>& tables) {
    std::string text;
    for (const DecodeTableInfo& table : tables)
        text += std::to_string(table.tableId) + " " + table.displayName + ", ";
    return text;
}

} // namespace

TEST(ReferenceValueDecode, SaysWhatAnArgumentMeans) {
    // An empty text means that no rule fits: a wrong argument, a command in capitals or an unknown
    // game. For flags the known bits are listed and the rest is summed up: -1 without 1 and 2
    // leaves -4. The numbers are padded to the largest flag of the table, not of the value, so 64
    // gets a blank in C1, whose flags go up to 128. The unknown rest is not padded.
    const struct {
        const char* command;
        int argIndex;
        int value;
        GameVersion game;
        const char* text;
    } cases[] = {
        {"chem", 0, 35, GameVersion::C3, "Chemical 35 = ATP"},
        {"chem", 0, 999, GameVersion::C3, "Chemical 999 = (unknown)"},
        {"decn", 0, 1, GameVersion::C3, "Decision 1 = Push"},
        {"cato", 0, 39, GameVersion::C3, "Agent Category 39 = something"},
        {"cato", 0, 27, GameVersion::CV, "Agent Category 27 = (unknown)"},
        {"cage", 0, 2, GameVersion::C1, "Life Stage 2 = Youth"},
        {"cage", 0, 2, GameVersion::C3, "Life Stage 2 = Adolescent"},
        {"volm", 0, 0, GameVersion::C2, "Volume Channel 0 = Music"},
        {"volm", 0, 0, GameVersion::SM, "Volume Channel 0 = Sound effects"},
        {"knob", 0, 5, GameVersion::C2, "Activation Function 5 = Pointer Deactivate"},
        {"rtyp", 0, -1, GameVersion::C2, "Room Type -1 = Invalid"},
        {"bhvr", 0, 3, GameVersion::C1, "BHVR Click 3 = Toggle\nFirst click activates, second deactivates"},
        {"bhvr", 0, 16, GameVersion::C3, "BHVR Permissions = 16\n\n16  Can Eat\n"},
        {"bhvr", 1, 16, GameVersion::C2, "BHVR Permissions = 16\n\n(none)\n16  (unknown bits)\n"},
        {"mute", 0, 3, GameVersion::C3, "MUTE = 3\n\n1  Sound\n2  Music\n"},
        {"mute", 0, -1, GameVersion::C3, "MUTE = -1\n\n1  Sound\n2  Music\n-4  (unknown bits)\n"},
        {"imsk", 0, 65, GameVersion::C3, "IMSK = 65\n\n 1  Raw Key Down\n64  Raw Translated Char\n"},
        {"scol", 1, 20, GameVersion::C3, "SCOL = 20\n\n4  Middle Mouse Drag\n16  (unknown bits)\n"},
        {"attr", 0, 0, GameVersion::C3, "ATTR = 0\n\n(none)\n"},
        {"attr", 0, 4100, GameVersion::C3, "ATTR = 4100\n\n   4  Activateable\n4096  Restricted Cabin\n"},
        {"attr", 0, 64, GameVersion::C1, "ATTR = 64\n\n 64  Wallbound\n"},
        {"chem", 1, 35, GameVersion::C3, ""},
        {"Chem", 0, 35, GameVersion::C3, ""},
        {"chem", 0, 35, GameVersion(6), ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(InfoFor(c.game).FormatValue(c.command, c.argIndex, c.value, c.game), c.text) << c.command;
}

TEST(ReferenceValueDecode, EveryRuleNamesATableWithRowsInItsGames) {
    for (const GameVersion game : allGames) {
        const ValueDecodeInfo info = InfoFor(game);
        for (const DecodeRule& rule : ValueDecodeInfo::Rules()) {
            // A rule counts only for the game families whose bits its mask holds.
            if (!(rule.gameMask & GameFamilyMask(game))) continue;
            // A name list needs only to exist, since its rows come from files that are not loaded
            // here. Flags and enumerations must have rows already.
            const bool hasTable = rule.kind == Kind::NameList   ? info.NameTable(rule.tableId) != nullptr
                                  : rule.kind == Kind::Bitfield ? !info.BitfieldTable(rule.tableId).empty()
                                                                : !info.EnumTable(rule.tableId, game).empty();
            EXPECT_TRUE(hasTable) << rule.command;
        }
    }
    // An unknown id gives null or an empty table and must not read out of range.
    EXPECT_FALSE(ValueDecodeInfo().NameTable(-1));
    EXPECT_TRUE(ValueDecodeInfo().BitfieldTable(-1).empty());
    EXPECT_TRUE(ValueDecodeInfo::EnumTable(-1, GameVersion::C3).empty());
}

TEST(ReferenceValueDecode, ListsTheTablesOfAGameAndOfACommand) {
    // Nothing is loaded: the lists depend on the game passed in and not on the rows.
    const ValueDecodeInfo info;
    EXPECT_EQ(DescribeTables(info.ListTables(Kind::NameList, GameVersion::C1)),
              "0 Chemical, 2 Drive, 1 Stimulus, 4 Message, 3 Script Event, ");
    EXPECT_EQ(DescribeTables(info.ListTables(Kind::NameList, GameVersion::SM)),
              "0 Chemical, 2 Drive, 1 Stimulus, 4 Message, 3 Script Event, 5 CA Channel, 7 Verb, 6 Noun, "
              "8 Decision, 9 Agent Category, ");
    EXPECT_EQ(DescribeTables(info.ListTables(Kind::Enum, GameVersion::C1)),
              "0 BHVR Click, 1 Life Stage, 4 Direction, 6 Active State, 7 Gender, 10 Volume Channel, "
              "13 Activation Function, 20 Broadcast Mode, ");
    EXPECT_EQ(info.ListUsages(Kind::NameList, 2, GameVersion::C3).size(), 18u);
    // The same id has a name in C2 and none in C3, so an id must be looked up together with its
    // game.
    EXPECT_EQ(info.TableName({Kind::Enum, 6}, GameVersion::C2), "Active State");
    EXPECT_EQ(info.TableName({Kind::Enum, 6}, GameVersion::C3), "");

    using Refs = std::vector<DecodeTableRef>;
    // The order of the references is part of the result, and a command without a table gives an
    // empty list.
    EXPECT_EQ(info.TableRefsForCommand("stim shou", GameVersion::C1),
              (Refs{{Kind::Bitfield, 10}, {Kind::NameList, 0}}));
    EXPECT_EQ(info.TableRefsForCommand("adin", GameVersion::C3),
              (Refs{{Kind::NameList, 7}, {Kind::NameList, 6}, {Kind::NameList, 2}}));
    EXPECT_EQ(info.TableRefsForCommand("urge writ", GameVersion::C1), Refs());
}

TEST(ReferenceValueDecode, ReadsTableFilesLineByLine) {
    TestFolder folder;
    // Only the first bar divides, so "a|b " keeps its second bar and its blank but loses the
    // carriage return. Blanks around the number are allowed, and of two equal numbers the last
    // wins. Lines with a hash, without a number, without a name, with no bar or with a number too
    // large are left out. The last line counts without a line end, and its single byte e9, which
    // is no valid UTF-8, is read as é.
    const wxString path = folder.Write("names.txt", "#1|comment\r\n"
                                                    "12|a|b \r\n"
                                                    "  7|x\n"
                                                    "-3|y\n"
                                                    "8 |space before the bar\n"
                                                    "5|first\n5|last\n"
                                                    "abc|z\n|z\n13|\n14 abc\n99999999999|too large\n"
                                                    "6|caf\xe9");
    const ValueDecodeInfo::NameMap expected = {
        {12, "a|b "}, {7, "x"}, {-3, "y"}, {8, "space before the bar"}, {5, "last"}, {6, "caf\xc3\xa9"}};
    EXPECT_EQ(ValueDecodeInfo::LoadTableFile(path.utf8_string()), expected);

    // The mark at the start must not spoil the number of the first line, and valid UTF-8 must not
    // be converted again. The literal is split because "\xBF1" would be read as one longer escape.
    const wxString marked = folder.Write("marked.txt", "\xEF\xBB\xBF"
                                                       "1|caf\xc3\xa9\n");
    EXPECT_EQ(ValueDecodeInfo::LoadTableFile(marked.utf8_string()),
              (ValueDecodeInfo::NameMap{{1, "caf\xc3\xa9"}}));
    EXPECT_TRUE(ValueDecodeInfo::LoadTableFile("/nowhere").empty());
}

TEST(ReferenceValueDecode, LoadingAnotherGameLeavesNothingOfTheLastOne) {
    TestFolder folder;
    folder.Write("names.txt", "1|one\n");
    // Every name leads to the same file with one row, so an empty list afterwards means that Load
    // did not fill it for that game.
    const auto resolve = [&](const std::string&) { return folder.path / "names.txt"; };

    ValueDecodeInfo info;
    info.Load(GameVersion::C3, resolve);
    EXPECT_EQ(info.verbs.size(), 1u);
    info.SetAgentCategories({{0, "from a catalogue"}});
    // Loading the same game again also has to drop the categories set by hand: the one row gives
    // way to the 40 that Load supplies.
    info.Load(GameVersion::C3, resolve);
    EXPECT_EQ(info.agentCategories.size(), 40u);

    info.Load(GameVersion::C1, resolve);
    EXPECT_EQ(info.loadedGame, GameVersion::C1);
    // Messages exist in C1 and are read anew, while the lists that C1 lacks must not keep their C3
    // rows.
    EXPECT_EQ(info.messages.size(), 1u);
    EXPECT_TRUE(info.caChannels.empty() && info.nouns.empty() && info.verbs.empty());
    EXPECT_TRUE(info.agentCategories.empty());
}

TEST(ReferenceValueDecode, EveryTableOfAGameIsShipped) {
    for (const GameVersion game : allGames) {
        SCOPED_TRACE(GameFolderName(game));
        ValueDecodeInfo info;
        info.Load(game, [&](const std::string& name) {
            return DataDirectoryManager::ResolveDataFile(game, name).utf8_string();
        });
        for (const DecodeTableInfo& table : info.ListTables(Kind::NameList, game))
            EXPECT_FALSE(info.NameTable(table.tableId)->empty()) << table.displayName;

        // Both lists must agree in every game; in C1 they agree by being empty.
        EXPECT_EQ(info.nouns, info.agentCategories);
    }
}

TEST(ReferenceValueDecode, RulesFitTheDictionaries) {
    // There is one type letter for each argument, so the length of the string is their number.
    const auto hasArgument = [](const CAOSSyntaxEntry* entry, std::size_t index) {
        // A word without arguments stands for its own value.
        return entry && (index == 0 || index < entry->argumentTypes.size());
    };
    for (const GameVersion game : allGames) {
        CAOSSyntax syntax;
        // Without the dictionary each rule below would fail, so the test stops here.
        ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax")));
        for (const DecodeRule& rule : ValueDecodeInfo::Rules()) {
            if (!(rule.gameMask & GameFamilyMask(game))) continue;
            // A word may be a command, a function or both, and one form with enough arguments will
            // do.
            EXPECT_TRUE(hasArgument(syntax.FindCommand(rule.command), rule.argIndex) ||
                        hasArgument(syntax.FindFunction(rule.command), rule.argIndex))
                << GameFolderName(game) << ": " << rule.command << " " << rule.argIndex;
        }
    }
}

TEST(ReferenceObjectFlags, FollowTheGame) {
    const auto nameOf = [](FlagTable table, int value) -> std::string {
        const auto row = std::ranges::find(table, value, &FlagRow::value);
        return row == table.end() ? "" : row->name;
    };
    // An unknown game falls back to a table in which 64 has the same name as in C1.
    EXPECT_EQ(nameOf(AttrFlags(GameVersion(-1)), 64), "Wallbound");
    EXPECT_EQ(nameOf(AttrFlags(GameVersion::C2), 64), "Has Boundaries");
    EXPECT_EQ(nameOf(AttrFlags(GameVersion::SM), 64), "Suffer Collisions");
    // "Can Eat" is 64 in C2 but 16 in CV, so a flag's number means nothing without its game.
    EXPECT_EQ(nameOf(BhvrPermissions(GameVersion::C2), 64), "Can Eat");
    EXPECT_EQ(nameOf(BhvrPermissions(GameVersion::CV), 16), "Can Eat");

    const std::vector<NamedFlagTable> tables = FlagTablesForGame(GameVersion::C3);
    // Stops the test before the indexes below could reach past the end.
    ASSERT_EQ(tables.size(), 2u);
    EXPECT_STREQ(tables[0].name, "ATTR");
    EXPECT_EQ(tables[0].rows.size(), 14u);
    EXPECT_EQ(tables[1].rows.size(), 6u);
}
