/*
 * Writes agent blocks out as PRAY source text, reads them back and compares the two sides, then
 * feeds the reader sources it must refuse. ErrorOf turns a failed read into its error text and a
 * successful one into an empty string.
 */
#include "agenteditor/AgentSource.h"

#include "formats/SampleAgents.h"

namespace {

std::string ErrorOf(const std::string& source) {
    std::vector<AgentBlock> agents;
    bool sawInline = false;
    wxString error;
    return ReadAgentSource(source, {}, agents, sawInline, error) ? "" : error.utf8_string();
}

} // namespace

TEST(AgenteditorAgentSource, AgentsComeBack) {
    std::vector<AgentBlock> agents{PumpAgent(), EggAgent()};
    // Only this agent is handed to the reader below as a known block, so its false has to come
    // back, while the second agent comes back compressed.
    agents[0].compressed = false;
    const std::string source = WriteAgentSource(agents);
    std::vector<AgentBlock> again;
    // Starts as true, so the check below shows that the reader clears it.
    bool sawInline = true;
    wxString error;
    ASSERT_TRUE(ReadAgentSource(source, {agents[0]}, again, sawInline, error)) << error;
    ASSERT_EQ(again.size(), 2u);
    EXPECT_FALSE(sawInline);
    for (std::size_t i = 0; i < again.size(); ++i) {
        EXPECT_EQ(TagsOf(again[i]), TagsOf(agents[i]));
        EXPECT_EQ(again[i].chunkName, agents[i].chunkName);
        EXPECT_EQ(again[i].type, agents[i].type);
    }
    EXPECT_FALSE(again[0].compressed);
    EXPECT_TRUE(again[1].compressed);
    EXPECT_EQ(WriteAgentSource(again), source);
}

TEST(AgenteditorAgentSource, FaultsAreNamed) {
    EXPECT_EQ(ErrorOf(WriteAgentSource({})), "At least one agent must remain in the document.");
    std::string source = WriteAgentSource({PumpAgent()});
    // Swaps the first chunk type for another of four characters; replace would throw if find came
    // back with npos.
    source.replace(source.find("DSAG"), 4, "FILE");
    EXPECT_EQ(ErrorOf(source), "Unknown agent chunk type 'FILE'.");
    EXPECT_TRUE(wxString(ErrorOf("nonsense")).StartsWith("PRAY source line 1: "));
}
