/*
 * Edits COB documents and checks what must stay in step with the edit. Agents, scripts and files
 * are addressed by a NodeKey made of kind, agent index and item index, so a removal shifts the
 * keys behind it. RemoveCobItem also has to renumber blockOrder and return the key to select next.
 * KeyAfterRemoval does the same sum for keys held elsewhere. Most cases start from PumpCob, a
 * document with two agents and one embedded file.
 */
#include "cobeditor/CobDocumentEdits.h"

#include <set>

#include "cobeditor/CobNodes.h"
#include "cobeditor/PumpCob.h"
#include "formats/CobWriter.h"

namespace {

// Writes the block order as text such as "F1A2". The letters stand in the order of the
// CobBlockKind values and have to be changed together with them.
std::string Order(const CobDocument& document) {
    const char* const kinds = "AIFU";
    std::string order;
    for (const CobBlockRef& block : document.blockOrder)
        order += kinds[static_cast<int>(block.kind)] + std::to_string(block.index);
    return order;
}

} // namespace

// A new document has to pass the check for saving as it is. Only one for Creatures 2 starts with
// an install script.
TEST(CobeditorCobDocumentEdits, NewDocumentsCanBeSaved) {
    for (const CobGame game : {CobGame::Creatures1, CobGame::Creatures2}) {
        const CobDocument document = NewCobDocument(game);
        std::string error;
        EXPECT_TRUE(ValidateCob(document, error)) << error;
        EXPECT_EQ(document.agents[0].name, "New Agent");
        EXPECT_EQ(document.agents[0].installScripts.size(), game == CobGame::Creatures2 ? 1u : 0u);
    }
}

TEST(CobeditorCobDocumentEdits, RemovalsKeepTheOrderAndLeadOn) {
    // The order begins as F1A2U0I0A0A1F0. Without agent 0 its block goes, A2 becomes A1 and A1
    // becomes A0, while the blocks of other kinds keep place and number. The next key keeps its
    // index if an item follows, and falls back by one if the last was removed. Removing a script
    // or a required file leaves the blocks alone.
    const struct {
        NodeKey removed;
        const char* order;
        NodeKey next;
    } cases[] = {
        {{CobNode::Agent, 0}, "F1A1U0I0A0F0", {CobNode::Agent, 0}},
        {{CobNode::Agent, 2}, "F1U0I0A0A1F0", {CobNode::Agent, 1}},
        {{CobNode::EmbeddedFile, 0, 0}, "F0A2U0I0A0A1", {CobNode::EmbeddedFile, 0, 0}},
        {{CobNode::EventScript, 0, 1}, "F1A2U0I0A0A1F0", {CobNode::EventScript, 0, 0}},
        {{CobNode::RequiredFile, 0, 0}, "F1A2U0I0A0A1F0", {CobNode::RequiredFile, 0, 0}},
    };
    for (const auto& each : cases) {
        CobDocument document = PumpCob();
        document.agents.push_back(document.agents[1]);
        document.embeddedFiles.push_back({});
        // The order is mixed on purpose, so that code which sorts or rebuilds the blocks would be
        // noticed.
        document.blockOrder = {{CobBlockKind::EmbeddedFile, 1}, {CobBlockKind::Agent, 2},
                               {CobBlockKind::Unknown, 0},      {CobBlockKind::Author, 0},
                               {CobBlockKind::Agent, 0},        {CobBlockKind::Agent, 1},
                               {CobBlockKind::EmbeddedFile, 0}};
        EXPECT_EQ(RemoveCobItem(document, each.removed), each.next);
        EXPECT_EQ(Order(document), each.order);
    }
}

// When a group becomes empty there is no neighbour to select, so the key of the group is returned.
// An install script leads to its agent instead.
TEST(CobeditorCobDocumentEdits, TheLastItemLeadsToItsGroup) {
    CobDocument document = PumpCob();
    document.agents[1].eventScripts = {""};
    document.agents[1].requiredFiles = {{}};
    EXPECT_EQ(RemoveCobItem(document, {CobNode::EventScript, 1}), (NodeKey{CobNode::EventScripts, 1}));
    EXPECT_EQ(RemoveCobItem(document, {CobNode::RequiredFile, 1}), (NodeKey{CobNode::RequiredFiles, 1}));
    EXPECT_EQ(RemoveCobItem(document, {CobNode::EmbeddedFile}), (NodeKey{CobNode::EmbeddedFiles}));
    EXPECT_EQ(RemoveCobItem(document, {CobNode::InstallScript, 1}), (NodeKey{CobNode::Agent, 1}));
}

