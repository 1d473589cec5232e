/*
 * Checks which commands the agent menus offer, by turning the rows into text and comparing them.
 * AgentItemMenu depends on the clicked node and on the selection, which RemovableKeys has
 * filtered; AgentTreeMenu depends on the document, and AgentAddMenu also on the current node. The
 * expected texts therefore fix command numbers, labels, order and group lines together.
 */
#include "agenteditor/AgentMenus.h"

#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentRemoval.h"
#include "formats/SampleAgents.h"

namespace {

// "11008 Remove This Agent", with "-" for a line between groups.
std::string Rows(const MenuRows& rows) {
    std::string text;
    for (const MenuRow& row : rows)
        text +=
            row.label.empty() ? "-\n" : std::to_string(row.command) + " " + row.label.utf8_string() + "\n";
    return text;
}

const std::string addAgents = "11001 Add Docking Station Agent (DSAG)\n"
                              "11000 Add Creatures 3 Agent (AGNT)\n"
                              "11002 Add Creatures Village Agent (CVAG)\n"
                              "11007 Add Egg Agent (EGGS)\n";
// Unlike addAgents, this ends with the separator and the file row, because the add menu closes
// with both.
const std::string newAgents = "11001 New Docking Station Agent (DSAG)\n"
                              "11000 New Creatures 3 Agent (AGNT)\n"
                              "11002 New Creatures Village Agent (CVAG)\n"
                              "11007 New Egg Agent (EGGS)\n"
                              "-\n11019 File or Script...\n";

AgentDocument Document(std::vector<AgentBlock> agents) {
    AgentDocument document;
    document.agents = std::move(agents);
    // The two names differ only in case, which shows that files and dependencies are matched by
    // exact spelling.
    document.files = {{"pump.c16"}, {"PUMP.c16"}};
    return document;
}

} // namespace

TEST(AgenteditorAgentMenus, EachRowHasItsOwn) {
    AgentBlock village;
    village.type = AgentType::CVAG;
    village.dependencies = {{"pump.c16", 2}};
    // The pump agent is of type DSAG, has a remove script and lists pump.c16. The village agent
    // lists pump.c16 too but has no remove script. The rows below differ because of this: only the
    // DSAG agent can be duplicated as AGNT, and only the agent without a remove script is offered
    // one. Scripts of agent 2 give an empty menu, as there is no such agent.
    const AgentDocument document = Document({PumpAgent(), village});
    const struct {
        NodeKey key;
        std::string rows;
    } cases[] = {
        {{AgentNode::Agent, 0},
         addAgents + "-\n11009 Duplicate as Creatures 3 Agent (AGNT)\n"
                     "-\n11008 Remove This Agent\n"},
        {{AgentNode::Agent, 1}, addAgents + "-\n11008 Remove This Agent\n"},
        {{AgentNode::Properties, 0}, ""},
        {{AgentNode::Descriptions, 0}, "11010 Add Description Language\n"},
        {{AgentNode::Description, 0}, "11011 Remove Description\n"},
        {{AgentNode::Dependencies, 0}, "11012 Add Dependency...\n"},
        {{AgentNode::Dependency, 0}, "11013 Remove Dependency\n"},
        {{AgentNode::Scripts, 0}, "11014 New Install Script\n11015 Add Install Script...\n"},
        {{AgentNode::Scripts, 1},
         "11014 New Install Script\n11015 Add Install Script...\n11017 Add Remove Script\n"},
        {{AgentNode::Scripts, 2}, ""},
        {{AgentNode::InstallScript, 0}, "11023 Open Script\n11016 Remove Install Script\n"},
        {{AgentNode::RemoveScript, 0}, "11023 Open Script\n11018 Delete Remove Script\n"},
        {{AgentNode::OtherTags, 0}, "11025 Add String Tag...\n11024 Add Integer Tag...\n"},
        {{AgentNode::IntTag, 0}, "11027 Remove Tag\n"},
        {{AgentNode::StringTag, 0}, "11027 Remove Tag\n"},
        {{AgentNode::Files}, addAgents + "-\n11019 Add File or Script...\n"},
        {{AgentNode::File, 0, 0}, "11020 Remove File Chunk\n"},
        {{AgentNode::File, 0, 1}, "11021 Add to Dependencies\n11020 Remove File Chunk\n"},
        {{AgentNode::OtherChunks}, ""},
        {{AgentNode::OtherChunk}, "11022 Remove Chunk\n"},
    };
    // The clicked row is the whole selection here, so the menu is the one for a single item. File
    // 0 has no dependency row because both agents already list pump.c16, while PUMP.c16 is listed
    // by neither.
    for (const auto& [key, rows] : cases)
        EXPECT_EQ(Rows(AgentItemMenu(document, key, {key})), rows) << "kind " << key.kind;
}

