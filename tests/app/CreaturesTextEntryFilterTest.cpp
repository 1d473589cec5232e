#include "app/CreaturesTextEntryFilter.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/testing.h>
#include <wx/textctrl.h>

TEST(AppCreaturesTextEntryFilter, TakesBackWhatTheGamesCannotStore) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxTextCtrl(&frame, wxID_ANY, "abc");
    std::string value = "abc";
    int accepted = 0;
    control->Bind(wxEVT_TEXT, [&](wxCommandEvent&) {
        if (CreaturesTextEntryFilter(control, value, &frame)) ++accepted;
    });

    control->SetInsertionPoint(2);
    wxTEST_DIALOG(control->WriteText(L"\u6F22"), wxExpectModal<wxMessageDialog>(wxID_OK));
    wxYield();
    EXPECT_EQ(control->GetValue(), "abc");
    EXPECT_EQ(control->GetInsertionPoint(), 2);
    EXPECT_EQ(accepted, 0);

    control->WriteText(L"\u00E9");
    EXPECT_EQ(value, "ab\xE9"
                     "c");
    EXPECT_EQ(accepted, 1);
}
