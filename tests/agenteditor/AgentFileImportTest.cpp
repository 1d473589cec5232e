/*
 * Checks how a list of files becomes part of an agent document. Script text is split by
 * CutAtRemoveScript into an install part and a removal part, and AddRemovals merges removals into
 * the remove script an agent already has. Other files are bundled in the document and listed as
 * dependencies, with a category taken from the extension. The first tests feed strings to these
 * helpers; the later ones run ImportAgentFiles on files in a TestFolder and compare the changed
 * document with the returned failures, removals and last node.
 */
#include "agenteditor/AgentFileImport.h"

#include "agenteditor/AgentNodes.h"
#include "agenteditor/StoredFileNames.h"
#include "formats/SampleAgents.h"
#include "support/TestFolder.h"

TEST(AgenteditorAgentFileImport, TheExtensionTellsTheCategory) {
    // Case doesn't matter, and only the part behind the last dot counts, so "a.b.pray" gives 11. A
    // dot in the folder part is no extension: "dir.gen\\a.catal" is 7, not the 3 of "gen". Names
    // with an unknown extension, with none, or with nothing before the dot (".wav") fall back to
    // 2.
    const std::pair<const char*, std::uint32_t> cases[] = {
        {"ball.S16", 2},  {"music.MNG", 1}, {"readme.txt", 2}, {"x.blk32", 6},        {"x.oeshad", 12},
        {"a.gno", 3},     {"a.att", 4},     {"catalogue", 2},  {"norn.creature", 10}, {"dir.gen\\a.catal", 7},
        {"a.b.pray", 11}, {".wav", 2}};
    for (const auto& [name, category] : cases)
        EXPECT_EQ(DependencyCategoryFromExtension(StoredFileExtension(name)), category) << name;
}

// The cut is made at a line whose first word is rscr, in either case and even with a comma behind
// it; a commented rscr, a longer word such as rscrx or one later in the line doesn't count. The
// rscr itself is dropped, while text behind it on the line and the comment above it go to the
// removal. Blank lines at the end of a part are trimmed, and a part that isn't empty ends with one
// newline. In the last case the event script closed by endm returns to the install part with its
// comment, but the unclosed one stays in the removal.
TEST(AgenteditorAgentFileImport, AFileIsCutAtItsRemoveScript) {
    const struct {
        std::string text;
        std::string install;
        std::string removal;
    } cases[] = {
        {"", "", ""},
        {" \n\t\n", "", ""},
        {"* only a comment\n\n", "* only a comment\n", ""},
        {"inst\nendm\n\n* Goes\n\nrscr\nkill targ\n \n", "inst\nendm\n", "* Goes\n\nkill targ\n"},
        {"\ninst\n\n\t\n  RSCR\tkill targ\nnext", "\ninst\n", "kill targ\nnext\n"},
        {"rscr, enum 2 21 1 kill targ next", "", "enum 2 21 1 kill targ next\n"},
        {"rscr\n", "", ""},
        {"inst\n*rscr\nrscrx\nouts rscr\n", "inst\n*rscr\nrscrx\nouts rscr\n", ""},
        {"inst\n* Goes\nrscr\nkill targ\nendm\n\n* Push\nscrp 1 2 3 4\nstop\nendm\nscrp 1 2 3 5\nstop\n",
         "inst\n\n* Push\nscrp 1 2 3 4\nstop\nendm\n", "* Goes\nkill targ\nendm\n\nscrp 1 2 3 5\nstop\n"},
    };
    for (const auto& [text, install, removal] : cases) {
        const AgentScripts scripts = CutAtRemoveScript(text);
        EXPECT_EQ(scripts.install, install) << text;
        EXPECT_EQ(scripts.removal, removal) << text;
    }
}

// Text behind a closing endm would no longer belong to the script, so AppendToScript first takes
// that endm out, even when a comment follows it. An endm with more code after it stays, and so
// does one that closes a scrp block. A missing final newline is added, so "inst" becomes
// "inst\nkill targ\n" and the two commands never share a line.
TEST(AgenteditorAgentFileImport, NothingIsAddedBehindTheEndOfAScript) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"inst", "inst\n"},
        {"inst\nENDM\n", "inst\n\n"},
        {"inst endm * done", "inst  * done\n"},
        {"endm\ninst\n", "endm\ninst\n"},
        {"* nothing yet\nendm\n", "* nothing yet\n\n"},
        {"scrp 1 2 3 4\nstop\nendm\n", "scrp 1 2 3 4\nstop\nendm\n"},
    };
    for (const auto& [before, kept] : cases) {
        std::string script = before;
        AppendToScript(script, "kill targ\n");
        EXPECT_EQ(script, kept + "kill targ\n");
    }
}

