/*
 * Checks that Save and Save All write an editor's script back into the container file it belongs
 * to, and that Reload fetches it from there. Two fields tie the editor to its place, containerPath
 * and containerScriptKey, and the test changes the key to reach a script that the file lacks. The
 * bytes before and after the script must stay as they were.
 */
#include <wx/stc/stc.h>

#include "editor/CaosEditorPanel.h"
#include "preferences/CommandIds.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

using FrameSaveIntoContainer = MainWindowTest;

TEST_F(FrameSaveIntoContainer, TheSaveCommandsRewriteTheFileThatHoldsTheScript) {
    const TestFolder folder;
    CaosEditorPanel* editor =
        frame->NewCaosScriptWithText("toy.cob - Install Script", "inst", -1, -1, -1, -1, true);
    ASSERT_TRUE(editor);
    // One install script and no picture.
    const std::string head = std::string("\1\0", 2) + std::string(16, '\0') + std::string("\1\0\0\0\0\0", 6);
    const std::string tail = std::string(10, '\0') + "\3toy";
    editor->containerPath = folder.Write("toy.cob", head + "\4inst" + tail);
    editor->containerScriptKey = "cob1:install:0";
    editor->control->SetText("inst\nstop");
    Choose(CommandId::FileSave);
    EXPECT_FALSE(editor->IsModified());
    // The byte before the script is its length, so it grows from 4 to 9 with "inst,stop", whose
    // line break is stored as a comma.
    EXPECT_EQ(folder.Read("toy.cob"), head + "\x09inst,stop" + tail);

    editor->control->SetText("stop");
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("toy.cob"), head + "\4stop" + tail);

    // The file has only install script 0, so this key finds nothing: the save must leave the file
    // alone and the editor modified.
    editor->containerScriptKey = "cob1:install:1";
    editor->control->SetText("inst");
    Choose(CommandId::FileSave);
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(folder.Read("toy.cob"), head + "\4stop" + tail);

    const ModalAnswers answers{wxID_YES, wxID_YES};
    Choose(CommandId::FileReload);
    EXPECT_TRUE(wxString(Lines()).EndsWith("Reload failed: script 'cob1:install:1' no longer present in '" +
                                           editor->containerPath + "'."));
    EXPECT_EQ(editor->control->GetText(), "inst");
    editor->containerScriptKey = "cob1:install:0";
    Choose(CommandId::FileReload);
    EXPECT_EQ(editor->control->GetText(), "stop");
    EXPECT_FALSE(editor->IsModified());
}
