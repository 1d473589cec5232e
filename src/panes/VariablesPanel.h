#pragma once

#include <memory>
#include <string>
#include <vector>

#include "panes/FollowedEditor.h"
#include "panes/VariableRows.h"
#include "window/ToolPanel.h"

class IAppFrame;
class VariableList;
class wxMenu;

// The Variables pane: the variables of the active script with their names and descriptions.
class VariablesPanel : public ToolPanel {
public:
    VariablesPanel(wxWindow* parent, IAppFrame* appFrame);

    // Lists the variables of this editor; null lists none.
    void SetEditor(CaosEditorPanel* next);
    // Reads the text again. The list changes only when the variables do. (To repaint: wxPanel::Refresh.)
    void Refresh();
    void ApplyTheme(const ThemeColors& colours) override;

    void ImportLegacyComments();
    // How many comments ImportLegacyComments can convert.
    int LegacyCommentCount() const { return legacyCommentCount; }

    // The menu of a row, or of none with -1. Null when it would be empty.
    std::unique_ptr<wxMenu> BuildContextMenu(int row);

    VariableList* list;

private:
    void RenderList();
    // Null for a title and for no row at all.
    const VariableInfo* VariableAt(int row) const;
    int FindRow(const std::string& key) const; // -1 without one
    void GoToLine(int line);
    void Edit(const VariableInfo& variable);
    void OnDoubleClick(wxCommandEvent& event);
    void OnContextMenu(wxContextMenuEvent& event);

    void OnShown(bool shown) override;

    IAppFrame* const appFrame;
    FollowedEditor editor;
    VariableScan scan;
    std::vector<VariableRow> rows;
    int legacyCommentCount = 0;
};
