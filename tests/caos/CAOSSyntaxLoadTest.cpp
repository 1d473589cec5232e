/*
 * Loads dictionaries in the text format, one entry a line with fields between bars, and checks
 * what the lookups then give. Loading replaces the former words, adds the script words a file
 * lacks and sets up the block words, which do not depend on the file. A tick list is read
 * afterwards, into a dictionary that is already loaded, and overrides the tick behaviour its
 * entries came with.
 */
#include "caos/CAOSSyntax.h"
#include "caos/TickBehavior.h"
#include "support/TestFolder.h"

using enum CAOSSyntaxKind;

TEST(CaosSyntaxLoad, ReadsTheTextFormat) {
    const TestFolder folder;
    CAOSSyntax syntax;
    // The fields are kind, name, argument types, category, tick behaviour and description. An
    // entry needs five bars, so short with four is dropped and closed is kept with an empty
    // description. Further bars belong to the description. An entry without a name is dropped too.
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", "# comment|x|||same|\r\n"
                                                        "command|TARG|a a|Agents|same|one | two\r\n"
                                                        "Command|odd||||text\n"
                                                        "lvalue|cls2|ii||same|family genus species\n"
                                                        "command|short|a|b|\n"
                                                        "command|closed|a|b||\n"
                                                        "command|||b|same|no name\n"
                                                        "command|few|a|b\n"
                                                        "command|scrp|iii|||own")));
    EXPECT_TRUE(syntax.loaded);
    const CAOSSyntaxEntry* targ = syntax.FindCommand("targ");
    ASSERT_TRUE(targ);
    EXPECT_EQ(targ->kind, Command);
    EXPECT_EQ(targ->argumentTypes, "aa");
    EXPECT_EQ(targ->category, "Agents");
    EXPECT_EQ(targ->tickBehaviour, "same");
    EXPECT_EQ(targ->description, "one | two");
    // endm, iscr and rscr are not in the file and have been added, while scrp comes from it.
    EXPECT_EQ(syntax.allNames, (std::set<std::string, std::less<>>{"targ", "odd", "cls2", "closed", "scrp",
                                                                   "endm", "iscr", "rscr"}));
    // The kind is compared with its case, so Command is not recognised, yet the word is kept.
    EXPECT_EQ(syntax.GetTokenKind("odd"), Unknown);
    EXPECT_EQ(syntax.GetTokenKind("scrp"), Command);
    EXPECT_TRUE(syntax.FindFunction("cls2")->isClassifierCommand);
    EXPECT_TRUE(syntax.FindClassifierCommand("cls2"));
}

TEST(CaosSyntaxLoad, StartsEmptyAndKeepsNothingOfTheLastGame) {
    const TestFolder folder;
    CAOSSyntax syntax;
    // Before the first load the lists of block words are empty, but BlockFamily already answers.
    EXPECT_FALSE(syntax.IsBlockOpener("doif"));
    EXPECT_EQ(syntax.BlockFamily("RETN").family, "subr");
    EXPECT_EQ(syntax.BlockFamily("RETN").role, BlockRole::Closer);
    EXPECT_EQ(syntax.BlockFamily("goto").role, BlockRole::None);

    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", "")));
    // These four are scrp, endm, iscr and rscr. They do not count as words, so an empty file can
    // be told from a real dictionary.
    EXPECT_EQ(syntax.entries.size(), 4u);
    EXPECT_FALSE(syntax.HasWords());
    const std::string whole = "command|doif||||\ncommand|setv||||\ncommand|targ||||\ncommand|wait||||\n";
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", whole)));
    EXPECT_TRUE(syntax.HasWords());
    // A line has 17 characters, so 40 leave doif, setv and the start of a third line. That is too
    // little for HasWords, and targ and wait must not linger from the load before.
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", whole.substr(0, 40))));
    EXPECT_FALSE(syntax.HasWords());
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", "")));
    EXPECT_TRUE(syntax.FindCommand("scrp")->isScriptHeader);
    EXPECT_EQ(syntax.FindCommand("scrp")->classifierArgumentCount, 4);
    EXPECT_EQ(syntax.blockOpeners.size(), 13u);
    EXPECT_EQ(syntax.blockClosers.size(), 8u);
    EXPECT_EQ(syntax.blockMiddles.size(), 2u);

    EXPECT_FALSE(syntax.Load(folder.Path("missing")));
    // A failed load clears the words, but the block words are there afterwards, in either case of
    // letters.
    EXPECT_FALSE(syntax.loaded);
    EXPECT_TRUE(syntax.allNames.empty());
    EXPECT_TRUE(syntax.IsBlockOpener("DoIf"));
}

TEST(CaosSyntaxLoad, TickFileDecidesForEveryCommand) {
    const TestFolder folder;
    CAOSSyntax syntax;
    ASSERT_TRUE(syntax.Load(folder.Write("caos.syntax", "command|wait|i||same|\n"
                                                        "command|setv|vi||next|\n"
                                                        "rvalue|rand|ii||next|\n")));
    // A missing list changes nothing, so setv keeps the behaviour from its dictionary.
    EXPECT_FALSE(TickBehavior::Load(syntax, folder.Path("missing")));
    EXPECT_EQ(syntax.FindCommand("setv")->tickBehaviour, "next");
    // Once read, the list speaks for the words it leaves out as well: wait and rand become next,
    // and setv falls back to same. Names match in either case and without the white space behind
    // them. endm stays same even though it is listed.
    ASSERT_TRUE(TickBehavior::Load(syntax, folder.Write("tick.txt", "# list\n\nWAIT \r \r\n endm\nrand\n")));
    EXPECT_EQ(syntax.FindCommand("wait")->tickBehaviour, "next");
    EXPECT_EQ(syntax.FindCommand("setv")->tickBehaviour, "same");
    EXPECT_EQ(syntax.FindCommand("endm")->tickBehaviour, "same");
    EXPECT_EQ(syntax.FindCommand("rand")->tickBehaviour, "next");
}
