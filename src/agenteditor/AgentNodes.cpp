/*
 * Turns an agent document into the rows of a tree and finds the labels, titles and scripts that
 * its keys name. NodeList walks the document once and gives a flat list in which depth alone tells
 * what belongs to what; the other functions take one key and look it up anew. A key holds
 * positions, not pointers, so it fits only the state of the document for which it was made. After
 * items are added or removed, the same key can name another item or none.
 */
#include "agenteditor/AgentNodes.h"

#include "app/CreaturesText.h"
#include "app/FileBytes.h"

namespace {

// Counts characters after decoding. A text of 41 characters becomes its first 37 and three dots,
// 40 in all, while one of exactly 40 stays whole.
wxString ShortLabel(const std::string& text) {
    constexpr std::size_t longest = 40;
    wxString label = DecodeCreaturesText(text);
    return label.length() > longest ? label.Left(longest - 3) + "..." : label;
}

wxString NameOr(const std::string& name, const char* otherwise) {
    return name.empty() ? wxString(otherwise) : DecodeCreaturesText(name);
}

wxString AgentLabel(const AgentBlock& agent) {
    return AgentTypeCode(agent.type) + (": " + NameOr(agent.chunkName, "(unnamed)"));
}

wxString DescriptionLabel(const AgentDescription& description) {
    const wxString text = description.text.empty() ? wxString("(empty)") : ShortLabel(description.text);
    return DescriptionLanguageName(description.language) + (": " + text);
}

wxString DependencyLabel(const AgentDependency& dependency) {
    return DecodeCreaturesText(dependency.name) + " (" + DependencyCategoryName(dependency.category) + ")";
}

wxString IntTagLabel(const IntTag& tag) {
    return wxString::Format("(int) %s = %u", DecodeCreaturesText(tag.name), tag.value);
}

wxString StringTagLabel(const StringTag& tag) {
    return "(str) " + DecodeCreaturesText(tag.name) + " = '" + ShortLabel(tag.value) + "'";
}

wxString FileLabel(const BundledFile& file) {
    return "FILE: " + DecodeCreaturesText(file.name) + " (" + FormatByteSize(file.data.size()) + ")";
}

wxString ChunkLabel(const PrayChunk& chunk) {
    return DecodeCreaturesText(UnpackChunkType(chunk.type)) + ": " + DecodeCreaturesText(chunk.name) +
           wxString::Format(" (%zu bytes)", chunk.data.size());
}

// A position that names no item gives an empty label, so the label functions themselves can take a
// reference.
template <typename List>
wxString LabelAt(const List& items, int position, auto label) {
    const auto* item = ItemAt(items, position);
    return item ? label(*item) : wxString();
}

wxString LabelInAgent(const AgentDocument& document, const AgentBlock& agent, const NodeKey& key) {
    switch (key.kind) {
    case AgentNode::Agent:
        return AgentLabel(agent);
    case AgentNode::Properties:
        return "Properties";
    case AgentNode::Descriptions:
        return "Descriptions";
    case AgentNode::Description:
        return LabelAt(agent.descriptions, key.item, DescriptionLabel);
    case AgentNode::Dependencies:
        return "Dependencies";
    case AgentNode::Dependency:
        return LabelAt(agent.dependencies, key.item, DependencyLabel);
    case AgentNode::Scripts:
        return "Scripts";
    case AgentNode::InstallScript:
        return AgentScriptTitle(document, key);
    case AgentNode::RemoveScript:
        return "Remove Script";
    case AgentNode::OtherTags:
        return "Other Tags";
    case AgentNode::IntTag:
        return LabelAt(agent.customIntTags, key.item, IntTagLabel);
    case AgentNode::StringTag:
        return LabelAt(agent.customStringTags, key.item, StringTagLabel);
    default:
        return "";
    }
}

// The kinds outside of agents come first, because their keys have agent 0 and would otherwise be
// looked up in the first agent.
wxString LabelInDocument(const AgentDocument& document, const NodeKey& key) {
    switch (key.kind) {
    case AgentNode::Files:
        return "Files";
    case AgentNode::File:
        return LabelAt(document.files, key.item, FileLabel);
    case AgentNode::OtherChunks:
        return "Other Chunks (preserved)";
    case AgentNode::OtherChunk:
        return LabelAt(document.preservedChunks, key.item, ChunkLabel);
    }
    const AgentBlock* agent = ItemAt(document.agents, key.agent);
    return agent ? LabelInAgent(document, *agent, key) : wxString();
}

// Appends each parent right before its children, which are one level deeper, so the order of the
// calls to Add is the shape of the tree. An instance serves for one Build, which moves the rows
// out, and the document must outlive it.
class NodeList {
public:
    explicit NodeList(const AgentDocument& document) : document(document) {}

