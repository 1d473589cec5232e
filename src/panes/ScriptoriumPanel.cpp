#include "panes/ScriptoriumPanel.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "app/Utf8Text.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"

ScriptoriumPanel::ScriptoriumPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), appFrame(appFrame) {
    tree = new wxTreeCtrl(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                          wxTR_HAS_BUTTONS | wxTR_LINES_AT_ROOT);
    headerLabel = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxST_ELLIPSIZE_END);
    headerLabel->SetMinSize(FromDIP(wxSize(40, -1)));
    auto* refresh = new wxButton(this, wxID_ANY, "Refresh", wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    refresh->SetToolTip("Reload the scriptorium from its current source (F5)");
    refresh->Bind(wxEVT_BUTTON, [appFrame](wxCommandEvent&) { appFrame->RefreshConnection(); });

    auto* header = new wxBoxSizer(wxHORIZONTAL);
    header->Add(headerLabel, wxSizerFlags(1).CentreVertical().Border(wxLEFT | wxRIGHT, 4));
    header->Add(refresh, wxSizerFlags().CentreVertical().Border(wxRIGHT, 4));
    auto* rows = new wxBoxSizer(wxVERTICAL);
    rows->Add(header, wxSizerFlags().Expand().Border(wxTOP | wxBOTTOM, 4));
    rows->Add(tree, wxSizerFlags(1).Expand());
    SetSizer(rows);

    BindEvents();
    ScriptoriumPanel::ApplyTheme(CurrentThemeColors());
    UpdateSourceLabel();
    ShowMessage("Scriptorium");
    if (!appFrame->GetGameConnection().IsOpen()) return;
    if (CurrentPreferences().scriptoriumAutoLoad) {
        ShowMessage("Scriptorium", "Loading...");
        RefreshTree();
    } else {
        ShowNotLoaded();
    }
}

void ScriptoriumPanel::BindEvents() {
    tree->Bind(wxEVT_TREE_ITEM_EXPANDING, &ScriptoriumPanel::OnItemExpanding, this);
    tree->Bind(wxEVT_TREE_ITEM_COLLAPSED, &ScriptoriumPanel::OnItemCollapsed, this);
    tree->Bind(wxEVT_TREE_KEY_DOWN, &ScriptoriumPanel::OnTreeKeyDown, this);
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED, &ScriptoriumPanel::OnItemActivated, this);
    tree->Bind(wxEVT_TREE_ITEM_RIGHT_CLICK, [this](wxTreeEvent& event) {
        const std::unique_ptr<wxMenu> menu = BuildContextMenu(event.GetItem());
        if (!menu) return;
        tree->SelectItem(event.GetItem()); // the menu's commands work on the selection
        PopupMenu(menu.get());
    });
}

void ScriptoriumPanel::UpdateSourceLabel() {
    wxString source = "Running Engine";
    wxString detail = "not connected";
    wxString text = "Not connected";
    if (store.source != ScriptoriumSource::Engine) {
        text = source = store.source == ScriptoriumSource::File ? "File" : "Bootstrap Directory";
        detail = store.path;
    } else if (GameConnection& connection = appFrame->GetGameConnection(); connection.IsOpen()) {
        const std::string name = connection.GameDisplayName();
        detail = DecodeUtf8Text(name.data(), name.size());
        text = detail.empty() ? source : detail;
    }
    headerLabel->SetLabelText(text);
    headerLabel->SetToolTip(source + ": " + detail);
    Layout();
}

void ScriptoriumPanel::ApplyTheme(const ThemeColors& colours) {
    for (wxWindow* window :
         {static_cast<wxWindow*>(this), static_cast<wxWindow*>(tree), static_cast<wxWindow*>(headerLabel)})
        ApplyListColours(*window, colours);
}

// Forgets all that was to come for the tree that stands.
void ScriptoriumPanel::DropPendingWork() {
    worker.Reset();
    loading = notLoaded = expandAllActive = false;
    pendingSelection.reset();
    pendingView.reset();
    expansionsInFlight.clear();
}

void ScriptoriumPanel::ShowNotLoaded() {
    DropPendingWork();
    notLoaded = true;
    ShowMessage("Scriptorium (not loaded)", "Use Scriptorium > Refresh (F5) to load");
}

void ScriptoriumPanel::ResetForGameChange(bool reload) {
    store.Clear();
    UpdateSourceLabel();
    if (reload)
        RefreshTree();
    else
        ShowNotLoaded();
}
