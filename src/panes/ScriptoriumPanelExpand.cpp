#include <wx/wupdlock.h>

#include "connection/GameConnection.h"
#include "panes/ScriptoriumPanel.h"
#include "search/ScriptCacheBuilder.h"
#include "window/IAppFrame.h"

namespace {

using NodeKey = ScriptoriumNodeKey;

// The children of every node, from a sorted list of all scripts.
ScriptoriumChildren GroupByParent(const std::vector<ScriptTuple>& scripts) {
    ScriptoriumChildren children;
    for (const ScriptTuple& script : scripts) {
        NodeKey parent;
        for (const int number : {script.family, script.genus, script.species, script.event}) {
            std::vector<int>& numbers = children[parent];
            if (numbers.empty() || numbers.back() != number) numbers.push_back(number);
            parent = parent.Child(number);
        }
    }
    return children;
}

} // namespace

void ScriptoriumPanel::OnItemExpanding(wxTreeEvent& event) {
    LoadChildren(event.GetItem());
}

void ScriptoriumPanel::LoadChildren(const wxTreeItemId& item) {
    ScriptoriumNodeData* data = DataOf(item);
    if (!data || data->loaded || data->loading) return;
    const NodeKey key = data->key;
    if (const auto known = childListCache.find(key); known != childListCache.end())
        return ShowChildren(item, known->second);

    data->loading = true;
    tree->DeleteChildren(item);
    tree->AppendItem(item, "Loading...");
    worker.Submit(shownEngine, [this, key](GameConnection& game, bool, const std::stop_token&) {
        return [this, key, numbers = ListChildren(game, key)] { TakeChildren(key, numbers); };
    });
}

// None when the game does not answer, also when it has ended over the question.
std::optional<std::vector<int>> ScriptoriumPanel::ListChildren(GameConnection& game, const NodeKey& key) {
    const auto [family, genus, species, event] = key.script;
    std::vector<int> parents{family, genus, species};
    parents.resize(static_cast<std::size_t>(key.level));
    const auto numbers = game.ListScripts(parents);
    return numbers && numbers->empty() && !game.IsAnswering() ? std::nullopt : numbers;
}

void ScriptoriumPanel::TakeChildren(const NodeKey& key, const std::optional<std::vector<int>>& numbers) {
    const wxTreeItemId item = FindItem(key);
    if (!item.IsOk()) return;
    if (!numbers) return ShowLoadFailed(item);
    ShowChildren(item, *numbers);
    ApplyPendingSelection();
    RestoreView(item);
}

void ScriptoriumPanel::ExpandAll() {
    wxTreeItemId start = tree->GetSelection();
    if (!start.IsOk()) start = tree->GetRootItem();
    const bool isLive = store.source == ScriptoriumSource::Engine;
    expandAllActive = isLive;
    pendingView.reset();
    // One listing of everything is faster than one for each node. Creatures 1 and 2 have none.
    const bool listsAll = isLive && IsC3Era(appFrame->GetGameVersion());
    {
        const wxWindowUpdateLocker freeze(tree);
        ExpandSubtree(start, !listsAll);
    }
    if (!listsAll) return;
    worker.Submit(
        shownEngine, [this, key = KeyOf(start)](GameConnection& game, bool, const std::stop_token& stop) {
            return [=, this, children = ListAllScripts(game, stop)] { ExpandListed(key, children); };
        });
}

// Empty when the game does not answer. Each node that is not in the list asks for itself.
ScriptoriumChildren ScriptoriumPanel::ListAllScripts(GameConnection& game, const std::stop_token& stop) {
    std::string error;
    return GroupByParent(ScriptCacheBuilder::ListScripts(game, stop, error));
}

void ScriptoriumPanel::ExpandListed(const NodeKey& start, const ScriptoriumChildren& children) {
    const wxTreeItemId item = FindItem(start);
    if (!expandAllActive || !item.IsOk()) return;
    childListCache = children;
    const wxWindowUpdateLocker freeze(tree);
    ExpandSubtree(item, true);
    childListCache.clear();
}

// Children that are still to come open when they arrive.
void ScriptoriumPanel::ExpandSubtree(const wxTreeItemId& item, bool loadsMissing) {
    const ScriptoriumNodeData* data = DataOf(item);
    if (data && (data->key.level == NodeKey::Event || !(data->loaded || loadsMissing))) return;
    LoadChildren(item);
    tree->Expand(item);
    if (data && !data->loaded) return;
    wxTreeItemIdValue cookie;
    for (auto child = tree->GetFirstChild(item, cookie); child.IsOk();
         child = tree->GetNextChild(item, cookie))
        if (DataOf(child)) ExpandSubtree(child, loadsMissing);
}

void ScriptoriumPanel::CollapseBranch() {
    expandAllActive = false;
    const wxTreeItemId selected = tree->GetSelection();
    const wxTreeItemId start = selected.IsOk() ? selected : tree->GetRootItem();
    // First, and not frozen: each row that closes in view moves all rows below it, and a frozen tree would
    // keep its old length and place.
    tree->Collapse(start);
    tree->CollapseAllChildren(start);
    tree->Expand(tree->GetRootItem());
    tree->EnsureVisible(start);
}
