/*
 * Checks the functions that change an AgentDocument without any window: adding and copying agents,
 * adding their parts, renaming files and storing the texts of tabs. Most tests start from
 * TwoPumps, make one kind of edit and then look at both the agent that was meant and its
 * neighbour. Functions that add something return a NodeKey, which the tests pass on to the label
 * and warning functions. Renaming takes two steps: FindMentions collects the places that name a
 * file, and RenameFile then changes these places, possibly several times with the same mentions.
 */
#include "agenteditor/AgentDocumentEdits.h"

#include <set>

#include "agenteditor/AgentNodes.h"
#include "formats/AgentDocumentFile.h"
#include "formats/SampleAgents.h"

namespace {

// Each agent carries its own marker text. IsSavedAsLoaded asks for that marker, so a test can tell
// which of the two agents an edit has touched.
AgentDocument TwoPumps() {
    AgentDocument document;
    document.agents = {AsLoaded(PumpAgent(), "left in 0"), AsLoaded(PumpAgent(), "left in 1")};
    document.files = {{"pump.c16"}, {"pump.wav"}};
    return document;
}

} // namespace

TEST(AgenteditorAgentDocumentEdits, NewAgentsCanBeSaved) {
    for (const AgentType type : {AgentType::DSAG, AgentType::MONK, AgentType::EGGS}) {
        AgentDocument document = NewAgentDocument(type);
        // The new document already has one agent at index 0, so the added one gets index 1.
        EXPECT_EQ(AddAgent(document, type), (NodeKey{AgentNode::Agent, 1}));
        const AgentBlock& agent = document.agents[1];
        // Eggs keep their animation string in the egg's own properties and start without a
        // description; the other types start with one description and use the general field.
        const bool isEgg = type == AgentType::EGGS;
        EXPECT_EQ(agent.chunkName, isEgg ? "New Eggs" : "New Agent");
        EXPECT_EQ(agent.descriptions.size(), isEgg ? 0u : 1u);
        EXPECT_EQ(agent.animationString, isEgg ? "" : "0");
        EXPECT_EQ(agent.egg.eggAnimationString, isEgg ? "0" : "");
        std::string fault;
        EXPECT_TRUE(ValidateAgentDocument(document, fault)) << fault;
    }
}

TEST(AgenteditorAgentDocumentEdits, AnAgentIsCopiedForTheOtherGame) {
    using enum ChunkKind;
    AgentDocument document = TwoPumps();
    // The file stands between the two agents, so the test can see both where the copy enters the
    // order and how the later agent is renumbered.
    document.chunkOrder = {{Agent, 0}, {File, 0}, {Agent, 1}};
    AgentBlock edited = document.agents[0];
    // The copy is made from the block that is passed in, not from the one in the document. Text
    // from an open tab thus reaches the copy while the agent at index 0 keeps its two scripts.
    edited.scripts = {"typed in a tab"};
    const NodeKey copy = DuplicateAgent(document, 0, edited);
    EXPECT_EQ(copy, (NodeKey{AgentNode::Agent, 1}));

    ASSERT_EQ(document.agents.size(), 3u);
    const AgentBlock& agent = document.agents[1];
    EXPECT_EQ(agent.type, AgentType::AGNT);
    EXPECT_EQ(agent.chunkName, "Pump (C3)");
    EXPECT_EQ(agent.scripts, edited.scripts);
    EXPECT_EQ(agent.webUrl, "example.org");
    EXPECT_EQ(document.agents[0].scripts.size(), 2u);
    std::string order;
    for (const auto& [kind, index] : document.chunkOrder)
        order += (kind == Agent ? "agent " : "file ") + std::to_string(index) + " ";
    // The copy comes directly behind its model as agent 1, and the former agent 1 is now agent 2,
    // still behind the file.
    EXPECT_EQ(order, "agent 0 agent 1 file 0 agent 2 ");

    // The second pump now stands at index 2. Its copy would also be called "Pump (C3)", which is
    // taken, so it gets a number.
    DuplicateAgent(document, 2, document.agents[2]);
    EXPECT_EQ(document.agents[3].chunkName, "Pump (C3) 2");
    // A block without a name gets "Agent" as its base, and the suffix names the game that the copy
    // is for: AGNT is copied for DS.
    AgentBlock unnamed;
    unnamed.type = AgentType::AGNT;
    DuplicateAgent(document, 1, unnamed);
    EXPECT_EQ(document.agents[2].chunkName, "Agent (DS)");
}

