/*
 * Drives Save as Patch through the main window, with a fake engine in the place of the game. A
 * test gives the game a script, edits it, may inject it, and then checks which operations the
 * patch holds and what they make of a world's script. The fixture keeps the engine's answers in
 * step with what was injected, so that a later fetch sees the tried-out script. Small dialog
 * classes choose the patch and answer the question whether to replace its operations. Much turns
 * on where an edit starts: from the first day's script, the game's current one, a file or a paste.
 */
#include <algorithm>

#include <wx/button.h>
#include <wx/choicdlg.h>
#include <wx/infobar.h>
#include <wx/listbox.h>
#include <wx/testing.h>

#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "connection/C1C2SocketConnection.h"
#include "editor/FetchedScript.h"
#include "frame/Recovery.h"
#include "patch/OperationMatcher.h"
#include "patch/PatchEditorPanel.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/Clipboard.h"
#include "window/CodeText.h"

namespace {

const ScriptTuple egg{2, 3, 4, 9};
const std::string firstDay = "inst,wait 1,endm";

class FrameSaveAsPatch : public MainWindowTest {
protected:
    // The members below are ready before this body runs, so GameHas can use the engine here. With
    // the confirmation off, injecting over a script that the game has raises no question that a
    // test would have to answer.
    FrameSaveAsPatch() {
        frame->ChooseGame(GameVersion::C2);
        preferences.confirmReplaceScript = false;
        GameHas(firstDay);
    }

    // Both answers have to agree: the list of events names 9 only while there is a script, and an
    // empty text stands for a game without it.
    void GameHas(const std::string& script) {
        gameScript = script;
        engine.Answer("dde: gids spcs 2 3 4", script.empty() ? "" : "9");
        engine.Answer("dde: scrp 2 3 4 9", script);
    }

    // The engine's answers are fixed texts, so the injected script has to be made its answer here.
    // The search goes backwards because earlier injections are among the requests, too. From "scrp
    // 2 3 4 9 inst,wait 2,endm" it keeps "inst,wait 2,endm".
    void Inject() {
        Choose(CommandId::InjectEvent);
        const std::string header = "scrp 2 3 4 9 ";
        const auto requests = engine.Requests();
        const auto isScript = [&](const std::string& request) { return request.starts_with(header); };
        const auto script = std::find_if(requests.rbegin(), requests.rend(), isScript);
        ASSERT_NE(script, requests.rend());
        GameHas(script->substr(header.size()));
    }

    // Replaces the whole text, header included. The last argument may hold several lines; they go
    // between inst and endm. The commands work on the document in front, so the editor is brought
    // there first.
    void Write(CaosEditorPanel& editor, const std::string& last) {
        frame->ActivateCaosChild(&editor); // a patch has come to the front
        SetCodeText(*editor.control, "scrp 2 3 4 9\ninst\n" + last + "\nendm\n");
    }

    // As on the next day, when nothing is left of the tab of the day before.
    CaosEditorPanel& Fetch(const std::string& script) {
        if (CaosEditorPanel* old = frame->GetFrontCaosEditor()) {
            // A tab with unsaved changes could ask before it closes, and no test has an answer
            // ready for that.
            old->SetModified(false);
            frame->CloseCaosEditor(old);
        }
        return *OpenFetchedScript(*frame, egg, script, true);
    }

    // The editor starts from the script of the first day whatever the game has by then, unlike
    // with Fetch(gameScript).
    CaosEditorPanel& OpenScript(const std::string& last) {
        CaosEditorPanel* editor = OpenFetchedScript(*frame, egg, firstDay, true);
        Write(*editor, last);
        return *editor;
    }

    // What the only operation of the only patch makes of a world's script.
    std::string Patched(const std::string& script) {
        // A count other than one comes back as text, such as "0 operations", so a test can expect
        // it and a failure shows it.
        const auto operations = frame->GetPatchEditor(0)->FindOperations(egg);
        if (operations.size() != 1) return std::to_string(operations.size()) + " operations";
        return WorldPatch::MatchOperation(operations[0], script).resultText;
    }

    // Returns once the patch is no longer the active one, so a caller can take the active script
    // editor right after it.
    void OpenResult(PatchEditorPanel& patch) {
        Settle(); // the patch has read the game's script
        wxButton& button = *Find<wxButton>(patch.GetChildren(), [](const wxButton& each) {
            return each.GetLabel() == "Open Result in Editor";
        });
        wxCommandEvent event(wxEVT_BUTTON, button.GetId());
        event.SetEventObject(&button);
        button.ProcessWindowEvent(event);
        EXPECT_TRUE(WaitUntil([&] { return frame->GetActivePatchEditor() != &patch; }));
    }

