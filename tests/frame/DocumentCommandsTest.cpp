/*
 * Drives a main window through opening, recovering, saving, reloading, closing and exporting
 * documents, and checks the files on disk, the editor's text and the Error Output. Tests write
 * files into a folder of their own, send menu commands with Choose and read the result back. A
 * modal dialog blocks the command that raises it, so its answer has to be prepared beforehand,
 * with ModalAnswers or wxTEST_DIALOG. File and edit commands work on the active document, so the
 * order in which documents are opened or activated decides what a later step touches.
 */
#include <filesystem>

#include <wx/stc/stc.h>
#include <wx/testing.h>

#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "editor/CaosEditorPanel.h"
#include "editor/IScriptOwner.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

class FrameDocumentCommands : public MainWindowTest {
protected:
    // Returns whichever editor is active once events have settled. After a failed open that may be
    // an earlier tab, so the tests of failures look at the Error Output instead of the result.
    CaosEditorPanel* Open(const wxString& path) {
        frame->OpenFile(path);
        Settle();
        return frame->GetActiveCaosEditor();
    }

    // Text goes to the very end, so it joins the last line unless it begins with a line break.
    void Type(const wxString& text) { frame->GetActiveCaosEditor()->control->AppendText(text); }
    std::string Text() { return GetCodeBytes(*frame->GetActiveCaosEditor()->control); }

    // What the Error Output says since the last call.
    std::string TakeErrors() {
        const std::string text = ErrorOutput();
        frame->ClearErrorOutput();
        return text;
    }

    // File names without their folders, in the order of the preferences, which is newest first.
    // Each name ends in a semicolon.
    std::string RecentFiles() {
        std::string names;
        for (const wxString& path : preferences.recentFiles)
            names += path.AfterLast('/').utf8_string() + ";";
        return names;
    }

    TestFolder folder;
};

} // namespace

TEST_F(FrameDocumentCommands, FilesOpenByTheirKind) {
    // An unrelated extension, no extension and an upper-case one: all three open as scripts, and
    // CRLF line ends survive loading.
    for (const char* name : {"notes.txt", "script", "A.COS"}) {
        const CaosEditorPanel* editor = Open(folder.Write(name, "inst\r\n"));
        ASSERT_TRUE(editor) << name;
        EXPECT_EQ(editor->GetCaption(), name);
        EXPECT_EQ(Text(), "inst\r\n");
    }
    // Two bytes make neither a COB nor an agent file, so these fail to open. They add nothing to
    // the document count or the recent files checked below.
    for (const char* name : {"toy.cob", "b.agent"}) {
        const wxString path = folder.Write(name, "\1\2");
        Open(path);
        const std::string errors = TakeErrors();
        EXPECT_TRUE(errors.starts_with("Failed to open")) << errors;
        EXPECT_NE(errors.find(path.utf8_string()), std::string::npos) << errors;
    }
    Open(folder.Path("missing.cos"));
    EXPECT_EQ(TakeErrors(), "Failed to open: " + folder.Path("missing.cos"));
    EXPECT_EQ(frame->GetDocumentCount(), 3);
    EXPECT_EQ(RecentFiles(), "A.COS;script;notes.txt;");

    // A relative path with a detour has to lead to the tab that is already open: the count stays
    // at 3, and the recent files keep their order. The working directory belongs to the whole
    // process, so it is put back for the tests that follow.
    const auto before = std::filesystem::current_path();
    std::filesystem::current_path(folder.path);
    EXPECT_EQ(Open("./sub/../script")->GetCaption(), "script");
    std::filesystem::current_path(before);
    EXPECT_EQ(frame->GetDocumentCount(), 3);
    EXPECT_EQ(RecentFiles(), "A.COS;script;notes.txt;");

    Choose(CommandId::FileCloseAll);
    // Recent files count from 0, so + 2 is notes.txt, the oldest of three. Opening it moves it to
    // the front.
    Choose(CommandId::FirstRecentFile + 2);
    EXPECT_EQ(RecentFiles(), "notes.txt;A.COS;script;");
    // With three entries the last index is 2. This command names no file and must do no harm.
    Choose(CommandId::FirstRecentFile + 3);
    Choose(CommandId::FileClearRecent);
    EXPECT_EQ(RecentFiles(), "");
}

TEST_F(FrameDocumentCommands, AFileGetsTheIndentationOfTheSettings) {
    const CaosEditorPanel* editor = Open(folder.Write("a.cos", "inst\n\tstop\n"));
    // Turning the tab into four spaces is part of loading. Undo must not bring the tab back, and
    // the document counts as unmodified.
    Choose(CommandId::EditUndo);
    EXPECT_EQ(Text(), "inst\n    stop\n");
    EXPECT_FALSE(editor->IsModified());
}

