#include "window/CodeText.h"

#include <wx/frame.h>
#include <wx/stc/stc.h>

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
