/*
 * Checks the windows that open beside the main one: closing and reopening, size, colours, the
 * closing key and staying on top. The fixture opens them through the frame's controller and holds
 * them by a weak reference, which shows when one has really been destroyed.
 */
#include "window/PopupFrame.h"

#include <wx/checkbox.h>
#include <wx/display.h>
#include <wx/panel.h>
#include <wx/uiaction.h>

#include "support/MainWindowTest.h"

namespace {

// Makes the protected panel and the box reachable for the tests.
class Popup : public PopupFrame {
public:
    Popup(wxWindow* parent, WhenClosed whenClosed, const wxSize& size = {300, 200})
        : PopupFrame(parent, "Tool window", size, whenClosed), box(MakeStayOnTopBox()) {}

    using PopupFrame::panel;
    wxCheckBox* box;
};

class FramePopupFrame : public MainWindowTest {
protected:
    Popup& Open(PopupFrame::WhenClosed whenClosed = PopupFrame::WhenClosed::Hide) {
        // The function that makes the window is needed only if the weak reference is empty;
        // otherwise the hidden window is shown again.
        return frame->Controller().OpenPopup(popup, [&] { return new Popup(frame, whenClosed); });
    }

    wxWeakRef<Popup> popup;
};

} // namespace

TEST_F(FramePopupFrame, IsHiddenWhenItClosesAndOpensAgain) {
    Popup& first = Open();
    Settle();
    first.Close();
    EXPECT_FALSE(first.IsShown());
    EXPECT_EQ(&Open(), &first);
    EXPECT_TRUE(first.IsShown());

    // A forced close destroys the window even if it would otherwise hide. wx deletes top-level
    // windows later, in idle time, hence the wait.
    first.Close(true);
    EXPECT_TRUE(WaitUntil([&] { return !popup; }));
}

TEST_F(FramePopupFrame, CanGoWhenItCloses) {
    Open(PopupFrame::WhenClosed::Destroy).Close();
    EXPECT_TRUE(WaitUntil([&] { return !popup; }));
}

TEST_F(FramePopupFrame, IsNoLargerThanTheScreen) {
    // The width is cut to the screen's client area; the height of 300 fits and stays.
    auto* large = new Popup(frame, PopupFrame::WhenClosed::Destroy, {9000, 300});
    EXPECT_EQ(large->GetSize(), wxSize(wxDisplay(frame).GetClientArea().width, 300));
    large->Destroy();
}

TEST_F(FramePopupFrame, FollowsTheColoursOfTheProgram) {
    Popup& window = Open();
    preferences.theme = 1;
    frame->ApplyPreferences();
    EXPECT_EQ(window.panel->GetBackgroundColour(), wxColour("#252526"));
}

TEST_F(FramePopupFrame, ClosesByItsKeyAfterAClickOnAButtonThatGreysItself) {
    Popup& window = Open();
    auto* button = new wxButton(window.panel, wxID_ANY, "Next");
    button->Move(50, 50);
    // The button disables itself while it has the focus, and Ctrl+W must still reach the window
    // afterwards.
    button->Bind(wxEVT_BUTTON, [=](wxCommandEvent&) { button->Disable(); });
    ASSERT_TRUE(WaitUntil([&] { return window.IsActive(); }));
    wxUIActionSimulator user;
    user.MouseMove(button->GetScreenPosition() + wxPoint(10, 10));
    Settle();
    user.MouseClick();
    ASSERT_TRUE(WaitUntil([&] { return !button->IsEnabled(); }));
    Settle();
    user.Char('W', wxMOD_CONTROL);
    EXPECT_TRUE(WaitUntil([&] { return !window.IsShown(); }));
}

TEST_F(FramePopupFrame, StaysOnTopWhenTheUserWantsIt) {
    Popup& window = Open();
    for (const bool stay : {true, false}) {
        // The box itself isn't changed, so the new state has to come from the event.
        wxCommandEvent click(wxEVT_CHECKBOX);
        click.SetInt(stay);
        window.box->ProcessWindowEvent(click);
        EXPECT_EQ(window.HasFlag(wxSTAY_ON_TOP), stay);
    }
}