    FakeEngine engine{
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort}};
    const TestFolder folder;
    std::string gameScript;
};

// Answers the choice of a patch with its last one.
class LastPatch : public wxExpectModalBase<wxSingleChoiceDialog, LastPatch> {
protected:
    int OnInvoked(wxSingleChoiceDialog* dialog) const override {
        // Index 1 is the last only in a list of two entries, so a test that uses this must have
        // just one patch open.
        dialog->SetSelection(1);
        return wxID_OK;
    }
};

// Answers it with the one that is called so.
class PatchCalled : public wxExpectModalBase<wxSingleChoiceDialog, PatchCalled> {
public:
    explicit PatchCalled(const wxString& name) : name(name) {}

protected:
    // Looks the entry up by its full text, upper and lower case included. Without such an entry
    // the choice is cancelled, so no patch gets the edit and the test fails.
    int OnInvoked(wxSingleChoiceDialog* dialog) const override {
        const auto* choices = Find<wxListBox>(dialog->GetChildren(), [](const wxListBox&) { return true; });
        const int index = choices->FindString(name, true);
        if (index == wxNOT_FOUND) return wxID_CANCEL;
        dialog->SetSelection(index);
        return wxID_OK;
    }

private:
    const wxString name;
};

// Answers the question whether to replace what the patch has.
class ReplaceQuestion : public wxExpectModalBase<wxMessageDialog, ReplaceQuestion> {
public:
    ReplaceQuestion(const wxString& loss, int answer) : loss(loss), answer(answer) {}

protected:
    int OnInvoked(wxMessageDialog* dialog) const override {
        // Every message ends with an empty text, so for an empty loss the two checks below do the
        // work: there must be no "Replace" warning, and Cancel must not be the default button.
        // When something would be lost, both turn round.
        EXPECT_TRUE(dialog->GetMessage().EndsWith(loss)) << dialog->GetMessage();
        EXPECT_EQ(dialog->GetMessage().Contains("\"Replace\" drops"), !loss.empty());
        EXPECT_EQ((dialog->GetMessageDialogStyle() & wxCANCEL_DEFAULT) != 0, !loss.empty());
        return answer;
    }

private:
    const wxString loss; // empty: none is named
    const int answer;
};

} // namespace

TEST_F(FrameSaveAsPatch, EditsGoIntoANewAndIntoAnOpenPatch) {
    OpenScript("wait 2");
    Choose(CommandId::FileSaveAsPatch);
    PatchEditorPanel* patch = frame->GetActivePatchEditor();
    ASSERT_TRUE(patch);
    EXPECT_EQ(patch->FindOperations(egg).size(), 1u);
    EXPECT_EQ(patch->GetDocumentTitle(), "Untitled Patch *");

    // The patch has an operation for this script by now. No puts the new one beside it, which
    // makes two, and the Yes further down puts the next one in the place of both.
    OpenScript("wait 3");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_NO));
    EXPECT_EQ(patch->FindOperations(egg).size(), 2u);
    OpenScript("wait 4");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(patch->FindOperations(egg).size(), 1u);
    EXPECT_EQ(frame->GetActivePatchEditor(), patch);
}

// Title and file name are the same, so only the folder tells the two entries apart. The patches
// are numbered in the order they were opened: 0 is the one in own, 1 the one in published.
TEST_F(FrameSaveAsPatch, TwoPatchesOfOneNameAreToldApart) {
    for (const char* name : {"own/garden.patch", "published/garden.patch"})
        frame->OpenFile(folder.Write(name, "* TITLE: Garden\n"));
    OpenScript("wait 2");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch),
                  PatchCalled("garden.patch - " + folder.Path("published")));
    EXPECT_EQ(frame->GetPatchEditor(0)->FindOperations(egg).size(), 0u);
    EXPECT_EQ(frame->GetPatchEditor(1)->FindOperations(egg).size(), 1u);
}

