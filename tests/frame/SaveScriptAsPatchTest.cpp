#include <wx/button.h>
#include <wx/choicdlg.h>
#include <wx/infobar.h>
#include <wx/testing.h>

#include "connection/C1C2SocketConnection.h"
#include "editor/FetchedScript.h"
#include "patch/PatchEditorPanel.h"
#include "preferences/CommandIds.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

class FrameSaveAsPatch : public MainWindowTest {
protected:
    FrameSaveAsPatch() {
        frame->SetGameVersion(GameVersion::C2);
        engine.Answer("dde: scrp 2 3 4 9", "inst,wait 1,endm");
    }

    CaosEditorPanel& OpenScript(const std::string& last) {
        CaosEditorPanel* editor = OpenFetchedScript(*frame, {2, 3, 4, 9}, "inst,wait 1,endm", true);
        SetCodeText(*editor->control, "scrp 2 3 4 9\ninst\n" + last + "\nendm\n");
        return *editor;
    }

    FakeEngine engine{
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort}};
    const TestFolder folder;
};

// Answers the choice of a patch with its last one.
class LastPatch : public wxExpectModalBase<wxSingleChoiceDialog, LastPatch> {
protected:
    int OnInvoked(wxSingleChoiceDialog* dialog) const override {
        dialog->SetSelection(1);
        return wxID_OK;
    }
};

} // namespace

TEST_F(FrameSaveAsPatch, EditsGoIntoANewAndIntoAnOpenPatch) {
    OpenScript("wait 2");
    Choose(CommandId::FileSaveAsPatch);
    PatchEditorPanel* patch = frame->GetActivePatchEditor();
    ASSERT_TRUE(patch);
    EXPECT_EQ(patch->CountOperations({2, 3, 4, 9}), 1u);
    EXPECT_EQ(patch->GetDocumentTitle(), "Untitled Patch *");

    OpenScript("wait 3");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_NO));
    EXPECT_EQ(patch->CountOperations({2, 3, 4, 9}), 2u);
    OpenScript("wait 4");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(patch->CountOperations({2, 3, 4, 9}), 1u);
    EXPECT_EQ(frame->GetActivePatchEditor(), patch);
}

TEST_F(FrameSaveAsPatch, NothingHappensWithoutAChangeOrAgainstTheUsersWill) {
    OpenScript("wait 1");
    ModalAnswers answers{wxID_OK, wxID_CANCEL};
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(answers.messages.back(), "No event script changes to save as a patch.");

    CaosEditorPanel& editor = OpenScript("wait 2");
    editor.SetEngineBaseline("inst,wait 0,endm", GameVersion::C2);
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(answers.messages.back(),
              "Before making the patch:\n\n- The game's script 2 3 4 9 has changed since "
              "the editor opened it. The patch starts from the script as it was then.");
    EXPECT_EQ(frame->GetPatchEditorCount(), 0);
}

TEST_F(FrameSaveAsPatch, AScriptIsComparedWithTheGameThatGaveIt) {
    OpenScript("wait 2");
    frame->SetGameVersion(GameVersion::C1); // as a document does
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
    ASSERT_TRUE(frame->GetActivePatchEditor());
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("a.patch")));
    EXPECT_NE(folder.Read("a.patch").find("edit 2 3 4 9"), std::string::npos) << folder.Read("a.patch");
}
