/*
 * Drives the classifier dialogs the way a user would and checks what they accept, show and hand
 * back. The number dialogs get texts set into their fields, or typed as real key presses, and are
 * read out through TransferDataFromWindow or the fields themselves. The name dialog shares one
 * fixture, which fills a small set of names and reads the result list back as text. Tests that
 * send keys first wait until the dialog is active and its first field has the focus, as the keys
 * go to whatever window has it.
 */
#include <gtest/gtest.h>

#include <wx/listctrl.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "search/FindClassifierByNameDialog.h"
#include "search/FindReferencesDialog.h"
#include "search/GoToClassifierDialog.h"
#include "support/ModalAnswers.h"
#include "support/Waiting.h"

namespace {

// Looks at direct children only and keeps the order in which they were added, which is why the
// tests can address fields by index. The dialog owns the controls, so the pointers end with it.
template <typename Control>
std::vector<Control*> ControlsOf(const wxDialog& dialog) {
    std::vector<Control*> controls;
    for (wxWindow* child : dialog.GetChildren())
        if (auto* control = dynamic_cast<Control*>(child)) controls.push_back(control);
    return controls;
}

std::string Name(const ClassifierMatch& match) {
    return match.name + wxString::Format(" %d %d %d", match.family, match.genus, match.species).utf8_string();
}

} // namespace

TEST(SearchClassifierDialogs, NumbersAreCheckedInTheirOrder) {
    // Empty numbers mean that the dialog must refuse the texts with the message.
    struct Case {
        std::vector<const char*> texts;
        std::vector<int> numbers;
        const char* message = "";
    };
    // Leading blanks and a sign are taken, but anything after the digits is not: "  12" gives 12,
    // "5 " is refused. 2147483647 is the largest int, and one more is an error instead of wrapping
    // round. A blank event becomes -1, while a typed -1 is refused. With both family and genus
    // wrong, only the family is reported.
    const Case cases[] = {
        {{"2", "13", "7", "9"}, {2, 13, 7, 9}},
        {{"  12", "-0", "+7", ""}, {12, 0, 7, -1}},
        {{"007", "2147483647", "0", " "}, {7, 2147483647, 0, -1}},
        {{"", "x", "0", ""}, {}, "Family must be a non-negative integer."},
        {{"12abc", "1", "0", ""}, {}, "Family must be a non-negative integer."},
        {{"2147483648", "1", "0", ""}, {}, "Family must be a non-negative integer."},
        {{"1", "-3", "0", ""}, {}, "Genus must be a non-negative integer."},
        {{"1", "3", "5 ", ""}, {}, "Species must be a non-negative integer."},
        {{"1", "3", "5", "-1"}, {}, "Event must be a non-negative integer or blank."},
    };
    for (const auto& [texts, numbers, message] : cases) {
        GoToClassifierDialog dialog(nullptr);
        const auto fields = ControlsOf<wxTextCtrl>(dialog);
        ASSERT_EQ(fields.size(), 4u);
        for (std::size_t i = 0; i < fields.size(); ++i)
            fields[i]->SetValue(texts[i]);
        if (numbers.empty()) {
            // Has to exist before the transfer, which would otherwise wait for somebody to close
            // the message box.
            ModalAnswers answers{wxID_OK};
            EXPECT_FALSE(dialog.TransferDataFromWindow());
            EXPECT_EQ(answers.messages, std::vector<wxString>{message});
        } else {
            EXPECT_TRUE(dialog.TransferDataFromWindow());
            EXPECT_EQ((std::vector{dialog.family, dialog.genus, dialog.species, dialog.event}), numbers);
        }
    }
    FindReferencesDialog references(nullptr);
    EXPECT_EQ(ControlsOf<wxTextCtrl>(references).size(), 3u);
}

TEST(SearchClassifierDialogs, ASpaceLeadsToTheNextField) {
    FindReferencesDialog dialog(nullptr);
    const auto fields = ControlsOf<wxTextCtrl>(dialog);
    // The old text shows that arriving by space selects the field's content: typing 13 must
    // replace it, not add to it.
    fields[1]->SetValue("old");
    dialog.Show();
    ASSERT_TRUE(WaitUntil([&] { return fields[0]->HasFocus() && dialog.IsActive(); }));
    wxUIActionSimulator keyboard;
    for (const char key : {'2', ' ', '1', '3', ' ', '7', ' '}) {
        keyboard.Char(key);
        // Gives the dialog time to handle the key, so that the focus has moved before the next
        // digit arrives.
        Wait(20);
    }
    EXPECT_TRUE(WaitUntil([&] { return fields[2]->GetValue() == "7"; }));
    EXPECT_EQ(fields[0]->GetValue(), "2");
    EXPECT_EQ(fields[1]->GetValue(), "13");
}