TEST_F(FrameDocumentCommands, UnsavedChangesComeBackWhenTheirFileIsOpened) {
    const wxString path = folder.Write("a.cos", "old");
    const wxString backup = Autosave::PathForDocument(path);
    AutosaveInfo copy;
    {
        // The backup lies where that of a.cos would, but its record names /b.cos. It must be
        // ignored without a question, so no answer is prepared.
        Autosave::Write(backup, "of another file", "/b.cos", "b.cos");
        Open(path);
        EXPECT_EQ(Text(), "old");
        Choose(CommandId::FileClose);
    }
    {
        Autosave::Write(backup, "unwanted", path, "a.cos");
        // No means that the backup is unwanted, so it is gone afterwards.
        ModalAnswers answers{wxID_NO};
        Open(path);
        EXPECT_EQ(Text(), "old");
        EXPECT_FALSE(Autosave::ReadInfo(backup, copy));
        Choose(CommandId::FileClose);
    }
    {
        Autosave::Write(backup, "undecided", path, "a.cos");
        // Cancel decides nothing: the file opens as it is on disk, and the backup is kept under
        // another name, out of the way of the document's next one.
        ModalAnswers answers{wxID_CANCEL};
        Open(path);
        EXPECT_EQ(Text(), "old");
        EXPECT_TRUE(TakeErrors().ends_with("Their backup is kept in " + backup + ".unrecovered."));
        Choose(CommandId::FileClose);
    }
    // The backup also records the state of the file on disk. One answer is prepared, for the
    // recovery, so the save further down has to go through without asking about a changed file.
    Autosave::Write(backup, "new", path, "a.cos", {}, ReadFileState(path));
    ModalAnswers answers{wxID_YES};
    const CaosEditorPanel* editor = Open(path);
    EXPECT_TRUE(
        answers.messages[0].StartsWith("Recover the unsaved changes to \"a.cos\" from the backup made"));
    EXPECT_EQ(Text(), "new");
    EXPECT_EQ(editor->GetDocumentPath(), path);
    EXPECT_TRUE(editor->IsModified());
    // Recovery changes the editor alone. The file keeps "old" until the save, which also removes
    // the backup.
    EXPECT_EQ(folder.Read("a.cos"), "old");
    EXPECT_TRUE(Autosave::ReadInfo(backup, copy)); // a crash now loses nothing
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("a.cos"), "new");
    EXPECT_FALSE(Autosave::ReadInfo(backup, copy));
}

TEST_F(FrameDocumentCommands, UnsavedChangesComeBackUnderAnotherNameOfTheFile) {
    const wxString path = folder.Write("real/a.cos", "old");
    // The link's target is relative to the folder that holds the link, so real/a.cos and
    // link/a.cos are one file under two paths.
    std::filesystem::create_directory_symlink("real", folder.path / "link");
    const wxString backup = Autosave::PathForDocument(path);
    Open(path);
    Autosave::Write(backup, "at work", path, "a.cos");
    Open(folder.Path("link/a.cos")); // no question: the copy belongs to the open document
    // The second path gets a tab of its own, although both tabs show the same file.
    EXPECT_EQ(frame->GetDocumentCount(), 2);
    Choose(CommandId::FileCloseAll);

    ModalAnswers answers{wxID_YES};
    const CaosEditorPanel* editor = Open(folder.Path("link/a.cos"));
    EXPECT_EQ(Text(), "at work");
    // The recovered document takes the path recorded in the backup, not the one through which it
    // was opened.
    EXPECT_EQ(editor->GetDocumentPath(), path);
}

TEST_F(FrameDocumentCommands, TheNextStartKnowsWhereFileDialogsEnded) {
    Choose(CommandId::FileNew);
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("toy.cos")));
    // The folder is looked up after closing, by which time it must be in the preferences for the
    // next start to find.
    frame->Close();
    EXPECT_EQ(preferences.dialogFolder, wxPathOnly(folder.Path("toy.cos")));
}

TEST_F(FrameDocumentCommands, AScriptIsSavedWhereItBelongs) {
    Choose(CommandId::FileNew);
    Type("inst");
    Choose(CommandId::FileSaveAll); // asks for no name
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    // Save All passes over a script that has no file yet, and leaves it marked as modified.
    EXPECT_TRUE(editor->IsModified());
    // The answer has no extension. Saving adds .cos, and the tab and the status line show the
    // completed name.
    wxTEST_DIALOG(Choose(CommandId::FileSave), FileDialogAnswer(folder.Path("toy")));
    EXPECT_EQ(folder.Read("toy.cos"), "inst");
    EXPECT_EQ(frame->GetDocumentInfo(0), "toy.cos");
    EXPECT_EQ(Status(OriginField), folder.Path("toy.cos"));
    // Saving a file under a new name doesn't make it a recent file.
    EXPECT_EQ(RecentFiles(), "");

    // The editor gets a bare line feed, but the file is written with CRLF.
    Type("\nstop");
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("toy.cos"), "inst\r\nstop");
    // From here on the document belongs to ball.cos, so the next save must leave toy.cos as it
    // was.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("ball.cos")));
    Type("\nendm");
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.cos"), "inst\r\nstop");
    EXPECT_EQ(folder.Read("ball.cos"), "inst\r\nstop\r\nendm");
}

