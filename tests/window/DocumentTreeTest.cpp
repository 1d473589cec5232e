/*
 * Checks that a DocumentTree keeps its state when SetNodes replaces the rows, and that keys move
 * through it properly. Each test fills the tree with Groups, acts on it by calls or simulated
 * keys, and compares the NodeKeys of rows, which stay comparable while item ids may not. The
 * fixture records in shown the key of the latest selection event; tests reset it to tell a new
 * event from an old one. Simulated keys need the focus and a wait.
 */
#include "window/DocumentTree.h"

#include <wx/frame.h>
#include <wx/sizer.h>
#include <wx/uiaction.h>

#include "support/Waiting.h"
#include "window/TreeScroll.h"

namespace {

enum Kind { Group = 1, Item };

// Groups with the same number of items in each; the first group is open at first.
std::vector<DocumentNode> Groups(int groups, int items) {
    // The list is flat: a row belongs to the nearest row above it with a lower depth, 0 for groups
    // and 1 for items. Groups(2, 1) gives Group 0, Item 0, Group 1, Item 0.
    std::vector<DocumentNode> nodes;
    for (int group = 0; group < groups; ++group) {
        nodes.push_back({{Group, group}, 0, wxString::Format("Group %d", group), group == 0});
        for (int item = 0; item < items; ++item)
            nodes.push_back({{Item, group, item}, 1, wxString::Format("Item %d", item), false});
    }
    return nodes;
}

struct WindowDocumentTree : testing::Test {
    WindowDocumentTree() {
        frame.Show();
        // The tree needs its real height before tests scroll it, and the frame must be active to
        // receive simulated keys.
        EXPECT_TRUE(WaitUntil([this] { return frame.IsActive() && tree->GetSize().y > 100; }));
        tree->Bind(wxEVT_TREE_SEL_CHANGED,
                   [this](wxTreeEvent& event) { shown = tree->GetKey(event.GetItem()); });
    }
    ~WindowDocumentTree() override { frame.Destroy(); }

    // Looks only at direct children, because item labels repeat in each group. Without a match the
    // loop runs off the last sibling and returns an id that is not Ok.
    wxTreeItemId Find(const wxString& label, const wxTreeItemId& parent) const {
        wxTreeItemIdValue cookie;
        wxTreeItemId item = tree->GetFirstChild(parent, cookie);
        while (item.IsOk() && tree->GetItemText(item) != label)
            item = tree->GetNextSibling(item);
        return item;
    }
    wxTreeItemId GroupRow(int group) const {
        return Find(wxString::Format("Group %d", group), tree->GetRootItem());
    }

    wxFrame& frame = *new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, wxSize(300, 200));
    DocumentTree* tree = new DocumentTree(&frame, wxTR_MULTIPLE);
    std::optional<NodeKey> shown;
};

} // namespace

TEST_F(WindowDocumentTree, KeepsWhatIsOpenAndWhatIsSelected) {
    tree->SetNodes(Groups(3, 2));
    EXPECT_TRUE(tree->IsExpanded(GroupRow(0)));
    EXPECT_FALSE(tree->IsExpanded(GroupRow(1)));
    EXPECT_FALSE(tree->GetCurrentKey());

    ASSERT_TRUE(tree->SelectKey({Item, 1, 1}));
    EXPECT_EQ(shown, (NodeKey{Item, 1, 1}));
    tree->Collapse(GroupRow(0));
    tree->Collapse(GroupRow(1)); // around the selection
    tree->Expand(GroupRow(2));
    shown.reset();

    // These nodes mark Group 0 as open again, yet it stays closed: the flag counts for rows that
    // are new, not for those already in the tree.
    tree->SetNodes(Groups(3, 3));
    EXPECT_FALSE(tree->IsExpanded(GroupRow(0)));
    EXPECT_FALSE(tree->IsExpanded(GroupRow(1)));
    EXPECT_TRUE(tree->IsExpanded(GroupRow(2)));
    EXPECT_EQ(tree->GetCurrentKey(), (NodeKey{Item, 1, 1}));
    EXPECT_EQ(shown, (NodeKey{Item, 1, 1})); // its page is shown anew

    shown.reset();
    // One item per group is left, so the selected Item 1 of Group 1 is gone. Nothing is selected
    // in its place and no event is sent.
    tree->SetNodes(Groups(3, 1));
    EXPECT_FALSE(tree->GetCurrentKey());
    EXPECT_FALSE(shown);
    EXPECT_FALSE(tree->SelectKey({Item, 1, 1}));
}

