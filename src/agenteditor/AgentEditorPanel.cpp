/*
 * Joins a tree of the items in an agent document with a book of pages that edit them. A selected
 * row leads to ShowItem, which picks the page by the kind of the key, turns it to the item and
 * brings it into view; pages report their changes back through the IAgentEditor calls. The PRAY
 * source belongs to no row and covers the page of the selected one until ShowItem runs again.
 * RebuildTree derives the rows from the document, so it must follow changes that add, remove or
 * replace items.
 */
#include "agenteditor/AgentEditorPanel.h"

#include <utility>

#include <wx/button.h>
#include <wx/simplebook.h>
#include <wx/sizer.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentFileImport.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentRemoval.h"
#include "window/DocumentTree.h"
#include "window/IAppFrame.h"
#include "window/Splitter.h"
#include "window/TreeMenu.h"
#include "window/WindowHelpers.h"

namespace {

wxButton* AddButton(wxSizer& row, wxWindow* parent, const char* label, int border = 0) {
    auto* button = new wxButton(parent, wxID_ANY, label, wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    row.Add(button, 0, wxRIGHT, border);
    return button;
}

AgentType FirstTypeFor(GameVersion game) {
    if (game == GameVersion::CV) return AgentType::CVAG;
    return game == GameVersion::SM ? AgentType::LIVE : AgentType::DSAG;
}

// Kinds without a case, such as the row of an agent itself, get the empty page. A properties key
// whose agent does not exist falls to the agent page.
AgentPages::Index PageOf(const AgentDocument& document, const NodeKey& key) {
    switch (key.kind) {
    case AgentNode::Properties: {
        const AgentBlock* agent = ItemAt(document.agents, key.agent);
        return agent && agent->type == AgentType::EGGS ? AgentPages::Egg : AgentPages::Agent;
    }
    case AgentNode::Description:
        return AgentPages::Description;
    case AgentNode::Dependency:
        return AgentPages::Dependency;
    case AgentNode::InstallScript:
    case AgentNode::RemoveScript:
        return AgentPages::Script;
    case AgentNode::IntTag:
    case AgentNode::StringTag:
        return AgentPages::Tag;
    case AgentNode::File:
        return AgentPages::File;
    case AgentNode::OtherChunk:
        return AgentPages::Chunk;
    default:
        return AgentPages::Empty;
    }
}

} // namespace

AgentEditorPanel::AgentEditorPanel(wxWindow* parent, IAppFrame& frame, int number)
    : DocumentPanel(parent, frame, number, "agent"),
      document(NewAgentDocument(FirstTypeFor(frame.GetGameForAgents().version))) {
    auto* splitter =
        new Splitter(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxSP_3DSASH | wxSP_LIVE_UPDATE);
    wxWindow* treeSide = BuildTreeSide(splitter);
    pageBook = new wxSimplebook(splitter);
    AgentPages::AddTo(*pageBook, *this);
    splitter->SetMinimumPaneSize(FromDIP(220));
    splitter->SplitVertically(treeSide, pageBook, FromDIP(320));
    SetSizer(new wxBoxSizer(wxVERTICAL));
    GetSizer()->Add(splitter, 1, wxEXPAND);

    BindEvents();
    // Comes last, as it uses the tree, the buttons and the book, which must all exist by then.
    RebuildTree();
}

wxWindow* AgentEditorPanel::BuildTreeSide(wxWindow* parent) {
    constexpr int gap = 4;
    auto* side =
        new wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE);

    auto* changes = NewButtonRow();
    addButton = AddButton(*changes, side, "Add...", gap);
    removeButton = AddButton(*changes, side, "Remove", gap);
    refreshButton = AddButton(*changes, side, "Refresh...");
    refreshButton->SetToolTip("Replace bundled files with files of the same name from a folder.");

    tree = new DocumentTree(side, wxTR_MULTIPLE);

    auto* views = NewButtonRow();
    AddButton(*views, side, "Expand All", gap)->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        tree->ExpandAll();
    });
    AddButton(*views, side, "Collapse All", gap)->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        tree->CollapseAll();
    });
    wxButton* source = AddButton(*views, side, "PRAY Source");
    source->SetToolTip(
        "Edit the agent's tags in PRAYBuilder format. Apply Changes updates the agent and keeps "
        "its bundled files.");
    source->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowPraySource(); });

    auto* column = new wxBoxSizer(wxVERTICAL);
    column->Add(changes, 0, wxEXPAND | wxALL, gap);
    column->Add(tree, 1, wxEXPAND);
    column->Add(views, 0, wxEXPAND | wxALL, gap);
    side->SetSizer(column);
    return side;
}

void AgentEditorPanel::BindEvents() {
    tree->Bind(wxEVT_TREE_SEL_CHANGED, &AgentEditorPanel::OnSelectionChanged, this);
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED, &AgentEditorPanel::OnItemActivated, this);
    tree->Bind(wxEVT_LEFT_UP, &AgentEditorPanel::OnTreeClick, this);
    tree->Bind(wxEVT_CONTEXT_MENU, &AgentEditorPanel::OnContextMenu, this); // what the next line leaves over
    OnRowMenu(*tree, [this](const wxTreeItemId& row, const wxPoint& place) { ShowItemMenu(row, place); });
    addButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowAddMenu(); });
    removeButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { RemoveSelection(); });
    refreshButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { RefreshFiles(); });
}

