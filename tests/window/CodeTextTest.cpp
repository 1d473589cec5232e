/*
 * Drives a real wxStyledTextCtrl through the helpers for code text and checks bytes, undo,
 * scrolling, focus and colouring. Some tests need only the control in a frame that stays hidden;
 * those about focus and scrolling show the frame and wait, since layout and focus settle only
 * while events are handled. TextAboveField adds a second control below the text, which can hold a
 * selection or receive the focus.
 */
#include "window/CodeText.h"

#include <wx/frame.h>
#include <wx/sizer.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>
#include <wx/uiaction.h>

#include "platform/Appearance.h"
#include "support/Waiting.h"

namespace {

struct TextAboveField : wxFrame {
    TextAboveField() : wxFrame(nullptr, wxID_ANY, "") {
        auto* sizer = new wxBoxSizer(wxVERTICAL);
        sizer->Add(control, 1, wxEXPAND);
        sizer->Add(field);
        SetSizer(sizer);
        Show();
    }

    wxStyledTextCtrl* const control = new wxStyledTextCtrl(this);
    wxTextCtrl* const field = new wxTextCtrl(this, wxID_ANY, "1");
};

} // namespace

TEST(WindowCodeText, KeepsNulBytesAndUndoesAsOneStep) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxStyledTextCtrl(&frame);
    SetCodeText(*control, "before");
    control->EmptyUndoBuffer();

    // The length is given because the NUL would end the literal. The text has 4 characters but 5
    // bytes, and the range 1 to 4 counts bytes with its end left out: the NUL and both bytes of
    // the accented letter.
    const wxString text = wxString::FromUTF8("a\0\xc3\xa9z", 5);
    SetCodeText(*control, text);
    EXPECT_EQ(GetCodeText(*control), text);
    EXPECT_EQ(GetCodeBytes(*control, 1, 4), std::string("\0\xc3\xa9", 3));

    control->Undo();
    EXPECT_EQ(GetCodeText(*control), "before");
}

TEST(WindowCodeText, ShowingAPlaceLeavesTheSelectionOfOthersAlone) {
    TextAboveField frame;
    wxStyledTextCtrl* control = frame.control;
    wxTextCtrl* field = frame.field;
    SetCodeText(*control, std::string(2000, '\n'));
    control->GotoPos(1500);
    field->SetFocus();
    field->SelectAll();
    Wait(100);
    ShowRange(*control, 10, 10);
    Wait(100);
    EXPECT_EQ(field->GetStringSelection(), "1");
}

TEST(WindowCodeText, TheScrollBarFollowsAJump) {
    TextAboveField frame;
    wxStyledTextCtrl* control = frame.control;
    SetCodeText(*control, std::string(2000, '\n'));
    Wait(100);
    ShowRange(*control, 1000, 1000);
    EXPECT_GT(control->GetFirstVisibleLine(), 900);
    EXPECT_EQ(control->GetScrollPos(wxVERTICAL), control->GetFirstVisibleLine());
}

TEST(WindowCodeText, TheTabKeyLeavesATextThatCanOnlyBeRead) {
    TextAboveField frame;
    MakeReadOnly(*frame.control);
    // With two controls in the frame, Tab and Shift+Tab both lead to the field, so each round
    // gives the focus back to the text first.
    for (const int modifiers : {int(wxMOD_NONE), int(wxMOD_SHIFT)}) {
        frame.control->SetFocus();
        ASSERT_TRUE(WaitUntil([&] { return frame.IsActive() && frame.control->HasFocus(); }));
        wxUIActionSimulator().Char(WXK_TAB, modifiers);
        EXPECT_TRUE(WaitUntil([&] { return frame.field->HasFocus(); }));
    }
}

TEST(WindowCodeText, ALineTypedAtTheEndStaysAboveTheLowerScrollBar) {
    SetApplicationAppearance(2); // scroll bars take room
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxStyledTextCtrl(&frame);
    SetUpCodeView(*control);
    SetCodeText(*control, std::string(500, 'x') + std::string(100, '\n'));
    frame.SetClientSize(400, 20 * control->TextHeight(0) + 8); // the scroll bar takes the last of 20 lines
    frame.Show();
    Wait(100);
    control->DocumentEnd();
    Wait(100);
    control->NewLine();
    Wait(100);
    EXPECT_EQ(control->LinesOnScreen(), 19);
    EXPECT_EQ(control->GetFirstVisibleLine() + control->LinesOnScreen(), control->GetLineCount());
}

TEST(WindowCodeText, UndoAtTheVeryEndColoursTheLastLineAnew) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxStyledTextCtrl(&frame);
    SetUpCodeView(*control);
    control->SetLexer(wxSTC_LEX_CONTAINER);
    const auto colourAll = [&] {
        control->StartStyling(0);
        control->SetStyling(control->GetLength(), 1);
    };
    SetCodeText(*control, "inst\ntar");
    control->AppendText("x");
    colourAll();
    control->Undo();
    ASSERT_EQ(GetCodeBytes(*control), "inst\ntar");
    EXPECT_EQ(control->GetEndStyled(), control->PositionFromLine(1));

    colourAll();
    control->InsertText(0, "x");
    // This edit alone would set the end of the coloured part to the last line, past the insertion
    // at 0.
    control->DeleteRange(control->GetLength() - 1, 1);
    EXPECT_EQ(control->GetEndStyled(), 0) << "what has changed above still waits for its colours";
}
