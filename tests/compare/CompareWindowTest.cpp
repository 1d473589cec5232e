/*
 * Drives the compare window from the main frame, through its buttons, menu commands and file
 * dialogs, and reads the outcome from labels, margins, markers and scroll positions. The fixture
 * looks up the window and its two sides anew on each call, so a comparison has to be shown before
 * its helpers are used. Focus and scrolling are read after the frame has settled or with a wait,
 * as they may follow an action late.
 */
#include "app/CommandIds.h"
#include "compare/DiffFrame.h"
#include "compare/DiffSide.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

class CompareWindow : public MainWindowTest {
protected:
    DiffFrame* Window() {
        return Find<DiffFrame>(frame->GetChildren(), [](auto&) { return true; });
    }
    // The first side found among the children counts as the left one, and the right one is
    // whichever side is not that one.
    std::vector<DiffSide*> Sides() {
        DiffSide* left = Find<DiffSide>(Window()->GetChildren(), [](auto&) { return true; });
        return {left, Find<DiffSide>(Window()->GetChildren(), [&](auto& side) { return &side != left; })};
    }
    bool Says(const wxString& text) {
        return Find<wxStaticText>(Window()->GetChildren(),
                                  [&](auto& label) { return label.GetLabel() == text; });
    }
    bool CanPress(const wxString& label) { return Button(label)->IsEnabled(); }
    // The event goes straight to the button without a mouse click, so whether a user could press
    // it is checked apart, with CanPress.
    void Press(const wxString& label) {
        wxCommandEvent event(wxEVT_BUTTON, Button(label)->GetId());
        Button(label)->ProcessWindowEvent(event);
    }
    wxButton* Button(const wxString& label) {
        return Find<wxButton>(Window()->GetChildren(),
                              [&](auto& button) { return button.GetLabel() == label; });
    }
};

// Numbers the lines from 0, so no two lines within one block are alike.
std::string Lines(int count, const std::string& text) {
    std::string lines;
    for (int line = 0; line < count; ++line)
        lines += text + std::to_string(line) + "\n";
    return lines;
}

} // namespace

TEST_F(CompareWindow, StepsFromDifferenceToDifference) {
    const std::string same = Lines(100, "setv va00 ");
    // This makes 203 rows: "one" faces padding in row 0, "two" faces "zwei" in row 101 and "three"
    // faces "drei" in row 202, with equal blocks between them.
    frame->ShowDiffWindow("one\n" + same + "two\n" + same + "three\n", "a.cos",
                          same + "zwei\n" + same + "drei\n", "b.cos");
    Settle();
    EXPECT_EQ(Window()->GetTitle(), "Compare: a.cos vs b.cos");
    EXPECT_TRUE(Says("a.cos") && Says("b.cos") && Says("3 differences") && Says("Difference 1 of 3"));
    EXPECT_FALSE(CanPress("< Prev"));
    Press("Next >");
    // The press below reaches the last difference and disables the button that has the focus, so
    // the focus must move elsewhere.
    Button("Next >")->SetFocus();
    Settle();
    Press("Next >");
    EXPECT_TRUE(WaitUntil([&] { return Sides()[0]->HasFocus(); })) << "not the button that leads back";
    EXPECT_TRUE(Says("Difference 3 of 3"));
    EXPECT_FALSE(CanPress("Next >"));
    EXPECT_GT(Sides()[0]->GetFirstVisibleLine(), 150);
    EXPECT_EQ(Sides()[0]->GetFirstVisibleLine(), Sides()[1]->GetFirstVisibleLine());
    EXPECT_EQ(Sides()[1]->MarginGetText(0), "") << "padding has no number";
    // Row 0 is padding on the right, so that side's first real line stands in row 1.
    EXPECT_EQ(Sides()[1]->MarginGetText(1), "1");

    Settle();
    // One side leads the other, and a new theme moves neither.
    Sides()[1]->SetFirstVisibleLine(40);
    EXPECT_TRUE(WaitUntil([&] { return Sides()[0]->GetFirstVisibleLine() == 40; }));
    preferences.theme = 1;
    frame->ApplyPreferences();
    Settle();
    EXPECT_EQ(Sides()[0]->GetFirstVisibleLine(), 40);
    // MarkerGet gives a bit mask, so this also shows that row 101 has no marker besides number 4.
    EXPECT_EQ(Sides()[1]->MarkerGet(101), 1 << 4) << "the modified row is marked";

    // Closing hides the window and keeps the object, so the pointer stays usable and the next
    // comparison shows in the same window, scrolled back to the top.
    DiffFrame* first = Window();
    first->Close();
    Settle();
    EXPECT_FALSE(first->IsShown());
    frame->ShowDiffWindow(same, "a", same, "b");
    EXPECT_EQ(Window(), first);
    EXPECT_EQ(Sides()[1]->GetFirstVisibleLine(), 0);
    EXPECT_TRUE(first->IsShown() && Says("Files are identical."));
    EXPECT_FALSE(CanPress("< Prev") || CanPress("Next >"));
}

