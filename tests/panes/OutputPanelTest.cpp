/*
 * Drives a real output panel inside a shown 400 by 200 frame and checks its text, its jumps to the
 * editor and its scrolling. Messages go in through AppendMessage, some with a target of document
 * and line. A simulated double click then asks for the target of one line, and the recorder that
 * stands in as the main window writes down where the jump would go. Posted events have to be
 * settled before a result is read. The last test uses a child window of its own.
 */
#include "panes/OutputPanel.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

#include "app/Preferences.h"
#include "support/AppFrameStub.h"
#include "support/MdiAreaStub.h"
#include "window/ToolChildFrame.h"

namespace {

class JumpRecorder : public AppFrameStub {
public:
    void GoToEditorLine(int documentId, int line) override { log << documentId << ":" << line << " "; }
    wxString log;
};

class PanesOutputPanel : public testing::Test {
protected:
    void SetUp() override {
        SetCurrentPreferences(&preferences);
        panel = new OutputPanel(frame);
        panel->appFrame = &jumps;
        frame->Show();
        MdiAreaStub::Settle();
    }
    // The frame takes the panel with it, and does so while the preferences and the recorder, which
    // are members of the fixture, still exist.
    ~PanesOutputPanel() override {
        delete frame;
        SetCurrentPreferences(nullptr);
    }
    void DoubleClickLine(int line) {
        // The click below carries no position of its own, so the caret set here is what tells one
        // line from another.
        panel->textCtrl->SetInsertionPoint(panel->textCtrl->XYToPosition(0, line));
        wxMouseEvent click(wxEVT_LEFT_DCLICK);
        panel->textCtrl->ProcessWindowEvent(click);
        MdiAreaStub::Settle();
    }

    Preferences preferences;
    JumpRecorder jumps;
    wxFrame* frame = new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, wxSize(400, 200));
    OutputPanel* panel;
};

} // namespace

TEST_F(PanesOutputPanel, OnlyTheFirstLineOfAMessageLeadsToItsTarget) {
    panel->AppendMessage("plain");
    // A lone CR, a CR LF pair and the paragraph separator each become one line break, and the
    // closing null character vanishes. The target 3:12 belongs to "one" alone, not to the three
    // lines after it.
    panel->AppendMessage(wxString("one\rtwo\r\nthree") + wxUniChar(0x2029) + "four" + wxUniChar(0), {3, 12});
    panel->AppendMessage("", {4, 1});
    EXPECT_EQ(panel->textCtrl->GetValue(), "plain\none\ntwo\nthree\nfour\n\n");
    for (int line = 0; line <= 6; ++line)
        DoubleClickLine(line);
    EXPECT_EQ(jumps.log, "3:12 4:1 ");

    panel->AppendMessage(wxString('x', 2'000'000));
    EXPECT_TRUE(panel->textCtrl->GetValue().EndsWith("x\n(The rest of this message is left out.)\n"));

    panel->Clear();
    DoubleClickLine(0);
    panel->AppendMessage("again", {5, 2});
    DoubleClickLine(0);
    EXPECT_EQ(jumps.log, "3:12 4:1 5:2 ");
}

TEST_F(PanesOutputPanel, DropsOldLinesWithTheirTargets) {
    // One message beyond 5000 drops the oldest 1001 at once: 4000 remain, from 1002 to 5001, and
    // the empty last line makes 4001. The target's line equals the number in the text, so a list
    // of targets that slipped against the text would show.
    for (int line = 1; line <= 5001; ++line)
        panel->AppendMessage(wxString::Format("line %d", line), {0, line});
    EXPECT_EQ(panel->textCtrl->GetLineText(0), "line 1002");
    EXPECT_EQ(panel->textCtrl->GetNumberOfLines(), 4001);
    DoubleClickLine(0);
    EXPECT_EQ(jumps.log, "0:1002 ");
}

TEST_F(PanesOutputPanel, FollowsTheEndUnlessScrolledUp) {
    // The line under a point near the top left corner is the first one in view.
    const auto firstVisibleLine = [&] {
        for (int i = 0; i < 4; ++i) // the control scrolls smoothly
            MdiAreaStub::Settle();
        wxTextCoord column = 0;
        wxTextCoord line = 0;
        panel->textCtrl->HitTest(wxPoint(2, 2), &column, &line);
        return line;
    };
    for (int line = 0; line < 100; ++line)
        panel->AppendMessage("text");
    EXPECT_GT(firstVisibleLine(), 80);

    // Once the user has scrolled away from the end, new lines must not move the view.
    panel->textCtrl->ShowPosition(0);
    EXPECT_EQ(firstVisibleLine(), 0);
    for (int line = 0; line < 100; ++line)
        panel->AppendMessage("text");
    EXPECT_EQ(firstVisibleLine(), 0);
}

TEST_F(PanesOutputPanel, ChildWindowKeepsItsLinesWhenClosed) {
    auto* area = new MdiAreaStub;
    auto* child = new ToolChildFrame(*area, "Error Output");
    auto* output = new OutputPanel(child);
    child->Activate();
    output->AppendMessage("kept");
    // An ordinary close is refused and hides the window, so its text is still there when it is
    // activated again. A forced close goes through, and the area is told to forget the child.
    EXPECT_FALSE(child->Close());
    EXPECT_FALSE(child->IsShown());
    child->Activate();
    EXPECT_EQ(output->textCtrl->GetValue(), "kept\n");
    EXPECT_TRUE(child->Close(true));
    EXPECT_EQ(area->forgotten, std::vector<MdiChildFrame*>{child});
    delete area;
}
