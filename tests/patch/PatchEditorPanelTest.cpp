/*
 * Drives the patch editor inside a real main window: its form, its text page, saving, recovery of
 * unsaved work, and its comparison with a running game. The fixture opens patches from a temporary
 * folder and finds controls by type, order or label; ModalAnswers replies to the message boxes and
 * FakeEngine plays the game. Most steps settle the events before looking at the result, and
 * answers from the engine are awaited.
 */
#include "patch/PatchEditorPanel.h"

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/infobar.h>
#include <wx/listbox.h>
#include <wx/listctrl.h>
#include <wx/stc/stc.h>
#include <wx/testing.h>
#include <wx/textctrl.h>
#include <wx/uiaction.h>

#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "connection/C1C2SocketConnection.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

class PatchEditor : public MainWindowTest {
protected:
    PatchEditorPanel* Open(const wxString& path) {
        frame->OpenFile(path);
        Settle();
        return frame->GetActivePatchEditor();
    }

    // The fields come in the order of the form.
    wxTextCtrl& Field(PatchEditorPanel* panel, int index) {
        // The predicate counts down and accepts the control at which index reaches 0. In the form
        // 0 is the title, 1 the description and 2 the requirements.
        return *Find<wxTextCtrl>(panel->GetChildren(), [&](const wxTextCtrl&) { return index-- == 0; });
    }
    template <typename Control>
    Control& The(PatchEditorPanel* panel) {
        return *Find<Control>(panel->GetChildren(), [](const Control&) { return true; });
    }
    wxStyledTextCtrl& TextPage(PatchEditorPanel* panel) {
        // Those of the comparison can't be edited.
        return *Find<wxStyledTextCtrl>(panel->GetChildren(), [](const wxStyledTextCtrl& view) {
            // GetReadOnly isn't a const method, though it changes nothing.
            return !const_cast<wxStyledTextCtrl&>(view).GetReadOnly();
        });
    }
    wxButton& Button(PatchEditorPanel* panel, const wxString& label) {
        return *Find<wxButton>(panel->GetChildren(),
                               [&](const wxButton& button) { return button.GetLabel() == label; });
    }
    void Press(PatchEditorPanel* panel, const wxString& label) {
        Click(panel, label);
        Settle();
    }
    // Sends the click without handling the events that follow, so that a test can act again before
    // the answer arrives. Press settles them as well.
    void Click(PatchEditorPanel* panel, const wxString& label) {
        wxButton& button = Button(panel, label);
        wxCommandEvent event(wxEVT_BUTTON, button.GetId());
        // The event has to name its button, as a real click would.
        event.SetEventObject(&button);
        button.ProcessWindowEvent(event);
    }
    std::string Problems(PatchEditorPanel* panel) {
        const auto& list = The<wxListBox>(panel);
        // The list of problems is hidden while there are none, which differs from a visible list
        // without entries.
        return list.IsShown() ? wxJoin(list.GetStrings(), ';').utf8_string() : "(hidden)";
    }
    std::string Status(PatchEditorPanel* panel, int row) {
        // The status stands in the fourth column of the operation list.
        return The<wxListCtrl>(panel).GetItemText(row, 3).utf8_string();
    }

    const TestFolder folder;
};

const std::string body = "edit 2 3 4 9\r\n- wait 1\r\n+ wait 2\r\n";

} // namespace