TEST(AgenteditorAgentDocumentEdits, TabsBehindAnInsertedAgentFollowIt) {
    // The arguments are a key and the index of the inserted agent. Agent 1 moves to 2 when
    // something is inserted at 1, while agent 0 stays where it is.
    EXPECT_EQ(KeyAfterInsertedAgent({AgentNode::InstallScript, 1, 3}, 1),
              (NodeKey{AgentNode::InstallScript, 2, 3}));
    EXPECT_EQ(KeyAfterInsertedAgent({AgentNode::InstallScript, 0, 3}, 1),
              (NodeKey{AgentNode::InstallScript, 0, 3}));
    // Files belong to no agent, so their keys stay the same even when the insertion is at index 0.
    EXPECT_EQ(KeyAfterInsertedAgent({AgentNode::File, 0, 3}, 0), (NodeKey{AgentNode::File, 0, 3}));
}

TEST(AgenteditorAgentDocumentEdits, DescriptionsTakeTheNextFreeLanguage) {
    AgentDocument document;
    document.agents = {{}};
    document.agents[0].descriptions = {{0, ""}, {3, ""}};
    std::vector<std::uint32_t> languages;
    // AddDescription returns no key once no language is free, which ends the loop. With 0 and 3
    // taken, the gaps 1 and 2 are filled first, then 4 and 5 follow.
    while (const auto key = AddDescription(document, 0))
        languages.push_back(document.agents[0].descriptions.at(static_cast<std::size_t>(key->item)).language);
    EXPECT_EQ(languages, (std::vector<std::uint32_t>{1, 2, 4, 5}));
}

TEST(AgenteditorAgentDocumentEdits, EachAdditionMakesTheAgentsChunkAnew) {
    // Each entry adds one part to agent 1. The loop below can then require that agent 1 is written
    // anew while agent 0 is still saved as it was loaded.
    const std::function<NodeKey(AgentDocument&)> additions[] = {
        [](AgentDocument& document) { return *AddDescription(document, 1); },
        [](AgentDocument& document) { return AddDependency(document, 1, "a.WAV"); },
        [](AgentDocument& document) { return AddInstallScript(document, 1); },
        [](AgentDocument& document) { return AddRemoveScript(document, 1); },
        [](AgentDocument& document) { return AddCustomTag(document, 1, true, "new"); },
        [](AgentDocument& document) { return AddCustomTag(document, 1, false, "new"); },
    };
    for (const auto& add : additions) {
        AgentDocument document = TwoPumps();
        const NodeKey key = add(document);
        EXPECT_EQ(key.agent, 1);
        EXPECT_NE(AgentNodeLabel(document, key), "") << key.kind;
        EXPECT_FALSE(IsSavedAsLoaded(document, "left in 1")) << key.kind;
        EXPECT_TRUE(IsSavedAsLoaded(document, "left in 0")) << key.kind;
    }
    AgentDocument document = TwoPumps();
    // The category in the label comes from the extension, whose case does not matter.
    EXPECT_EQ(AgentNodeLabel(document, AddDependency(document, 0, "a.WAV")), "a.WAV (Sounds)");
}

