/*
 * Drives child windows inside an MdiAreaStub with calls and a simulated mouse, and checks
 * activation, stacking, focus and closing. Each Child writes into the fixture's log: "+a " when a
 * is activated, "-a " when it is deactivated, "~a " when it is destroyed, so one string shows both
 * the events and their order. Settle follows the actions whose effects come later, such as focus,
 * painting and deletion. Checks made without it cover what must hold at once.
 */
#include "window/MdiChildFrame.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>
#include <wx/wx.h>

#include "support/MdiAreaStub.h"
#include "support/ScreenPicture.h"

namespace {

// A child window with two text fields that writes down what happens to it.
class Child : public MdiChildFrame {
public:
    Child(MdiArea& area, const wxString& name, wxString& log) : MdiChildFrame(area, name), log(log) {
        auto* panel = new wxPanel(this);
        first = new wxTextCtrl(panel, wxID_ANY, name, wxPoint(5, 5));
        second = new wxTextCtrl(panel, wxID_ANY, name, wxPoint(5, 45));
        Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
            // Skip passes the event on, so that the frame's own handling still runs.
            event.Skip();
            this->log << (event.GetActive() ? "+" : "-") << GetTitle() << " ";
        });
        Bind(wxEVT_CLOSE_WINDOW, [this](wxCloseEvent& event) {
            // A veto makes Close return false; a skipped event goes on to the handling that closes
            // the window.
            if (refuseClose)
                event.Veto();
            else
                event.Skip();
        });
    }
    ~Child() override { log << "~" << GetTitle() << " "; }
    bool HasOwnState() const override { return isTool; }

    wxString& log;
    wxTextCtrl* first;
    wxTextCtrl* second;
    bool refuseClose = false;
    bool isTool = false;
};

class WindowMdiChildFrame : public testing::Test {
protected:
    void SetUp() override {
        // In the area, a covers x 20 to 320 and y 20 to 220, b covers x 120 to 420 and y 80 to
        // 280. They overlap, and the point (300, 200), whose colour later tests read, lies in
        // both. Opened last, b is active and in front.
        a = Open("a", {20, 20, 300, 200});
        b = Open("b", {120, 80, 300, 200});
        log.clear();
    }
    // Deleted here, while log still exists, because the children write to it as they are
    // destroyed.
    ~WindowMdiChildFrame() override { delete area; }

    Child* Open(const wxString& name, const wxRect& place) {
        auto* child = new Child(*area, name, log);
        child->SetSize(place);
        child->Activate();
        area->Settle();
        return child;
    }
    void Click(wxWindow* window, const wxPoint& point, int button = wxMOUSE_BTN_LEFT) {
        mouse.MouseMove(window->ClientToScreen(point));
        area->Settle();
        mouse.MouseClick(button);
        area->Settle();
    }

    wxString log;
    wxUIActionSimulator mouse;
    MdiAreaStub* area = new MdiAreaStub;
    Child* a;
    Child* b;
};

} // namespace

TEST_F(WindowMdiChildFrame, ActivatesOneAtATimeAndKeepsItsFocus) {
    EXPECT_TRUE(b->IsActive());
    // Focus in a field of an inactive window activates that window.
    a->second->SetFocus();
    area->Settle();
    EXPECT_EQ(log, "-b +a ");
    b->Activate();
    a->Activate();
    area->Settle();
    EXPECT_EQ(wxWindow::FindFocus(), a->second);
    EXPECT_EQ(log, "-b +a -a +b -b +a ");

    b->Activate();
    // The remembered field can no longer take the focus, so it goes to the other one.
    a->second->Disable();
    a->Activate();
    area->Settle();
    EXPECT_TRUE(a->first->HasFocus());
}

TEST_F(WindowMdiChildFrame, ShowsInFrontWithoutTakingTheActivation) {
    b->Hide();
    EXPECT_TRUE(a->IsActive());
    b->Show();
    area->Settle();
    EXPECT_TRUE(a->IsActive());
    EXPECT_FALSE(b->IsActive());
    a->Hide();
    b->Hide();
    EXPECT_EQ(area->client->GetActiveChild(), nullptr);
    // With no active window left, showing one does activate it, unlike above.
    a->Show();
    EXPECT_TRUE(a->IsActive());
}

TEST_F(WindowMdiChildFrame, ClosesUnlessRefusedAndDiesAfterTheEvent) {
    b->refuseClose = true;
    EXPECT_FALSE(b->Close());
    EXPECT_TRUE(b->IsShown());
    b->refuseClose = false;
    EXPECT_TRUE(b->Close());
    EXPECT_FALSE(b->IsShown());
    // The window is hidden at once, but "~b " is missing until events are handled: the object must
    // outlive its own close event.
    EXPECT_EQ(log, "-b +a ");
    area->Settle();
    EXPECT_EQ(log, "-b +a ~b ");
    EXPECT_EQ(wxWindow::FindFocus(), a->first);
}

