/*
 * Checks what removing a selection of tree items does to a document. AgentRemoval is built from a
 * document and the keys to remove; its question, its next selection and the new places of the
 * remaining keys can be read from it, while the document changes only in Apply. The keys always
 * mean positions before the removal, also when Takes and Moved are asked afterwards. Most tests
 * start from the same small sample, and the last one tries random selections.
 */
#include "agenteditor/AgentRemoval.h"

#include <random>

#include "agenteditor/AgentNodes.h"
#include "formats/SampleAgents.h"

namespace {

// Gives each agent the same lists, with texts that show which entry is left after a removal. The
// description in language 3 is empty, as removing an empty one needs no question. AsLoaded comes
// last, on the finished agent, with bytes that carry its name so that IsSavedAsLoaded can look for
// them.
AgentBlock Named(const char* name, std::vector<AgentDependency> dependencies = {}) {
    AgentBlock agent;
    agent.chunkName = name;
    agent.scripts = {"one", "two", "three", "four"};
    agent.descriptions = {{0, "a"}, {1, "b"}, {2, "c"}, {3, ""}};
    agent.customIntTags = {{"int", 1}};
    agent.customStringTags = {{"text", "1"}, {"more", "2"}};
    agent.dependencies = std::move(dependencies);
    return AsLoaded(agent, std::string("left in ") + name);
}

// Agent A, file x, agent B, a chunk, file X, agent C, two files y.
AgentDocument Sample() {
    using enum ChunkKind;
    // The names test how dependencies are matched: "x" and "X" differ only in case and count as
    // two files, while "y" exists twice, so one of them can go without leaving a dependency on it
    // unmet.
    AgentDocument document;
    document.agents = {Named("A", {{"x", 2}, {"y", 2}}), Named("B", {{"y", 2}}), Named("C", {{"X", 2}})};
    document.files = {{"x"}, {"X"}, {"y"}, {"y"}};
    document.preservedChunks = {{PackChunkType("GLST"), "list", {}}};
    document.chunkOrder = {{Agent, 0}, {File, 0},  {Agent, 1}, {Preserved, 0},
                           {File, 1},  {Agent, 2}, {File, 2},  {File, 3}};
    return document;
}

// The order of the chunks by their names, and each agent's dependencies.
std::string Outline(const AgentDocument& document) {
    // The untouched sample reads "A(xy)xB(y)listXC(X)yy". Names are looked up through the indexes
    // in chunkOrder, so an index that was not adjusted after a removal shows up as a wrong name or
    // makes at() throw.
    std::string outline;
    for (const auto& [kind, index] : document.chunkOrder) {
        const auto at = static_cast<std::size_t>(index);
        if (kind == ChunkKind::File) outline += document.files.at(at).name;
        if (kind == ChunkKind::Preserved) outline += document.preservedChunks.at(at).name;
        if (kind != ChunkKind::Agent) continue;
        outline += document.agents.at(at).chunkName + "(";
        for (const AgentDependency& dependency : document.agents[at].dependencies)
            outline += dependency.name;
        outline += ")";
    }
    return outline;
}

} // namespace

TEST(AgenteditorAgentRemoval, TakesWhatBelongsToAnItem) {
    const struct {
        std::vector<NodeKey> keys;
        std::string left;
        // The item to select afterwards: the one that moved into the gap, or else the one before
        // it, or the group when its list has become empty. Removing agent 1 selects 1 again,
        // removing agent 2, the last, selects 1. Selections of several items lead to the first
        // agent.
        NodeKey next;
    } cases[] = {
        {{{AgentNode::Agent, 1}}, "A(xy)xlistXC(X)yy", {AgentNode::Agent, 1}},
        {{{AgentNode::Agent, 2}}, "A(xy)xB(y)listXyy", {AgentNode::Agent, 1}},
        {{{AgentNode::File, 0, 0}}, "A(y)B(y)listXC(X)yy", {AgentNode::File, 0, 0}},
        {{{AgentNode::File, 0, 3}}, "A(xy)xB(y)listXC(X)y", {AgentNode::File, 0, 2}}, // the other "y" stays
        {{{AgentNode::File, 0, 3}, {AgentNode::File, 0, 2}}, "A(x)xB()listXC(X)", {AgentNode::Agent}},
        {{{AgentNode::OtherChunk}}, "A(xy)xB(y)XC(X)yy", {AgentNode::Agent}},
        {{{AgentNode::Dependency, 0, 1}}, "A(x)xB(y)listXC(X)yy", {AgentNode::Dependency, 0, 0}},
        {{{AgentNode::Dependency, 1, 0}}, "A(xy)xB()listXC(X)yy", {AgentNode::Dependencies, 1}},
        {{{AgentNode::Agent, 0},
          {AgentNode::File, 0, 1},
          {AgentNode::Agent, 1},
          {AgentNode::Dependency, 0, 0}},
         "xlistC()yy",
         {AgentNode::Agent}},
        {{{AgentNode::File, 0, 4}, {AgentNode::Agent, 3}, {AgentNode::Files}}, "A(xy)xB(y)listXC(X)yy", {}},
    };
    // Removing one file "y" keeps the dependencies on it, and removing both takes them from A and
    // B. Removing a dependency leaves its file. The last case has an index past each list and a
    // group, none of which can be removed, so the document stays whole and next is the default
    // key.
    for (const auto& [keys, left, next] : cases) {
        AgentDocument document = Sample();
        const AgentRemoval removal(document, keys);
        removal.Apply(document);
        EXPECT_EQ(Outline(document), left);
        EXPECT_EQ(removal.next, next) << left;
    }
}