TEST_F(CompareWindow, ArrowKeysGoOnFromWhatIsShown) {
    const std::string same = Lines(100, "setv va00 ");
    frame->ShowDiffWindow(same + "two\n" + same, "a", same + "2\n" + same, "b");
    Settle();
    // The 100 equal lines fill rows 0 to 99 and the difference is row 100. Showing it has to put
    // the caret there on both sides for one step down to reach 101.
    for (DiffSide* side : Sides()) {
        side->CmdKeyExecute(wxSTC_CMD_LINEDOWN);
        EXPECT_EQ(side->GetCurrentLine(), 101);
    }
    // The caret's old row is now out of view, so the next arrow key starts from the first visible
    // row, 40, even after a theme change.
    Sides()[0]->SetFirstVisibleLine(40);
    preferences.theme = 1;
    frame->ApplyPreferences();
    Sides()[0]->CmdKeyExecute(wxSTC_CMD_LINEDOWN);
    EXPECT_EQ(Sides()[0]->GetCurrentLine(), 41);
}

TEST_F(CompareWindow, ShowsDifferencesFarToTheRight) {
    const std::string words(300, 'x');
    frame->ShowDiffWindow("* a remark that ends with 1\nsame\n" + words + "\nsame\ntwo", "a",
                          "* a remark that ends with 2\nsame\n" + words + "yz\nsame\n2", "b");
    Settle();
    EXPECT_EQ(Sides()[0]->GetXOffset(), 0);
    Press("Next >");
    Settle();
    DiffSide& right = *Sides()[1];
    // The added "yz" ends the long line in row 2. Its end, in pixels from the left edge of the
    // control, must lie within the visible width, which takes sideways scrolling.
    const int end = right.PointFromPosition(right.GetLineEndPosition(2)).x;
    EXPECT_TRUE(end > 0 && end <= right.GetClientSize().x) << end;
    EXPECT_EQ(Sides()[0]->GetXOffset(), right.GetXOffset());
    Press("Next >");
    Settle();
    EXPECT_EQ(Sides()[0]->GetXOffset(), 0);
    EXPECT_EQ(right.GetXOffset(), 0);
}

TEST_F(CompareWindow, RowsHoldWhatTheControlTakesForLineEnds) {
    // The length of 11 keeps the NUL byte and the y behind it, where a plain C string would end.
    frame->ShowDiffWindow("a\rb\nsame\nx", "a", wxString("a\rc\nsame\n\0y", 11), "b");
    EXPECT_EQ(Sides()[0]->GetText(), "a b\nsame\nx");
    EXPECT_EQ(Sides()[1]->GetText(), "a c\nsame\n y");
    // The row "same" carries no marker, so the lone carriage return above it has not shifted the
    // rows.
    EXPECT_EQ(Sides()[1]->MarkerGet(1), 0);
    // Position 2 is the "c" that differs from "b", and indicator 4 is set on it.
    EXPECT_EQ(Sides()[1]->IndicatorValueAt(4, 2), 1);
}

TEST_F(CompareWindow, TellsFilesWithOneNameApart) {
    const TestFolder folder, other;
    const wxString path = folder.Write("toy.cos", "stop"), changed = other.Write("toy.cos", "slow"),
                   renamed = other.Write("toy2.cos", "slow");
    // Both files are called toy.cos, so their labels need the whole path. Once the names differ,
    // the names alone are enough.
    wxTEST_DIALOG(Choose(CommandId::ToolsCompareFiles), FileDialogAnswer(path), FileDialogAnswer(changed));
    EXPECT_TRUE(Says(path) && Says(changed));
    wxTEST_DIALOG(Choose(CommandId::ToolsCompareFiles), FileDialogAnswer(path), FileDialogAnswer(renamed));
    EXPECT_TRUE(Says("toy.cos") && Says("toy2.cos"));
}

TEST_F(CompareWindow, ShowsOnlyTheUsersOwnChanges) {
    const TestFolder folder;
    // The deep indent and the blank line must not count as differences while the user has edited
    // nothing.
    folder.Write("toy.cos", "doif 1 eq 1\n\t\tsetv va00 1\n\nendi\n");
    frame->OpenFile((folder.path / "toy.cos").string());
    Choose(CommandId::ToolsCompareWithSaved);
    EXPECT_TRUE(Says("toy.cos (current)") && Says("toy.cos (saved)") && Says("Files are identical."));
    wxTEST_DIALOG(Choose(CommandId::ToolsCompareWithFile), FileDialogAnswer(folder.Path("toy.cos")));
    EXPECT_TRUE(!Says("toy.cos (saved)") && Says("Files are identical."));

    Modify(*frame->GetActiveCaosEditor());
    Choose(CommandId::ToolsCompareWithSaved);
    EXPECT_TRUE(Says("1 difference"));

    // Watching is off while the file is removed, so the message checked below comes from the
    // command that cannot read it.
    preferences.watchFilesForChanges = false;
    std::filesystem::remove(folder.path / "toy.cos");
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::ToolsCompareWithSaved);
    EXPECT_EQ(answers.messages.front(), "Could not open saved file: " + (folder.path / "toy.cos").string());
}