TEST(AgenteditorAgentDocumentEdits, TagsThatNoGameFindsAreToldOf) {
    // A name counts as a duplicate only among tags of its own kind: "other" exists as a string, so
    // an integer of that name is accepted. Names that the agent's type itself uses count too,
    // which is why "Web URL" is taken for DSAG but free for EGGS.
    const struct {
        AgentType type;
        bool isInt;
        const char* name;
        const char* warning;
    } cases[] = {
        {AgentType::DSAG, false, "", "Empty"},
        {AgentType::DSAG, true, "", "Empty"},
        {AgentType::DSAG, false, "mine", ""},
        {AgentType::DSAG, false, "other", "Duplicate"},
        {AgentType::DSAG, true, "other", ""},
        {AgentType::DSAG, false, "Web URL", "Duplicate"},
        {AgentType::DSAG, true, "Web URL", ""},
        {AgentType::EGGS, false, "Web URL", ""},
        {AgentType::DSAG, true, "Agent Type", "Duplicate"},
        {AgentType::EGGS, false, "Genetics File", "Duplicate"},
    };
    for (const auto& [type, isInt, name, warning] : cases) {
        AgentDocument document = NewAgentDocument(type);
        AddCustomTag(document, 0, false, "other");
        const wxString text = CustomTagWarning(document, AddCustomTag(document, 0, isInt, name));
        // Any text contains the empty string, so the next check alone would let an unexpected
        // warning pass.
        EXPECT_EQ(text.empty(), *warning == '\0') << name;
        EXPECT_TRUE(text.Contains(warning)) << name << text;
    }
}

TEST(AgenteditorAgentDocumentEdits, FilesBecomeDependenciesOfWhoLacksThem) {
    AgentDocument document = TwoPumps();
    // Names are compared with their case. PUMP.C16 does not stand for pump.c16, so agent 1 lacks
    // the file although agent 0 has it.
    document.agents[1].dependencies = {{"PUMP.C16", 2}};
    document.files.push_back({""});
    EXPECT_TRUE(IsFileMissingFromDependencies(document, 0));
    // File 2 has no name yet and index 3 is behind the last file; neither counts as missing.
    EXPECT_FALSE(IsFileMissingFromDependencies(document, 2));
    EXPECT_FALSE(IsFileMissingFromDependencies(document, 3));
    AddFileToDependencies(document, 0);
    EXPECT_FALSE(IsFileMissingFromDependencies(document, 0));
    // Agent 0 already had the dependency. It gets no second one and is still saved as it was
    // loaded.
    EXPECT_EQ(document.agents[0].dependencies.size(), 2u);
    EXPECT_TRUE(IsSavedAsLoaded(document, "left in 0"));
    EXPECT_EQ(AgentNodeLabel(document, {AgentNode::Dependency, 1, 1}), "pump.c16 (Images)");
}

// While somebody types, the name can equal that of another file for a moment.
TEST(AgenteditorAgentDocumentEdits, AgentsFollowTheNameOfTheirFile) {
    AgentDocument document = TwoPumps();
    document.agents.push_back(EggAgent());
    // This gallery does not match the name of the animation file, so it must stay as it is while
    // the file is renamed.
    document.agents[1].animationGallery = "pipe";
    document.agents[2].egg.eggGlyphFile2 = "pump.c16";
    document.agents[2].egg.eggGalleryMale = "pump"; // of another file
    // The mentions are taken once, before the typing starts. The dependency that is changed
    // afterwards no longer has the name that was found, so the renames leave it alone.
    const FileMentions mentions = FindMentions(document, 0);
    document.agents[1].dependencies[0].name = "other";
    for (const char* name : {"pipe.c16", "pump.wav", "", "pipes.c16"}) {
        EXPECT_EQ(RenameFile(document, 0, name, mentions).size(), 5u);
        // The dependency takes each name as it is typed. The animation file takes "pipe.c16" and
        // "pipes.c16", but for "pump.wav" and the empty name it goes back to "pump.c16", the name
        // from before the typing.
        const bool isItsOwn = wxString(name).StartsWith("pipe");
        EXPECT_EQ(document.agents[0].animationFile, isItsOwn ? name : "pump.c16");
        EXPECT_EQ(document.agents[0].dependencies[0].name, name);
    }
    EXPECT_EQ(document.files[0].name, "pipes.c16");
    EXPECT_EQ(document.agents[0].dependencies[0].name, "pipes.c16");
    EXPECT_EQ(document.agents[0].dependencies[1].name, "pump.wav");
    EXPECT_EQ(document.agents[0].animationFile, "pipes.c16");
    // A gallery is named without extension: "pump" belonged to pump.c16 and so becomes "pipes".
    EXPECT_EQ(document.agents[0].animationGallery, "pipes");
    EXPECT_EQ(document.agents[1].dependencies[0].name, "other");
    EXPECT_EQ(document.agents[1].animationFile, "pipes.c16");
    EXPECT_EQ(document.agents[1].animationGallery, "pipe");
    EXPECT_EQ(document.agents[2].egg.eggGlyphFile2, "pipes.c16");
    EXPECT_EQ(document.agents[2].egg.eggGalleryMale, "pump");

    document.files.push_back({""});
    EXPECT_TRUE(FindMentions(document, 2).keys.empty()) << "what is empty names no file";
    // Two files now share this name. The later one is given the dependency alone, not the
    // animation file of the same name.
    document.files[2].name = "pipes.c16";
    EXPECT_EQ(FindMentions(document, 2).keys, (std::vector<NodeKey>{{AgentNode::Dependency, 0, 0}}));
    EXPECT_FALSE(IsSavedAsLoaded(document, "left in 0"));
}

