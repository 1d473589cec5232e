#include "frame/DockSizes.h"

#include <vector>

#include <wx/aui/framemanager.h>

namespace {

// The sizes of docks are the manager's own.
struct DockManager : wxAuiManager {
    static constexpr auto docks = &DockManager::m_docks;
};

// Whether those on the two sides took too much of the room between them.
bool Limit(wxAuiDockInfoArray& docks, int side, int otherSide, int room) {
    std::vector<wxAuiDockInfo*> beside;
    int taken = 0;
    for (std::size_t i = 0; i < docks.GetCount(); ++i) {
        if (docks[i].dock_direction != side && docks[i].dock_direction != otherSide) continue;
        beside.push_back(&docks[i]);
        taken += docks[i].size;
    }
    const int most = static_cast<int>(room * largestPartForPanes);
    if (taken <= most) return false;
    for (wxAuiDockInfo* dock : beside)
        dock->size = dock->size * most / taken;
    return true;
}

} // namespace

void LimitDocks(wxAuiManager& panes) {
    wxAuiDockInfoArray& docks = panes.*DockManager::docks;
    const wxSize room = panes.GetManagedWindow()->GetClientSize();
    const bool isNarrower = Limit(docks, wxAUI_DOCK_LEFT, wxAUI_DOCK_RIGHT, room.x);
    const bool isLower = Limit(docks, wxAUI_DOCK_TOP, wxAUI_DOCK_BOTTOM, room.y);
    if (isNarrower || isLower) panes.Update();
}