TEST(AgenteditorAgentRemoval, TakesItemsOutOfTheirLists) {
    AgentDocument document = Sample();
    document.agents[0].hasRemoveScript = true;
    document.agents[0].removeScript = "kill";
    // Both script keys count in the original list: without 0 and 2, "one, two, three, four"
    // becomes "two, four". Taking out index 0 must not shift what the other key means.
    const AgentRemoval removal(document, {{AgentNode::InstallScript, 0, 2},
                                          {AgentNode::InstallScript, 0, 0},
                                          {AgentNode::Description, 0, 1},
                                          {AgentNode::IntTag, 0, 0},
                                          {AgentNode::StringTag, 0, 0},
                                          {AgentNode::RemoveScript, 0}});
    removal.Apply(document);
    const AgentBlock& agent = document.agents[0];
    EXPECT_EQ(agent.scripts, (std::vector<std::string>{"two", "four"}));
    EXPECT_EQ(agent.descriptions.size(), 3u);
    EXPECT_EQ(agent.descriptions[1].text, "c");
    EXPECT_TRUE(agent.customIntTags.empty());
    EXPECT_EQ(agent.customStringTags.at(0).name, "more");
    EXPECT_FALSE(agent.hasRemoveScript);
    EXPECT_EQ(agent.removeScript, "");
    // Agent A was edited, so its loaded bytes may no longer be written; B was not touched and
    // keeps its own.
    EXPECT_FALSE(IsSavedAsLoaded(document, "left in A"));
    EXPECT_TRUE(IsSavedAsLoaded(document, "left in B"));
}

TEST(AgenteditorAgentRemoval, TabsFollowTheirItems) {
    // The sample is a temporary that is gone after this statement, so Takes and Moved have to work
    // from what the constructor noted down.
    const AgentRemoval removal(Sample(), {{AgentNode::InstallScript, 2, 0},
                                          {AgentNode::InstallScript, 2, 2},
                                          {AgentNode::File, 0, 1},
                                          {AgentNode::Agent, 0}});
    const struct {
        NodeKey tab;
        // Is empty when the item of the tab is removed. Otherwise agent numbers drop by the
        // removed agents before them and items by the removed items before them: script 3 of agent
        // 2 becomes script 1 of agent 1, as agent 0 and the scripts 0 and 2 are gone.
        std::optional<NodeKey> after;
    } cases[] = {
        {{AgentNode::InstallScript, 0, 1}, {}},
        {{AgentNode::RemoveScript, 0}, {}},
        {{AgentNode::InstallScript, 1, 1}, {{AgentNode::InstallScript, 0, 1}}},
        {{AgentNode::InstallScript, 2, 0}, {}},
        {{AgentNode::InstallScript, 2, 1}, {{AgentNode::InstallScript, 1, 0}}},
        {{AgentNode::InstallScript, 2, 3}, {{AgentNode::InstallScript, 1, 1}}},
        {{AgentNode::RemoveScript, 2}, {{AgentNode::RemoveScript, 1}}},
        {{AgentNode::File, 0, 0}, {{AgentNode::File, 0, 0}}},
        {{AgentNode::File, 0, 1}, {}},
        {{AgentNode::File, 0, 3}, {{AgentNode::File, 0, 2}}},
    };
    for (const auto& [tab, after] : cases) {
        EXPECT_EQ(removal.Takes(tab), !after) << tab.kind << tab.agent << tab.item;
        // For a removed item value_or compares the result with itself, so only Takes is checked
        // there.
        EXPECT_EQ(removal.Moved(tab), after.value_or(removal.Moved(tab)))
            << tab.kind << tab.agent << tab.item;
    }
}

