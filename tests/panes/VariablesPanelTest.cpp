/*
 * Drives a VariablesPanel over a real editor control and checks its list, its selection, its
 * context menu and the conversion of comments to metadata. The fixture creates the panel without
 * an editor; SetEditor fills the list from the text, and later changes reach it either by
 * themselves after a while or at once through Refresh. Rows and Menu flatten list and menu into
 * strings to compare.
 */
#include "panes/VariablesPanel.h"

#include <wx/menu.h>
#include <wx/uiaction.h>

#include "caos/ClassifierNames.h"
#include "editor/EditorFixture.h"
#include "panes/VariableList.h"
#include "support/DialogUser.h"

namespace {

class PanesVariables : public EditorFixture {
protected:
    PanesVariables() {
        names.gameVersion = GameVersion::C3;
        frame.classifierNames = &names;
        panel = new VariablesPanel(window, &frame);
        panel->SetSize(0, 0, 200, 400);
    }

    std::string Rows() {
        std::string rows;
        for (unsigned row = 0; row < panel->list->GetCount(); ++row)
            rows += panel->list->GetString(row).utf8_string() + "|";
        return rows;
    }
    // A separator has an empty label, so it shows up as ";;" in the expected strings. Where there
    // is no menu to offer, the result is empty.
    std::string Menu(int row) {
        std::string labels;
        if (const auto menu = panel->BuildContextMenu(row))
            for (const wxMenuItem* item : menu->GetMenuItems())
                labels += item->GetItemLabelText().utf8_string() + ";";
        return labels;
    }

    ClassifierNames names;
    VariablesPanel* panel;
};

} // namespace

TEST_F(PanesVariables, ListFollowsTheTextAndKeepsItsSelection) {
    editor->LoadText("inst\nsetv ov05 1\nsetv ov07 1\n");
    panel->SetEditor(editor);
    EXPECT_EQ(Rows(), "<b>Object variables</b>|ov05|ov07|");
    panel->list->SetSelection(2);

    control->InsertText(0, "*#VAR ov01 speed -|- a & b\n");
    // The panel catches up with typed text later, so the row count is awaited before the rows are
    // compared.
    EXPECT_TRUE(WaitUntil([&] { return panel->list->GetCount() == 4; }));
    EXPECT_EQ(Rows(), "<b>Object variables</b>|ov01 - speed<br><font size=\"2\">a &amp; b</font>|ov05|ov07|");
    // The selection belongs to the variable and not to the index: ov07 moves from row 2 to row 3
    // when ov01 appears above it.
    EXPECT_EQ(panel->list->GetSelection(), 3);

    wxCommandEvent click(wxEVT_LISTBOX_DCLICK);
    for (const auto& [row, line] : {std::pair(3, 3), std::pair(1, 0), std::pair(0, 0)}) {
        click.SetInt(row);
        panel->list->ProcessWindowEvent(click);
        EXPECT_EQ(control->GetCurrentLine(), line);
    }
    panel->SetEditor(nullptr);
    EXPECT_EQ(Rows(), "");
}

TEST_F(PanesVariables, TheListStaysWhereItWasScrolled) {
    wxString text;
    // Starting at 10 keeps the names at two digits, and 80 variables are far more than the panel's
    // height can show.
    for (int i = 10; i < 90; ++i)
        text += wxString::Format("setv ov%d 1\n", i);
    editor->LoadText(text);
    panel->SetEditor(editor);
    const auto top = [&] { return panel->list->GetString(panel->list->GetVisibleRowsBegin()); };
    panel->list->ScrollToRow(40);
    const wxString row = top();
    // Makes sure that the list has really scrolled, as the checks below would prove nothing at the
    // top.
    ASSERT_NE(row, "<b>Object variables</b>");
    // The empty line moves the line numbers but adds no row. The second line adds ov01 above the
    // visible part, so the same top row then has a higher index.
    for (const char* line : {"\n", "setv ov01 1\n"}) {
        control->InsertText(0, line);
        panel->Refresh();
        EXPECT_EQ(top(), row) << line;
    }
}

TEST_F(PanesVariables, AnEmptyListTakesAnyKey) {
    panel->SetEditor(editor);
    panel->list->SetFocus();
    MdiAreaStub::Settle();
    for (const int key : {WXK_HOME, WXK_END, WXK_PAGEUP, WXK_PAGEDOWN, WXK_UP, WXK_DOWN, WXK_SPACE,
                          WXK_NUMPAD_HOME, WXK_NUMPAD_END, WXK_NUMPAD_PAGEUP, WXK_NUMPAD_PAGEDOWN})
        wxUIActionSimulator().Char(key);
    MdiAreaStub::Settle();
    EXPECT_EQ(panel->list->GetSelection(), wxNOT_FOUND);
}

TEST_F(PanesVariables, MenuOffersWhatTheTextAllows) {
    EXPECT_EQ(Menu(-1), "");
    editor->LoadText("*#VAR ov01 -|- x\nsetv game \"eggs\" 1\n");
    panel->SetEditor(editor);
    EXPECT_EQ(Menu(0), "");
    EXPECT_EQ(Menu(1), "Go to Metadata (Line 1);;Edit Name & Description...;");
    // Row 2 is the heading of the global variables, which puts the game variable in row 3. It has
    // a use but no metadata, so the menu leads to the use instead.
    EXPECT_EQ(Menu(3), "Go to First Use (Line 2);;Edit Description...;");
    EXPECT_EQ(panel->LegacyCommentCount(), 0);

    control->AppendText("* ov02: y\n");
    panel->Refresh();
    EXPECT_EQ(Menu(0), "Convert 1 Comment to Metadata...;");
}

TEST_F(PanesVariables, AConvertedCommentBecomesALineOfItsOwn) {
    editor->LoadText("* ov02: y\n*#VAR ov01 -|- x");
    panel->SetEditor(editor);
    const DialogUser<wxDialog> user([](wxDialog&) { return wxID_OK; });
    panel->ImportLegacyComments();
    // The last line had no line end. One has to be added before the new metadata, or both would
    // run together in a single line.
    EXPECT_EQ(control->GetText(), "*#VAR ov01 -|- x\n*#VAR ov02 -|- y\n");
    // A single undo takes back both the removed comment and the added metadata.
    control->Undo();
    EXPECT_EQ(control->GetText(), "* ov02: y\n*#VAR ov01 -|- x");

    editor->LoadText("*#VAR ov01 -|- x\r\r\ninst\r\r\n* ov02: y\r\r\nstop"); // line ends converted twice
    panel->Refresh();
    panel->ImportLegacyComments();
    EXPECT_EQ(control->GetText(), "*#VAR ov01 -|- x\r\r\n*#VAR ov02 -|- y\ninst\r\r\nstop");
}
