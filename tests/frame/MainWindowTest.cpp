/*
 * Runs each test twice, once with child windows and once docked, to check that documents, status
 * line, focus, themes and closing behave alike in both. Tests send menu commands or real key
 * strokes to the frame and then read titles, status fields and focus, or even the pixels of the
 * screen. Some close the window and open it again, because preferences and the dictionary are read
 * at the start.
 */
#include <gtest/gtest.h>

#include <wx/filename.h>
#include <wx/popupwin.h>
#include <wx/uiaction.h>

#include "DataDirectoryManager.h"
#include "agenteditor/AgentEditorPanel.h"
#include "app/CommandIds.h"
#include "caos/CAOSSyntax.h"
#include "cobeditor/CobEditorPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/Appearance.h"
#include "platform/KeyboardFocus.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/ScreenPicture.h"
#include "window/DocumentTree.h"

namespace {

// What users find in both layouts.
class MainWindow : public MainWindowTest, public testing::WithParamInterface<Layout> {
protected:
    // The test parameter is the layout, and it has to reach the base class before the window is
    // made.
    MainWindow() : MainWindowTest(GetParam()) {}

    void ChooseTheme(int theme) {
        // The preference is set first, since ApplyPreferences works from it. Settling lets the
        // windows repaint before anything looks at their colours.
        preferences.theme = theme;
        SetApplicationAppearance(theme);
        frame->ApplyPreferences();
        Settle();
    }

    // How much of the window is brighter than a middle grey, in percent.
    int BrightPart() {
        // The picture is cut from the whole screen, so the frame must be visible and uncovered.
        const wxImage picture = ScreenPicture().GetSubImage(frame->GetScreenRect());
        // A grey image still has three equal bytes for each pixel, so reading every third byte is
        // enough.
        const wxImage grey = picture.ConvertToGreyscale();
        const int size = picture.GetWidth() * picture.GetHeight();
        int bright = 0;
        for (int i = 0; i < size; ++i)
            bright += grey.GetData()[3 * i] > 128;
        // Multiplying before dividing keeps the share from becoming 0: 50 bright pixels of 200
        // give 25. Fractions are dropped.
        return 100 * bright / size;
    }
};

INSTANTIATE_TEST_SUITE_P(FrameLayout, MainWindow, testing::Values(ChildWindows, Docked),
                         [](const auto& layout) {
                             // The name becomes part of the test's name, where only letters,
                             // digits and underscores are allowed.
                             return std::string(layout.param == Docked ? "Docked" : "ChildWindows");
                         });

} // namespace

