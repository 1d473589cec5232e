#include "frame/MainFrame.h"

#include "panes/OutputChildFrame.h"
#include "window/MdiClientWindow.h"

MdiChildFrame* MainFrame::FindTool(ToolWindow tool) const {
    const auto found = tools.find(tool);
    return found == tools.end() ? nullptr : found->second;
}

MdiChildFrame& MainFrame::MakeTool(ToolWindow tool) {
    auto* window = new OutputChildFrame(*this, ToolTitle(tool));
    if (tool == ToolWindow::ErrorOutput) window->panel->appFrame = this;
    // Side by side along the bottom, where they hide the least of a script.
    const wxSize size = window->GetSize();
    const wxSize area = client->GetClientSize();
    window->Move(std::max(0, area.x - size.x * (static_cast<int>(tools.size()) + 1)), area.y - size.y);
    tools[tool] = window;
    return *window;
}

bool MainFrame::IsToolShown(ToolWindow tool) {
    const MdiChildFrame* window = FindTool(tool);
    return window && window->IsShown();
}

void MainFrame::ShowTool(ToolWindow tool) {
    MdiChildFrame* found = FindTool(tool);
    MdiChildFrame& window = found ? *found : MakeTool(tool);
    // The commands go on to work on the script that is active.
    if (GetActiveDocumentIndex() >= 0)
        window.ShowInFront();
    else
        window.Activate();
}

void MainFrame::HideTool(ToolWindow tool) {
    if (MdiChildFrame* window = FindTool(tool)) window->Hide();
}

OutputPanel* MainFrame::GetOutputPanel(ToolWindow pane) {
    const auto* window = dynamic_cast<OutputChildFrame*>(FindTool(pane));
    return window ? window->panel : nullptr;
}

void MainFrame::AppendOutput(ToolWindow pane, const wxString& text, OutputLineTarget target) {
    // A window that the user has hidden stays hidden.
    if (!FindTool(pane)) ShowTool(pane);
    GetOutputPanel(pane)->AppendMessage(text, target);
}
