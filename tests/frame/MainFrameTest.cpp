/*
 * Drives a real main window in the layout with child windows and checks which of them stands in
 * front, where it lies and whether it is maximized. Scripts and tool windows share one area, and
 * the tests read their order from it as a string of titles. Window changes and focus arrive
 * through events, so a test settles or waits before it looks at a result that depends on them.
 */
#include "frame/MainFrame.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentMenus.h"
#include "agenteditor/AgentNodes.h"
#include "app/CommandIds.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "support/FakeEngine.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"
#include "window/MdiChildFrame.h"
#include "window/MdiClientWindow.h"

namespace {

// Fixes the layout to child windows. In it the frame is a MainFrame with a client area, which
// Area() relies on when it dereferences the cast.
class FrameMainFrame : public MainWindowTest {
protected:
    FrameMainFrame() : MainWindowTest(ChildWindows) {}

    // The editor must sit inside a child window, since the result of Around is dereferenced
    // unchecked.
    static MdiChildFrame& WindowOf(CaosEditorPanel* editor) { return *MdiChildFrame::Around(editor); }

    MdiClientWindow& Area() { return *dynamic_cast<MainFrame*>(frame)->ClientArea(); }
    // ShownChildren lists the windows from back to front, so the last one is the frontmost. At
    // least one window has to be shown.
    MdiChildFrame& FrontWindow() { return *Area().ShownChildren(false).back(); }
    void Resize(const wxSize& size) {
        frame->SetSize(size);
        Settle();
    }

    // The titles of all child windows that can be seen, the frontmost first.
    std::string Stack() {
        // Each title is put before the earlier ones, which turns the back-to-front list around: A,
        // then B in front of it, gives "B;A;".
        std::string titles;
        for (const MdiChildFrame* window : Area().ShownChildren(false))
            titles = window->GetTitle().utf8_string() + ";" + titles;
        return titles;
    }
};

} // namespace

TEST_F(FrameMainFrame, ScriptsOpenOneStepFurtherEachTime) {
    // Each call opens another script, so the number of calls decides the position that is expected
    // next.
    const auto open = [this] { return WindowOf(frame->NewCaosScript("", true)).GetPosition(); };
    // The step is scaled to the display, as the positions are in real pixels.
    const int step = frame->FromDIP(25);
    for (int i = 0; i < 9; ++i)
        EXPECT_EQ(open(), wxPoint(i * step, i * step));
    // Nine scripts take the steps 0 to 8, and the tenth starts again in the corner. Closing
    // everything starts the count afresh too, although only two steps of the second round were
    // used.
    EXPECT_EQ(open(), wxPoint(0, 0));
    EXPECT_EQ(open(), wxPoint(step, step));
    Choose(CommandId::FileCloseAll);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    EXPECT_EQ(open(), wxPoint(0, 0));
}

TEST_F(FrameMainFrame, ChildWindowsKeepTheirFramesWhenTheGameChangesWhileMinimised) {
    const wxSize room = Area().GetSize();
    frame->Iconize();
    // Minimising can take effect later, and the game must change only after it has, or the test
    // would cover the ordinary case.
    ASSERT_TRUE(WaitUntil([this] { return frame->IsIconized(); }));
    frame->SetGameVersion(GameVersion::C2);
    EXPECT_EQ(Area().GetSize(), room);
}

