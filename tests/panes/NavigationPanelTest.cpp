/*
 * Runs the navigation panel on a real tree control and real editors, and compares what the tree
 * shows with a one-line text. SetEditor fills the tree from a document, and later edits arrive
 * with a delay, so tests that type use WaitUntil. Expanded nodes and the selection belong to the
 * document and have to survive edits, new names and a switch to another editor.
 */
#include "panes/NavigationPanel.h"

#include <wx/menu.h>
#include <wx/treectrl.h>

#include "caos/ClassifierNames.h"
#include "editor/EditorFixture.h"

namespace {

class PanesNavigation : public EditorFixture {
protected:
    PanesNavigation() {
        names.gameVersion = GameVersion::C3;
        // The frame gets a pointer to this object, so a test can change names.gameVersion and see
        // the effect after BuildAnew.
        frame.classifierNames = &names;
        panel = new NavigationPanel(window, &frame);
        panel->SetSize(0, 0, 200, 400);
        tree = panel->tree;
    }

    // The tree as the user sees it, with its depth as dots and a mark on the selection.
    std::string Outline() { return Describe(tree->GetRootItem(), ""); }
    // Goes down into expanded nodes alone, so a collapsed node appears without its children. A
    // script below a classifier gets one dot, a subroutine below that script two.
    std::string Describe(const wxTreeItemId& parent, const std::string& dots) {
        std::string text;
        wxTreeItemIdValue cookie;
        for (auto item = tree->GetFirstChild(parent, cookie); item.IsOk();
             item = tree->GetNextChild(parent, cookie)) {
            text += dots + tree->GetItemText(item).utf8_string() + (item == tree->GetSelection() ? "<" : "") +
                    "|";
            if (tree->IsExpanded(item)) text += Describe(item, dots + ".");
        }
        return text;
    }
    // A separator has an empty label and leaves a bare semicolon, hence the ";;" in the expected
    // texts.
    std::string Menu(const wxTreeItemId& item) {
        std::string labels;
        const std::unique_ptr<wxMenu> menu = panel->BuildContextMenu(item);
        for (const wxMenuItem* entry : menu->GetMenuItems())
            labels += entry->GetItemLabelText().utf8_string() + ";";
        return labels;
    }
    // Counts from 0 and also reaches children of collapsed nodes. The child must exist, as nothing
    // checks for the end of the siblings.
    wxTreeItemId Child(const wxTreeItemId& parent, int index) {
        wxTreeItemIdValue cookie;
        wxTreeItemId item = tree->GetFirstChild(parent, cookie);
        while (index-- > 0)
            item = tree->GetNextSibling(item);
        return item;
    }

    ClassifierNames names;
    NavigationPanel* panel;
    wxTreeCtrl* tree;
};

const char sample[] = "rscr\n"
                      "*#CLASS 2 15 1000 - Robot\n"
                      "scrp 2 15 1000 9\nsubr move\nretn\nendm\n"
                      "scrp 2 15 2000 1\nendm\n"
                      "scrp 2 15 1000 999\nendm\n"
                      "iscr\n";

} // namespace

TEST_F(PanesNavigation, ShowsTheOutlineAndKeepsItsViewAcrossEdits) {
    editor->LoadText(sample);
    panel->SetEditor(editor);
    EXPECT_EQ(Outline(),
              "Install Script|Robot - 2 15 1000|.9 - Timer|.999|2 15 2000|.1 - Activate 1|Removal Script|");

    const wxTreeItemId robot = Child(tree->GetRootItem(), 1);
    tree->Expand(Child(robot, 0));
    tree->Collapse(Child(tree->GetRootItem(), 2));
    tree->SelectItem(Child(Child(robot, 0), 0));
    const std::string changed =
        "Install Script|Robot - 2 15 1000|.9 - Timer|..subr MOVE<|.999|2 15 2000|Removal Script|";
    EXPECT_EQ(Outline(), changed);

    control->SetFocus();
    control->InsertText(0, "* one line more\n");
    EXPECT_TRUE(WaitUntil([&] { return Menu(Child(tree->GetRootItem(), 0)) == "Go to Line 12;"; }));
    EXPECT_EQ(Outline(), changed);
    EXPECT_TRUE(control->HasFocus());
}

TEST_F(PanesNavigation, AnotherGameChangesTheNamesAlone) {
    editor->LoadText("scrp 2 1 1 160\nendm\nscrp 2 1 2 160\nendm");
    panel->SetEditor(editor);
    tree->Collapse(Child(tree->GetRootItem(), 0));
    tree->SelectItem(Child(tree->GetRootItem(), 1));
    EXPECT_EQ(Outline(), "2 1 1|2 1 2<|.160 - Ageing Callback|");
    // C1 has no name for script 160, so the label shrinks to the number while the collapsed and
    // the selected node stay as they were.
    names.gameVersion = GameVersion::C1;
    panel->BuildAnew();
    EXPECT_EQ(Outline(), "2 1 1|2 1 2<|.160|");
}

TEST_F(PanesNavigation, EachDocumentHasItsOwnView) {
    auto* other = new CaosEditorPanel(window, &frame, frame.words, 2);
    other->LoadText("scrp 1 2 3 4\nendm\n");
    editor->LoadText(sample);
    panel->SetEditor(editor);
    tree->Collapse(Child(tree->GetRootItem(), 1));
    const std::string collapsed = Outline();

    panel->SetEditor(other);
    EXPECT_EQ(Outline(), "1 2 3|.4 - Pickup|");
    panel->SetEditor(editor);
    EXPECT_EQ(Outline(), collapsed);
    panel->SetEditor(nullptr);
    EXPECT_EQ(Outline(), "");

    panel->SetEditor(other);
    // The panel must let go of an editor that dies while shown. The view remembered for the other
    // editor is not touched by this.
    delete other;
    EXPECT_EQ(Outline(), "");
    panel->SetEditor(editor);
    EXPECT_EQ(Outline(), collapsed);
}

TEST_F(PanesNavigation, MenuOffersWhatTheNodeIs) {
    editor->LoadText(sample);
    panel->SetEditor(editor);
    const wxTreeItemId robot = Child(tree->GetRootItem(), 1);
    EXPECT_EQ(Menu(Child(tree->GetRootItem(), 0)), "Go to Line 11;");
    EXPECT_EQ(Menu(robot), "Go to Line 3;;Define Classifier 2 15 1000...;");
    EXPECT_EQ(Menu(Child(robot, 1)),
              "Go to Line 9;;Define Classifier 2 15 1000...;Define Script 2 15 1000 999...;");
    EXPECT_EQ(Menu(Child(Child(robot, 0), 0)), "Go to Line 4;");

    wxTreeEvent activated(wxEVT_TREE_ITEM_ACTIVATED, tree, Child(robot, 1));
    tree->ProcessWindowEvent(activated);
    EXPECT_EQ(control->GetCurrentLine(), 8);
}

TEST_F(PanesNavigation, WhatIsTypedIntoANewDocumentIsOpen) {
    panel->SetEditor(editor);
    control->AddText("scrp 2 15 1 9\nendm\n");
    EXPECT_TRUE(WaitUntil([&] { return Outline() == "2 15 1|.9 - Timer|"; })) << Outline();
    // The closed node must stay closed when the next edit rebuilds the tree, while the classifier
    // that is new by then opens.
    tree->Collapse(Child(tree->GetRootItem(), 0));
    control->AddText("scrp 2 15 1000 9\nendm\n");
    EXPECT_TRUE(WaitUntil([&] { return Outline() == "2 15 1|2 15 1000|.9 - Timer|"; })) << Outline();
}
