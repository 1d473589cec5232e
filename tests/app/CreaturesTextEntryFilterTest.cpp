/*
 * Types into real controls whose text events go through CreaturesTextEntryFilter. The filter
 * either stores the text in value, encoded for the games, or puts the old text back and shows a
 * message. The frame owns the controls made with new and destroys them with itself.
 */
#include "app/CreaturesTextEntryFilter.h"

#include <wx/combobox.h>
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
        if (CreaturesTextEntryFilter(*control, value, &frame)) ++accepted;
    });

    control->SetInsertionPoint(2);
    control->WriteText(L"\u6F22");
    // The message is awaited while pending events run, not inside WriteText, so the checks have to
    // come after this line.
    wxTEST_DIALOG(wxYield(), wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(control->GetValue(), "abc");
    // The cursor returns to where it was before the refused character, and putting the text back
    // must not count as an accepted change.
    EXPECT_EQ(control->GetInsertionPoint(), 2);
    EXPECT_EQ(accepted, 0);

    control->WriteText(L"\u00E9");
    // Split in two, since the c would otherwise be read as another hex digit of the escape.
    EXPECT_EQ(value, "ab\xE9"
                     "c");
    EXPECT_EQ(accepted, 1);
}

TEST(AppCreaturesTextEntryFilter, TakesTheTextOfAComboBox) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* control = new wxComboBox(&frame, wxID_ANY, "ab");
    std::string value = "ab";
    control->Bind(wxEVT_TEXT, [&](wxCommandEvent&) { CreaturesTextEntryFilter(*control, value, &frame); });

    // Replaces the whole text at once, and the filter must still go back to the previous one,
    // which it has from value.
    control->SetValue(L"a\u6F22");
    wxTEST_DIALOG(wxYield(), wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(control->GetValue(), "ab");
    control->SetValue("abc");
    EXPECT_EQ(value, "abc");
}