TEST_F(FrameMainFrame, OutputAppearsInFrontOfTheActiveScript) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    // The second argument says whether the new script becomes active. With false it opens behind
    // Untitled 1, which stays the active editor.
    frame->NewCaosScript("", false);
    frame->AppendError("wrong");
    EXPECT_EQ(Stack(), "Error Output;Untitled 1;Untitled 2;");
    EXPECT_EQ(frame->GetActiveCaosEditor(), editor);

    // A hidden window stays hidden until it is asked for.
    Choose(CommandId::ViewErrorOutput);
    frame->AppendError("wrong");
    EXPECT_EQ(Stack(), "Untitled 1;Untitled 2;");
    frame->ShowErrorOutput();
    frame->ActivateDocument(1);
    EXPECT_EQ(Stack(), "Untitled 2;Error Output;Untitled 1;");
    // Going to a line raises the script, but Error Output stays above it so that the message can
    // still be read.
    frame->GoToEditorLine(editor->documentId, 1);
    EXPECT_EQ(Stack(), "Error Output;Untitled 1;Untitled 2;");
    frame->ActivateDocument(1);

    // The scripts follow each other, whatever stands between them.
    frame->ShowErrorOutput();
    // Untitled 2 is still the active editor here although Error Output stands in front of it. Once
    // it is closed, Untitled 1 comes up from behind Error Output and takes its place.
    frame->CloseCaosEditor(frame->GetActiveCaosEditor());
    EXPECT_EQ(Stack(), "Untitled 1;Error Output;");
    EXPECT_EQ(frame->GetActiveCaosEditor(), editor);
    frame->CloseCaosEditor(editor);
    EXPECT_EQ(frame->GetActiveDocumentIndex(), -1);
    // Joined together, the two fields are empty only if both are.
    EXPECT_EQ(Status(OriginField) + Status(CaretField), "");
}

TEST_F(FrameMainFrame, OutputLeavesTheKeyboardInTheCommandLine) {
    frame->ShowCommandLine();
    const wxWindow& prompt = frame->GetCommandLinePanel()->GetPrompt();
    // The focus has to be in the prompt before the error comes, otherwise the last check would not
    // show that it was kept.
    ASSERT_TRUE(WaitUntil([&] { return prompt.HasFocus(); }));
    frame->AppendError("wrong");
    Settle();
    EXPECT_EQ(Stack(), "Error Output;Command Line;");
    EXPECT_TRUE(prompt.HasFocus());
}

TEST_F(FrameMainFrame, TheScriptInFrontIsSavedWhileAToolWindowIsActive) {
    TestFolder folder;
    const auto canSave = [this] {
        // Asks the frame the same way a menu does before it shows its entry, so the answer is the
        // enabled state that a user would see.
        wxUpdateUIEvent event(CommandId::FileSave);
        frame->ProcessWindowEvent(event);
        return event.GetEnabled();
    };
    frame->ShowCommandLine();
    // With no script open there is nothing to save.
    EXPECT_FALSE(canSave());
    frame->OpenFile(folder.Write("toy.cos", ""));
    CaosEditorPanel& editor = *frame->GetActiveCaosEditor();
    Modify(editor);
    frame->ShowCommandLine();
    // The active index is -1 while a tool window is active, so saving cannot go by that index and
    // has to find the script in front by other means.
    ASSERT_EQ(frame->GetActiveDocumentIndex(), -1);
    EXPECT_TRUE(canSave());
    Choose(CommandId::FileSave);
    EXPECT_FALSE(editor.control->GetModify());
    EXPECT_EQ(frame->GetActiveDocumentIndex(), -1) << "the keyboard stays where it is";
}

TEST_F(FrameMainFrame, TheStatusLineTellsWhereAToolWindowSavesTheScriptInFront) {
    TestFolder folder;
    AgentEditorPanel& agent = *frame->NewAgentEditor("");
    agent.GetDocument().agents[0].scripts = {"inst"};
    wxString error;
    ASSERT_TRUE(agent.SaveAs(folder.Path("toy.agent"), error)) << error;
    // The script opened here belongs to the agent, so saving it works in two stages: Save puts it
    // into the open agent document, and only Save All writes that document to toy.agent.
    agent.RunCommand(AgentCommand::OpenScript, NodeKey{AgentNode::InstallScript});
    Settle();
    Modify(*frame->GetActiveCaosEditor());
    frame->ShowCommandLine();
    ASSERT_EQ(frame->GetActiveDocumentIndex(), -1);
    Choose(CommandId::FileSave);
    EXPECT_EQ(Status(OriginField), "Stored in toy.agent, which is not saved yet");
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(Status(OriginField), folder.Path("toy.agent"));
}