TEST_F(FrameDocumentCommands, AScriptOfAnotherDocumentGoesThere) {
    // An owner that refuses text with an exclamation mark. It reports success when `error` is
    // empty, so it relies on getting an empty one. `stored` takes refused text too, so the test
    // looks at it after an accepted save.
    struct Agent : IScriptOwner {
        bool StoreTab(CaosEditorPanel&, const wxString& text, wxString& error) override {
            if (text.Contains("!")) error = "too loud";
            stored = text;
            return error.empty();
        }
        void TabModified(CaosEditorPanel&, bool) override {}
        void TabClosed(CaosEditorPanel&) override { hasTab = false; }
        wxString OwnerPath() const override { return "/toy.agent"; }
        wxString stored;
        bool hasTab = true;
    } agent;
    const CaosEditorPanel* editor = frame->OpenAgentScriptEditor(agent, "Push", "inst");
    Type("!");
    {
        ModalAnswers answers{wxID_OK};
        Choose(CommandId::FileSave);
        EXPECT_EQ(answers.messages, std::vector<wxString>{"Push: too loud"});
    }
    EXPECT_TRUE(editor->IsModified());
    // Takes back the "!", so that the owner accepts the text again.
    Choose(CommandId::EditUndo);
    Type("\nstop");
    Choose(CommandId::FileSaveAll);
    // The owner gets the line ends as typed. Conversion to CRLF happens for files, as push.cos
    // shows below.
    EXPECT_EQ(agent.stored, "inst\nstop");
    Choose(CommandId::FileReload);
    EXPECT_EQ(TakeErrors(), "There's no source to reload for this tab.");

    // Saving to a file cuts the tie to the agent: it hears that its tab is closed, and later saves
    // reach the file alone.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("push.cos")));
    EXPECT_FALSE(agent.hasTab);
    Type("\nendm");
    Choose(CommandId::FileSave);
    EXPECT_EQ(agent.stored, "inst\nstop");
    EXPECT_EQ(folder.Read("push.cos"), "inst\r\nstop\r\nendm");
}

TEST_F(FrameDocumentCommands, AFailedSaveLosesNothing) {
    const wxString path = folder.Write("a.cos", "old");
    const CaosEditorPanel* editor = Open(path);
    Type(" text");
    // The file changes behind the editor's back, so saving has to ask before it overwrites. No
    // leaves both the file and the unsaved text alone.
    folder.Write("a.cos", "from elsewhere");
    {
        ModalAnswers answers{wxID_NO};
        Choose(CommandId::FileSave);
        EXPECT_EQ(folder.Read("a.cos"), "from elsewhere");
        EXPECT_TRUE(editor->IsModified());
    }
    {
        ModalAnswers answers{wxID_YES};
        Choose(CommandId::FileSave);
        EXPECT_EQ(folder.Read("a.cos"), "old text");
    }
    // This character can't be written to the file. The save has to fail with a message instead of
    // storing something else in its place.
    Type(L" \u6F22");
    {
        ModalAnswers answers{wxID_OK};
        Choose(CommandId::FileSave);
        EXPECT_TRUE(
            answers.messages[0].StartsWith("Failed to save file:\n" + path + "\n\na.cos has characters"));
    }
    Choose(CommandId::EditUndo);
    Type(" more");
    // Write permission is taken away to make the save fail. This needs an ordinary user, as root
    // may write regardless.
    std::filesystem::permissions(folder.path / "a.cos", std::filesystem::perms::owner_read);
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::FileSaveAll);
    EXPECT_TRUE(answers.messages[0].Contains("Permission denied")) << answers.messages[0];
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(folder.Read("a.cos"), "old text");
}

