#include "frame/MainFrame.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>

#include "preferences/CommandIds.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/MdiChildFrame.h"
#include "window/MdiClientWindow.h"

namespace {

class FrameMainFrame : public MainWindowTest {
protected:
    FrameMainFrame() : MainWindowTest(ChildWindows) {}

    static MdiChildFrame& WindowOf(CaosEditorPanel* editor) { return *MdiChildFrame::Around(editor); }

    MdiClientWindow& Area() { return *dynamic_cast<MainFrame*>(frame)->ClientArea(); }

    // The titles of all child windows that can be seen, the frontmost first.
    std::string Stack() {
        std::string titles;
        for (const MdiChildFrame* window : Area().ShownChildren(false))
            titles = window->GetTitle().utf8_string() + ";" + titles;
        return titles;
    }
};

} // namespace

TEST_F(FrameMainFrame, ScriptsOpenOneStepFurtherEachTime) {
    const auto open = [this] { return WindowOf(frame->NewCaosScript("", true)).GetPosition(); };
    const int step = frame->FromDIP(25);
    for (int i = 0; i < 9; ++i)
        EXPECT_EQ(open(), wxPoint(i * step, i * step));
    EXPECT_EQ(open(), wxPoint(0, 0));
    EXPECT_EQ(open(), wxPoint(step, step));
    Choose(CommandId::FileCloseAll);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    EXPECT_EQ(open(), wxPoint(0, 0));
}

TEST_F(FrameMainFrame, OutputAppearsInFrontOfTheActiveScript) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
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
    frame->GoToEditorLine(editor->documentId, 1);
    EXPECT_EQ(Stack(), "Error Output;Untitled 1;Untitled 2;");
    frame->ActivateDocument(1);

    // The scripts follow each other, whatever stands between them.
    frame->ShowErrorOutput();
    frame->CloseCaosEditor(frame->GetActiveCaosEditor());
    EXPECT_EQ(Stack(), "Untitled 1;Error Output;");
    EXPECT_EQ(frame->GetActiveCaosEditor(), editor);
    frame->CloseCaosEditor(editor);
    EXPECT_EQ(frame->GetActiveDocumentIndex(), -1);
    EXPECT_EQ(Status(OriginField) + Status(CaretField), "");
}

TEST_F(FrameMainFrame, OutputStaysInViewUntilItIsMoved) {
    frame->AppendError("wrong");
    Settle();
    frame->SetSize(frame->GetSize() - wxSize(60, 60));
    Settle();
    MdiChildFrame& output = *Area().ShownChildren(false).front();
    EXPECT_TRUE(wxRect(Area().GetClientSize()).Contains(output.GetRect()));

    // Moved out of view, it is reached with scroll bars, which lay the area out just once.
    output.Move(output.GetPosition() + wxPoint(100, 100));
    Settle();
    EXPECT_GT(Area().GetScrollRange(wxVERTICAL), Area().GetClientSize().y);
    int layouts = 0;
    Area().Bind(wxEVT_SIZE, [&](wxSizeEvent& event) {
        event.Skip();
        ++layouts;
    });
    Settle();
    EXPECT_EQ(layouts, 0);
}

TEST_F(FrameMainFrame, AScriptThatFillsTheAreaGivesWayToAnother) {
    CaosEditorPanel* first = frame->NewCaosScript("", true);
    CaosEditorPanel* second = frame->NewCaosScript("", true);
    WindowOf(second).Maximize();
    Choose(CommandId::WindowNext);
    EXPECT_TRUE(WindowOf(first).IsMaximized());
    CaosEditorPanel* third = frame->NewCaosScript("", true);
    EXPECT_TRUE(WindowOf(third).IsMaximized());
    WindowOf(third).Restore();
    frame->CloseCaosEditor(third);
    EXPECT_EQ(frame->GetActiveCaosEditor(), first);
    EXPECT_FALSE(WindowOf(first).IsMaximized());
}

TEST_F(FrameMainFrame, TheCloseButtonOfAScriptAsks) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    Modify(*editor);
    wxUIActionSimulator mouse;
    const auto clickCloseButton = [&] {
        const MdiChildFrame& window = WindowOf(editor);
        mouse.MouseMove(window.ClientToScreen(wxPoint(window.GetSize().x - 14, 14)));
        Settle();
        mouse.MouseClick();
        Settle();
    };
    {
        ModalAnswers answers{wxID_CANCEL};
        clickCloseButton();
    }
    EXPECT_EQ(OpenTitles(), "• Untitled 1;");
    ModalAnswers answers{wxID_NO};
    clickCloseButton();
    EXPECT_EQ(OpenTitles(), "");
}
