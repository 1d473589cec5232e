#pragma once

#include <compare>
#include <map>
#include <vector>

#include <wx/treectrl.h>

#include "ScriptTuple.h"

// Names a node of the Scriptorium's tree, also after a rebuild. Numbers below its level are -1.
struct ScriptoriumNodeKey {
    enum Level : int { Root, Family, Genus, Species, Event };

    // The node below this one that has the number.
    ScriptoriumNodeKey Child(int number) const {
        constexpr int ScriptTuple::*parts[] = {&ScriptTuple::family, &ScriptTuple::genus,
                                               &ScriptTuple::species, &ScriptTuple::event};
        ScriptoriumNodeKey child{level + 1, script};
        child.script.*parts[level] = number;
        return child;
    }
    auto operator<=>(const ScriptoriumNodeKey&) const = default;

    int level = Root;
    ScriptTuple script{-1, -1, -1, -1};
};

// The numbers below each node.
using ScriptoriumChildren = std::map<ScriptoriumNodeKey, std::vector<int>>;

class ScriptoriumNodeData : public wxTreeItemData {
public:
    explicit ScriptoriumNodeData(const ScriptoriumNodeKey& key) : key(key) {}

    const ScriptoriumNodeKey key;
    bool loaded = false;  // its children are in the tree
    bool loading = false; // they are on their way
};
