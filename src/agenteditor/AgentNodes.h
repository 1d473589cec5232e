#pragma once

#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "window/DocumentNode.h"

// The kinds of NodeKey in an agent document. Install script 2 of agent 0 is {AgentNode::InstallScript, 0, 1}.
// What belongs to no agent has agent 0; groups and single things have item 0.
namespace AgentNode {
enum Kind : int {
    Root, // has no row in the tree
    Agent,
    Properties,
    Descriptions,
    Description,
    Dependencies,
    Dependency,
    Scripts,
    InstallScript,
    RemoveScript,
    OtherTags,
    IntTag,
    StringTag,
    Files,
    File,
    OtherChunks,
    OtherChunk,
};
}

constexpr bool IsInsideAgent(int kind) {
    return kind >= AgentNode::Agent && kind <= AgentNode::StringTag;
}

std::vector<DocumentNode> ListAgentNodes(const AgentDocument& document);
// The text of a key's row; empty when the key names nothing.
wxString AgentNodeLabel(const AgentDocument& document, const NodeKey& key);

// "Ball - Script 2": names a script on its page, for its export, and in its tab.
wxString AgentScriptTitle(const AgentDocument& document, const NodeKey& key);
// The title of the tab that edits a script or a stored file. The path of an untitled document is empty.
wxString AgentTabTitle(const AgentDocument& document, const NodeKey& key, const wxString& documentPath);

// The keys of all scripts, those that remove an agent among them.
std::vector<NodeKey> ListAgentScripts(const AgentDocument& document);
// The install or remove script that a key names, or null.
const std::string* FindAgentScript(const AgentDocument& document, const NodeKey& key);
std::string* FindAgentScript(AgentDocument& document, const NodeKey& key);
