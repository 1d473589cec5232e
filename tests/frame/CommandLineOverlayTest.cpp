/*
 * Drives the overlay command line on a GTK display and checks where it lies, how large it is and
 * which window has the keyboard before, during and after its use. One menu command toggles it:
 * Show() opens it, and the tests send the command again to hide it. Activation and moves happen
 * later than the call that asks for them, so the tests wait for a state, or for a fixed time where
 * something unwanted must not happen.
 */
#include <gtk/gtk.h>
#include <wx/uiaction.h>

#include "agenteditor/AgentEditorPanel.h"
#include "app/CommandIds.h"
#include "commandline/CommandLineOverlay.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "frame/CommandLineWindows.h"
#include "platform/KeyboardFocus.h"
#include "search/ScriptSearchFrame.h"
#include "support/MainWindowTest.h"
#include "window/DocumentTree.h"

namespace {

class FrameOverlay : public MainWindowTest {
protected:
    // Looks through the top-level windows anew at each call, so it gives null, not a stale
    // pointer, once the overlay is destroyed.
    static CommandLineOverlay* Overlay() {
        for (wxWindow* window : wxTopLevelWindows)
            if (auto* overlay = dynamic_cast<CommandLineOverlay*>(window)) return overlay;
        return nullptr;
    }
    // The command toggles, so call this while the overlay is hidden.
    void Show() {
        Choose(CommandId::ViewCommandLineOverlay);
        EXPECT_TRUE(WaitUntil([] { return Overlay()->IsActive(); }));
        Wait(800);
    }
};

} // namespace

TEST_F(FrameOverlay, LiesAlongTheMainWindowEachTime) {
    for (int round = 0; round < 3; ++round) {
        Show();
        CommandLineOverlay* overlay = Overlay();
        ASSERT_TRUE(overlay && overlay->IsShown());
        EXPECT_EQ(overlay->GetRect().width, frame->GetRect().width);
        EXPECT_EQ(overlay->GetRect().GetBottomLeft(), frame->GetRect().GetBottomLeft());
        EXPECT_EQ(overlay->GetRect().height, overlay->FromDIP(260));
        EXPECT_TRUE(overlay->GetPanel().GetPrompt().HasFocus());
        // The preference is in device-independent units, so it is compared without FromDIP.
        EXPECT_EQ(preferences.overlayHeight, 260);
        Choose(CommandId::ViewCommandLineOverlay);
        EXPECT_FALSE(overlay->IsShown());
        EXPECT_TRUE(WaitUntil([this] { return frame->IsActive(); }));
    }
}

TEST_F(FrameOverlay, HasItsOldSizeAfterItWasMaximised) {
    preferences.rememberOverlayPosition = true;
    Show();
    const wxRect place = Overlay()->GetRect();
    Overlay()->Maximize();
    ASSERT_TRUE(WaitUntil([&] { return Overlay()->GetSize().y > place.height; }));
    Wait(500);
    Overlay()->Maximize(false);
    EXPECT_TRUE(WaitUntil([&] { return Overlay()->GetRect() == place; }));
    Choose(CommandId::ViewCommandLineOverlay);
    Show();
    // The overlay must open at its normal place again, and the maximised height must not have
    // become the stored one.
    EXPECT_EQ(Overlay()->GetRect(), place);
    EXPECT_EQ(preferences.overlayHeight, 260);
}

TEST_F(FrameOverlay, TwoPressesThatWereToDeleteWordsCloseNoDocument) {
    frame->NewCaosScript("ball.cos", true);
    Show();
    wxUIActionSimulator keys;
    const auto press = [&] {
        keys.Char('W', wxMOD_CONTROL);
        EXPECT_TRUE(WaitUntil([this] { return frame->IsActive(); }));
    };
    // With nothing typed, the first press hides the overlay. The second reaches the main window
    // just after that and must be ignored. After 600 ms the third is an ordinary press again and
    // closes the script.
    press();
    EXPECT_FALSE(Overlay()->IsShown());
    press();
    Wait(600);
    EXPECT_EQ(frame->GetDocumentCount(), 1);
    press();
    EXPECT_TRUE(WaitUntil([this] { return frame->GetDocumentCount() == 0; }));
}

TEST_F(FrameOverlay, LeavesTheKeyboardInTheFieldWhereItWas) {
    AgentEditorPanel* agent = frame->NewAgentEditor("");
    auto* tree = Find<DocumentTree>(agent->GetChildren(), [](auto&) { return true; });
    ASSERT_TRUE(tree->SelectKey({AgentNode::Properties, 0}));
    auto* field = dynamic_cast<wxTextCtrl*>(wxWindow::FindWindowById(11101, agent));
    field->SetFocus();
    field->ChangeValue("Ball");
    // Selects the third letter of "Ball". GTK by default selects the whole text of a field that
    // gets the focus, so finding "l" again shows that the selection was kept too.
    field->SetSelection(2, 3);
    for (int round = 0; round < 2; ++round) {
        Show();
        EXPECT_FALSE(field->HasFocus());
        Choose(CommandId::ViewCommandLineOverlay);
        EXPECT_TRUE(WaitUntil([&] { return field->HasFocus(); }));
        EXPECT_EQ(field->GetStringSelection(), "l");
    }
}