// An empty text means that no question is asked. An event script that is blank or holds only endm
// goes without one, but a lone comment is worth asking about. Names in the question count from 1:
// index 2 is "Event Script 3", and the nameless agent 1 is "Agent 2".
TEST(CobeditorCobDocumentEdits, AsksAboutWhatNothingBringsBack) {
    CobDocument document = PumpCob();
    document.agents[1].eventScripts = {"", "endm", "* why"};
    const struct {
        NodeKey key;
        std::string text;
    } cases[] = {
        {{CobNode::Agent, 0}, "Remove the agent 'Pump'? Any open script tabs for it will be closed."},
        {{CobNode::Agent, 1}, "Remove the agent 'Agent 2'? Any open script tabs for it will be closed."},
        {{CobNode::EventScript, 1, 0}, ""},
        {{CobNode::EventScript, 1, 1}, ""},
        {{CobNode::EventScript, 1, 2},
         "Remove 'Agent 2 - Event Script 3'? Any open script tab for it will be closed."},
        {{CobNode::RemoveScript, 1}, ""},
        {{CobNode::RequiredFile, 0, 0}, ""},
        {{CobNode::EmbeddedFile}, "Remove the embedded file 'gat2.wav'?"},
    };
    for (const auto& [key, text] : cases)
        EXPECT_EQ(AskAboutRemoval(document, key).text.utf8_string(), text);
    // Without its event scripts the agent holds nothing worth keeping, so even a whole agent goes
    // without a question.
    document.agents[1].eventScripts.clear();
    EXPECT_EQ(AskAboutRemoval(document, {CobNode::Agent, 1}).text, "");
}

// Each script tells where it was.
TEST(CobeditorCobDocumentEdits, KeysFollowTheirScripts) {
    const auto makeDocument = [] {
        CobDocument document = NewCobDocument(CobGame::Creatures2);
        document.agents.resize(3);
        for (CobAgent& agent : document.agents) {
            agent.installScripts.resize(1);
            agent.eventScripts.resize(3);
        }
        int number = 0;
        // FindCobScript returns null for nodes that are no scripts. The others get a running
        // number as their text, so a key that leads to the wrong script shows at once.
        for (const DocumentNode& node : ListCobNodes(document))
            if (std::string* script = FindCobScript(document, node.key)) *script = std::to_string(++number);
        return document;
    };
    const CobDocument before = makeDocument();
    // Middle and last agent, first and last script: with the last ones no key may move, with the
    // others those behind must move up by one.
    for (const NodeKey removed : {NodeKey{CobNode::Agent, 1}, NodeKey{CobNode::Agent, 2},
                                  NodeKey{CobNode::EventScript, 1, 0}, NodeKey{CobNode::EventScript, 1, 2}}) {
        CobDocument after = before;
        RemoveCobItem(after, removed);
        for (const DocumentNode& node : ListCobNodes(before)) {
            const std::string* script = FindCobScript(before, node.key);
            // Scripts that go with the removed item have no new key, so they are left out.
            if (!script || GoesWith(removed, node.key)) continue;
            const std::string* moved = FindCobScript(after, KeyAfterRemoval(removed, node.key));
            ASSERT_TRUE(moved);
            EXPECT_EQ(*moved, *script);
        }
    }
}

// Agent 1 names the sound in a script and gets the file as a requirement. Agent 2 writes it in
// capitals in its remove script and gets none. Agent 3 already requires it, and there the case of
// the name makes no difference, so it is not added twice.
TEST(CobeditorCobDocumentEdits, EmbeddedFilesBecomeRequiredWhereScriptsNameThem) {
    CobDocument document = PumpCob();
    document.agents.resize(4);
    document.agents[1].eventScripts = {"snde abcd"};
    document.agents[2].removeScript = "snde ABCD";
    document.agents[3].installScripts = {"snde abcd"};
    document.agents[3].requiredFiles = {{CobSound, "ABCD.WAV"}};
    // The new file goes behind the one that PumpCob brings along, hence index 1.
    EXPECT_EQ(AddEmbeddedFile(document, {CobSound, 0, "abcd.wav", {}}, document.agents),
              (NodeKey{CobNode::EmbeddedFile, 0, 1}));
    EXPECT_EQ(document.agents[0].requiredFiles.size(), 2u);
    ASSERT_EQ(document.agents[1].requiredFiles.size(), 1u);
    EXPECT_EQ(document.agents[1].requiredFiles[0].name, "abcd.wav");
    EXPECT_EQ(document.agents[1].requiredFiles[0].type, CobSound);
    EXPECT_TRUE(document.agents[2].requiredFiles.empty());
    EXPECT_EQ(document.agents[3].requiredFiles.size(), 1u);
}
