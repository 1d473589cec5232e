/*
 * Writes an agent's remove script out as a Creatures 1 COB and reads it back, then checks the
 * refusals in both directions. The file carries the script in the install slot of its agent, and
 * that is where the import looks for it. Each test works on a real file in a temporary folder.
 */
#include "cobeditor/CobRemover.h"

#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/PumpCob.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "support/TestFolder.h"

TEST(CobeditorCobRemover, TakesTheRemoveScriptOutAndIn) {
    const TestFolder folder;
    const wxString path = folder.Path("pump.rcb");
    const CobDocument document = PumpCob();
    wxString error;
    ASSERT_TRUE(ExportRemover(path, document, 0, error)) << error;
    CobDocument remover;
    ASSERT_TRUE(ReadCob(path, remover, error)) << error;
    EXPECT_EQ(remover.game, CobGame::Creatures1);
    // The pump's name ends in a NUL in the document, which must be gone before " Remover" is
    // appended.
    EXPECT_EQ(remover.agents[0].name, "Pump Remover");
    EXPECT_EQ(remover.agents[0].quantity, 255);
    std::string script;
    ASSERT_TRUE(ReadRemover(path, script, error)) << error;
    EXPECT_EQ(script, document.agents[0].removeScript);

    // The length is needed because a plain literal would end at the NUL. Reading leaves that byte
    // out.
    remover.agents[0].installScripts = {std::string("kill\0 targ", 10)};
    ASSERT_TRUE(SaveCob(path, remover, error)) << error;
    ASSERT_TRUE(ReadRemover(path, script, error)) << error;
    EXPECT_EQ(script, "kill targ");
}

TEST(CobeditorCobRemover, SaysWhatIsMissing) {
    const TestFolder folder;
    const wxString path = folder.Path("other.cob");
    wxString error;
    EXPECT_FALSE(ExportRemover(path, PumpCob(), 1, error));
    EXPECT_EQ(error, "This COB has no remove script to export");
    EXPECT_FALSE(ExportRemover(path, NewCobDocument(CobGame::Creatures1), 0, error));
    EXPECT_EQ(error, "Only Creatures 2 COBs support exporting a remove script as an RCB.");
    EXPECT_FALSE(wxFileExists(path));

    // A failed import must not touch the caller's string, so "old" has to outlive both refusals.
    std::string script = "old";
    ASSERT_TRUE(SaveCob(path, PumpCob(), error)) << error;
    EXPECT_FALSE(ReadRemover(path, script, error));
    EXPECT_EQ(error, "Selected file is not a C1 RCB / COB");
    ASSERT_TRUE(SaveCob(path, NewCobDocument(CobGame::Creatures1), error)) << error;
    EXPECT_FALSE(ReadRemover(path, script, error));
    EXPECT_EQ(error, "Selected RCB has no install script to import");
    EXPECT_EQ(script, "old");
}
