#include "frame/IDEFrame.h"

#include <wx/dcclient.h>

namespace {

// The toolkit counts the close buttons only of tabs that it has drawn, and so would scroll to where the last
// tab is cut off.
class TabArt : public wxAuiDefaultTabArt {
public:
    wxAuiTabArt* Clone() override { return new TabArt(*this); }
    wxSize GetTabSize(wxDC& dc, wxWindow* window, const wxString& caption, const wxBitmapBundle& image,
                      bool isActive, int, int* extent) override {
        return wxAuiDefaultTabArt::GetTabSize(dc, window, caption, image, isActive, wxAUI_BUTTON_STATE_NORMAL,
                                              extent);
    }
};

// Only while it is drawn does a row of tabs find out for which of them it has room.
struct TabRow : wxAuiTabContainer {
    static constexpr auto draw = &TabRow::Render;
};

} // namespace

void IDEFrame::AddNotebook() {
    notebook = new wxAuiNotebook(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                 wxAUI_NB_DEFAULT_STYLE | wxAUI_NB_CLOSE_ON_ALL_TABS);
    notebook->SetArtProvider(new TabArt);
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CLOSE, &IDEFrame::OnPageClose, this);
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CHANGED, &IDEFrame::OnPageChanged, this);
    notebook->Bind(wxEVT_AUINOTEBOOK_TAB_RIGHT_UP, &IDEFrame::OnTabRightUp, this);
    const auto afterLayout = [this](wxEvent& event) {
        event.Skip();
        CallAfter(&IDEFrame::ScrollToShownTabs);
    };
    notebook->Bind(wxEVT_SIZE, afterLayout);
    notebook->Bind(wxEVT_AUINOTEBOOK_DRAG_DONE, afterLayout);
    panes.AddPane(notebook, wxAuiPaneInfo().Name("notebook").CenterPane().PaneBorder(false));
}

void IDEFrame::ScrollToShownTabs() {
    for (int i = 0; i < GetDocumentCount(); ++i) {
        wxWindow* document = GetDocument(i);
        wxAuiTabCtrl* tabs = nullptr;
        int tab = -1;
        if (!document->IsShown() || !notebook->FindTab(document, &tabs, &tab)) continue;
        wxClientDC dc(tabs);
        (tabs->*TabRow::draw)(&dc, tabs);
        tabs->MakeTabVisible(tab, tabs);
    }
}
