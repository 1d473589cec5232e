/*
 * Drives the command reference, the decode tables, the bitfield calculator, the anim string
 * dialog, the guides and the about box through the main window's menu commands and checks what
 * they show. A fixture opens a window by its command and reaches the controls in it by type, so
 * the tests search, click links and read pages much as a user would. Much of it is about which
 * game a window is for: that of the text in front, of the command line or of the user's own
 * choice. Windows are kept between openings, so references to them stay in use after a close.
 * Simulated keys and mouse input go to whatever has the focus, which is why these tests wait or
 * settle between steps.
 */
#include <wx/checkbox.h>
#include <wx/clipbrd.h>
#include <wx/html/htmlwin.h>
#include <wx/listbox.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/spinctrl.h>
#include <wx/textctrl.h>
#include <wx/uiaction.h>

#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "reference/AnimStringDialog.h"
#include "reference/BitfieldCalculatorDialog.h"
#include "reference/DecodeTablesFrame.h"
#include "reference/ReferenceFrame.h"
#include "support/DesktopStub.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/Clipboard.h"

namespace {

class FrameReference : public MainWindowTest {
protected:
    // The first of its kind in the main window or in another window; none when there is none.
    template <typename Window>
    Window* The(wxWindow* parent = nullptr) {
        // The predicate accepts every candidate, so the type alone decides. The search starts at
        // the children, hence a parent is not its own match. The helpers below use the result
        // without a check and need a window that has such a control.
        return Find<Window>((parent ? parent : frame)->GetChildren(), [](const Window&) { return true; });
    }
    template <typename Window>
    Window& Open(int command) {
        Choose(command);
        Window* window = The<Window>();
        // An ASSERT macro returns without a value and cannot stand in a function with a result, so
        // a missing window is reported by EXPECT.
        EXPECT_TRUE(window && window->IsShown());
        return *window;
    }

    wxString Chosen(wxWindow& window) { return The<wxListBox>(&window)->GetStringSelection(); }
    wxString PageText(wxWindow& window) { return The<wxHtmlWindow>(&window)->ToText(); }
    // SetValue sends a text event as typing does, which lets the window react to the search;
    // ChangeValue would stay silent.
    void Search(wxWindow& window, const wxString& text) { The<wxTextCtrl>(&window)->SetValue(text); }
    // Hands the link event straight to the page's handlers, so no such link has to be on the page
    // and the mouse is not needed.
    void Click(wxWindow& window, const wxString& address) {
        auto* page = The<wxHtmlWindow>(&window);
        wxHtmlLinkEvent event(page->GetId(), wxHtmlLinkInfo(address));
        page->ProcessWindowEvent(event);
    }
};

} // namespace

TEST_F(FrameReference, ACommandIsLookedUpInTheGameOfTheScript) {
    Choose(CommandId::FileGameC3DS);
    auto& window = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    window.SetGame(GameVersion::C1);
    Search(window, "targ");
    EXPECT_EQ(Chosen(window), "targ");

    // The window is on C1 with another search in it. A lookup from the script has to bring back
    // the script's game and select the command, whatever the case of its letters.
    EXPECT_EQ(frame->ShowReferenceWindow("NEW: SIMP"), &window);
    EXPECT_EQ(window.Game(), GameVersion::C3);
    EXPECT_EQ(Chosen(window), "new: simp");
    EXPECT_TRUE(PageText(window).StartsWith("NEW: SIMP (command)")) << PageText(window);

    Click(window, "cmd:targ");
    EXPECT_EQ(Chosen(window), "targ");
    const DesktopStub desktop;
    // The file address must not reach the desktop. Both clicks come before the one check, so the
    // expected text, a single line with the web address, also proves that nothing else was opened.
    Click(window, "file:///bin/sh");
    Click(window, "https://example.org/a");
    EXPECT_EQ(desktop.WaitForOpened(), "https://example.org/a\n");
}

