/*
 * Checks how an agent document is shown as a tree and how its parts are named and found.
 * ListAgentNodes gives the rows in display order with a depth, and AgentNodeLabel and
 * AgentTabTitle make the texts for a node and for its editor tab. FindAgentScript leads from a
 * node key back to the script text in the document.
 */
#include "agenteditor/AgentNodes.h"

#include "formats/SampleAgents.h"

namespace {

std::string Rows(const AgentDocument& document) {
    std::string rows;
    // Each level of depth becomes two spaces, so the expected text below reads like the tree
    // itself.
    for (const DocumentNode& node : ListAgentNodes(document))
        rows += std::string(2 * static_cast<std::size_t>(node.depth), ' ') + node.label.utf8_string() +
                (node.isOpenAtFirst ? " (open)\n" : "\n");
    return rows;
}

} // namespace

TEST(AgenteditorAgentNodes, ShowAWholeDocument) {
    AgentDocument document;
    document.agents = {PumpAgent(), EggAgent()};
    // An egg agent has no Scripts group, but a remove script it does have must still be shown.
    document.agents[1].hasRemoveScript = true;
    // 1536 bytes are 1.5 times 1024, which gives the "1.5 KB" in the label.
    document.files = {{"pump.c16", false, Bytes(std::string(1536, 'x'))}};
    document.preservedChunks = {{PackChunkType("GLST"), "glist", Bytes("a")}};
    EXPECT_EQ(Rows(document), R"(DSAG: Pump (open)
  Properties
  Descriptions
    English: A pump
    German: Eine Pumpe
  Dependencies
    pump.c16 (Images)
    pump.wav (Sounds)
  Scripts
    Pump - Script 1
    Pump - Script 2
  Remove Script
  Other Tags
    (int) Mine = 5
    (str) My text = 'yes'
EGGS: Norn eggs
  Properties
  Dependencies
    norn.gen (Genetics)
  Remove Script
  Other Tags
Files (open)
  FILE: pump.c16 (1.5 KB)
Other Chunks (preserved)
  GLST: glist (1 bytes)
)");
    // The Files group is there even when empty, but then it isn't open. Other Chunks appears only
    // when there are some.
    EXPECT_EQ(Rows({}), "Files\n");
}

TEST(AgenteditorAgentNodes, LabelsAreShortAndHaveOneLine) {
    AgentDocument document;
    document.agents = {{}};
    AgentBlock& agent = document.agents[0];
    // The texts sit on both sides of the limit of 40 characters: 40 are shown whole, while 41 are
    // cut to 37 plus "...", again 40. The carriage return and the newline each turn into a space,
    // hence the two spaces in "one  two".
    agent.descriptions = {{0, std::string(40, 'a')}, {7, std::string(41, 'b')}, {5, ""}, {3, "one\r\ntwo"}};
    // The value is too large for a signed 32-bit integer, so the label must print it as unsigned.
    agent.customIntTags = {{"", 4000000000}};
    agent.dependencies = {{"x", 9}};

    const auto label = [&](AgentNode::Kind kind, int item) {
        return AgentNodeLabel(document, {kind, 0, item}).utf8_string();
    };
    EXPECT_EQ(label(AgentNode::Agent, 0), "DSAG: (unnamed)");
    EXPECT_EQ(label(AgentNode::Description, 0), "English: " + std::string(40, 'a'));
    EXPECT_EQ(label(AgentNode::Description, 1), "Unknown: " + std::string(37, 'b') + "...");
    EXPECT_EQ(label(AgentNode::Description, 2), "Dutch: (empty)");
    EXPECT_EQ(label(AgentNode::Description, 3), "French: one  two");
    EXPECT_EQ(label(AgentNode::IntTag, 0), "(int)  = 4000000000");
    EXPECT_EQ(label(AgentNode::Dependency, 0), "x (Invalid)");
    // The agent has one dependency, so index 1 doesn't exist and gives an empty label.
    EXPECT_EQ(label(AgentNode::Dependency, 1), "");
}

TEST(AgenteditorAgentNodes, TabsAreNamedAfterDocumentAndItem) {
    AgentDocument document;
    document.agents = {PumpAgent(), {}};
    document.agents[1].scripts = {"inst"};
    document.files = {{"pump.catalogue"}, {""}};

    // Only the file name of the path is used, and an empty path leaves the prefix out. Scripts are
    // numbered only if the agent has several; a missing name becomes "Agent", and a key to an
    // agent that doesn't exist gives plain "Script".
    const auto title = [&](const NodeKey& key, const char* path) {
        return AgentTabTitle(document, key, path).utf8_string();
    };
    EXPECT_EQ(title({AgentNode::InstallScript, 0, 1}, ""), "Pump - Script 2");
    EXPECT_EQ(title({AgentNode::InstallScript, 1, 0}, ""), "Agent - Install Script");
    EXPECT_EQ(title({AgentNode::RemoveScript, 0}, "/games/a.agents"), "a.agents - Pump - Remove Script");
    EXPECT_EQ(title({AgentNode::RemoveScript, 2}, ""), "Script");
    EXPECT_EQ(title({AgentNode::File, 0, 0}, "/games/a.agents"), "a.agents: pump.catalogue");
    EXPECT_EQ(title({AgentNode::File, 0, 1}, ""), "(unnamed catalogue)");
}

TEST(AgenteditorAgentNodes, OnlyExistingScriptsAreFound) {
    AgentDocument document;
    document.agents = {PumpAgent(), {}};
    EXPECT_EQ(*FindAgentScript(document, {AgentNode::InstallScript, 0, 1}), "inst");
    // The result points into the document itself and is no copy, so the addresses must be equal.
    EXPECT_EQ(FindAgentScript(document, {AgentNode::RemoveScript, 0}), &document.agents[0].removeScript);
    // An index past the end, a negative one, an agent without a remove script, an agent that
    // doesn't exist and a node that is no script all give null.
    for (const NodeKey& key : {NodeKey{AgentNode::InstallScript, 0, 2},
                               NodeKey{AgentNode::InstallScript, 0, -1}, NodeKey{AgentNode::RemoveScript, 1},
                               NodeKey{AgentNode::InstallScript, 2}, NodeKey{AgentNode::Properties, 0}})
        EXPECT_FALSE(FindAgentScript(document, key));
}
