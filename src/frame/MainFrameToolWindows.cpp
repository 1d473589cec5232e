#include "frame/MainFrame.h"

#include "panes/OutputPanel.h"
#include "window/MdiClientWindow.h"
#include "window/ToolChildFrame.h"

ToolChildFrame* MainFrame::FindTool(ToolWindow tool) const {
    const auto found = tools.find(tool);
    return found == tools.end() ? nullptr : found->second;
}

wxRect MainFrame::FirstToolPlace(const wxRect& twentieths) const {
    const wxSize area = client->GetClientSize();
    if (!twentieths.IsEmpty())
        return {twentieths.x * area.x / 20, twentieths.y * area.y / 20, twentieths.width * area.x / 20,
                twentieths.height * area.y / 20};
    // Side by side along the bottom, where they hide the least of a script.
    const auto others = std::ranges::count_if(
        tools, [](const auto& made) { return KindOf(made.first).firstPlace.IsEmpty(); });
    const wxSize size = FromDIP(wxSize(400, 200));
    return {wxPoint(std::max(0, area.x - size.x * (static_cast<int>(others) + 1)), area.y - size.y), size};
}

ToolChildFrame& MainFrame::MakeTool(ToolWindow tool) {
    const ToolWindowKind& kind = KindOf(tool);
    auto* window = new ToolChildFrame(*this, kind.title);
    window->SetFirstPlace(FirstToolPlace(kind.firstPlace));
    window->panel = kind.makePanel(window, *this);
    window->Bind(wxEVT_SHOW, [this](wxShowEvent& event) {
        event.Skip();
        TellToolPanels();
    });
    tools[tool] = window;
    return *window;
}

ToolPanel* MainFrame::GetToolPanel(ToolWindow tool) {
    const ToolChildFrame* window = FindTool(tool);
    return window ? window->panel : nullptr;
}

bool MainFrame::IsToolShown(ToolWindow tool) {
    const MdiChildFrame* window = FindTool(tool);
    return window && window->IsShown();
}

void MainFrame::SetToolShown(ToolWindow tool, bool shown) {
    ToolChildFrame* found = FindTool(tool);
    if (!shown) {
        if (found) found->Hide();
        return;
    }
    MdiChildFrame& window = found ? *found : MakeTool(tool);
    // The commands go on to work on the script that is active.
    if (GetActiveDocumentIndex() >= 0)
        window.ShowInFront();
    else
        window.Activate();
}

void MainFrame::AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) {
    // A window that the user has hidden stays hidden.
    if (!FindTool(tool)) ShowTool(tool);
    GetPanel<OutputPanel>(tool)->AppendMessage(text, target);
}
