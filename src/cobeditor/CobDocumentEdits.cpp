/*
 * Makes the structural changes of a COB document: new agents, scripts and files, and their
 * removal. What is added goes to the end of its list, and the returned key names it by its
 * position there. A removal shifts the positions behind it, so RemoveCobItem also corrects the
 * block order, and holders of other keys pass them through GoesWith and then KeyAfterRemoval.
 * AskAboutRemoval changes nothing and is meant to be called before, while the item still exists.
 */
#include "cobeditor/CobDocumentEdits.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobScriptText.h"

namespace {

// Gives -1 for an empty list.
template <typename List>
int LastOf(const List& list) {
    return static_cast<int>(list.size()) - 1;
}

CobAgent& AgentAt(CobDocument& document, int agent) {
    return document.agents[static_cast<std::size_t>(agent)];
}

CobAgent NewAgent(CobGame game) {
    CobAgent agent;
    agent.name = "New Agent";
    // A Creatures 2 agent starts with one empty install script; for Creatures 1 the list stays
    // empty.
    if (game == CobGame::Creatures2) agent.installScripts = {""};
    return agent;
}

// A plain search that respects case and also finds the word inside of a longer one: "egg" is found
// in "eggs".
bool NamesInScripts(const CobAgent& agent, const std::string& word) {
    const auto hasWord = [&](const std::string& script) { return script.find(word) != std::string::npos; };
    return std::ranges::any_of(agent.installScripts, hasWord) || hasWord(agent.removeScript) ||
           std::ranges::any_of(agent.eventScripts, hasWord);
}

template <typename List>
void Erase(List& list, int position) {
    list.erase(list.begin() + position);
}

// In the file's order, agents and embedded files are named by their positions.
void RemoveBlock(CobDocument& document, CobBlockKind kind, int position) {
    const auto removed = static_cast<std::uint32_t>(position);
    std::erase_if(document.blockOrder,
                  [&](const CobBlockRef& block) { return block.kind == kind && block.index == removed; });
    // With agents 0, 1, 2 and file 1 in the order, removing agent 1 leaves agents 0, 1 and file 1:
    // the other kind counts for itself.
    for (CobBlockRef& block : document.blockOrder)
        if (block.kind == kind && block.index > removed) --block.index;
}

// Takes the list after the removal. Of three items, removing the one at 1 selects 1 again, which
// is the former 2; removing the one at 2 selects min(2, 1) = 1. An empty list leads to the group.
template <typename List>
NodeKey NextOf(const List& left, const NodeKey& removed, CobNode::Kind group) {
    if (left.empty()) return {group, removed.agent};
    return {removed.kind, removed.agent, std::min(removed.item, LastOf(left))};
}

// Name, numbers and required files don't count, so an agent that has nothing but these goes
// without a question.
bool IsEmptyAgent(const CobAgent& agent) {
    return agent.description.empty() && agent.picture.IsEmpty() && IsEmptyScript(agent.removeScript) &&
           std::ranges::all_of(agent.installScripts, IsEmptyScript) &&
           std::ranges::all_of(agent.eventScripts, IsEmptyScript);
}

} // namespace

CobDocument NewCobDocument(CobGame game) {
    CobDocument document;
    document.game = game;
    document.agents = {NewAgent(game)};
    return document;
}

NodeKey AddAgent(CobDocument& document) {
    document.agents.push_back(NewAgent(document.game));
    return {CobNode::Agent, LastOf(document.agents)};
}

NodeKey AddEventScript(CobDocument& document, int agent) {
    std::vector<std::string>& scripts = AgentAt(document, agent).eventScripts;
    scripts.emplace_back();
    return {CobNode::EventScript, agent, LastOf(scripts)};
}

NodeKey AddInstallScript(CobDocument& document, int agent) {
    std::vector<std::string>& scripts = AgentAt(document, agent).installScripts;
    scripts.emplace_back();
    return {CobNode::InstallScript, agent, LastOf(scripts)};
}

NodeKey AddRequiredFile(CobDocument& document, int agent, CobRequiredFile file) {
    std::vector<CobRequiredFile>& files = AgentAt(document, agent).requiredFiles;
    files.push_back(std::move(file));
    return {CobNode::RequiredFile, agent, LastOf(files)};
}

