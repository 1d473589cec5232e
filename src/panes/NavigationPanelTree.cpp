/*
 * Turns the text of the followed editor into the tree and carries the view across each rebuild.
 * BuildTree reads an outline and, if it differs from the shown one, notes the view, fills the
 * emptied tree and restores the view. Tree items don't survive this, so VisitNodes gives each node
 * a key made of its kind, its script numbers or label and a running index, by which old and new
 * nodes are matched.
 */
#include <map>

#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/AsciiText.h"
#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "editor/CaosEditorPanel.h"
#include "panes/NavigationNodes.h"
#include "panes/NavigationPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TreeScroll.h"

namespace {

using Key = NavigationNodeKey;

// VisitNodes also tells removal from install scripts by this text, as neither has script numbers.
const char removalLabel[] = "Removal Script";

wxString Decode(const std::string& text) {
    return DecodeUtf8Text(text);
}

// The view state stores only departures from this, such as closed classifiers and opened event
// scripts.
bool IsOpenAtFirst(const Key& key) {
    return key.kind == Key::Classifier;
}

// Calls `visit` with every node and its key, each parent before its children.
template <typename Visit>
void VisitNodes(const wxTreeCtrl& tree, const wxTreeItemId& parent, const Key& parentKey, Visit visit) {
    // Counts equal keys under one parent, so that twins stay apart: two install scripts get the
    // indexes 0 and 1.
    std::map<Key, int> occurrences;
    wxTreeItemIdValue cookie;
    for (wxTreeItemId item = tree.GetFirstChild(parent, cookie); item.IsOk();
         item = tree.GetNextChild(parent, cookie)) {
        const ScriptTuple& script = NavigationNode(tree, item)->script;
        // A subroutine builds on its script's key, so equal names in different scripts differ.
        Key key = parentKey;
        if (parentKey.kind == Key::EventScript) {
            key.kind = Key::Subroutine;
            key.label = tree.GetItemText(item).utf8_string();
            key.labelIndex = occurrences[key]++;
        } else {
            if (script.family < 0)
                key.kind = tree.GetItemText(item) == removalLabel ? Key::RemovalScript : Key::InstallScript;
            else
                key = {script.event < 0 ? Key::Classifier : Key::EventScript, script.family, script.genus,
                       script.species, script.event};
            key.scriptIndex = occurrences[key]++;
        }
        visit(item, key);
        VisitNodes(tree, item, key, visit);
    }
}

} // namespace

void NavigationPanel::Clear() {
    tree->DeleteAllItems();
    tree->AddRoot("root");
}

void NavigationPanel::BuildTree() {
    if (!editor.Get()) {
        outline.reset();
        return Clear();
    }
    ScriptOutline next = ReadScriptOutline(GetCodeBytes(*editor.Get()->control));
    if (next == outline) return;
    // Taken before Clear deletes the nodes. A newly followed editor brings its own view, which is
    // used once.
    const NavigationViewState view = pendingView ? *pendingView : CaptureView();
    pendingView.reset();
    outline = std::move(next);
    {
        const wxWindowUpdateLocker freeze(tree);
        Clear();
        FillTree();
    }
    RestoreView(view);
}

void NavigationPanel::BuildAnew() {
    // The game's names are no part of the outline, so an equal one would keep the old labels.
    outline.reset();
    BuildTree();
}

// Install scripts come first and removal scripts last, wherever they stand in the text.
void NavigationPanel::FillTree() {
    const wxTreeItemId root = tree->GetRootItem();
    for (const int line : outline->installScripts)
        tree->AppendItem(root, "Install Script", -1, -1, new NavigationNodeData(line));
    AddEventScripts(root);
    for (const int line : outline->removalScripts)
        tree->AppendItem(root, removalLabel, -1, -1, new NavigationNodeData(line));
}

// Under their classifiers, which come in the order of their first scripts.
void NavigationPanel::AddEventScripts(const wxTreeItemId& root) {
    std::map<ScriptTuple, wxTreeItemId> classifiers;
    for (const ScriptOutline::EventScript& script : outline->eventScripts) {
        ScriptTuple classifier = script.script;
        classifier.event = classifierEvent;
        // A reference, so that later scripts find the node made for the first one: 2 13 5 1, 2 13
        // 6 1 and 2 13 5 9 give two classifier nodes, the first with two scripts.
        wxTreeItemId& parent = classifiers[classifier];
        if (!parent.IsOk())
            parent = tree->AppendItem(root, ClassifierLabel(classifier), -1, -1,
                                      new NavigationNodeData(script.line, classifier));
        const wxTreeItemId item = tree->AppendItem(parent, EventLabel(script.script), -1, -1,
                                                   new NavigationNodeData(script.line, script.script));
        for (const ScriptOutline::Subroutine& subroutine : script.subroutines)
            tree->AppendItem(item, "subr " + Decode(ToUpperCopy(subroutine.name)), -1, -1,
                             new NavigationNodeData(subroutine.line));
    }
}

// A name defined in the text itself comes before the game's. The editor can't be null here, as
// BuildTree has checked it.
wxString NavigationPanel::ClassifierLabel(const ScriptTuple& classifier) const {
    const auto given = outline->names.find(classifier);
    const std::string name = given != outline->names.end()
                                 ? given->second
                                 : appFrame->GetClassifierNames(editor.Get()->GetGameVersion())
                                       .SpeciesName(classifier.family, classifier.genus, classifier.species);
    return (name.empty() ? "" : Decode(name) + " - ") + DefinitionKey(classifier);
}

wxString NavigationPanel::EventLabel(const ScriptTuple& script) const {
    const auto given = outline->names.find(script);
    const std::string name =
        given != outline->names.end()
            ? given->second
            : appFrame->GetClassifierNames(editor.Get()->GetGameVersion()).EventName(script.event);
    // Event 9 with the name "Timer" gives "9 - Timer", without a name just "9".
    return wxString::Format("%d", script.event) + (name.empty() ? "" : " - " + Decode(name));
}

NavigationViewState NavigationPanel::CaptureView() const {
    NavigationViewState view;
    const wxTreeItemId selected = tree->GetSelection();
    const wxTreeItemId top = TopItem(*tree);
    VisitNodes(*tree, tree->GetRootItem(), {}, [&](const wxTreeItemId& item, const Key& key) {
        // Nodes without children have nothing to open and are passed over.
        if (tree->ItemHasChildren(item) && tree->IsExpanded(item) != IsOpenAtFirst(key))
            view.toggled.insert(key);
        if (item == selected) view.selected = key;
        if (item == top) view.firstVisible = key;
    });
    return view;
}

void NavigationPanel::RestoreView(const NavigationViewState& view) {
    wxTreeItemId selected, top;
    VisitNodes(*tree, tree->GetRootItem(), {}, [&](const wxTreeItemId& item, const Key& key) {
        // Opens a classifier that isn't toggled and an event script that is. New nodes start
        // closed, so none needs closing.
        if (IsOpenAtFirst(key) != view.toggled.contains(key)) tree->Expand(item);
        if (key == view.selected) selected = item;
        if (key == view.firstVisible) top = item;
    });
    // Selecting can scroll the tree, so the top row is set last. A node that no longer exists is
    // left out.
    if (selected.IsOk()) tree->SelectItem(selected);
    if (top.IsOk()) ScrollToTop(*tree, top);
}