TEST_F(FrameOverlay, GivesTheKeyboardBackToTheToolWindowThatHadIt) {
    ScriptSearchFrame* search = frame->ShowScriptSearchWindow();
    ASSERT_TRUE(WaitUntil([&] { return search->IsActive(); }));
    // In the first round the search window is still open and gets the keyboard back. In the second
    // it closes while the overlay is shown, so the main window has to take it.
    for (const bool closesMeanwhile : {false, true}) {
        Show();
        if (closesMeanwhile) search->Close();
        Choose(CommandId::ViewCommandLineOverlay);
        EXPECT_TRUE(WaitUntil([&] { return closesMeanwhile ? frame->IsActive() : search->IsActive(); }));
        EXPECT_EQ(search->IsShown(), !closesMeanwhile);
    }
}

TEST_F(FrameOverlay, LeavesTheKeyboardToTheWindowWhereTheUserHasGoneOn) {
    frame->NewAgentEditor("");
    ScriptSearchFrame* search = frame->ShowScriptSearchWindow();
    ASSERT_TRUE(WaitUntil([&] { return search->IsActive(); }));
    Show();
    frame->Raise();
    ASSERT_TRUE(WaitUntil([&] { return frame->IsActive() && wxWindow::FindFocus(); }));
    Choose(CommandId::ViewCommandLineOverlay);
    EXPECT_FALSE(Overlay()->IsShown());
    // Gives a late return of the focus to the search window time to show itself.
    Wait(300);
    EXPECT_TRUE(frame->IsActive());
}

TEST_F(FrameOverlay, LiesBelowTheSnippetManagerAndHasTheKeyboardAgainWhenThatCloses) {
    Show();
    frame->ShowSnippetManager(SnippetManagerRequest::ShowSnippets, "");
    Settle();
    wxWindow* manager = wxGetTopLevelParent(wxWindow::FindFocus());
    ASSERT_NE(manager, Overlay());
    const auto isInFront = [&] {
        // GDK lists the windows from bottom to top, so the last one is in front. The caller owns
        // the list and a reference to each window in it, hence the full free.
        GList* shown = gdk_screen_get_window_stack(gdk_screen_get_default());
        const bool isLast = shown && g_list_last(shown)->data == gtk_widget_get_window(manager->GetHandle());
        g_list_free_full(shown, g_object_unref);
        return isLast;
    };
    EXPECT_TRUE(WaitUntil(isInFront)) << "its buttons would lie behind the popup";
    manager->Close();
    EXPECT_TRUE(WaitUntil([] { return Overlay()->GetPanel().GetPrompt().HasFocus(); }));
}

TEST_F(FrameOverlay, TakesTextAndHidesAtEscape) {
    Show();
    CommandLinePrompt& prompt = Overlay()->GetPanel().GetPrompt();
    frame->SendToCommandLine("outv 1");
    EXPECT_EQ(prompt.GetCode(), "outv 1");
    // The text went to the overlay, so the pane in the main window must not open as well.
    EXPECT_FALSE(frame->IsCommandLineShown());

    wxUIActionSimulator keys;
    keys.Char(WXK_ESCAPE);
    Settle();
    // The first Escape just empties the prompt; the second, on an empty prompt, hides the overlay.
    EXPECT_EQ(prompt.GetCode(), "");
    EXPECT_TRUE(Overlay()->IsShown());
    keys.Char(WXK_ESCAPE);
    Settle();
    EXPECT_FALSE(Overlay()->IsShown());
}

TEST_F(FrameOverlay, IsTypedIntoWhileAScriptComesToTheFront) {
    Show();
    const CaosEditorPanel* editor = frame->NewCaosScript("ball.cos", true);
    EXPECT_TRUE(WaitUntil([this] { return frame->IsActive(); }));
    // The new script has activated the main window. With the keyboard held for the overlay, the
    // "a" must land in the prompt and not in the script.
    HoldKeyboard(*Overlay());
    wxUIActionSimulator().Char('a');
    CommandLinePrompt& prompt = Overlay()->GetPanel().GetPrompt();
    EXPECT_TRUE(WaitUntil([&] { return prompt.GetCode() == "a"; }));
    EXPECT_EQ(editor->control->GetText(), "");
}

TEST_F(FrameOverlay, GoesWithTheMainWindow) {
    Show();
    frame->Close();
    // wxWidgets destroys closed top-level windows later, from the event loop, so that has to run
    // before the look-up.
    Settle();
    EXPECT_EQ(Overlay(), nullptr);
}
