/*
 * Builds and navigates the Scriptorium tree, whose branches for a running game arrive piece by
 * piece. RefreshTree submits a listing to the worker, and its result runs on the user-interface
 * thread and passes through ShowFamilies and ShowChildren. What the user had open or selected
 * waits meanwhile in pendingView and pendingSelection, and RestoreView and ApplyPendingSelection
 * carry it out as far as the loaded nodes allow. Nodes are found again by their key, since
 * rebuilding the tree makes old item ids void. The root and message rows carry no node data, which
 * is how the code tells them from scripts.
 */
#include <wx/wupdlock.h>

#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "connection/GameConnection.h"
#include "connection/GameProcess.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"
#include "window/PlainKey.h"
#include "window/TreeScroll.h"

namespace {

using NodeKey = ScriptoriumNodeKey;

// Collects the ids before the caller acts on them, so that expanding or filling an item does not
// disturb a walk with a cookie.
std::vector<wxTreeItemId> ChildrenOf(const wxTreeCtrl& tree, const wxTreeItemId& parent) {
    std::vector<wxTreeItemId> children;
    wxTreeItemIdValue cookie;
    for (auto item = tree.GetFirstChild(parent, cookie); item.IsOk();
         item = tree.GetNextChild(parent, cookie))
        children.push_back(item);
    return children;
}

} // namespace

void ScriptoriumPanel::ShowMessage(const wxString& rootText, const wxString& hint) {
    const wxWindowUpdateLocker freeze(tree);
    tree->DeleteAllItems();
    const wxTreeItemId root = tree->AddRoot(rootText);
    if (hint.empty()) return;
    tree->AppendItem(root, hint);
    tree->Expand(root);
}

void ScriptoriumPanel::RefreshTree() {
    if (store.source == ScriptoriumSource::File) return LoadOfflineFile(store.path);
    if (store.source == ScriptoriumSource::Bootstrap) return LoadBootstrap(store.path);
    const EngineRecord engine = appFrame->GetEngine();
    const bool isOtherGame = !engine.IsSameCopyAs(shownEngine);
    // A view that is still being restored wins over the tree on the screen, which may not have all
    // its branches back yet. It is read before DropPendingWork and stored again below.
    const View view = isOtherGame ? View() : pendingView ? *pendingView : CaptureView();
    DropPendingWork();
    // Nobody shall take scripts of the game before for those of this one.
    if (isOtherGame) ShowMessage("Scriptorium", "Loading...");
    shownEngine = engine;
    loading = true;
    pendingView = view;
    if (view.selected.level != NodeKey::Root) pendingSelection = view.selected.script;
    // One listing of everything is faster than one for each of many branches. Creatures 1 and 2 have none.
    const bool listsAll = IsC3Era(engine.version) && view.expanded.size() > 5;
    // If the full listing was not asked for or has no entry for the root, the job asks for the
    // families alone. An empty optional means that the request failed, an empty list that the game
    // has no scripts.
    worker.Submit(engine, [=, this](GameConnection& game, bool, const std::stop_token& stop) {
        const ScriptoriumChildren children = listsAll ? ListAllScripts(game, stop) : ScriptoriumChildren();
        const auto root = children.find(NodeKey());
        const auto families = root != children.end() ? root->second : ListChildren(game, NodeKey());
        return [=, this, run = game.GetEngine()] {
            if (!families) {
                ShowDisconnected();
                listingFailed = true;
                // Set after ShowDisconnected, so that the next refresh of the same game takes this
                // view instead of capturing one from the message.
                pendingView = view; // it may only be busy
                return appFrame->GetGameConnection().NoticeEnd();
            }
            if (engine.NamesOnlyGame()) shownEngine = run; // only now it is known
            // The full listing serves the branches that are expanded within ShowFamilies. It is
            // cleared right after, so that a later expansion does not get aged numbers from it.
            childListCache = children;
            ShowFamilies(*families);
            childListCache.clear();
            appFrame->TakeEngine(run);
            if (notLoaded) RefreshTree(); // the settings keep a new game's scripts out, but the user asked
        };
    });
}

// The same game finds its tree as it was.
void ScriptoriumPanel::ConnectionEnded() {
    if (store.source != ScriptoriumSource::Engine || notLoaded) return;
    // Taken before ShowDisconnected replaces the tree by a message, from which no open branches
    // could be read.
    const View view = pendingView ? *pendingView : CaptureView();
    ShowDisconnected();
    pendingView = view;
}

void ScriptoriumPanel::ShowDisconnected() {
    DropPendingWork();
    const bool isBusy = IsGameRunning(appFrame->GetGame());
    ShowMessage("Scriptorium (disconnected)", isBusy ? "" : "Start the game, then press F5");
}

void ScriptoriumPanel::ShowFamilies(const std::vector<int>& families) {
    // Must come before the new branches are expanded: jobs submitted from here on get a fresh stop
    // token, while a later reset would make them void as well. Lasting jobs go on.
    worker.Reset(); // branches of the tree that goes now
    loading = false;
    {
        const wxWindowUpdateLocker freeze(tree);
        tree->DeleteAllItems();
        const wxTreeItemId root = tree->AddRoot(families.empty() ? "Scriptorium (empty)" : "Scriptorium");
        ShowChildren(root, families);
        tree->Expand(root);
    }
    ApplyPendingSelection();
    RestoreView(tree->GetRootItem());
}