namespace {

// The order of the members matters: dialog is built with names, and search and list are looked up
// in the finished dialog. The constructor body fills names only after that, so the dialog must
// read them when it searches. Ballast, Unused balls and Ball without scripts have no entry in the
// dialog's script list, and 4 1 1 has no name, so none of them may show up.
struct SearchNameDialog : testing::Test {
    SearchNameDialog() {
        names.familyNames = {{2, "Balls"}, {3, "Ballast"}};
        names.genusNames = {{{2, 21}, "bouncy Balls"}, {{2, 22}, "Unused balls"}};
        names.speciesNames = {
            {{2, 21, 5}, "Big ball"}, {{2, 21, 6}, "Ball without scripts"}, {{2, 21, 7}, "A ball"}};
    }

    // Empty cells still get their separator, so a family reads "Balls|Family|2||".
    std::vector<std::string> Rows() const {
        std::vector<std::string> rows;
        for (int row = 0; row < list->GetItemCount(); ++row) {
            std::string text;
            for (int column = 0; column < list->GetColumnCount(); ++column)
                text += (column ? "|" : "") + list->GetItemText(row, column).utf8_string();
            rows.push_back(text);
        }
        return rows;
    }
    void ClickColumn(int column) {
        wxListEvent event(wxEVT_LIST_COL_CLICK, list->GetId());
        event.m_col = column;
        list->ProcessWindowEvent(event);
    }
    bool CanAccept() const { return dialog.FindWindow(wxID_OK)->IsEnabled(); }

    ClassifierNames names;
    FindClassifierByNameDialog dialog{nullptr, names, {{2, 21, 5}, {2, 21, 7}, {4, 1, 1}}};
    wxTextCtrl* search = ControlsOf<wxTextCtrl>(dialog).front();
    wxListView* list = ControlsOf<wxListView>(dialog).front();
};

} // namespace

TEST_F(SearchNameDialog, ListsNamesThatHaveScripts) {
    search->SetValue("BALL");
    EXPECT_EQ(Rows(), (std::vector<std::string>{"Balls|Family|2||", "bouncy Balls|Genus|2|21|",
                                                "Big ball|Species|2|21|5", "A ball|Species|2|21|7"}));
    // Two clicks on the same column leave the names in descending order.
    ClickColumn(0);
    ClickColumn(0);
    EXPECT_EQ(Rows().front(), "bouncy Balls|Genus|2|21|");
    EXPECT_EQ(Rows().back(), "A ball|Species|2|21|7");
    ClickColumn(1);
    search->SetValue("ball");
    EXPECT_EQ(Rows()[2], "Big ball|Species|2|21|5") << "the order stays, and equal rows keep theirs";
    search->SetValue("");
    EXPECT_TRUE(Rows().empty());
}

TEST_F(SearchNameDialog, TheKeyboardCanTakeTheFirstRow) {
    dialog.Show();
    ASSERT_TRUE(WaitUntil([&] { return dialog.IsActive() && search->HasFocus(); }));
    search->SetValue("ball");
    wxUIActionSimulator().Char(WXK_TAB);
    EXPECT_TRUE(WaitUntil([&] { return CanAccept(); }));
    EXPECT_EQ(list->GetFirstSelected(), 0);
}

TEST_F(SearchNameDialog, HandsBackTheSelectedRow) {
    search->SetValue("ball");
    EXPECT_FALSE(CanAccept());
    list->Select(1);
    EXPECT_TRUE(CanAccept());
    // Only "Balls" and "bouncy Balls" still match, and the new search has to drop the old
    // selection. Row 1 is now the genus, whose missing species comes back as -1.
    search->SetValue("balls");
    EXPECT_FALSE(CanAccept());

    // ShowModal blocks, so the choice is queued beforehand and runs inside its event loop.
    dialog.CallAfter([this] {
        list->Select(1);
        wxCommandEvent press(wxEVT_BUTTON, wxID_OK);
        dialog.ProcessWindowEvent(press);
    });
    EXPECT_EQ(dialog.ShowModal(), wxID_OK);
    EXPECT_EQ(Name(dialog.chosen), "bouncy Balls 2 21 -1");
}
