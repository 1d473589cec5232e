#include "frame/IDEFrame.h"

#include "panes/OutputPanel.h"

namespace {

// Saved layouts find the panes by these names.
const char* PaneName(ToolWindow tool) {
    switch (tool) {
    case ToolWindow::ErrorOutput:
        return "errors";
    case ToolWindow::ScriptOutput:
        return "output";
    }
    return "";
}

} // namespace

void IDEFrame::AddPanes() {
    errorOutput = new OutputPanel(this);
    errorOutput->appFrame = this;
    scriptOutput = new OutputPanel(this);

    const auto below = [this](ToolWindow tool) {
        return wxAuiPaneInfo()
            .Name(PaneName(tool))
            .Caption(ToolTitle(tool))
            .Bottom()
            .BestSize(FromDIP(wxSize(300, 150)))
            .MinSize(FromDIP(wxSize(-1, 80)))
            .FloatingSize(FromDIP(wxSize(500, 200)));
    };
    panes.AddPane(errorOutput, below(ToolWindow::ErrorOutput));
    panes.AddPane(scriptOutput, below(ToolWindow::ScriptOutput));
}

wxAuiPaneInfo& IDEFrame::FindPane(ToolWindow tool) {
    return panes.GetPane(PaneName(tool));
}

OutputPanel* IDEFrame::GetOutputPanel(ToolWindow pane) {
    return pane == ToolWindow::ErrorOutput ? errorOutput : scriptOutput;
}

bool IDEFrame::IsToolShown(ToolWindow tool) {
    const wxAuiPaneInfo& pane = FindPane(tool);
    return pane.IsOk() && pane.IsShown();
}

void IDEFrame::ShowTool(ToolWindow tool) {
    wxAuiPaneInfo& pane = FindPane(tool);
    if (!pane.IsOk() || pane.IsShown()) return;
    KeepEditorFocus([&] {
        pane.Show();
        panes.Update();
    });
}

void IDEFrame::HideTool(ToolWindow tool) {
    wxAuiPaneInfo& pane = FindPane(tool);
    if (!pane.IsOk()) return;
    pane.Hide();
    panes.Update();
}

void IDEFrame::AppendOutput(ToolWindow pane, const wxString& text, OutputLineTarget target) {
    GetOutputPanel(pane)->AppendMessage(text, target);
    ShowTool(pane);
}
