/*
 * Works the window that edits saved snippets: choosing one in the list, changing its name and
 * code, saving, deleting, and being asked before something is lost. The fixture fills the store of
 * the command line session, opens the window and finds its controls; the tests act on these and
 * compare the store's entries with what they expect. The store gives the entries of the current
 * game and those common to all games, so a change of game exchanges entries under the open page.
 * ModalAnswers has to exist before the action that raises a question, and its answers are used in
 * order.
 */
#include <wx/button.h>
#include <wx/filename.h>
#include <wx/listctrl.h>
#include <wx/uiaction.h>

#include "commandline/CommandLineSession.h"
#include "commandline/SnippetManagerFrame.h"
#include "commandline/SnippetPage.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/CodeField.h"

namespace {

class FrameSnippetManager : public MainWindowTest {
protected:
    FrameSnippetManager() : store(frame->GetCommandLineSession()->Store()) {
        // The folder may still hold snippets from before. Load then brings the store in line with
        // the empty folder, so that each test starts with just the two entries below.
        wxFileName::Rmdir(SnippetFolderPath(store.baseFolder), wxPATH_RMDIR_RECURSIVE);
        store.Load();
        Save("one", "outv 1");
        Save("two", "outs %*");
        frame->ShowSnippetManager(SnippetManagerRequest::ShowSnippets, "");
        Settle();
        manager = Find<SnippetManagerFrame>(frame->GetChildren(), [](const auto&) { return true; });
        page = Find<SnippetPage>(manager->GetChildren(), [](const auto&) { return true; });
        list = Find<wxListCtrl>(page->GetChildren(), [](const auto&) { return true; });
        // The condition accepts anything, so the type alone decides: the first text control on the
        // page is the name.
        name = Find<wxTextCtrl>(page->GetChildren(), [](const auto&) { return true; });
        body = Find<CodeField>(page->GetChildren(), [](const auto&) { return true; });
    }

    // Changes the store without the window, then tells the session, so that an open window can
    // follow.
    void Save(const char* entryName, const char* text, bool common = false) {
        wxString error;
        EXPECT_TRUE(store.SaveSnippet(entryName, text, common, error)) << error;
        frame->GetCommandLineSession()->TellStoreChanged();
    }
    void TickAllGames(bool isTicked) {
        auto* box = Find<wxCheckBox>(page->GetChildren(), [](const auto&) { return true; });
        // SetValue sends no event, so the one that a click would cause is sent by hand.
        box->SetValue(isTicked);
        wxCommandEvent event(wxEVT_CHECKBOX, box->GetId());
        box->ProcessWindowEvent(event);
    }
    void Select(const char* entryName) {
        // Setting the state raises the same selection event as a click, so this can bring up the
        // question about unsaved changes.
        list->SetItemState(list->FindItem(-1, entryName), wxLIST_STATE_SELECTED, wxLIST_STATE_SELECTED);
        Settle();
    }
    void Click(const char* label) {
        auto* button =
            Find<wxButton>(page->GetChildren(), [&](const auto& each) { return each.GetLabel() == label; });
        wxCommandEvent event(wxEVT_BUTTON, button->GetId());
        // A disabled button ignores a click, and so does this; some tests rely on it to show that
        // nothing happens.
        if (button->IsEnabled()) button->ProcessWindowEvent(event);
        Settle();
    }
    // Joins the entries in the order of the store, for example "one=outv 1;two=outs %*;".
    std::string Snippets() {
        std::string list;
        for (const SnippetEntry& entry : store.Snippets())
            list += entry.name.utf8_string() + "=" + entry.body.utf8_string() + ";";
        return list;
    }
    std::string Selected() {
        const long item = list->GetNextItem(-1, wxLIST_NEXT_ALL, wxLIST_STATE_SELECTED);
        return item < 0 ? "" : list->GetItemText(item).utf8_string();
    }

