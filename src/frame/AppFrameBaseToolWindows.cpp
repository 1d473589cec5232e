/*
 * Shows and hides the tool windows without taking the keyboard from a user who is typing in a
 * script, and passes other requests on to the controller's parts. ShowTool and ToggleTool make
 * their change inside KeepEditorFocus, which gives the focus back to the editor. The command line
 * goes round that path because it wants the keyboard for itself. Output text goes through
 * AppendOutput with the tool window that it is meant for.
 */
#include "frame/AppFrameBase.h"

#include <wx/stc/stc.h>

#include "commandline/CommandLinePanel.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/CompareCommands.h"
#include "frame/ReferenceCommands.h"
#include "frame/ScriptSearchWindows.h"
#include "frame/WatchWindows.h"
#include "inspect/DebugMonitorPanel.h"
#include "panes/OutputPanel.h"

// The focus is looked up first because the change itself may move it. When the keyboard was not in
// the active editor, nothing is restored. The change runs before this returns, so callers can
// capture their locals by reference.
void AppFrameBase::KeepEditorFocus(const std::function<void()>& change) {
    CaosEditorPanel* editor = GetActiveCaosEditor();
    const bool typing = editor && editor->IsDescendant(FindFocus());
    change();
    if (typing) RestoreEditorFocus(editor);
}

// Sets the focus at once and again from the event loop, because events that are still pending
// after a change of layout can move it once more.
void AppFrameBase::RestoreEditorFocus(CaosEditorPanel* editor) {
    FocusActiveEditor(editor);
    CallAfter(&AppFrameBase::FocusActiveEditor, editor);
}

void AppFrameBase::FocusActiveEditor(CaosEditorPanel* editor) {
    // The deferred call can come when another document is active or the editor has gone, so the
    // pointer is compared before it is used. Callers must not pass null, which would match when no
    // script editor is active.
    if (editor == GetActiveCaosEditor()) editor->control->SetFocus();
}

void AppFrameBase::ShowTool(ToolWindow tool) {
    KeepEditorFocus([&] { SetToolShown(tool, true); });
}

void AppFrameBase::ToggleTool(ToolWindow tool) {
    // Goes by IsToolInView instead of IsToolShown, so a tool that is shown but not in view is
    // brought up, not hidden.
    KeepEditorFocus([&] { SetToolShown(tool, !IsToolInView(tool)); });
}

// Kinds whose panel does not exist are left out, so the result can be shorter than the list of
// kinds and holds no null.
std::vector<ToolPanel*> AppFrameBase::ToolPanels() {
    std::vector<ToolPanel*> panels;
    for (const ToolWindowKind& kind : ToolWindowKinds())
        if (ToolPanel* panel = GetToolPanel(kind.tool)) panels.push_back(panel);
    return panels;
}

void AppFrameBase::TellToolPanels() {
    for (const ToolWindowKind& kind : ToolWindowKinds())
        if (ToolPanel* panel = GetToolPanel(kind.tool)) panel->SetShown(IsToolShown(kind.tool));
}

void AppFrameBase::StopToolPanels() {
    // The monitor's context is stopped before any panel is told that it is hidden.
    if (auto* monitor = GetPanel<DebugMonitorPanel>(ToolWindow::DebugMonitor)) monitor->StopContext();
    for (ToolPanel* panel : ToolPanels())
        panel->SetShown(false);
}

void AppFrameBase::ClearOutput(ToolWindow tool) {
    if (auto* panel = GetPanel<OutputPanel>(tool)) panel->Clear();
}

ReferenceFrame* AppFrameBase::ShowReferenceWindow(const std::string& command, GameVersion version) {
    return &controller->Reference().ShowReferenceWindow(command, version);
}

void AppFrameBase::ReloadReferenceWindow() {
    controller->Reference().ReloadReferenceWindow();
}

