/*
 * Checks that starting the engine's profiler and saving its report give the right script output
 * and file, with the engine's answers set by the tests.
 */
#include "inspect/InspectedGameTest.h"
#include "support/FileDialogAnswer.h"
#include "support/TestFolder.h"

class FrameCaosProfile : public InspectedGameTest {};

TEST_F(FrameCaosProfile, TheReportIsSavedAsItCame) {
    Choose(CommandId::DebugProfileStart);
    EXPECT_EQ(ScriptOutput(), "Profile started.");
    engine.Answer("dbg: prof", "script,ticks\r\n2 15 1000 9,\xE9\n");
    const TestFolder folder;
    const wxString path = folder.Path("profile.csv");
    wxTEST_DIALOG(Choose(CommandId::DebugProfileReport), FileDialogAnswer(path));
    // The carriage return, the bare line feed and the byte E9, which is not valid UTF-8 here, must
    // reach the file unchanged.
    EXPECT_EQ(folder.Read("profile.csv"), "script,ticks\r\n2 15 1000 9,\xE9\n");
    EXPECT_EQ(ScriptOutput(), "Profile started.\nProfile report saved to " + path.utf8_string());
}

TEST_F(FrameCaosProfile, AnErrorOfTheEngineIsTold) {
    engine.Answer("dbg: cpro", "", 3);
    wxTEST_DIALOG(Choose(CommandId::DebugProfileStart), wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(ScriptOutput(), "");
}