TEST(AgenteditorAgentDocumentEdits, FilesThatSwapTheirNamesKeepTheirDependencies) {
    AgentDocument document = TwoPumps();
    for (AgentBlock& agent : document.agents)
        agent.dependencies = {{"pump.c16", 2}, {"pump.wav", 1}};
    // After this step both files are called pump.wav. If the second rename took each dependency of
    // that name, an agent would end with pump.c16 twice and lose pump.wav; the set of names would
    // then have one entry.
    RenameFile(document, 0, "pump.wav", FindMentions(document, 0));
    RenameFile(document, 1, "pump.c16", FindMentions(document, 1));
    for (const AgentBlock& agent : document.agents) {
        std::set<std::string> names;
        for (const AgentDependency& dependency : agent.dependencies)
            names.insert(dependency.name);
        EXPECT_EQ(names, (std::set<std::string>{"pump.c16", "pump.wav"}));
    }
}

TEST(AgenteditorAgentDocumentEdits, EggsFollowTheNameOfTheirGenome) {
    AgentDocument document;
    document.agents = {EggAgent(), EggAgent()};
    document.files = {{"norn.meadow.gen"}, {"mum.gen"}, {"norn.meadow.c16"}};
    EggProperties& egg = document.agents[0].egg;
    // Eggs name their genome without ".gen". The name has a dot of its own, so just the last
    // extension may be cut off.
    egg.geneticsFile = egg.fatherGeneticsFile = "norn.meadow";
    egg.motherGeneticsFile = "";
    EXPECT_TRUE(FindMentions(document, 2).keys.empty()) << "a picture is no genome";

    const FileMentions mentions = FindMentions(document, 0);
    for (const char* name : {"mum.gen", "norn.pond", ".gen"})
        EXPECT_EQ(RenameFile(document, 0, name, mentions).size(), 2u) << name;
    // The file is called ".gen" at this moment, so its name without extension is empty, just like
    // the mother's field. That must not count as a mention.
    RenameFile(document, 0, "norn.pond.gen", FindMentions(document, 0));
    EXPECT_EQ(egg.motherGeneticsFile, "") << "what is empty names no file";
    EXPECT_EQ(egg.geneticsFile, "norn.pond");
    EXPECT_EQ(egg.fatherGeneticsFile, "norn.pond");
    EXPECT_EQ(document.agents[1].egg, EggAgent().egg);
}

