/*
 * Checks loading and saving of whole agent files, from the raw bytes on disk to an AgentDocument
 * and back. The fixture writes a file into a test folder, loads it, lets the test change the
 * document and reads the saved bytes again. Chunks that were not edited must come back unchanged,
 * which is why the samples contain things that a writer of its own would not produce. The later
 * tests cover the refusals: damaged files, files that are too large and agents that the games
 * can't read.
 */
#include "formats/AgentDocumentFile.h"

#include <wx/log.h>

#include "formats/RawBytes.h"
#include "formats/SampleAgents.h"
#include "support/TestFolder.h"

namespace {

struct FormatsAgentDocumentFile : testing::Test {
    // A failed expectation doesn't end the test, so the document is returned in that case as well.
    // The error is printed with the failure to tell the reason.
    AgentDocument Load(const std::string& file) {
        AgentDocument document;
        EXPECT_TRUE(LoadAgentDocument(folder.Write("in.agents", file), document, error)) << error;
        return document;
    }
    std::string Save(const AgentDocument& document) {
        EXPECT_TRUE(SaveAgentDocument(folder.Path("out.agents"), document, error)) << error;
        return folder.Read("out.agents");
    }

    // gtest makes a new fixture for each test, so the error starts out empty in each of them.
    TestFolder folder;
    wxString error;
};

// Tags in an order of their own, and bytes behind them.
const std::string foreignTags = Number(2) + Counted("Script Count") + Number(1) + Counted("Agent Type") +
                                Number(0) + Number(1) + Counted("Script 1") + Counted("inst") + "behind";
const std::string pumpFile = PlainChunk("FILE", "pump.wav", "RIFF");
// The length 8 is needed because the name holds a zero byte, at which a plain C string would end.
// The bytes "old" behind it are part of what has to survive.
const std::string pump = PackedChunk("DSAG", std::string("Pump\0old", 8), foreignTags);
// Its type is neither an agent nor a file. The document keeps it among the preserved chunks,
// whereas eggs counts as the second agent.
const std::string warp = PackedChunk("warp", "creature", "genome");
const std::string eggs = PlainChunk("EGGS", "Eggs", Number(0) + Number(0));

} // namespace

TEST_F(FormatsAgentDocumentFile, UneditedFilesComeBackByteForByte) {
    for (const std::string& file : {"PRAY" + pumpFile + pump + warp + eggs, std::string("PRAY")}) {
        const AgentDocument document = Load(file);
        EXPECT_FALSE(document.modified);
        EXPECT_EQ(Save(document), file);
    }
}

TEST_F(FormatsAgentDocumentFile, OnlyTheEditedAgentChanges) {
    AgentDocument document = Load("PRAY" + pumpFile + pump + warp + eggs);
    AgentBlock& agent = document.agents[0];
    agent.scripts[0] = "outv 1";
    agent.compressed = false;
    // The expected chunk is built before the new agent is added, because push_back may move the
    // agents and leave the reference dangling.
    const std::string edited = PlainChunk("DSAG", std::string("Pump\0old", 8), TagsOf(agent));
    document.agents.push_back(PumpAgent());
    document.agents.back().compressed = false;
    document.files.push_back({"new.wav", false, Bytes("new")});

    // The edited agent stays in its old place and keeps the bytes behind its name. Items that are
    // new to the document follow the loaded chunks, agents before files.
    EXPECT_EQ(Save(document), "PRAY" + pumpFile + edited + warp + eggs +
                                  PlainChunk("DSAG", "Pump", TagsOf(PumpAgent())) +
                                  PlainChunk("FILE", "new.wav", "new"));
}

