#pragma once

#include <vector>

#include <wx/string.h>

#include "formats/CobDocument.h"
#include "window/DocumentNode.h"

// The kinds of NodeKey in a COB document. Event script 2 of agent 0 is {CobNode::EventScript, 0, 1}. What
// belongs to no agent has agent 0; groups and single things have item 0.
namespace CobNode {
enum Kind : int {
    Root, // has no row in the tree
    Author,
    Agent,
    Properties,
    InstallScript,
    RemoveScript,
    EventScripts,
    EventScript,
    Picture,
    RequiredFiles,
    RequiredFile,
    EmbeddedFiles,
    EmbeddedFile,
};
}

constexpr bool IsInsideCobAgent(int kind) {
    return kind >= CobNode::Agent && kind <= CobNode::RequiredFile;
}

std::vector<DocumentNode> ListCobNodes(const CobDocument& document);
// The text of a key's row; empty when the key names nothing.
wxString CobNodeLabel(const CobDocument& document, const NodeKey& key);

// "Ball - Event Script 2": names a script on its page and in its tab.
wxString CobScriptTitle(const CobDocument& document, const NodeKey& key);

// The keys of all scripts, those that remove an agent among them.
std::vector<NodeKey> ListCobScripts(const CobDocument& document);
// The script that a key names, or null.
const std::string* FindCobScript(const CobDocument& document, const NodeKey& key);
std::string* FindCobScript(CobDocument& document, const NodeKey& key);

// Agents and install scripts come and go in one of the games each.
bool CanRemoveCobItem(const CobDocument& document, const NodeKey& key);
