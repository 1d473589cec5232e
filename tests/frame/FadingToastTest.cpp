/*
 * Puts a FadingToast on a real frame and checks it in real time: it hides by itself, stays in view
 * for a second text, leaves the keyboard with the text field and hides when the mouse moves over
 * it.
 */
#include "frame/FadingToast.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>
#include <wx/wx.h>

#include "support/Waiting.h"

TEST(FrameFadingToast, GoesAwayByItselfAndLeavesTheFocus) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* field = new wxTextCtrl(&frame, wxID_ANY);
    frame.Show();
    field->SetFocus();
    Wait(100);
    auto* toast = new FadingToast(&frame);
    toast->ShowAt("first", 600, 50);
    Wait(1000);
    toast->ShowAt("a longer text", 600, 50);
    // GetRight() is the last pixel inside, so 599 + 1 = 600: ShowAt takes the right edge, and a
    // longer text grows to the left.
    EXPECT_EQ(toast->GetRect().GetRight() + 1, 600);
    Wait(1000);
    EXPECT_TRUE(toast->IsShown());
    EXPECT_EQ(wxWindow::FindFocus(), field);
    EXPECT_TRUE(WaitUntil([&] { return !toast->IsShown(); }));

    // Whoever closes it must not take it from the next message.
    toast->ShowAt("closed", 600, 50);
    toast->Close();
    Wait(100);
    EXPECT_FALSE(toast->IsShown());
    toast->ShowAt("again", 600, 50);
    EXPECT_TRUE(toast->IsShown());
}

TEST(FrameFadingToast, MakesWayForTheMouse) {
    wxFrame frame(nullptr, wxID_ANY, "");
    frame.Show();
    auto* toast = new FadingToast(&frame);
    wxUIActionSimulator mouse;
    mouse.MouseMove(590, 55);
    toast->ShowAt("a text", 600, 50);
    Wait(300);
    EXPECT_TRUE(toast->IsShown()) << "the mouse only rests there";
    mouse.MouseMove(585, 60);
    EXPECT_TRUE(WaitUntil([&] { return !toast->IsShown(); }, 500));
}
