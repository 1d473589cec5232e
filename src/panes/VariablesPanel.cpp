/*
 * Shows the variables of the followed editor in a list and offers jumps and edits for them.
 * Refresh is the centre: a new editor, a change it reports, showing the pane and a finished edit
 * all lead there, and it scans the text, stores the scan and the rows, and redraws if the rows
 * look different. `rows` and `scan` must be replaced together, because VariableAt goes from a list
 * row through `rows` into `scan`.
 */
#include "panes/VariablesPanel.h"

#include <algorithm>

#include <wx/sizer.h>
#include <wx/wupdlock.h>

#include "caos/CAOSSyntax.h"
#include "editor/CaosEditorPanel.h"
#include "editor/MetadataDialogs.h"
#include "editor/MetadataEdits.h"
#include "panes/VariableList.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/MenuItems.h"

VariablesPanel::VariablesPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), appFrame(appFrame), editor([this] { Refresh(); }) {
    // The list must exist before ApplyTheme runs below. As a child window it is deleted by
    // wxWidgets along with the panel.
    list = new VariableList(this);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(list, wxSizerFlags(1).Expand());
    SetSizer(sizer);
    list->Bind(wxEVT_LISTBOX_DCLICK, &VariablesPanel::OnDoubleClick, this);
    list->Bind(wxEVT_CONTEXT_MENU, &VariablesPanel::OnContextMenu, this);
    // Named with its class because a virtual call in a constructor doesn't reach an override in a
    // derived class anyway.
    VariablesPanel::ApplyTheme(CurrentThemeColors());
}

void VariablesPanel::ApplyTheme(const ThemeColors& colours) {
    ApplyListColours(*this, colours);
    ApplyListColours(*list, colours);
    list->RefreshAll();
}

void VariablesPanel::SetEditor(CaosEditorPanel* next) {
    // Leaves the scroll position alone when the editor stays the same. It also skips the Refresh,
    // which is why OnShown makes its own.
    if (next == editor.Get()) return;
    editor.Follow(next);
    Refresh();
    // Refresh tries to keep the old scroll position, which means nothing for another editor.
    if (!rows.empty()) list->ScrollToRow(0);
}

void VariablesPanel::Refresh() {
    VariableScan next;
    // Set before the early return below, as the number of old comments can change while the
    // variables stay the same.
    legacyCommentCount = 0;
    if (editor.Get()) {
        const std::string text = GetCodeBytes(*editor.Get()->control);
        const CAOSSyntax& syntax = editor.Get()->GetSyntax();
        next = ScanVariables(text, syntax, appFrame->GetClassifierNames(editor.Get()->GetGameVersion()));
        legacyCommentCount = static_cast<int>(ConvertibleComments(text, syntax.NamedVariableWords()).size());
    }
    if (next == scan) return;
    const auto keyOf = [&](int row) {
        const VariableInfo* variable = VariableAt(row);
        return variable ? variable->key : std::string();
    };
    // The keys have to be read while `rows` and `scan` still match the list on screen. Row numbers
    // alone would not do, since a new variable moves the rows below it. A title gives an empty
    // key.
    const std::string selected = keyOf(list->GetSelection());
    const int firstVisible = static_cast<int>(list->GetVisibleRowsBegin());
    const std::string firstVisibleKey = keyOf(firstVisible);
    scan = std::move(next);
    std::vector<VariableRow> newRows = MakeVariableRows(scan);
    const bool looksSame = std::ranges::equal(newRows, rows, {}, &VariableRow::html, &VariableRow::html);
    rows = std::move(newRows);
    if (looksSame) return;

    RenderList();
    if (const int row = FindRow(selected); row >= 0) list->SetSelection(row);
    const int row = FindRow(firstVisibleKey);
    // If the variable at the top is gone, or a title stood there, the old row number has to do.
    if (!rows.empty()) list->ScrollToRow(static_cast<std::size_t>(row >= 0 ? row : firstVisible));
}

int VariablesPanel::FindRow(const std::string& key) const {
    for (int row = 0; row < std::ssize(rows); ++row)
        if (const VariableInfo* variable = VariableAt(row); variable && variable->key == key) return row;
    return -1;
}

