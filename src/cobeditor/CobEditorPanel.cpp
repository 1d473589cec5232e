/*
 * Joins the tree of a COB document with a book of pages that show the selected row. A selection
 * passes its key through PageOf to the page, which is told the item and then brought to the front.
 * Menus and the Remove button act on a key as well, and menu choices end in RunCommand. The panel
 * owns the document and serves as the pages' ICobEditor, so the pages reach the document through
 * it.
 */
#include "cobeditor/CobEditorPanel.h"

#include <wx/button.h>
#include <wx/simplebook.h>
#include <wx/sizer.h>

#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/CobNodes.h"
#include "window/DocumentTree.h"
#include "window/IAppFrame.h"
#include "window/PopupMenu.h"
#include "window/Splitter.h"
#include "window/TreeMenu.h"

namespace {

// Several kinds share a page: an agent and its properties, the three kinds of scripts, and
// required and embedded files. The root and the group of event scripts fall to the empty page.
CobPages::Index PageOf(int kind) {
    switch (kind) {
    case CobNode::Author:
        return CobPages::Author;
    case CobNode::Agent:
    case CobNode::Properties:
        return CobPages::Agent;
    case CobNode::InstallScript:
    case CobNode::RemoveScript:
    case CobNode::EventScript:
        return CobPages::Script;
    case CobNode::Picture:
        return CobPages::Picture;
    case CobNode::RequiredFiles:
        return CobPages::RequiredFiles;
    case CobNode::RequiredFile:
    case CobNode::EmbeddedFile:
        return CobPages::File;
    case CobNode::EmbeddedFiles:
        return CobPages::EmbeddedFiles;
    default:
        return CobPages::Empty;
    }
}

// The cast to a reference throws std::bad_cast if the book holds another kind of window there.
DocumentPage& GetPage(wxSimplebook& book, std::size_t page) {
    return dynamic_cast<DocumentPage&>(*book.GetPage(page));
}

} // namespace

// The order counts: the document exists before the pages get hold of the panel, BuildTreeSide sets
// the tree and the buttons before they are bound, and RebuildTree comes last because it uses the
// tree, the Remove button and the book.
CobEditorPanel::CobEditorPanel(wxWindow* parent, IAppFrame& frame, int number)
    : DocumentPanel(parent, frame, number, "COB"), document(NewCobDocument(CobGame::Creatures2)) {
    auto* splitter =
        new Splitter(this, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxSP_3DSASH | wxSP_LIVE_UPDATE);
    wxWindow* treeSide = BuildTreeSide(splitter);
    pageBook = new wxSimplebook(splitter);
    CobPages::AddTo(*pageBook, *this);
    splitter->SetMinimumPaneSize(FromDIP(120));
    splitter->SplitVertically(treeSide, pageBook, FromDIP(280));
    SetSizer(new wxBoxSizer(wxVERTICAL));
    GetSizer()->Add(splitter, 1, wxEXPAND);

    tree->Bind(wxEVT_TREE_SEL_CHANGED, &CobEditorPanel::OnSelectionChanged, this);
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED, &CobEditorPanel::OnItemActivated, this);
    OnRowMenu(*tree, [this](const wxTreeItemId& row, const wxPoint& place) { ShowItemMenu(row, place); });
    addButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowAddMenu(); });
    removeButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        // The key is read at the click, so it is that of the row selected then.
        if (const std::optional<NodeKey> key = tree->GetCurrentKey()) RemoveAndSelectNext(*key);
    });
    RebuildTree();
}

// Also sets addButton, removeButton and tree, which the constructor needs afterwards. The windows
// are children of the side panel, which deletes them.
wxWindow* CobEditorPanel::BuildTreeSide(wxWindow* parent) {
    constexpr int gap = 4;
    auto* side =
        new wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE);
    auto* buttons = new wxBoxSizer(wxHORIZONTAL);
    const auto addToRow = [&](const char* label, int border) {
        auto* button = new wxButton(side, wxID_ANY, label, wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
        buttons->Add(button, 0, wxRIGHT, border);
        return button;
    };
    addButton = addToRow("Add...", gap);
    removeButton = addToRow("Remove", 0);
    tree = new DocumentTree(side, wxTR_SINGLE);

    auto* column = new wxBoxSizer(wxVERTICAL);
    column->Add(buttons, 0, wxEXPAND | wxALL, gap);
    column->Add(tree, 1, wxEXPAND);
    side->SetSizer(column);
    return side;
}

void CobEditorPanel::RebuildTree() {
    tree->SetNodes(ListCobNodes(document));
    UpdateRemoveButton();
    // With no row selected, the root's key leads to the empty page, so no page stays in view for
    // an item that may be gone.
    if (!tree->GetCurrentKey()) ShowItem({CobNode::Root});
}

void CobEditorPanel::UpdateRemoveButton() {
    const std::optional<NodeKey> key = tree->GetCurrentKey();
    // The key is tested first, because without a selection there is nothing to dereference.
    removeButton->Enable(key && CanRemoveCobItem(document, *key));
}

void CobEditorPanel::OnSelectionChanged(wxTreeEvent& event) {
    // An event may come without a row that has a key; the page then stays, but the button is still
    // brought up to date.
    if (const std::optional<NodeKey> key = tree->GetKey(event.GetItem())) ShowItem(*key);
    UpdateRemoveButton();
}

void CobEditorPanel::OnItemActivated(wxTreeEvent& event) {
    const std::optional<NodeKey> key = tree->GetKey(event.GetItem());
    if (!key) return;
    // A row with a script opens it in a tab; another row folds or unfolds if it has children.
    if (FindCobScript(document, *key))
        OpenInTab(*key);
    else if (tree->ItemHasChildren(event.GetItem()))
        tree->Toggle(event.GetItem());
}

void CobEditorPanel::ShowItemMenu(const wxTreeItemId& row, const wxPoint& place) {
    const std::optional<NodeKey> clicked = tree->GetKey(row);
    if (!clicked) return;
    // Selected first, so that the page in view and the menu are about the same item.
    tree->SelectKey(*clicked);
    ShowMenu(*tree, CobItemMenu(document, *clicked), clicked, place);
}

void CobEditorPanel::ShowAddMenu() {
    std::optional<NodeKey> current = tree->GetCurrentKey();
    if (!current && document.game == CobGame::Creatures1) current = NodeKey{CobNode::Agent}; // the only one
    // The place is relative to the button: x = 0 and y = its height open the menu right below it.
    ShowMenu(*addButton, CobAddMenu(document, current), current, {0, addButton->GetSize().y});
}

void CobEditorPanel::ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                              const wxPoint& position) {
    const int command = ChooseFromMenu(window, rows, position);
    // wxID_NONE means that nothing was chosen. Otherwise the command gets the key for which the
    // menu was made, not the selection of that moment.
    if (command != wxID_NONE) RunCommand(command, key);
}

void CobEditorPanel::ShowItem(const NodeKey& key) {
    const CobPages::Index page = PageOf(key.kind);
    // The page turns to the item while still hidden, so the previous item doesn't flash up.
    // ChangeSelection, unlike SetSelection, sends no page events.
    GetPage(*pageBook, page).TurnTo(key);
    pageBook->ChangeSelection(page);
}

// For changes of the item in view: the same page reads it again, and neither the selection nor the
// book's page changes.
void CobEditorPanel::RefreshPage() {
    GetPage(*pageBook, static_cast<std::size_t>(pageBook->GetSelection())).RefreshItem();
}

void CobEditorPanel::RenewLabel(const NodeKey& key) {
    tree->SetLabel(key, CobNodeLabel(document, key));
}
