#include "frame/MainFrame.h"

#include <wx/stc/stc.h>

#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "panes/OutputPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "window/CodeText.h"
#include "window/MdiClientWindow.h"
#include "window/ToolChildFrame.h"

namespace {

// The caret's line from its number to the end of its text, on the screen.
wxRect CaretLinePlace(wxStyledTextCtrl& control) {
    const int line = control.GetCurrentLine();
    const wxPoint end = control.PointFromPosition(control.GetLineEndPosition(line));
    const int width = std::min(end.x, control.GetClientSize().x);
    return {control.ClientToScreen(wxPoint(0, end.y)), wxSize(width, control.TextHeight(line))};
}

// The window that has the keyboard stays in view.
void ShowBesideActive(ToolChildFrame& window) {
    window.ShowInFront();
    if (window.IsMaximized() && !window.IsActive()) window.Restore();
}

} // namespace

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
    // The search for a game may be over: nothing else would tell the panel that there is none.
    if (tool == ToolWindow::Scriptorium && !GetGameConnection().IsOpen())
        GetScriptoriumPanel()->ConnectionEnded();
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
    ToolChildFrame& window = found ? *found : MakeTool(tool);
    // The commands go on to work on the script that is active. Only the command line takes the keyboard.
    if (GetActiveDocumentIndex() >= 0 && tool != ToolWindow::CommandLine)
        ShowBesideActive(window);
    else
        window.Activate();
}

bool MainFrame::IsToolInView(ToolWindow tool) {
    const ToolChildFrame* window = FindTool(tool);
    return window && window->IsShown() && !window->IsIconized() && !client->IsCovered(*window);
}

void MainFrame::AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) {
    ToolChildFrame* window = FindTool(tool);
    if (!window && client->GetActiveChild())
        ShowBesideActive(MakeTool(tool)); // the user may be writing in the command line
    else if (!window)
        ShowTool(tool);
    else if (client->IsCovered(*window))
        ShowBesideActive(*window); // but one that the user has put away stays away
    GetPanel<OutputPanel>(tool)->AppendMessage(text, target);
}

void MainFrame::KeepErrorsInView(CaosEditorPanel& editor) {
    ToolChildFrame* errors = FindTool(ToolWindow::ErrorOutput);
    if (!errors || !errors->IsShown()) return;
    const auto isLineFree = [&] {
        return !errors->GetScreenRect().Intersects(CaretLinePlace(*editor.control));
    };
    if (!isLineFree()) CentreCaret(*editor.control);
    if (isLineFree()) errors->ShowInFront();
}
