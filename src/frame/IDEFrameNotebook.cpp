#include "frame/IDEFrame.h"

#include <algorithm>
#include <tuple>

#include <wx/dcclient.h>

#include "frame/DockedLook.h"

namespace {

// Only while it is drawn does a row of tabs find out for which of them it has room.
struct TabRow : wxAuiTabContainer {
    static constexpr auto draw = &TabRow::Render;
};

} // namespace

void IDEFrame::AddNotebook() {
    notebook = new wxAuiNotebook(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                 wxAUI_NB_DEFAULT_STYLE | wxAUI_NB_CLOSE_ON_ALL_TABS);
    notebook->SetArtProvider(MakeTabArt());
    // Groups of tabs lie around the first one.
    tabGroupSizes.emplace(const_cast<wxAuiManager&>(notebook->GetAuiManager()));
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CLOSE, &IDEFrame::OnPageClose, this);
    notebook->Bind(wxEVT_AUINOTEBOOK_PAGE_CHANGED, &IDEFrame::OnPageChanged, this);
    // Each row of tabs sends one, too, with the tab's number in that row.
    notebook->Bind(wxEVT_AUINOTEBOOK_TAB_RIGHT_UP, &IDEFrame::OnTabRightUp, this, notebook->GetId());
    // The toolkit gives the row of tabs the keyboard when the Tab key gets there, and when a tab is chosen
    // that is in front already.
    notebook->Bind(wxEVT_CHILD_FOCUS, [this](wxChildFocusEvent& event) {
        event.Skip();
        if (dynamic_cast<wxAuiTabCtrl*>(event.GetWindow())) FocusActiveDocument();
    });
    const auto afterLayout = [this](wxEvent& event) {
        event.Skip();
        CallAfter([this] {
            tabGroupSizes->FitIntoWindow();
            ScrollToShownTabs();
        });
    };
    notebook->Bind(wxEVT_SIZE, afterLayout);
    notebook->Bind(wxEVT_AUINOTEBOOK_DRAG_DONE, afterLayout);
    panes.AddPane(notebook, wxAuiPaneInfo().Name("notebook").CenterPane().PaneBorder(false));
}

wxAuiTabCtrl* IDEFrame::RowOf(wxWindow* document) {
    wxAuiTabCtrl* tabs = nullptr;
    int tab = -1;
    notebook->FindTab(document, &tabs, &tab);
    return tabs;
}

void IDEFrame::ScrollToShownTabs() {
    for (int i = 0; i < GetDocumentCount(); ++i) {
        wxWindow* document = notebook->GetPage(i);
        wxAuiTabCtrl* tabs = nullptr;
        int tab = -1;
        if (!document->IsShown() || !notebook->FindTab(document, &tabs, &tab)) continue;
        wxClientDC dc(tabs);
        (tabs->*TabRow::draw)(&dc, tabs);
        tabs->MakeTabVisible(tab, tabs);
    }
}

// Row by row: dragged tabs lie elsewhere than their documents' numbers tell.
std::vector<int> IDEFrame::DocumentsAsShown() {
    std::vector<std::tuple<int, int, int, int>> places; // of the row, the tab in it, the document
    for (int document = 0; document < GetDocumentCount(); ++document) {
        wxAuiTabCtrl* tabs = nullptr;
        int tab = -1;
        notebook->FindTab(notebook->GetPage(document), &tabs, &tab);
        const wxPoint row = tabs ? tabs->GetScreenPosition() : wxPoint();
        places.emplace_back(row.y, row.x, tab, document);
    }
    std::ranges::sort(places);
    std::vector<int> documents;
    for (const auto& place : places)
        documents.push_back(std::get<3>(place));
    return documents;
}
