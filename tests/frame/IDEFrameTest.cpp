/*
 * Works the main window as a user does, with simulated mouse, keys and menu commands, and checks
 * its tabs, panes, keyboard focus, saved layout and game connection. The helpers of the fixture
 * turn an editor into a point on the screen and a pane into the event of its title button. Input
 * goes to whatever lies at that point, so the tests let the window settle before they aim and
 * before they look. Where a test starts the window again, it waits until the old frame is gone,
 * and the preferences carry the state over to the new one.
 */
#include <gtest/gtest.h>

#include <wx/aui/auibook.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentNodes.h"
#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/CobNodes.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "reference/ReferenceFrame.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "window/DocumentTree.h"
#include "window/ToolPanel.h"

namespace {

class FrameIDEFrame : public MainWindowTest {
protected:
    // Gives a point on the screen at half the height of the editor's tab, counted leftwards from
    // its right edge; a negative number lies beyond that edge. The tab is looked up anew in each
    // call, because splitting, dragging and scrolling move it. The editor must be a direct child
    // of the notebook.
    wxPoint OnTab(CaosEditorPanel& editor, int fromRight) {
        auto* notebook = dynamic_cast<wxAuiNotebook*>(editor.GetParent());
        wxAuiTabCtrl* tabs = nullptr;
        int tab = -1;
        notebook->FindTab(&editor, &tabs, &tab);
        const wxRect place = tabs->GetPage(tab).rect;
        return tabs->ClientToScreen(wxPoint(place.GetRight() - fromRight, place.y + place.height / 2));
    }

    void ClickCloseButton(CaosEditorPanel& editor) {
        wxUIActionSimulator mouse;
        // The close button lies about 14 pixels inside the right edge. The pointer rests there
        // first, so the tab bar has seen it before the click.
        mouse.MouseMove(OnTab(editor, 14));
        Settle();
        mouse.MouseClick();
        Settle();
    }

    // Hands the manager the event that a click on the pane's title button would cause, so no test
    // has to know where the button is drawn. It is handled before the call returns.
    void PressPaneButton(const wxString& name, int button) {
        wxAuiManager* panes = wxAuiManager::GetManager(frame);
        wxAuiManagerEvent press(wxEVT_AUI_PANE_BUTTON);
        press.SetManager(panes);
        press.SetPane(&panes->GetPane(name));
        press.SetButton(button);
        panes->ProcessEvent(press);
    }

    void ClosePane(const wxString& name) {
        PressPaneButton(name, wxAUI_BUTTON_CLOSE);
        Settle();
    }

    // Types into the menu of a tab once it is open.
    void ChooseFromTabMenu(CaosEditorPanel& editor, std::initializer_list<int> keys) {
        // An open menu runs its own event loop and can hold up the click that opened it, so the
        // keys come from a timer, one every 200 ms. The keys must hold at least one entry, as the
        // first tick reads before it tests for the end.
        wxUIActionSimulator user;
        wxTimer typist;
        auto next = keys.begin();
        typist.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
            user.Char(*next);
            if (++next == keys.end()) typist.Stop();
        });
        // 30 pixels from the edge is on the tab but clear of its close button.
        user.MouseMove(OnTab(editor, 30));
        Settle();
        frame->Bind(wxEVT_MENU_OPEN, [&](wxMenuEvent&) { typist.Start(200); });
        user.MouseClick(wxMOUSE_BTN_RIGHT);
        WaitUntil([&] { return next == keys.end(); });
        Settle();
    }
};

} // namespace

TEST_F(FrameIDEFrame, TheSelectedTabIsInView) {
    // The names have 6 to 10 letters: i = 4 gives 10, and i = 5 starts again at 6. So the tabs
    // differ in width, and twelve of them are too many to be in view together.
    for (int i = 0; i < 12; ++i)
        frame->NewCaosScript(wxString('m', 6 + i % 5), true);
    // Goes from the last tab to the first, to the middle and back to the end, so the bar has to
    // scroll both ways.
    for (const int document : {11, 0, 6, 11}) {
        frame->ActivateDocument(document);
        Settle();
        CaosEditorPanel& editor = *frame->GetActiveCaosEditor();
        for (wxWindow* tabs : editor.GetParent()->GetChildren())
            tabs->Refresh(); // they move when they are painted again
        Settle();
        const int arrow = 16;
        // The point lies 16 pixels to the right of the tab, so the tab must be in view with room
        // for the scroll arrow beside it.
        EXPECT_TRUE(frame->GetRect().Contains(OnTab(editor, -arrow))) << document;
    }
}

