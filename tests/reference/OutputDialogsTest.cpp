/*
 * Drives the bitfield calculator and the pose string generator through their own controls and
 * checks what they show, copy and insert. The helpers search the window tree by control type and
 * label, set a control and then send the event that a user's action would raise, because setting a
 * check box or a choice from code raises none. Results are read back from the clipboard or from
 * the editor text, so the dialogs' inner state is seen only through what they give out. Each
 * dialog needs frame.gameVersion before it is built.
 */
#include <algorithm>

#include <wx/spinctrl.h>

#include "editor/EditorFixture.h"
#include "reference/AnimStringDialog.h"
#include "reference/BitfieldCalculatorDialog.h"
#include "window/Clipboard.h"

namespace {

class ReferenceOutputDialogs : public EditorFixture {
protected:
    // The controls of one kind, in the order in which they stand.
    template <typename Control>
    static std::vector<Control*> All(const wxWindow& parent) {
        std::vector<Control*> found;
        for (wxWindow* child : parent.GetChildren()) {
            if (auto* control = dynamic_cast<Control*>(child)) found.push_back(control);
            // Descendants follow directly after their parent, so indexes such as at(1) mean
            // depth-first order in the window tree. Hidden controls are counted too.
            std::ranges::copy(All<Control>(*child), std::back_inserter(found));
        }
        return found;
    }
    template <typename Control>
    static Control& Labelled(const wxWindow& parent, const wxString& label) {
        const auto controls = All<Control>(parent);
        const auto found = std::ranges::find_if(
            controls, [&](const Control* control) { return control->GetLabel().StartsWith(label); });
        // Without a match the index equals the size, and at() throws instead of reading past the
        // end.
        return *controls.at(static_cast<std::size_t>(found - controls.begin()));
    }

    static void Send(wxWindow& control, wxEventType type) {
        wxCommandEvent event(type);
        control.ProcessWindowEvent(event);
    }
    static void Choose(wxChoice& choice, int item) {
        choice.SetSelection(item);
        Send(choice, wxEVT_CHOICE);
    }
    static void Tick(const wxWindow& dialog, const wxString& label, bool isTicked) {
        auto& box = Labelled<wxCheckBox>(dialog, label);
        box.SetValue(isTicked);
        Send(box, wxEVT_CHECKBOX);
    }
    static int Ticked(const wxWindow& dialog) {
        return static_cast<int>(std::ranges::count_if(All<wxCheckBox>(dialog), &wxCheckBox::GetValue));
    }
    static void Press(const wxWindow& dialog, const wxString& label) {
        Send(Labelled<wxButton>(dialog, label), wxEVT_BUTTON);
    }
    static std::string Copied(const wxWindow& dialog) {
        // If the dialog refuses to copy, the clipboard keeps its earlier text and that is
        // returned.
        Press(dialog, "Copy");
        return ReadClipboardText().utf8_string();
    }
};

} // namespace

TEST_F(ReferenceOutputDialogs, TheCalculatorAddsFlagsAndTakesNumbersApart) {
    frame.gameVersion = GameVersion::C1;
    auto& dialog = *new BitfieldCalculatorDialog(frame);
    dialog.Show();
    wxTextCtrl& value = *All<wxTextCtrl>(dialog).at(0);
    // The leading number counts: 12 is 8 + 4, hence two ticks, while the copied text stays as
    // typed.
    value.SetValue("12abc");
    EXPECT_EQ(Ticked(dialog), 2);
    EXPECT_EQ(Copied(dialog), "12abc");
    // -1 has every bit set, so all eight boxes are ticked. Taking away flag 1 then gives 255 - 1 =
    // 254.
    value.SetValue("-1");
    EXPECT_EQ(Ticked(dialog), 8);
    Tick(dialog, "1  Carryable", false);
    EXPECT_EQ(Copied(dialog), "254");

    const auto choices = All<wxChoice>(dialog);
    EXPECT_FALSE(choices.at(1)->IsShown());
    Choose(*choices[0], 1);
    EXPECT_TRUE(choices[1]->IsShown());
    EXPECT_EQ(value.GetValue(), "0");
    value.SetValue("5");
    Choose(*choices[1], 3);
    EXPECT_EQ(choices[1]->GetToolTipText(), "First click activates, second deactivates");
    EXPECT_TRUE(Labelled<wxStaticText>(dialog, "bhvr 3 5").IsShown());

    editor->LoadText("old");
    control->SelectAll();
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "bhvr 3 5");
    // Without an editor the button must do nothing and must not crash.
    frame.editor = nullptr;
    Press(dialog, "Insert");

    dialog.Close();
    EXPECT_FALSE(dialog.IsShown());
    // The closed dialog is only hidden and still takes a new game. The selection is read through
    // the earlier pointer, so SetGame has to keep that control.
    dialog.SetGame(GameVersion::C3);
    EXPECT_EQ(All<wxCheckBox>(dialog).size(), 14U);
    EXPECT_EQ(choices[1]->GetSelection(), 3);
}

TEST_F(ReferenceOutputDialogs, ACorrectedValueTakesThePlaceOfTheOneBefore) {
    auto& dialog = *new BitfieldCalculatorDialog(frame);
    dialog.Show();
    editor->LoadText("attr  stop");
    // Position 5 lies between the two blanks. The 1 inserted there becomes 1 + 2 = 3 in place,
    // with the caret behind it at 6.
    control->GotoPos(5);
    Tick(dialog, "1  ", true);
    Press(dialog, "Insert");
    Tick(dialog, "2  ", true);
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "attr 3 stop");
    EXPECT_EQ(control->GetCurrentPos(), 6);
    control->SetLineIndentation(0, 4); // as the pause after typing does
    Tick(dialog, "4  ", true);
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "    attr 7 stop");
    // One undo takes back the whole replacement and leaves the indentation alone.
    editor->Undo();
    EXPECT_EQ(Text(), "    attr 3 stop");

    editor->LoadText("attr 3 3");
    control->GotoPos(8);
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "attr 3 37"); // the user's own number stays
    // The caret now stands behind the first 3, away from the last insertion, so 7 is added and
    // nothing is replaced.
    control->GotoPos(6);
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "attr 37 37");
}

TEST_F(ReferenceOutputDialogs, TheGeneratorKeepsPosesInTheRangeOfTheGame) {
    frame.gameVersion = GameVersion::C2;
    auto& dialog = *new AnimStringDialog(frame);
    dialog.Show();
    EXPECT_EQ(Copied(dialog), "[0123456789R]");
    wxChoice& poses = *All<wxChoice>(dialog).at(0);
    Choose(poses, 1);
    const auto spins = All<wxSpinCtrl>(dialog);
    spins.at(1)->SetValue(57);
    Send(*spins[1], wxEVT_TEXT);
    EXPECT_EQ(Copied(dialog), "[0123456789R]"); // too long: nothing is copied
    EXPECT_TRUE(Labelled<wxStaticText>(dialog, "Exceeds C2's").IsShown());
    Press(dialog, "Insert");
    EXPECT_EQ(Text(), "");

    // The narrower range pulls the 57 down to its maximum of 9.
    Choose(poses, 0);
    EXPECT_EQ(spins[1]->GetValue(), 9);
    EXPECT_EQ(spins[0]->GetMax(), 9);
    dialog.SetGame(GameVersion::SM);
    EXPECT_FALSE(poses.IsShown());
    EXPECT_EQ(spins[0]->GetMax(), 254);
    EXPECT_EQ(Copied(dialog), "[0 1 2 3 4 5 6 7 8 9 255]");
}