TEST(AgenteditorAgentRemoval, TellsThatOldNumbersStayInTheRemoveScript) {
    // Builds an agent from the given scripts and tells whether the question mentions something
    // that stays in the remove script. Without keys it removes the first install script.
    const auto tells = [](std::vector<std::string> scripts, const char* removeScript,
                          const std::vector<NodeKey>& keys = {{AgentNode::InstallScript}}) {
        AgentDocument document;
        document.agents.resize(1);
        document.agents[0].scripts = std::move(scripts);
        document.agents[0].removeScript = removeScript;
        document.agents[0].hasRemoveScript = true;
        return AgentRemoval(document, keys).question.text.Contains("stays in the");
    };
    const std::string old = "new: simp 2 21 6150 \"hatch\" 3 0 500\n";
    const std::string renumbered = "new: simp 2 21 6250 \"hatch\" 3 0 500\n";
    // The script that made 2 21 6150 goes and the one that remains makes 6250, so the remove
    // script still names numbers that no script creates. In the next case it names only 6250, and
    // there is nothing to tell.
    EXPECT_TRUE(tells({old, renumbered}, "enum 2 21 6150\n    kill targ\nnext\nenum 2 21 6250\n"));
    EXPECT_FALSE(tells({old, renumbered}, "enum 2 21 6250\n    kill targ\nnext\n"));
    EXPECT_FALSE(tells({old, old}, "scrx 2 21 6150 1\n")); // a newer version
    EXPECT_FALSE(tells({old}, "scrx 2 21 6150 1\n"));      // the newer version comes later

    const std::vector<NodeKey> two{{AgentNode::InstallScript}, {AgentNode::InstallScript, 0, 1}};
    // With two scripts removed, the third decides: if it makes other numbers the hint appears, if
    // it makes the same ones it does not. It is also left out when no install script remains or
    // when the remove script goes too.
    EXPECT_TRUE(tells({old, old, renumbered}, "scrx 2 21 6150 1\n", two));
    EXPECT_FALSE(tells({old, old, old}, "scrx 2 21 6150 1\n", two));
    EXPECT_FALSE(tells({old, old}, "scrx 2 21 6150 1\n", two));
    EXPECT_FALSE(tells({old, renumbered}, "scrx 2 21 6150 1\n", {two[0], {AgentNode::RemoveScript}}));
}

TEST(AgenteditorAgentRemoval, AsksInTheWordsOfTheItem) {
    const std::string tabs = "\nOpen script or catalogue tabs for removed items will be closed.";
    const struct {
        std::vector<NodeKey> keys;
        // An empty title and text mean that the item is removed without asking, as for a
        // dependency or an empty description.
        std::string title;
        std::string text;
    } cases[] = {
        {{{AgentNode::Agent, 1}},
         "Remove Agent",
         "Remove the agent 'B'? Any open script tabs for it will be closed."},
        {{{AgentNode::InstallScript, 1, 1}},
         "Remove Script",
         "Remove install script 2? Any open script tab for it will be closed."},
        {{{AgentNode::StringTag, 1, 1}}, "Remove Tag", "Remove tag 'more'?"},
        {{{AgentNode::File, 0, 1}},
         "Remove File",
         "Remove file chunk 'X' from the agent? Any matching Dependency entries pointing to this file will "
         "also "
         "be removed."},
        {{{AgentNode::OtherChunk}}, "Remove Chunk", "Remove preserved GLST chunk 'list'?"},
        {{{AgentNode::Description, 0, 1}}, "Remove Description", "Remove the German description?"},
        {{{AgentNode::Description, 0, 3}}, "", ""}, // which is empty
        {{{AgentNode::Dependency, 0, 0}}, "", ""},
        {{{AgentNode::Description, 0, 0}, {AgentNode::Description, 1, 0}, {AgentNode::Description, 0, 2}},
         "Remove Items",
         "Remove 3 selected items?\n• 3 descriptions"},
        {{{AgentNode::Agent, 1}, {AgentNode::Description, 1, 0}, {AgentNode::Description, 1, 1}},
         "Remove Items",
         "Remove 1 selected item?\n• 1 agent" + tabs},
        {{{AgentNode::File, 0, 1},
          {AgentNode::File, 0, 0},
          {AgentNode::IntTag, 0},
          {AgentNode::StringTag, 0}},
         "Remove Items",
         "Remove 4 selected items?\n• 2 files\n• 2 custom tags\n\nDependency entries pointing to removed "
         "files "
         "will also be removed." +
             tabs},
    };
    // Items inside a removed agent are not counted, so agent 1 with two of its descriptions is "1
    // selected item". Both kinds of tags are added up as custom tags. The texts are compared as
    // UTF-8 because of the bullets.
    for (const auto& [keys, title, text] : cases) {
        const AgentRemoval removal(Sample(), keys);
        EXPECT_EQ(removal.question.title.utf8_string(), title);
        EXPECT_EQ(removal.question.text.utf8_string(), text);
    }
}