void AgentEditorPanel::RebuildTree() {
    tree->SetNodes(ListAgentNodes(document));
    refreshButton->Enable(!document.files.empty());
    UpdateRemoveButton();
    // Without a current row the page in view could belong to an item that is gone.
    if (!tree->GetCurrentKey()) pageBook->SetSelection(AgentPages::Empty);
}

// One removable item among the selected rows is enough to enable the button.
void AgentEditorPanel::UpdateRemoveButton() {
    removeButton->Enable(!RemovableKeys(document, tree->GetSelectedKeys()).empty());
}

// The tree allows several selected rows; the page shows the one that the event names. If it has no
// key, the page stays.
void AgentEditorPanel::OnSelectionChanged(wxTreeEvent& event) {
    if (const std::optional<NodeKey> key = tree->GetKey(event.GetItem())) ShowItem(*key);
    UpdateRemoveButton();
}

void AgentEditorPanel::OnItemActivated(wxTreeEvent& event) {
    const std::optional<NodeKey> key = tree->GetKey(event.GetItem());
    if (!key) return;
    // A tab goes first, even for a row with children; other rows with children open or close.
    if (CanOpenInTab(*key))
        OpenInTab(*key);
    else if (tree->ItemHasChildren(event.GetItem()))
        tree->Toggle(event.GetItem());
}

// The source stands in place of the selected row's page. A click on that row brings its page back, without a
// selection event.
void AgentEditorPanel::OnTreeClick(wxMouseEvent& event) {
    // Lets the tree handle the click as well, without which it could not select or open rows.
    event.Skip();
    int place = 0;
    const wxTreeItemId item = tree->HitTest(event.GetPosition(), place);
    // `place` is a set of flags, and ONITEM covers both icon and label. A click on the button that
    // opens a row, or on empty space, leaves the source in view.
    if (pageBook->GetSelection() != AgentPages::PraySource || !(place & wxTREE_HITTEST_ONITEM)) return;
    // A row that is not selected is left to the selection event.
    if (const std::optional<NodeKey> key = tree->GetKey(item); key && tree->IsSelected(item)) ShowItem(*key);
}

AgentEditorPage& AgentEditorPanel::GetPage(AgentPages::Index page) {
    // The cast throws if the page is of another class, so the book may hold only what
    // AgentPages::AddTo puts there.
    return dynamic_cast<AgentEditorPage&>(*pageBook->GetPage(page));
}

void AgentEditorPanel::ShowItem(const NodeKey& key) {
    scriptAgent = AgentForScripts(document, key, scriptAgent);
    const AgentPages::Index page = PageOf(document, key);
    // The page is filled before it comes into view, so that it does not appear with its former
    // item.
    GetPage(page).TurnTo(key);
    pageBook->SetSelection(page);
}

void AgentEditorPanel::RefreshPage() {
    GetPage(static_cast<AgentPages::Index>(pageBook->GetSelection())).RefreshItem();
}

void AgentEditorPanel::ShowPraySource() {
    AgentEditorPage& page = GetPage(AgentPages::PraySource);
    // The key is empty because the source is that of the whole document. The selection in the tree
    // stays, which lets OnTreeClick find the way back.
    page.ShowItem({});
    pageBook->SetSelection(AgentPages::PraySource);
    // Must follow SetSelection, as a hidden window cannot take the keyboard.
    page.FocusFirstText();
}

// Page, focus, current key and script agent are all noted before the rebuild, since the selection
// that it brings about runs ShowItem, which changes the page and scriptAgent.
void AgentEditorPanel::AgentsReplaced(const std::vector<AgentBlock>& before) {
    const int page = pageBook->GetSelection();
    wxWindow* const keyboard = FindFocus(); // which a hidden page loses
    const std::optional<NodeKey> current = tree->GetCurrentKey();
    const int sameScriptAgent = FindAgentAgain(document.agents, before, scriptAgent);
    RebuildTree(); // shows the page of the selected row
    // Only an agent that has moved needs a new selection. If the selected item was inside agent 0,
    // which is now agent 1, the row of agent 1 itself is selected, as its items may differ from
    // the old ones.
    if (current && IsInsideAgent(current->kind))
        if (const int same = FindAgentAgain(document.agents, before, current->agent); same != current->agent)
            SelectKey({AgentNode::Agent, same});
    // Put back after the last selection, else ShowItem would overwrite it. The page comes before
    // the focus, so that the window with the keyboard is visible again.
    scriptAgent = sameScriptAgent;
    pageBook->SetSelection(static_cast<std::size_t>(page));
    if (keyboard) keyboard->SetFocus();
    MarkModified();
}

// The text control is in the middle of its change.
void AgentEditorPanel::SourceEdited() {
    // Waits until the current event is through, when the control holds its new text.
    CallAfter([this] { UnsavedWorkChanged(); });
}

void AgentEditorPanel::RenewLabel(const NodeKey& key) {
    tree->SetLabel(key, AgentNodeLabel(document, key));
}

void AgentEditorPanel::RenewRows() {
    // Holds until the end of this function, so the rebuild cannot reach ShowItem and replace what
    // is being edited on the page.
    const wxEventBlocker blocker(tree, wxEVT_TREE_SEL_CHANGED); // which would fill the page anew
    RebuildTree();
}

void AgentEditorPanel::SelectKey(const NodeKey& key) {
    // The book is not touched here: the page follows through OnSelectionChanged.
    tree->SelectKey(key);
}
