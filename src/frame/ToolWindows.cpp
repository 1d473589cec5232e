#include "frame/ToolWindows.h"

#include <algorithm>

#include "panes/OutputPanel.h"

namespace {

ToolPanel* MakeErrorOutput(wxWindow* parent, IAppFrame& frame) {
    auto* panel = new OutputPanel(parent);
    panel->appFrame = &frame;
    return panel;
}

ToolPanel* MakeScriptOutput(wxWindow* parent, IAppFrame&) {
    return new OutputPanel(parent);
}

} // namespace

const std::vector<ToolWindowKind>& ToolWindowKinds() {
    // clang-format off
    static const std::vector<ToolWindowKind> kinds{
        {ToolWindow::ErrorOutput, "Error Output", MakeErrorOutput, "errors", wxBOTTOM, 150, 80, false, true, {}},
        {ToolWindow::ScriptOutput, "Script Output", MakeScriptOutput, "output", wxBOTTOM, 150, 80, false, true, {}},
    };
    // clang-format on
    return kinds;
}

const ToolWindowKind& KindOf(ToolWindow tool) {
    return *std::ranges::find(ToolWindowKinds(), tool, &ToolWindowKind::tool);
}