TEST_F(FrameSaveAsPatch, NothingHappensWithoutAChangeOrAgainstTheUsersWill) {
    OpenScript("wait 1");
    // OK closes the message that nothing has changed. Cancel refuses the warning about the game's
    // script, after which no patch may be open.
    ModalAnswers answers{wxID_OK, wxID_CANCEL};
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(answers.messages.back(), "No event script changes to save as a patch.");

    OpenScript("wait 2");
    // Changes the game's script behind the back of the editor, which was opened with wait 1.
    GameHas("inst,wait 0,endm");
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(answers.messages.back(),
              "Before making the patch:\n\n- The game's script 2 3 4 9 has changed since "
              "the editor opened it. The patch starts from the script as it was then.");
    EXPECT_EQ(frame->GetPatchEditorCount(), 0);
}

// Later edits start from a script that was itself injected, yet the patch has to go on changing
// wait 1, the script in worlds that never saw the trials.
TEST_F(FrameSaveAsPatch, AReworkedEditFitsTheWorldsOfTheFirstDay) {
    Write(Fetch(gameScript), "snde aaa1");
    Inject();
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(Patched(firstDay), "inst,snde aaa1,endm");

    CaosEditorPanel& editor = Fetch(gameScript);
    for (const char* statement : {"snde aaa2", "snde aaa3"}) {
        Write(editor, statement);
        Inject();
        wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(),
                      wxExpectModal<wxMessageDialog>(wxID_YES));
        EXPECT_EQ(Patched(firstDay), "inst," + std::string(statement) + ",endm");
        // Turning to another game and back must not lose the link between a tried-out script and
        // the one it started from.
        frame->SetGameVersion(GameVersion::C1); // a look at something else
        frame->SetGameVersion(GameVersion::C2);
    }
    frame->ActivateCaosChild(&editor);
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch()); // the patch has it already

    // The text is that of the first day again, so Yes takes the old operation out and puts none
    // in.
    Write(editor, "wait 1");
    Inject();
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(Patched(firstDay), "0 operations") << "nothing is left to change";
    ModalAnswers answers{wxID_OK};
    frame->ActivateCaosChild(&editor);
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(answers.messages[0], "No event script changes to save as a patch.");
}

// The game has gone on with what was tried out.
TEST_F(FrameSaveAsPatch, AfterACrashAPatchStillFitsTheWorldsOfTheFirstDay) {
    CaosEditorPanel& editor = OpenScript("snde aaa1");
    // Waits until the unsaved script has a recovery copy, from which it is brought back below.
    ASSERT_TRUE(WaitUntil([] { return !Autosave::FindUntitled(RecoveryKind::Script).empty(); }));
    Inject();
    // Without this, closing the editor could drop the unsaved work, and the recovery would find
    // nothing.
    editor.KeepUnsavedWork();
    frame->CloseCaosEditor(&editor);

    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    ASSERT_TRUE(frame->GetActiveCaosEditor());
    Write(*frame->GetActiveCaosEditor(), "snde aaa2");
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(Patched(firstDay), "inst,snde aaa2,endm");
    // The single message belongs to the recovery. The game has snde aaa1 by now instead of wait 1,
    // and a warning about that would be a second message.
    EXPECT_EQ(answers.messages.size(), 1u) << "nobody else has changed the game's script";
}

TEST_F(FrameSaveAsPatch, AReworkedNewScriptReachesWorldsWithoutIt) {
    // The patch has to add the script, so its starting point stays the empty text, even when later
    // edits begin with a script that the game has got by injection.
    GameHas("");
    CaosEditorPanel* editor = frame->NewCaosScript("new.cos", true);
    Write(*editor, "snde aaa1");
    Inject();
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(Patched(""), "inst,snde aaa1,endm");
    for (const char* statement : {"snde aaa2", "snde aaa3", "snde aaa4"}) {
        Write(*editor, statement);
        Inject();
        wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(),
                      wxExpectModal<wxMessageDialog>(wxID_YES));
        EXPECT_EQ(Patched(""), "inst," + std::string(statement) + ",endm");
        // From here on a fresh editor does the work, one that was opened with the injected snde
        // aaa2 and not with the missing script before it.
        if (statement == std::string("snde aaa2")) editor = &Fetch(gameScript);
    }
}