void ScriptoriumPanel::ShowChildren(const wxTreeItemId& parent, const std::vector<int>& numbers) {
    tree->DeleteChildren(parent); // "Loading..."
    if (ScriptoriumNodeData* data = DataOf(parent)) {
        data->loaded = true;
        data->loading = false;
    }
    const NodeKey key = KeyOf(parent);
    for (const int number : numbers) {
        const wxTreeItemId child = AppendNode(parent, key.Child(number), false);
        // Opens families, genera and species as they appear. Below a species there are just
        // events, which have nothing to open.
        if (expandAllActive && key.level < NodeKey::Species) tree->Expand(child);
    }
}

void ScriptoriumPanel::ShowLoadFailed(const wxTreeItemId& item) {
    // The node keeps loaded at false. The caller must pass a node with data, not the root, since
    // DataOf is used unchecked below.
    tree->DeleteChildren(item);
    tree->AppendItem(item, "(Connection failed)");
    DataOf(item)->loading = false; // the next expansion tries again
    pendingSelection.reset();
    pendingView.reset();
    appFrame->GetGameConnection().NoticeEnd();
}

wxTreeItemId ScriptoriumPanel::AppendNode(const wxTreeItemId& parent, const NodeKey& key, bool loaded) {
    // The tree control takes ownership of the data and deletes it with the item. Events count as
    // loaded at once because nothing lies below them; other unloaded nodes get an empty child so
    // that they can be expanded.
    auto* data = new ScriptoriumNodeData(key);
    data->loaded = loaded || key.level == NodeKey::Event;
    const wxTreeItemId item = tree->AppendItem(parent, LabelOf(key), -1, -1, data);
    // Without a text, so that nobody who types in the tree finds it: it goes when its branch opens.
    if (!data->loaded) tree->AppendItem(item, "");
    return item;
}

wxString ScriptoriumPanel::LabelOf(const NodeKey& key) const {
    const ClassifierNames& names = appFrame->GetClassifierNames();
    const auto [family, genus, species, event] = key.script;
    // Family 4 with the name Abc gives "4: Abc", without a name "4", and an unnamed 0 gives "0
    // (Generic)". Events are labelled apart below: a name stands in brackets, and an unnamed event
    // 0 stays "0".
    const auto label = [](int number, const std::string& name) {
        if (!name.empty()) return wxString::Format("%d: %s", number, DecodeUtf8Text(name));
        return number == 0 ? wxString("0 (Generic)") : wxString::Format("%d", number);
    };
    if (key.level == NodeKey::Family) return label(family, names.FamilyName(family));
    if (key.level == NodeKey::Genus) return label(genus, names.GenusName(family, genus));
    if (key.level == NodeKey::Species) return label(species, names.SpeciesName(family, genus, species));
    const std::string name = names.EventName(event);
    if (name.empty()) return wxString::Format("%d", event);
    return wxString::Format("%d [%s]", event, DecodeUtf8Text(name));
}

// Null for the root and for messages.
ScriptoriumNodeData* ScriptoriumPanel::DataOf(const wxTreeItemId& item) const {
    // The unchecked cast holds as long as items of this tree get no other type of data than the
    // one AppendNode attaches.
    return item.IsOk() ? static_cast<ScriptoriumNodeData*>(tree->GetItemData(item)) : nullptr;
}

ScriptoriumNodeKey ScriptoriumPanel::KeyOf(const wxTreeItemId& item) const {
    const ScriptoriumNodeData* data = DataOf(item);
    return data ? data->key : NodeKey();
}

std::optional<ScriptoriumNodeKey> ScriptoriumPanel::GetSelectedNode() const {
    const NodeKey key = KeyOf(tree->GetSelection());
    // Families, genera, the root and messages give no result, so callers handle just a species or
    // an event.
    if (key.level < NodeKey::Species) return {};
    return key;
}

wxTreeItemId ScriptoriumPanel::FindChild(const wxTreeItemId& parent, const NodeKey& key) const {
    // Items without data are skipped because KeyOf would give them the root's key.
    for (const wxTreeItemId& item : ChildrenOf(*tree, parent))
        if (DataOf(item) && KeyOf(item) == key) return item;
    return {};
}

wxTreeItemId ScriptoriumPanel::FindItem(const NodeKey& key) const {
    wxTreeItemId item = tree->GetRootItem();
    NodeKey at;
    // Goes down one level per round until the key's level is reached: a genus key takes two
    // rounds, the root's key none. If a node on the way is missing, the result is an invalid item,
    // not the nearest parent.
    for (const int number : {key.script.family, key.script.genus, key.script.species, key.script.event}) {
        if (at.level == key.level || !item.IsOk()) break;
        at = at.Child(number);
        item = FindChild(item, at);
    }
    return item;
}

