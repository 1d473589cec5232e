/*
 * Sets up the Scriptorium's tree, header and events, and decides when its contents are listed
 * again. A timer looks every two seconds for a game that was started again or fell silent, and for
 * deletions whose outcome is still open. Questions to the game go to the worker as jobs, and the
 * function that a job returns changes the panel. The flags loading, notLoaded, listingFailed and
 * asksWhetherReady decide whether a look leads to anything, and DropPendingWork clears them
 * together with the jobs.
 */
#include "panes/ScriptoriumPanel.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "app/Utf8Text.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/TreeMenu.h"

namespace {

constexpr int restartPause = 2000; // milliseconds between two looks

} // namespace

ScriptoriumPanel::ScriptoriumPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), appFrame(appFrame) {
    tree = new wxTreeCtrl(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                          wxTR_HAS_BUTTONS | wxTR_LINES_AT_ROOT);
    headerLabel = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxST_ELLIPSIZE_END);
    // The small minimum lets the sizer shrink the label, which then ends in an ellipsis. Otherwise
    // a long path would claim its full width.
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
    // Both looks share one timer. FollowRestart stops early while the panel is hidden, but
    // FollowDeletions does its work even then.
    restartTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) {
        FollowRestart();
        FollowDeletions();
    });
    restartTimer.Start(restartPause);
    // The qualified name calls this class's own version, which is also all that a virtual call
    // could reach inside a constructor.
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
    for (const auto& click : {wxEVT_LEFT_DOWN, wxEVT_MOUSEWHEEL})
        tree->Bind(click, &ScriptoriumPanel::LeaveViewToUser, this);
    tree->Bind(wxEVT_KEY_DOWN, &ScriptoriumPanel::LeaveViewToUser, this);
    for (const auto& scroll : {wxEVT_SCROLLWIN_THUMBTRACK, wxEVT_SCROLLWIN_PAGEUP, wxEVT_SCROLLWIN_PAGEDOWN})
        tree->Bind(scroll, &ScriptoriumPanel::LeaveViewToUser, this);
    ShowRowMenus(*tree, [this](const wxTreeItemId& row) { return BuildContextMenu(row); });
}

// The tree does not jump back under the hands of somebody who uses it.
void ScriptoriumPanel::LeaveViewToUser(wxEvent& event) {
    // Without Skip the event would end here, and the tree could not select, type or scroll.
    event.Skip();
    // Only the scroll position is given up. Branches that are still to be opened again open as
    // they arrive.
    if (pendingView) pendingView->firstVisible.reset();
    // The wheel and the scroll bar move the view but choose no row, so a script that waits to be
    // selected still is. A click or a key may choose another row, and that choice wins.
    const bool selects = event.GetEventType() == wxEVT_LEFT_DOWN || event.GetEventType() == wxEVT_KEY_DOWN;
    if (selects) pendingSelection.reset();
}

void ScriptoriumPanel::UpdateSourceLabel() {
    wxString source = "Running Engine";
    wxString detail = "not connected";
    wxString text = "Not connected";
    // The texts above stand for the running engine without a connection. For a file the label is
    // "File" and the tooltip "File: " with the path. For a connected game the label is its name,
    // or "Running Engine" when the name is empty.
    if (store.source != ScriptoriumSource::Engine) {
        text = source = store.source == ScriptoriumSource::File ? "File" : "Bootstrap Directory";
        detail = store.path;
    } else if (GameConnection& connection = appFrame->GetGameConnection(); connection.IsOpen()) {
        const std::string name = connection.GameDisplayName();
        detail = DecodeUtf8Text(name);
        text = detail.empty() ? source : detail;
    }
    // SetLabelText shows an ampersand in a name as it is, where SetLabel would take it for the
    // mark of a shortcut key.
    headerLabel->SetLabelText(text);
    headerLabel->SetToolTip(source + ": " + detail);
    Layout();
}