TEST_F(PatchEditor, FormEditsKeepAllOtherBytes) {
    using namespace std::string_literals;
    // The s suffix keeps the zero byte inside the string; a plain literal would end there when
    // converted.
    const std::string text = "* Title: A\0B\r\n* Setting: Fast\r\n* note \x81\r\n\r\n"s + body + "\r\n* end";
    PatchEditorPanel* panel = Open(folder.Write("1.patch", text));
    ASSERT_TRUE(panel);
    // The field leaves out the zero byte, but the file must keep it as long as the title isn't
    // edited.
    EXPECT_EQ(Field(panel, 0).GetValue(), "AB");
    EXPECT_EQ(Problems(panel), "(hidden)");
    EXPECT_EQ(OpenTitles(), "1.patch;");

    Field(panel, 1).SetValue("One\n\nTwo");
    EXPECT_EQ(OpenTitles(), "1.patch *;");
    Choose(CommandId::FileSave);
    EXPECT_EQ(OpenTitles(), "1.patch;");
    // The empty line of the description is dropped and each other line gets its own entry behind
    // the title. The known names are written in capitals, while the unknown note, its byte \x81
    // and the missing last line end stay as they were.
    EXPECT_EQ(
        folder.Read("1.patch"),
        "* TITLE: A\0B\r\n* DESCRIPTION: One\r\n* DESCRIPTION: Two\r\n* SETTING: Fast\r\n* note \x81\r\n\r\n"s +
            body + "\r\n* end");

    // The first and the third line hold characters that a patch can't store, so two problems are
    // listed and "ok" isn't one of them.
    Field(panel, 2).SetValue(wxString::FromUTF8("\xE4\xB8\x80\nok\n\xE4\xBA\x8C"));
    EXPECT_EQ(The<wxListBox>(panel).GetCount(), 2u);
    const std::string saved = folder.Read("1.patch");
    {
        // One answer is for the attempt to save and one for the switch to the text page. Both are
        // refused, as either needs the patch as bytes.
        ModalAnswers answers{wxID_OK, wxID_OK};
        Choose(CommandId::FileSave);
        Press(panel, "Edit as Text");
        EXPECT_TRUE(answers.messages[0].StartsWith("Requires: "));
    }
    // Failing to save must neither touch the file nor mark the patch as saved.
    EXPECT_EQ(folder.Read("1.patch"), saved);
    EXPECT_TRUE(panel->IsModified());
}

TEST_F(PatchEditor, TextPage) {
    PatchEditorPanel* panel = Open(folder.Write("1.patch", "* Title: A\r\n" + body));
    Press(panel, "Edit as Text");
    wxStyledTextCtrl& page = TextPage(panel);
    // The page takes over the line ends of the file, so lines typed later match the others.
    EXPECT_EQ(page.GetEOLMode(), wxSTC_EOL_CRLF);
    // Filling the page must not count as an edit, or an undo could empty it.
    EXPECT_FALSE(page.CanUndo());
    EXPECT_FALSE(panel->IsModified());

    page.AppendText("remove 2 3 4 9\r\n");
    // Operations are found in the text as it stands on the page, before it is saved or shown as a
    // form.
    EXPECT_EQ(panel->FindOperations({2, 3, 4, 9}).size(), 2u);
    Press(panel, "Show Form");
    Press(panel, "Edit as Text");
    // The history of the page survives a visit to the form, so the line appended before it can
    // still be undone.
    page.Undo();
    EXPECT_EQ(page.GetText(), "* Title: A\r\n" + body);
    page.AppendText("edit 1\r\n");
    EXPECT_TRUE(panel->IsModified());
    {
        // The launcher would skip it; the second time it is saved all the same.
        ModalAnswers answers{wxID_NO, wxID_YES};
        Choose(CommandId::FileSave);
        EXPECT_TRUE(
            answers.messages[0].StartsWith("The launcher will skip this patch because it contains errors."
                                           "\n\nline \"edit 1\": Enter"));
        // The answer was No, so the file has kept its old content.
        EXPECT_EQ(folder.Read("1.patch"), "* Title: A\r\n" + body);
        Choose(CommandId::FileSave);
    }
    EXPECT_EQ(folder.Read("1.patch"), "* Title: A\r\n" + body + "edit 1\r\n");

    page.SetText(wxString::FromUTF8("\xE4\xB8\x80"));
    {
        ModalAnswers answers{wxID_OK};
        // The form can't be built from this text. A message says so, and the page stays open for
        // the correction below.
        Press(panel, "Show Form");
    }
    page.SetText("* Title: B");
    Press(panel, "Show Form");
    EXPECT_EQ(Field(panel, 0).GetValue(), "B");
    EXPECT_EQ(Problems(panel), "(hidden)");
    EXPECT_EQ(The<wxListCtrl>(panel).GetItemCount(), 0);
    // No discards the changes and lets the panel close.
    ModalAnswers answers{wxID_NO};
    EXPECT_TRUE(panel->ConfirmClose());
}

