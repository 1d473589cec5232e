/*
 * Scrolls a long tree to several items in turn and compares the top row's text with the target's.
 * Settle runs before each look, and the texts are all distinct, so equal text means the same item.
 */
#include "window/TreeScroll.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

#include <wx/treectrl.h>

#include "support/MdiAreaStub.h"

TEST(WindowTreeScroll, BringsAnItemToTheTopFromAboveAndBelow) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, wxSize(300, 200));
    auto* tree = new wxTreeCtrl(frame);
    const wxTreeItemId root = tree->AddRoot("root");
    std::vector<wxTreeItemId> items;
    for (int i = 0; i < 100; ++i)
        items.push_back(tree->AppendItem(root, std::to_string(i)));
    const wxTreeItemId inner = tree->AppendItem(items[30], "inner");
    frame->Show();
    tree->Expand(root);
    MdiAreaStub::Settle();

    // Goes down, up, down, then up to a child whose parent was never expanded here.
    for (const wxTreeItemId& item : {items[50], items[20], items[40], inner}) {
        ScrollToTop(*tree, item);
        MdiAreaStub::Settle();
        EXPECT_EQ(tree->GetItemText(TopItem(*tree)), tree->GetItemText(item));
    }
    delete frame;
}