TEST_F(FrameSaveAsPatch, AChangeThatTheGameNeverGotIsNotDroppedInSilence) {
    const std::string first = "inst,wait 1,over,targ norn,wait 5,endm";
    GameHas(first);
    CaosEditorPanel& editor = Fetch(first);
    Write(editor, "wait 2\nover\ntarg norn\nwait 5");
    Inject();
    // Only the patch gets wait 6. The game stays at wait 5, and so does what is fetched from it
    // later.
    Write(editor, "wait 2\nover\ntarg norn\nwait 6");
    Choose(CommandId::FileSaveAsPatch);
    // The endings that the question can have: nothing is lost, a change to this script is lost, or
    // what the patch does in other worlds is lost.
    const char none[] = "",
               change[] = "\"Replace\" drops that change. To keep it, cancel and make it here, too.",
               others[] = "\"Replace\" drops what the patch does in all others.";
    // Cancel leaves the patch as it is, so the checks below meet the operation that leads to wait
    // 2 and wait 6 until a Yes replaces it.
    const auto save = [&](CaosEditorPanel& script, const char* text, const char* loss, int answer) {
        Write(script, text);
        wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), ReplaceQuestion(loss, answer));
    };
    save(editor, "wait 3\nover\ntarg norn\nwait 5", none, wxID_CANCEL); // undone by the user himself

    // This editor starts from wait 2 and wait 5 and has never had wait 6. Leaving it out is not
    // the user's choice, so the question must name the loss.
    CaosEditorPanel& nextDay = Fetch(gameScript);
    save(nextDay, "wait 3\nover\ntarg norn\nwait 5", change, wxID_CANCEL);
    // With wait 6 made here, too, the new text covers both changes and nothing is lost.
    save(nextDay, "wait 3\nover\ntarg norn\nwait 6", none, wxID_YES);
    EXPECT_EQ(Patched(first), "inst,wait 3,over,targ norn,wait 6,endm");

    GameHas("inst,wait 9,endm"); // the operation is for another version
    save(Fetch(gameScript), "wait 8", others, wxID_CANCEL);
    GameHas(first); // the world was not saved
    // Fetched afresh, this editor has had neither of the patch's changes, and its text still has
    // wait 1 and wait 5.
    save(Fetch(first), "wait 1\nover\ntarg norn\nwait 5\nstop", change, wxID_NO);
    save(Fetch(first), "wait 1\nover\ntarg norn\nwait 5\ninst", others, wxID_CANCEL);
}

TEST_F(FrameSaveAsPatch, ANewerFileOfAFriendDoesNotDropWhatThePatchHasFromOthers) {
    const std::string first = "inst,wait 1,over,targ norn,wait 5,endm";
    const char before[] = "scrp 2 3 4 9\ninst\nwait 1\nover\ntarg norn\n";
    GameHas(first);
    const wxString path = folder.Write("friend.cos", before + std::string("wait 6\nendm\n"));
    frame->OpenFile(path);
    CaosEditorPanel& editor = *frame->GetActiveCaosEditor();
    // Of the two changes against the game's script, wait 2 is the user's own and wait 6 came with
    // the file.
    Write(editor, "wait 2\nover\ntarg norn\nwait 6");
    Choose(CommandId::FileSaveAsPatch);

    folder.Write("friend.cos", before + std::string("wait 7\nendm\n"));
    // The newer file brings wait 7 but still has wait 1. That puts wait 2 away without the user
    // having undone it, so the question has to name the loss.
    editor.FollowFile();
    frame->ActivateCaosChild(&editor);
    const char loss[] = "\"Replace\" drops that change. To keep it, cancel and make it here, too.";
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), ReplaceQuestion(loss, wxID_CANCEL));
    EXPECT_EQ(Patched(first), "inst,wait 2,over,targ norn,wait 6,endm");
}

TEST_F(FrameSaveAsPatch, AsksForTheNewTextOfAFileThatOthersHaveChanged) {
    const char before[] = "scrp 2 3 4 9\ninst\n";
    frame->OpenFile(folder.Write("egg.cos", before + std::string("wait 2\nendm\n")));
    frame->GetActiveCaosEditor()->control->SetFocus(); // the question waits
    // The file changes after it was read. Yes takes the new text first, so the patch gets wait 3
    // and not the wait 2 that the editor was opened with.
    folder.Write("egg.cos", before + std::string("wait 3\nendm\n"));
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(Patched(firstDay), "inst,wait 3,endm");
}

