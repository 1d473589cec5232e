/*
 * Checks that the navigation and variables panels show the script of the active document, in both
 * window layouts. The tests open, switch and close scripts or change the game, and read the
 * panels' controls directly. After a switch between documents Settle has to run before the check,
 * as the panels may follow with a delay.
 */
#include <wx/treectrl.h>

#include "app/CommandIds.h"
#include "panes/NavigationPanel.h"
#include "panes/VariableList.h"
#include "panes/VariablesPanel.h"
#include "support/MainWindowTest.h"

namespace {

class FrameScriptPanes : public MainWindowTest, public testing::WithParamInterface<Layout> {
protected:
    FrameScriptPanes() : MainWindowTest(GetParam()) {}
};

} // namespace

TEST_P(FrameScriptPanes, FollowTheActiveDocument) {
    CaosEditorPanel* first =
        frame->NewCaosScriptWithText("one", "scrp 1 2 3 4\nsetv ov01 1\nendm", -1, -1, -1, -1, true);
    frame->NewCaosScriptWithText("two", "iscr\nsetv ov02 1\nsetv ov03 1\nendm", -1, -1, -1, -1, true);
    Choose(CommandId::ViewNavigation);
    Choose(CommandId::ViewVariables);
    // Joins the first entry of the tree and the number of rows in the list. The list has one row
    // more than the script has variables, so ov02 and ov03 give 3; without a document it has none.
    const auto shown = [&] {
        const wxTreeCtrl& tree = *frame->GetNavigationPanel()->tree;
        wxTreeItemIdValue cookie;
        const wxTreeItemId item = tree.GetFirstChild(tree.GetRootItem(), cookie);
        return (item.IsOk() ? tree.GetItemText(item).utf8_string() : "nothing") + " " +
               std::to_string(frame->GetVariablesPanel()->list->GetCount());
    };
    EXPECT_EQ(shown(), "Install Script 3");
    frame->ActivateCaosChild(first);
    Settle();
    EXPECT_EQ(shown(), "1 2 3 2");

    // The focus leaves the editor, but its script has to stay in the panels, or a click on an
    // entry would empty them.
    frame->GetNavigationPanel()->tree->SetFocus(); // as a click does
    Settle();
    EXPECT_EQ(shown(), "1 2 3 2");

    frame->ActivateCaosChild(first);
    frame->CloseCaosEditor(first);
    Settle();
    EXPECT_EQ(shown(), "Install Script 3");
    frame->CloseCaosEditor(frame->GetCaosEditor(0));
    Settle();
    EXPECT_EQ(shown(), "nothing 0");
}

TEST_P(FrameScriptPanes, FindTheScriptInFrontFromAnotherToolWindow) {
    frame->NewCaosScriptWithText("one", "scrp 1 2 3 4\nsetv va01 1\nendm", -1, -1, -1, -1, true);
    // The command line comes up after the script, so the panels are opened while another tool
    // window was the last one used.
    frame->ShowCommandLine();
    Settle();
    Choose(CommandId::ViewNavigation);
    Choose(CommandId::ViewVariables);
    EXPECT_GT(frame->GetNavigationPanel()->tree->GetCount(), 0u);
    EXPECT_EQ(frame->GetVariablesPanel()->list->GetCount(), 2u);
}

TEST_P(FrameScriptPanes, TakeTheNamesOfTheGameThatTheWindowTurnsTo) {
    Choose(CommandId::FileGameC3DS);
    frame->NewCaosScriptWithText("one", "scrp 2 1 1 160\nendm", -1, -1, -1, -1, true);
    Choose(CommandId::ViewNavigation);
    // Reads the first entry below the tree's first entry, where the event stands.
    const auto eventName = [&] {
        const wxTreeCtrl& tree = *frame->GetNavigationPanel()->tree;
        wxTreeItemIdValue cookie;
        return tree.GetItemText(tree.GetFirstChild(tree.GetFirstChild(tree.GetRootItem(), cookie), cookie));
    };
    EXPECT_EQ(eventName(), "160 - Ageing Callback");
    // C1 has no name for event 160, so just the number is left, and the tree changes without an
    // edit to the script.
    Choose(CommandId::FileGameC1);
    EXPECT_EQ(eventName(), "160");
}

INSTANTIATE_TEST_SUITE_P(Frame, FrameScriptPanes, testing::Values(Docked, ChildWindows));
