#include "frame/IDEFrame.h"

#include "panes/OutputPanel.h"

namespace {

int DockSide(wxDirection side) {
    if (side == wxLEFT) return wxAUI_DOCK_LEFT;
    return side == wxRIGHT ? wxAUI_DOCK_RIGHT : wxAUI_DOCK_BOTTOM;
}

} // namespace

void IDEFrame::AddPanes() {
    panes.SetDockSizeConstraint(largestPartForPanes, largestPartForPanes);
    int position = 0;
    for (const ToolWindowKind& kind : ToolWindowKinds()) {
        const bool isBelow = kind.side == wxBOTTOM;
        wxAuiPaneInfo pane;
        pane.Name(kind.paneName).Caption(kind.title).Direction(DockSide(kind.side)).Position(position++);
        pane.BestSize(FromDIP(isBelow ? wxSize(300, kind.size) : wxSize(kind.size, 300)));
        pane.FloatingSize(FromDIP(isBelow ? wxSize(500, 200) : wxSize(kind.size, 400)));
        pane.PinButton(kind.hasPin).Show(kind.shownAtFirst);

        ToolPanel* panel = kind.makePanel(this, *this);
        panels[kind.tool] = panel;
        panes.AddPane(panel, pane);
    }
    panes.Bind(wxEVT_AUI_PANE_CLOSE, [this](wxAuiManagerEvent& event) {
        event.Skip();
        KeepSize(*event.GetPane());
        CallAfter(&IDEFrame::PaneHasGone); // after this event
    });
    panes.Bind(wxEVT_AUI_PANE_BUTTON, &IDEFrame::FloatInPlace, this);
}

// In both directions: for a missing one the manager takes all that the content asks for, and pushes the panes
// beside it out of sight.
void IDEFrame::SetLeastSizes() {
    constexpr int leastWidth = 120;
    constexpr int leastHeight = 60;
    for (const ToolWindowKind& kind : ToolWindowKinds()) {
        const bool isBelow = kind.side == wxBOTTOM;
        const wxSize least =
            isBelow ? wxSize(leastWidth, kind.leastSize) : wxSize(kind.leastSize, leastHeight);
        FindPane(kind.tool).MinSize(FromDIP(least));
    }
}

// A dock goes with its last pane. A new one is as large as its panes ask for.
void IDEFrame::KeepSize(wxAuiPaneInfo& pane) {
    if (pane.IsShown() && pane.IsDocked()) pane.BestSize(pane.window->GetSize());
}

// A pane that floats for the first time would appear in the corner of the screen.
void IDEFrame::FloatInPlace(wxAuiManagerEvent& event) {
    event.Skip();
    if (event.GetButton() != wxAUI_BUTTON_PIN) return;
    KeepSize(*event.GetPane());
    event.GetPane()->FloatingPosition(event.GetPane()->window->GetScreenPosition());
}

wxAuiPaneInfo& IDEFrame::FindPane(ToolWindow tool) {
    return panes.GetPane(KindOf(tool).paneName);
}

ToolPanel* IDEFrame::GetToolPanel(ToolWindow tool) {
    const auto found = panels.find(tool);
    return found == panels.end() ? nullptr : found->second;
}

bool IDEFrame::IsToolShown(ToolWindow tool) {
    const wxAuiPaneInfo& pane = FindPane(tool);
    return pane.IsOk() && pane.IsShown();
}

void IDEFrame::SetToolShown(ToolWindow tool, bool shown) {
    wxAuiPaneInfo& pane = FindPane(tool);
    if (!pane.IsOk() || pane.IsShown() == shown) return;
    KeepSize(pane);
    pane.Show(shown);
    panes.Update();
    if (!shown) return PaneHasGone();
    paneSizes.FitIntoWindow();
    TellToolPanels();
}

void IDEFrame::PaneHasGone() {
    paneSizes.FitIntoWindow();
    TellToolPanels();
    if (IsActive() && !FindFocus()) FocusActiveDocument(); // the pane had the keyboard
}

void IDEFrame::AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) {
    GetPanel<OutputPanel>(tool)->AppendMessage(text, target);
    ShowTool(tool);
}