TEST_F(FrameIDEFrame, NextTabFollowsTheOrderOfDraggedTabs) {
    CaosEditorPanel* editors[3];
    for (CaosEditorPanel*& editor : editors)
        editor = frame->NewCaosScript("", true);
    wxUIActionSimulator mouse;
    mouse.MouseMove(OnTab(*editors[2], 40));
    Settle();
    mouse.MouseDown();
    // Moves leftwards across the first tab. Its place is asked for each time, since the tabs can
    // change places during the drag.
    for (const int fromRight : {30, 50, 60}) {
        mouse.MouseMove(OnTab(*editors[0], fromRight));
        Settle();
    }
    mouse.MouseUp();
    Settle();
    ASSERT_LT(OnTab(*editors[2], 0).x, OnTab(*editors[0], 0).x);
    // The tabs now stand in the order 2, 0, 1 with 2 active, so the command leads to 0, then 1,
    // then round to 2.
    for (const int next : {0, 1, 2}) {
        Choose(CommandId::WindowNext);
        EXPECT_EQ(frame->GetActiveCaosEditor(), editors[next]);
    }
}

TEST_F(FrameIDEFrame, TabsCloseByTheirButton) {
    CaosEditorPanel* first = frame->NewCaosScript("", true);
    CaosEditorPanel* second = frame->NewCaosScript("", true);
    Modify(*first);
    {
        ModalAnswers answers{wxID_CANCEL};
        ClickCloseButton(*first);
    }
    // Cancel keeps the changed document, whose title bears the dot.
    EXPECT_EQ(OpenTitles(), "• Untitled 1;Untitled 2;");
    // This one is unchanged, so it has to close without a question; no answer is prepared for one.
    ClickCloseButton(*second);
    EXPECT_EQ(OpenTitles(), "• Untitled 1;");
    ModalAnswers answers{wxID_NO};
    ClickCloseButton(*first);
    EXPECT_EQ(OpenTitles(), "");
    EXPECT_EQ(Status(OriginField) + Status(CaretField), "");
}

TEST_F(FrameIDEFrame, NoTabClosesWhereATabOutOfViewHadItsButton) {
    for (int i = 0; i < 12; ++i)
        frame->NewCaosScript(wxString('m', 6 + i % 5), true);
    for (int document = 11; document >= 0; --document) {
        frame->ActivateDocument(document);
        Settle();
        auto* notebook = dynamic_cast<wxAuiNotebook*>(frame->GetActiveCaosEditor()->GetParent());
        wxAuiTabCtrl* tabs = nullptr;
        int tab = -1;
        notebook->FindTab(frame->GetActiveCaosEditor(), &tabs, &tab);
        const int middle = tabs->GetSize().y / 2;
        // Tries each pixel along the bar. Where the toolkit finds a close button, the tab at that
        // point must end less than 24 pixels further right. A button area left behind by a tab
        // that has scrolled away would lie elsewhere on a tab, and a click meant to choose that
        // tab would close one.
        for (int x = 0; x < tabs->GetSize().x; ++x) {
            wxAuiTabContainerButton* button = nullptr;
            wxWindow* page = nullptr;
            if (!tabs->ButtonHitTest(x, middle, &button) || button->id != wxAUI_BUTTON_CLOSE) continue;
            ASSERT_TRUE(tabs->TabHitTest(x, middle, &page));
            ASSERT_LT(tabs->GetPage(tabs->GetIdxFromWindow(page)).rect.GetRight() - x, 24) << document;
        }
    }
}

