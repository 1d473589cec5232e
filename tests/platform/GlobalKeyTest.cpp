/*
 * Checks a key that acts whichever window is in front, by pressing real keys and counting the
 * calls. Grab registers a key with a callback that counts in pressed and notes whether the frame
 * was active. Acts and DoesNothing press a key and wait for that count. The constructor waits
 * until the frame is active, since the tests compare against that state.
 */
#include "platform/GlobalKey.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>
#include <wx/wx.h>

#include "support/Waiting.h"

namespace {

struct PlatformGlobalKey : testing::Test {
    PlatformGlobalKey() {
        frame.Show();
        EXPECT_TRUE(WaitUntil([this] { return frame.IsActive(); }));
    }

    GlobalKey::Result Grab(GlobalKey& key, int modifiers, int keyCode) {
        return key.Grab(modifiers, keyCode, [this] {
            ++pressed;
            wasActive = frame.IsActive();
        });
    }
    // The count starts anew, so earlier presses do not matter. Waiting ends at the first call,
    // whereas DoesNothing must sit out its whole time and therefore gets only 300 ms.
    bool Acts(int modifiers, int keyCode, int patience = 5000) {
        pressed = 0;
        keyboard.Char(keyCode, modifiers);
        return WaitUntil([this] { return pressed > 0; }, patience);
    }
    bool DoesNothing(int modifiers, int keyCode) { return !Acts(modifiers, keyCode, 300); }

    wxFrame frame{nullptr, wxID_ANY, "Main window"};
    wxUIActionSimulator keyboard;
    GlobalKey key;
    int pressed = 0;
    bool wasActive = false;
};

} // namespace

TEST_F(PlatformGlobalKey, ActsOnceForEachPressWhateverWindowIsInFront) {
    ASSERT_EQ(Grab(key, wxMOD_CONTROL, 'K'), GlobalKey::Result::Registered);
    EXPECT_TRUE(Acts(wxMOD_CONTROL, 'K'));
    EXPECT_TRUE(wasActive); // the focus is back by then
    EXPECT_TRUE(DoesNothing(wxMOD_CONTROL | wxMOD_SHIFT, 'K'));
    frame.Iconize();
    EXPECT_TRUE(Acts(wxMOD_CONTROL, 'K'));

    pressed = 0;
    // The key acts when it is let go: 0 calls while it is held and repeats, 1 after the release.
    // The short wait before the last check would bring to light a second call.
    keyboard.KeyDown('K', wxMOD_CONTROL);
    Wait(800); // long enough to repeat
    EXPECT_EQ(pressed, 0);
    keyboard.KeyUp('K', wxMOD_CONTROL);
    EXPECT_TRUE(WaitUntil([this] { return pressed > 0; }));
    Wait(200);
    EXPECT_EQ(pressed, 1);

    key.Release();
    EXPECT_TRUE(DoesNothing(wxMOD_CONTROL, 'K'));
}

TEST_F(PlatformGlobalKey, DoesNothingWhileAQuestionStands) {
    Grab(key, wxMOD_NONE, WXK_F8);
    wxDialog question(&frame, wxID_ANY, "Delete all?");
    // ShowModal blocks, so the check is queued to run once the dialog handles events.
    question.CallAfter([&] {
        EXPECT_TRUE(DoesNothing(wxMOD_NONE, WXK_F8));
        question.EndModal(wxID_CANCEL);
    });
    question.ShowModal();
    EXPECT_TRUE(WaitUntil([this] { return frame.IsActive(); }));
    Wait(100); // the window manager takes the keyboard when a window goes
    EXPECT_TRUE(Acts(wxMOD_NONE, WXK_F8));
}

TEST_F(PlatformGlobalKey, SaysWhyAKeyCannotBeHad) {
    GlobalKey other;
    EXPECT_EQ(Grab(other, wxMOD_CONTROL, '`'), GlobalKey::Result::Registered);
    EXPECT_EQ(Grab(key, wxMOD_CONTROL, '`'), GlobalKey::Result::Taken);
    EXPECT_EQ(Grab(key, wxMOD_CONTROL, WXK_LAUNCH_MAIL), GlobalKey::Result::UnknownKey);
    EXPECT_EQ(Grab(key, wxMOD_CONTROL, '?'), GlobalKey::Result::Registered); // with Shift
    // On a keyboard where ? is Shift with /, this is the same combination as Ctrl+? above, which
    // key already holds.
    EXPECT_EQ(Grab(other, wxMOD_CONTROL | wxMOD_SHIFT, '/'), GlobalKey::Result::Taken);
}
