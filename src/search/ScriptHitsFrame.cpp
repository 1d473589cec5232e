/*
 * Runs a search and fills the window's lists with its hits, either at once over scripts held in
 * memory or on a worker thread that asks a running game. Search chooses the path: SearchScripts
 * goes through `scripts` on the window's own thread, while FetchScripts starts the worker, whose
 * reports are posted to the main thread and end in the Take overloads. The worker has copies of
 * what it needs, so `scripts`, `scriptsEngine` and `match` stay with the main thread. Header and
 * footer must be built before the first search, because the button, progress row and summary label
 * are null until then.
 */
#include "search/ScriptHitsFrame.h"

#include <chrono>

#include <wx/app.h>
#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/gauge.h>
#include <wx/msgdlg.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "app/Fail.h"
#include "app/Preferences.h"
#include "caos/CAOSSyntax.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"

namespace {

constexpr int restartPause = 2000; // milliseconds between two looks

// How long the window waits for its search when it goes.
constexpr std::chrono::milliseconds patienceAtEnd{300};

// What the Scriptorium has read from a file or a folder, as it opens it.
std::vector<CachedScript> CollectScriptoriumScripts(const ScriptoriumPanel* scriptorium) {
    // Without a Scriptorium the list stays empty, which the callers treat like a file without
    // scripts.
    std::vector<CachedScript> scripts;
    if (!scriptorium) return scripts;
    for (const auto& [script, stored] : scriptorium->GetOfflineScripts().scripts)
        scripts.push_back({script, scriptorium->OfflineText(script).utf8_string()});
    return scripts;
}

} // namespace

ScriptHitsFrame::ScriptHitsFrame(IAppFrame& appFrame, const Texts& texts, const wxSize& size)
    : PopupFrame(appFrame.GetFrameWindow(), texts.title, size), appFrame(appFrame), texts(texts) {
    // The sizer has to exist before the derived constructor runs, since AddHeader, AddResults and
    // AddFooter append to it.
    panel->SetSizer(new wxBoxSizer(wxVERTICAL));
    // Closing stops the search, and Skip passes the event on so that its usual handling still
    // takes place.
    Bind(wxEVT_CLOSE_WINDOW, [this](wxCloseEvent& event) {
        Cancel();
        event.Skip();
    });
    restartTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { ForgetEndedRun(); });
    restartTimer.Start(restartPause);
}

// The lifetime ends first, so that a report still waiting in the event queue does not reach a
// window that is gone. Left alone, the jthread would join in its destructor for as long as the
// game keeps it; detaching after the short wait avoids that. `workerEnd` is valid whenever the
// worker is joinable, because FetchScripts sets both.
ScriptHitsFrame::~ScriptHitsFrame() {
    lifetime.End();
    worker.request_stop();
    // A game that hangs holds the thread until the time-out of its request. It then ends by itself.
    if (worker.joinable() && workerEnd.wait_for(patienceAtEnd) != std::future_status::ready) worker.detach();
}

void ScriptHitsFrame::AddHeader(wxSizer* header) {
    searchButton = new wxButton(panel, wxID_ANY, texts.searchButton);
    // One button serves both ways: while a search runs it cancels and leaves the hits found so
    // far, otherwise the derived window decides what to start.
    searchButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        if (!isSearching) return OnSearchButton();
        Cancel();
        SetSummary("Search cancelled.");
    });
    header->Add(searchButton, 0, wxALIGN_CENTRE_VERTICAL);
    panel->GetSizer()->Add(header, 0, wxEXPAND | wxALL, FromDIP(5));

    statusLabel = new wxStaticText(panel, wxID_ANY, "");
    progressGauge = new wxGauge(panel, wxID_ANY, 100, wxDefaultPosition, FromDIP(wxSize(-1, 16)));
    progressRow = new wxBoxSizer(wxHORIZONTAL);
    progressRow->Add(statusLabel, 1, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(5));
    progressRow->Add(progressGauge, 1, wxALIGN_CENTRE_VERTICAL);
    panel->GetSizer()->Add(progressRow, 0, wxEXPAND | wxLEFT | wxRIGHT, FromDIP(5));
    progressRow->ShowItems(false);
}