TEST_F(FrameIDEFrame, ClosingLeadsBackToTheDocumentThatWasUsedBefore) {
    std::vector<CaosEditorPanel*> editors;
    for (int i = 0; i < 5; ++i)
        editors.push_back(frame->NewCaosScript("", true));
    auto* notebook = dynamic_cast<wxAuiNotebook*>(editors[0]->GetParent());
    // The first turn has a single group of tabs; the second moves document 2 into a group of its
    // own.
    for (const int split : {-1, 2}) {
        if (split >= 0) notebook->Split(split, wxRIGHT);
        // Together with the two new scripts the order of use is 2, 0, lookedUp[0], lookedUp[1].
        // Each closing takes off the last one, which leads to lookedUp[0] and then to editors[0],
        // and passes over the script that was opened in the background although it is the newest.
        frame->ActivateDocument(2);
        frame->ActivateDocument(0);
        CaosEditorPanel* const lookedUp[] = {frame->NewCaosScript("", true), frame->NewCaosScript("", true)};
        frame->NewCaosScript("", false); // nobody has seen it yet
        Choose(CommandId::FileClose);
        EXPECT_EQ(frame->GetActiveCaosEditor(), lookedUp[0]) << split;
        Choose(CommandId::FileClose);
        EXPECT_EQ(frame->GetActiveCaosEditor(), editors[0]) << split;
        // Closes tab 4 in the first turn and tab 2, in the other group, in the second. Neither is
        // active, so document and keyboard must stay where they are.
        ClickCloseButton(*editors[split < 0 ? 4 : 2]); // of another tab
        EXPECT_EQ(frame->GetActiveCaosEditor(), editors[0]) << split;
        Settle();
        EXPECT_TRUE(editors[0]->control->HasFocus()) << split;
    }
}

TEST_F(FrameIDEFrame, EachGroupOfTabsShowsItsLastUsedDocument) {
    std::vector<CaosEditorPanel*> editors;
    for (int i = 0; i < 4; ++i)
        editors.push_back(frame->NewCaosScript("", true));
    // Document 1 goes to the right, while 0, 2 and 3 stay together. Closing 3 makes 1 active, as
    // the last one used anywhere, but the left group has to show 0, which was used, and not its
    // neighbour 2.
    dynamic_cast<wxAuiNotebook*>(editors[0]->GetParent())->Split(1, wxRIGHT);
    for (const int document : {0, 1, 3})
        frame->ActivateDocument(document);
    Choose(CommandId::FileClose);
    EXPECT_EQ(frame->GetActiveCaosEditor(), editors[1]);
    EXPECT_TRUE(editors[0]->IsShownOnScreen());
}

TEST_F(FrameIDEFrame, TheTabMenuClosesOtherTabsFromTheLastOne) {
    std::vector<CaosEditorPanel*> editors;
    for (int i = 0; i < 4; ++i) {
        editors.push_back(frame->NewCaosScript("", true));
        Modify(*editors.back());
    }
    ModalAnswers answers{wxID_NO, wxID_CANCEL};
    // The first press of the up key goes to the end of the menu, so two reach the last entry but
    // one.
    ChooseFromTabMenu(*editors[1], {WXK_UP, WXK_UP, WXK_RETURN});
    EXPECT_EQ(answers.messages,
              (std::vector<wxString>{"Save changes to 'Untitled 4'?", "Save changes to 'Untitled 3'?"}));
    // "No" closes the fourth document and "Cancel" ends the whole command, so the third stays and
    // nobody is asked about the first.
    EXPECT_EQ(OpenTitles(), "• Untitled 1;• Untitled 2;• Untitled 3;");
}

TEST_F(FrameIDEFrame, TheTabMenuKeepsTheDocumentOfItsTab) {
    Choose(CommandId::FileNewCob);
    auto& cob = *frame->GetActiveCobEditor();
    std::vector<CaosEditorPanel*> scripts;
    for (const CobNode::Kind kind : {CobNode::InstallScript, CobNode::RemoveScript}) {
        cob.RunCommand(CobCommand::OpenScript, NodeKey{kind});
        Settle();
        scripts.push_back(frame->GetActiveCaosEditor());
    }
    // Makes another document active, so the menu has to go by the tab under the mouse.
    Choose(CommandId::FileNewCob);
    Modify(*scripts[0]);
    ChooseFromTabMenu(*scripts[0], {WXK_UP, WXK_UP, WXK_RETURN});
    // What remains is the script and the cob it was opened from; the other script and the second
    // cob are gone.
    EXPECT_EQ(frame->GetDocumentCount(), 2) << OpenTitles();
    EXPECT_EQ(cob.CountTabs(), 1);
    EXPECT_TRUE(scripts[0]->IsModified());
    // Otherwise closing the window after the test would ask whether to save.
    scripts[0]->SetModified(false);
}

