/*
 * Runs a 200 ms task through RunWithProgress and looks at keyboard focus afterwards. Focus changes
 * arrive with events, so the tests poll with WaitUntil, and confirm the starting focus before the
 * task runs.
 */
#include "window/ProgressTask.h"

#include <gtest/gtest.h>

#include <wx/frame.h>
#include <wx/textctrl.h>

#include "platform/KeyboardFocus.h"
#include "support/Waiting.h"

TEST(WindowProgressTask, GivesTheKeyboardBack) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "");
    auto* text = new wxTextCtrl(frame, wxID_ANY, "");
    frame->Show();
    text->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return text->HasFocus(); }));
    text->ChangeValue("Ball");
    // Set after ChangeValue, which moves the caret. Position 2 is neither the start nor the end of
    // "Ball", so a caret reset or a select-all on regaining focus would show.
    text->SetInsertionPoint(2);

    EXPECT_TRUE(RunWithProgress(frame, {"Task", "Working...", ""}, [](TaskProgress&) { wxMilliSleep(200); }));
    EXPECT_TRUE(WaitUntil([&] { return text->HasFocus(); }));
    EXPECT_EQ(text->GetInsertionPoint(), 2);
    EXPECT_EQ(text->GetStringSelection(), "");
    frame->Destroy();
}

TEST(WindowProgressTask, OtherWindowsStillKnowWhereTheKeyboardWas) {
    auto* watch = new wxFrame(nullptr, wxID_ANY, "");
    new wxTextCtrl(watch, wxID_ANY, "", wxPoint(0, 0));
    // The second field, so an answer that merely picks the first child would fail.
    auto* values = new wxTextCtrl(watch, wxID_ANY, "", wxPoint(0, 50));
    watch->Show();
    values->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return values->HasFocus(); }));
    auto* frame = new wxFrame(nullptr, wxID_ANY, "");
    auto* text = new wxTextCtrl(frame, wxID_ANY, "");
    frame->Show();
    text->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return text->HasFocus(); }));

    EXPECT_TRUE(RunWithProgress(frame, {"Task", "Working...", ""}, [](TaskProgress&) { wxMilliSleep(200); }));
    EXPECT_TRUE(WaitUntil([&] { return text->HasFocus(); }));
    EXPECT_EQ(FindFocusInside(*watch), values);
    watch->Destroy();
    frame->Destroy();
}