void VariablesPanel::RenderList() {
    // Holds back painting until the method ends, so that the emptied list doesn't flash.
    const wxWindowUpdateLocker freeze(list);
    wxArrayString texts;
    for (const VariableRow& row : rows)
        texts.push_back(row.html);
    list->Clear();
    if (!texts.empty()) list->Append(texts);
}

// The pointer leads into `scan` and is good only until Refresh replaces that.
const VariableInfo* VariablesPanel::VariableAt(int row) const {
    if (row < 0 || static_cast<std::size_t>(row) >= rows.size()) return nullptr;
    const int variable = rows[static_cast<std::size_t>(row)].variable;
    return variable < 0 ? nullptr : &scan.variables[static_cast<std::size_t>(variable)];
}

void VariablesPanel::OnShown(bool shown) {
    if (!shown) return;
    SetEditor(appFrame->GetFrontCaosEditor());
    Refresh(); // the game may have changed since
}

void VariablesPanel::GoToLine(int line) {
    if (line >= 0 && editor.Get()) CaosEditorPanel::GoToLine(editor.Get(), line);
}

void VariablesPanel::Edit(const VariableInfo& variable) {
    if (!editor.Get()) return;
    // Carries just what identifies the variable, not its present alias, description or line.
    VariableDescriptions::VarMeta meta;
    if (variable.named) meta.kind = VariableDescriptions::VarKind::Named;
    meta.key = variable.key;
    meta.namedWord = variable.word;
    meta.namedText = variable.name;
    meta.variable = variable.token;
    if (EditVariable(*editor.Get(), meta)) Refresh();
}

void VariablesPanel::ImportLegacyComments() {
    if (editor.Get() && ConvertVariableComments(*editor.Get())) Refresh();
}

void VariablesPanel::OnDoubleClick(wxCommandEvent& event) {
    if (const VariableInfo* variable = VariableAt(event.GetSelection()))
        GoToLine(variable->firstUseLine >= 0 ? variable->firstUseLine : variable->metadataLine);
}

void VariablesPanel::OnContextMenu(wxContextMenuEvent& event) {
    int row = list->GetSelection();
    // A mouse event brings screen coordinates, a keyboard one no position, and then the selected
    // row counts. A click on a title or below the rows leaves the selection alone, but the menu is
    // still built for that place and so has no entries for a variable.
    if (event.GetPosition() != wxDefaultPosition) { // not from the keyboard
        row = list->VirtualHitTest(list->ScreenToClient(event.GetPosition()).y);
        if (VariableAt(row)) list->SetSelection(row);
    }
    if (const std::unique_ptr<wxMenu> menu = BuildContextMenu(row)) PopupMenu(menu.get());
}

std::unique_ptr<wxMenu> VariablesPanel::BuildContextMenu(int row) {
    if (!editor.Get()) return nullptr;
    auto menu = std::make_unique<wxMenu>();
    const auto appendJump = [&](const char* format, int line) {
        if (line >= 0)
            AppendItem(*menu, wxID_ANY, wxString::Format(format, line + 1), [this, line] { GoToLine(line); });
    };
    const auto separate = [&] {
        if (menu->GetMenuItemCount() > 0) menu->AppendSeparator();
    };
    if (const VariableInfo* variable = VariableAt(row)) {
        appendJump("Go to First Use (Line %d)", variable->firstUseLine);
        appendJump("Go to Metadata (Line %d)", variable->metadataLine);
        separate();
        AppendItem(*menu, wxID_ANY, variable->named ? "Edit Description..." : "Edit Name && Description...",
                   [this, copy = *variable] { Edit(copy); });
    }
    if (legacyCommentCount > 0) {
        separate();
        AppendItem(*menu, wxID_ANY,
                   wxString::Format("Convert %d Comment%s to Metadata...", legacyCommentCount,
                                    legacyCommentCount == 1 ? "" : "s"),
                   [this] { ImportLegacyComments(); });
    }
    if (menu->GetMenuItemCount() == 0) return nullptr;
    return menu;
}
