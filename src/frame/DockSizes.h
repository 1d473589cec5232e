#pragma once

#include <limits>
#include <map>
#include <tuple>
#include <vector>

#include <wx/string.h>

class wxAuiDockInfo;
class wxAuiManager;

// At least a third of a window stays to what its panes lie around.
constexpr double largestPartForPanes = 2.0 / 3;

// Takes room from the docks of panes while their window is too small for them, and gives it back when there
// is some again. A border that the user has moved since then stays, also one that was drawn beyond the limit,
// until the window is smaller or there is another dock.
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

    struct Room {
        int size = std::numeric_limits<int>::max();
        std::size_t docks = 0;
    };

    static Place PlaceOf(const wxAuiDockInfo& dock);
    void ForgetMovedBorders();
    bool Fit(int side, int otherSide, int size, Room& before);
    bool Shrink(const std::vector<wxAuiDockInfo*>& beside, int taken, int most);
    bool GiveBack(const std::vector<wxAuiDockInfo*>& beside, int free);

    wxAuiManager& panes;
    std::map<Place, Shrunk> shrunk;
    Room width;
    Room height;
};