TEST_F(FrameIDEFrame, TheTabMenuIsAboutItsTabInEachGroup) {
    CaosEditorPanel* editors[3];
    for (CaosEditorPanel*& editor : editors)
        editor = frame->NewCaosScript("", true);
    // The first document now has a group to itself, which makes the second one the first tab of
    // its own group. Its place there no longer equals its document number, and taking one for the
    // other would close the wrong tab.
    dynamic_cast<wxAuiNotebook*>(editors[0]->GetParent())->Split(0, wxRIGHT);
    Settle();
    ChooseFromTabMenu(*editors[1], {WXK_UP, WXK_UP, WXK_UP, WXK_UP, WXK_RETURN}); // "Close"
    EXPECT_EQ(OpenTitles(), "Untitled 1;Untitled 3;");
}

TEST_F(FrameIDEFrame, ComesBackAsItWasLeft) {
    Choose(CommandId::ViewScriptOutput);
    EXPECT_EQ(frame->GetPosition(), wxPoint(90, 70));
    frame->SetSize(200, 120, 850, 600);
    Settle();
    // A place that shifted a little at each start would show at the latest in the second round.
    for (int start = 0; start < 2; ++start) {
        frame->Close();
        // A frame is deleted only later, from the event loop, so Open has to wait until it is
        // really gone.
        ASSERT_TRUE(WaitUntil([this] { return !frame; }));
        Open();
        EXPECT_EQ(frame->GetRect(), wxRect(200, 120, 850, 600));
        // Asks the handlers that set the check marks of the menu. The output pane was switched off
        // before the first closing, while the error pane was left as it was.
        wxUpdateUIEvent errors(CommandId::ViewErrorOutput);
        wxUpdateUIEvent output(CommandId::ViewScriptOutput);
        frame->ProcessWindowEvent(errors);
        frame->ProcessWindowEvent(output);
        EXPECT_TRUE(errors.GetChecked());
        EXPECT_FALSE(output.GetChecked());
    }

    frame->Maximize();
    Settle();
    frame->Close();
    ASSERT_TRUE(WaitUntil([this] { return !frame; }));
    Open();
    EXPECT_TRUE(WaitUntil([this] { return frame->IsMaximized(); }));
    // The normal size must have been kept beside the maximized state, or there would be nothing to
    // return to.
    frame->Maximize(false);
    EXPECT_TRUE(WaitUntil([this] { return frame->GetRect() == wxRect(200, 120, 850, 600); }));
}

TEST_F(FrameIDEFrame, ComesBackThereAfterAToolWindowWasOpen) {
    // The tool window has a place of its own, which must not be stored as that of the main window.
    frame->ShowReferenceWindow("")->Close();
    Settle();
    frame->SetSize(200, 120, 850, 600);
    Settle();
    frame->Close();
    ASSERT_TRUE(WaitUntil([this] { return !frame; }));
    EXPECT_EQ(preferences.windowPosition, wxPoint(200, 120));
    EXPECT_EQ(wxSize(preferences.windowWidth, preferences.windowHeight), wxSize(850, 600));
}

TEST_F(FrameIDEFrame, AChosenDocumentHasTheKeyboard) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    const auto typingGoesThere = [&] {
        Settle();
        return editor->control->HasFocus();
    };
    frame->ActivateDocument(0); // as opening its file again does
    EXPECT_TRUE(typingGoesThere());
    wxUIActionSimulator mouse;
    mouse.MouseMove(OnTab(*editor, 30));
    Settle();
    mouse.MouseClick();
    EXPECT_TRUE(typingGoesThere());
    // With a single document the next one is the same again, and it still has to get the keyboard.
    Choose(CommandId::WindowNext);
    EXPECT_TRUE(typingGoesThere());

    AgentEditorPanel* agent = frame->NewAgentEditor("");
    frame->ActivateDocument(1);
    Settle();
    EXPECT_TRUE(agent->IsDescendant(wxWindow::FindFocus()));
    frame->ActivateDocument(0);
    EXPECT_TRUE(typingGoesThere());
}

