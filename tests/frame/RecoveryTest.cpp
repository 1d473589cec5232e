#include "safety/Recovery.h"

#include <filesystem>

#include "editor/CaosEditorPanel.h"
#include "safety/Autosave.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/CodeText.h"

namespace {

class FrameRecovery : public MainWindowTest {
protected:
    ~FrameRecovery() override { wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE); }

    static wxString Leave(int number, const wxString& text) {
        const wxString base = Autosave::PathForUntitled(number);
        Autosave::Write(base, text, "", wxString::Format("Untitled %d", number));
        return base;
    }
};

} // namespace

TEST_F(FrameRecovery, UntitledScriptsComeBackAfterACrash) {
    Autosave::Write(Autosave::PathForDocument("/a.cos"), "has a file", "/a.cos", "a.cos");
    Autosave::WriteBinary(Autosave::PathForUntitledCob(1), {}, "", "Untitled COB", "C1");
    const wxString wanted = Leave(2, L"outs \"\u6F22\"\n");
    Leave(10, "inst");
    {
        ModalAnswers answers{wxID_CANCEL, wxID_CANCEL}; // closed without an answer
        Autosave::RecoverDocuments(*frame);
        EXPECT_EQ(Autosave::FindUntitled("").size(), 2u);
    }
    {
        ModalAnswers answers{wxID_YES, wxID_NO};
        Autosave::RecoverDocuments(*frame);
        ASSERT_EQ(answers.messages.size(), 2u);
        EXPECT_TRUE(answers.messages[0].StartsWith("Recover \"Untitled 2\" from the backup made on "));
        EXPECT_TRUE(answers.messages[1].StartsWith("Recover \"Untitled 10\" from the backup made on "));
    }
    ASSERT_EQ(frame->GetDocumentCount(), 1);
    CaosEditorPanel* editor = frame->GetCaosEditor(0);
    EXPECT_EQ(editor->title, "Untitled 2");
    EXPECT_EQ(GetCodeText(*editor->control), L"outs \"\u6F22\"\n");
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(editor->filePath, "");

    // A crash right after the answer offers the script again.
    ASSERT_EQ(Autosave::FindUntitled("").size(), 1u);
    EXPECT_EQ(Autosave::FindUntitled("")[0].basePath, wanted);
    frame->CloseCaosEditor(editor);
    Settle();
    EXPECT_TRUE(Autosave::FindUntitled("").empty());
    AutosaveInfo copy;
    EXPECT_TRUE(Autosave::ReadInfo(Autosave::PathForDocument("/a.cos"), copy));
}

TEST_F(FrameRecovery, WhatCannotBeReadIsKept) {
    const wxString base = Leave(1, "");
    std::filesystem::resize_file(Autosave::ContentPath(base).utf8_string(), 3'000'000'000); // too long
    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    EXPECT_TRUE(Autosave::FindUntitled("").empty());
    EXPECT_TRUE(wxFileExists(base + ".unrecovered"));
}
