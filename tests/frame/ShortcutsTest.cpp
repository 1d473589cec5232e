/*
 * Sends real key strokes to the main window and checks which menu command, if any, they start. The
 * fixture listens in two places: a handler on the frame notes the command's id, and a filter for
 * the events of the whole program notes the release of the key, which tells Press when to stop
 * waiting. Keys go to whatever has the keyboard, so the focus has to be settled before a press.
 */
#include <gtest/gtest.h>

#include <wx/stc/stc.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "panes/ScriptoriumPanel.h"
#include "support/MainWindowTest.h"

namespace {

class FrameShortcuts : public MainWindowTest, wxEventFilter {
protected:
    explicit FrameShortcuts(Layout layout = Docked) : MainWindowTest(layout) {
        // wxWidgets asks the handler bound last first. This one does not skip the event, so the
        // command is noted but not carried out by handlers the frame bound earlier.
        frame->Bind(wxEVT_MENU, [this](wxCommandEvent& event) { heard = event.GetId(); });
        wxEvtHandler::AddFilter(this);
    }
    // The list of filters is global and holds a bare pointer, so the fixture has to leave it
    // before it is gone.
    ~FrameShortcuts() override { wxEvtHandler::RemoveFilter(this); }

    // The command that a shortcut starts; 0 when there is none.
    int Press(const wxString& shortcut) {
        // Otherwise the outcome of the previous press would count for this one.
        heard = 0;
        isReleased = false;
        wxAcceleratorEntry key;
        key.FromString(shortcut);
        wxUIActionSimulator().Char(key.GetKeyCode(), key.GetFlags());
        EXPECT_TRUE(WaitUntil([&] { return isReleased; })) << shortcut;
        return heard;
    }

private:
    int FilterEvent(wxEvent& event) override {
        if (event.GetEventType() == wxEVT_KEY_UP) {
            const int key = static_cast<wxKeyEvent&>(event).GetKeyCode();
            if (key != WXK_CONTROL && key != WXK_SHIFT) isReleased = true;
        }
        // The filter only watches; the event goes on to its usual handling.
        return Event_Skip;
    }

    int heard = 0;
    bool isReleased = false; // by then the program has dealt with the key
};

class EachLayout : public FrameShortcuts, public testing::WithParamInterface<Layout> {
protected:
    EachLayout() : FrameShortcuts(GetParam()) {}
};

INSTANTIATE_TEST_SUITE_P(FrameShortcuts, EachLayout, testing::Values(ChildWindows, Docked));

} // namespace

TEST_P(EachLayout, AllWorkInTheEditor) {
    FakeEngine engine; // some commands need a running game that is paused
    engine.Answer("outv paws", "1");
    ASSERT_TRUE(frame->EnsureConnected());
    CaosEditorPanel* editor = frame->NewCaosScriptWithText("", "inst\nslow\n", -1, -1, -1, -1, true);
    Settle();
    ASSERT_TRUE(editor->control->HasFocus());
    for (const MenuCommand& command : MenuCommandTable()) {
        const wxString shortcut = ShortcutForCommand(command.id);
        const bool hasItem = frame->GetMenuBar()->FindItem(command.id);
        const bool needsGame = command.id == CommandId::ScriptoriumGotoClassifier;
        // Skips commands that have no shortcut or no item in the present menu bar.
        if (shortcut.empty() || !hasItem || needsGame) continue;
        EXPECT_EQ(Press(shortcut), command.id) << command.key;
    }
    // The loop tries one key for each command; these are further ones, such as two for zooming in.
    EXPECT_EQ(Press("Ctrl+Shift+Z"), CommandId::EditRedo);
    EXPECT_EQ(Press("Ctrl+Shift+="), CommandId::ViewZoomIn);
    EXPECT_EQ(Press("Ctrl+KP_ADD"), CommandId::ViewZoomIn);
    EXPECT_EQ(Press("Ctrl+KP_SUBTRACT"), CommandId::ViewZoomOut);
    EXPECT_EQ(Press("Ctrl+KP_DIVIDE"), CommandId::ViewZoomReset);
    EXPECT_EQ(editor->control->GetText(), "inst\nslow\n");

    editor->SetGame(GameVersion::C1);
    frame->ChooseGame(GameVersion::C1);
    EXPECT_EQ(Press("F9"), CommandId::InjectScript);
    EXPECT_EQ(Press("Ctrl+U"), 0); // disabled, and the editor changes no letters
}

TEST_P(EachLayout, UndoInTheScriptoriumTakesNothingBackInAScript) {
    frame->NewCaosScriptWithText("", "inst\n", -1, -1, -1, -1, true);
    ScriptoriumPanel* scripts = frame->ShowScriptorium();
    Settle(); // until then the keyboard stays in the script
    scripts->SetFocus();
    // The focus may be on a child of the panel, such as its tree.
    ASSERT_TRUE(WaitUntil([&] { return scripts->IsDescendant(wxWindow::FindFocus()); }));
    EXPECT_EQ(Press("Ctrl+Z"), 0);
}

TEST_F(FrameShortcuts, AChosenKeyGoesBeforeADefault) {
    ActiveShortcutOverrides() = {{"file.saveAs", "Ctrl+N"}};
    // SetMenuBar does not delete the bar it replaces, so the test takes it over.
    const std::unique_ptr<wxMenuBar> old(frame->GetMenuBar());
    frame->SetMenuBar(AppController::BuildMenuBar(false, frame->GetGameVersion()));
    EXPECT_EQ(Press("Ctrl+N"), CommandId::FileNew); // there is nothing to save
    frame->NewCaosScript("", true);
    Settle();
    EXPECT_EQ(Press("Ctrl+N"), CommandId::FileSaveAs);
    // The overrides are global and would last into the next test.
    ActiveShortcutOverrides().clear();
}

TEST_F(FrameShortcuts, ToolWindowsHaveTheirOwnKeys) {
    frame->NewCaosScript("", true);
    Settle();
    auto* popup = new wxFrame(frame, wxID_ANY, "Tool window");
    auto* text = new wxTextCtrl(popup, wxID_ANY);
    frame->Controller().SetPopupAccelerators(popup, {{wxACCEL_CTRL, 'J', 7}});
    int popupHeard = 0;
    popup->Bind(wxEVT_MENU, [&](wxCommandEvent& event) { popupHeard = event.GetId(); });
    popup->Show();
    popup->Raise();
    text->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return popup->IsActive() && text->HasFocus(); }));

    // Ctrl+W belongs to the popup although the list above names only Ctrl+J; the main window must
    // hear nothing.
    EXPECT_EQ(Press("Ctrl+W"), 0);
    EXPECT_EQ(popupHeard, wxID_CLOSE);
    Press("Ctrl+J");
    EXPECT_EQ(popupHeard, 7);
}
