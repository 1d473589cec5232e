#include "frame/AppFrameBase.h"

#include <wx/stc/stc.h>

#include "editor/CaosEditorPanel.h"
#include "panes/OutputPanel.h"

const char* ToolTitle(ToolWindow tool) {
    switch (tool) {
    case ToolWindow::ErrorOutput:
        return "Error Output";
    case ToolWindow::ScriptOutput:
        return "Script Output";
    }
    return "";
}

void AppFrameBase::KeepEditorFocus(const std::function<void()>& change) {
    CaosEditorPanel* editor = GetActiveCaosEditor();
    const bool typing = editor && editor->IsDescendant(FindFocus());
    change();
    if (typing) RestoreEditorFocus(editor);
}

void AppFrameBase::RestoreEditorFocus(CaosEditorPanel* editor) {
    FocusActiveEditor(editor);
    CallAfter(&AppFrameBase::FocusActiveEditor, editor);
}

void AppFrameBase::FocusActiveEditor(CaosEditorPanel* editor) {
    if (editor == GetActiveCaosEditor()) editor->control->SetFocus();
}

void AppFrameBase::ToggleTool(ToolWindow tool) {
    KeepEditorFocus([&] { IsToolShown(tool) ? HideTool(tool) : ShowTool(tool); });
}

std::vector<OutputPanel*> AppFrameBase::OutputPanels() {
    std::vector<OutputPanel*> panels;
    for (const ToolWindow pane : {ToolWindow::ErrorOutput, ToolWindow::ScriptOutput})
        if (OutputPanel* panel = GetOutputPanel(pane)) panels.push_back(panel);
    return panels;
}

void AppFrameBase::ClearOutput(ToolWindow pane) {
    if (OutputPanel* panel = GetOutputPanel(pane)) panel->Clear();
}

void AppFrameBase::AppendError(const wxString& text) {
    AppendOutput(ToolWindow::ErrorOutput, text, {});
}

void AppFrameBase::AppendErrorAtLine(const wxString& text, int documentId, int line) {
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