TEST_F(PatchEditor, NewPatchesGetANameOfTheirFolder) {
    // The number in this name counts although it isn't a patch, so the next free one is 08 and not
    // 02.
    folder.Write("World Patches/07_other.cos", "inst\n");
    Open(folder.Write("World Patches/01_a.patch", body));
    PatchEditorPanel* panel = frame->NewPatchEditor("");
    Settle();
    EXPECT_EQ(OpenTitles(), "01_a.patch;Untitled Patch;");
    Field(panel, 0).SetValue("Fast Egg!");
    // SetValue doesn't send an event, so the next lines send the one that a user's click would
    // cause.
    The<wxCheckBox>(panel).SetValue(false);
    wxCommandEvent event(wxEVT_CHECKBOX, The<wxCheckBox>(panel).GetId());
    The<wxCheckBox>(panel).ProcessWindowEvent(event);

    struct Dialog : wxModalDialogHook {
        Dialog() { Register(); }
        int Enter(wxDialog* dialog) override {
            const auto* chooser = dynamic_cast<wxFileDialog*>(dialog);
            if (chooser) name = chooser->GetFilename();
            // Any result but wxID_NONE keeps the dialog from appearing; here it acts as if the
            // user had cancelled.
            return wxID_CANCEL;
        }
        wxString name;
    } dialog;
    Choose(CommandId::FileSaveAs);
    // The title becomes lower case, its space an underscore, and the exclamation mark is dropped.
    EXPECT_EQ(dialog.name, "08_fast_egg.patch");
    // The hook would otherwise cancel the next file dialog as well, before it could be answered.
    dialog.Unregister();

    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("World Patches/08_egg.patch")));
    // A new patch has plain \n line ends, and the cleared box is written as a default of off.
    EXPECT_EQ(folder.Read("World Patches/08_egg.patch"), "* TITLE: Fast Egg!\n* DEFAULT: off\n");
    EXPECT_EQ(OpenTitles(), "01_a.patch;08_egg.patch;");
}

TEST_F(PatchEditor, WhatOthersWroteIsReplacedOnlyOnRequest) {
    PatchEditorPanel* panel = Open(folder.Write("1.patch", body));
    // With watching on, the panel could notice the change before it is saved. Here the save itself
    // has to find out.
    preferences.watchFilesForChanges = false;
    panel->MarkModified();
    folder.Write("1.patch", "somebody else's");
    ModalAnswers answers{wxID_NO};
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("1.patch"), "somebody else's");
    // After the refusal both versions still exist, the other one in the file and the user's in the
    // panel.
    EXPECT_TRUE(panel->IsModified());
}

TEST_F(PatchEditor, UnsavedWorkComesBack) {
    const wxString path = folder.Write("1.patch", body);
    PatchEditorPanel* panel = Open(path);
    Press(panel, "Edit as Text");
    const wxString typed = wxString::FromUTF8("* \xE4\xB8\x80"); // no patch can hold it, yet it is not lost
    TextPage(panel).SetText(typed);
    // Writes the recovery copy, which has to happen before the panel and its text are gone.
    panel->KeepUnsavedWork();
    frame->CloseDocument(panel);
    Settle();
    // Accepts the offer to restore the copy when the file is opened again.
    ModalAnswers answers{wxID_YES};
    panel = Open(path);
    ASSERT_TRUE(panel);
    EXPECT_EQ(TextPage(panel).GetText(), typed);
    EXPECT_EQ(OpenTitles(), "1.patch *;");
    // The copy lies outside the test folder's care, so it is removed by hand.
    Autosave::Remove(Autosave::PathForDocument(path, RecoveryKind::Patch));

    panel = frame->NewPatchEditor("");
    Field(panel, 1).SetValue(typed);
    panel->KeepUnsavedWork();
    frame->CloseDocument(panel);
    Settle();
    // A patch without a file has no path to look up its copy by, so the copy is found by its kind.
    const std::vector<AutosaveInfo> copies = Autosave::FindUntitled(RecoveryKind::Patch);
    ASSERT_EQ(copies.size(), 1u);
    panel = frame->NewPatchEditor("");
    wxString error;
    EXPECT_TRUE(panel->Recover(copies[0], error)) << error;
    EXPECT_EQ(Field(panel, 1).GetValue(), typed);
    // The recovered text still can't be stored in a patch, and the form has to say so again.
    EXPECT_NE(Problems(panel), "(hidden)");
}