TEST_F(FrameDocumentCommands, ASecondSaveAsksNothing) {
    // A command of 0 stands for a kind that is opened from an empty file instead of being newly
    // made.
    const std::pair<int, const char*> kinds[] = {{CommandId::FileNew, "a.cos"},
                                                 {CommandId::FileNewCob, "b.cob"},
                                                 {CommandId::FileNewAgent, "c.agent"},
                                                 {CommandId::FileNewShader, "d.glsl"},
                                                 {0, "e.patch"}};
    for (const auto& [newCommand, name] : kinds) {
        SCOPED_TRACE(name);
        const wxString path = folder.Path(name);
        newCommand ? Choose(newCommand) : frame->OpenFile(folder.Write(name, ""));
        IDocument* document = frame->GetDocument(frame->GetActiveDocumentIndex());
        if (newCommand) wxTEST_DIALOG(document->SaveAs(), FileDialogAnswer(path));
        if (document->UsesFileMenu() && newCommand) {
            EXPECT_EQ(Status(OriginField), path);
        }
        // No answers are prepared, so the saves below have to get by without a question.
        const ModalAnswers nothing{};
        // The first save must also renew the file state that the document remembers. Otherwise the
        // second would take the document's own write for a change from elsewhere, and ask.
        for (int i = 0; i < 2; ++i) {
            document->MarkModified();
            document->Save(false);
            EXPECT_FALSE(document->IsModified());
        }
        const FileState known = *document->GetFiles().front().state;
        EXPECT_EQ(known, ReadFileState(path));
    }
}

TEST_F(FrameDocumentCommands, ReloadingAsksBeforeItDropsChanges) {
    const wxString path = folder.Write("a.cos", "old");
    const CaosEditorPanel* editor = Open(path);
    Type(" text");
    folder.Write("a.cos", "new");
    {
        // The answers are used in turn: the first reload is refused and keeps the text, the second
        // goes ahead.
        ModalAnswers answers{wxID_NO, wxID_YES};
        Choose(CommandId::FileReload);
        EXPECT_EQ(Text(), "old text");
        Choose(CommandId::FileReload);
        EXPECT_EQ(answers.messages[0],
                  "'a.cos' has unsaved changes. Reload from " + path + " and discard changes?");
    }
    EXPECT_EQ(Text(), "new");
    EXPECT_FALSE(editor->IsModified());
    // A reload can be undone like an edit, so even the discarded text is still within reach.
    Choose(CommandId::EditUndo);
    EXPECT_EQ(Text(), "old text");
    Choose(CommandId::EditRedo);
    Choose(CommandId::FileSave);

    // With the file gone the reload fails, and the text in the editor has to survive it.
    std::filesystem::remove(folder.path / "a.cos");
    Choose(CommandId::FileReload);
    EXPECT_EQ(TakeErrors(), "Failed to open: " + path);
    EXPECT_EQ(Text(), "new");
    EXPECT_TRUE(editor->IsModified()) << "nothing else has it";
}

TEST_F(FrameDocumentCommands, CloseAllStopsWhereTheUserCancels) {
    for (int i = 0; i < 3; ++i) {
        Choose(CommandId::FileNew);
        Type("inst");
    }
    frame->ActivateDocument(0);
    // No drops Untitled 3, Cancel stops at Untitled 2, and the last Cancel answers the single
    // close after that. Closing runs from the last tab to the first, although the first was made
    // active.
    ModalAnswers answers{wxID_NO, wxID_CANCEL, wxID_CANCEL};
    Choose(CommandId::FileCloseAll);
    EXPECT_EQ(frame->GetDocumentCount(), 2);
    EXPECT_EQ(frame->GetActiveDocumentIndex(), 1); // the one in question
    Choose(CommandId::FileClose);
    EXPECT_EQ(frame->GetDocumentCount(), 2);
    EXPECT_EQ(answers.messages,
              (std::vector<wxString>{"Save changes to 'Untitled 3'?", "Save changes to 'Untitled 2'?",
                                     "Save changes to 'Untitled 2'?"}));
    // Clears the modified marks, so that taking down the window raises no question.
    for (int i = 0; i < 2; ++i)
        frame->GetCaosEditor(i)->SetModified(false);
}

TEST_F(FrameDocumentCommands, ExportsAScriptAsAWebPage) {
    Choose(CommandId::FileNew);
    Choose(CommandId::FileExportHtml);
    EXPECT_EQ(TakeErrors(), "Nothing to export: the script is empty.");
    Type(L"outs \"caf\u00E9\"");
    wxTEST_DIALOG(Choose(CommandId::FileExportHtml), FileDialogAnswer(folder.Path("page.html")));
    // The accented letter must arrive as its two UTF-8 bytes, C3 A9.
    EXPECT_NE(folder.Read("page.html").find("caf\xC3\xA9"), std::string::npos);

    std::filesystem::permissions(folder.path / "page.html", std::filesystem::perms::owner_read);
    // Two dialogs are expected in this order: the one for the file name, then the message that the
    // page couldn't be written.
    wxTEST_DIALOG(Choose(CommandId::FileExportHtml), FileDialogAnswer(folder.Path("page.html")),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
}
