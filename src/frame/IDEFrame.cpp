#include "frame/IDEFrame.h"

#include "app/Preferences.h"
#include "platform/WindowPlace.h"

IDEFrame::IDEFrame(Preferences& preferences)
    : AppFrameBase(preferences), panes(nullptr, wxAUI_MGR_DEFAULT | wxAUI_MGR_LIVE_RESIZE) {
    BuildBars(false);
    panes.SetManagedWindow(this);
    AddNotebook();
    AddPanes();
    if (!preferences.auiPerspective.empty()) panes.LoadPerspective(preferences.auiPerspective, true);
    panes.Update();
    CallWhenOnDisplay(*this, [this] { ShowFloatingPanesAgain(); });
    StartWork(*notebook);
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
    removingPage = true;
    panes.UnInit();
    DestroyChildren();
    ReleaseGame();
}

void IDEFrame::AddNotebook() {
    notebook = new wxAuiNotebook(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                 wxAUI_NB_DEFAULT_STYLE | wxAUI_NB_CLOSE_ON_ALL_TABS);
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CLOSE, &IDEFrame::OnPageClose, this);
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CHANGED, &IDEFrame::OnPageChanged, this);
    notebook->Bind(wxEVT_AUINOTEBOOK_TAB_RIGHT_UP, &IDEFrame::OnTabRightUp, this);
    notebook->Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        ScrollToSelectedTab();
    });
    panes.AddPane(notebook, wxAuiPaneInfo().Name("notebook").CenterPane().PaneBorder(false));
}

void IDEFrame::UpdateLayout() {
    panes.Update();
}

void IDEFrame::StoreLayout() {
    preferences.auiPerspective = panes.SavePerspective();
}