// Registers the list in `lists`, through which clearing, sorting and showing reach it. A list made
// in another way would keep its old hits.
HitList* ScriptHitsFrame::MakeList(wxWindow* parent, std::vector<HitColumn> columns) {
    auto* list = new HitList(parent, std::move(columns), appFrame.GetClassifierNames());
    list->Bind(wxEVT_LIST_ITEM_ACTIVATED, [this, list](wxListEvent& event) {
        if (const ScriptHit* hit = list->HitAt(event.GetIndex())) OpenHit(*hit);
    });
    lists.push_back(list);
    return list;
}

void ScriptHitsFrame::AddResults(wxWindow* results) {
    panel->GetSizer()->Add(results, 1, wxEXPAND | wxLEFT | wxRIGHT, FromDIP(5));
}

void ScriptHitsFrame::AddFooter(wxWindow* option) {
    summaryLabel = new wxStaticText(panel, wxID_ANY, "");
    auto* footer = new wxBoxSizer(wxHORIZONTAL);
    footer->Add(summaryLabel, 1, wxALIGN_CENTRE_VERTICAL);
    if (option) footer->Add(option, 0, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(10));
    footer->Add(MakeStayOnTopBox(), 0, wxALIGN_CENTRE_VERTICAL);
    panel->GetSizer()->Add(footer, 0, wxEXPAND | wxALL, FromDIP(5));
}

void ScriptHitsFrame::ApplyTheme(const ThemeColors& colours) {
    ApplyPanelColours(*panel, colours);
    Refresh();
}

// Cancelling comes first, because reports that are already posted are then dropped and cannot
// refill the emptied lists. Empty `scripts` make the next search read them anew.
void ScriptHitsFrame::CancelAndReset() {
    Cancel();
    ClearHits();
    scripts.clear();
    SetSummary("");
}

void ScriptHitsFrame::OfflineScriptsChanged() {
    if (!appFrame.IsScriptoriumDetached()) return; // the hits are those of a game
    if (!HasHits()) return CancelAndReset();
    // SearchScripts empties the lists, so the selected row of each is noted beforehand and set
    // again by its index.
    std::vector<long> selected;
    for (const HitList* list : lists)
        selected.push_back(list->GetFirstSelected());
    ReadScriptorium();
    SearchScripts();
    for (std::size_t i = 0; i < lists.size(); ++i)
        lists[i]->SelectRow(selected[i]);
}

void ScriptHitsFrame::GameScriptsChanged(const wxString& reason) {
    // The running search is thrown away with its hits and begun again with the same matcher.
    if (isSearching) return FetchScripts(); // it may have begun before or since
    scripts.clear();
    SetSummary(HasHits() ? reason + " since these were found." : "");
}

bool ScriptHitsFrame::HasHits() const {
    return std::ranges::any_of(lists, [](const HitList* list) { return list->Count() > 0; });
}

void ScriptHitsFrame::ClearHits() {
    for (HitList* list : lists)
        list->Clear();
}

void ScriptHitsFrame::SetSummary(const wxString& text) {
    summaryLabel->SetLabelText(text);
}

// Reads scripts only when those of the last search cannot serve again. A game without usable
// scripts goes to the worker; everything else is searched before this returns.
void ScriptHitsFrame::Search() {
    Cancel();
    if (!HasCurrentScripts()) {
        if (!appFrame.IsScriptoriumDetached()) return SearchGame();
        ReadScriptorium();
    }
    // The matcher is made anew even for kept scripts, since the search fields may have changed.
    match = MakeMatcher(std::make_shared<const CAOSSyntax>(appFrame.GetSyntax()));
    SearchScripts();
    if (appFrame.IsScriptoriumDetached()) return;
    // The hits from kept scripts are already on view here. The callback replaces them by a fresh
    // fetch, unless another search runs by then or the window is hidden.
    appFrame.LookForOtherWorld(lifetime.Guard([this] {
        if (!isSearching && IsShown()) FetchScripts();
    }));
}

