/*
 * Treats stored file names as possible paths with either kind of slash, takes their extensions
 * without regard to case, and sorts a document's files into the lists that fill the fields.
 */
#include "agenteditor/StoredFileNames.h"

TEST(AgenteditorStoredFileNames, CanLookLikePaths) {
    EXPECT_EQ(BareStoredName("../../a/b.C16"), "b.C16");
    EXPECT_EQ(BareStoredName("C:\\a.b\\c"), "c");
    EXPECT_EQ(StoredFileExtension("C:\\a.b\\c"), "");
    EXPECT_TRUE(IsCatalogueName("Creatures.CATALOGUE"));
    EXPECT_TRUE(IsCatalogueName("x.catal"));
    EXPECT_FALSE(IsCatalogueName("x.cat"));
    EXPECT_FALSE(IsCatalogueName("catalogue"));
    EXPECT_TRUE(IsShaderPackName("a.OEshad"));
}

TEST(AgenteditorStoredFileNames, FillTheFieldsForFiles) {
    AgentDocument document;
    document.files = {{"ball.C16"}, {"norn.gen"}, {"a.wav"}, {"ball.s16"}, {"x.s32"}};
    // Genomes and galleries lose their extension, while sprites keep it. The two files named ball
    // therefore appear twice among the galleries, in the order of the document.
    const StoredFileLists lists = ListStoredFiles(document);
    EXPECT_EQ(lists.genomes, std::vector<wxString>{"norn"});
    EXPECT_EQ(lists.sprites, (std::vector<wxString>{"ball.C16", "ball.s16", "x.s32"}));
    EXPECT_EQ(lists.galleries, (std::vector<wxString>{"ball", "ball", "x"}));
}
