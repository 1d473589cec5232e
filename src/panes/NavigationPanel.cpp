/*
 * Ties the outline tree to the front editor: it hears of text changes through FollowedEditor,
 * jumps to a node's line and offers a menu for the node. SetEditor stores the view in the editor
 * that leaves and takes up that of the one that comes, and BuildTree does the reading and filling.
 * With no editor the tree holds only its hidden root.
 */
#include "panes/NavigationPanel.h"

#include <wx/sizer.h>
#include <wx/treectrl.h>

#include "app/CommandIds.h"
#include "app/ThemeColors.h"
#include "editor/CaosEditorPanel.h"
#include "editor/MetadataDialogs.h"
#include "panes/NavigationNodes.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/MenuItems.h"
#include "window/TreeMenu.h"

NavigationPanel::NavigationPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), appFrame(appFrame), editor([this] { BuildTree(); }) {
    tree = new wxTreeCtrl(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                          wxTR_HAS_BUTTONS | wxTR_LINES_AT_ROOT | wxTR_HIDE_ROOT);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(tree, wxSizerFlags(1).Expand());
    SetSizer(sizer);
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED, &NavigationPanel::OnItemActivated, this);
    ShowRowMenus(*tree, [this](const wxTreeItemId& row) { return BuildContextMenu(row); });
    // Adds the hidden root, from which the nodes are visited, before an editor comes.
    Clear();
    NavigationPanel::ApplyTheme(CurrentThemeColors());
}

void NavigationPanel::ApplyTheme(const ThemeColors& colours) {
    ApplyListColours(*this, colours);
    ApplyListColours(*tree, colours);
}

void NavigationPanel::SetEditor(CaosEditorPanel* next) {
    CaosEditorPanel* previous = editor.Get();
    if (next == previous) return;
    // Captured while the tree still shows the previous editor's nodes; BuildTree replaces them.
    if (previous) previous->navigationState = CaptureView();
    editor.Follow(next);
    // Without an outline BuildTree fills the tree even if both texts have equal ones. It then
    // takes pendingView instead of a view captured from the old nodes.
    outline.reset();
    pendingView.reset();
    if (next) pendingView = next->navigationState;
    BuildTree();
}

void NavigationPanel::OnShown(bool shown) {
    if (!shown) return;
    SetEditor(appFrame->GetFrontCaosEditor());
    // SetEditor returns early for an editor it already has, so the labels are renewed here in any
    // case.
    BuildAnew(); // the game may have changed since
}

void NavigationPanel::GoToLine(int line) {
    if (editor.Get()) CaosEditorPanel::GoToLine(editor.Get(), line);
}

void NavigationPanel::DefineName(const ScriptTuple& script) {
    if (editor.Get() && AskForScriptName(*editor.Get(), script)) BuildTree();
}

void NavigationPanel::OnItemActivated(wxTreeEvent& event) {
    if (const NavigationNodeData* node = NavigationNode(*tree, event.GetItem())) GoToLine(node->line);
}

std::unique_ptr<wxMenu> NavigationPanel::BuildContextMenu(const wxTreeItemId& item) {
    const NavigationNodeData* node = NavigationNode(*tree, item);
    if (!node || !editor.Get()) return nullptr;
    auto menu = std::make_unique<wxMenu>();
    AppendItem(*menu, wxID_ANY, wxString::Format("Go to Line %d", node->line + 1),
               [this, line = node->line] { GoToLine(line); });
    if (node->script.family < 0) return menu;

    menu->AppendSeparator();
    ScriptTuple classifier = node->script;
    classifier.event = classifierEvent;
    AppendItem(*menu, CommandId::ContextDefineClassifier,
               "Define Classifier " + DefinitionKey(classifier) + "...",
               [this, classifier] { DefineName(classifier); });
    // An event script offers to define both names, a classifier only its own.
    if (node->script.event >= 0)
        AppendItem(*menu, CommandId::ContextDefineScript,
                   "Define Script " + DefinitionKey(node->script) + "...",
                   [this, script = node->script] { DefineName(script); });
    return menu;
}