// Other texts in the fields count, not other tags: an empty animation string is written as "0".
TEST_F(FormatsAgentDocumentFile, AnAgentThatSaysTheSameKeepsItsBytes) {
    AgentDocument document = Load("PRAY" + pump);
    AgentBlock& agent = document.agents[0];
    agent.scripts[0] = "typed";
    // Setting the old text again undoes the edit, as the comparison is by content.
    agent.scripts[0] = "inst";
    // The type stands in the head of the chunk, so it can change while the packed tags stay as
    // they were.
    agent.type = AgentType::AGNT;
    EXPECT_EQ(Save(document), "PRAY" + PackedChunk("AGNT", std::string("Pump\0old", 8), foreignTags));
    // If the written tags were compared, this edit would go unnoticed: the empty string and "0"
    // give the same tag, and the old bytes without that tag would be kept.
    agent.animationString = "0";
    EXPECT_EQ(Load(Save(document)).agents[0].animationString, "0");
}

TEST_F(FormatsAgentDocumentFile, EveryItemIsWrittenOnce) {
    AgentDocument document = Load("PRAY" + pumpFile + pump + warp + eggs);
    using enum ChunkKind;
    // The order starts with the preserved chunk and the second agent. The rest is skipped: the
    // indexes -1 and 5, the repeated agent and the unknown kind 3. What the list doesn't name,
    // pump and its file, is added behind it.
    document.chunkOrder = {{Preserved, 0}, {Agent, 1}, {Agent, -1}, {File, 5}, {Agent, 1}, {ChunkKind{3}, 0}};
    EXPECT_EQ(Save(document), "PRAY" + warp + eggs + pump + pumpFile);
    document.chunkOrder.clear();
    // Without an order the agents come first, then the files, then the preserved chunks.
    EXPECT_EQ(Save(document), "PRAY" + pump + eggs + pumpFile + warp);
}

TEST_F(FormatsAgentDocumentFile, ADamagedAgentIsNamed) {
    // The content is just the count of the int tags, 4 bytes. The count of the string tags should
    // start at offset 4, where nothing is left.
    const wxString path = folder.Write("bad.agents", "PRAY" + eggs + PlainChunk("DSAG", "Pump", Number(0)));
    AgentDocument document;
    EXPECT_FALSE(LoadAgentDocument(path, document, error));
    EXPECT_EQ(error, "Failed to parse DSAG chunk 'Pump': Tag block truncated reading str count (offset=4, "
                     "need=4, size=4)");

    // wxWidgets would log the missing file by itself. The object silences that until the end of
    // the test.
    const wxLogNull silent;
    EXPECT_FALSE(LoadAgentDocument(folder.Path("none.agents"), document, error));
    EXPECT_TRUE(document.agents.empty());
}

// A few kilobytes would take gigabytes of memory. What can't be loaded isn't saved, either.
TEST_F(FormatsAgentDocumentFile, RefusesAgentsThatGrowBeyondReason) {
    // One agent stays under the limit of 100000 tags, two have 100002. An int tag of zeros takes 8
    // bytes, 4 for the length of its empty name and 4 for its value, and the last 4 bytes are the
    // count of the string tags. The other bomb has a text of 16777216 bytes: two of them reach the
    // limit, and the counts and lengths around them pass it.
    constexpr std::uint32_t count = 50001;
    const std::string text = Number(0) + Number(1) + Counted("") + Counted(std::string(0x1000000, 't'));
    const std::pair<std::string, const char*> bombs[] = {
        {Number(count) + std::string(count * 8 + 4, '\0'), "100000 tags"}, {text, "33554432 bytes"}};
    for (const auto& [content, limit] : bombs) {
        const std::string bomb = PackedChunk("DSAG", "Bomb", content);
        AgentDocument document = Load("PRAY" + eggs + bomb);
        const wxString path = folder.Write("bomb.agents", "PRAY" + eggs + bomb + bomb);
        // The eggs are agent 0, so this doubles the bomb.
        document.agents.push_back(document.agents[1]);
        EXPECT_FALSE(SaveAgentDocument(path, document, error));
        EXPECT_TRUE(error.StartsWith("With agent 'Bomb'")) << error;

        // The refused save must leave the file at this path as it was, since this load has to meet
        // the two bombs that were written there.
        EXPECT_FALSE(LoadAgentDocument(path, document, error));
        EXPECT_EQ(error,
                  wxString::Format("Refusing to load agent 'Bomb': the file's agents hold more than %s in "
                                   "total (likely malformed file)",
                                   limit));
    }
}

