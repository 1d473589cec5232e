#pragma once

#include <gtest/gtest.h>

#include <wx/wx.h>

#include "app/Preferences.h"
#include "frame/IDEFrame.h"
#include "support/FakeEngine.h"

// A test on the main window as users have it.
class MainWindowTest : public testing::Test {
protected:
    MainWindowTest() {
        FakeEngine::TakeTurn();
        preferences.windowSizeStored = true;
        preferences.windowPosition = {90, 70};
        SetCurrentPreferences(&preferences);
        Open();
    }
    ~MainWindowTest() override {
        if (frame) frame->Destroy();
        Settle();
        SetCurrentPreferences(nullptr);
    }

    void Open() {
        frame = new IDEFrame(preferences);
        frame->Bind(wxEVT_DESTROY, [this](wxWindowDestroyEvent& event) {
            if (event.GetEventObject() == frame) frame = nullptr;
            event.Skip();
        });
        frame->Show();
        frame->Raise();
        EXPECT_TRUE(WaitUntil([this] { return frame->IsActive(); }));
        Settle();
    }

    // Lets the display catch up.
    static void Settle() {
        WaitUntil([] { return false; }, 150);
    }

    template <typename Condition>
    static bool WaitUntil(Condition isMet, int milliseconds = 5000) {
        for (int waited = 0; waited < milliseconds; waited += 10) {
            wxYield();
            if (isMet()) return true;
            wxMilliSleep(10);
        }
        return isMet();
    }

    void Choose(int command) {
        wxCommandEvent event(wxEVT_MENU, command);
        frame->ProcessWindowEvent(event);
        Settle();
    }

    Preferences preferences;
    IDEFrame* frame = nullptr;
};
