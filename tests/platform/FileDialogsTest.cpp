#include "platform/FileDialogs.h"

#include <wx/msgdlg.h>

#include "support/FileDialogAnswer.h"
#include "support/TestFolder.h"

namespace {

const FileDialogSetup saving{
    "Save", "Agents (*.agent)|*.agent|Web (*.html;*.htm)|*.html;*.htm|All Files (*.*)|*.*", "", ""};

} // namespace

TEST(PlatformFileDialogs, ANameWithoutAnExtensionGetsThatOfTheType) {
    const TestFolder folder;
    struct Case {
        int type;
        const char *typed, *saved;
    };
    const Case cases[] = {
        {0, "Ball", "Ball.agent"}, {0, "Ball 1.2", "Ball 1.2.agent"}, {0, "ball.pray", "ball.pray"},
        {1, "page", "page.html"},  {2, "script", "script"},
    };
    for (const Case& each : cases) {
        wxString path;
        wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving),
                      FileDialogAnswer(folder.Path(each.typed), each.type));
        EXPECT_EQ(path, folder.Path(each.saved));
    }
}

TEST(PlatformFileDialogs, ASuggestedNameIsNoPath) {
    const TestFolder folder;
    struct Acceptance : wxExpectModalBase<wxFileDialog, Acceptance> {
        int OnInvoked(wxFileDialog* dialog) const override {
            EXPECT_EQ(dialog->GetFilename(), "In-out.agent");
            return wxID_CANCEL;
        }
    };
    wxTEST_DIALOG(ChooseFileToSave(nullptr, {"Save", saving.types, folder.Path(), "In/out"}), Acceptance());
}

TEST(PlatformFileDialogs, AsksAboutTheNameThatIsWritten) {
    const TestFolder folder;
    folder.Write("Ball.agent", "old");
    wxString path;
    wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving), FileDialogAnswer(folder.Path("Ball"), 0),
                  wxExpectModal<wxMessageDialog>(wxID_NO), FileDialogAnswer(folder.Path("Ball"), 0),
                  wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(path, folder.Path("Ball.agent"));
    wxTEST_DIALOG(path = ChooseFileToSave(nullptr, saving), wxExpectModal<wxFileDialog>("", wxID_CANCEL));
    EXPECT_EQ(path, "");
}