void ScriptHitsFrame::ReadScriptorium() {
    scripts = CollectScriptoriumScripts(appFrame.GetScriptoriumPanel());
    // The engine is noted along with the scripts, because HasCurrentScripts compares it with the
    // present one before it uses them again.
    scriptsEngine = appFrame.GetEngine();
}

// Whether the scripts of an earlier search can be searched again.
bool ScriptHitsFrame::HasCurrentScripts() const {
    return !scripts.empty() && IsStillThatRun(scriptsEngine, appFrame.GetEngine());
}

// A game that was started again has other scripts. A search that has begun since then is not touched.
void ScriptHitsFrame::ForgetEndedRun() {
    if (HasHits() && !isSearching && IsShown() && !appFrame.IsScriptoriumDetached() &&
        !IsStillThatRun(scriptsEngine, appFrame.GetEngine())) {
        CancelAndReset();
        // This has to follow CancelAndReset, which blanks the summary.
        SetSummary("The game was started again, so its hits are out of date.");
    }
}

// Applies the present matcher to the scripts in memory and replaces all hits in one go. A script
// with three hits adds three rows but counts once.
void ScriptHitsFrame::SearchScripts() {
    int scriptsWithHits = 0;
    std::vector<ScriptHit> found;
    for (const CachedScript& script : scripts) {
        auto hits = match(script);
        if (!hits.empty()) ++scriptsWithHits;
        std::ranges::move(hits, std::back_inserter(found));
    }
    ClearHits();
    AddHits(std::move(found));
    for (HitList* list : lists)
        list->Sort();
    // The summary is made after the hits are in the lists, because a derived window may count
    // their rows for it.
    SetSummary(Summary(scriptsWithHits) + " (cached)");
}

void ScriptHitsFrame::SearchGame() {
    // Nothing is cleared before the connection stands, so a failure leaves the earlier hits in the
    // lists.
    if (!appFrame.EnsureConnected()) {
        wxString message = "Cannot connect to game engine.";
        // Another copy may run in plain sight.
        if (const std::string reason = WhyNobodyIsChosen(appFrame.GetGame()); !reason.empty())
            message += "\n" + ReasonLine(reason);
        wxMessageBox(message, texts.messageTitle, wxOK | wxICON_ERROR, this);
        return;
    }
    match = MakeMatcher(std::make_shared<const CAOSSyntax>(appFrame.GetSyntax()));
    FetchScripts();
}

// Searches them as they come.
void ScriptHitsFrame::FetchScripts() {
    // Expects `match` to be set. The reset also drops the hits and scripts of the search before,
    // so `scripts` stays empty until a complete end report fills it.
    CancelAndReset();
    scriptsEngine = appFrame.GetEngine();
    const auto syntax = std::make_shared<const CAOSSyntax>(appFrame.GetSyntax());
    const ScriptSearchRequest request{scriptsEngine, syntax, ScriptLayout(CurrentPreferences()), match};
    // The visit picks the Take overload for the kind of report; the guard ties the call to the
    // window's lifetime.
    const auto take = lifetime.Guard(
        [this](SearchReport& report) { std::visit([this](auto& part) { Take(part); }, report); });
    std::promise<void> end;
    // The future lets the destructor wait with a limit, which a join cannot. The old thread moves
    // into the new one, so the assignment to `worker` finds it empty and does not block the
    // window. The new thread joins the old one before it begins, so this future stands for both.
    workerEnd = end.get_future();
    // The thread may outlive the window.
    worker = std::jthread([request, take, end = std::move(end),
                           earlier = std::move(worker)](const std::stop_token& stop) mutable {
        // A game that hangs keeps a cancelled search for seconds; the window does not wait for it.
        earlier = {};
        // The reports are made on the worker thread, and CallAfter carries them to the main thread
        // in their order.
        SearchRunningGame(stop, request, [take, stop](SearchReport report) {
            if (!wxTheApp) return;
            // A posted call is copied, which would be slow for thousands of scripts.
            wxTheApp->CallAfter([take, stop, shared = std::make_shared<SearchReport>(std::move(report))] {
                // Asked again on the main thread, where Cancel runs too: a report posted before a
                // cancel but handled after it is dropped.
                if (!stop.stop_requested()) take(*shared);
            });
        });
        end.set_value();
    });
    SetSearching(true);
}