ScriptoriumPanel::View ScriptoriumPanel::CaptureView() const {
    View view;
    std::vector<wxTreeItemId> unvisited{tree->GetRootItem()};
    while (!unvisited.empty()) {
        const wxTreeItemId item = unvisited.back();
        unvisited.pop_back();
        if (!item.IsOk()) continue;
        // The root is left out for want of data. An open branch below a closed one is recorded
        // too, but ReopenBelow does not reach it while its parent stays closed.
        if (DataOf(item) && tree->IsExpanded(item)) view.expanded.insert(KeyOf(item));
        const std::vector<wxTreeItemId> children = ChildrenOf(*tree, item);
        unvisited.insert(unvisited.end(), children.begin(), children.end());
    }
    view.selected = KeyOf(tree->GetSelection());
    view.firstVisible = KeyOf(TopItem(*tree));
    return view;
}

// Once no branch is on its way any more, the tree scrolls back to its old place.
void ScriptoriumPanel::RestoreView(const wxTreeItemId& parent) {
    if (!pendingView) return;
    // The branch that has arrived is taken off before its children are reopened, which may add new
    // keys. With families 2 and 3 awaited, the arrival of 2 leaves 3, plus those genera of 2 that
    // must load, and scrolling waits until the set is empty.
    expansionsInFlight.erase(KeyOf(parent));
    {
        const wxWindowUpdateLocker freeze(tree);
        ReopenBelow(parent);
    }
    if (!expansionsInFlight.empty()) return;
    const View view = *std::exchange(pendingView, std::nullopt);
    ScrollTo(view);
}

// Opens the children that were open before. What they hold is known, or arrives later.
void ScriptoriumPanel::ReopenBelow(const wxTreeItemId& parent) {
    for (const wxTreeItemId& item : ChildrenOf(*tree, parent)) {
        const NodeKey key = KeyOf(item);
        // Message rows have the root's key, which CaptureView never records, so an item that
        // passes here has data.
        if (!pendingView->expanded.contains(key)) continue;
        tree->Expand(item);
        // Read after Expand, which may already have filled the branch.
        if (DataOf(item)->loaded)
            ReopenBelow(item);
        else
            expansionsInFlight.insert(key);
    }
}

void ScriptoriumPanel::ScrollTo(const View& view) {
    if (!view.firstVisible) return;
    if (const wxTreeItemId top = FindItem(*view.firstVisible); top.IsOk()) ScrollToTop(*tree, top);
}

void ScriptoriumPanel::SelectScript(int family, int genus, int species, int event) {
    // A hint such as "Loading..." is a child as well, but has no data.
    const bool hasFamilies = [&] {
        const auto children = ChildrenOf(*tree, tree->GetRootItem());
        return !children.empty() && DataOf(children.front());
    }();
    if (!hasFamilies && !loading) RefreshTree();
    // Assigned after RefreshTree, which may put the old selection here. If a listing is under way,
    // ShowFamilies applies it on arrival.
    pendingSelection = ScriptTuple{family, genus, species, event};
    if (!loading) ApplyPendingSelection();
}

// Opens the branches on the way, one listing at a time. Selects the deepest node that there is.
void ScriptoriumPanel::ApplyPendingSelection() {
    if (!pendingSelection) return;
    const auto [family, genus, species, event] = *pendingSelection;
    wxTreeItemId item = tree->GetRootItem();
    for (const int number : {family, genus, species, event}) {
        // A negative number ends the path early: 2, 13, -1, -1 selects genus 13 of family 2.
        if (number < 0) break;
        if (const ScriptoriumNodeData* data = DataOf(item); data && !data->loaded) {
            LoadChildren(item);
            tree->Expand(item);
            // The numbers are still on their way, so pendingSelection stays set and a later call
            // starts again from the root. If they were at hand, the walk goes on at once.
            if (!data->loaded) return;
        }
        const wxTreeItemId child = FindChild(item, KeyOf(item).Child(number));
        if (!child.IsOk()) break;
        item = child;
    }
    pendingSelection.reset();
    // Not even the family was found, so the present selection stays.
    if (!DataOf(item)) return;
    tree->SelectItem(item);
    tree->EnsureVisible(item);
}

void ScriptoriumPanel::OnItemActivated(wxTreeEvent& event) {
    if (KeyOf(event.GetItem()).level == NodeKey::Event)
        FetchSelectedScript();
    else
        tree->Toggle(event.GetItem());
}

void ScriptoriumPanel::OnTreeKeyDown(wxTreeEvent& event) {
    switch (PlainKey(event.GetKeyCode())) {
    case WXK_BACK:
    case WXK_DELETE:
        // A single script file offers no deletion here, so the key goes on to the toolkit.
        if (store.source == ScriptoriumSource::File) return event.Skip();
        return DeleteSelectedScript();
    case WXK_RETURN:
        return FetchSelectedScript();
    default:
        event.Skip();
    }
}

// The user has their own mind about what shall be open.
void ScriptoriumPanel::OnItemCollapsed(wxTreeEvent& event) {
    event.Skip();
    expandAllActive = false;
    pendingSelection.reset();
    // Branches already asked for may still arrive, but RestoreView then returns at once and
    // neither reopens nor scrolls.
    pendingView.reset();
}