void AppFrameBase::ShowDecodeTable(DecodeTableRef table, std::optional<int> value, GameVersion version) {
    controller->Reference().ShowDecodeTable(table, value, version);
}

ScriptSearchFrame* AppFrameBase::ShowScriptSearchWindow() {
    return &controller->ScriptSearch().ShowScriptSearch();
}

FindReferencesFrame* AppFrameBase::ShowFindReferencesWindow(int family, int genus, int species,
                                                            FindReferencesTab tab) {
    return &controller->ScriptSearch().ShowReferences({family, genus, species}, tab);
}

void AppFrameBase::ShowDiffWindow(const wxString& leftText, const wxString& leftTitle,
                                  const wxString& rightText, const wxString& rightTitle) {
    controller->Compare().ShowTexts(leftText, leftTitle, rightText, rightTitle);
}

void AppFrameBase::AppendError(const wxString& text) {
    // Without the document area the message is put into earlyErrors instead of the output window.
    // The return only ends the function, as push_back gives no value.
    if (!documentArea) return earlyErrors.push_back(text);
    AppendOutput(ToolWindow::ErrorOutput, text, {});
}

void AppFrameBase::AppendErrorAtLine(const wxString& text, int documentId, int line) {
    // The document and line go along with the text; messages without a place pass an empty pair of
    // braces instead.
    AppendOutput(ToolWindow::ErrorOutput, text, {documentId, line});
}

void AppFrameBase::ShowErrorOutput() {
    ShowTool(ToolWindow::ErrorOutput);
}

void AppFrameBase::ClearErrorOutput() {
    ClearOutput(ToolWindow::ErrorOutput);
}

void AppFrameBase::AppendScriptOutput(const wxString& text) {
    AppendOutput(ToolWindow::ScriptOutput, text, {});
}

void AppFrameBase::ShowScriptOutput() {
    ShowTool(ToolWindow::ScriptOutput);
}

void AppFrameBase::ClearScriptOutput() {
    ClearOutput(ToolWindow::ScriptOutput);
}

CommandLineSession* AppFrameBase::GetCommandLineSession() {
    return &controller->CommandLine().Session();
}

CommandLinePanel* AppFrameBase::GetCommandLinePanel() {
    return GetPanel<CommandLinePanel>(ToolWindow::CommandLine);
}

// Unlike most tool windows, it takes the keyboard.
void AppFrameBase::ShowCommandLine() {
    // ShowTool would hand the keyboard back to the editor, so the state is set directly. The panel
    // must exist afterwards, as the next line uses it without a test.
    SetToolShown(ToolWindow::CommandLine, true);
    GetCommandLinePanel()->FocusInput();
}

void AppFrameBase::HideCommandLine() {
    // Without this test, a call while it is hidden would still pull the keyboard to the document.
    if (!IsCommandLineShown()) return;
    SetToolShown(ToolWindow::CommandLine, false);
    if (CaosEditorPanel* editor = GetActiveCaosEditor())
        RestoreEditorFocus(editor);
    else
        FocusActiveDocument();
}

void AppFrameBase::ToggleCommandLine() {
    IsToolInView(ToolWindow::CommandLine) ? HideCommandLine() : ShowCommandLine();
}

void AppFrameBase::SendToCommandLine(const wxString& text) {
    if (text.empty()) return;
    // A popup that is shown gets the text, and the command line in the main window is then neither
    // opened nor focused.
    if (CommandLinePanel* popup = controller->CommandLine().ShownPopupPanel()) return popup->InsertText(text);
    ShowCommandLine();
    GetCommandLinePanel()->InsertText(text);
}

void AppFrameBase::CreateWatchWindow(int family, int genus, int species, int uniqueId) {
    controller->Watches().Open({family, genus, species, uniqueId});
}

void AppFrameBase::ShowSnippetManager(SnippetManagerRequest request, const wxString& text) {
    controller->CommandLine().ShowSnippetManager(request, text);
}