TEST_F(PatchEditor, FindsAGameThatWasStartedLater) {
    frame->SetGameVersion(GameVersion::C2);
    PatchEditorPanel* panel = Open(folder.Write("1.patch", body + "\r\nadd 2 3 4 10\r\ninst\r\nendm\r\n"));
    // No engine is running yet, so the first check ends without the game's script.
    EXPECT_TRUE(WaitUntil([&] { return Status(panel, 0) == "Couldn't read the game's script"; }));
    FakeEngine engine(
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort});
    engine.Answer("dde: scrp 2 3 4 9", "inst,wait 1,endm");
    // The notes describe the last comparison, so a new check has to take them away.
    panel->ShowNotes("The game already has this change.");
    EXPECT_TRUE(The<wxInfoBar>(panel).IsShown());
    Press(panel, "Check Game");
    EXPECT_TRUE(WaitUntil([&] { return Status(panel, 0) == "Would apply"; })) << Status(panel, 0);
    EXPECT_FALSE(The<wxInfoBar>(panel).IsShown());

    Press(panel, "Open Result in Editor");
    ASSERT_TRUE(WaitUntil([&] { return frame->GetActiveCaosEditor() != nullptr; }));
    EXPECT_EQ(frame->GetActiveCaosEditor()->GetCaption(), "2 3 4 9 (patched)");
    // A family of -1 means that the editor isn't tied to a script of the game, even though its
    // caption names one.
    EXPECT_EQ(frame->GetActiveCaosEditor()->GetScript().family, -1);
    EXPECT_TRUE(frame->GetActiveCaosEditor()->control->GetText().Contains("wait 2"));

    engine.Kill();
    Press(panel, "Check Game");
    // The Status of this fixture hides the one of the base class, which reads the status bar, so
    // that one is named in full.
    EXPECT_TRUE(
        WaitUntil([&] { return MainWindowTest::Status(ConnectionField).starts_with("Disconnected"); }));
}

// The game does not tell that it has loaded another one.
TEST_F(PatchEditor, OpensTheScriptsOfTheWorldThatIsPlayedNow) {
    const std::string question = "dde: scrp 2 3 4 9";
    FakeEngine engine(
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort});
    frame->SetGameVersion(GameVersion::C2);
    PatchEditorPanel* panel = Open(folder.Write("1.patch", body));
    // Brings the panel back to a known state in which the patch fits, since the parts below each
    // start from there.
    const auto checkWorldThatFits = [&] {
        engine.Answer(question, "inst,wait 1,endm");
        Press(panel, "Check Game");
        EXPECT_TRUE(WaitUntil([&] { return Status(panel, 0) == "Would apply"; }));
    };
    const auto lastText = [&] {
        return frame->GetCaosEditor(frame->GetDocumentCount() - 1)->control->GetText().utf8_string();
    };

    checkWorldThatFits();
    // The game now has another script than the one the check has read. Opening the result must ask
    // again, and the new statement shows that it did.
    engine.Answer(question, "inst,setv actv 1,wait 1,endm");
    Press(panel, "Open Result in Editor");
    ASSERT_TRUE(WaitUntil([&] { return frame->GetDocumentCount() == 2; }));
    EXPECT_NE(lastText().find("setv actv 1"), std::string::npos);

    // They stay behind the text in which the user types by then.
    engine.AnswerWith(question, {.text = "inst,setv actv 2,wait 1,endm", .delayMs = 500});
    frame->ActivatePatchChild(panel);
    Click(panel, "Open Before in Editor");
    Click(panel, "Open Result in Editor");
    Field(panel, 1).SetFocus();
    Field(panel, 1).WriteText("A");
    // The patch, the script from before and the two that were just opened make four.
    ASSERT_TRUE(WaitUntil([&] { return frame->GetDocumentCount() == 4; }));
    Settle();
    EXPECT_NE(lastText().find("setv actv 2"), std::string::npos);
    // Opening the scripts must not pull the focus away from the field.
    EXPECT_TRUE(Field(panel, 1).HasFocus());

    for (const char* button : {"Open Before in Editor", "Open Result in Editor"}) {
        checkWorldThatFits();
        engine.AnswerWith(question, {.text = "inst,wait 3,endm", .delayMs = 100});
        // Clicks twice while the first answer is still 100 ms away, so both requests are open when
        // the script turns out not to fit.
        Click(panel, button);
        Press(panel, button);
        EXPECT_TRUE(WaitUntil([&] { return Status(panel, 0).starts_with("Cannot apply"); })) << button;
        Settle();
        // The patch no longer applies in this world, so neither click opens a script; the new
        // status tells why.
        EXPECT_EQ(frame->GetDocumentCount(), 4) << button;
    }

    checkWorldThatFits();
    engine.AnswerWith(question, {.fault = FakeEngine::Fault::Die});
    Press(panel, "Open Result in Editor");
    EXPECT_TRUE(WaitUntil([&] { return frame->GetDocumentCount() == 5; })); // what was read before
    frame->ActivatePatchChild(panel);
    Press(panel, "Open Result in Editor");
    // The connection is already lost, so the script read earlier opens without waiting for an
    // answer.
    EXPECT_EQ(frame->GetDocumentCount(), 6);
}