NodeKey AddEmbeddedFile(CobDocument& document, CobEmbeddedFile file, const std::vector<CobAgent>& scripts) {
    // "egg.spr" gives "egg"; without a dot rfind gives npos and the whole name is taken. For
    // ".spr" the word is empty, which every script would contain, hence the test below.
    const std::string word = file.name.substr(0, file.name.rfind('.')); // scripts name files like this
    const wxString name = DecodeCreaturesText(file.name);
    for (std::size_t i = 0; i < document.agents.size(); ++i) {
        CobAgent& agent = document.agents[i];
        // Compares without regard to case, so a file that is already required as "EGG.SPR" isn't
        // entered again as "egg.spr".
        const bool isRequired =
            std::ranges::any_of(agent.requiredFiles, [&](const CobRequiredFile& required) {
                return DecodeCreaturesText(required.name).IsSameAs(name, false);
            });
        // Position i must mean the same agent in both lists. The search is in the given texts, but
        // the requirement goes into the document.
        if (!word.empty() && !isRequired && NamesInScripts(scripts[i], word))
            agent.requiredFiles.push_back({file.type, file.name});
    }
    // Moved only after the loop, which still reads the file's name and type.
    document.embeddedFiles.push_back(std::move(file));
    return {CobNode::EmbeddedFile, 0, LastOf(document.embeddedFiles)};
}

CobRemovalQuestion AskAboutRemoval(const CobDocument& document, const NodeKey& key) {
    if (key.kind == CobNode::RequiredFile) return {};
    if (key.kind == CobNode::EmbeddedFile) {
        const CobEmbeddedFile& file = document.embeddedFiles[static_cast<std::size_t>(key.item)];
        return {"Remove File", "Remove the embedded file '" + DecodeCreaturesText(file.name) + "'?"};
    }
    const wxString name = CobScriptTitle(document, key); // also of an agent
    if (key.kind == CobNode::Agent) {
        if (IsEmptyAgent(document.agents[static_cast<std::size_t>(key.agent)])) return {};
        return {"Remove Agent",
                "Remove the agent '" + name + "'? Any open script tabs for it will be closed."};
    }
    const std::string* script = FindCobScript(document, key);
    if (!script || IsEmptyScript(*script)) return {};
    const wxString tab = "? Any open script tab for it will be closed.";
    // This kind is asked about because an import overwrites it; RemoveCobItem doesn't handle it.
    if (key.kind == CobNode::RemoveScript)
        return {"Replace Script", "Replace '" + name + "' with the imported script" + tab};
    return {"Remove Script", "Remove '" + name + "'" + tab};
}

NodeKey RemoveCobItem(CobDocument& document, const NodeKey& key) {
    if (key.kind == CobNode::EmbeddedFile) {
        RemoveBlock(document, CobBlockKind::EmbeddedFile, key.item);
        Erase(document.embeddedFiles, key.item);
        return NextOf(document.embeddedFiles, key, CobNode::EmbeddedFiles);
    }
    if (key.kind == CobNode::Agent) {
        RemoveBlock(document, CobBlockKind::Agent, key.agent);
        Erase(document.agents, key.agent);
        // The agent that moved into the gap, or the new last one: of agents 0 to 2, removing 2
        // selects 1.
        return {CobNode::Agent, std::min(key.agent, LastOf(document.agents))};
    }
    CobAgent& agent = AgentAt(document, key.agent);
    if (key.kind == CobNode::RequiredFile) {
        Erase(agent.requiredFiles, key.item);
        return NextOf(agent.requiredFiles, key, CobNode::RequiredFiles);
    }
    // What reaches this point and is no install script is taken for an event script, so a key of
    // another kind would erase from the wrong list.
    const bool isInstallScript = key.kind == CobNode::InstallScript;
    std::vector<std::string>& scripts = isInstallScript ? agent.installScripts : agent.eventScripts;
    Erase(scripts, key.item);
    // Install scripts have no group of their own, so the agent's row takes over after the last
    // one.
    return NextOf(scripts, key, isInstallScript ? CobNode::Agent : CobNode::EventScripts);
}

// An agent takes with it the keys of everything inside of it; other items go alone.
bool GoesWith(const NodeKey& removed, const NodeKey& key) {
    if (removed.kind != CobNode::Agent) return key == removed;
    return IsInsideCobAgent(key.kind) && key.agent == removed.agent;
}

// For keys that GoesWith has ruled out. After event script 1 of agent 0 is removed, its event
// script 2 becomes 1, while the scripts of agent 1 and the items of other kinds keep their keys.
NodeKey KeyAfterRemoval(const NodeKey& removed, NodeKey key) {
    if (removed.kind == CobNode::Agent) {
        if (IsInsideCobAgent(key.kind) && key.agent > removed.agent) --key.agent;
    } else if (key.kind == removed.kind && key.agent == removed.agent && key.item > removed.item) {
        --key.item;
    }
    return key;
}
