/*
 * Loads the data files that come with each game and checks that they fit together. The syntax
 * dictionary is the base: the tick file, the reference and the tests of single commands are
 * measured against it. Event names are compared between two files of their own. An ASSERT ends the
 * whole test, so the games after a file that fails to load are not tried, while an EXPECT lets the
 * loop go on.
 */
#include "DataDirectoryManager.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "caos/DataFile.h"
#include "caos/TickBehavior.h"

namespace {

constexpr GameVersion allGames[] = {GameVersion::C1, GameVersion::C2, GameVersion::C3, GameVersion::CV,
                                    GameVersion::SM};

} // namespace

// Checks the dictionary entry by entry first, then the words that must be there in every game.
TEST(CaosShippedData, DictionariesAreWhole) {
    for (const GameVersion game : allGames) {
        SCOPED_TRACE(GameFolderName(game));
        const wxString path = DataDirectoryManager::ResolveDataFile(game, "caos.syntax");
        CAOSSyntax syntax;
        ASSERT_TRUE(syntax.Load(path));

        for (const auto& [name, entry] : syntax.entries) {
            EXPECT_NE(entry.kind, CAOSSyntaxKind::Unknown) << name;
            // A letter outside this set means a misspelt argument list. A new argument type has to
            // be added to the set as well.
            EXPECT_EQ(entry.argumentTypes.find_first_not_of("#ISabcdfimpsv"), std::string::npos) << name;
            const std::size_t blank = name.find(' ');
            if (blank == std::string::npos) continue;
            // A command of several words needs its first word as an entry of its own, of kind
            // Prefix: "new: simp" needs "new:".
            EXPECT_EQ(syntax.GetTokenKind(name.substr(0, blank)), CAOSSyntaxKind::Prefix) << name;
        }
        for (const char* word : {"doif", "else", "endi", "reps", "repe", "loop", "untl", "ever", "enum",
                                 "next", "subr", "retn", "gsub", "scrp", "endm"})
            EXPECT_EQ(syntax.GetTokenKind(word), CAOSSyntaxKind::Flow) << word;
        for (const char* word : {"doif", "untl"})
            EXPECT_EQ(syntax.FindCommand(word)->argumentTypes, "c") << word;

        const CAOSSyntaxEntry* header = syntax.FindClassifierCommand("scrp");
        ASSERT_TRUE(header);
        EXPECT_EQ(header->classifierArgumentCount, 4);
        for (const char* word : {"enum", "totl", "rtar"})
            EXPECT_TRUE(syntax.FindClassifierCommand(word)) << word;
        // The comparison demands both directions: the command must take a classifier in the games
        // of the C3 era and must not be found as such in the others.
        EXPECT_EQ(syntax.FindClassifierCommand("new: simp") != nullptr, IsC3Era(game));
    }
}

// TickBehavior::Load writes the contents of the tick file into the loaded syntax, so the syntax
// has to be loaded first.
TEST(CaosShippedData, ScriptsWaitAfterTheCommandsOfTheTickFile) {
    for (const GameVersion game : {GameVersion::C3, GameVersion::CV, GameVersion::SM}) {
        CAOSSyntax syntax;
        ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax")));
        const wxString path = DataDirectoryManager::ResolveDataFile(game, "tick_behavior.txt");
        ASSERT_TRUE(TickBehavior::Load(syntax, path));

        std::vector<std::string> names;
        // The file is read a second time as plain lines, which gives the names to look up. A name
        // the dictionary does not know would otherwise go unnoticed.
        ASSERT_TRUE(ReadDataFileLines(path, names));
        for (const std::string& name : names) {
            ASSERT_TRUE(syntax.FindCommand(name)) << name;
            EXPECT_EQ(syntax.FindCommand(name)->tickBehaviour, "next") << name;
        }
        // Guards against a loader that marks everything: a command the file does not name must
        // keep "same".
        EXPECT_EQ(syntax.FindCommand("setv")->tickBehaviour, "same");
    }
}

TEST(CaosShippedData, EveryWordIsExplained) {
    for (const GameVersion game : allGames) {
        SCOPED_TRACE(GameFolderName(game));
        CAOSSyntax syntax;
        ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax")));
        CAOSReference reference;
        if (IsC3Era(game))
            reference.MergeSyntax(syntax);
        else
            reference.Load(DataDirectoryManager::ResolveDataFile(game, "caos.reference"), syntax);

        for (const std::string& name : syntax.allNames)
            EXPECT_TRUE(reference.Find(name)) << name;
        for (const auto& [name, entry] : reference.entries) {
            EXPECT_FALSE(entry.kindName.empty() || entry.description.empty()) << name;
            // In the syntax line one blank stands before each argument, so the blanks left after
            // taking off those of the name give the number of arguments. For a name of two words
            // and a line of five words that is 4 - 1 = 3. A doubled blank would count as an
            // argument too many.
            const auto blanks = std::ranges::count(entry.syntax, ' ') - std::ranges::count(entry.name, ' ');
            EXPECT_EQ(blanks, std::ssize(entry.argumentTypes)) << name << ": " << entry.syntax;
        }
    }
}

// The event names in script_events.txt must equal those that ClassifierNames gives for the same
// number.
TEST(CaosShippedData, EventsHaveOneNameEverywhere) {
    for (const GameVersion game : allGames) {
        SCOPED_TRACE(GameFolderName(game));
        ClassifierNames names;
        names.gameVersion = game;
        EXPECT_TRUE(names.Load(DataDirectoryManager::ResolveDataFile(game, "ClassifierNames.txt")));
        EXPECT_FALSE(names.familyNames.empty() || names.genusNames.empty() || names.speciesNames.empty());

        std::vector<std::string> rows;
        ASSERT_TRUE(
            ReadDataFileLines(DataDirectoryManager::ResolveDataFile(game, "script_events.txt"), rows));
        // In a row such as "9|Tick" std::stoi stops at the bar and yields 9, and the text behind
        // the bar is the name. In a row without a bar npos + 1 wraps to 0, so the whole row is
        // compared.
        for (const std::string& row : rows)
            EXPECT_EQ(row.substr(row.find('|') + 1), names.EventName(std::stoi(row)));
    }
}
