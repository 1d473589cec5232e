/*
 * Plans the removal of selected items and then carries it out. The constructor only reads the
 * document: it settles which keys go, what to ask the user and what to select next. Takes, Moved
 * and Apply all work from the sorted list `gone`, whose keys are positions from before the
 * removal. So Apply must get the document in the state that the constructor saw, and only once,
 * while Takes and Moved want old keys even after it.
 */
#include "agenteditor/AgentRemoval.h"

#include "agenteditor/AgentFileImport.h"
#include "agenteditor/AgentNodes.h"
#include "app/CreaturesText.h"

namespace {

// How many items of the key's kind stand beside it. 0 for what can't be removed.
std::size_t CountSiblings(const AgentDocument& document, const NodeKey& key) {
    if (key.kind == AgentNode::File) return document.files.size();
    if (key.kind == AgentNode::OtherChunk) return document.preservedChunks.size();
    const AgentBlock* agent = ItemAt(document.agents, key.agent);
    if (!agent) return 0;
    switch (key.kind) {
    case AgentNode::Agent:
        // An agent's own key has item 0, so a count of 1 lets it pass the range check in
        // ChooseKeys.
        return 1;
    case AgentNode::Description:
        return agent->descriptions.size();
    case AgentNode::Dependency:
        return agent->dependencies.size();
    case AgentNode::InstallScript:
        return agent->scripts.size();
    case AgentNode::RemoveScript:
        return agent->hasRemoveScript;
    case AgentNode::IntTag:
        return agent->customIntTags.size();
    case AgentNode::StringTag:
        return agent->customStringTags.size();
    default:
        return 0;
    }
}

int GroupOf(int kind) {
    switch (kind) {
    case AgentNode::Description:
        return AgentNode::Descriptions;
    case AgentNode::Dependency:
        return AgentNode::Dependencies;
    case AgentNode::InstallScript:
    case AgentNode::RemoveScript:
        return AgentNode::Scripts;
    case AgentNode::File:
        return AgentNode::Files;
    case AgentNode::OtherChunk:
        return AgentNode::Agent; // their group goes with the last one
    default:
        return AgentNode::OtherTags;
    }
}

// Gives a key that is right after the removal, for one removed item only. With three agents,
// removing agent 0 gives 0, the one that moves up, and removing agent 2 gives min(2, 1) = 1, the
// new last one.
NodeKey NextOf(const AgentDocument& document, const NodeKey& key) {
    if (key.kind == AgentNode::Agent)
        return {key.kind, std::min(key.agent, static_cast<int>(document.agents.size()) - 2)};
    // Of five descriptions four are left: removing item 1 selects the new item 1, removing item 4
    // selects item 3. When none is left the group is selected instead.
    const int left = static_cast<int>(CountSiblings(document, key)) - 1;
    if (left == 0) return {GroupOf(key.kind), key.agent};
    return {key.kind, key.agent, std::min(key.item, left - 1)};
}

// Reads the lists without checks, so the key must have passed ChooseKeys. Dependencies and
// descriptions without text get an empty question, which means that they go without asking.
AgentRemoval::Question AskAboutOne(const AgentDocument& document, const NodeKey& key) {
    const auto ask = [](const char* title, const char* text, const std::string& name) {
        return AgentRemoval::Question{title, wxString::Format(text, DecodeCreaturesText(name))};
    };
    const auto item = static_cast<std::size_t>(key.item);
    const auto agent = static_cast<std::size_t>(key.agent);
    switch (key.kind) {
    case AgentNode::Agent:
        return ask("Remove Agent", "Remove the agent '%s'? Any open script tabs for it will be closed.",
                   document.agents[agent].chunkName);
    case AgentNode::Description: {
        const AgentDescription& description = document.agents[agent].descriptions[item];
        if (description.text.empty()) return {};
        return {"Remove Description", wxString::Format("Remove the %s description?",
                                                       DescriptionLanguageName(description.language))};
    }
    case AgentNode::InstallScript:
        return {"Remove Script",
                wxString::Format("Remove install script %d? Any open script tab for it will be closed.",
                                 key.item + 1)};
    case AgentNode::RemoveScript:
        return {"Delete Remove Script", "Delete the remove script for this agent?"};
    case AgentNode::IntTag:
        return ask("Remove Tag", "Remove tag '%s'?", document.agents[agent].customIntTags[item].name);
    case AgentNode::StringTag:
        return ask("Remove Tag", "Remove tag '%s'?", document.agents[agent].customStringTags[item].name);
    case AgentNode::File:
        return ask("Remove File",
                   "Remove file chunk '%s' from the agent? Any matching Dependency entries pointing to this "
                   "file will also be removed.",
                   document.files[item].name);
    case AgentNode::OtherChunk: {
        const PrayChunk& chunk = document.preservedChunks[item];
        return {"Remove Chunk", wxString::Format("Remove preserved %s chunk '%s'?",
                                                 DecodeCreaturesText(UnpackChunkType(chunk.type)),
                                                 DecodeCreaturesText(chunk.name))};
    }
    default:
        return {};
    }
}

// Gets the chosen keys only. Dependencies that go along with their files are therefore not in the
// numbers but in the sentence about files.
AgentRemoval::Question AskAboutSeveral(const std::vector<NodeKey>& keys) {
    // The lines of the question follow the order of this table, and kinds in one row are added up:
    // an int tag and a string tag give "2 custom tags".
    const struct {
        std::initializer_list<int> kinds;
        const char* one;
        const char* several;
    } rows[] = {{{AgentNode::Agent}, "agent", "agents"},
                {{AgentNode::File}, "file", "files"},
                {{AgentNode::Dependency}, "dependency", "dependencies"},
                {{AgentNode::InstallScript}, "install script", "install scripts"},
                {{AgentNode::RemoveScript}, "remove script", "remove scripts"},
                {{AgentNode::Description}, "description", "descriptions"},
                {{AgentNode::IntTag, AgentNode::StringTag}, "custom tag", "custom tags"},
                {{AgentNode::OtherChunk}, "preserved chunk", "preserved chunks"}};
    const auto count = [&](std::initializer_list<int> kinds) {
        return std::ranges::count_if(
            keys, [&](const NodeKey& key) { return std::ranges::find(kinds, key.kind) != kinds.end(); });
    };

    wxString text = wxString::Format("Remove %zu selected item%s?", keys.size(), keys.size() == 1 ? "" : "s");
    for (const auto& row : rows)
        if (const auto number = count(row.kinds))
            text += wxString::Format(L"\n• %td ", number) + (number == 1 ? row.one : row.several);

    const bool hasFiles = count({AgentNode::File}) > 0;
    if (hasFiles) text += "\n\nDependency entries pointing to removed files will also be removed.";
    if (hasFiles || count({AgentNode::Agent, AgentNode::InstallScript, AgentNode::RemoveScript}) > 0)
        text += "\nOpen script or catalogue tabs for removed items will be closed.";
    return {"Remove Items", text};
}

// An agent's position goes into the key's agent, that of other chunks into its item. Apply reads
// the moved position back from the same member.
NodeKey KeyOfChunk(const ChunkOrderEntry& entry) {
    if (entry.kind == ChunkKind::Agent) return {AgentNode::Agent, entry.index};
    return {entry.kind == ChunkKind::File ? AgentNode::File : AgentNode::OtherChunk, 0, entry.index};
}

} // namespace

