/*
 * Maps a COB document to the rows of its tree and maps the keys of those rows back to labels and
 * scripts. NodeList walks the document in display order and gives each row a key, a depth and a
 * label. The lookups take such a key and find its item by position, so a key fits the document
 * only until items before it are added or removed. A key that points at nothing yields an empty
 * label, a null script or "<invalid>" as title.
 */
#include "cobeditor/CobNodes.h"

#include "app/CreaturesText.h"

namespace {

// Zero characters are dropped before the test for emptiness, so a name of nothing but zeros counts
// as none. The agent at position 0 is then called "Agent 1".
wxString AgentName(const CobAgent& agent, int position) {
    wxString name = DecodeCreaturesText(agent.name);
    name.Replace(wxString(wxUniChar(0)), "");
    return name.empty() ? wxString::Format("Agent %d", position + 1) : name;
}

// Serves both required and embedded files, which share the fields type and name. Null, from a
// position that does not exist, gives an empty label.
template <typename File>
wxString FileLabel(const File* file) {
    if (!file) return "";
    return (file->type == CobSound ? "[WAV] " : "[S16] ") + DecodeCreaturesText(file->name);
}

// A number appears only when there are several: the script at position 1 of two is "Install Script
// 2", a single one has no number.
wxString InstallScriptName(const CobAgent& agent, int position) {
    if (agent.installScripts.size() <= 1) return "Install Script";
    return wxString::Format("Install Script %d", position + 1);
}

wxString LabelInAgent(const CobDocument& document, const CobAgent& agent, const NodeKey& key) {
    switch (key.kind) {
    case CobNode::Agent:
        return "Agent: " + AgentName(agent, key.agent);
    case CobNode::Properties:
        return "Properties";
    case CobNode::InstallScript:
        return document.game == CobGame::Creatures1 ? InstallScriptName(agent, key.item)
                                                    : wxString("Install Script");
    case CobNode::RemoveScript:
        return "Remove Script";
    case CobNode::EventScripts:
        return wxString::Format("Event Scripts (%zu)", agent.eventScripts.size());
    case CobNode::EventScript:
        return wxString::Format("Event %d", key.item + 1);
    case CobNode::Picture:
        return "Picture";
    case CobNode::RequiredFiles:
        return wxString::Format("Required Files (%zu)", agent.requiredFiles.size());
    case CobNode::RequiredFile:
        return FileLabel(ItemAt(agent.requiredFiles, key.item));
    default:
        return "";
    }
}

// The kinds that belong to no agent must be dealt with first. Their keys have agent 0 too, and
// would otherwise be looked up in the first agent.
wxString LabelInDocument(const CobDocument& document, const NodeKey& key) {
    switch (key.kind) {
    case CobNode::Author:
        return "Author Info";
    case CobNode::EmbeddedFiles:
        return wxString::Format("Embedded Files (%zu)", document.embeddedFiles.size());
    case CobNode::EmbeddedFile:
        return FileLabel(ItemAt(document.embeddedFiles, key.item));
    }
    const CobAgent* agent = ItemAt(document.agents, key.agent);
    return agent ? LabelInAgent(document, *agent, key) : wxString();
}

class NodeList {
public:
    explicit NodeList(const CobDocument& document)
        : document(document), isCreatures2(document.game == CobGame::Creatures2) {}

    // Parents are added right before their children, and the depth alone tells what lies under
    // what, so the order of the calls is the shape of the tree. The list is moved out at the end,
    // so a NodeList can be built from only once.
    std::vector<DocumentNode> Build() {
        if (isCreatures2) Add(0, {CobNode::Author});
        for (std::size_t i = 0; i < document.agents.size(); ++i)
            AddAgent(static_cast<int>(i));
        if (isCreatures2) {
            Add(0, {CobNode::EmbeddedFiles});
            AddItems(1, CobNode::EmbeddedFile, 0, document.embeddedFiles.size());
        }
        return std::move(nodes);
    }

private:
    void Add(int depth, const NodeKey& key, bool isOpenAtFirst = false) {
        nodes.push_back({key, depth, CobNodeLabel(document, key), isOpenAtFirst});
    }
    void AddItems(int depth, CobNode::Kind kind, int agent, std::size_t count) {
        for (std::size_t i = 0; i < count; ++i)
            Add(depth, {kind, agent, static_cast<int>(i)});
    }

