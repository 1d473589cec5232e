/*
 * Checks how windows behave while a DialogsInFront object lives: frames lose their stay-on-top
 * flag during modal dialogs, and a dialog becomes active again after another window was raised.
 * ShowModal blocks, so the steps within a dialog are queued with CallAfter and run in its own
 * loop.
 */
#include "window/DialogsInFront.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

#include "support/Waiting.h"

TEST(WindowDialogsInFront, NothingStaysOnTopWhileADialogWaits) {
    const DialogsInFront rule;
    wxFrame tool(nullptr, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                 wxDEFAULT_FRAME_STYLE | wxSTAY_ON_TOP);
    wxFrame plain(nullptr, wxID_ANY, "");
    tool.Show();
    plain.Show();
    wxDialog first(&plain, wxID_ANY, "First");
    wxDialog second(&first, wxID_ANY, "Second");
    std::string isOnTop;
    const auto note = [&] { isOnTop += tool.HasFlag(wxSTAY_ON_TOP) ? "yes " : "no "; };
    // Notes are taken with both dialogs open, after the second has ended, and after the first has
    // ended. The flag must come back only at the last, hence "no no yes ".
    first.CallAfter([&] {
        second.CallAfter([&] {
            note();
            second.EndModal(wxID_OK);
        });
        second.ShowModal();
        note();
        first.EndModal(wxID_OK);
    });
    first.ShowModal();
    note();
    EXPECT_EQ(isOnTop, "no no yes ");
    EXPECT_FALSE(plain.HasFlag(wxSTAY_ON_TOP));
}

TEST(WindowDialogsInFront, ADialogComesBackWhenAnotherWindowIsClicked) {
    const DialogsInFront rule;
    wxFrame owner(nullptr, wxID_ANY, "");
    wxFrame tool(&owner, wxID_ANY, "");
    owner.Show();
    tool.Show();
    wxDialog dialog(&owner, wxID_ANY, "Question");
    bool wasToolActive = false;
    tool.Bind(wxEVT_ACTIVATE, [&](wxActivateEvent& event) {
        event.Skip();
        wasToolActive = wasToolActive || event.GetActive();
    });
    dialog.CallAfter([&] {
        EXPECT_TRUE(WaitUntil([&] { return dialog.IsActive(); }));
        // Forgets activations from before the dialog, so that only the one caused by Raise counts.
        wasToolActive = false;
        tool.Raise(); // as the window manager does at a click
        EXPECT_TRUE(WaitUntil([&] { return wasToolActive && dialog.IsActive(); }));
        dialog.EndModal(wxID_OK);
    });
    dialog.ShowModal();
}
