#include "frame/IDEFrame.h"

#include "app/Preferences.h"
#include "frame/DockedLook.h"
#include "platform/WindowPlace.h"

IDEFrame::IDEFrame(Preferences& preferences)
    : AppFrameBase(preferences), panes(nullptr, wxAUI_MGR_DEFAULT | wxAUI_MGR_LIVE_RESIZE) {
    BuildBars(false);
    panes.SetManagedWindow(this);
    panes.SetArtProvider(MakeDockArt());
    AddNotebook();
    AddPanes();
    if (!preferences.auiPerspective.empty()) LoadLayout();
    SetLeastSizes(); // a stored layout has those of its time
    panes.Update();
    TellToolPanels();
    Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        paneSizes.FitIntoWindow();
    });
    // Under Wayland, the tabs are missing in a window that has become active until they are drawn again.
    Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
        event.Skip();
        CallAfter([this] { notebook->Refresh(); });
    });
    CallWhenOnDisplay(*this, [this] { ShowFloatingPanesAgain(); });
    StartWork(*notebook);
}

// A damaged layout may leave out the documents or put them elsewhere, and no command brings them back.
void IDEFrame::LoadLayout() {
    wxAuiPaneInfo& documents = panes.GetPane(notebook);
    const wxAuiPaneInfo centre = documents;
    panes.LoadPerspective(preferences.auiPerspective, false);
    documents.SafeSet(centre);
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
    if (IsIconized()) return; // it has no room then
    // It shows through panes and the pages of documents.
    const wxAuiManager* const managers[] = {&panes, &notebook->GetAuiManager()};
    for (const wxAuiManager* manager : managers)
        manager->GetArtProvider()->SetColour(wxAUI_DOCKART_BACKGROUND_COLOUR, GetBackgroundColour());
    notebook->Refresh();
    panes.Update();
}

void IDEFrame::StoreLayout() {
    preferences.auiPerspective = paneSizes.SaveLayout();
}
