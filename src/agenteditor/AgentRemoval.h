#pragma once

#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "window/NodeKey.h"

// Those of the selected keys that can be removed. The last agent of a document cannot.
std::vector<NodeKey> RemovableKeys(const AgentDocument& document, const std::vector<NodeKey>& selected);

// What goes when some items of a document are removed, found out before anything changes.
class AgentRemoval {
public:
    AgentRemoval(const AgentDocument& document, const std::vector<NodeKey>& keys);

    bool IsEmpty() const { return chosen.empty(); }
    bool LeavesNoAgent() const; // then it must not be done

    // Without a text nobody needs to be asked.
    struct Question {
        wxString title;
        wxString text;
    };
    Question question;

    // Whether the tab of this item must close.
    bool Takes(const NodeKey& key) const;
    // Where an item that stays is found afterwards.
    NodeKey Moved(NodeKey key) const;

    void Apply(AgentDocument& document) const;
    // What to select then: the next item, the last one, or their group.
    NodeKey next{};

private:
    void ChooseKeys(const AgentDocument& document, const std::vector<NodeKey>& keys);
    void AddDependenciesOnFiles(const AgentDocument& document);
    bool LeavesRemovals(const AgentDocument& document) const; // of agents that go
    bool TakesAgent(int agent) const;
    std::size_t CountGone(const NodeKey& from, const NodeKey& to) const;
    template <typename Item>
    void Erase(std::vector<Item>& items, int kind, int agent = 0) const;

    std::vector<NodeKey> chosen; // both in ascending order
    std::vector<NodeKey> gone;   // with the dependencies on removed files
    std::size_t agentCount = 0;
};
