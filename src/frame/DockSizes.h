#pragma once

class wxAuiManager;

// At least a third of a window stays to what its panes lie around.
constexpr double largestPartForPanes = 2.0 / 3;

// Makes room again in a window that has become smaller.
void LimitDocks(wxAuiManager& panes);