TEST_F(WindowDocumentTree, OnlyTheCurrentRowOfASelectionStays) {
    tree->SetNodes(Groups(1, 4));
    tree->SelectKey({Item, 0, 2});
    tree->SelectItem(GroupRow(0));
    EXPECT_EQ(tree->GetSelectedKeys(), (std::vector<NodeKey>{{Group}, {Item, 0, 2}}));
    // Two rows are selected, and the test asks which one is current instead of assuming it.
    const std::optional<NodeKey> current = tree->GetCurrentKey();
    tree->SetNodes(Groups(1, 4));
    EXPECT_EQ(tree->GetSelectedKeys(), std::vector<NodeKey>{*current});

    tree->SetLabel({Item, 0, 2}, "New");
    EXPECT_TRUE(Find("New", GroupRow(0)).IsOk());
}

TEST_F(WindowDocumentTree, TheRowThatAKeyReachesIsInView) {
    tree->SetNodes(Groups(1, 100));
    tree->SelectKey({Item, 0, 0});
    tree->SetFocus();
    wxUIActionSimulator().Char(WXK_END);
    const auto isInView = [&] {
        wxRect row;
        return tree->GetCurrentKey() == NodeKey{Item, 0, 99} &&
               tree->GetBoundingRect(tree->GetFocusedItem(), row) &&
               tree->GetClientRect().Contains(row.GetTopLeft());
    };
    EXPECT_TRUE(WaitUntil(isInView));
}

TEST_F(WindowDocumentTree, AKeyChoosesTheFirstRowWhenNoneWasChosen) {
    tree->SetNodes(Groups(2, 1));
    tree->SetFocus();
    wxUIActionSimulator().Char(WXK_DOWN);
    EXPECT_TRUE(WaitUntil([&] { return shown == NodeKey{Group, 0}; }));
    wxUIActionSimulator().Char(WXK_DOWN);
    EXPECT_TRUE(WaitUntil([&] { return shown == NodeKey{Item, 0, 0}; }));
}

TEST_F(WindowDocumentTree, LettersLeadToOneSelectedRow) {
    tree->SetNodes(Groups(2, 1));
    tree->SelectKey({Item, 0, 0});
    tree->SetFocus();
    // From Item 0 the search goes down, so it finds Group 1 and not Group 0 above.
    wxUIActionSimulator().Char('G');
    EXPECT_TRUE(WaitUntil([&] { return tree->GetSelectedKeys() == std::vector<NodeKey>{{Group, 1}}; }));
    EXPECT_EQ(shown, (NodeKey{Group, 1}));
}

TEST_F(WindowDocumentTree, OnlyReturnOpensARow) {
    tree->SetNodes(Groups(2, 1));
    tree->SelectKey({Item, 0, 0});
    std::vector<std::optional<NodeKey>> opened;
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED,
               [&](wxTreeEvent& event) { opened.push_back(tree->GetKey(event.GetItem())); });
    tree->SetFocus();
    wxUIActionSimulator().Char(WXK_SPACE);
    wxUIActionSimulator().Char(WXK_SPACE, wxMOD_SHIFT);
    // Down goes from Item 0 to Group 1, the next row. Had a space opened anything, Item 0 would
    // stand before Group 1 in the list.
    wxUIActionSimulator().Char(WXK_DOWN);
    wxUIActionSimulator().Char(WXK_RETURN);
    EXPECT_TRUE(WaitUntil([&] { return !opened.empty(); }));
    EXPECT_EQ(opened, (std::vector<std::optional<NodeKey>>{NodeKey{Group, 1}}));
}

TEST_F(WindowDocumentTree, ClosingAllRowsLeavesThemInView) {
    tree->SetNodes(Groups(3, 100));
    Wait(50);
    // Only Group 0 is open, which makes 103 rows. After closing, 3 are left, and a kept scroll
    // position would lie below them all.
    tree->Scroll(-1, 100);
    Wait(50);
    ASSERT_NE(tree->GetKey(TopItem(*tree)), NodeKey{Group});
    tree->CollapseAll();
    Wait(50);
    EXPECT_EQ(tree->GetKey(TopItem(*tree)), NodeKey{Group});
}

TEST_F(WindowDocumentTree, TheFirstRowStaysAtTheTop) {
    tree->SetNodes(Groups(1, 100));
    Wait(50);
    tree->Scroll(-1, 20);
    Wait(50);
    const std::optional<NodeKey> top = tree->GetKey(TopItem(*tree));
    ASSERT_GT(top->item, 3);
    // Goes from 100 items down to 98 and then up to 101, so rows vanish and appear below the top
    // row, which must not move.
    for (int items = 98; items < 102; ++items) {
        tree->SetNodes(Groups(1, items));
        Wait(20);
        EXPECT_EQ(tree->GetKey(TopItem(*tree)), top);
    }
}
