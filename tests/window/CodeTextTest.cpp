#include "window/CodeText.h"

#include <wx/frame.h>
#include <wx/sizer.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "support/Waiting.h"

TEST(WindowCodeText, KeepsNulBytesAndUndoesAsOneStep) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxStyledTextCtrl(&frame);
    SetCodeText(*control, "before");
    control->EmptyUndoBuffer();

    const wxString text = wxString::FromUTF8("a\0\xc3\xa9z", 5);
    SetCodeText(*control, text);
    EXPECT_EQ(GetCodeText(*control), text);
    EXPECT_EQ(GetCodeBytes(*control, 1, 4), std::string("\0\xc3\xa9", 3));

    control->Undo();
    EXPECT_EQ(GetCodeText(*control), "before");
}

TEST(WindowCodeText, ShowingAPlaceLeavesTheSelectionOfOthersAlone) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    auto* control = new wxStyledTextCtrl(&frame);
    auto* field = new wxTextCtrl(&frame, wxID_ANY, "1");
    sizer->Add(control, 1, wxEXPAND);
    sizer->Add(field);
    frame.SetSizer(sizer);
    frame.Show();
    SetCodeText(*control, std::string(2000, '\n'));
    control->GotoPos(1500);
    field->SetFocus();
    field->SelectAll();
    Wait(100);
    ShowRange(*control, 10, 10);
    Wait(100);
    EXPECT_EQ(field->GetStringSelection(), "1");
}
