#include <wx/button.h>
#include <wx/filename.h>
#include <wx/listctrl.h>

#include "commandline/CommandLineSession.h"
#include "commandline/SnippetManagerFrame.h"
#include "commandline/SnippetPage.h"
#include "preferences/CommandIds.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/CodeField.h"

namespace {

class FrameSnippetManager : public MainWindowTest {
protected:
    FrameSnippetManager() : store(frame->GetCommandLineSession()->Store()) {
        wxFileName::Rmdir(SnippetFolderPath(store.baseFolder), wxPATH_RMDIR_RECURSIVE);
        store.Load();
        Save("one", "outv 1");
        Save("two", "outs %*");
        frame->ShowSnippetManager(SnippetManagerRequest::ShowSnippets, "");
        Settle();
        manager = Find<SnippetManagerFrame>(frame->GetChildren(), [](const auto&) { return true; });
        page = Find<SnippetPage>(manager->GetChildren(), [](const auto&) { return true; });
        list = Find<wxListCtrl>(page->GetChildren(), [](const auto&) { return true; });
        name = Find<wxTextCtrl>(page->GetChildren(), [](const auto&) { return true; });
        body = Find<CodeField>(page->GetChildren(), [](const auto&) { return true; });
    }

    void Save(const char* entryName, const char* text) {
        wxString error;
        EXPECT_TRUE(store.SaveSnippet(entryName, text, false, error)) << error;
    }
    void Select(const char* entryName) {
        list->SetItemState(list->FindItem(-1, entryName), wxLIST_STATE_SELECTED, wxLIST_STATE_SELECTED);
        Settle();
    }
    void Click(const char* label) {
        auto* button =
            Find<wxButton>(page->GetChildren(), [&](const auto& each) { return each.GetLabel() == label; });
        wxCommandEvent event(wxEVT_BUTTON, button->GetId());
        if (button->IsEnabled()) button->ProcessWindowEvent(event);
        Settle();
    }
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
    name->SetValue("my name");
    Click("Save"); // not enabled
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");

    name->SetValue("three");
    body->AppendText("\n* done\noutv 2");
    Click("Save");
    EXPECT_EQ(Snippets(), "one=outv 1;three=outs %* outv 2;");
    EXPECT_EQ(Selected(), "three");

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
        ModalAnswers answers{wxID_CANCEL};
        Select("two");
        EXPECT_EQ(answers.messages[0], "Save changes to 'one'?");
    }
    EXPECT_EQ(Selected(), "one");
    {
        ModalAnswers answers{wxID_CANCEL};
        EXPECT_FALSE(frame->Close());
    }
    EXPECT_TRUE(manager->IsShown());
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
    EXPECT_EQ(body->GetCode().Trim(), "outv 100");

    body->AppendText(" outv 5");
    frame->SetGameVersion(GameVersion::C3);
    EXPECT_EQ(name->GetValue(), "one");
    ModalAnswers answers{wxID_NO};
    Click("Save"); // it is a new entry here, and one of that name exists
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");
    Click("Delete"); // not enabled
    EXPECT_EQ(Snippets(), "one=outv 1;two=outs %*;");
}

TEST_F(FrameSnippetManager, ShowsWhatACommandHasSaved) {
    Select("one");
    frame->GetCommandLineSession()->Submit("/add one outv 7");
    EXPECT_EQ(body->GetCode().Trim(), "outv 7");
    body->AppendText(" outv 8");
    frame->GetCommandLineSession()->Submit("/add one outv 9");
    EXPECT_EQ(body->GetCode().Trim(), "outv 7 outv 8"); // the user's own changes stay
    ModalAnswers answers{wxID_NO};
    manager->Close();
}

TEST_F(FrameSnippetManager, TakesTheTextOfThePrompt) {
    frame->ShowSnippetManager(SnippetManagerRequest::NewSnippet, "outv 1 outv 2");
    Settle();
    EXPECT_EQ(body->GetCode(), "outv 1\noutv 2");
    EXPECT_EQ(name->GetValue(), "");
    ModalAnswers answers{wxID_NO};
    manager->Close();
}
