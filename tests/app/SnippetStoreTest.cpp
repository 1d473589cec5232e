/*
 * Checks the store of snippets and substitutions, from loading and saving its text files to
 * expanding them in a command. Both kinds have a common file and one of the game, here c3.txt,
 * whose entries hide common ones of the same name. The tests compare the files themselves as well
 * as the merged lists, since an edit must leave unrelated lines alone. List writes entries as
 * name=body and marks common ones with a star.
 */
#include "app/SnippetStore.h"

#include <sys/stat.h>

#include "support/TestFolder.h"

namespace {

struct AppSnippetStore : testing::Test {
    TestFolder folder;
    SnippetStore store;
    wxString error;

    AppSnippetStore() {
        store.baseFolder = folder.path.string();
        store.SetBuiltinNames({"help", "snip"});
    }
    static std::string List(const std::vector<SnippetEntry>& entries) {
        wxString list;
        for (const SnippetEntry& entry : entries)
            list += entry.name + "=" + entry.body + (entry.common ? "*;" : ";");
        return list.utf8_string();
    }
    // Replaces both files and loads them again, so a test can start from known text.
    std::string LoadSnippets(const std::string& common, const std::string& game) {
        folder.Write("snippets/common.txt", common);
        folder.Write("snippets/c3.txt", game);
        store.Load();
        return List(store.Snippets());
    }
    std::string ErrorOfSnippetName(const wxString& name) {
        return store.ValidateSnippetName(name, error) ? "" : error.utf8_string();
    }
};

} // namespace

TEST_F(AppSnippetStore, LoadsBothFilesAndTheGamesOwnEntryWins) {
    store.Load();
    EXPECT_TRUE(wxDirExists(folder.Path("snippets")));
    EXPECT_TRUE(wxDirExists(folder.Path("substitutions")));
    EXPECT_EQ(List(store.Snippets()), "");

    // Lines may end in CR LF, CR or LF, and a name without a body is no entry. HI replaces hi but
    // keeps its place in the order, and the later foo wins over the first.
    EXPECT_EQ(
        LoadSnippets("hi outv 1\r\n# comment\rx y\n\nlonely", "  foo   bar\tbaz  \nHI outv 2\nfoo last"),
        "HI=outv 2;x=y*;foo=last;");
    // The byte order mark is not part of the name. The lone byte E9 is not valid UTF-8 and is read
    // as é.
    EXPECT_EQ(LoadSnippets("\xEF\xBB\xBF"
                           "a \xC3\xA9",
                           "b \xE9"),
              "a=\xC3\xA9*;b=\xC3\xA9;");
}

TEST_F(AppSnippetStore, SavingChangesOnlyTheLinesOfTheName) {
    // The name x occurs twice, as names ignore case. Saving it rewrites the first line and removes
    // the second; changed lines keep their line ending, while the missing one after "y 3" is added
    // before z.
    LoadSnippets("", "# keep\r\nx 1\n  \nlonely\nX 2\ny 3");
    EXPECT_TRUE(store.SaveSnippet("x", "new ", false, error));
    EXPECT_TRUE(store.SaveSnippet("Lonely", "no more", false, error));
    EXPECT_TRUE(store.SaveSnippet("z", "last", false, error));
    EXPECT_EQ(folder.Read("snippets/c3.txt"), "# keep\r\nx new \n  \nLonely no more\ny 3\r\nz last\r\n");
    EXPECT_EQ(List(store.Snippets()), "x=new ;y=3;Lonely=no more;z=last;");
    EXPECT_TRUE(store.DeleteSnippet("Y", error));
    EXPECT_EQ(folder.Read("snippets/c3.txt"), "# keep\r\nx new \n  \nLonely no more\nz last\r\n");
    // False with an empty error means that there was nothing to delete, unlike a failure to write.
    EXPECT_FALSE(store.DeleteSnippet("y", error));
    EXPECT_EQ(error, "");
}

