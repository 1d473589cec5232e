/*
 * Adds lines to the command history and loads them again through real files, one for each game.
 * Memory and file both run from newest to oldest, and lines are escaped so that each takes one row
 * in the file.
 */
#include "commandline/CommandHistory.h"

#include <sys/stat.h>

#include "support/TestFolder.h"

namespace {

struct CommandlineHistory : testing::Test {
    TestFolder folder;
    CommandHistory history;

    // Loads into the same object again, so the result shows what the file holds and not what was
    // added before.
    std::string Loaded(GameVersion game = GameVersion::C3) {
        history.Load(folder.Path(), game);
        std::string lines;
        for (const wxString& line : history.Lines())
            lines += line.utf8_string() + ";";
        return lines;
    }
};

} // namespace

TEST_F(CommandlineHistory, KeepsEachGamesLinesWithTheirBreaks) {
    EXPECT_EQ(Loaded(), "");
    // The second "one" repeats the newest line and is skipped, but the last one is kept because
    // other lines lie between. Breaks are written as "\n" and backslashes are doubled to keep the
    // two apart.
    for (const char* line : {"one", "one", "two\nlines", "C:\\new", "one"})
        history.Add(line);
    EXPECT_EQ(folder.Read("history/c3.history"), "one\r\nC:\\\\new\r\ntwo\\nlines\r\none\r\n");
    EXPECT_EQ(Loaded(GameVersion::CV), "");
    EXPECT_EQ(Loaded(), "one;C:\\new;two\nlines;one;");

    // An unknown escape and a backslash at the end are kept as they are, and blank rows are
    // skipped.
    folder.Write("history/c3.history", "\n a\\tb\\\r\n\r\n");
    EXPECT_EQ(Loaded(), " a\\tb\\;");
}

TEST_F(CommandlineHistory, HoldsTheNewestThousand) {
    std::string many;
    for (int i = 0; i < 1500; ++i)
        many += std::to_string(i) + "\n";
    folder.Write("history/c3.history", many);
    Loaded();
    // Loading keeps 0 to 999. The new line goes in front and pushes out 999, which leaves 998 as
    // the oldest.
    history.Add("new");
    EXPECT_EQ(history.Lines().size(), 1000u);
    EXPECT_EQ(history.Lines().back(), "998");
}

TEST_F(CommandlineHistory, TakesOverTheOlderFileOnce) {
    // The older format has no escapes, so the backslash and the "n" must stay two characters.
    folder.Write("history/c1.txt", "a\\n\nb");
    EXPECT_EQ(Loaded(GameVersion::C1), "a\\n;b;");
    EXPECT_FALSE(wxFileExists(folder.Path("history/c1.txt")));
    EXPECT_EQ(Loaded(GameVersion::C1), "a\\n;b;");

    // Once the newer file exists, the older one is neither read nor deleted.
    folder.Write("history/c1.txt", "older");
    EXPECT_EQ(Loaded(GameVersion::C1), "a\\n;b;");
    EXPECT_TRUE(wxFileExists(folder.Path("history/c1.txt")));
}

TEST_F(CommandlineHistory, NeverWritesOverAFileThatItCouldNotRead) {
    // A directory in the file's place makes reading fail even for users whom file permissions do
    // not stop.
    std::filesystem::create_directories(folder.path / "history/c3.history");
    EXPECT_EQ(Loaded(), "");
    history.Add("new");
    EXPECT_TRUE(std::filesystem::is_directory(folder.path / "history/c3.history"));

    std::filesystem::remove(folder.path / "history/c3.history");
    const wxString path = folder.Write("history/c3.history", "old");
    chmod(path.utf8_str(), 0);
    if (std::ifstream(path.utf8_string())) GTEST_SKIP() << "this user can read everything";
    EXPECT_EQ(Loaded(), "");
    history.Add("new");
    // The permission is restored first so that the test itself can read the file.
    chmod(path.utf8_str(), 0600);
    EXPECT_EQ(folder.Read("history/c3.history"), "old");
}