// Looks at each key alone: if both of two agents are selected, both pass. LeavesNoAgent finds that
// case.
std::vector<NodeKey> RemovableKeys(const AgentDocument& document, const std::vector<NodeKey>& selected) {
    std::vector<NodeKey> removable;
    std::ranges::copy_if(selected, std::back_inserter(removable), [&](const NodeKey& key) {
        return CountSiblings(document, key) > 0 &&
               (key.kind != AgentNode::Agent || document.agents.size() > 1);
    });
    return removable;
}

AgentRemoval::AgentRemoval(const AgentDocument& document, const std::vector<NodeKey>& keys)
    : agentCount(document.agents.size()) {
    // The order matters: the dependencies are found by asking which files are in `gone`, and the
    // question needs the finished list.
    ChooseKeys(document, keys);
    AddDependenciesOnFiles(document);
    // The question and `next` keep their defaults then, and there is no first key to read.
    if (chosen.empty()) return;
    // One item can be left of several: those inside of a removed agent are not counted.
    const bool isSingle = keys.size() == 1;
    const NodeKey first = chosen.front();
    question = isSingle ? AskAboutOne(document, first) : AskAboutSeveral(chosen);
    if (LeavesRemovals(document))
        question.text += wxString::Format("\n\nWhat removes %s agents stays in the Remove Script.",
                                          isSingle ? "its" : "their");
    next = isSingle ? NextOf(document, first) : NodeKey{AgentNode::Agent};
}

