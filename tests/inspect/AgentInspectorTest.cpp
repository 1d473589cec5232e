/*
 * Tests the agent tree of the main window against a fake engine. The tests script the engine's
 * reply to the agent list query, wait until the panel has asked again by itself, and compare the
 * tree, written out as one line of text, with what they expect. Kill commands go through the
 * panel's context menus, with prepared answers to the question box, and are then looked up among
 * the requests that arrived.
 */
#include <wx/menu.h>
#include <wx/treectrl.h>

#include "caos/ClassifierNames.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/AgentList.h"
#include "inspect/InspectedGameTest.h"
#include "support/ModalAnswers.h"

class InspectAgentInspector : public InspectedGameTest {
protected:
    // Only family 2 gets a name, so the tree shows "2 - Simple" beside a plain "Family 3". The
    // last line of the reply ends in -1: a type that is known but has no agent at the moment.
    InspectAgentInspector() {
        frame->GetClassifierNames() = {};
        frame->GetClassifierNames().familyNames = {{2, "Simple"}};
        ListAgents("2 13 7 42\n2 13 7 43\n3 1 1 5\n3 2 1 -1\n");
        frame->ShowAgentInspector();
    }

    void ListAgents(const std::string& reply) { engine.Answer(BuildAgentListQuery(GameVersion::C3), reply); }

    wxTreeCtrl& Tree() { return *FindPanel<AgentInspectorPanel>().tree; }

    // All labels, each group with its members in brackets.
    std::string Labels() { return Labels(Tree().GetRootItem()); }
    std::string Labels(const wxTreeItemId& group) {
        std::string labels;
        wxTreeItemIdValue cookie;
        for (auto item = Tree().GetFirstChild(group, cookie); item.IsOk();
             item = Tree().GetNextSibling(item)) {
            labels += (labels.empty() ? "" : ", ") + Tree().GetItemText(item).utf8_string();
            if (Tree().GetChildrenCount(item) > 0) labels += "(" + Labels(item) + ")";
        }
        return labels;
    }
    bool WaitForLabels(const std::string& labels) {
        return WaitUntil([&] { return Labels() == labels; }, 8000);
    }

    wxTreeItemId FindItem(const wxString& label) { return FindItem(Tree().GetRootItem(), label); }
    // Searches depth first and returns the first match, so a label such as "Genus 1" that occurs
    // under several families finds the topmost. An invalid item means that there is no such label.
    wxTreeItemId FindItem(const wxTreeItemId& group, const wxString& label) {
        wxTreeItemIdValue cookie;
        for (auto item = Tree().GetFirstChild(group, cookie); item.IsOk();
             item = Tree().GetNextSibling(item)) {
            if (Tree().GetItemText(item) == label) return item;
            if (const auto inside = FindItem(item, label); inside.IsOk()) return inside;
        }
        return {};
    }

    // Null where the panel offers no menu, so dereference it only for an item that should have
    // one.
    std::unique_ptr<wxMenu> MenuOf(const wxString& label) {
        return FindPanel<AgentInspectorPanel>().BuildContextMenu(FindItem(label));
    }
};

TEST_F(InspectAgentInspector, TheTreeFollowsTheWorld) {
    ASSERT_TRUE(WaitForLabels("2 - Simple(Genus 13(2 13 7(Agent 42, Agent 43))), "
                              "Family 3(Genus 1(3 1 1(Agent 5)), Genus 2(3 2 1))"))
        << Labels();
    EXPECT_FALSE(MenuOf("Genus 13"));
    EXPECT_FALSE(MenuOf("2 13 7"));
    EXPECT_EQ(MenuOf("3 2 1")->GetMenuItemCount(), 1u);
    Tree().Expand(FindItem("2 - Simple"));

    // Agent 42 and the only agent of 3 1 1 go, 41 comes. Agent 43 keeps its item, so 41 is
    // expected below it and not in numeric order.
    ListAgents("2 13 7 41\n2 13 7 43\n3 2 1 9\n");
    ASSERT_TRUE(WaitForLabels("2 - Simple(Genus 13(2 13 7(Agent 43, Agent 41))), "
                              "Family 3(Genus 2(3 2 1(Agent 9)))"))
        << Labels();
    EXPECT_TRUE(Tree().IsExpanded(FindItem("2 - Simple")));
    EXPECT_FALSE(MenuOf("3 2 1"));

    // No wait here: the switch itself has to empty the tree.
    frame->SetGameVersion(GameVersion::C1);
    EXPECT_EQ(Labels(), "");
}