TEST_F(FrameMainFrame, OutputStaysInViewUntilItIsMoved) {
    frame->AppendError("wrong");
    Settle();
    const MdiChildFrame& output = FrontWindow();
    const wxSize size = frame->GetSize();
    const wxRect place = output.GetRect();
    // Shrinking the window by 60 pixels pushes the output back into view. That shift is temporary:
    // at the old size it returns to exactly its old place, as the user has not moved it.
    Resize(size - wxSize(60, 60));
    EXPECT_TRUE(wxRect(Area().GetClientSize()).Contains(output.GetRect()));
    Resize(size);
    EXPECT_EQ(output.GetRect(), place);

    // Moved out of view, it is reached with scroll bars, which lay the area out just once.
    FrontWindow().Move(output.GetPosition() + wxPoint(100, 100));
    Settle();
    // A scroll range greater than the visible height means that part of the content lies below the
    // edge.
    EXPECT_GT(Area().GetScrollRange(wxVERTICAL), Area().GetClientSize().y);
    int layouts = 0;
    Area().Bind(wxEVT_SIZE, [&](wxSizeEvent& event) {
        // Without Skip the area's own size handler would not run, and the counter would change the
        // behaviour it measures.
        event.Skip();
        ++layouts;
    });
    Settle();
    // The area was laid out before the counter was bound. A further size event would mean that
    // scroll bars and layout keep setting each other off.
    EXPECT_EQ(layouts, 0);
}

TEST_F(FrameMainFrame, TiledWindowsNeedNoScrollBarsInAnAreaOfTheirSize) {
    frame->NewCaosScript("", true);
    frame->NewCaosScript("", true);
    Choose(CommandId::WindowTileVert);
    const wxSize size = frame->GetSize();
    const auto hasScrollBar = [this] {
        // A bar is needed only when the range is longer than the thumb, which stands for the
        // visible part.
        return Area().GetScrollRange(wxHORIZONTAL) > Area().GetScrollThumb(wxHORIZONTAL);
    };
    Resize(size - wxSize(100, 100));
    EXPECT_TRUE(WaitUntil(hasScrollBar));
    Settle(); // it takes its room from the area
    Resize(size);
    EXPECT_TRUE(WaitUntil([&] { return !hasScrollBar(); }));
}

TEST_F(FrameMainFrame, ACascadeLeavesToolWindowsWhereTheyAre) {
    const MdiChildFrame& script = WindowOf(frame->NewCaosScript("", true));
    frame->AppendScriptOutput("first");
    MdiChildFrame& output = FrontWindow();
    const wxRect place = output.GetRect();
    // Both a script and the output are maximized first, so the cascade has to restore them before
    // it can place the one and leave the other at its old rectangle.
    WindowOf(frame->NewCaosScript("", true)).Maximize();
    output.Maximize();
    Choose(CommandId::WindowCascade);
    EXPECT_EQ(output.GetRect(), place);
    EXPECT_EQ(script.GetPosition(), wxPoint());
    // Only scripts count as steps: the first lies at 0, 0 and the second one step of 25 further,
    // with the output between them in age taking none.
    EXPECT_EQ(FrontWindow().GetPosition(), frame->FromDIP(wxPoint(25, 25)));
}

TEST_F(FrameMainFrame, ScriptsAreMaximizedAndRestoredTogether) {
    const MdiChildFrame& minimized = WindowOf(frame->NewCaosScript("", true));
    const MdiChildFrame& behind = WindowOf(frame->NewCaosScript("", true));
    MdiChildFrame& front = WindowOf(frame->NewCaosScript("", true));
    frame->ShowScriptOutput();
    const MdiChildFrame& output = FrontWindow();
    const wxRect place = behind.GetRect();
    front.Maximize();
    EXPECT_TRUE(minimized.IsMaximized() && behind.IsMaximized());
    EXPECT_FALSE(output.IsMaximized());

    // This script is minimised while the group is maximized. Restoring the front one must also
    // reach it, so that activating it later brings it back at normal size.
    WindowOf(frame->GetCaosEditor(0)).Iconize();
    front.Restore();
    EXPECT_EQ(behind.GetRect(), place);
    frame->ActivateDocument(0);
    EXPECT_FALSE(minimized.IsIconized() || minimized.IsMaximized());
}