// First drops keys that name nothing, group rows among them, then those inside of an agent that
// goes as a whole. If agent 1, its description 0 and file 2 are selected, agent 1 and file 2 are
// chosen.
void AgentRemoval::ChooseKeys(const AgentDocument& document, const std::vector<NodeKey>& keys) {
    std::ranges::copy_if(keys, std::back_inserter(gone), [&](const NodeKey& key) {
        return key.item >= 0 && static_cast<std::size_t>(key.item) < CountSiblings(document, key);
    });
    // TakesAgent searches `gone` by halves, so it must be sorted before the second pass asks it.
    std::ranges::sort(gone);
    gone.erase(std::unique(gone.begin(), gone.end()), gone.end());
    std::ranges::copy_if(gone, std::back_inserter(chosen), [&](const NodeKey& key) {
        // IsInsideAgent is true for the agent's own key too. Without the first test a removed
        // agent would drop itself.
        return key.kind == AgentNode::Agent || !IsInsideAgent(key.kind) || !TakesAgent(key.agent);
    });
    gone = chosen;
}

// A dependency stays while another file of its name does.
void AgentRemoval::AddDependenciesOnFiles(const AgentDocument& document) {
    std::set<std::string_view> removed;
    std::set<std::string_view> kept;
    // Two files can have the same name, so a name can end up in both sets. The views point to the
    // names in the document, which doesn't change here.
    for (std::size_t i = 0; i < document.files.size(); ++i)
        (Takes({AgentNode::File, 0, static_cast<int>(i)}) ? removed : kept).insert(document.files[i].name);

    for (std::size_t i = 0; i < document.agents.size(); ++i) {
        const std::vector<AgentDependency>& dependencies = document.agents[i].dependencies;
        for (std::size_t j = 0; j < dependencies.size(); ++j) {
            const std::string& name = dependencies[j].name;
            // This breaks the order of `gone`, which is allowed only because nothing searches it
            // before it is sorted again below. A dependency that was selected as well comes in
            // twice, hence the second unique.
            if (!name.empty() && removed.contains(name) && !kept.contains(name))
                gone.push_back({AgentNode::Dependency, static_cast<int>(i), static_cast<int>(j)});
        }
    }
    std::ranges::sort(gone);
    gone.erase(std::unique(gone.begin(), gone.end()), gone.end());
}

// Looks only at agents whose remove script stays, and splits their install scripts into those that
// go and those that stay, for RemovesAgentsOnlyOf to compare with the remove script.
bool AgentRemoval::LeavesRemovals(const AgentDocument& document) const {
    for (int i = 0; i < static_cast<int>(document.agents.size()); ++i) {
        if (Takes({AgentNode::RemoveScript, i})) continue;
        const AgentBlock& agent = document.agents[static_cast<std::size_t>(i)];
        std::vector<std::string_view> removed;
        std::vector<std::string_view> staying;
        for (const std::string& script : agent.scripts) {
            // Each script before this one went into one of the two lists, so their sizes add up to
            // its position.
            const auto position = static_cast<int>(removed.size() + staying.size());
            (Takes({AgentNode::InstallScript, i, position}) ? removed : staying).push_back(script);
        }
        if (RemovesAgentsOnlyOf(removed, staying, agent.removeScript)) return true;
    }
    return false;
}