TEST_F(InspectAgentInspector, BranchesStayOpenWhenOtherAgentsFollow) {
    ASSERT_TRUE(WaitUntil([&] { return FindItem("Agent 42").IsOk(); }, 8000));
    Tree().Expand(FindItem("2 13 7"));
    // Neither 42 nor 43 is left, yet type 2 13 7 lives on through 44. If the branch went with its
    // last old agent and was made anew, it would come back closed.
    ListAgents("2 13 7 44\n2 13 8 45\n3 1 1 5\n"); // short-lived ones
    ASSERT_TRUE(WaitForLabels("2 - Simple(Genus 13(2 13 7(Agent 44), 2 13 8(Agent 45))), "
                              "Family 3(Genus 1(3 1 1(Agent 5)))"))
        << Labels();
    EXPECT_TRUE(Tree().IsExpanded(FindItem("2 13 7")));

    ListAgents("1 1 1 1\n2 13 7 2\n"); // another world
    ASSERT_TRUE(WaitForLabels("Family 1(Genus 1(1 1 1(Agent 1))), 2 - Simple(Genus 13(2 13 7(Agent 2)))"))
        << Labels();
    EXPECT_TRUE(Tree().IsExpanded(FindItem("2 13 7")));
}

TEST_F(InspectAgentInspector, OnlyAnAgentThatIsStillThereIsKilled) {
    ASSERT_TRUE(WaitUntil([&] { return FindItem("Agent 42").IsOk(); }, 8000));
    ModalAnswers answers{wxID_NO, wxID_YES, wxID_YES};
    Choose(*MenuOf("Agent 42"), "Kill Agent");
    EXPECT_FALSE(WasAsked("kill agnt 42"));
    EXPECT_EQ(answers.messages.back(), "Kill agent 42 of type 2 13 7?");
    Choose(*MenuOf("Agent 42"), "Kill Agent");
    EXPECT_TRUE(WasAsked("kill agnt 42"));

    // The world changes while the question is open. Number 43 still exists but is now of type 1 1
    // 1, so the number alone must not be enough for the kill.
    answers.meanwhile = [&] {
        ListAgents("1 1 1 43\n"); // another world
        WaitForLabels("Family 1(Genus 1(1 1 1(Agent 43)))");
    };
    Choose(*MenuOf("Agent 43"), "Kill Agent");
    EXPECT_FALSE(WasAsked("kill agnt 43"));
}

TEST_F(InspectAgentInspector, AnAnswerKillsNothingInAnotherGame) {
    FakeEngine village({.gameName = "Creatures Village"});
    // Number and type equal those in the first game, so only the change of game can stop the kill.
    village.Answer(BuildAgentListQuery(GameVersion::CV), "2 13 7 42\n");
    ASSERT_TRUE(WaitUntil([&] { return FindItem("Agent 42").IsOk(); }, 8000));
    ModalAnswers answers{wxID_YES};
    answers.meanwhile = [&] {
        frame->SetGameVersion(GameVersion::CV); // as a file does that opens
        ASSERT_TRUE(frame->EnsureConnected());
        ASSERT_TRUE(WaitUntil([&] { return FindItem("Agent 42").IsOk(); }, 8000));
    };
    Choose(*MenuOf("Agent 42"), "Kill Agent");
    for (const FakeEngine* game : {&engine, &village})
        EXPECT_EQ(std::ranges::count(game->Requests(), "execute\nkill agnt 42"), 0);
}

TEST_F(InspectAgentInspector, AGameThatWasStartedAgainFillsTheTreeAnew) {
    ASSERT_TRUE(WaitUntil([&] { return FindItem("Agent 42").IsOk(); }, 8000));
    Tree().Expand(FindItem("2 - Simple"));
    engine.Kill();
    FakeEngine again({.folder = engine.Folder()});
    // Scripted replies belong to one FakeEngine, so the new one needs this reply from the fixture
    // again.
    again.Answer("outv eame \"engine_orvane_edition\"", "7");
    again.Answer(BuildAgentListQuery(GameVersion::C3), "1 1 1 3\n2 13 6 2\n2 13 7 43\n");
    ASSERT_TRUE(WaitForLabels("Family 1(Genus 1(1 1 1(Agent 3))), "
                              "2 - Simple(Genus 13(2 13 6(Agent 2), 2 13 7(Agent 43)))"))
        << Labels();
    EXPECT_TRUE(Tree().IsExpanded(FindItem("2 - Simple")));
    EXPECT_FALSE(Tree().IsExpanded(FindItem("Family 1")));
}