// Closing hides the window and keeps it, so the same object comes back with its search. The second
// half separates a game that is merely reported again from one that really changes.
TEST_F(FrameReference, AClosedWindowOpensAsItWasAndFollowsOnlyTheProgramsGame) {
    Choose(CommandId::FileGameC2);
    auto& window = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    Search(window, "stim w");
    window.Close();
    EXPECT_FALSE(window.IsShown());
    EXPECT_EQ(&Open<ReferenceFrame>(CommandId::HelpCaosReference), &window);
    EXPECT_EQ(Chosen(window), "stim writ");
    // The old search comes back selected, so that typing replaces it. The selection may arrive
    // after the window is shown, hence the wait.
    EXPECT_TRUE(WaitUntil([&] { return The<wxTextCtrl>(&window)->GetStringSelection() == "stim w"; }));

    window.SetGame(GameVersion::C1);
    // The program is on C2 already, so this report changes nothing and the user's C1 stays. The
    // change to C3 below does move the window.
    frame->OnGameVersionChanged(GameVersion::C2); // as a connection does
    EXPECT_EQ(window.Game(), GameVersion::C1);
    frame->SetGameVersion(GameVersion::C3);
    EXPECT_EQ(window.Game(), GameVersion::C3);
}

// Windows that are open follow the front document from C3 to C2, and windows opened afterwards
// start with C2. The selected command is kept across the change, while its page is that of the new
// game.
TEST_F(FrameReference, TheWindowsAreForTheGameOfTheTextInFront) {
    frame->ChooseGame(GameVersion::C3);
    frame->NewCaosScript("", true);
    auto& reference = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    The<wxListBox>(&reference)->SetStringSelection("targ");
    auto& calculator = Open<BitfieldCalculatorDialog>(CommandId::ToolsBitfieldCalc);
    const auto gameOf = [&](wxWindow& dialog) { return The<wxStaticText>(&dialog)->GetLabelText(); };
    frame->NewCobEditor("")->NewDocument(CobGame::Creatures2);
    Settle();
    EXPECT_EQ(reference.Game(), GameVersion::C2);
    EXPECT_EQ(Chosen(reference), "targ");
    EXPECT_TRUE(PageText(reference).StartsWith("TARG")) << PageText(reference);
    EXPECT_EQ(gameOf(calculator), "Creatures 2");
    EXPECT_EQ(Open<DecodeTablesFrame>(CommandId::HelpDecodeTables).Game(), GameVersion::C2);
    EXPECT_EQ(gameOf(Open<AnimStringDialog>(CommandId::ToolsAnimString)), "Creatures 2");

    reference.SetGame(GameVersion::C1); // the user does
    // Another document of the same game and a connection to C3 both leave the user's C1 in place,
    // since the game of the text in front is still C2. Going to the C3 script changes that game,
    // and then the window follows.
    frame->NewCobEditor("")->NewDocument(CobGame::Creatures2);
    frame->OnGameVersionChanged(GameVersion::C3);
    Settle();
    EXPECT_EQ(reference.Game(), GameVersion::C1);
    frame->ActivateDocument(0);
    EXPECT_EQ(reference.Game(), GameVersion::C3);
}