TEST_F(FormatsAgentDocumentFile, FilesThatCouldNotBeReadAgainAreNotWritten) {
    const ChunkContent large(std::vector<std::uint8_t>(largestPrayContent + 1), {1}); // as if it were packed
    AgentDocument document;
    document.agents = {PumpAgent()};
    document.files = {{"large.wav", true, large}};
    // The file exists before the save, to show that a refusal doesn't destroy what is already
    // there.
    EXPECT_FALSE(SaveAgentDocument(folder.Write("kept.agents", "kept"), document, error));
    EXPECT_TRUE(error.Contains("'large.wav' is larger than 256 MB") && error.Contains("Untick")) << error;
    EXPECT_EQ(folder.Read("kept.agents"), "kept");
}

TEST_F(FormatsAgentDocumentFile, RefusesWhatTheGamesCannotRead) {
    // Builds a document that can be saved, with one agent and three files, and lets the case spoil
    // it. The agent is passed along as a second reference into the same document, so most cases
    // need no more than that.
    const auto document = [](auto change) {
        AgentDocument changed;
        changed.agents = {PumpAgent()};
        changed.files.resize(3, {"pump.wav"});
        change(changed, changed.agents[0]);
        return changed;
    };
    using Document = AgentDocument&;
    using Agent = AgentBlock&;
    const std::string name128(128, 'n');
    const std::string itsStart = std::string(40, 'n') + "...";
    const struct {
        AgentDocument document;
        std::string error;
    } cases[] = {
        {document([](Document, Agent agent) {
             // This case is at the edge of what is allowed and must be saved: a name of 127 bytes,
             // two descriptions with the language 6, and the categories 7, 10 and 12.
             agent.chunkName.resize(127, 'n');
             agent.descriptions = {{6, ""}, {6, ""}, {0, ""}};
             agent.dependencies = {{"a", 7}, {"a", 10}, {"a", 12}};
         }),
         ""},
        {document([](Document, Agent agent) { agent.chunkName.clear(); }),
         "Agent block 0 has an empty chunk name"},
        {document([&](Document, Agent agent) { agent.chunkName = name128; }),
         "Agent block '" + itsStart + "' name exceeds the PRAY chunk-name field (127-byte) limit"},
        {document([](Document changed, Agent agent) {
             // Three faults at once show the order of the checks, as the dependency is reported
             // before the script and the file. The message counts dependencies from 1, so index 1
             // is called 2, while agent blocks and FILE chunks are counted from 0.
             agent.dependencies[1] = {"", 0};
             agent.scripts[0].clear();
             changed.files[0].name.clear();
         }),
         "Agent 'Pump' dependency 2 has empty filename"},
        {document([](Document, Agent agent) { agent.dependencies[0].category = 8; }),
         "Agent 'Pump' dependency 'pump.c16' has invalid category 8 (engine rejects this value)"},
        {document([](Document, Agent agent) { agent.scripts[1].clear(); }), "Agent 'Pump' script 2 is empty"},
        {document([](Document, Agent agent) { agent.descriptions[0].language = 1; }),
         "Agent 'Pump' has multiple descriptions for language 'German'"},
        {document([](Document changed, Agent) { changed.files[2].name.clear(); }),
         "FILE chunk 2 has an empty chunk name"},
        {document([&](Document changed, Agent) { changed.files[1].name = name128; }),
         "FILE chunk '" + itsStart + "' name exceeds the PRAY chunk-name field (127-byte) limit"},
    };
    for (const auto& c : cases) {
        error.clear();
        EXPECT_EQ(SaveAgentDocument(folder.Path("checked.agents"), c.document, error), c.error.empty());
        EXPECT_EQ(error, c.error);
        // A missing file reads as empty, so this tells that a refused document leaves no file
        // behind.
        EXPECT_EQ(folder.Read("checked.agents").empty(), !c.error.empty());
        // The file of a successful case would otherwise still be there when the next one expects
        // none.
        std::filesystem::remove(folder.path / "checked.agents");
    }
}