TEST_F(PatchEditor, ALowWindowShowsTheTitleFirstAndTheListOnceItIsUsed) {
    frame->SetSize(800, 560);
    PatchEditorPanel* panel = Open(folder.Write("1.patch", body + "\r\n" + body));
    wxWindow& list = The<wxListCtrl>(panel);
    const auto isInView = [&](const wxWindow& part) {
        // Looks at a point just inside the upper left corner, so a part counts as in view even if
        // its lower end is cut off.
        const wxPoint place = part.GetScreenPosition() + wxPoint(5, 5);
        return list.GetParent()->GetScreenRect().Contains(place);
    };
    EXPECT_TRUE(isInView(Field(panel, 0)));
    EXPECT_FALSE(isInView(list));
    // A modifier key alone isn't use of the list and must not scroll the form.
    wxUIActionSimulator().Char(WXK_CONTROL);
    Settle();
    EXPECT_FALSE(isInView(list));
    wxUIActionSimulator().Char(WXK_DOWN);
    EXPECT_TRUE(WaitUntil([&] { return isInView(list); }));

    // The details below it have nothing to scroll.
    wxMouseEvent wheel(wxEVT_MOUSEWHEEL);
    // A positive rotation turns the wheel upwards; 20 notches of 120 are enough to reach the top
    // of the form.
    wheel.m_wheelRotation = 20 * 120;
    wheel.m_wheelDelta = 120;
    wheel.m_linesPerAction = 3;
    Field(panel, 3).ProcessWindowEvent(wheel);
    EXPECT_TRUE(isInView(Field(panel, 0)));

    // What a script adds from its own tab is in view, too. In a new patch the title still comes first.
    Field(panel, 0).SetFocus();
    const auto add = [&](PatchEditorPanel& patch) {
        // The new script's tab comes to the front, so the operations are merged while the patch is
        // in the background.
        frame->NewCaosScript("", true);
        Settle();
        wxString error;
        EXPECT_EQ(patch.MergeOperations({{{WorldPatch::OperationKind::Remove, {2, 3, 4, 10}}},
                                         {{WorldPatch::OperationKind::Remove, {2, 3, 4, 11}}}},
                                        error),
                  2u);
        frame->ActivatePatchChild(&patch);
        Settle();
    };
    add(*panel);
    EXPECT_TRUE(isInView(list));
    PatchEditorPanel* fresh = frame->NewPatchEditor("");
    add(*fresh);
    // Positions are relative to the visible part of the form. If it had been scrolled down to the
    // list, the title would lie above the edge with a negative y.
    EXPECT_GT(Field(fresh, 0).GetPosition().y, 0);
}
