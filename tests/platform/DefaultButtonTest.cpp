#include "platform/DefaultButton.h"

#include <gtest/gtest.h>

#include <wx/numdlg.h>
#include <wx/stopwatch.h>
#include <wx/timer.h>
#include <wx/uiaction.h>

TEST(PlatformDefaultButton, EnterInAFieldEndsTheDialogAtOnce) {
    wxNumberEntryDialog dialog(nullptr, "Enter line number:", "Line:", "Go To Line", 1, 1, 9);
    wxUIActionSimulator user;
    wxTimer typist;
    typist.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
        if (dialog.IsActive()) user.KeyDown(WXK_RETURN);
    });
    wxStopWatch time;
    dialog.Bind(wxEVT_CHAR_HOOK, [&](wxKeyEvent& event) {
        event.Skip();
        typist.Stop();
        time.Start();
    });
    typist.Start(200);
    EXPECT_EQ(dialog.ShowModal(), wxID_OK);
    EXPECT_LT(time.Time(), 100);
    user.KeyUp(WXK_RETURN);
}