TEST(AgenteditorAgentMenus, ASelectionIsRemovedAtOnce) {
    const AgentDocument document = Document({PumpAgent()});
    const NodeKey file{AgentNode::File};
    const auto menu = [&](const std::vector<NodeKey>& selected) {
        // The selection passes through RemovableKeys first, so the menu counts only what can
        // really be removed.
        return Rows(AgentItemMenu(document, file, RemovableKeys(document, selected)));
    };
    // The Dependencies group drops out, which leaves two files and a single command for both.
    EXPECT_EQ(menu({file, {AgentNode::File, 0, 1}, {AgentNode::Dependencies}}),
              "11026 Remove 2 Selected Items\n");
    // Neither the agent nor its Scripts group counts as removable in a selection. Only the clicked
    // file remains, so its ordinary menu appears instead of a count of 1.
    EXPECT_EQ(menu({file, {AgentNode::Agent}, {AgentNode::Scripts}}), "11020 Remove File Chunk\n");
}

TEST(AgenteditorAgentMenus, OnlyTheTreeOffersAgentsOfSeaMonkeys) {
    AgentBlock monkey;
    monkey.type = AgentType::MONK;
    // With a MONK agent in the document, the tree menu offers the Sea-Monkeys types in place of
    // the four usual ones. The add menu keeps its fixed list.
    const AgentDocument document = Document({monkey});
    EXPECT_EQ(Rows(AgentTreeMenu(document)), "11003 Add Sea-Monkeys Creature (LIVE)\n"
                                             "11004 Add Sea-Monkeys Machine (MACH)\n"
                                             "11005 Add Sea-Monkeys Monkey (MONK)\n"
                                             "11006 Add Sea-Monkeys Hand (HAND)\n"
                                             "-\n11019 Add File or Script...\n");
    EXPECT_EQ(Rows(AgentAddMenu(document, {})), newAgents);
}

TEST(AgenteditorAgentMenus, TheAddMenuNamesTheCurrentAgent) {
    // The three agents cover a full one, an egg agent and one without a name.
    const AgentDocument document = Document({PumpAgent(), EggAgent(), {}});
    const auto menu = [&](const NodeKey& key) { return Rows(AgentAddMenu(document, key)); };
    // A node inside an agent is enough to make that agent the target. The pump has a remove
    // script, so no row offers to add one.
    EXPECT_EQ(menu({AgentNode::StringTag, 0}), "11010 Description Language to Pump\n"
                                               "11012 Dependency to Pump...\n"
                                               "11014 New Install Script to Pump\n"
                                               "11015 Add Install Script to Pump...\n"
                                               "11025 String Tag to Pump...\n"
                                               "11024 Integer Tag to Pump...\n-\n" +
                                                   newAgents);
    // Egg agents take neither descriptions nor scripts, so those rows are missing.
    EXPECT_EQ(menu({AgentNode::Agent, 1}), "11012 Dependency to Norn eggs...\n"
                                           "11025 String Tag to Norn eggs...\n"
                                           "11024 Integer Tag to Norn eggs...\n-\n" +
                                               newAgents);
    // Without a name the label falls back to "this agent".
    EXPECT_NE(menu({AgentNode::Agent, 2}).find("11017 Remove Script to this agent\n"), std::string::npos);
    // The egg agent and the unnamed one don't list pump.c16, so the file can still be added to
    // dependencies.
    EXPECT_EQ(menu({AgentNode::File}), "11021 Add to Dependencies\n-\n" + newAgents);
}