    // Refers to the session's own store, so what the window saves can be seen here.
    SnippetStore& store;
    SnippetManagerFrame* manager = nullptr;
    SnippetPage* page = nullptr;
    wxListCtrl* list = nullptr;
    wxTextCtrl* name = nullptr;
    CodeField* body = nullptr;
};

} // namespace

TEST_F(FrameSnippetManager, EditsAndRenames) {
    Select("two");
    EXPECT_EQ(name->GetValue(), "two");
    // A name with a blank is not accepted.
    name->SetValue("my name");
    Click("Save"); // not enabled
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");

    name->SetValue("three");
    // Saving drops the comment line and joins the others with blanks, so the three lines become
    // "outs %* outv 2".
    body->AppendText("\n* done\noutv 2");
    Click("Save");
    EXPECT_EQ(Snippets(), "one=outv 1;three=outs %* outv 2;");
    EXPECT_EQ(Selected(), "three");

    // Names are compared without regard to case, so this clashes with "one". After Yes a single
    // entry is left: it has the new name and the text of "three", and both old entries are gone.
    name->SetValue("ONE");
    {
        ModalAnswers answers{wxID_NO};
        Click("Save");
        EXPECT_EQ(answers.messages[0], "A snippet named 'one' already exists. Do you want to replace it?");
    }
    ModalAnswers answers{wxID_YES};
    Click("Save");
    EXPECT_EQ(Snippets(), "ONE=outs %* outv 2;");
}

TEST_F(FrameSnippetManager, AsksBeforeChangesAreLost) {
    Select("one");
    body->AppendText(" outv 5");
    {
        // Cancel has to put the selection back to the entry with the changes.
        ModalAnswers answers{wxID_CANCEL};
        Select("two");
        EXPECT_EQ(answers.messages[0], "Save changes to 'one'?");
    }
    EXPECT_EQ(Selected(), "one");
    {
        ModalAnswers answers{wxID_CANCEL};
        // Close gives false when it is refused. The question comes up for the main window too, not
        // only for the manager.
        EXPECT_FALSE(frame->Close());
    }
    EXPECT_TRUE(manager->IsShown());
    // Yes saves the entry that is being left and only then shows the other.
    ModalAnswers answers{wxID_YES};
    Select("two");
    EXPECT_EQ(Selected(), "two");
    EXPECT_EQ(name->GetValue(), "two");
    EXPECT_EQ(Snippets(), "one=outv 1 outv 5;two=outs %*;");
    manager->Close();
    EXPECT_FALSE(manager->IsShown());
}

TEST_F(FrameSnippetManager, AnotherGameKeepsItsOwnEntries) {
    frame->SetGameVersion(GameVersion::CV);
    Save("one", "outv 100");
    frame->SetGameVersion(GameVersion::C3);
    Select("one");
    frame->SetGameVersion(GameVersion::CV);
    // Both games have an entry "one", and an unchanged page moves on to the one of the new game.
    EXPECT_EQ(body->GetCode().Trim(), "outv 100");

    body->AppendText(" outv 5");
    frame->SetGameVersion(GameVersion::C3);
    // The unsaved text stays on the page although the list now has the entries of C3. Nothing is
    // selected, because the "one" in the list is another entry.
    EXPECT_EQ(name->GetValue(), "one");
    EXPECT_EQ(Selected(), "");
    {
        ModalAnswers answers{wxID_CANCEL};
        Select("one");
        EXPECT_EQ(answers.messages[0], "Save changes to 'one' for Creatures Village?");
    }
    // Goes to Creatures Village, where the text came from, although C3 is current: the "one" of C3
    // stays "outv 1".
    Click("Save");
    Click("Delete"); // not enabled
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");
    Select("one");
    EXPECT_EQ(body->GetCode().Trim(), "outv 1");
    frame->SetGameVersion(GameVersion::CV);
    EXPECT_EQ(Snippets(), "one=outv 100 outv 5;");
}