TEST_F(FrameIDEFrame, TheTabKeyGoesRoundInAForm) {
    wxUIActionSimulator user;
    // Presses Tab from the first enabled button until that has the keyboard again. The result is
    // false if the keyboard leaves the form or is not back after 19 presses; a return on the first
    // press does not count, since the keyboard then never moved. The form needs an enabled button.
    const auto goesRound = [&](wxWindow& form, int modifiers) {
        auto* button = Find<wxButton>(form.GetChildren(), [](auto& each) { return each.IsEnabled(); });
        button->SetFocus();
        Settle();
        for (int presses = 1; presses < 20; ++presses) {
            user.Char(WXK_TAB, modifiers);
            Wait(50);
            if (!form.IsDescendant(wxWindow::FindFocus())) return false;
            if (button->HasFocus()) return presses > 1;
        }
        return false;
    };
    // To the control that had the keyboard there last.
    const auto isEnteredFromAPane = [&](wxWindow& form, int modifiers) {
        user.Char(WXK_TAB); // neither the first control nor the last one
        Settle();
        const wxWindow* control = wxWindow::FindFocus();
        frame->GetScriptoriumPanel()->SetFocus();
        Settle();
        // Stops at the first control inside the form that gets the keyboard, which must be the one
        // remembered above and not simply the first or last in the order.
        for (int presses = 0; presses < 20 && !form.IsDescendant(wxWindow::FindFocus()); ++presses) {
            user.Char(WXK_TAB, modifiers);
            Wait(50);
        }
        return control->HasFocus();
    };
    CaosEditorPanel* script = frame->NewCaosScript("", true);
    AgentEditorPanel* agent = frame->NewAgentEditor("");
    for (const int split : {-1, 1, 0}) { // the script lies behind it, to its left, to its right
        if (split >= 0) dynamic_cast<wxAuiNotebook*>(agent->GetParent())->Split(split, wxRIGHT);
        for (const int modifiers : {int(wxMOD_NONE), int(wxMOD_SHIFT)}) {
            EXPECT_TRUE(goesRound(*agent, modifiers)) << split;
            EXPECT_TRUE(isEnteredFromAPane(*agent, modifiers)) << split;
        }
    }
    // A Tab that had strayed into the script would have left a character there.
    EXPECT_EQ(script->control->GetText(), "");
}

TEST_F(FrameIDEFrame, WhoeverUsesADropDownListWorksInItsDocument) {
    CaosEditorPanel* script = frame->NewCaosScript("", true);
    AgentEditorPanel* agent = frame->NewAgentEditor("");
    dynamic_cast<wxAuiNotebook*>(agent->GetParent())->Split(1, wxBOTTOM);
    // The drop-down list belongs to the form of this node, so the node has to be selected before
    // the list can be found.
    Find<DocumentTree>(agent->GetChildren(), [](auto&) { return true; })->SelectKey({AgentNode::Properties});
    for (int time = 0; time < 2; ++time) {
        script->control->SetFocus();
        Settle();
        EXPECT_EQ(frame->GetActiveCaosEditor(), script);
        // No tab is clicked: the keyboard focus alone has to make the agent editor the active
        // document, also when the list has been used before.
        wxWindow::FindWindowById(11102, agent)->SetFocus();
        Settle();
        EXPECT_EQ(frame->GetActiveAgentEditor(), agent);
    }
}

TEST_F(FrameIDEFrame, APaneThatStandsAloneKeepsItsWidth) {
    const ToolPanel* panel = frame->GetScriptoriumPanel();
    wxAuiManager* panes = wxAuiManager::GetManager(frame);
    wxString layout = panes->SavePerspective();
    // A saved layout is text with its parts divided by '|'. The part for dock 4, the left one, is
    // cut out up to its '|' and put back with a width of 420.
    layout.Replace(layout.Mid(layout.Find("dock_size(4,")).BeforeFirst('|'), "dock_size(4,0,0)=420");
    panes->LoadPerspective(layout);
    Settle();
    const int width = panel->GetSize().x;
    // Makes sure that the new width took effect, or the comparisons below would prove nothing.
    ASSERT_GT(width, 400);
    Choose(CommandId::ViewScriptorium);
    Choose(CommandId::ViewScriptorium);
    EXPECT_EQ(panel->GetSize().x, width);

    // The pane's own button takes another path than the menu command, and the width has to survive
    // both.
    ClosePane("scriptorium");
    ASSERT_FALSE(panel->IsShownOnScreen());
    Choose(CommandId::ViewScriptorium);
    EXPECT_EQ(panel->GetSize().x, width);
}