TEST_P(MainWindow, DocumentsAreNumberedNamedAndFound) {
    EXPECT_EQ(frame->GetActiveDocumentIndex(), -1);
    EXPECT_EQ(frame->GetActiveCaosEditor(), nullptr);
    // With no document open, the command has nothing to go to and must cope with that.
    Choose(CommandId::WindowNext);

    CaosEditorPanel* first = frame->NewCaosScript("", true);
    CaosEditorPanel* file = frame->NewCaosScriptWithText("toy.cos", "inst", 2, 13, 100, 9, true);
    file->SetOrigin(ScriptOrigin::InFile("/home/ann/toy.cos"));
    CaosEditorPanel* live = frame->NewCaosScriptWithText("toy", "inst", 2, 13, 100, 9, false);
    EXPECT_EQ(frame->GetActiveCaosEditor(), file);
    Modify(*first);
    EXPECT_EQ(OpenTitles(), "• Untitled 1;toy.cos;toy;");

    // Both named scripts have the classifier 2 13 100 9. The last argument tells them apart: false
    // finds the one that does not belong to a file.
    EXPECT_EQ(frame->FindCaosEditorByClassifier(2, 13, 100, 9, 0, false), live);
    EXPECT_EQ(frame->FindCaosEditorByClassifier(2, 13, 100, 9, 2, false), nullptr);
    // The path differs only in one capital letter, which is enough for no match. An empty path
    // must not match the untitled script either.
    EXPECT_EQ(frame->FindCaosEditorByPath("/home/ann/Toy.cos"), nullptr);
    EXPECT_EQ(frame->FindCaosEditorByPath(""), nullptr);
    EXPECT_EQ(frame->GetCaosEditor(3), nullptr);

    // Going on from the second of three documents reaches the third and then wraps round to the
    // first. Going back from there wraps to the third again.
    Choose(CommandId::WindowNext);
    Choose(CommandId::WindowNext);
    EXPECT_EQ(frame->GetActiveCaosEditor(), first);
    Choose(CommandId::WindowPrev);
    EXPECT_EQ(frame->GetActiveCaosEditor(), live);
    // The commands for documents count from zero, so adding 1 selects the second.
    Choose(CommandId::FirstDocument + 1);
    EXPECT_EQ(frame->GetActiveCaosEditor(), file);
    EXPECT_EQ(Status(OriginField), "/home/ann/toy.cos");

    frame->CloseCaosEditor(file);
    // Numbers are not given out again: three documents came before, so this is the fourth even
    // though one was closed. Its id is 3, as ids start at zero.
    EXPECT_EQ(frame->NewCaosScript("", true)->GetCaption(), "Untitled 4");
    EXPECT_EQ(frame->GetActiveCaosEditor()->documentId, 3);
}

TEST_P(MainWindow, TheStatusLineNamesTheGameOfTheDocumentInFront) {
    frame->ChooseGame(GameVersion::C3);
    frame->NewCobEditor("")->NewDocument(CobGame::Creatures2);
    EXPECT_EQ(Status(GameField), "Creatures 2");
    Choose(CommandId::ViewCommandLine); // a child window can be the active one in its place
    EXPECT_EQ(Status(GameField), "Creatures 2");

    frame->NewCaosScript("", true);
    EXPECT_EQ(Status(GameField), "Creatures 3 / Docking Station");
    frame->NewCobEditor("")->NewDocument(CobGame::Creatures1);
    EXPECT_EQ(Status(GameField), "Creatures 1");
    // The title keeps the game that was chosen, while the status field follows the document in
    // front.
    EXPECT_EQ(frame->GetTitle(), "Naro DOVO Diro - Creatures 3 / Docking Station");
    // Once the last document is gone, the status field has only the chosen game left to show.
    while (frame->GetDocumentCount() > 0)
        frame->CloseDocument(frame->GetDocument(0));
    EXPECT_EQ(Status(GameField), "Creatures 3 / Docking Station");
}