TEST(AgenteditorAgentRemoval, OneAgentStays) {
    AgentDocument document = Sample();
    const std::vector<NodeKey> all{{AgentNode::Agent, 0}, {AgentNode::Agent, 1}, {AgentNode::Agent, 2}};
    EXPECT_TRUE(AgentRemoval(document, all).LeavesNoAgent());
    EXPECT_FALSE(AgentRemoval(document, {all[0], all[2]}).LeavesNoAgent());
    EXPECT_FALSE(AgentRemoval(document, {}).LeavesNoAgent());

    const std::vector<NodeKey> selected{
        {AgentNode::Agent, 0}, {AgentNode::Scripts, 0}, {AgentNode::File, 0, 1}};
    // The group of scripts cannot be removed, which leaves the agent and the file. Once agent 0 is
    // the only one, it has to stay as well and only the file remains.
    EXPECT_EQ(RemovableKeys(document, selected).size(), 2u);
    document.agents.resize(1);
    EXPECT_EQ(RemovableKeys(document, selected), std::vector<NodeKey>{selected[2]});
}

TEST(AgenteditorAgentRemoval, EveryKeyThatStaysLeadsToItsItem) {
    // The fixed seed gives the same selections on every run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto chance = [&](unsigned of) { return random() % of == 0; };
    for (int round = 0; round < 300; ++round) {
        AgentDocument document = Sample();
        // Numbers the 12 scripts from 0 to 11, so each can be recognised by its text. The files
        // continue with 12 to 15, which modulo 6 gives the names 0 to 3.
        int number = 0;
        for (AgentBlock& agent : document.agents)
            for (std::string& script : agent.scripts)
                script = std::to_string(number++);
        for (BundledFile& file : document.files)
            file.name = std::to_string(number++ % 6);

        std::map<NodeKey, wxString> labels;
        std::vector<NodeKey> removed;
        for (const DocumentNode& node : ListAgentNodes(document)) {
            const std::string* script = FindAgentScript(document, node.key);
            // Scripts are compared by their unique text, which tells them apart wherever they
            // move; other nodes go by their label.
            labels[node.key] = script ? wxString(*script) : node.label;
            // Agents are picked less often, since each takes all its items along. With three
            // agents at one in six, a round that would remove them all comes about once in 216 and
            // is skipped below.
            if (chance(node.key.kind == AgentNode::Agent ? 6 : 4)) removed.push_back(node.key);
        }
        const AgentRemoval removal(document, removed);
        if (removal.LeavesNoAgent()) continue;
        removal.Apply(document);
        for (const auto& [key, label] : labels) {
            if (removal.Takes(key)) continue;
            // The key is from before the removal, so it must go through Moved before it is looked
            // up in the smaller document.
            const std::string* script = FindAgentScript(document, removal.Moved(key));
            EXPECT_EQ(script ? wxString(*script) : AgentNodeLabel(document, removal.Moved(key)), label);
        }
        // Every agent, file and preserved chunk has one entry in the order, 3 + 4 + 1 = 8 at the
        // start. A removal that forgets the entry, or drops one too many, breaks the sum.
        EXPECT_EQ(document.chunkOrder.size(),
                  document.agents.size() + document.files.size() + document.preservedChunks.size());
    }
}
