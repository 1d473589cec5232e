/*
 * Scales down the docks on opposite sides of a window when together they take more than their
 * permitted part of it, and returns the room later. FitIntoWindow drops the records of docks whose
 * size has changed since the last fit, then fits widths and heights and has the manager lay them
 * out. The map of shrunk docks, keyed by direction, layer and row, carries the full and present
 * sizes from one fit to the next and to SaveLayout.
 */
#include "frame/DockSizes.h"

#include <algorithm>

#include <wx/aui/framemanager.h>

namespace {

// The sizes of docks are the manager's own.
struct DockManager : wxAuiManager {
    // m_docks is protected; named through a derived class, it yields a member pointer that works
    // on any wxAuiManager.
    static constexpr auto docks = &DockManager::m_docks;
};

std::vector<wxAuiDockInfo*> DocksOf(wxAuiManager& panes) {
    wxAuiDockInfoArray& docks = panes.*DockManager::docks;
    std::vector<wxAuiDockInfo*> all;
    for (std::size_t i = 0; i < docks.GetCount(); ++i)
        all.push_back(&docks[i]);
    return all;
}

} // namespace

DockSizes::Place DockSizes::PlaceOf(const wxAuiDockInfo& dock) {
    return {dock.dock_direction, dock.dock_layer, dock.dock_row};
}

void DockSizes::FitIntoWindow() {
    ForgetMovedBorders();
    const wxSize room = panes.GetManagedWindow()->GetClientSize();
    // Both directions are fitted before the test below, because each call also notes the room for
    // the next comparison.
    const bool hasOtherWidths = Fit(wxAUI_DOCK_LEFT, wxAUI_DOCK_RIGHT, room.x, width);
    const bool hasOtherHeights = Fit(wxAUI_DOCK_TOP, wxAUI_DOCK_BOTTOM, room.y, height);
    if (!hasOtherWidths && !hasOtherHeights) return;
    panes.Update();
    for (const wxAuiDockInfo* dock : DocksOf(panes)) { // which has its least size now
        const auto found = shrunk.find(PlaceOf(*dock));
        // Recorded after Update, which may have corrected the size; otherwise ForgetMovedBorders
        // would take the correction for a border moved by the user.
        if (found != shrunk.end()) found->second.now = dock->size;
    }
}

void DockSizes::ForgetMovedBorders() {
    for (const wxAuiDockInfo* dock : DocksOf(panes)) {
        const auto found = shrunk.find(PlaceOf(*dock));
        if (found != shrunk.end() && found->second.now != dock->size) shrunk.erase(found);
    }
}

// Whether the docks on the two sides have got other sizes.
bool DockSizes::Fit(int side, int otherSide, int size, Room& before) {
    std::vector<wxAuiDockInfo*> beside;
    int taken = 0;
    for (wxAuiDockInfo* dock : DocksOf(panes)) {
        if (dock->dock_direction != side && dock->dock_direction != otherSide) continue;
        beside.push_back(dock);
        taken += dock->size;
    }
    const bool hasLessRoom = size < before.size || beside.size() > before.docks;
    before = {size, beside.size()};
    const int most = static_cast<int>(size * largestPartForPanes);
    if (taken <= most) return GiveBack(beside, most - taken);
    return hasLessRoom && Shrink(beside, taken, most);
}

bool DockSizes::Shrink(const std::vector<wxAuiDockInfo*>& beside, int taken, int most) {
    for (wxAuiDockInfo* dock : beside) {
        // An existing record stays, so shrinking twice still remembers the first full size.
        shrunk.try_emplace(PlaceOf(*dock), Shrunk{dock->size, 0});
        // Docks of 300 and 500 with 600 permitted become 225 and 375.
        dock->size = dock->size * most / taken;
    }
    return true;
}

bool DockSizes::GiveBack(const std::vector<wxAuiDockInfo*>& beside, int free) {
    std::vector<std::pair<wxAuiDockInfo*, int>> missing;
    int sum = 0;
    for (wxAuiDockInfo* dock : beside) {
        const auto found = shrunk.find(PlaceOf(*dock));
        if (found == shrunk.end() || found->second.full <= dock->size) continue;
        missing.emplace_back(dock, found->second.full - dock->size);
        sum += missing.back().second;
    }
    const int given = std::min(free, sum);
    if (given <= 0) return false;
    // Each gets a share of what it lacks: with 60 free, docks that lack 100 and 200 get 20 and 40.
    for (const auto& [dock, size] : missing)
        dock->size += size * given / sum;
    return true;
}

wxString DockSizes::SaveLayout() {
    ForgetMovedBorders();
    const auto setSizes = [this](int Shrunk::*size) {
        for (wxAuiDockInfo* dock : DocksOf(panes)) {
            const auto found = shrunk.find(PlaceOf(*dock));
            if (found != shrunk.end()) dock->size = found->second.*size;
        }
    };
    setSizes(&Shrunk::full);
    const wxString layout = panes.SavePerspective();
    // Puts back the sizes on the screen, which ForgetMovedBorders has just made sure are those
    // recorded.
    setSizes(&Shrunk::now);
    return layout;
}