void ScriptoriumPanel::ApplyTheme(const ThemeColors& colours) {
    for (wxWindow* window :
         {static_cast<wxWindow*>(this), static_cast<wxWindow*>(tree), static_cast<wxWindow*>(headerLabel)})
        ApplyListColours(*window, colours);
}

// The tree then shows scripts of the run before.
bool ScriptoriumPanel::WasStartedAgain() const {
    // Both tests are needed. An equal record is the run that the tree already shows, and a
    // different record of another copy is another game, not a restart.
    const EngineRecord now = appFrame->GetEngine();
    return now != shownEngine && now.IsSameCopyAs(shownEngine);
}

// A game that was busy has not given the scripts that somebody has asked for.
bool ScriptoriumPanel::OwesScripts() const {
    const GameConnection& connection = appFrame->GetGameConnection();
    return listingFailed && connection.IsOpen() && StillRuns(connection.GetEngine());
}

// A game that was only busy for a while shows the scripts that it had.
bool ScriptoriumPanel::HasBeenSilent() const {
    const GameConnection& connection = appFrame->GetGameConnection();
    return connection.IsOpen() && !connection.HasAnswered() && StillRuns(connection.GetEngine());
}

bool ScriptoriumPanel::ShowsGame() const {
    // False while the families are on their way, so that neither the timer nor a new world starts
    // a second listing over the first. A failed listing does not count here, which lets
    // FollowRestart try again.
    return store.source == ScriptoriumSource::Engine && !loading && !notLoaded;
}

void ScriptoriumPanel::FollowOtherWorld() {
    if (ShowsGame()) RefreshTree();
}

// A game that was started again may take its time until it has scripts.
void ScriptoriumPanel::FollowRestart() {
    if (!ShowsGame() || asksWhetherReady || !IsShownOnScreen()) return;
    // The preference holds back only what nobody has asked for. Scripts that are owed after a
    // failed listing are fetched without regard to it.
    const bool hasNews = CurrentPreferences().scriptoriumAutoLoad && (WasStartedAgain() || HasBeenSilent());
    if (!hasNews && !OwesScripts()) return;
    // Set before the job and cleared by its result, so one question is out at a time. If the game
    // took ten seconds to answer, about five ticks would otherwise each add a question.
    asksWhetherReady = true;
    worker.Submit(appFrame->GetEngine(), [this](GameConnection& game, bool isOpen, const std::stop_token&) {
        // A connection that was let down asks only briefly. A new one also meets a game that has become slow.
        GameConnection visitor;
        const bool isReady = isOpen && visitor.Connect(game.GetEngine());
        // The visitor ends with the job, so the record of the run that it met is copied into the
        // result.
        return [this, isReady, run = visitor.GetEngine()] {
            asksWhetherReady = false;
            // After a restart or a failed listing the tree has to be listed anew. A game that was
            // only silent keeps its tree, and just the record of its run is handed on.
            if (isReady) WasStartedAgain() || listingFailed ? RefreshTree() : appFrame->TakeEngine(run);
        };
    });
}

// Forgets all that was to come for the tree that stands.
void ScriptoriumPanel::DropPendingWork() {
    // The flags have to go along with the jobs that would have cleared them. If asksWhetherReady
    // stayed true, FollowRestart would never ask again.
    worker.Reset();
    loading = notLoaded = listingFailed = expandAllActive = asksWhetherReady = false;
    pendingSelection.reset();
    pendingView.reset();
    expansionsInFlight.clear();
    unsureDeletions.clear();
}

void ScriptoriumPanel::ShowNotLoaded() {
    DropPendingWork();
    // Set after DropPendingWork, which clears this flag too.
    notLoaded = true;
    ShowMessage("Scriptorium (not loaded)", "Use Scriptorium > Refresh (F5) to load");
}

void ScriptoriumPanel::ResetForGameChange(bool reload) {
    // The store is cleared first because UpdateSourceLabel reads its source and path.
    store.Clear();
    UpdateSourceLabel();
    if (reload)
        RefreshTree();
    else
        ShowNotLoaded();
}