TEST_F(FrameMainFrame, ACoveredToolWindowComesToTheFront) {
    frame->AppendScriptOutput("first");
    MdiChildFrame& script = WindowOf(frame->NewCaosScript("", true));
    script.Maximize();
    EXPECT_EQ(Stack(), "Untitled 1;Script Output;");
    Choose(CommandId::ViewScriptOutput);
    EXPECT_EQ(Stack(), "Script Output;Untitled 1;");
    // The command raises the output without activating it, so the script keeps the keyboard.
    EXPECT_TRUE(script.IsActive());
    script.Activate();
    frame->AppendScriptOutput("second");
    EXPECT_EQ(Stack(), "Script Output;Untitled 1;");
    // The same command has two effects: it raises a covered tool window and hides one that is
    // already in front.
    Choose(CommandId::ViewScriptOutput);
    EXPECT_EQ(Stack(), "Untitled 1;");

    frame->ShowCommandLine();
    script.Activate();
    // A command line behind a maximized script still counts as shown. The first toggle therefore
    // raises it, and only the second hides it.
    EXPECT_TRUE(frame->IsCommandLineShown());
    frame->ToggleCommandLine();
    EXPECT_EQ(Stack(), "Command Line;Untitled 1;");
    frame->ToggleCommandLine();
    EXPECT_EQ(Stack(), "Untitled 1;");
}

TEST_F(FrameMainFrame, AToolWindowWithoutAVisibleTitleComesToTheFront) {
    Choose(CommandId::ViewDebugMonitor);
    MdiChildFrame& monitor = FrontWindow();
    MdiChildFrame& script = WindowOf(frame->NewCaosScript("", true));
    const wxRect place = monitor.GetRect();
    // The script covers the monitor except for its lowest row of pixels. The title is hidden, so
    // the command raises the window instead of closing it.
    script.SetSize(place.x, place.y, place.width, place.height - 1);
    Choose(CommandId::ViewDebugMonitor);
    EXPECT_EQ(Stack(), "Debug Monitor;Untitled 1;");
    script.Activate();
    // Moved right by half a width, the script leaves the left half of the title visible. That is
    // enough for the monitor to count as seen, and the command hides it even though it is not in
    // front.
    script.Move(place.x + place.width / 2, place.y);
    Choose(CommandId::ViewDebugMonitor);
    EXPECT_EQ(Stack(), "Untitled 1;");
}

TEST_F(FrameMainFrame, AMaximizedToolWindowDoesNotHideTheScriptThatHasTheKeyboard) {
    frame->AppendScriptOutput("first");
    MdiChildFrame& output = FrontWindow();
    output.Maximize();
    MdiChildFrame& script = WindowOf(frame->NewCaosScript("", true));
    script.Maximize();
    EXPECT_TRUE(output.IsMaximized());
    frame->AppendScriptOutput("second");
    EXPECT_EQ(Stack(), "Script Output;Untitled 1;");
    // New output has to be in front, but at full size it would cover the script being typed in, so
    // it is restored as it comes up.
    EXPECT_FALSE(output.IsMaximized());

    output.Activate();
    output.Maximize();
    MdiChildFrame& second = WindowOf(frame->NewCaosScript("", true));
    second.Iconize();
    // A minimised script is missing from the stack. The next script comes in front of the
    // maximized output, since it is the one that gets the keyboard.
    EXPECT_EQ(Stack(), "Untitled 1;Script Output;");
}

TEST_F(FrameMainFrame, ErrorOutputLeavesTheLineOfAnErrorFree) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    editor->control->SetText(wxString('\n', 100));
    frame->ShowErrorOutput();
    MdiChildFrame& errors = FrontWindow();
    frame->GoToEditorLine(editor->documentId, 50);
    EXPECT_EQ(Stack(), "Error Output;Untitled 1;");
    // Now the output covers the whole script, and with it the line. Going there again must bring
    // the script to the front instead.
    errors.SetSize(WindowOf(editor).GetRect());
    frame->GoToEditorLine(editor->documentId, 50);
    EXPECT_EQ(Stack(), "Untitled 1;Error Output;");
}