    void AddAgent(int index) {
        const CobAgent& agent = document.agents[static_cast<std::size_t>(index)];
        Add(0, {CobNode::Agent, index}, true);
        Add(1, {CobNode::Properties, index});
        // Creatures 2 gets exactly one row even when the agent has no install script;
        // FindCobScript then returns null for its key. In Creatures 1 there are as many rows as
        // scripts.
        AddItems(1, CobNode::InstallScript, index, isCreatures2 ? 1 : agent.installScripts.size());
        if (isCreatures2) Add(1, {CobNode::RemoveScript, index});
        // Starts open only if there are event scripts to show below it.
        Add(1, {CobNode::EventScripts, index}, !agent.eventScripts.empty());
        AddItems(2, CobNode::EventScript, index, agent.eventScripts.size());
        Add(1, {CobNode::Picture, index});
        if (isCreatures2) {
            Add(1, {CobNode::RequiredFiles, index});
            AddItems(2, CobNode::RequiredFile, index, agent.requiredFiles.size());
        }
    }

    const CobDocument& document;
    const bool isCreatures2;
    std::vector<DocumentNode> nodes;
};

} // namespace

std::vector<DocumentNode> ListCobNodes(const CobDocument& document) {
    return NodeList(document).Build();
}

wxString CobNodeLabel(const CobDocument& document, const NodeKey& key) {
    return OneLine(LabelInDocument(document, key));
}

wxString CobScriptTitle(const CobDocument& document, const NodeKey& key) {
    const CobAgent* agent = ItemAt(document.agents, key.agent);
    if (!agent) return "<invalid>";
    const wxString name = AgentName(*agent, key.agent);
    switch (key.kind) {
    case CobNode::InstallScript:
        return name + " - " + InstallScriptName(*agent, key.item);
    case CobNode::RemoveScript:
        return name + " - Remove Script";
    case CobNode::EventScript:
        return name + wxString::Format(" - Event Script %d", key.item + 1);
    default:
        return name;
    }
}

// The scripts come in the order of the tree. FindCobScript does the sorting out, as it returns
// null for rows that are no script.
std::vector<NodeKey> ListCobScripts(const CobDocument& document) {
    std::vector<NodeKey> scripts;
    for (const DocumentNode& node : ListCobNodes(document))
        if (FindCobScript(document, node.key)) scripts.push_back(node.key);
    return scripts;
}

// A remove script is found for any agent that exists, though its text may be empty. The pointer
// leads into the document, so it must not be kept while scripts or agents are added or removed.
const std::string* FindCobScript(const CobDocument& document, const NodeKey& key) {
    const CobAgent* agent = ItemAt(document.agents, key.agent);
    if (!agent) return nullptr;
    switch (key.kind) {
    case CobNode::InstallScript:
        return ItemAt(agent->installScripts, key.item);
    case CobNode::RemoveScript:
        return &agent->removeScript;
    case CobNode::EventScript:
        return ItemAt(agent->eventScripts, key.item);
    default:
        return nullptr;
    }
}

// std::as_const picks the overload above; without it this one would call itself without end. The
// cast only gives back the write access that the caller's document already allows.
std::string* FindCobScript(CobDocument& document, const NodeKey& key) {
    return const_cast<std::string*>(FindCobScript(std::as_const(document), key));
}

bool CanRemoveCobItem(const CobDocument& document, const NodeKey& key) {
    // Embedded files belong to the document, so they are checked before the agent is looked up.
    if (key.kind == CobNode::EmbeddedFile) return ItemAt(document.embeddedFiles, key.item);
    const CobAgent* agent = ItemAt(document.agents, key.agent);
    if (!agent) return false;
    switch (key.kind) {
    case CobNode::Agent:
        // The last agent has to stay: with two agents either can go, with one neither can.
        return document.game == CobGame::Creatures2 && document.agents.size() > 1;
    case CobNode::InstallScript:
        return document.game == CobGame::Creatures1 && ItemAt(agent->installScripts, key.item);
    case CobNode::EventScript:
        return ItemAt(agent->eventScripts, key.item);
    case CobNode::RequiredFile:
        return ItemAt(agent->requiredFiles, key.item);
    default:
        return false;
    }
}