TEST_F(FrameReference, ALookAtATabOfAnotherGameLosesNothing) {
    frame->ChooseGame(GameVersion::C3);
    frame->NewCaosScript("", true);
    auto& reference = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    reference.ShowCommand(GameVersion::C3, "stim writ");
    auto& calculator = Open<BitfieldCalculatorDialog>(CommandId::ToolsBitfieldCalc);
    The<wxTextCtrl>(&calculator)->SetValue("5");
    auto& generator = Open<AnimStringDialog>(CommandId::ToolsAnimString);
    The<wxSpinCtrl>(&generator)->SetValue(57);

    frame->NewCobEditor("")->NewDocument(CobGame::Creatures2);
    Settle();
    // Under C2 both dialogs show their starting values, 0 and 9. The entries made for C3 must be
    // kept somewhere meanwhile, as the way back to the script expects them again.
    EXPECT_EQ(The<wxTextCtrl>(&calculator)->GetValue(), "0");
    EXPECT_EQ(The<wxSpinCtrl>(&generator)->GetValue(), 9);
    frame->ActivateDocument(0);
    EXPECT_EQ(The<wxTextCtrl>(&calculator)->GetValue(), "5");
    // 5 is 4 + 1, so the first check box is set again along with the number.
    EXPECT_TRUE(The<wxCheckBox>(The<wxPanel>(&calculator))->GetValue());
    EXPECT_EQ(The<wxSpinCtrl>(&generator)->GetValue(), 57);
    EXPECT_EQ(Chosen(reference), "stim writ");
}

// The focus decides. With the prompt focused the reference turns to C3, the game that gets the
// commands, and with the cob editor focused to C2, although the same document is in front
// throughout.
TEST_F(FrameReference, InTheCommandLineItIsForTheGameThatGetsTheCommands) {
    frame->ChooseGame(GameVersion::C3);
    frame->NewCobEditor("")->NewDocument(CobGame::Creatures2);
    auto& reference = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    EXPECT_EQ(reference.Game(), GameVersion::C2);
    frame->ShowCommandLine();
    frame->GetCommandLinePanel()->GetPrompt().SetFocus();
    Choose(CommandId::HelpCaosReference);
    EXPECT_EQ(reference.Game(), GameVersion::C3);
    frame->GetActiveCobEditor()->SetFocus();
    Choose(CommandId::HelpCaosReference);
    EXPECT_EQ(reference.Game(), GameVersion::C2);
}

TEST_F(FrameReference, TheTabKeyLeadsFromTheSearchToItsResults) {
    auto& window = Open<DecodeTablesFrame>(CommandId::HelpDecodeTables);
    Search(window, "c");
    const wxString first = Chosen(window);
    wxUIActionSimulator simulator;
    // Tab has to move the focus from the search to the list before Down can choose the next
    // result. Settling after each key lets the focus change take effect first.
    for (const int key : {WXK_TAB, WXK_DOWN}) {
        simulator.Char(key);
        Settle();
    }
    EXPECT_NE(Chosen(window), first);
}

TEST_F(FrameReference, AValueFromAScriptIsMarkedAndInView) {
    Choose(CommandId::FileGameC3DS);
    auto& window = Open<DecodeTablesFrame>(CommandId::HelpDecodeTables);
    // Leaves a filter in place, which the request from the script has to override to select its
    // table.
    Search(window, "ATTR");
    frame->ShowDecodeTable({DecodeTableKind::NameList, 0}, 200);
    EXPECT_EQ(Chosen(window), "Chemical");
    auto* page = The<wxHtmlWindow>(&window);
    EXPECT_TRUE(WaitUntil([&] { return page->GetViewStart().y > 0; }));
    const wxString anchor = "value";
    const auto isMarked = [&] {
        return page->GetInternalRepresentation()->Find(wxHTML_COND_ISANCHOR, &anchor) != nullptr;
    };
    // A new theme and a new connection both may rebuild the page, and the mark on the value has to
    // survive them. A search by the user ends it and begins at the top.
    preferences.theme = 1;
    frame->ApplyPreferences();
    frame->OnGameVersionChanged(GameVersion::C3);
    EXPECT_TRUE(isMarked());
    Search(window, "chem");
    EXPECT_FALSE(isMarked());
    EXPECT_EQ(page->GetViewStart().y, 0);
    Search(window, "no such table");
    // With no result the page is empty, but it still has to wear the dark background of the theme
    // set above.
    EXPECT_EQ(page->GetBackgroundColour(), wxColour("#1E1E1E"));

    frame->ShowDecodeTable({DecodeTableKind::NameList, 99}, 1);
    EXPECT_EQ(Chosen(window), "Agent Category");
}

