/*
 * Uses the command line pane as a user would, mostly through simulated keys, and checks the
 * prompt, the transcript, the focus and the documents beside it. Each test runs twice, with child
 * windows and with docked ones. What is submitted passes through the session, which prints to the
 * transcript; where a test needs a game, a fake engine answers requests by their text. Simulated
 * keys go to whatever has the focus, so a test must see to the focus before it types and let the
 * event loop run before it looks.
 */
#include <wx/clipbrd.h>
#include <wx/stc/stc.h>
#include <wx/uiaction.h>

#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "commandline/CommandLineEditDialog.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "commandline/CommandLineTranscript.h"
#include "search/FindReferencesFrame.h"
#include "support/MainWindowTest.h"
#include "window/OutputText.h"

namespace {

// The command line as users have it: they type, and the game answers.
class FrameCommandLine : public MainWindowTest, public testing::WithParamInterface<Layout> {
protected:
    // The pane is shown before its pointers are fetched. They stay in use when a test hides the
    // pane and shows it again, so hiding must not destroy it.
    FrameCommandLine() : MainWindowTest(GetParam()) {
        frame->ShowCommandLine();
        Settle();
        panel = frame->GetCommandLinePanel();
        prompt = &panel->GetPrompt();
    }

    // The key arrives as an event from the system, so nothing has changed until Settle() has let
    // the event loop run.
    void Press(int key, int modifiers = wxMOD_NONE) {
        simulator.Char(key, modifiers);
        Settle();
    }
    void Type(const char* text) {
        simulator.Text(text);
        Settle();
    }
    void SaveSnippet(const char* name, const char* body) {
        wxString error;
        EXPECT_TRUE(frame->GetCommandLineSession()->Store().SaveSnippet(name, body, false, error)) << error;
    }
    // Does nothing if no snippet has this name, so save it first.
    void BeginSnippet(const char* name) {
        for (const SnippetEntry& snippet : frame->GetCommandLineSession()->Store().Snippets())
            if (snippet.name == name) prompt->BeginSnippet(snippet);
        Settle();
    }
    std::string Prompt() { return prompt->GetCode().utf8_string(); }
    std::string Selected() { return prompt->GetSelectedText().utf8_string(); }
    std::string Transcript() {
        const auto* text =
            Find<CommandLineTranscript>(panel->GetChildren(), [](const auto&) { return true; });
        return text->GetValue().utf8_string();
    }

    wxUIActionSimulator simulator;
    CommandLinePanel* panel = nullptr;
    CommandLinePrompt* prompt = nullptr;
};

INSTANTIATE_TEST_SUITE_P(Frame, FrameCommandLine, testing::Values(ChildWindows, Docked));

} // namespace

TEST_P(FrameCommandLine, RunsWhatIsTyped) {
    FakeEngine engine;
    engine.Answer("outv 12", "12");
    EXPECT_TRUE(prompt->HasFocus());
    Type("?12");
    Press(WXK_RETURN);
    EXPECT_EQ(Prompt(), "");
    // "?12" is short for "outv 12": the transcript shows the typed line, then the expanded one
    // after "->", then the answer. The prompt is emptied before the answer comes, so the
    // transcript has to be waited for.
    EXPECT_TRUE(WaitUntil([this] { return Transcript().ends_with("> ?12\n-> outv 12\n12\n"); }))
        << Transcript();

    // Up and Down recall what begins alike.
    Type("?");
    Press(WXK_UP);
    EXPECT_EQ(Prompt(), "?12");
    Press(WXK_DOWN);
    EXPECT_EQ(Prompt(), "?");
    Press(WXK_ESCAPE);
    EXPECT_EQ(Prompt(), "");

    Type("exit");
    Press(WXK_RETURN);
    EXPECT_FALSE(frame->IsCommandLineShown());
    frame->ShowCommandLine();
    Settle();
    // "exit" hides the pane and keeps it, so the same panel must come back.
    EXPECT_EQ(frame->GetCommandLinePanel(), panel);
    EXPECT_TRUE(prompt->HasFocus());
}

