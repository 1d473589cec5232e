#pragma once

#include <map>
#include <tuple>
#include <vector>

#include <wx/string.h>

class wxAuiDockInfo;
class wxAuiManager;

// At least a third of a window stays to what its panes lie around.
constexpr double largestPartForPanes = 2.0 / 3;

// Takes room from the docks of panes while their window is too small for them, and gives it back when there
// is some again. A border that the user has moved since then stays.
class DockSizes {
public:
    explicit DockSizes(wxAuiManager& panes) : panes(panes) {}

    void FitIntoWindow();
    // The manager's layout with the docks as large as they will be when there is room.
    wxString SaveLayout();

private:
    using Place = std::tuple<int, int, int>; // direction, layer, row
    struct Shrunk {
        int full;
        int now;
    };

    static Place PlaceOf(const wxAuiDockInfo& dock);
    void ForgetMovedBorders();
    bool Fit(int side, int otherSide, int room);
    bool Shrink(const std::vector<wxAuiDockInfo*>& beside, int taken, int most);
    bool GiveBack(const std::vector<wxAuiDockInfo*>& beside, int free);

    wxAuiManager& panes;
    std::map<Place, Shrunk> shrunk;
};