TEST_F(FrameReference, AnotherPageBeginsAtItsTopAndTheSameOneKeepsItsPlace) {
    Choose(CommandId::FileGameC3DS);
    auto& window = Open<DecodeTablesFrame>(CommandId::HelpDecodeTables);
    auto* page = The<wxHtmlWindow>(&window);
    // The spaces around the word and the case of its letters must not matter to the search.
    Search(window, " chemical "); // as it was copied from a page
    ASSERT_EQ(Chosen(window), "Chemical");
    page->Scroll(0, 20);
    // The page is drawn again with the same table, so the place at 20 has to be restored. The
    // search below brings a different table, which starts at 0.
    window.ApplyTheme(CurrentThemeColors());
    Settle();
    EXPECT_EQ(page->GetViewStart().y, 20);
    Search(window, "stimulus");
    Settle();
    EXPECT_EQ(page->GetViewStart().y, 0);
}

TEST_F(FrameReference, WhatIsCopiedAfterTextWasMarkedReachesTheClipboard) {
    auto& window = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    CopyToClipboard("before");
    wxUIActionSimulator user;
    user.MouseMove(The<wxHtmlWindow>(&window)->ClientToScreen(wxPoint(20, 20)));
    Settle();
    user.MouseDblClick();
    Settle();
    ASSERT_NE(The<wxHtmlWindow>(&window)->SelectionToText(), "");
    CopyToClipboard("after");
    // X11 has a primary selection for marked text beside the clipboard. Reading from the clipboard
    // proper shows where the copy went: had "after" landed in the primary selection, "before"
    // would still be found here.
    wxTheClipboard->UsePrimarySelection(false);
    EXPECT_EQ(ReadClipboardText(), "after");

    // Marking more text, a word and then a line, must not replace what was copied. The clipboard
    // object is not switched back by hand this time.
    user.MouseMove(The<wxHtmlWindow>(&window)->ClientToScreen(wxPoint(40, 20)));
    user.MouseDblClick();
    user.MouseClick(); // marks the line
    Settle();
    EXPECT_EQ(ReadClipboardText(), "after");
}

TEST_F(FrameReference, ACopiedTableKeepsItsRows) {
    auto& window = Open<DecodeTablesFrame>(CommandId::HelpDecodeTables);
    Search(window, "bhvr");
    auto* page = The<wxHtmlWindow>(&window);
    page->SelectAll();
    // Gives the focus to the page itself and not to a child, so that the simulated Ctrl+C arrives
    // there.
    page->SetFocusIgnoringChildren();
    wxUIActionSimulator().Char('C', wxMOD_CONTROL);
    Settle(); // the toolkit copies, too, when the key goes up
    EXPECT_TRUE(ReadClipboardText().Contains("\n8\tCan Hit\tCreature can hit\n16\tCan Eat\t"));
}

TEST_F(FrameReference, AConnectionLeavesTheCalculatorAlone) {
    Choose(CommandId::FileGameC2);
    auto& dialog = Open<BitfieldCalculatorDialog>(CommandId::ToolsBitfieldCalc);
    Open<wxDialog>(CommandId::ToolsAnimString);
    Search(dialog, "5");
    // The same game is reported again, so the 5 stays. Only the real change to C1 below sets the
    // value back to 0.
    frame->OnGameVersionChanged(GameVersion::C2);
    EXPECT_EQ(The<wxTextCtrl>(&dialog)->GetValue(), "5");
    frame->SetGameVersion(GameVersion::C1);
    EXPECT_EQ(The<wxTextCtrl>(&dialog)->GetValue(), "0");
}