TEST_P(FrameCommandLine, TellsTheStatusLineWhenTheGameEndsAndComesBack) {
    const auto run = [this](const char* code) {
        Type(code);
        Press(WXK_RETURN);
    };
    const auto shows = [this](const char* status) {
        return WaitUntil([=, this] { return Status(ConnectionField) == status; });
    };
    const TestFolder folder;
    const FakeEngine::Setup game{.folder = folder.path};
    // Held by pointer so that the test can end the engine and start another from the same setup.
    auto engine = std::make_unique<FakeEngine>(game);
    run("?1");
    EXPECT_TRUE(shows("Connected: Docking Station"));
    engine->Kill();
    // This command is the one that meets the dead engine and so turns the status to
    // "Disconnected".
    run("?2");
    EXPECT_TRUE(shows("Disconnected"));
    // Destroys the old engine first. Assigning the new one directly would construct it while the
    // old one still exists.
    engine.reset();
    engine = std::make_unique<FakeEngine>(game);
    run("?3");
    EXPECT_TRUE(shows("Connected: Docking Station"));
}

TEST_P(FrameCommandLine, AsksForTheArgumentsOfASnippet) {
    SaveSnippet("ject", "targ norn chem %1 %2");
    Type("before");
    BeginSnippet("ject");
    EXPECT_EQ(Prompt(), "/ject %1 %2");
    EXPECT_EQ(Selected(), "%1");
    // The number replaces the selected %1, and the space after it moves on to %2 and selects that.
    Type("160 ");
    EXPECT_EQ(Selected(), "%2");
    // Backspace on a selected placeholder leaves it in place.
    Press(WXK_BACK);
    EXPECT_EQ(Prompt(), "/ject 160 %2");
    // From %2, Tab goes round to the first argument, and End goes to the end of that argument, not
    // of the line. So Backspace takes the 0 from 160 and leaves 16.
    Press(WXK_TAB);
    Press(WXK_END);
    Press(WXK_BACK);
    EXPECT_EQ(Prompt(), "/ject 16 %2");
    Press(WXK_RETURN); // one is missing
    EXPECT_EQ(Selected(), "%2");

    // Undo must not bring back the deleted 0 or disturb the placeholder.
    Choose(CommandId::EditUndo);
    EXPECT_EQ(Prompt(), "/ject 16 %2");
    // An argument has to stay one word to the command line, so the line break becomes a space and
    // the value gets quotes.
    prompt->InsertText("a\nb");
    EXPECT_EQ(Prompt(), "/ject 16 \"a b\"");
    // Escape leaves the snippet and restores what was in the prompt before it began.
    Press(WXK_ESCAPE);
    EXPECT_EQ(Prompt(), "before");
}

TEST_P(FrameCommandLine, ASnippetWithoutArgumentsCanBeTypedOver) {
    SaveSnippet("feed", "targ norn chem 149 0");
    Type("before");
    BeginSnippet("feed");
    EXPECT_EQ(Prompt(), "/feed");
    Press(WXK_ESCAPE);
    EXPECT_EQ(Prompt(), "before");

    BeginSnippet("feed");
    // Without placeholders "/feed" is plain text, so Backspace takes one letter.
    Press(WXK_BACK);
    EXPECT_EQ(Prompt(), "/fee");
    BeginSnippet("feed");
    Choose(CommandId::EditSelectAll);
    Type("outv 5");
    EXPECT_EQ(Prompt(), "outv 5");
}

