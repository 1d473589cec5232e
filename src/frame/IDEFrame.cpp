#include "frame/IDEFrame.h"

#include "app/Preferences.h"
#include "frame/DockedLook.h"
#include "platform/WindowPlace.h"

namespace {

// The sizes of docks are the manager's own.
struct DockManager : wxAuiManager {
    static constexpr auto docks = &DockManager::m_docks;
};

} // namespace

IDEFrame::IDEFrame(Preferences& preferences)
    : AppFrameBase(preferences), panes(nullptr, wxAUI_MGR_DEFAULT | wxAUI_MGR_LIVE_RESIZE) {
    BuildBars(false);
    panes.SetManagedWindow(this);
    panes.SetArtProvider(MakeDockArt());
    AddNotebook();
    AddPanes();
    if (!preferences.auiPerspective.empty()) panes.LoadPerspective(preferences.auiPerspective, true);
    panes.GetPane(notebook).Show(); // a damaged layout may leave it out, and no command brings it back
    panes.Update();
    TellToolPanels();
    Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        LimitDocks();
    });
    CallWhenOnDisplay(*this, [this] { ShowFloatingPanesAgain(); });
    StartWork(*notebook);
}

// Panes that were sized in a larger window leave at least a third of it to the documents.
void IDEFrame::LimitDocks() {
    wxAuiDockInfoArray& docks = panes.*DockManager::docks;
    const auto limit = [&](int side, int otherSide, int room) {
        std::vector<wxAuiDockInfo*> beside;
        int taken = 0;
        for (std::size_t i = 0; i < docks.GetCount(); ++i) {
            if (docks[i].dock_direction != side && docks[i].dock_direction != otherSide) continue;
            beside.push_back(&docks[i]);
            taken += docks[i].size;
        }
        const int most = room * 2 / 3;
        if (taken <= most) return false;
        for (wxAuiDockInfo* dock : beside)
            dock->size = dock->size * most / taken;
        return true;
    };
    const wxSize room = GetClientSize();
    const bool isNarrower = limit(wxAUI_DOCK_LEFT, wxAUI_DOCK_RIGHT, room.x);
    const bool isLower = limit(wxAUI_DOCK_TOP, wxAUI_DOCK_BOTTOM, room.y);
    if (isNarrower || isLower) panes.Update();
}

// Those that came before the window lie behind it.
void IDEFrame::ShowFloatingPanesAgain() {
    for (std::size_t i = 0; i < panes.GetAllPanes().size(); ++i) {
        wxFrame* frame = panes.GetAllPanes()[i].frame;
        if (!frame || !frame->IsShown()) continue;
        frame->Hide();
        frame->ShowWithoutActivating();
    }
}

IDEFrame::~IDEFrame() {
    StopGameDetection();
    StopToolPanels();
    panels.clear();
    removingPage = true;
    panes.UnInit();
    DestroyChildren();
}

void IDEFrame::UpdateLayout() {
    panes.Update();
}

void IDEFrame::StoreLayout() {
    preferences.auiPerspective = panes.SavePerspective();
}
