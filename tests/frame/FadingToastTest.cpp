#include "frame/FadingToast.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

TEST(FrameFadingToast, GoesAwayByItselfAndLeavesTheFocus) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* field = new wxTextCtrl(&frame, wxID_ANY);
    frame.Show();
    field->SetFocus();
    const auto wait = [](int milliseconds) {
        for (int i = 0; i < milliseconds / 10; ++i) {
            wxMilliSleep(10);
            wxYield();
        }
    };
    wait(100);
    auto* toast = new FadingToast(&frame);
    toast->ShowAt("first", 600, 50);
    wait(1000);
    toast->ShowAt("a longer text", 600, 50);
    EXPECT_EQ(toast->GetRect().GetRight() + 1, 600);
    wait(1000);
    EXPECT_TRUE(toast->IsShown());
    EXPECT_EQ(wxWindow::FindFocus(), field);
    wait(1500);
    EXPECT_FALSE(toast->IsShown());
}
