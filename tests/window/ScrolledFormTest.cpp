/*
 * Puts a ScrolledForm in a frame too small for its fields, then drives it with simulated input. A
 * click on a partly hidden field must not scroll the form, while tabbing to a field out of sight
 * must.
 */
#include "window/ScrolledForm.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

#include <wx/uiaction.h>

#include "support/Waiting.h"

TEST(WindowScrolledForm, StaysUnderAClickAndFollowsTheTabKey) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "", wxPoint(100, 100), wxSize(300, 200));
    auto* button = new wxButton(frame, wxID_ANY, "Elsewhere");
    auto* form = new ScrolledForm(frame);
    auto* column = new wxBoxSizer(wxVERTICAL);
    auto* cutOff = new wxTextCtrl(form, wxID_ANY, "", wxDefaultPosition, wxSize(200, 30));
    // Spans x 150 to 350 in a frame 300 wide, so its right part is hidden.
    column->Add(cutOff, 0, wxLEFT, 150);
    // Starts 330 down, below the 200 high frame, so Tab has to scroll.
    column->Add(new wxTextCtrl(form, wxID_ANY), 0, wxTOP, 300);
    form->SetSizer(column);
    form->SetScrollRate(10, 10);
    auto* content = new wxBoxSizer(wxVERTICAL);
    content->Add(button);
    content->Add(form, 1, wxEXPAND);
    frame->SetSizer(content);
    frame->Layout();
    frame->Show();
    button->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return frame->IsActive() && button->HasFocus(); }));
    Wait(100);

    wxUIActionSimulator user;
    // Aims near the left edge, the part in view.
    user.MouseMove(cutOff->ClientToScreen(wxPoint(20, 10)));
    user.MouseClick();
    ASSERT_TRUE(WaitUntil([&] { return cutOff->HasFocus(); }));
    EXPECT_EQ(form->GetViewStart(), wxPoint(0, 0));

    user.Char(WXK_TAB);
    EXPECT_TRUE(WaitUntil([&] { return form->GetViewStart().y > 0; }));
    delete frame;
}
