#include "editor/EditorFixture.h"

namespace {

class EditorCaosEditorPanel : public EditorFixture {};

} // namespace

TEST_F(EditorCaosEditorPanel, LoadsChecksAndFolds) {
    editor->LoadText("doif va00 eq 1\nbogus\nendi\n");
    EXPECT_FALSE(editor->IsModified());
    EXPECT_FALSE(control->CanUndo());
    ASSERT_EQ(editor->diagnostics.size(), 1u);
    EXPECT_EQ(editor->diagnostics[0].line, 2);
    EXPECT_TRUE(control->IndicatorValueAt(0, control->PositionFromLine(1)));
    EXPECT_EQ(control->GetFoldLevel(0), 0x2400);
    EXPECT_EQ(control->GetFoldLevel(1), 0x401);

    CaosEditorPanel::GoToLine(editor, 1);
    EXPECT_EQ(control->GetCurrentLine(), 1);
    EXPECT_EQ(control->MarkerGet(1), 1 << 1);
    Wait(450);
    EXPECT_EQ(control->MarkerGet(1), 0);
}