TEST_F(AppSnippetStore, AGamesOwnEntryTakesNothingFromTheOthers) {
    LoadSnippets("a 1\nb 2\n", "");
    EXPECT_TRUE(store.SaveSnippet("A", "3", false, error));
    EXPECT_TRUE(store.SaveSubstitution("me", "norn", true, error));
    EXPECT_TRUE(store.SaveSubstitution("me", "ettin", false, error));
    EXPECT_EQ(folder.Read("snippets/common.txt"), "a 1\nb 2\n");
    EXPECT_EQ(folder.Read("snippets/c3.txt"), "A 3\r\n");
    EXPECT_EQ(List(store.Snippets()), "A=3;b=2*;");
    EXPECT_EQ(List(store.Substitutions()), "me=ettin;");

    // Deleting the game's entry uncovers the common one; only a second deletion removes that as
    // well.
    EXPECT_TRUE(store.DeleteSnippet("A", error));
    EXPECT_TRUE(store.DeleteSubstitution("me", error));
    EXPECT_EQ(List(store.Snippets()), "a=1*;b=2*;");
    EXPECT_EQ(List(store.Substitutions()), "me=norn*;");
    EXPECT_TRUE(store.DeleteSnippet("a", error));
    EXPECT_EQ(List(store.Snippets()), "b=2*;");

    EXPECT_TRUE(store.SaveSubstitution("me", "ettin", false, error));
    // Saving as common also removes the game's line, which would otherwise go on hiding the new
    // text.
    EXPECT_TRUE(store.SaveSubstitution("me", "grendel", true, error));
    EXPECT_EQ(folder.Read("substitutions/common.txt"), "me grendel\r\n");
    EXPECT_EQ(folder.Read("substitutions/c3.txt"), "");
}

TEST_F(AppSnippetStore, FilesThatCannotBeWrittenLoseNothing) {
    LoadSnippets("a 1\n", "b 2\n");
    chmod((folder.path / "snippets/c3.txt").c_str(), 0444);
    EXPECT_FALSE(store.SaveSnippet("a", "3", false, error));
    EXPECT_EQ(error, "Could not write " + (folder.Path("snippets/c3.txt")));
    EXPECT_FALSE(store.DeleteSnippet("b", error));
    EXPECT_EQ(error, "Could not write " + (folder.Path("snippets/c3.txt")));
    // The old line would win over the moved one at the next start.
    EXPECT_FALSE(store.SaveSnippet("b", "3", true, error));
    EXPECT_EQ(List(store.Snippets()), "a=1*;b=2;");
    EXPECT_EQ(folder.Read("snippets/c3.txt"), "b 2\n");
}

TEST_F(AppSnippetStore, Names) {
    // The marker is reported before the space in "a%b c", and built-in names are compared without
    // regard to case.
    const std::pair<const char*, const char*> cases[] = {
        {"", "The name cannot be empty."},
        {"my snip$", "The name cannot contain spaces."},
        {"a%b c", "The name cannot contain '%' -- the command line uses it as a marker."},
        {"#a", "The name cannot contain '#' -- the command line uses it as a marker."},
        {"Help", "/Help is a built-in command. Choose another name."},
        {"x.y-#1", ""},
    };
    for (const auto& [name, message] : cases)
        EXPECT_EQ(ErrorOfSnippetName(name), message) << name;
    EXPECT_FALSE(store.SaveSnippet("a", " ", false, error));
    EXPECT_EQ(error, "The snippet body cannot be empty.");
    EXPECT_FALSE(store.SaveSnippet("a", "1\n2", false, error));
    EXPECT_EQ(error, "Put the snippet on one line before saving.");

    EXPECT_TRUE(ValidateSubstitutionName("a_1", error));
    EXPECT_FALSE(ValidateSubstitutionName(wxString('a', 65), error));
    EXPECT_EQ(error, "The name cannot be longer than 64 characters.");
    EXPECT_FALSE(ValidateSubstitutionName(L"\u00E9", error));
    EXPECT_EQ(error, "The name can only contain letters, digits, and '_'.");
}

TEST_F(AppSnippetStore, Expansion) {
    // Arguments that are missing become empty, and inserted text is not expanded again: in the
    // third case %* gives "%1 x", %% gives a percent sign, and the 1 stays. Unknown markers are
    // left as they are.
    const std::tuple<const char*, std::vector<wxString>, const char*> snippets[] = {
        {"outv %1 %2 %3", {"5", "7"}, "outv 5 7 "},
        {"a %* b", {}, "a  b"},
        {"%*%%1", {"%1", "x"}, "%1 x%1"},
        {"100%% 50% %0 %x %", {}, "100% 50% %0 %x %"},
    };
    for (const auto& [body, arguments, text] : snippets)
        EXPECT_EQ(ExpandSnippetArguments(body, arguments), text);

    folder.Write("substitutions/common.txt", "ag 1\nagent 2\nnested $agent\n");
    store.Load();
    // The longest known name wins: $agents is agent, giving 2, followed by an s, and not ag. A
    // double dollar sign stands for a single one, and the result of nested is not expanded again.
    const std::pair<const char*, const char*> substitutions[] = {
        {"$agent", "2"},  {"$agents $AG", "2s 1"}, {"$ag_x", "1_x"},
        {"$x $", "$x $"}, {"$$agent", "$agent"},   {"$nested", "$agent"},
    };
    for (const auto& [text, expanded] : substitutions)
        EXPECT_EQ(store.ExpandSubstitutions(text), expanded) << text;
}