    std::vector<DocumentNode> Build() {
        for (std::size_t i = 0; i < document.agents.size(); ++i)
            AddAgent(static_cast<int>(i));
        // The row "Files" is there even without files, so it can still be selected after the last
        // one is removed. "Other Chunks" has a row only while there are such chunks.
        Add(0, {AgentNode::Files}, !document.files.empty());
        AddItems(1, AgentNode::File, 0, document.files.size());
        if (!document.preservedChunks.empty()) Add(0, {AgentNode::OtherChunks});
        AddItems(1, AgentNode::OtherChunk, 0, document.preservedChunks.size());
        // A member isn't moved by a plain return; without the move the whole list would be copied.
        return std::move(nodes);
    }

private:
    void Add(int depth, const NodeKey& key, bool isOpenAtFirst = false) {
        nodes.push_back({key, depth, AgentNodeLabel(document, key), isOpenAtFirst});
    }
    void AddItems(int depth, AgentNode::Kind kind, int agent, std::size_t count) {
        for (std::size_t i = 0; i < count; ++i)
            Add(depth, {kind, agent, static_cast<int>(i)});
    }

    void AddAgent(int index) {
        const AgentBlock& agent = document.agents[static_cast<std::size_t>(index)];
        const bool isEgg = agent.type == AgentType::EGGS;
        Add(0, {AgentNode::Agent, index}, index == 0);
        Add(1, {AgentNode::Properties, index});
        if (!isEgg) {
            Add(1, {AgentNode::Descriptions, index});
            AddItems(2, AgentNode::Description, index, agent.descriptions.size());
        }
        Add(1, {AgentNode::Dependencies, index});
        AddItems(2, AgentNode::Dependency, index, agent.dependencies.size());
        // An egg layer gets no rows for install scripts, so ListAgentScripts, which reads these
        // rows, doesn't give them either. Its remove script is listed if it has one.
        if (!isEgg) {
            Add(1, {AgentNode::Scripts, index});
            AddItems(2, AgentNode::InstallScript, index, agent.scripts.size());
        }
        if (agent.hasRemoveScript) Add(1, {AgentNode::RemoveScript, index});
        Add(1, {AgentNode::OtherTags, index});
        // Both kinds of tags share one group, but each counts its items from 0. After two int tags
        // the first string tag is the third row, and its key still has item 0.
        AddItems(2, AgentNode::IntTag, index, agent.customIntTags.size());
        AddItems(2, AgentNode::StringTag, index, agent.customStringTags.size());
    }

    const AgentDocument& document;
    std::vector<DocumentNode> nodes;
};

} // namespace

std::vector<DocumentNode> ListAgentNodes(const AgentDocument& document) {
    return NodeList(document).Build();
}

wxString AgentNodeLabel(const AgentDocument& document, const NodeKey& key) {
    return OneLine(LabelInDocument(document, key));
}

// The number appears only when there are several scripts: item 1 of three is "Ball - Script 2", a
// lone script "Ball - Install Script". So adding or removing one script can change the titles of
// others.
wxString AgentScriptTitle(const AgentDocument& document, const NodeKey& key) {
    const AgentBlock* agent = ItemAt(document.agents, key.agent);
    if (!agent) return "Script";
    const wxString name = NameOr(agent->chunkName, "Agent");
    if (key.kind == AgentNode::RemoveScript) return name + " - Remove Script";
    if (agent->scripts.size() == 1) return name + " - Install Script";
    return name + wxString::Format(" - Script %d", key.item + 1);
}

wxString AgentTabTitle(const AgentDocument& document, const NodeKey& key, const wxString& documentPath) {
    const wxString documentName = wxFileName(documentPath).GetFullName();
    if (key.kind != AgentNode::File)
        return (documentPath.empty() ? wxString() : documentName + " - ") + AgentScriptTitle(document, key);
    const BundledFile* file = ItemAt(document.files, key.item);
    return (documentPath.empty() ? wxString() : documentName + ": ") +
           NameOr(file ? file->name : "", "(unnamed catalogue)");
}

// Gives the scripts in the order of the tree: for each agent its install scripts, then its remove
// script.
std::vector<NodeKey> ListAgentScripts(const AgentDocument& document) {
    std::vector<NodeKey> scripts;
    for (const DocumentNode& node : ListAgentNodes(document))
        if (FindAgentScript(document, node.key)) scripts.push_back(node.key);
    return scripts;
}

// The pointer leads into the document and is good only until the scripts or agents are added to,
// removed or moved. A script that exists but has no text gives a pointer to an empty string, not
// null.
const std::string* FindAgentScript(const AgentDocument& document, const NodeKey& key) {
    const AgentBlock* agent = ItemAt(document.agents, key.agent);
    if (!agent) return nullptr;
    if (key.kind == AgentNode::InstallScript) return ItemAt(agent->scripts, key.item);
    return key.kind == AgentNode::RemoveScript && agent->hasRemoveScript ? &agent->removeScript : nullptr;
}

// The cast is sound because the document came in as not const. Without as_const the call would
// choose this same overload and never end.
std::string* FindAgentScript(AgentDocument& document, const NodeKey& key) {
    return const_cast<std::string*>(FindAgentScript(std::as_const(document), key));
}
