/*
 * Collects each menu request in one string and compares it after real mouse and key input. The
 * string is never cleared, so the second expectation repeats the first and adds one entry for each
 * key.
 */
#include "window/TreeMenu.h"

#include <gtest/gtest.h>

#include <wx/frame.h>
#include <wx/treectrl.h>
#include <wx/uiaction.h>

#include "support/Waiting.h"

TEST(WindowTreeMenu, MouseAndKeyboardAskForTheMenuOfARow) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "");
    auto* tree = new wxTreeCtrl(frame);
    tree->AppendItem(tree->AddRoot("root"), "row");
    tree->ExpandAll();
    wxString asked;
    // Leaves a trace if the tree's own context menu event gets this far; the expected strings have
    // none.
    tree->Bind(wxEVT_CONTEXT_MENU, [&](wxContextMenuEvent&) { asked += "(tree)"; });
    OnRowMenu(*tree, [&](const wxTreeItemId& row, const wxPoint& place) {
        wxRect text;
        tree->GetBoundingRect(row, text, true);
        const bool isAtPointer = place == wxDefaultPosition;
        // Widened by a pixel because Contains leaves out the far edges, where a menu may well
        // open.
        asked += isAtPointer ? "(pointer) " : text.Inflate(1).Contains(place) ? "(row) " : "(elsewhere) ";
        asked += tree->GetItemText(row) + " ";
    });
    frame->Show();
    frame->Raise();
    ASSERT_TRUE(WaitUntil([&] { return frame->IsActive(); }));
    Wait(150);

    wxRect row;
    tree->GetBoundingRect(tree->GetLastChild(tree->GetRootItem()), row, true);
    wxUIActionSimulator user;
    user.MouseMove(tree->ClientToScreen(row.GetPosition() + row.GetSize() / 2));
    Wait(50);
    user.MouseClick(wxMOUSE_BTN_RIGHT);
    Wait(150);
    EXPECT_EQ(asked, "(pointer) row ");
    // Simulated keys go to whichever control has focus.
    tree->SetFocus();
    Wait(50);
    user.Char(WXK_MENU);
    Wait(150);
    user.Char(WXK_F10, wxMOD_SHIFT);
    Wait(150);
    EXPECT_EQ(asked, "(pointer) row (row) row (row) row ");
    frame->Destroy();
}
