/*
 * Keeps one table row for each tool window, with the function that builds its panel, and looks
 * rows up by their enum value. The rows are built on the first call and shared by later ones, so a
 * reference to a row stays good while the program runs. Panels that need just the parent and the
 * frame share one template, the others have a small function that finishes their wiring.
 */
#include "frame/ToolWindows.h"

#include <algorithm>

#include "commandline/CommandLinePanel.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/DebugMonitorPanel.h"
#include "panes/NavigationPanel.h"
#include "panes/OutputPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "panes/VariablesPanel.h"
#include "window/IAppFrame.h"

namespace {

// The table holds plain function pointers and a constructor has none, so an instance of this
// template takes its place.
template <typename Panel>
ToolPanel* Make(wxWindow* parent, IAppFrame& frame) {
    return new Panel(parent, &frame);
}

ToolPanel* MakeErrorOutput(wxWindow* parent, IAppFrame& frame) {
    auto* panel = new OutputPanel(parent);
    panel->appFrame = &frame;
    return panel;
}

ToolPanel* MakeScriptOutput(wxWindow* parent, IAppFrame&) {
    return new OutputPanel(parent);
}

ToolPanel* MakeCommandLine(wxWindow* parent, IAppFrame& frame) {
    auto* panel = new CommandLinePanel(parent, frame);
    // The callback refers to the frame, which therefore has to live as long as the panel can call
    // it.
    panel->onExit = [&frame] { frame.HideCommandLine(); };
    return panel;
}

} // namespace

const std::vector<ToolWindowKind>& ToolWindowKinds() {
    // clang-format off
    static const std::vector<ToolWindowKind> kinds{
        {ToolWindow::Scriptorium, "Scriptorium", Make<ScriptoriumPanel>, "scriptorium", wxLEFT, 320, 180, true, true, {0, 0, 5, 15}},
        {ToolWindow::Navigation, "Navigation", Make<NavigationPanel>, "navigation", wxRIGHT, 250, 150, true, false, {15, 0, 5, 15}},
        {ToolWindow::Variables, "Variables", Make<VariablesPanel>, "variables", wxRIGHT, 250, 150, true, false, {10, 0, 5, 15}},
        {ToolWindow::ErrorOutput, "Error Output", MakeErrorOutput, "errors", wxBOTTOM, 150, 80, false, true, {}},
        {ToolWindow::ScriptOutput, "Script Output", MakeScriptOutput, "output", wxBOTTOM, 150, 80, false, true, {}},
        {ToolWindow::DebugMonitor, "Debug Monitor", Make<DebugMonitorPanel>, "debugmonitor", wxBOTTOM, 150, 80, true, false, {0, 15, 20, 5}},
        {ToolWindow::CommandLine, "Command Line", MakeCommandLine, "commandline", wxBOTTOM, 200, 100, true, false, {0, 12, 20, 8}},
        {ToolWindow::AgentInspector, "Agent Inspector", Make<AgentInspectorPanel>, "agentinspector", wxRIGHT, 250, 150, true, false, {15, 0, 5, 15}},
    };
    // clang-format on
    return kinds;
}

// Relies on a row for each enumerator: the result of the search is dereferenced as it is, so a new
// enumerator needs its row at once.
const ToolWindowKind& KindOf(ToolWindow tool) {
    return *std::ranges::find(ToolWindowKinds(), tool, &ToolWindowKind::tool);
}