// Keys sort by kind first, so the range up to the next kind holds all agents that go. A document
// that had no agents to begin with gives false.
bool AgentRemoval::LeavesNoAgent() const {
    const std::size_t removed = CountGone({AgentNode::Agent}, {AgentNode::Agent + 1});
    return removed > 0 && removed >= agentCount;
}

bool AgentRemoval::TakesAgent(int agent) const {
    return std::ranges::binary_search(gone, NodeKey{AgentNode::Agent, agent});
}

// Counts the keys from `from` up to but without `to`, which must not sort before it.
std::size_t AgentRemoval::CountGone(const NodeKey& from, const NodeKey& to) const {
    return static_cast<std::size_t>(std::ranges::lower_bound(gone, to) -
                                    std::ranges::lower_bound(gone, from));
}

// Files and other chunks have agent 0 in their keys. The test of the kind keeps them from going
// along with the first agent.
bool AgentRemoval::Takes(const NodeKey& key) const {
    return std::ranges::binary_search(gone, key) || (IsInsideAgent(key.kind) && TakesAgent(key.agent));
}

// The key must be one that stays. If descriptions 0 and 3 of agent 2 go, description 4 becomes 2;
// if agent 0 goes as well, the key's agent becomes 1. The item comes first, because `gone` knows
// the agent by its old number.
NodeKey AgentRemoval::Moved(NodeKey key) const {
    key.item -= static_cast<int>(CountGone({key.kind, key.agent}, key));
    if (IsInsideAgent(key.kind))
        key.agent -= static_cast<int>(CountGone({AgentNode::Agent}, {AgentNode::Agent, key.agent}));
    return key;
}

// Relies on the predicate being called once for each item from front to back, so that `position`
// is the item's old place. It is captured by reference, so copies of the predicate go on with the
// same count.
template <typename Item>
void AgentRemoval::Erase(std::vector<Item>& items, int kind, int agent) const {
    int position = 0;
    std::erase_if(items, [&](const Item&) { return Takes({kind, agent, position++}); });
}

// The agents themselves are erased after their contents, because `i` must match the old numbers in
// `gone`.
void AgentRemoval::Apply(AgentDocument& document) const {
    for (int i = 0; i < static_cast<int>(document.agents.size()); ++i) {
        AgentBlock& agent = document.agents[static_cast<std::size_t>(i)];
        Erase(agent.descriptions, AgentNode::Description, i);
        Erase(agent.dependencies, AgentNode::Dependency, i);
        Erase(agent.scripts, AgentNode::InstallScript, i);
        Erase(agent.customIntTags, AgentNode::IntTag, i);
        Erase(agent.customStringTags, AgentNode::StringTag, i);
        if (agent.hasRemoveScript && Takes({AgentNode::RemoveScript, i})) {
            agent.hasRemoveScript = false;
            agent.removeScript.clear();
        }
    }
    Erase(document.files, AgentNode::File);
    Erase(document.preservedChunks, AgentNode::OtherChunk);
    int agent = 0;
    std::erase_if(document.agents, [&](const AgentBlock&) { return TakesAgent(agent++); });

    std::vector<ChunkOrderEntry> order;
    // The entries that stay keep their order and get new positions. If file 1 of three goes, the
    // order file 2, agent 0, file 1, file 0 becomes file 1, agent 0, file 0.
    for (const ChunkOrderEntry& entry : document.chunkOrder) {
        const NodeKey key = KeyOfChunk(entry);
        if (Takes(key)) continue;
        const NodeKey moved = Moved(key);
        order.push_back({entry.kind, entry.kind == ChunkKind::Agent ? moved.agent : moved.item});
    }
    document.chunkOrder = std::move(order);
}
