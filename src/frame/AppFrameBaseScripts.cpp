/*
 * Connects the main frame with its Scriptorium, navigation and variables panels, and passes script
 * events on to the controller. A panel may not exist yet, so the getters can return null. Commands
 * on the Scriptorium's tree then do nothing, queries take the engine as the source, and commands
 * that cannot do without the panel go through NeedScriptorium. Loading another set of scripts is
 * followed by InvalidateScriptCaches, which tells the controller's parts that depend on them.
 */
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/ScriptSearchWindows.h"
#include "frame/ScriptoriumCommands.h"
#include "frame/WatchWindows.h"
#include "frame/WorldFollower.h"
#include "panes/NavigationPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "panes/VariablesPanel.h"

// The Scriptorium, and the windows that show something of the active script.

ScriptoriumPanel* AppFrameBase::GetScriptoriumPanel() {
    return GetPanel<ScriptoriumPanel>(ToolWindow::Scriptorium);
}

ScriptoriumPanel* AppFrameBase::ShowScriptorium() {
    ShowTool(ToolWindow::Scriptorium);
    return GetScriptoriumPanel();
}

// Its window opens when it was not needed yet. One that the user has hidden stays hidden.
ScriptoriumPanel& AppFrameBase::NeedScriptorium() {
    ScriptoriumPanel* panel = GetScriptoriumPanel();
    // ShowScriptorium must have made the panel by the time it returns, because its result is
    // dereferenced without a test.
    return panel ? *panel : *ShowScriptorium();
}

bool AppFrameBase::IsScriptoriumShown() {
    return IsToolShown(ToolWindow::Scriptorium);
}

void AppFrameBase::ToggleScriptorium() {
    ToggleTool(ToolWindow::Scriptorium);
}

int AppFrameBase::GetScriptoriumSource() {
    const ScriptoriumPanel* panel = GetScriptoriumPanel();
    // Without a panel the engine counts as the source, so the two tests that build on this both
    // answer false.
    return static_cast<int>(panel ? panel->GetSource() : ScriptoriumSource::Engine);
}

bool AppFrameBase::IsScriptoriumDetached() {
    return GetScriptoriumSource() != static_cast<int>(ScriptoriumSource::Engine);
}

bool AppFrameBase::IsScriptoriumBootstrapMode() {
    return GetScriptoriumSource() == static_cast<int>(ScriptoriumSource::Bootstrap);
}

void AppFrameBase::ScriptoriumFetchScript() {
    // No panel means no selection, so the command does nothing instead of opening the window.
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->FetchSelectedScript();
}

void AppFrameBase::ScriptoriumDeleteScript() {
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->DeleteSelectedScript();
}

void AppFrameBase::ScriptoriumExpandBranch() {
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->ExpandAll();
}

void AppFrameBase::ScriptoriumCollapseBranch() {
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->CollapseBranch();
}

void AppFrameBase::ScriptoriumWriteToFile() {
    NeedScriptorium().WriteToFile();
}

void AppFrameBase::ScriptoriumLoadFromFile() {
    NeedScriptorium().LoadFromFile();
    // Must follow the load, or something could be derived again from the former scripts. It runs
    // whatever came of the load.
    InvalidateScriptCaches();
}

void AppFrameBase::ScriptoriumLoadBootstrapDir() {
    NeedScriptorium().LoadBootstrapDirectory();
    InvalidateScriptCaches();
}

void AppFrameBase::ShowScriptInScriptorium(int family, int genus, int species, int event) {
    // If the panel has to be opened first, ShowTool guards the focus by itself. The outer guard is
    // still needed, because SelectScript runs after that and may move the keyboard too.
    KeepEditorFocus([&] { NeedScriptorium().SelectScript(family, genus, species, event); });
}

void AppFrameBase::InvalidateScriptCaches() {
    controller->Scriptorium().ForgetClassifiers();
    controller->ScriptSearch().CancelAndReset();
    controller->Watches().ScriptsChanged();
}

void AppFrameBase::GameScriptsChanged() {
    controller->GameScriptsChanged("Scripts have changed");
}

void AppFrameBase::LookForOtherWorld(const std::function<void()>& whenFound) {
    controller->World().Look(whenFound);
}

void AppFrameBase::FollowScriptFile(const wxString& path) {
    // Only an existing panel reads the file again, but the search is told in either case, so it
    // does not depend on the Scriptorium having been opened.
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->ReadFileAgain(path);
    controller->ScriptSearch().OfflineScriptsChanged();
}

void AppFrameBase::OpenLiveScriptAsync(int family, int genus, int species, int event, int line) {
    // The braces take the numbers by position. All are plain integers, so the compiler would not
    // notice two that were swapped.
    controller->Scriptorium().OpenLiveScript({family, genus, species, event}, line);
}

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
    // Being shown stands in for a null test here: a tool that is shown must have its panel.
    if (IsNavigationShown()) GetNavigationPanel()->BuildAnew();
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
    // With two documents open and none active, the index is below 0 and the count is 2, so the
    // panes keep their editor. With the last document closed the count is 0 and the code goes on,
    // so that the panes do not hold on to an editor that has gone.
    if (GetActiveDocumentIndex() < 0 && GetDocumentCount() > 0) return;
    CaosEditorPanel* editor = GetActiveCaosEditor();
    if (IsNavigationShown()) GetNavigationPanel()->SetEditor(editor);
    if (IsVariablesShown()) GetVariablesPanel()->SetEditor(editor);
}