TEST_P(FrameCommandLine, AMiddleClickSplitsNoPlaceholder) {
    SaveSnippet("ject", "targ norn chem %1 %2");
    BeginSnippet("ject");
    // The primary selection is what a middle click pastes under X11. The switch holds for later
    // clipboard calls too, so it is set back below.
    wxTheClipboard->UsePrimarySelection(true);
    {
        // The clipboard must be open while data is set; the locker closes it at the end of the
        // block.
        const wxClipboardLocker locker;
        // The clipboard takes ownership of the data object.
        EXPECT_TRUE(wxTheClipboard->SetData(new wxTextDataObject("77")));
    }
    wxTheClipboard->UsePrimarySelection(false);
    // "/ject %1 %2" has 11 characters, so position 10 lies between the % and the 2. Pasting there
    // would give "%772".
    const wxPoint within = prompt->PointFromPosition(prompt->GetLength() - 1);
    simulator.MouseMove(prompt->ClientToScreen(within + wxPoint(0, 5)));
    Settle();
    simulator.MouseClick(wxMOUSE_BTN_MIDDLE);
    Settle();
    EXPECT_EQ(Prompt(), "/ject %1 %2");

    prompt->ClearPrompt();
    // The counter-check: the pointer has not moved, but the prompt is now empty and the script has
    // the focus. The same click must paste and bring the keyboard to the prompt.
    frame->NewCaosScript("", true)->control->SetFocus();
    Settle();
    simulator.MouseClick(wxMOUSE_BTN_MIDDLE);
    Settle();
    EXPECT_NE(Prompt(), ""); // elsewhere it pastes
    EXPECT_TRUE(prompt->HasFocus());
}

TEST_P(FrameCommandLine, TakesTextFromAScript) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    editor->LoadText("outv 1\n* no\noutv 2");
    Choose(CommandId::EditSendToCommandLine);
    // The comment line is dropped and the other lines are joined by spaces.
    EXPECT_EQ(Prompt(), "outv 1 outv 2");
    EXPECT_TRUE(prompt->HasFocus());
    Choose(CommandId::EditSelectAll);
    EXPECT_EQ(Selected(), "outv 1 outv 2");
    Choose(CommandId::EditCut);
    EXPECT_EQ(Prompt(), "");
    Choose(CommandId::EditPaste);
    EXPECT_EQ(Prompt(), "outv 1 outv 2");
    Choose(CommandId::ViewCommandLine);
    EXPECT_FALSE(frame->IsCommandLineShown());
    // Hiding the pane returns the keyboard to the script.
    EXPECT_TRUE(editor->control->HasFocus());

    prompt->ClearPrompt();
    editor->LoadText("rscr\nenum 2 8 77\n    kill targ\nnext\nendm\n");
    Choose(CommandId::EditSendToCommandLine);
    // The enclosing rscr and endm are left out, and line breaks and indentation shrink to single
    // spaces.
    EXPECT_EQ(Prompt(), "enum 2 8 77 kill targ next");
}

TEST_P(FrameCommandLine, TakesTextOfADocumentToTheGameOfThat) {
    frame->ChooseGame(GameVersion::C3);
    frame->NewCobEditor("")->RunCommand(CobCommand::OpenScript, NodeKey{CobNode::InstallScript});
    Settle();
    CaosEditorPanel* script = frame->GetActiveCaosEditor();
    // Set again after the script was opened, so that the check starts from C3 whatever opening it
    // did.
    frame->SetGameVersion(GameVersion::C3);
    Choose(CommandId::EditSendToCommandLine);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3) << "there was nothing to send";
    script->LoadText("enum 2 16 50\nkill targ\nnext");
    Choose(CommandId::EditSendToCommandLine);
    EXPECT_EQ(Prompt(), "enum 2 16 50 kill targ next");
    // The script comes from a COB document and so belongs to C2. Sending real text switches the
    // game; the empty script before must not.
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
}

TEST_P(FrameCommandLine, GrowsWithItsText) {
    const int oneLine = prompt->GetSize().y;
    Type("one");
    // Shift+Enter breaks the line where Enter alone would submit it.
    Press(WXK_RETURN, wxMOD_SHIFT);
    Type("two");
    EXPECT_EQ(Prompt(), "one\ntwo");
    const int twoLines = prompt->GetSize().y;
    EXPECT_GT(twoLines, oneLine);
    Choose(CommandId::ViewZoomIn);
    EXPECT_GT(prompt->GetSize().y, twoLines);
}

