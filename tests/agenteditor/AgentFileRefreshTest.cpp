/*
 * Checks that RefreshAgentFiles replaces bundled files with those of the same name in a folder,
 * and that the AgentFileRefresh it returns words the outcome for the user. Files open in a tab are
 * skipped and reported, while names without a usable match are left alone.
 */
#include "agenteditor/AgentFileRefresh.h"

#include "formats/RawBytes.h"
#include "support/TestFolder.h"

TEST(AgenteditorAgentFileRefresh, TakesFilesOfTheSameName) {
    const TestFolder folder;
    // This lies beside the folder being refreshed from, so the stored name "../secret" would reach
    // it if paths were followed.
    folder.Write("secret", "mine");
    folder.Write("new/Ball.C16", "new ball");
    folder.Write("new/same.wav", "same");
    folder.Write("new/open.catalogue", "new text");
    // Creates a directory named folder.s16, which must not be taken for a file.
    folder.Write("new/folder.s16/x", "");
    AgentDocument document;
    document.files = {{"ball.c16", true, {Bytes("old"), Bytes("packed")}},
                      {"same.wav", true, {Bytes("same"), Bytes("packed")}},
                      {"open.catalogue", true, Bytes("old")},
                      {"../secret", false, Bytes("old")},
                      {"", false, Bytes("old")},
                      {"folder.s16", false, Bytes("old")},
                      {"none.s16", false, Bytes("old")}};

    // The callback tells which files are open in a tab; here that is index 2, open.catalogue.
    const AgentFileRefresh refresh =
        RefreshAgentFiles(document, folder.Path("new"), [](int file) { return file == 2; });
    EXPECT_EQ(Text(document.files[0].data), "new ball");
    // The packed copy belonged to the old bytes, so it has to go with them. same.wav has equal
    // content, keeps its packed copy and isn't reported as updated.
    EXPECT_TRUE(document.files[0].data.Packed().empty());
    EXPECT_FALSE(document.files[1].data.Packed().empty());
    for (std::size_t i = 2; i < document.files.size(); ++i)
        EXPECT_EQ(Text(document.files[i].data), "old") << document.files[i].name;
    EXPECT_TRUE(refresh.HasProblems());
    EXPECT_EQ(
        refresh.Report().utf8_string(),
        "Updated 1 file from the folder:\n• ball.c16\n\nSkipped 1 file open in an editor tab (close the "
        "tab and refresh again):\n• open.catalogue\n");
}

TEST(AgenteditorAgentFileRefresh, ReportsWhatCannotBeRead) {
    AgentFileRefresh refresh;
    EXPECT_FALSE(refresh.HasProblems());
    EXPECT_EQ(refresh.Report(), "No bundled files were updated.\n");
    refresh.updated = {"a", "b"};
    refresh.unreadable = {"c: locked"};
    EXPECT_TRUE(refresh.HasProblems());
    EXPECT_EQ(refresh.Report().utf8_string(),
              "Updated 2 files from the folder:\n• a\n• b\n\nCould not read:\n• c: locked\n");
}