// A common entry stays selected when the game changes, even with unsaved text. A new entry belongs
// to no game until it is saved, and then to the game that is current: begun under CV, "new" ends
// up in C3.
TEST_F(FrameSnippetManager, WhatNoGameOwnsGoesAlongToAnother) {
    Save("heal", "outv 1", true);
    Select("heal");
    body->AppendText(" outv 2");
    frame->SetGameVersion(GameVersion::CV);
    EXPECT_EQ(Selected(), "heal");
    Click("Save");
    EXPECT_EQ(Snippets(), "heal=outv 1 outv 2;");
    Click("New");
    name->SetValue("new");
    body->AppendText("outv 3");
    frame->SetGameVersion(GameVersion::C3);
    Click("Save");
    EXPECT_EQ(Snippets(), "heal=outv 1 outv 2;one=outv 1;two=outs %*;new=outv 3;");
}

// The game changes while a question is open. The answer was meant for the entries of C3, so it
// must neither delete nor replace anything in the new game.
TEST_F(FrameSnippetManager, AnAnswerReachesNoOtherGame) {
    frame->SetGameVersion(GameVersion::CV);
    Save("one", "outv 100");
    for (const char* button : {"Delete", "Save", "New"}) {
        frame->SetGameVersion(GameVersion::C3);
        Select("two");
        Select("one");
        if (button != std::string("Delete")) body->AppendText(" outv 5");
        if (button == std::string("Save")) name->SetValue("two"); // asks whether to replace it
        ModalAnswers answers{wxID_YES};
        answers.meanwhile = [this] { frame->SetGameVersion(GameVersion::CV); };
        Click(button);
        EXPECT_EQ(Snippets(), "one=outv 100;") << button;
        // Text left on the page would raise a question when the next round selects an entry.
        page->DropChanges();
    }
    frame->SetGameVersion(GameVersion::C3);
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");
}

TEST_F(FrameSnippetManager, WhatAllGamesUseGoesOnlyAfterAQuestion) {
    Save("heal", "outv 1", true);
    Select("heal");
    name->SetValue("cure");
    // Without the tick the entry is saved for this game only. The common "heal" stays, since other
    // games use it, and "cure" is added.
    TickAllGames(false);
    Click("Save");
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;heal=outv 1;cure=outv 1;");

    Select("heal");
    body->AppendText(" outv 2");
    TickAllGames(false);
    // Now the game has a "heal" of its own, "outv 1 outv 2", in front of the common one. No to
    // replacing keeps the common one, and Delete takes away only the game's own, so "outv 1" shows
    // again.
    Click("Save");
    TickAllGames(true);
    {
        ModalAnswers answers{wxID_NO, wxID_YES};
        Click("Save");
        EXPECT_EQ(answers.messages[0],
                  "A snippet named 'heal' already exists for all games. Do you want to replace it?");
        Click("Delete");
        EXPECT_EQ(answers.messages[1], "Delete 'heal'?");
    }
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;heal=outv 1;cure=outv 1;");
    Select("heal");
    ModalAnswers answers{wxID_NO};
    Click("Delete");
    EXPECT_EQ(answers.messages[0], "Delete 'heal' for all games?");
}

TEST_F(FrameSnippetManager, ATextCountsAsUnsavedUntilTheWindowCloses) {
    Select("one");
    body->AppendText(" outv 5");
    frame->ShowSnippetManager(SnippetManagerRequest::NewSubstitution, "4 1 0");
    {
        // Two pages have unsaved changes. The first Close gets No and Cancel and is refused, so
        // the first No must not have dropped anything: the second Close asks about "one" again and
        // gets No twice.
        ModalAnswers answers{wxID_NO, wxID_CANCEL, wxID_NO, wxID_NO};
        manager->Close();
        EXPECT_TRUE(manager->IsShown());
        manager->Close();
        EXPECT_EQ(answers.messages[2], "Save changes to 'one'?");
    }
    EXPECT_FALSE(manager->IsShown());
    EXPECT_EQ(body->GetCode().Trim(), "outv 1 outv 5") << "in case the user has changed his mind";
    // The text is still there but no longer counts as unsaved, so this passes without a question.
    EXPECT_TRUE(page->ConfirmDiscardChanges());
}