TEST_F(WindowMdiChildFrame, RestoresWhatItWasBefore) {
    const wxRect place = b->GetRect();
    b->Maximize();
    EXPECT_EQ(b->GetRect(), wxRect(area->client->GetClientSize()));
    b->Iconize();
    EXPECT_TRUE(a->IsActive());
    EXPECT_LT(b->GetSize().y, 60);
    // Activating an icon brings back the state before it, here maximized. Only Restore then
    // returns to the place from before that.
    b->Activate();
    EXPECT_TRUE(b->IsMaximized());
    b->Restore();
    EXPECT_EQ(b->GetRect(), place);

    a->Iconize();
    b->Iconize();
    // With both as icons, one still counts as the active child, but no field has the keyboard.
    EXPECT_EQ(area->client->GetActiveChild(), a);
    area->Settle();
    EXPECT_FALSE(b->first->HasFocus() || a->first->HasFocus());
    b->Activate();
    area->client->TileVertically();
    EXPECT_TRUE(a->IsIconized());
    EXPECT_FALSE(a->GetRect().Intersects(b->GetRect()));
}

TEST_F(WindowMdiChildFrame, FollowsTheMouse) {
    // The title bar moves the window and a click in it brings the window to the front.
    mouse.MouseMove(a->ClientToScreen(wxPoint(60, 12)));
    area->Settle();
    mouse.MouseDown();
    area->Settle();
    // The window starts at (20, 20) and follows the mouse by (30, 40), to (50, 60).
    mouse.MouseMove(a->ClientToScreen(wxPoint(60, 12)) + wxPoint(30, 40));
    area->Settle();
    mouse.MouseUp();
    area->Settle();
    EXPECT_EQ(a->GetPosition(), wxPoint(50, 60));
    EXPECT_TRUE(a->IsActive());
    EXPECT_EQ(wxWindow::FindFocus(), a->first);

    // Where both lie, the front one gets the click.
    Click(b, b->ScreenToClient(a->second->ClientToScreen(wxPoint(80, 8))));
    EXPECT_EQ(wxWindow::FindFocus(), a->second);

    Click(a, wxPoint(a->GetSize().x - 14, 14));
    EXPECT_EQ(log.Right(3), "~a ");
}

// When the menu closes, the window that has the keyboard would come to the front.
TEST_F(WindowMdiChildFrame, ADocumentTakesTheKeyboardBeforeItsMenuOpensAndAToolWindowLeavesIt) {
    wxWindow* page = a->first->GetParent();
    page->SetBackgroundColour(*wxGREEN);
    wxWindow* focused = nullptr;
    page->Bind(wxEVT_CONTEXT_MENU, [&](wxContextMenuEvent&) { focused = wxWindow::FindFocus(); });
    // This point lies below the fields of a and to the left of b, so the click reaches the page
    // itself.
    Click(page, wxPoint(20, 110), wxMOUSE_BTN_RIGHT);
    EXPECT_EQ(focused, a->first);

    b->Activate();
    area->Settle();
    log.clear();
    a->isTool = true;
    Click(page, wxPoint(60, 130), wxMOUSE_BTN_RIGHT); // elsewhere: not a double click
    EXPECT_EQ(focused, b->first);
    EXPECT_EQ(log, "");
    // Green shows that a came to the front, although b kept the activation and the focus.
    EXPECT_EQ(ColourAt(ScreenPicture(), area->client->ClientToScreen(wxPoint(300, 200))), *wxGREEN);
}

TEST_F(WindowMdiChildFrame, PaintsTheActiveWindowInFront) {
    a->first->GetParent()->SetBackgroundColour(*wxGREEN);
    b->first->GetParent()->SetBackgroundColour(*wxRED);
    const auto colourWhereBothLie = [&] {
        area->Settle();
        return ColourAt(ScreenPicture(), area->client->ClientToScreen(wxPoint(300, 200)));
    };
    EXPECT_EQ(colourWhereBothLie(), *wxRED);
    a->Activate();
    EXPECT_EQ(colourWhereBothLie(), *wxGREEN);
}

TEST_F(WindowMdiChildFrame, TakesWhatIsDraggedOverItAndNotOverTheOneBehind) {
    for (Child* front : {a, b}) {
        Child* behind = front == a ? b : a;
        // With the same place for both windows, their fields lie exactly on top of each other, and
        // only the stacking decides which one gets the drop.
        behind->SetSize(front->GetRect());
        front->Activate();
        front->first->SetValue("moved");
        front->first->SelectAll();
        area->Settle();
        const wxPoint start = front->first->ClientToScreen(wxPoint(20, 10));
        mouse.MouseMove(start);
        mouse.MouseDown();
        // The second field lies 40 pixels below the first, so the last step ends in it. Small
        // steps let the drag begin and be followed on its way.
        for (int y = 0; y <= 40; y += 10) {
            mouse.MouseMove(start + wxPoint(0, y));
            area->Settle();
        }
        mouse.MouseUp();
        area->Settle();
        EXPECT_TRUE(front->second->GetValue().Contains("moved")) << front->GetTitle();
        EXPECT_FALSE(behind->second->GetValue().Contains("moved")) << front->GetTitle();
        // In the next round this window is the one behind, where old text would look like a wrong
        // drop.
        front->second->Clear();
    }
}

TEST_F(WindowMdiChildFrame, TabKeyStaysInTheWindow) {
    b->second->SetFocus();
    area->Settle();
    // Five presses are more than the two fields, so the focus has to go round within the window.
    for (int i = 0; i < 5; ++i) {
        mouse.Char(WXK_TAB);
        area->Settle();
        ASSERT_EQ(MdiChildFrame::Around(wxWindow::FindFocus()), b);
    }
}