TEST_F(FrameIDEFrame, APaneThatGoesGivesTheKeyboardToTheDocument) {
    const wxStyledTextCtrl* text = frame->NewCaosScript("", true)->control;
    frame->ShowCommandLine();
    Settle();
    ASSERT_FALSE(text->HasFocus());
    ClosePane("commandline");
    EXPECT_TRUE(text->HasFocus());

    frame->GetScriptoriumPanel()->SetFocus();
    Settle();
    ASSERT_FALSE(text->HasFocus());
    // The same rule when the menu command hides the pane instead of its button.
    Choose(CommandId::ViewScriptorium);
    EXPECT_TRUE(text->HasFocus());
}

TEST_F(FrameIDEFrame, APaneGetsItsWidthBackWhenThereIsRoomAgain) {
    const ToolPanel* panel = frame->GetScriptoriumPanel();
    const auto setWidth = [&](int width) {
        wxAuiManager* panes = wxAuiManager::GetManager(frame);
        wxString layout = panes->SavePerspective();
        layout.Replace(layout.Mid(layout.Find("dock_size(4,")).BeforeFirst('|'),
                       wxString::Format("dock_size(4,0,0)=%d", width));
        panes->LoadPerspective(layout);
        Settle();
    };
    const auto hasWidth = [&](int width) {
        // The size in the layout is that of the dock, so the pane itself may differ by up to 19
        // pixels.
        const auto isNear = [&] { return std::abs(panel->GetSize().x - width) < 20; }; // it has a border
        return WaitUntil(isNear) ? testing::AssertionSuccess()
                                 : testing::AssertionFailure() << panel->GetSize().x;
    };
    frame->Maximize();
    ASSERT_TRUE(WaitUntil([&] { return frame->GetSize().x > 1200; }));
    setWidth(700);
    // The first closing is from a maximized window with the pane at 700, the second from a normal
    // one with the pane squeezed to about 666. Both starts have to bring back 700, so the wish
    // must be stored and not the width in use.
    for (int start = 0; start < 2; ++start) {
        frame->Close();
        ASSERT_TRUE(WaitUntil([this] { return !frame; }));
        preferences.windowWidth = 1000;
        preferences.windowMaximized = true;
        Open();
        // The old panel went with its frame, and hasWidth reads this variable by reference.
        panel = frame->GetScriptoriumPanel();
        EXPECT_TRUE(hasWidth(700)) << start;
        frame->Maximize(false); // it closes in its normal size, too
        EXPECT_TRUE(hasWidth(666)) << start;
    }
    // Hidden while it is squeezed and shown when there is room, the pane must still remember 700.
    Choose(CommandId::ViewScriptorium);
    frame->Maximize();
    Settle();
    Choose(CommandId::ViewScriptorium);
    EXPECT_TRUE(hasWidth(700));

    frame->Maximize(false);
    EXPECT_TRUE(hasWidth(666));
    // A width set in the small window is a new wish and replaces the 700, so maximizing must not
    // bring that back.
    setWidth(300); // as the user does with the mouse
    frame->Maximize();
    Settle();
    EXPECT_TRUE(hasWidth(300));

    setWidth(1000); // more than it would get
    // Switching another pane lays out the whole window again, which must not change the width
    // asked for.
    Choose(CommandId::ViewErrorOutput);
    EXPECT_TRUE(hasWidth(1000));
}