// Only asks the thread to stop and does not wait for it. Without a running search it does no harm,
// so callers need not check.
void ScriptHitsFrame::Cancel() {
    worker.request_stop();
    SetSearching(false);
}

void ScriptHitsFrame::SetSearching(bool searches) {
    isSearching = searches;
    searchButton->SetLabel(searches ? "Cancel" : texts.searchButton);
    LockFields(searches);
    if (searches) {
        statusLabel->SetLabel("Listing scripts...");
        // The number of scripts is unknown until the first progress report, so the gauge just
        // moves until then.
        progressGauge->Pulse();
    }
    progressRow->ShowItems(searches);
    panel->Layout();
}

// The keyboard waits on the button and comes back to the field, unless the user takes it elsewhere.
void ScriptHitsFrame::LockFields(bool locks) {
    // The focus has to leave the field before it is disabled, or the keyboard would have no place
    // in the window.
    if (locks && std::ranges::count(lockedWhileSearching, FindFocus()) > 0) {
        fieldToReturnTo = FindFocus();
        searchButton->SetFocus();
    }
    for (wxWindow* field : lockedWhileSearching)
        field->Enable(!locks);
    if (locks || !fieldToReturnTo) return;
    // The fields are enabled by now, so the old one can take the focus. If the user has moved it
    // away from the button, it stays there.
    if (searchButton->HasFocus()) fieldToReturnTo->SetFocus();
    fieldToReturnTo = nullptr;
}

// Hands each hit to the list that the derived window names, then lets the lists show their new
// rows once per batch instead of once per hit.
void ScriptHitsFrame::AddHits(std::vector<ScriptHit> hits) {
    for (ScriptHit& hit : hits)
        ListFor(hit).Add(std::move(hit));
    for (HitList* list : lists)
        list->ShowAdded();
}

void ScriptHitsFrame::Take(SearchProgress& progress) {
    statusLabel->SetLabel(
        wxString::Format("Searching scripts (%d/%d)...", progress.position, progress.total));
    // The range goes first, because a gauge takes no value beyond it: script 150 of 200 would not
    // fit the initial range of 100.
    progressGauge->SetRange(progress.total);
    progressGauge->SetValue(progress.position);
}

void ScriptHitsFrame::Take(std::vector<ScriptHit>& hits) {
    AddHits(std::move(hits));
}

// An error replaces the summary. With unread scripts the hits stay but `scripts` remains empty, so
// that an incomplete set is not searched again as if it were whole.
void ScriptHitsFrame::Take(SearchEnd& end) {
    SetSearching(false);
    if (!end.error.empty() || end.unreadScripts > 0) appFrame.GetGameConnection().NoticeEnd();
    if (!end.error.empty()) return SetSummary(end.error);
    if (end.unreadScripts == 0) {
        scripts = std::move(end.scripts);
        return SetSummary(end.scriptsWithHits == 0 ? NothingFound() : Summary(end.scriptsWithHits));
    }
    // The next search asks the game again.
    SetSummary(Summary(end.scriptsWithHits) +
               wxString::Format(", %d scripts could not be read", end.unreadScripts));
}

// Takes a copy: the Scriptorium may connect when it comes into view, which empties the lists.
void ScriptHitsFrame::OpenHit(ScriptHit hit) {
    const auto [family, genus, species, event] = hit.script;
    const int line = hit.line - 1;
    const ScriptoriumPanel* scriptorium = appFrame.ShowScriptorium();
    appFrame.ShowScriptInScriptorium(family, genus, species, event);
    // Asked only after the Scriptorium is shown, since showing it may connect. A live script opens
    // later and takes the line along; an offline one is fetched here, so its editor can be moved
    // at once.
    if (!appFrame.IsScriptoriumDetached())
        return appFrame.OpenLiveScriptAsync(family, genus, species, event, line);
    appFrame.ScriptoriumFetchScript();
    CaosEditorPanel::GoToLine(scriptorium->FindOpenEditor(hit.script, true), line);
}