TEST_F(FrameSaveAsPatch, APastedScriptOfAFriendDoesNotDropWhatThePatchHasFromOthers) {
    const std::string first = "inst,wait 1,over,targ norn,wait 5,endm";
    GameHas(first);
    CaosEditorPanel& editor = Fetch(first);
    Write(editor, "wait 2\nover\ntarg norn\nwait 6");
    Choose(CommandId::FileSaveAsPatch);
    // Replaces everything by way of the clipboard, since what counts in this test is how a text
    // got into the editor.
    const auto paste = [&](const wxString& text) {
        CopyToClipboard(text);
        editor.control->SelectAll();
        editor.Paste();
    };
    const auto save = [&](const char* loss) {
        frame->ActivateCaosChild(&editor);
        wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), ReplaceQuestion(loss, wxID_CANCEL));
    };

    // Neither of these pastes makes script 9 somebody else's: the first brings back the same text,
    // and the second holds event 1. The wait 1 written afterwards therefore counts as the user's
    // own undoing, and no loss is named.
    paste(GetCodeText(*editor.control)); // the user's own text
    paste("scrp 2 3 4 1\nstop\nendm\n"); // another script
    Write(editor, "wait 1\nover\ntarg norn\nwait 7");
    save("");
    preferences.reformatOnPaste = false;
    // The same text as the one written above, but pasted this time, so the missing wait 2 has to
    // be named.
    paste("scrp 2 3 4 9\ninst\nwait 1\nover\ntarg norn\nwait 7\nendm\n");
    save("\"Replace\" drops that change. To keep it, cancel and make it here, too.");
}

TEST_F(FrameSaveAsPatch, AWorldThatHasPartOfAnOperationGetsTheRestAsAnAlternative) {
    const std::string first = "inst,wait 1,over,targ norn,wait 5,endm",
                      other = "inst,wait 2,over,targ norn,wait 5,endm";
    GameHas(first);
    Write(Fetch(first), "wait 2\nover\ntarg norn\nwait 6");
    Choose(CommandId::FileSaveAsPatch);

    // This world has wait 2 already and lacks only wait 6, so an operation that starts from wait 1
    // does not fit it.
    GameHas(other);
    Write(Fetch(other), "wait 2\nover\ntarg norn\nwait 6");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), wxExpectModal<wxMessageDialog>(wxID_NO));
    const auto operations = frame->GetPatchEditor(0)->FindOperations(egg);
    // No keeps the first operation. The second, at index 1, is the one that starts from this
    // world's script.
    ASSERT_EQ(operations.size(), 2u);
    EXPECT_EQ(WorldPatch::MatchOperation(operations[1], other).resultText,
              "inst,wait 2,over,targ norn,wait 6,endm");
}

TEST_F(FrameSaveAsPatch, WhatIsUndoneInAPatchsResultIsUndoneOnPurpose) {
    const std::string first = "inst,wait 1,over,targ norn,wait 5,endm";
    GameHas(first);
    Write(Fetch(first), "wait 2\nover\ntarg norn\nwait 6");
    Choose(CommandId::FileSaveAsPatch);
    PatchEditorPanel& patch = *frame->GetPatchEditor(0);
    // Each round opens what the patch makes by then. First wait 6 goes back to wait 5, which
    // leaves one operation; then wait 2 goes back to wait 1, which leaves none. The user had both
    // changes in front of him, so no loss is named.
    for (const auto& [text, result] : std::vector<std::pair<std::string, std::string>>{
             {"wait 2\nover\ntarg norn\nwait 5", "inst,wait 2,over,targ norn,wait 5,endm"},
             {"wait 1\nover\ntarg norn\nwait 5", "0 operations"}}) {
        OpenResult(patch);
        Write(*frame->GetActiveCaosEditor(), text);
        wxTEST_DIALOG(Choose(CommandId::FileSaveAsPatch), LastPatch(), ReplaceQuestion("", wxID_YES));
        EXPECT_EQ(Patched(first), result);
    }
}

TEST_F(FrameSaveAsPatch, AScriptIsComparedWithTheGameThatGaveIt) {
    OpenScript("wait 2");
    frame->SetGameVersion(GameVersion::C1); // as a document does
    // The window has turned to C1, but the script came from C2, so saving has to turn the window
    // back to compare the two.
    Choose(CommandId::FileSaveAsPatch);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
    ASSERT_TRUE(frame->GetActivePatchEditor());
    // The new patch is in front, so Save As writes the patch and not the script.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("a.patch")));
    // An edit operation shows that the patch starts from a script that the game has; without one
    // it would be an add.
    EXPECT_NE(folder.Read("a.patch").find("edit 2 3 4 9"), std::string::npos) << folder.Read("a.patch");
}