TEST_F(FrameIDEFrame, AnotherGameEndsTheConnection) {
    ASSERT_TRUE(WaitUntil([this] { return Status(ConnectionField) == "Disconnected"; }));
    FakeEngine engine;
    frame->StartGameDetection();
    // The detection runs on after the call returns, so this text is seen before there is a result.
    EXPECT_EQ(Status(ConnectionField), "Detecting game...");
    ASSERT_TRUE(WaitUntil([this] { return Status(ConnectionField) == "Connected: Docking Station"; }))
        << Status(ConnectionField);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);

    CaosEditorPanel* live = frame->NewCaosScriptWithText("", "inst", 2, 13, 100, 9, true);
    frame->SetGameVersion(GameVersion::SM);
    EXPECT_FALSE(frame->GetGameConnection().IsOpen());
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
    // A script's numbers belong to the game it came from. With another game chosen the editor
    // keeps no tie to them, and the family falls back to -1.
    EXPECT_EQ(live->GetScript().family, -1);
    EXPECT_EQ(Status(OriginField), "");

    // What a detection finds after the user has chosen a game does not count.
    frame->StartGameDetection();
    frame->SetGameVersion(GameVersion::C1);
    // The engine still runs, so a detection that counted would have switched to C3 and connected
    // by now.
    Wait(1000);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C1);
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
}

TEST_F(FrameIDEFrame, EveryPaneKeepsSomeRoom) {
    frame->SetSize(1000, 600);
    std::string script;
    // Forty scripts, numbered 0 to 39, give the navigation more entries than it has room for.
    for (int number = 0; number < 40; ++number)
        script += "scrp 2 99 1 " + std::to_string(number) + "\ninst\nendm\n";
    frame->NewCaosScriptWithText("", script, -1, -1, -1, -1, true);
    for (const int command : {CommandId::ViewNavigation, CommandId::ViewVariables, CommandId::ViewCommandLine,
                              CommandId::ViewDebugMonitor, CommandId::ViewAgentInspector})
        Choose(command);
    // Each closing makes the remaining panes share the space anew, and the second comes on top of
    // the first.
    for (const int closed : {CommandId::ViewAgentInspector, CommandId::ViewScriptorium}) {
        Choose(closed);
        int panes = 0;
        for (const wxWindow* window : frame->GetChildren()) {
            const auto* panel = dynamic_cast<const ToolPanel*>(window);
            if (!panel || !panel->IsShown()) continue;
            EXPECT_GE(panel->GetSize().x, 115) << ++panes;
            EXPECT_GE(panel->GetSize().y, 55) << panes;
        }
    }
}

TEST_F(FrameIDEFrame, APaneFloatsWhereItWas) {
    ToolPanel* panel = frame->GetScriptoriumPanel();
    // Read while the pane is still docked, as this place is what the floating window has to take
    // over.
    const wxPoint place = panel->GetScreenPosition();
    PressPaneButton("scriptorium", wxAUI_BUTTON_PIN);
    // At once: on a busy machine the toolkit can miss where the window manager has put the window.
    EXPECT_EQ(wxAuiManager::GetManager(frame)->GetPane(panel).floating_pos, place);
}

TEST_F(FrameIDEFrame, ADamagedLayoutLeavesTheDocumentsInView) {
    const wxString layout = wxAuiManager::GetManager(frame)->SavePerspective();
    const wxString start = "name=notebook;";
    const int entry = layout.Find(start);
    ASSERT_GE(entry, 0);
    // Everything after the notebook's own entry, so that entry can be replaced and the other panes
    // stay as they were.
    const wxString rest = layout.Mid(entry).AfterFirst('|');
    for (const char* damaged :
         {"", "name=notebook;caption=;state=2;dir=0;layer=9;row=0;pos=0|",
          "name=notebook;caption=;state=4194307;dir=4;layer=0;row=0;pos=0;minw=9000|"}) {
        frame->Destroy();
        ASSERT_TRUE(WaitUntil([this] { return !frame; }));
        // The empty case becomes a layout that names no pane at all. The others swap only the
        // notebook's entry, for instance for one that asks for a width of at least 9000. It is set
        // once the old frame is gone, so that the next one reads it.
        preferences.auiPerspective = *damaged ? layout.Left(entry) + damaged + rest : wxString("layout2|");
        Open();
        CaosEditorPanel* editor = frame->NewCaosScript("", true);
        Settle();
        // Being shown is not enough: squeezed to a strip, the editor would be of no use, so it
        // also needs more than 300 pixels.
        EXPECT_TRUE(editor->IsShownOnScreen() && editor->GetSize().x > 300) << damaged;
    }
}
