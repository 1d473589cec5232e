/*
 * Checks how keys become shortcut texts and how the capture dialog uses them. ShortcutText gives
 * an empty text for anything that may not be a shortcut, and the dialog goes on waiting in that
 * case. The default shortcuts of the menu are sent through the same function, so that a user could
 * enter each of them again.
 */
#include "preferences/ShortcutText.h"

#include <gtest/gtest.h>

#include <wx/accel.h>
#include <wx/uiaction.h>

#include "app/MenuCommands.h"
#include "preferences/ShortcutCaptureDialog.h"
#include "support/Waiting.h"

TEST(PreferencesShortcutText, OnlyCombinationsAndFunctionKeysAreShortcuts) {
    constexpr int all = wxMOD_CONTROL | wxMOD_ALT | wxMOD_SHIFT;
    EXPECT_EQ(ShortcutText('S', wxMOD_CONTROL), "Ctrl+S");
    EXPECT_EQ(ShortcutText('K', all), "Ctrl+Alt+Shift+K");
    // Joining two results tests both at once, since the sum is empty only if both parts are. Shift
    // alone does not make a shortcut of a letter or of Home.
    EXPECT_EQ(ShortcutText('C', wxMOD_SHIFT) + ShortcutText(WXK_HOME, wxMOD_SHIFT), "");
    EXPECT_EQ(ShortcutText(WXK_F5, 0), "F5");
    EXPECT_EQ(ShortcutText(WXK_F24, wxMOD_SHIFT), "Shift+F24");
    EXPECT_EQ(ShortcutText(WXK_PAGEDOWN, wxMOD_CONTROL), "Ctrl+PgDn");
    for (const int key : {int('A'), int(WXK_RETURN), int(WXK_SPACE), int(WXK_TAB), int(WXK_LEFT)})
        EXPECT_EQ(ShortcutText(key, 0) + ShortcutText(key, wxMOD_META), "") << key;
    // Keys that only modify or lock others have no text even together with Ctrl, and neither do
    // Tab and the key code 0.
    for (const int key : {int(WXK_CONTROL), int(WXK_SHIFT), int(WXK_ALT), int(WXK_WINDOWS_LEFT),
                          int(WXK_CAPITAL), int(WXK_NUMLOCK), int(WXK_TAB), 0})
        EXPECT_EQ(ShortcutText(key, wxMOD_CONTROL), "") << key;
}

TEST(PreferencesShortcutText, AllDefaultsCanBePressed) {
    for (const MenuCommand& command : MenuCommandTable()) {
        const wxString shortcut = command.defaultShortcut;
        wxAcceleratorEntry key;
        // Skips commands without a shortcut and texts that wxWidgets cannot read as an
        // accelerator.
        if (shortcut.empty() || !key.FromString(shortcut)) continue;
        EXPECT_EQ(ShortcutText(key.GetKeyCode(), key.GetFlags()), shortcut);
    }
}

TEST(PreferencesShortcutText, TheDialogWaitsForAShortcut) {
    const auto pressInDialog = [](std::initializer_list<std::pair<int, int>> keys, wxString& shortcut) {
        ShortcutCaptureDialog dialog(nullptr, "Save", "Ctrl+S");
        // ShowModal blocks until the dialog ends, so the key presses are queued beforehand and run
        // inside its event loop.
        dialog.CallAfter([&] {
            EXPECT_TRUE(WaitUntil([&] { return dialog.IsActive(); }));
            for (const auto& [key, modifiers] : keys) {
                wxUIActionSimulator().Char(key, modifiers);
                Wait(100);
            }
            // If no key has closed the dialog, this ends it with another answer, so the test fails
            // instead of hanging.
            if (dialog.IsModal()) dialog.EndModal(wxID_NONE);
        });
        const int answer = dialog.ShowModal();
        shortcut = dialog.shortcut;
        return answer;
    };
    wxString shortcut;
    // Neither Enter nor Space press the button that has the focus.
    EXPECT_EQ(pressInDialog({{WXK_RETURN, 0}, {WXK_SPACE, 0}, {'X', 0}, {'F', wxMOD_CONTROL | wxMOD_SHIFT}},
                            shortcut),
              wxID_OK);
    EXPECT_EQ(shortcut, "Ctrl+Shift+F");
    EXPECT_EQ(pressInDialog({{WXK_ESCAPE, wxMOD_SHIFT}}, shortcut), wxID_CANCEL);
    // Cancelling leaves the shortcut that the dialog was opened with.
    EXPECT_EQ(shortcut, "Ctrl+S");
}
