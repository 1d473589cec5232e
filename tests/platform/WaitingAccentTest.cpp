/*
 * Checks that a dead accent waiting for its letter is dropped by clicks and by keys that type
 * nothing. Key and mouse handlers pass their events to TakesBackAccent first, and simulated input
 * follows an accent fed straight to the input method. The window has to be active and focused for
 * that.
 */
#include "platform/WaitingAccent.h"

#include <gtest/gtest.h>
#include <gtk/gtk.h>

#include <wx/frame.h>
#include <wx/stc/stc.h>
#include <wx/uiaction.h>

#include "support/Waiting.h"

TEST(PlatformWaitingAccent, ClicksAndKeysThatTypeNothingDropIt) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "");
    auto* code = new wxStyledTextCtrl(frame);
    // An event that was used up for the accent is not skipped, so the editor never acts on it.
    code->Bind(wxEVT_KEY_DOWN, [](wxKeyEvent& event) { event.Skip(!TakesBackAccent(event)); });
    code->Bind(wxEVT_LEFT_DOWN, [](wxMouseEvent& event) { event.Skip(!TakesBackAccent(event)); });
    frame->Show();
    code->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return frame->IsActive() && code->HasFocus(); }));

    wxUIActionSimulator user;
    user.MouseMove(code->ClientToScreen(wxPoint(100, 50))); // below the text
    const auto pressBehindAccent = [&](std::initializer_list<int> keys) {
        GdkEvent* accent = gdk_event_new(GDK_KEY_PRESS);
        // Freeing the event also releases its window, so the event needs a reference of its own.
        accent->key.window = GDK_WINDOW(g_object_ref(gtk_widget_get_window(code->GetHandle())));
        accent->key.keyval = GDK_KEY_dead_acute;
        code->SetText("ab");
        code->GotoPos(2);
        EXPECT_TRUE(gtk_im_context_filter_keypress(code->m_imContext, &accent->key));
        gdk_event_free(accent);
        for (const int key : keys) {
            key == WXK_LBUTTON ? user.MouseClick() : user.Char(key);
            Wait(30);
        }
        return code->GetText();
    };
    EXPECT_EQ(pressBehindAccent({'e'}), L"ab\u00E9");
    // The first Backspace takes back the accent and no text. A second one, as in the next line,
    // deletes the "b".
    EXPECT_EQ(pressBehindAccent({WXK_BACK, 'e'}), "abe");
    EXPECT_EQ(pressBehindAccent({WXK_BACK, WXK_BACK}), "a");
    EXPECT_EQ(pressBehindAccent({WXK_LEFT, 'e'}), "aeb");
    EXPECT_EQ(pressBehindAccent({WXK_LBUTTON, 'e'}), "abe");
    frame->Destroy();
}