TEST_F(FrameReference, TheCalculatorShowsAllFlagsAndThenKeepsTheUsersSize) {
    // The key goes to the active window, so the callers first wait until theirs is active.
    const auto closeByKey = [&](const wxWindow& window) {
        wxUIActionSimulator().Char('W', wxMOD_CONTROL);
        EXPECT_TRUE(WaitUntil([&] { return !window.IsShown(); }));
    };
    const auto open = [&]() -> BitfieldCalculatorDialog& {
        auto& dialog = Open<BitfieldCalculatorDialog>(CommandId::ToolsBitfieldCalc);
        EXPECT_TRUE(WaitUntil([&] { return dialog.IsActive(); }));
        Settle();
        return dialog;
    };
    const auto fits = [](wxWindow& dialog) {
        return dialog.GetClientSize() == dialog.GetSizer()->ComputeFittingClientSize(&dialog);
    };
    // After another window the toolkit believes that it knows the border.
    auto& other = Open<ReferenceFrame>(CommandId::HelpCaosReference);
    ASSERT_TRUE(WaitUntil([&] { return other.IsActive(); }));
    closeByKey(other);

    auto& dialog = open();
    EXPECT_TRUE(fits(dialog));
    // Differs from the fitting size in both directions, so a dialog that fits itself again on
    // opening would be noticed.
    const wxSize chosen = dialog.GetClientSize() + wxSize(40, 30);
    dialog.SetClientSize(chosen);
    Settle();
    // Two rounds show an error that adds up, such as a border counted anew at each opening.
    for (int times = 0; times < 2; ++times) {
        closeByKey(dialog);
        open();
        EXPECT_EQ(dialog.GetClientSize(), chosen);
    }
    frame->SetGameVersion(GameVersion::C1);
    Settle();
    EXPECT_TRUE(fits(dialog)) << "with the flags of another game";
}

TEST_F(FrameReference, GuidesComeFromTheProgramOrFromTheEngine) {
    const DesktopStub desktop;
    const auto openedGuide = [&] {
        const std::string opened = desktop.WaitForOpened();
        if (!opened.starts_with("file:///")) return opened;
        return TestFolder().Read(opened.substr(7, opened.size() - 8));
    };
    Choose(CommandId::FileGameC2);
    Choose(CommandId::HelpCategoricalGuide);
    EXPECT_TRUE(openedGuide().starts_with("<html><head>\n<style"));

    FakeEngine engine;
    Choose(CommandId::FileGameC3DS);
    // The byte E9 followed by "<" is not valid UTF-8, so the guide compares equal only if it is
    // written byte for byte.
    engine.Answer("dbg: html 0", "\n<html>\xE9</html>");
    Choose(CommandId::HelpAlphabeticalGuide);
    EXPECT_EQ(openedGuide(), "\n<html>\xE9</html>");
    // An error text and an empty reply both count as failure: a message is printed and, as checked
    // after the loop, nothing is opened.
    for (const char* reply : {"Invalid command", ""}) {
        Choose(CommandId::FileGameC3DS);
        engine.Answer("dbg: html 1", reply);
        Choose(CommandId::HelpCategoricalGuide);
        EXPECT_TRUE(wxString(ErrorOutput()).EndsWith("Failed to retrieve categorical guide from game."));
    }
    EXPECT_EQ(desktop.WaitForOpened(), "");

    // That of the text in front, while the window stays with its game.
    frame->NewCaosScript("", true);
    frame->SetGameVersion(GameVersion::C2);
    Choose(CommandId::HelpAlphabeticalGuide);
    // The engine's answer from further up serves again, which shows that the request went to the
    // engine although the main window is set to C2.
    EXPECT_EQ(openedGuide(), "\n<html>\xE9</html>");
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
}

TEST_F(FrameReference, AboutTellsTheVersion) {
    // Has to exist before the command, since it answers the modal dialog that would otherwise wait
    // for a user.
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::HelpAbout);
    EXPECT_TRUE(answers.messages.at(0).StartsWith("Naro DOVO Diro\n\nVersion ")) << answers.messages[0];
}
