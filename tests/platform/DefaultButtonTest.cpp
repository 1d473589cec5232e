/*
 * Checks which keys may answer a dialog and when. Modal dialogs do not return until they are
 * answered, so timers press the keys meanwhile. KeysUntilAnswer sends its keys only while a
 * question is in front and returns how many were needed, which shows the key that gave the answer.
 */
#include "platform/DefaultButton.h"

#include <gtest/gtest.h>
#include <gtk/gtk.h>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/numdlg.h>
#include <wx/stopwatch.h>
#include <wx/textctrl.h>
#include <wx/timer.h>
#include <wx/uiaction.h>

#include "support/Waiting.h"

namespace {

// Asks GTK for its windows, as wxMessageBox hands out no dialog to look at. The list has to be
// freed here, but the windows in it are not ours.
bool IsQuestionInFront() {
    GList* windows = gtk_window_list_toplevels();
    bool isInFront = false;
    for (const GList* each = windows; each; each = each->next)
        isInFront |= GTK_IS_MESSAGE_DIALOG(each->data) && gtk_window_is_active(GTK_WINDOW(each->data));
    g_list_free(windows);
    return isInFront;
}

// Presses keys one after the other while a question stands. How many it took until it was answered.
std::size_t KeysUntilAnswer(const std::vector<int>& keys) {
    wxUIActionSimulator user;
    std::size_t pressed = 0;
    wxTimer typist;
    typist.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
        if (pressed < keys.size() && IsQuestionInFront()) user.Char(keys[pressed++]);
    });
    typist.Start(50);
    EXPECT_EQ(wxMessageBox("Delete script?", "Delete Script", wxYES_NO | wxICON_QUESTION), wxYES);
    return pressed;
}

} // namespace

TEST(PlatformDefaultButton, EnterInAFieldEndsTheDialogAtOnce) {
    wxNumberEntryDialog dialog(nullptr, "Enter line number:", "Line:", "Go To Line", 1, 1, 9);
    wxUIActionSimulator user;
    wxTimer typist;
    typist.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
        // The key is only pressed, not let go, so the dialog must end on the press itself.
        if (dialog.IsActive()) user.KeyDown(WXK_RETURN);
    });
    wxStopWatch time;
    // The clock starts when the key arrives, which leaves the time for opening the dialog out of
    // the measurement. Without Skip the key would not reach the dialog's own handling.
    dialog.Bind(wxEVT_CHAR_HOOK, [&](wxKeyEvent& event) {
        event.Skip();
        typist.Stop();
        time.Start();
    });
    typist.Start(200);
    EXPECT_EQ(dialog.ShowModal(), wxID_OK);
    EXPECT_LT(time.Time(), 100);
    // Otherwise Enter would still be held down in the tests that follow.
    user.KeyUp(WXK_RETURN);
}

TEST(PlatformDefaultButton, TypedTextAnswersNoQuestion) {
    // After letters, neither the space, Backspace nor the first Enter answers; the second Enter,
    // the eighth key, does. In the next line F10 ends the typing, so the space behind it answers.
    EXPECT_EQ(KeysUntilAnswer({'d', 'o', 'i', 'f', ' ', WXK_BACK, WXK_RETURN, WXK_RETURN}), 8u);
    EXPECT_EQ(KeysUntilAnswer({'s', WXK_DELETE, ' ', WXK_F10, ' '}), 5u);
    // What is no text lets the next key answer.
    EXPECT_EQ(KeysUntilAnswer({WXK_BACK, WXK_DELETE, WXK_RETURN}), 3u);
    EXPECT_EQ(KeysUntilAnswer({'s', WXK_F10, WXK_RETURN}), 3u);
    EXPECT_EQ(KeysUntilAnswer({'s', WXK_ALT, WXK_RETURN}), 3u) << "as after Alt+F4";
}

TEST(PlatformDefaultButton, TextTypedAsAQuestionComesUpArrivesAfterTheAnswer) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "Text");
    auto* text = new wxTextCtrl(frame, wxID_ANY);
    frame->Show();
    text->SetFocus();
    EXPECT_TRUE(WaitUntil([&] { return text->HasFocus(); }));
    {
        const TypedAhead typed(*frame);
        wxTimer answer;
        answer.Bind(wxEVT_TIMER, [](wxTimerEvent&) { wxUIActionSimulator().Char(WXK_RETURN); });
        // None of the four keys below may answer, so this Enter has to. At 50 ms a key they are
        // through long before 1500 ms.
        answer.Start(1500);
        EXPECT_EQ(KeysUntilAnswer({' ', 'a', ' ', 'b'}), 4u);
    }
    EXPECT_TRUE(WaitUntil([&] { return text->GetValue() == " a b"; })) << text->GetValue();
    frame->Destroy();
}