TEST_P(FrameCommandLine, ShowsAShortCommandFromItsStartAfterALongOne) {
    prompt->SetFocus();
    // The number of characters that fit in the prompt. The second command has 6 + (columns - 4) +
    // 1 = columns + 3 of them, so with 40 columns it is 43 long and has to scroll.
    const int columns = prompt->GetClientSize().x / prompt->TextWidth(wxSTC_STYLE_DEFAULT, "x");
    for (const wxString& command : {wxString("/clear"), "/clear" + wxString(' ', columns - 4) + "1"}) {
        prompt->SetText(command);
        Press(WXK_RETURN);
    }
    // Recalls the long command, scrolled to the right. The next Up replaces it by the short one,
    // which would be out of view if the offset stayed.
    Press(WXK_UP);
    ASSERT_GT(prompt->GetXOffset(), 0);
    Press(WXK_UP);
    EXPECT_EQ(Prompt(), "/clear");
    EXPECT_EQ(prompt->GetXOffset(), 0);
}

TEST_P(FrameCommandLine, ANarrowPaneHasRoomToType) {
    panel->SetSize(panel->FromDIP(wxSize(170, 150)));
    // More than 150 of 170 units leaves no room for buttons beside the prompt, so they must have
    // moved away from its row. At 500 units they are beside it again.
    EXPECT_GT(prompt->GetSize().x, panel->FromDIP(150));
    panel->SetSize(panel->FromDIP(wxSize(500, 150)));
    EXPECT_LT(prompt->GetSize().x, panel->FromDIP(450)) << "beside its buttons";
}

TEST_P(FrameCommandLine, NeverReachesAnotherGame) {
    FakeEngine engine; // Docking Station
    Type("outv 1");
    Press(WXK_RETURN);
    // Makes sure that this engine is connected before the game is switched; otherwise the count of
    // 0 below would prove little.
    EXPECT_TRUE(engine.WaitForRequest("execute\noutv 1"));
    Type("/game cv");
    Press(WXK_RETURN);
    for (int i = 0; i < 2; ++i) { // also when it is typed again
        Type("outv 2");
        Press(WXK_RETURN);
        // Time for a wrongly sent request to arrive.
        Wait(500);
    }
    EXPECT_EQ(std::ranges::count(engine.Requests(), "execute\noutv 2"), 0);
    EXPECT_NE(Transcript().find("Not connected to Creatures Village."), std::string::npos) << Transcript();
}

TEST_P(FrameCommandLine, TellsWhichScriptsCouldNotBeFetched) {
    FakeEngine engine;
    // The engine lists events 1, 2 and 9. Scripts are answered as length and text: "4 stop" is a
    // script of four characters, "0 " means there is none. The engine dies at event 9. So one
    // script opens, and 2 and 9 are reported together.
    engine.Answer("gids spcs 2 15 1000", "1 2 9");
    engine.Answer("sets va00 sorc 2 15 1000 1\noutv strl va00\nouts \" \"\nouts va00", "4 stop");
    engine.Answer("sets va00 sorc 2 15 1000 2\noutv strl va00\nouts \" \"\nouts va00", "0 ");
    engine.AnswerWith("sets va00 sorc 2 15 1000 9\noutv strl va00\nouts \" \"\nouts va00",
                      {.fault = FakeEngine::Fault::Die});
    frame->GetCommandLineSession()->Submit("/dump 2 15 1000");
    EXPECT_TRUE(WaitUntil([this] {
        return Transcript().find("Opened 1 script(s) for 2 15 1000.\n"
                                 "Could not fetch from the game: 2 15 1000, event 2, 9.\nReason: ") !=
               std::string::npos;
    })) << Transcript();
    EXPECT_EQ(frame->GetCaosEditorCount(), 1);
}

TEST_P(FrameCommandLine, TellsOfAnOpenScriptThatTheGameNoLongerHas) {
    FakeEngine engine;
    const std::string question = "sets va00 sorc 2 15 1000 1\noutv strl va00\nouts \" \"\nouts va00";
    engine.Answer(question, "4 stop");
    CommandLineSession& session = *frame->GetCommandLineSession();
    session.Submit("/dump 2 15 1000 1");
    EXPECT_TRUE(WaitUntil([this] { return frame->GetCaosEditorCount() == 1; }));
    engine.Answer(question, "0 "); // another world
    // The script is still open in an editor from the first command, but the game must be asked
    // again and its lack of the script reported.
    session.Submit("/dump 2 15 1000 1");
    EXPECT_TRUE(WaitUntil([this] {
        return Transcript().find("Could not fetch from the game: 2 15 1000, event 1.") != std::string::npos;
    })) << Transcript();
}

