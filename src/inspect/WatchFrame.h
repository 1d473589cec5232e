#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <wx/timer.h>

#include "app/Lifetime.h"
#include "app/WatchSet.h"
#include "connection/EngineRecord.h"
#include "inspect/WatchRequests.h"
#include "window/PopupFrame.h"

class IAgentFollower;
class IAppFrame;
struct GameLanguage;
class WatchSourceView;
class wxChoice;
class wxListCtrl;
class wxListEvent;
class wxMenu;
class wxSizer;
class wxSplitterWindow;

// One row of a watch window.
struct WatchedValue {
    WatchExpression expression;
    GameVersion game;                     // whose language it is written in
    bool isDefault = false;               // the user has not touched it
    std::vector<std::string> fallbacks{}; // for a value of another type, in order
};

// A watch window: the values of some expressions in the running game, read once a second, and the script that
// the watched agent runs.
class WatchFrame : public PopupFrame {
public:
    WatchFrame(IAppFrame& appFrame, IAgentFollower& follower, const AgentKey& target);

    void ApplyTheme(const ThemeColors& colours) override;

    // Reads all values anew. `whenDone` is called at the end, or at once when nothing can be read now; a
    // window that is destroyed meanwhile only lets go of it.
    void RefreshFromGame(const std::function<void()>& whenDone);
    void GameChanged(); // the main window has turned to another game or has connected again
    void ScriptsChanged() { ++scriptChanges; }

    int WatchedUnid() const { return HasAgent() ? target.unid : -1; }

    void AddExpression(const WatchExpression& expression);
    void PromptAddExpression();
    std::vector<WatchExpression> Expressions() const;
    std::unique_ptr<wxMenu> BuildContextMenu();

    wxChoice* const setChoice; // the saved sets of expressions
    wxSplitterWindow* const splitter;
    wxListCtrl* const list;
    WatchSourceView* const source;

private:
    static constexpr int refreshMilliseconds = 1000;

    WatchRequests Requests() const;
    GameLanguage Language() const;
    void UpdateTitle();
    bool HasAgent() const { return target.IsAgent() && !isInOtherGame; }

    // The list of expressions.
    wxSizer* MakeToolbar();
    void SetUpList();
    void ShowDefaultExpressions();
    void InsertRow(std::size_t row, const WatchedValue& value);
    void DeleteRow(std::size_t row);
    WatchedValue ReadTyped(const WatchExpression& typed) const;
    void EditSelectedExpression();
    void DeleteSelectedExpression();
    int SelectedRow() const; // -1 when there is none
    void ExpressionsChanged();
    void FitColumns();

    // WatchFrameSets.cpp
    void FillSetChoice();
    void LoadExpressionSet();
    bool MayReplaceSet(const WatchSet& set, const wxString& caption);
    void SaveExpressionSet();
    void DeleteExpressionSet();

    // WatchFrameRefresh.cpp
    using Done = std::function<void()>;
    void OnTimer();
    void RefreshAll(const Done& done);
    void RefreshRow(std::size_t row, unsigned generation, const Done& done);
    bool TakeFallback(std::size_t row, const std::string& reply);
    void RefreshSource(const Done& done);
    void FetchSource(const RunningScript& running, const Done& done);
    wxString WhyNotAsked(const WatchedValue& value) const; // empty when the game is asked for it
    wxString TargetsGame() const;                          // for the user to read
    void ShowInRow(std::size_t row, const wxString& text);

    // WatchFrameMenu.cpp
    void OnContextMenu(wxContextMenuEvent& event);
    void SelectRowAt(const wxPoint& place);
    bool IsTypedText(int key);
    void OnKey(wxListEvent& event);
    void ShowSource(bool show);
    void OpenInEditor(const ScriptTuple& script);
    void SetRefreshOnTimer(bool refresh);

    // WatchFrameAgent.cpp
    void WatchNextAgentOfType();
    void ToggleFollowing();
    void OnValueActivated(wxListEvent& event);

    IAppFrame& appFrame;
    IAgentFollower& follower;
    AgentKey target;
    const EngineRecord targetsEngine; // elsewhere, the target's number is another agent's
    bool isInOtherGame = false;       // the main window has turned away from that engine
    std::vector<WatchedValue> values; // one for each row of the list
    WatchSet knownSet;                // as this window has loaded or saved it last
    unsigned generation = 0;          // advanced by each change of the expressions
    bool asksOneByOne = false;        // the engine did not answer these expressions together
    unsigned scriptChanges = 0;       // how often the game may have got other scripts
    unsigned shownChange = 0;         // after which the script in the source view was fetched
    EngineRecord sourceEngine;        // that was last asked for it
    bool isRefreshing = false;
    bool refreshesOnTimer = true;
    bool staysOnTop = false;
    bool isMenuShown = false;
    std::chrono::steady_clock::time_point textTypedAt{};
    wxTimer timer{this};
    const Lifetime lifetime;
};