TEST_P(MainWindow, OpensWithADamagedDictionary) {
    const wxString kept = GetUserDataDir() + "/data/c3/caos.syntax";
    wxFileName::Mkdir(wxPathOnly(kept), wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    // The temporary file object closes at the end of this statement, so the hundred zero bytes are
    // on disk before the window opens again.
    wxFile(kept, wxFile::write).Write(wxString('\0', 100));
    frame->Destroy();
    Settle();
    Open();
    // Removed before the checks, so that a failure does not leave the damaged file to later tests.
    wxRemoveFile(kept);
    EXPECT_NE(frame->GetSyntax().FindCommand("setv"), nullptr);
    EXPECT_TRUE(ErrorOutput().starts_with("Another dictionary is used")) << ErrorOutput();
}

TEST_P(MainWindow, HiddenBarsAreHiddenAtTheNextStartInEachLayout) {
    Choose(CommandId::ViewToolbar);
    Choose(CommandId::ViewStatusBar);
    for (const int layout : {ChildWindows, Docked}) {
        frame->Close();
        ASSERT_TRUE(WaitUntil([&] { return !frame; }));
        // A fresh object is loaded after the window has gone, so the values can only come from
        // what closing stored. Just the layout is set by hand, to see that both share the setting.
        preferences = Preferences();
        preferences.Load();
        preferences.layoutMode = layout;
        Open();
        EXPECT_FALSE(frame->GetToolBar()->IsShown());
        EXPECT_FALSE(frame->GetStatusBar()->IsShown());
    }
    Choose(CommandId::ViewToolbar);
    Choose(CommandId::ViewStatusBar);
    EXPECT_TRUE(frame->GetToolBar()->IsShown());
    EXPECT_TRUE(frame->GetStatusBar()->IsShown());
}

TEST_P(MainWindow, TheScriptoriumTellsWhatToDoWithoutAGame) {
    // The hint is looked for only once the attempt to connect has ended.
    ASSERT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Disconnected"; }));
    const wxTreeCtrl& tree = *frame->ShowScriptorium()->tree;
    const wxTreeItemId row = tree.GetLastChild(tree.GetRootItem());
    ASSERT_TRUE(row.IsOk());
    EXPECT_EQ(tree.GetItemText(row), "Start the game, then press F5");
}

TEST_P(MainWindow, NoQuestionStandsOverAWindowThatGoes) {
    frame->Close();
    // The window is already closing but may not be gone yet. A question asked now must not come
    // back as Yes.
    EXPECT_NE(wxMessageBox("Yes?", "", wxYES_NO), wxYES);
    EXPECT_TRUE(WaitUntil([&] { return !frame; }));
}

TEST_P(MainWindow, TheFocusStaysWithTheEditor) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    Settle();
    ASSERT_TRUE(editor->control->HasFocus());

    frame->AppendErrorAtLine("Line 2: wrong", editor->documentId, 2);
    Choose(CommandId::ViewScriptOutput);
    Choose(CommandId::ViewErrorOutput);
    Choose(CommandId::ViewErrorOutput);
    // None of these steps may take the focus: a message, showing or hiding output, or a script
    // opened in the background.
    frame->NewCaosScript("", false);
    Settle();
    EXPECT_TRUE(editor->control->HasFocus());

    editor->LoadText("inst\nnext\nlast\n");
    frame->ActivateDocument(1);
    // No document has the id 99, so the jump does nothing and the other script stays active.
    frame->GoToEditorLine(99, 2);
    EXPECT_NE(frame->GetActiveCaosEditor(), editor);
    frame->GoToEditorLine(editor->documentId, 3);
    EXPECT_EQ(frame->GetActiveCaosEditor(), editor);
    EXPECT_EQ(editor->control->GetCurrentLine(), 2);

    // The script has become shorter since the message came.
    frame->GoToEditorLine(editor->documentId, 99);
    EXPECT_EQ(editor->control->GetCurrentLine(), 3);
    EXPECT_EQ(editor->control->GetSelectedText(), "");
    // The mask asks for marker 1 from the first line on, and -1 means that no line carries it.
    EXPECT_EQ(editor->control->MarkerNext(0, 1 << 1), -1);
}