TEST_P(FrameCommandLine, KeepsItsColoursAndItsEnd) {
    CommandLineSession& session = *frame->GetCommandLineSession();
    session.Submit("/nosuch");
    const auto& text = *Find<CommandLineTranscript>(panel->GetChildren(), [](const auto&) { return true; });
    // Reads the colour at the first place of each text: the greeting, the echoed command and the
    // error message. The cast is needed because GetStyle is not const.
    const auto colours = [&] {
        std::vector<wxColour> found;
        for (const char* start : {"Type /help for help", "> /nosuch", "Unknown"}) {
            wxTextAttr style;
            const_cast<CommandLineTranscript&>(text).GetStyle(text.GetValue().find(start), style);
            found.push_back(style.GetTextColour());
        }
        return found;
    };
    const auto before = colours();
    EXPECT_NE(before[1], before[2]);
    Choose(CommandId::ViewZoomIn);
    // Zooming changes the font, which must not reset the colours of lines already printed.
    EXPECT_EQ(colours(), before);

    for (int i = 0; i < 40; ++i)
        session.Print(LineKind::Info, "line");
    EXPECT_TRUE(WaitUntil([&] { return HeightBelowView(text) == 0; }));
    Type("one");
    Press(WXK_RETURN, wxMOD_SHIFT);
    // The second line makes the prompt taller and the transcript shorter, and its last line must
    // stay in view.
    EXPECT_TRUE(WaitUntil([&] { return HeightBelowView(text) == 0; })) << HeightBelowView(text);

    // The list of snippets leaves less room for each line.
    const wxString line = "words that wrap " + wxString('x', 30) + " and go on\n";
    wxString lines;
    for (int i = 0; i < 3000; ++i)
        lines += line;
    session.Print(LineKind::Info, lines);
    EXPECT_TRUE(WaitUntil([&] { return HeightBelowView(text) == 0; }));
    const auto toggle = [&] {
        const auto isToggle = [](const wxButton& button) {
            return button.GetToolTipText().StartsWith("Show or hide saved");
        };
        // As on a busy machine: timers run, and the lines have to wait.
        wxTimer busy;
        // 15 turns of 20 ms keep the event loop busy for about 300 ms, well within the 800 ms
        // waited below.
        int turns = 15;
        busy.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
            wxMilliSleep(20);
            if (--turns == 0) busy.Stop();
        });
        busy.Start(1);
        wxCommandEvent click(wxEVT_BUTTON);
        Find<wxButton>(panel->GetChildren(), isToggle)->ProcessWindowEvent(click);
        Wait(800);
        // At the end of wrapped lines the toolkit sometimes counts an empty one too many.
        EXPECT_TRUE(WaitUntil([&] { return HeightBelowView(text) <= text.GetCharHeight(); }))
            << HeightBelowView(text);
    };
    // One call shows the list and the other hides it, so the lines are wrapped anew for a smaller
    // and for a larger width.
    toggle();
    toggle();
}

TEST_P(FrameCommandLine, ALongAnswerGoesAtOnce) {
    CommandLineSession& session = *frame->GetCommandLineSession();
    const wxString line = wxString('x', 99) + "\n";
    wxString answer;
    for (int i = 0; i < 9000; ++i)
        answer += line;
    // Each answer has 9000 lines of 100 characters, 900,000 in all, so a single one is above the
    // limit checked below. Old text must go while the last line stays.
    for (int i = 0; i < 3; ++i)
        session.Print(LineKind::Reply, answer);
    session.Print(LineKind::Info, "last");
    EXPECT_LE(Transcript().size(), 400'000u);
    EXPECT_TRUE(Transcript().ends_with("last\n"));
}

TEST_P(FrameCommandLine, TheTabKeyStaysInThePane) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    prompt->FocusInput();
    Settle();
    for (int i = 0; i < 12; ++i) {
        Press(WXK_TAB);
        EXPECT_TRUE(panel->IsDescendant(wxWindow::FindFocus()));
    }
    // No Tab may have been typed into the script on the way round.
    EXPECT_EQ(editor->control->GetLength(), 0);
}

