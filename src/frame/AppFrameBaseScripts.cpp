#include "frame/AppFrameBase.h"
#include "panes/NavigationPanel.h"
#include "panes/VariablesPanel.h"

// The windows that show something of the active script.

NavigationPanel* AppFrameBase::GetNavigationPanel() {
    return GetPanel<NavigationPanel>(ToolWindow::Navigation);
}

void AppFrameBase::ShowNavigation() {
    ShowTool(ToolWindow::Navigation);
}

void AppFrameBase::ToggleNavigation() {
    ToggleTool(ToolWindow::Navigation);
}

bool AppFrameBase::IsNavigationShown() {
    return IsToolShown(ToolWindow::Navigation);
}

void AppFrameBase::RefreshNavigation() {
    if (IsNavigationShown()) GetNavigationPanel()->BuildTree();
}

VariablesPanel* AppFrameBase::GetVariablesPanel() {
    return GetPanel<VariablesPanel>(ToolWindow::Variables);
}

void AppFrameBase::ShowVariables() {
    ShowTool(ToolWindow::Variables);
}

void AppFrameBase::ToggleVariables() {
    ToggleTool(ToolWindow::Variables);
}

bool AppFrameBase::IsVariablesShown() {
    return IsToolShown(ToolWindow::Variables);
}

void AppFrameBase::RefreshVariables() {
    if (IsVariablesShown()) GetVariablesPanel()->Refresh();
}

// A click into a window beside the documents leaves no document active, but the panes keep theirs.
void AppFrameBase::ShowActiveScriptInPanes() {
    if (GetActiveDocumentIndex() < 0 && GetDocumentCount() > 0) return;
    CaosEditorPanel* editor = GetActiveCaosEditor();
    if (IsNavigationShown()) GetNavigationPanel()->SetEditor(editor);
    if (IsVariablesShown()) GetVariablesPanel()->SetEditor(editor);
}
