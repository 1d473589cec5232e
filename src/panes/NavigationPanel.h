#pragma once

#include <optional>

#include "editor/NavigationViewState.h"
#include "panes/FollowedEditor.h"
#include "panes/ScriptOutline.h"
#include "window/ToolPanel.h"

class IAppFrame;
class wxMenu;
class wxTreeCtrl;
class wxTreeEvent;
class wxTreeItemId;

// The Navigation pane: an outline of the active script. Each document keeps its own view of it.
class NavigationPanel : public ToolPanel {
public:
    NavigationPanel(wxWindow* parent, IAppFrame* appFrame);

    // Shows the outline of this editor; null shows none.
    void SetEditor(CaosEditorPanel* next);
    // Reads the text again. The tree changes only when the outline does.
    void BuildTree();
    // The same after a change of the names that the game gives. What is open, selected and in view stays.
    void BuildAnew();
    void ApplyTheme(const ThemeColors& colours) override;
    // The menu of a node; none for what is no node.
    std::unique_ptr<wxMenu> BuildContextMenu(const wxTreeItemId& item);

    wxTreeCtrl* tree;

private:
    // NavigationPanelTree.cpp
    void Clear();
    void FillTree();
    void AddEventScripts(const wxTreeItemId& root);
    wxString ClassifierLabel(const ScriptTuple& classifier) const;
    wxString EventLabel(const ScriptTuple& script) const;
    NavigationViewState CaptureView() const;
    void RestoreView(const NavigationViewState& view);

    void OnItemActivated(wxTreeEvent& event);
    void GoToLine(int line);
    void DefineName(const ScriptTuple& script);

    void OnShown(bool shown) override;

    IAppFrame* const appFrame;
    FollowedEditor editor;
    std::optional<ScriptOutline> outline;           // that the tree shows
    std::optional<NavigationViewState> pendingView; // of an editor that has just come
};