TEST_P(FrameCommandLine, TabKeepsWhatIsTyped) {
    Type("targ norn");
    Press(WXK_TAB);
    Type(" kill targ");
    // Tab found nothing to complete, so it adds no character and keeps the focus. With completion
    // switched off it moves the focus on, as in other fields.
    EXPECT_EQ(Prompt(), "targ norn kill targ");
    EXPECT_TRUE(prompt->HasFocus());
    preferences.tabCompletion = false;
    Press(WXK_TAB);
    EXPECT_FALSE(prompt->HasFocus());
}

TEST_P(FrameCommandLine, KeysOfAShellHarmNeitherDocumentNorCommand) {
    const char* code = "inst\ndoif 1 eq 1\nslow\nendi\n";
    frame->NewCaosScript("first", true);
    CaosEditorPanel* editor = frame->NewCaosScriptWithText("second", code, -1, -1, -1, -1, true);
    prompt->FocusInput();
    Settle();
    Type("outv 1");
    Press(WXK_RETURN);
    Type("outv two");
    // In the script or the main window these keys could change the text or close a document. With
    // the focus in the prompt both scripts must stay open and unchanged, and the command too.
    for (const int key : {'R', 'W', 'W', 'D', 'L', 'T'})
        Press(key, wxMOD_CONTROL);
    EXPECT_EQ(frame->GetCaosEditorCount(), 2);
    EXPECT_EQ(editor->control->GetText(), code);
    EXPECT_EQ(Prompt(), "outv two");
    Press(WXK_BACK, wxMOD_ALT);
    EXPECT_EQ(Prompt(), "outv ");

    editor->control->SetFocus();
    // The counter-check: with the focus in the script, Ctrl+R does change its text.
    Press('R', wxMOD_CONTROL);
    EXPECT_NE(editor->control->GetText(), code);
}

TEST_P(FrameCommandLine, AnInjectionLeavesTheKeyboardThere) {
    const FakeEngine engine;
    for (const char* code : {"inst\n", "doif 1 eq 1\n"}) { // the second one has a mistake
        const CaosEditorPanel* editor = frame->NewCaosScriptWithText("ball", code, -1, -1, -1, -1, true);
        Settle(); // it takes the keyboard
        prompt->FocusInput();
        Settle();
        // Injects the script while the prompt has the focus. What is typed next must land in the
        // prompt, whether the injection works or stops at the mistake.
        Press(WXK_F9);
        Type("outv 1");
        EXPECT_EQ(Prompt(), "outv 1");
        EXPECT_EQ(editor->control->GetText(), code);
        prompt->ClearPrompt();
    }
}

TEST_P(FrameCommandLine, ItsButtonsGiveTheKeyboardBack) {
    const auto press = [this](const wxString& label) {
        auto* button = Find<wxButton>(panel->GetChildren(), [&](const wxButton& each) {
            return each.IsEnabled() && each.GetLabel() == label; // the empty prompt has a grey "Clear"
        });
        // A real click would move the focus to the button, but the event sent below does not, so
        // it is moved by hand.
        button->SetFocus();
        wxCommandEvent click(wxEVT_BUTTON);
        button->ProcessWindowEvent(click);
        Settle();
    };
    // The label of the toggle changes with each press, so finding the next one also shows that the
    // last press worked.
    for (const char* label : {"Clear", "«", "»", "«"}) {
        press(wxString::FromUTF8(label));
        EXPECT_TRUE(prompt->HasFocus()) << label;
    }
    press("Manage...");
    EXPECT_FALSE(frame->IsActive());
    wxGetTopLevelParent(wxWindow::FindFocus())->Close();
    EXPECT_TRUE(WaitUntil([this] { return prompt->HasFocus(); }));
}

