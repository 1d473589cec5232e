#pragma once

class wxAuiManager;

// Panes that were sized in a larger window leave at least a third of it to what they lie around.
void LimitDocks(wxAuiManager& panes);