TEST_F(FrameMainFrame, AFileThatFailsToOpenIsToldInFrontOfTheNextOnes) {
    const TestFolder folder;
    for (const char* name : {"bad.cob", "bad.c2ob"}) {
        // A single letter is no valid content for either extension, so opening fails and reports
        // an error.
        frame->OpenFile(folder.Write(name, "x"));
        frame->OpenFile(folder.Write(std::string(name) + ".cos", ""));
        // The next file opens and is maximized, which would cover the error if Error Output did
        // not stay above it.
        WindowOf(frame->GetActiveCaosEditor()).Maximize();
        Settle();
        EXPECT_EQ(Stack().find("Error Output;"), 0u) << Stack();
    }
}

TEST_F(FrameMainFrame, ErrorOutputDoesNotComeUpForWarningsThatAnInjectionClears) {
    // The fake engine has to live until the end of the test, as the injection needs something to
    // talk to.
    const FakeEngine engine;
    SetCodeText(*frame->NewCaosScript("", true)->control, "scrp 2 15 1000 1\nendm\nrscr\nouts \"x\"\n");
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(Stack(), "Untitled 1;");
    // The same text brings up Error Output when it is checked, which shows that the injection
    // before had a reason to report and still left the window hidden.
    Choose(CommandId::ToolsCheckSyntax);
    EXPECT_EQ(Stack(), "Error Output;Untitled 1;");
}

TEST_F(FrameMainFrame, TheFirstWindowsFitTheMaximizedMainWindow) {
    // The fixture's window was made with other preferences, so it is replaced by one that starts
    // maximized.
    frame->Destroy();
    Settle();
    preferences.windowMaximized = true;
    frame = MakeMainWindow(preferences);
    frame->Show();
    const MdiChildFrame& first = WindowOf(frame->NewCaosScript("", true));
    frame->AppendError("Failed to open");
    const MdiChildFrame& errors = FrontWindow();
    // The first script and the errors open before the maximizing is known to be complete, so both
    // have to adapt to the final size afterwards.
    ASSERT_TRUE(WaitUntil([this] { return frame->IsMaximized(); }));
    Settle();
    EXPECT_EQ(first.GetSize(), WindowOf(frame->NewCaosScript("", true)).GetSize());
    EXPECT_EQ(errors.GetRect().GetBottomRight(), wxRect(Area().GetClientSize()).GetBottomRight());
}

TEST_F(FrameMainFrame, AScriptThatFillsTheAreaGivesWayToAnother) {
    CaosEditorPanel* first = frame->NewCaosScript("", true);
    CaosEditorPanel* second = frame->NewCaosScript("", true);
    WindowOf(second).Maximize();
    Choose(CommandId::WindowNext);
    // Only the second script was maximized, but the state belongs to the scripts as a group and
    // passes to whichever comes to the front, even a new one.
    EXPECT_TRUE(WindowOf(first).IsMaximized());
    CaosEditorPanel* third = frame->NewCaosScript("", true);
    EXPECT_TRUE(WindowOf(third).IsMaximized());
    WindowOf(third).Restore();
    frame->CloseCaosEditor(third);
    EXPECT_EQ(frame->GetActiveCaosEditor(), first);
    // Restoring the third ended the state for all, so its closing must not bring it back.
    EXPECT_FALSE(WindowOf(first).IsMaximized());
}

TEST_F(FrameMainFrame, TheCloseButtonOfAScriptAsks) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    Modify(*editor);
    wxUIActionSimulator mouse;
    const auto clickCloseButton = [&] {
        const MdiChildFrame& window = WindowOf(editor);
        // The point lies 14 pixels in from the top right corner, on the close button. The
        // simulator moves the real pointer and needs screen coordinates.
        mouse.MouseMove(window.ClientToScreen(wxPoint(window.GetSize().x - 14, 14)));
        Settle();
        mouse.MouseClick();
        Settle();
    };
    {
        // The block ends the life of these answers before the second click sets up its own.
        ModalAnswers answers{wxID_CANCEL};
        clickCloseButton();
    }
    // The dot marks unsaved changes: after Cancel the script is still open and still modified.
    EXPECT_EQ(OpenTitles(), "• Untitled 1;");
    ModalAnswers answers{wxID_NO};
    clickCloseButton();
    EXPECT_EQ(OpenTitles(), "");
}