TEST_P(FrameCommandLine, StaysReadyWhileItShowsWhatIsUnderThePointer) {
    FakeEngine engine;
    engine.Answer("targ hots outv fmly outs \" \" outv gnus outs \" \" outv spcs", "2 15 1000");
    const auto isShown = [](const wxWindow& window) { return window.IsShown(); };
    const auto found = [&] { return Find<FindReferencesFrame>(wxTopLevelWindows, isShown); };
    // In the second round the window exists already, behind the main window. Neither opening it
    // nor bringing it back may take the keyboard from the prompt.
    for (const char* name : {"first", "again"}) {
        Type("/id");
        Press(WXK_RETURN);
        ASSERT_TRUE(WaitUntil(found)) << Transcript();
        Wait(300);
        EXPECT_EQ(CommandLinePanel::WithPrompt(wxWindow::FindFocus()), panel); // menus and shortcuts ask so
        Type(name);
        EXPECT_EQ(Prompt(), name);
        prompt->ClearPrompt();
        frame->Raise(); // covers it
        Settle();
    }
    found()->Iconize();
    Settle();
    // Must restore the minimised window and still leave the keyboard in the prompt.
    frame->ShowFindReferencesWindow(2, 15, 1000, FindReferencesTab::Scripts);
    EXPECT_TRUE(WaitUntil([&] { return !found()->IsIconized(); }));
    Wait(400);
    EXPECT_TRUE(frame->IsActive());
    EXPECT_TRUE(prompt->HasFocus());
    // The window may not take the keyboard when it is shown, but it must still accept it when
    // raised on purpose.
    found()->Raise();
    EXPECT_TRUE(WaitUntil([&] { return found()->IsActive(); }));
}

TEST_P(FrameCommandLine, TheLargeEditorAsksBeforeItDropsWhatWasTyped) {
    CommandLineEditDialog dialog(prompt, frame->GetSyntax(), prompt->lexer, "outv 1 outv 2");
    auto* text = Find<CodeField>(dialog.GetChildren(), [](const auto&) { return true; });
    const auto open = [&](const char* code) {
        dialog.Show();
        Settle();
        text->SetCode(code);
    };
    // Differs from the text given to the dialog in a line break alone, so Escape closes it without
    // a question.
    open("outv 1\noutv 2"); // only laid out
    Press(WXK_ESCAPE);
    EXPECT_FALSE(dialog.IsShown());

    open("outv 1 outv 3");
    // The answers are used in order: No to the first Escape and No to Close() keep the dialog
    // open, and Yes to the last Escape lets it go.
    ModalAnswers answers{wxID_NO, wxID_NO, wxID_YES};
    Press(WXK_ESCAPE);
    dialog.Close();
    EXPECT_TRUE(dialog.IsShown());
    Press(WXK_ESCAPE);
    EXPECT_FALSE(dialog.IsShown());
}

TEST_P(FrameCommandLine, NeedsNoMouse) {
    SaveSnippet("ject", "targ norn chem %1 %2");
    // The snippet went straight into the store, so the session has to announce the change before
    // the list can show it.
    frame->GetCommandLineSession()->TellStoreChanged();
    // Presses the key until the focus is where it should be, at most 30 times, so that a target
    // out of reach fails the test instead of hanging it. The focus may be null, which the
    // conditions have to allow for.
    const auto pressUntil = [this](int key, const auto& isReached) {
        for (int i = 0; i < 30 && !isReached(wxWindow::FindFocus()); ++i)
            Press(key);
    };
    pressUntil(WXK_TAB,
               [](wxWindow* focus) { return focus && focus->GetLabel() == wxString::FromUTF8("«"); });
    Press(WXK_SPACE); // shows the list of snippets
    pressUntil(WXK_TAB, [](wxWindow* focus) { return dynamic_cast<wxListBox*>(focus); });
    pressUntil(WXK_DOWN, [](wxWindow* focus) { // other tests have saved snippets, too
        const auto* list = dynamic_cast<wxListBox*>(focus);
        // Also stops when the focus leaves the list, since further presses would go to another
        // control.
        return !list || list->GetStringSelection() == "/ject";
    });
    Press(WXK_RETURN);
    EXPECT_EQ(Prompt(), "/ject %1 %2");
    EXPECT_EQ(Selected(), "%1");
}