TEST_F(FrameSnippetManager, UndoBringsBackWhatRevertHasTaken) {
    wxUIActionSimulator simulator;
    const auto undo = [&] {
        // A real key stroke, so it reaches the field that has the keyboard.
        simulator.Char('Z', wxMOD_CONTROL);
        Settle();
    };
    body->AppendText("outv 5\noutv 6");
    // No entry is selected, so this goes back to an empty page.
    Click("Revert");
    EXPECT_EQ(body->GetCode(), "");
    undo();
    EXPECT_EQ(body->GetCode(), "outv 5\noutv 6");
    name->SetValue("three");
    Click("Save");
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;three=outv 5 outv 6;");

    frame->ShowSnippetManager(SnippetManagerRequest::NewSubstitution, "4 1 0");
    Settle();
    const auto isShown = [](const wxWindow& window) { return window.IsShownOnScreen(); };
    // The window has more than one SnippetPage, so the type alone is not enough; from here on,
    // page is the visible one.
    page = Find<SnippetPage>(manager->GetChildren(), isShown);
    const auto* replacement = Find<wxTextCtrl>(
        page->GetChildren(), [](const wxTextCtrl& field) { return field.GetValue() == "4 1 0"; });
    Click("Revert");
    EXPECT_EQ(replacement->GetValue(), "");
    undo();
    EXPECT_EQ(replacement->GetValue(), "4 1 0");
    page->DropChanges();
}

TEST_F(FrameSnippetManager, TellsThatCommentsAreNotSaved) {
    const auto isTold = [this] {
        return Find<wxStaticText>(page->GetChildren(), [](const wxStaticText& text) {
                   return text.IsShown() && text.GetLabel() == "Comments are not saved in a snippet.";
               }) != nullptr;
    };
    Select("two");
    EXPECT_FALSE(isTold());
    body->AppendText("\n* done");
    EXPECT_TRUE(isTold());
    Click("Save");
    // Saving does not take the note away; going to an entry without comments does.
    EXPECT_TRUE(isTold());
    Select("one");
    EXPECT_FALSE(isTold());
}

// The command changes the store behind the open window. An unchanged page shows the new text at
// once, a changed one keeps what the user has typed.
TEST_F(FrameSnippetManager, ShowsWhatACommandHasSaved) {
    Select("one");
    frame->GetCommandLineSession()->Submit("/add one outv 7");
    EXPECT_EQ(body->GetCode().Trim(), "outv 7");
    body->AppendText(" outv 8");
    frame->GetCommandLineSession()->Submit("/add one outv 9");
    EXPECT_EQ(body->GetCode().Trim(), "outv 7 outv 8"); // the user's own changes stay
    // The stored entry is newer than the one being edited, so Save asks, and No keeps "outv 9".
    // The second No is for closing.
    ModalAnswers answers{wxID_NO, wxID_NO};
    Click("Save");
    EXPECT_EQ(Snippets(), "one=outv 9;two=outs %*;");
    manager->Close();
}

TEST_F(FrameSnippetManager, TakesTheTextOfThePrompt) {
    frame->ShowSnippetManager(SnippetManagerRequest::NewSnippet, "outv 1 outv 2");
    Settle();
    // The prompt has its commands on one line; the page shows one on each line.
    EXPECT_EQ(body->GetCode(), "outv 1\noutv 2");
    EXPECT_EQ(name->GetValue(), "");
    ModalAnswers answers{wxID_NO};
    manager->Close();
}