// An older removal is replaced only when the new one covers it: both old scrx lines return in the
// three new ones, so just the new text remains. Otherwise the new text goes behind the old. With
// "next\nnext\n" the removal is already there and nothing is added. The indented kill targ inside
// doif doesn't cover the unconditional one, so both are kept.
TEST(AgenteditorAgentFileImport, ANewerRemovalTakesTheOlderOnesPlace) {
    const struct {
        std::string before;
        std::string removal;
        std::string after;
    } cases[] = {
        {"", "kill targ\n", "kill targ\n"},
        {"scrx 2 21 1 1\nscrx 2 21 1 9\n", "scrx 2 21 1 1\nscrx 2 21 1 3\nscrx 2 21 1 9\n",
         "scrx 2 21 1 1\nscrx 2 21 1 3\nscrx 2 21 1 9\n"},
        {"scrx 2 21 1 9", "scrx 2 21 2 9\nscrx 2 21 2 1\n", "scrx 2 21 1 9\nscrx 2 21 2 9\nscrx 2 21 2 1\n"},
        {"scrx 2 21 5 9\n", "scrx 2 21 1 9\n", "scrx 2 21 5 9\nscrx 2 21 1 9\n"}, // of an earlier release
        {"next\nnext\n", "next\n", "next\nnext\n"},
        {"kill targ\n", "doif va00 eq 1\n    kill targ\nendi\n",
         "kill targ\ndoif va00 eq 1\n    kill targ\nendi\n"},
    };
    for (const auto& [before, removal, after] : cases) {
        std::string script = before;
        // The script list holds 2 21 1 9 alone, so in the fourth case the line for 2 21 5 9
        // matches no script and must still survive.
        AddRemovals(script, {removal}, {"scrp 2 21 1 9\nstop\nendm\n"}, false);
        EXPECT_EQ(script, after) << before;
    }
}

TEST(AgenteditorAgentFileImport, ARemovalOfOldNumbersGoesWhenTheScriptsGetNewOnes) {
    const TestFolder folder;
    const auto removalOf = [](const std::string& type) {
        return "enum " + type + "\n    kill targ\nnext\nscrx " + type + " 9\n";
    };
    // Each file holds one event script and the removal that fits its numbers; writing the same
    // name again gives a file with new numbers.
    const auto write = [&](const char* name, const std::string& type) {
        return folder.Write(name, "scrp " + type + " 9\nstop\nendm\nrscr\n" + removalOf(type));
    };
    AgentDocument document;
    document.agents.resize(1);
    AgentBlock& agent = document.agents[0];
    const auto add = [&](const std::vector<wxString>& paths) {
        ImportAgentFiles(document, paths, 0, true);
        return agent.removeScript;
    };
    EXPECT_EQ(add({write("ball.cos", "2 21 46"), write("dog.cos", "2 13 47")}),
              removalOf("2 21 46") + removalOf("2 13 47"));
    // With no install scripts left in the agent, the import must not keep removals for the old
    // numbers: 2 21 46 and 2 13 47 disappear and only those for 64 and 65 remain.
    agent.scripts.clear();
    EXPECT_EQ(add({write("ball.cos", "2 21 64"), write("dog.cos", "2 13 65")}),
              removalOf("2 21 64") + removalOf("2 13 65"));
    // This time the scripts of the previous import are still in the agent, so their removals stay
    // and the new one is appended.
    EXPECT_EQ(add({write("bell.cos", "2 13 66")}),
              removalOf("2 21 64") + removalOf("2 13 65") + removalOf("2 13 66"));
    // No script in the agent has the numbers 2 21 5, but as it still has other scripts, the text
    // is kept.
    agent.removeScript = removalOf("2 21 5"); // what an earlier release has left
    EXPECT_EQ(add({write("lamp.cos", "2 21 67")}), removalOf("2 21 5") + removalOf("2 21 67"));
}

