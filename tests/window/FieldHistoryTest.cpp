/*
 * Checks undo and redo in text fields by typing real keys into them. The fixture starts with "a
 * ball" in the first field and copies its value into stored at each text event, so comparing
 * stored with the field shows that undo also tells the program of the change. Focus puts the
 * cursor at the end, where Type then appends.
 */
#include "window/FieldHistory.h"

#include <gtest/gtest.h>

#include <wx/uiaction.h>
#include <wx/wx.h>

#include "platform/WholeEdits.h"
#include "support/Waiting.h"
#include "window/Clipboard.h"

namespace {

class WindowFieldHistory : public testing::Test {
protected:
    WindowFieldHistory() {
        FieldHistory::Get();
        first->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { stored = first->GetValue(); });
        auto* column = new wxBoxSizer(wxVERTICAL);
        column->Add(first, 1, wxEXPAND);
        column->Add(second);
        frame.SetSizer(column);
        frame.Show();
        EXPECT_TRUE(WaitUntil([this] { return frame.IsActive(); }));
        Focus(*first);
    }
    ~WindowFieldHistory() override { frame.Destroy(); }

    void Focus(wxTextCtrl& field) {
        field.SetFocus();
        EXPECT_TRUE(WaitUntil([&] { return field.HasFocus(); }));
        field.SetInsertionPointEnd();
    }
    void Press(int key, int modifiers = 0) {
        // The key is only queued here; the wait lets the field handle it before the next one
        // comes.
        keys.Char(key, modifiers);
        Wait(30);
    }
    void Type(const char* text) {
        for (; *text; ++text)
            Press(*text);
    }

    wxFrame& frame = *new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, wxSize(300, 200));
    wxTextCtrl* first =
        new wxTextCtrl(&frame, wxID_ANY, "a ball", wxDefaultPosition, wxDefaultSize, wxTE_MULTILINE);
    wxTextCtrl* second = new wxTextCtrl(&frame, wxID_ANY, "");
    wxString stored; // as a page keeps it
    wxUIActionSimulator keys;
};

} // namespace

TEST_F(WindowFieldHistory, TakesBackWordByWord) {
    Type(" for all");
    first->SetSelection(0, 6);
    Press(WXK_DELETE);
    EXPECT_EQ(stored, " for all");

    // The first step brings back the deleted "a ball", the next three take away "all", "for " and
    // the space, and the fifth finds nothing more to undo.
    const char* const steps[] = {"a ball for all", "a ball for ", "a ball ", "a ball", "a ball"};
    for (const char* text : steps) {
        Press('Z', wxMOD_CONTROL);
        EXPECT_EQ(first->GetValue(), text);
        EXPECT_EQ(stored, text);
    }
    Press('Y', wxMOD_CONTROL);
    Press('Y', wxMOD_CONTROL);
    EXPECT_EQ(stored, "a ball for ");
    // Typing after an undo drops what could be redone, so the next Ctrl+Y changes nothing.
    Type("me");
    Press('Y', wxMOD_CONTROL);
    EXPECT_EQ(stored, "a ball for me");
}

TEST_F(WindowFieldHistory, OneTextNeverComesIntoAnother) {
    Type("s");
    first->ChangeValue("a cheese"); // another document is shown
    Press('Z', wxMOD_CONTROL);
    EXPECT_EQ(first->GetValue(), "a cheese");
    Focus(*second);
    Type("x");
    Focus(*first);
    EXPECT_TRUE(FieldHistory::Get().Undo(*first));
    EXPECT_FALSE(FieldHistory::Get().Undo(*second));
    EXPECT_EQ(first->GetValue() + second->GetValue(), "a cheesex");
}

TEST_F(WindowFieldHistory, AnEditThatTheProgramCorrectsStaysOneStep) {
    TellOfWholeEdits(*first);
    first->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        wxString text = first->GetValue();
        if (text.Replace("\n", "") == 0) return;
        // ChangeValue sends no text event, so this handler does not call itself, and the history
        // has to be told of the correction.
        first->ChangeValue(text);
        FieldHistory::Get().FollowCorrection(*first);
    });
    Type(" for ");
    // The first paste turns "a ball for " into "two for ". The second replaces the six characters
    // "two fo" by a line break, which is then removed, leaving "r ".
    for (const char* pasted : {"two\n", "\n"}) {
        CopyToClipboard(pasted);
        first->SetSelection(0, 6);
        first->Paste();
        Wait(50);
    }
    EXPECT_EQ(first->GetValue(), "r ");
    for (const char* text : {"two for ", "a ball for ", "a ball "}) {
        Press('Z', wxMOD_CONTROL);
        EXPECT_EQ(first->GetValue(), text);
    }
}