TEST_P(MainWindow, ADocumentComesBackWithItsKeyboard) {
    frame->NewCaosScript("", true);
    AgentEditorPanel* agent = frame->NewAgentEditor("");
    Settle();
    // The condition accepts every tree, so the first one found is taken.
    auto* tree = Find<DocumentTree>(agent->GetChildren(), [](auto&) { return true; });
    EXPECT_TRUE(tree->HasFocus());

    ASSERT_TRUE(tree->SelectKey({AgentNode::Properties, 0}));
    auto* name = dynamic_cast<wxTextCtrl*>(wxWindow::FindWindowById(11101, agent));
    name->SetValue("Ball");
    name->SetFocus();
    // The caret must come back as well: the typed letter makes "Balls" only if it is still at the
    // end.
    name->SetInsertionPointEnd();
    Settle();
    // With two documents open, two steps lead away and back again.
    Choose(CommandId::WindowNext);
    Choose(CommandId::WindowNext);
    wxUIActionSimulator().Char('s');
    Settle();
    EXPECT_EQ(name->GetValue(), "Balls");

    wxUIActionSimulator().Char(WXK_TAB); // to a drop-down list
    Settle();
    Choose(CommandId::WindowNext);
    Choose(CommandId::WindowNext);
    EXPECT_EQ(FindFocusInside(*agent), wxWindow::FindWindowById(11102, agent));

    auto* button = Find<wxButton>(agent->GetChildren(), [](auto& each) { return each.IsEnabled(); });
    button->SetFocus();
    Settle();
    Choose(CommandId::WindowNext);
    // The button that had the focus can no longer take it when the agent returns, so the tree gets
    // it instead.
    button->Disable();
    Choose(CommandId::WindowNext);
    EXPECT_TRUE(tree->HasFocus());

    button->Enable();
    button->SetFocus();
    Settle();
    button->Disable(); // as its own click may do
    Settle();
    EXPECT_TRUE(tree->HasFocus());
}

TEST_P(MainWindow, CompletionListsFollowTheTheme) {
    wxStyledTextCtrl& control = *frame->NewCaosScriptWithText("", "se", 2, 13, 100, 9, true)->control;
    const auto isDark = [&] {
        // The caret goes behind "se", where Tab opens the completion list. The list is closed
        // again after each look, so the next call gets one built with the current theme.
        control.GotoPos(2);
        wxUIActionSimulator().Char(WXK_TAB);
        Settle();
        const auto* list =
            Find<wxPopupWindow>(control.GetChildren(), [](auto& each) { return each.IsShown(); });
        const bool dark = list && list->GetChildren().front()->GetBackgroundColour().GetLuminance() < 0.5;
        control.AutoCompCancel();
        return dark;
    };
    EXPECT_FALSE(isDark());
    ChooseTheme(1);
    EXPECT_TRUE(isDark());
    // The appearance applies to the whole application and would otherwise carry over into later
    // tests.
    ChooseTheme(0);
}

TEST_P(MainWindow, NothingKeepsTheColoursOfTheOtherTheme) {
    for (int i = 0; i < 3; ++i)
        frame->NewCaosScriptWithText("", "inst\n", 2, 13, 100, 9, true);
    frame->AppendError("wrong");
    frame->AppendScriptOutput("42");
    ChooseTheme(1);
    // Text and icons may stay bright on a dark window, so the limits leave a tenth for them in
    // either theme.
    EXPECT_LT(BrightPart(), 10);
    ChooseTheme(0);
    EXPECT_GT(BrightPart(), 90);
}

TEST_P(MainWindow, ClosingAsksInOrderAndStopsAtCancel) {
    CaosEditorPanel* first = frame->NewCaosScript("", true);
    frame->NewCaosScript("", true);
    CaosEditorPanel* third = frame->NewCaosScript("", true);
    Modify(*first);
    Modify(*third);
    {
        // The unchanged second script is skipped, so two answers are enough. Cancel at the last
        // question undoes the earlier No as well: the first script stays open with its changes.
        ModalAnswers answers{wxID_NO, wxID_CANCEL};
        frame->Close();
        Settle();
        EXPECT_EQ(answers.messages,
                  (std::vector<wxString>{"Save changes to 'Untitled 1'?", "Save changes to 'Untitled 3'?"}));
    }
    ASSERT_TRUE(frame);
    EXPECT_EQ(OpenTitles(), "• Untitled 1;Untitled 2;• Untitled 3;");
    // A close that was cancelled must not have stored the arrangement of the panes.
    EXPECT_EQ(preferences.auiPerspective, "");

    // With No to both questions nothing holds the window back, and it goes some time after Close
    // returns.
    ModalAnswers answers{wxID_NO, wxID_NO};
    frame->Close();
    EXPECT_TRUE(WaitUntil([this] { return !frame; }));
}