TEST(AgenteditorAgentFileImport, AddsWhatItCan) {
    const TestFolder folder;
    AgentDocument document;
    // Scripts should reach the pump agent at index 1, since an egg agent can't take them and the
    // pump is the first that can.
    document.agents = {EggAgent(), PumpAgent(), {}};
    document.agents[1].dependencies = {{"pump.S16", 5}};
    // Two of the six paths succeed. A failure doesn't stop the rest: pump.S16 is still bundled
    // after none.cos could not be read.
    const AgentImport result =
        ImportAgentFiles(document,
                         {folder.Write("a.COS", "inst\r\nrscr\r\nkill targ"), folder.Path("none.cos"),
                          folder.Write("pump.S16", "pixels"), folder.Write("b.cos", "rscr"),
                          folder.Write("\u4e2d.wav", "x"), folder.Write("c.cos", "\xef\xbb\xbf* \u4e2d")},
                         AgentForScripts(document, {}, -1), false);

    const AgentBlock& pump = document.agents[1];
    // The CRLF line ends of a.COS have become plain newlines.
    EXPECT_EQ(pump.scripts.back(), "inst\n");
    EXPECT_EQ(pump.removeScript, "enum 1 2 3 kill targ next\nkill targ\n");
    // Only the text this import added is reported, not the removal the pump already had.
    EXPECT_EQ(result.removals, std::vector<std::string>{"kill targ\n"});
    ASSERT_EQ(document.files.size(), 1u);
    EXPECT_EQ(document.files[0].name, "pump.S16");
    EXPECT_TRUE(document.files[0].compressed);
    EXPECT_EQ(Text(document.files[0].data), "pixels");
    // The pump already listed pump.S16, so it gets no second entry, and its own category 5 is no
    // obstacle. The egg agent and the empty one didn't list it and each gain one.
    EXPECT_EQ(pump.dependencies.size(), 1u);
    EXPECT_EQ(AgentNodeLabel(document, {AgentNode::Dependency, 0, 1}), "pump.S16 (Images)");
    EXPECT_EQ(document.agents[2].dependencies.size(), 1u);
    EXPECT_EQ(result.last, (NodeKey{AgentNode::File, 0, 0}));

    // Failures keep the order of the paths. A file with a bare rscr counts as having no content,
    // and Chinese characters are refused both in a stored name and in script text.
    ASSERT_EQ(result.failures.size(), 4u);
    EXPECT_TRUE(result.failures[0].StartsWith("none.cos: ")) << result.failures[0];
    EXPECT_EQ(result.failures[1], "b.cos: no script content was found");
    EXPECT_TRUE(result.failures[2].Contains("can't store them")) << result.failures[2];
    EXPECT_TRUE(result.failures[3].StartsWith("c.cos: ")) << result.failures[3];
}

TEST(AgenteditorAgentFileImport, ANewerVersionOfAFileBringsNoSecondRemoval) {
    const TestFolder folder;
    AgentDocument document;
    document.agents.resize(1);
    AgentBlock& agent = document.agents[0];
    // The second pass writes other text under the same name. The install script is added beside
    // the first, not in its place, but the equal removal appears once.
    for (const char* text : {"inst\nrscr\nkill targ\n", "slow\nrscr\nkill targ\n"})
        ImportAgentFiles(document, {folder.Write("lamp.cos", text)}, 0, true);
    EXPECT_EQ(agent.scripts, (std::vector<std::string>{"inst\n", "slow\n"}));
    EXPECT_EQ(agent.removeScript, "kill targ\n");

    const AgentImport other =
        ImportAgentFiles(document, {folder.Write("b.cos", "rscr\nscrx 2 21 1 1")}, 0, true);
    EXPECT_EQ(agent.removeScript, "kill targ\nscrx 2 21 1 1\n");
    EXPECT_EQ(other.removals, std::vector<std::string>{"scrx 2 21 1 1\n"});

    ImportAgentFiles(document, {folder.Write("lamp.cos", "fast\nrscr\nkill targ\n")}, 0, true);
    EXPECT_EQ(agent.removeScript, "kill targ\nscrx 2 21 1 1\n");
    // This text is the beginning of the existing line "scrx 2 21 1 1". Whole lines are compared,
    // so it counts as new and is added.
    ImportAgentFiles(document, {folder.Write("c.cos", "rscr\nscrx 2 21 1")}, 0, true);
    EXPECT_EQ(agent.removeScript, "kill targ\nscrx 2 21 1 1\nscrx 2 21 1\n");
}

TEST(AgenteditorAgentFileImport, ScriptsNeedAnAgentThatHasSome) {
    const TestFolder folder;
    const wxString script = folder.Write("a.txt", "inst");
    AgentDocument document;
    document.agents = {EggAgent()};
    EXPECT_EQ(AgentForScripts(document, NodeKey{AgentNode::Properties, 0}, 0), -1);
    // Two scripts are refused for the same reason, yet the message appears once.
    const AgentImport refused = ImportAgentFiles(document, {script, script}, -1, true);
    EXPECT_FALSE(refused.last);
    EXPECT_EQ(refused.failures,
              std::vector<wxString>{"Add an agent block to this document before adding scripts."});

    // Agents 1 and 2 are now default blocks that can hold scripts. The agent of the selected node
    // wins if it can take them; otherwise the index passed last is used, and if that is -1 or out
    // of range, the first suitable agent. A File key belongs to no agent, so its 1 is ignored and
    // the answer is 2.
    document.agents.resize(3);
    EXPECT_EQ(AgentForScripts(document, {}, -1), 1);
    EXPECT_EQ(AgentForScripts(document, NodeKey{AgentNode::Files}, 3), 1);
    EXPECT_EQ(AgentForScripts(document, NodeKey{AgentNode::StringTag, 1, 5}, 2), 1);
    EXPECT_EQ(AgentForScripts(document, NodeKey{AgentNode::File, 1}, 2), 2);
    EXPECT_EQ(AgentForScripts(document, NodeKey{AgentNode::Agent, 0}, 2), 2);
    const AgentImport added = ImportAgentFiles(document, {script}, 2, true);
    EXPECT_EQ(added.last, (NodeKey{AgentNode::InstallScript, 2, 0}));
    EXPECT_EQ(document.agents[2].scripts, std::vector<std::string>{"inst\n"});
}