TEST(AgenteditorAgentDocumentEdits, AnotherGenomeTakesThePlaceOfARemovedOne) {
    AgentDocument document;
    document.agents = {EggAgent(), EggAgent()};
    EggProperties& egg = document.agents[0].egg;
    egg.geneticsFile = egg.fatherGeneticsFile = "norn.meadow";
    egg.motherGeneticsFile = "mum";
    // mum.gen is in use as the mother's genome and the .c16 file is no genome, so there is nothing
    // to offer yet.
    document.files = {{"mum.gen"}, {"norn.pond.c16"}};
    EXPECT_EQ(FindOtherGenome(document, "norn.meadow.gen"), "") << "an egg has the only one";
    document.files.push_back({"norn.pond.gen"});
    EXPECT_EQ(FindOtherGenome(document, "norn.meadow.gen"), "norn.pond.gen");
    // A removed picture needs no other genome, even if its name without extension is that of an
    // egg's genome.
    EXPECT_EQ(FindOtherGenome(document, "norn.meadow.c16"), "");
    EXPECT_EQ(FindOtherGenome(document, "norn.lake.gen"), "") << "no egg has it";
    // norn.lake.gen makes a second candidate, so the choice is no longer clear. With
    // norn.meadow.gen the file that the eggs name is still there. Neither case gives an answer.
    for (const char* name : {"norn.lake.gen", "norn.meadow.gen"}) {
        document.files.push_back({name});
        EXPECT_EQ(FindOtherGenome(document, "norn.meadow.gen"), "") << name;
        document.files.pop_back();
    }

    ReplaceGenome(document, "norn.meadow.gen", "norn.pond.gen");
    EXPECT_EQ(egg.geneticsFile, "norn.pond");
    EXPECT_EQ(egg.fatherGeneticsFile, "norn.pond");
    EXPECT_EQ(egg.motherGeneticsFile, "mum");
    EXPECT_EQ(document.agents[1].egg, EggAgent().egg);
}

TEST(AgenteditorAgentDocumentEdits, TextsOfTabsGoBack) {
    AgentDocument document = TwoPumps();
    // The file has a packed form besides its data. Storing a changed text must drop it, or the old
    // content would remain next to the new one.
    document.files[1].data.SetPacked({1});
    wxString error;
    const auto store = [&](const NodeKey& key, const wxString& text) {
        return StoreAgentText(document, key, text, error);
    };
    const NodeKey script{AgentNode::InstallScript, 1, 1};
    const NodeKey file{AgentNode::File, 0, 1};
    // Text that equals the stored one changes nothing, so the agent is still saved as it was
    // loaded.
    EXPECT_EQ(store(script, "inst"), StoreResult::Same);
    EXPECT_TRUE(IsSavedAsLoaded(document, "left in 1"));
    // Scripts are stored with one byte for each character and with plain line feeds: U+00E4
    // becomes E4, and both CR LF and a single CR become LF.
    EXPECT_EQ(store(script, L"sets va00 \"\u00e4\"\r\ninst\r"), StoreResult::Changed);
    EXPECT_EQ(document.agents[1].scripts[1], "sets va00 \"\xe4\"\ninst\n");
    EXPECT_FALSE(IsSavedAsLoaded(document, "left in 1"));
    EXPECT_EQ(store({AgentNode::RemoveScript, 0}, ""), StoreResult::Changed);
    // The leading "rscr" line is not stored, because the field already says that this is the
    // remove script.
    EXPECT_EQ(store({AgentNode::RemoveScript, 0}, "rscr\r\nkill targ"), StoreResult::Changed);
    EXPECT_EQ(document.agents[0].removeScript, "kill targ");
    // Files keep their line ends, unlike scripts.
    EXPECT_EQ(store(file, "TAG\r\n"), StoreResult::Changed);
    EXPECT_EQ(Text(document.files[1].data), "TAG\r\n");
    EXPECT_TRUE(document.files[1].data.Packed().empty());
    EXPECT_EQ(store(file, "TAG\r\n"), StoreResult::Same);

    // Agent 1 has two scripts and the document two files, so index 2 does not exist in either
    // list. Such a key is ignored without an error.
    EXPECT_EQ(store({AgentNode::InstallScript, 1, 2}, "new"), StoreResult::Same);
    EXPECT_EQ(store({AgentNode::File, 0, 2}, "new"), StoreResult::Same);
    EXPECT_EQ(error, "");
    for (const NodeKey& key : {script, file}) {
        // A character outside the one-byte set is refused. The error names it and the stored text
        // stays.
        EXPECT_EQ(store(key, L"\u4e2d"), StoreResult::Refused);
        EXPECT_TRUE(error.Contains(L"\u4e2d")) << error;
    }
    EXPECT_EQ(Text(document.files[1].data), "TAG\r\n");
}
