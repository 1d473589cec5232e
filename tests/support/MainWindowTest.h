#pragma once

#include <gtest/gtest.h>

#include <wx/stc/stc.h>
#include <wx/wx.h>

#include "app/Preferences.h"
#include "connection/AsyncGameExecutor.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/MainWindow.h"
#include "panes/OutputPanel.h"
#include "support/FakeEngine.h"
#include "support/FindWindow.h"
#include "support/ModalAnswers.h"
#include "support/Waiting.h"

enum Layout { ChildWindows, Docked }; // as the settings number them

// A test on the main window as users have it.
class MainWindowTest : public testing::Test {
protected:
    explicit MainWindowTest(Layout layout = Docked) {
        FakeEngine::TakeTurn();
        preferences.layoutMode = layout;
        preferences.windowSizeStored = true;
        preferences.windowPosition = {90, 70};
        SetCurrentPreferences(&preferences);
        Open();
    }
    ~MainWindowTest() override { SetCurrentPreferences(nullptr); }

    // The window goes before the files and engines of a test: it would ask about them.
    void TearDown() override {
        if (frame) frame->Destroy();
        Settle();
    }

    void Open() {
        frame = MakeMainWindow(preferences);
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
    static void Settle() { Wait(150); }

    // Until the window has dealt with the answers to all that it has asked the game in the background.
    void WaitForAnswers() {
        const auto isDone = std::make_shared<bool>(false);
        frame->GetAsyncExecutor().Post("", [=](bool, const std::string&, int) { *isDone = true; });
        EXPECT_TRUE(WaitUntil([&] { return *isDone; }, 10000));
    }

    void Choose(int command) {
        wxCommandEvent event(wxEVT_MENU, command);
        frame->ProcessWindowEvent(event);
        Settle();
    }

    static void Modify(CaosEditorPanel& editor) { editor.control->AppendText("inst\n"); }

    std::string OpenTitles() {
        std::string titles;
        for (int i = 0; i < frame->GetDocumentCount(); ++i)
            titles += frame->GetDocumentInfo(i).utf8_string() + ";";
        return titles;
    }

    std::string Status(StatusField field) {
        wxTheApp->ProcessIdle(); // it follows the connection as soon as nothing else is to be done
        return frame->GetStatusBar()->GetStatusText(field).utf8_string();
    }

    // The text of a pane; "(hidden)" when the user does not see it.
    std::string ErrorOutput() { return PaneText(true); }
    std::string ScriptOutput() { return PaneText(false); }

    Preferences preferences;
    AppFrameBase* frame = nullptr;

private:
    // Cancels what the test itself does not answer, which would wait for ever.
    ModalAnswers unexpected{};

    std::string PaneText(bool leadsToLines) {
        const auto* pane = Find<OutputPanel>(frame->GetChildren(), [&](const OutputPanel& panel) {
            return (panel.appFrame != nullptr) == leadsToLines;
        });
        if (!pane || !pane->IsShownOnScreen()) return "(hidden)";
        return pane->textCtrl->GetValue().Trim().utf8_string();
    }
};
