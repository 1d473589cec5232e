/*
 * Checks that changes in the preferences dialog reach the open window at once, in both layouts. A
 * test runs the menu command while a helper object waits for the dialog, changes its controls and
 * answers it. Then the test looks at the editor, the menu bar or the global key. The shortcut
 * overrides are shared by the whole program, so the fixture empties them after a test.
 */
#include <gtest/gtest.h>

#include <wx/wx.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "frame/AppController.h"
#include "platform/GlobalKey.h"
#include "preferences/PreferencesDialog.h"
#include "preferences/ShortcutCaptureDialog.h"
#include "support/DialogUser.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"

#include <wx/listctrl.h>
#include <wx/spinctrl.h>

namespace {

class FramePreferences : public MainWindowTest, public testing::WithParamInterface<Layout> {
protected:
    FramePreferences() : MainWindowTest(GetParam()) {}
    ~FramePreferences() override { ActiveShortcutOverrides().clear(); }

    // Runs the command; in its dialog the user does that and gives this answer.
    void Use(const std::function<void(PreferencesDialog&)>& change, int answer = wxID_OK) {
        // This has to exist before the command runs, because the command doesn't return until the
        // dialog has been answered.
        const DialogUser<PreferencesDialog> user([&](PreferencesDialog& dialog) {
            change(dialog);
            return answer;
        });
        Choose(CommandId::EditPreferences);
    }

    template <typename Control>
    static Control* Labelled(PreferencesDialog& dialog, const wxString& label) {
        return Find<Control>(dialog.GetChildren(),
                             [&](const Control& each) { return each.GetLabel() == label; });
    }

    static void ChooseInList(PreferencesDialog& dialog, const wxString& choice) {
        // The lists are told apart by their entries, so the text must occur in no earlier list.
        // SetStringSelection sends no event, so the dialog has to read the list itself when it
        // closes.
        Find<wxChoice>(dialog.GetChildren(), [&](const wxChoice& each) {
            return each.FindString(choice) != wxNOT_FOUND;
        })->SetStringSelection(choice);
    }

    // Gives a command of the list another shortcut.
    static void Rebind(PreferencesDialog& dialog, const wxString& command, const wxString& shortcut) {
        auto* list = Find<wxListView>(dialog.GetChildren(), [](auto&) { return true; });
        // The command must be selected first, since the button below acts on the selected row.
        list->Select(list->FindItem(-1, command));
        // Stands in for pressing the keys. It has to be alive while the button's event is handled,
        // as the capture dialog opens and closes within that call.
        const DialogUser<ShortcutCaptureDialog> user([&](ShortcutCaptureDialog& capture) {
            capture.shortcut = shortcut;
            return wxID_OK;
        });
        auto* change = Find<wxButton>(list->GetParent()->GetChildren(), [](const wxButton& button) {
            return button.GetLabel() == "Change...";
        });
        wxCommandEvent event(wxEVT_BUTTON, change->GetId());
        event.SetEventObject(change);
        change->ProcessWindowEvent(event);
    }

    wxString LabelOf(int command) { return frame->GetMenuBar()->FindItem(command)->GetItemLabel(); }
};

INSTANTIATE_TEST_SUITE_P(FramePreferences, FramePreferences, testing::Values(ChildWindows, Docked));

} // namespace

TEST_P(FramePreferences, ScriptsFollowTheSettingsAtOnce) {
    CaosEditorPanel* editor =
        frame->NewCaosScriptWithText("", "doif va00 eq 1\n    setv va00 2\nendi\n", -1, -1, -1, -1, true);
    // The same change is cancelled first and must leave no trace.
    Use([](PreferencesDialog& dialog) { ChooseInList(dialog, "tabs"); }, wxID_CANCEL);
    EXPECT_FALSE(preferences.indentUseTabs);
    Use([](PreferencesDialog& dialog) {
        ChooseInList(dialog, "tabs");
        ChooseInList(dialog, "Dark");
    });
    // The four spaces have become one tab in the open script. That is the program's doing and not
    // the user's, so the script must not count as modified.
    EXPECT_EQ(editor->control->GetLine(1), "\tsetv va00 2\n");
    EXPECT_FALSE(editor->IsModified());
    EXPECT_EQ(editor->control->StyleGetBackground(0), wxColour("#1E1E1E"));
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    Use([](PreferencesDialog& dialog) { ChooseInList(dialog, "Automatic"); });
    EXPECT_FALSE(wxSystemSettings::GetAppearance().IsDark());

    // Answers the message box about the restart and keeps its text.
    const ModalAnswers notice{wxID_OK};
    Use([](PreferencesDialog& dialog) {
        // Picks the layout that isn't running, as the notice is about a change.
        ChooseInList(dialog, GetParam() == Docked ? "MDI (Classic)" : "IDE (Tabbed)");
    });
    EXPECT_EQ(notice.messages.at(0), "Layout changes take effect on restart.");
}

TEST_P(FramePreferences, NewShortcutsStandInANewMenuBar) {
    frame->NewCaosScript("pump.cos", true);
    Settle();
    Use([](PreferencesDialog& dialog) {
        Rebind(dialog, "Reformat", "F4");
        // An empty shortcut takes the key from the command.
        Rebind(dialog, "Find...", "");
    });
    // The labels are read from the frame's present menu bar. It must also have the list of
    // documents again, and the tiling commands only in the layout with child windows.
    EXPECT_EQ(LabelOf(CommandId::EditReformat), "Reformat\tF4");
    EXPECT_TRUE(LabelOf(CommandId::FirstDocument).Contains("pump.cos"));
    EXPECT_EQ(frame->GetMenuBar()->FindItem(CommandId::WindowTileHorz) != nullptr,
              GetParam() == ChildWindows);
    EXPECT_EQ(ShortcutForCommand(CommandId::EditFind), "");
}

TEST_P(FramePreferences, TheGlobalKeyCanBePressedInTheDialogAndWorksAgainAfterIt) {
    preferences.globalHotkey = "F8";
    // Finds out whether F8 is taken by trying to grab it. The GlobalKey is a temporary that ends
    // with the statement, so the test doesn't hold the key itself.
    const auto isFree = [] {
        return GlobalKey().Grab(wxMOD_NONE, WXK_F8, [] {}) == GlobalKey::Result::Registered;
    };
    const auto enable = [&](PreferencesDialog& dialog) {
        // While the dialog is open the key has to be released, or it could not be pressed there as
        // a new shortcut.
        EXPECT_TRUE(isFree());
        Labelled<wxCheckBox>(dialog, "Open the popup even when Naro is not in front")->SetValue(true);
    };
    // Cancel comes after an OK that switched the key on, so it has to restore the key as well and
    // not just skip the changes.
    for (const int answer : {wxID_OK, wxID_CANCEL, wxID_OK}) {
        Use(enable, answer);
        EXPECT_FALSE(isFree());
    }
}
