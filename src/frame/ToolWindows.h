#pragma once

#include <vector>

#include <wx/gdicmn.h>

class IAppFrame;
class ToolPanel;
class wxWindow;

// The windows beside the documents.
enum class ToolWindow {
    Scriptorium,
    Navigation,
    Variables,
    ErrorOutput,
    ScriptOutput,
    DebugMonitor,
    CommandLine,
    AgentInspector,
};

// All that both layouts know of such a window.
struct ToolWindowKind {
    ToolWindow tool;
    const char* title;
    ToolPanel* (*makePanel)(wxWindow* parent, IAppFrame& frame);

    // As a pane at a side of the documents. All sizes are device-independent.
    const char* paneName; // saved layouts find it by this
    wxDirection side;
    int size, leastSize; // away from that side
    bool hasPin;
    bool shownAtFirst;

    // As a child window: its first place, in twentieths of the area. An empty one has a size of its own and
    // lies at the bottom.
    wxRect firstPlace;
};

// All tool windows, in the order in which those at the same side stand.
const std::vector<ToolWindowKind>& ToolWindowKinds();
const ToolWindowKind& KindOf(ToolWindow tool);
