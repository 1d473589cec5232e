#pragma once

#include <future>
#include <thread>
#include <vector>

#include <wx/timer.h>

#include "app/Lifetime.h"
#include "connection/EngineRecord.h"
#include "search/HitList.h"
#include "search/ScriptSearch.h"
#include "window/PopupFrame.h"

class IAppFrame;
class wxBoxSizer;
class wxButton;
class wxGauge;
class wxSizer;
class wxStaticText;

// What both search windows do: they search the scripts that the Scriptorium shows, keep those of a running
// game for the next search, and open the script of a hit.
class ScriptHitsFrame : public PopupFrame {
public:
    ~ScriptHitsFrame() override;

    void ApplyTheme(const ThemeColors& colours) override;
    // Forgets what was found and what was searched: the scripts may have changed.
    void CancelAndReset();
    // Finds the hits of a script file or a bootstrap folder anew: who goes through them saves one script
    // after another.
    void OfflineScriptsChanged();
    // Keeps the hits of a game: who goes through them injects one script after another. The next search reads
    // the scripts anew.
    void GameScriptsChanged(const wxString& reason);

protected:
    struct Texts {
        wxString title;
        wxString messageTitle;
        wxString searchButton;
    };
    ScriptHitsFrame(IAppFrame& appFrame, const Texts& texts, const wxSize& size);

    // The window from top to bottom; its constructor calls them in this order.
    void AddHeader(wxSizer* header); // adds the search button to it
    HitList* MakeList(wxWindow* parent, std::vector<HitColumn> columns);
    void AddResults(wxWindow* results);
    void AddFooter(wxWindow* option = nullptr);

    // Searches anew. The hits of a running game come while the window goes on.
    void Search();
    void Cancel(); // keeps what was found so far
    bool IsSearching() const { return isSearching; }
    bool HasScripts() const { return !scripts.empty(); }
    void ClearHits();
    void SetSummary(const wxString& text);

    virtual void OnSearchButton() = 0;
    virtual ScriptMatcher MakeMatcher(std::shared_ptr<const CAOSSyntax> syntax) = 0;
    virtual HitList& ListFor(const ScriptHit& hit) = 0;
    virtual wxString Summary(int scriptsWithHits) const = 0;
    virtual wxString NothingFound() const { return Summary(0); } // in a running game

    IAppFrame& appFrame;
    std::vector<wxWindow*> lockedWhileSearching;

private:
    bool HasHits() const;
    bool HasCurrentScripts() const;
    void ReadScriptorium();
    void ForgetEndedRun();
    void SearchScripts();
    void SearchGame();
    void FetchScripts();
    void SetSearching(bool searches);
    void LockFields(bool locks);
    void AddHits(std::vector<ScriptHit> hits);
    void OpenHit(ScriptHit hit);

    void Take(SearchProgress& progress);
    void Take(std::vector<ScriptHit>& hits);
    void Take(SearchEnd& end);

    const Texts texts;
    std::vector<HitList*> lists;
    wxButton* searchButton = nullptr;
    wxBoxSizer* progressRow = nullptr;
    wxStaticText* statusLabel = nullptr;
    wxGauge* progressGauge = nullptr;
    wxStaticText* summaryLabel = nullptr;
    wxWindow* fieldToReturnTo = nullptr; // that had the keyboard when a search began

    std::vector<CachedScript> scripts; // all of the game or file that was searched last
    ScriptMatcher match;               // of the last search
    EngineRecord scriptsEngine;
    bool isSearching = false;
    wxTimer restartTimer;
    Lifetime lifetime;
    std::jthread worker;
    std::future<void> workerEnd;
};
