#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>

#include <wx/timer.h>

#include "app/Lifetime.h"
#include "inspect/DebugLog.h"
#include "window/ToolPanel.h"

class CaosEditorPanel;
class IAppFrame;
class wxButton;
class wxMenu;
class wxSizer;
class wxStyledTextCtrl;
class wxStyledTextEvent;
class wxTextCtrl;

// The Debug Monitor: what the scripts of the running game write to its debug output. While it is shown it
// asks the engine once a second.
class DebugMonitorPanel : public ToolPanel {
public:
    DebugMonitorPanel(wxWindow* parent, IAppFrame* appFrame);

    void Clear(); // the filter stays
    // The engine puts no context in front of its lines any more. Called before a connection ends, and waits
    // until it knows.
    void StopContext();

    void ApplyTheme(const ThemeColors& colours) override;
    void SetFontSize(int zoom) override;

    // The menu of a line of the view, or of none with -1.
    std::unique_ptr<wxMenu> BuildContextMenu(int line);

    wxStyledTextCtrl* const output;
    wxTextCtrl* const filter;
    wxButton* const scrollButton; // shown while the view does not follow its end

private:
    void OnShown(bool shown) override;
    void Poll();
    void AskForContext();
    void Add(std::vector<DebugLineEntry> lines);

    // DebugMonitorPanelView.cpp
    void SetUpView();
    wxSizer* MakeFilterRow();
    wxSizer* MakeButtonRow();
    void ShowAllLines();
    void RemoveFirstLines(int count);
    void ChangeText(const std::function<void()>& change);
    void FollowEnd(bool follow);
    void ScrollToEnd();
    int EndRow() const;
    bool IsAtEnd() const;
    void OnUserInput(wxEvent& event);
    void OnViewScrolled(wxStyledTextEvent& event);

    // DebugMonitorPanelMenu.cpp
    void OnContextMenu(wxContextMenuEvent& event);
    void OnDoubleClick(wxStyledTextEvent& event);
    void ShowContext(wxStyledTextEvent& event);
    const DebugLineEntry* EntryAt(int position) const; // null for none

    // DebugMonitorPanelNavigation.cpp
    void OpenScript(const DebugLineEntry& entry);
    void ShowFetchedLine(const DebugLineEntry& entry, const std::string& source, bool wasOpen);

    IAppFrame* const appFrame;
    DebugLog log;
    wxTimer pollTimer{this};
    bool isPolling = false;
    bool hasContext = false; // the engine was asked to put it in front of each line
    std::optional<std::chrono::steady_clock::time_point> polledAt; // while the answer is missing
    bool isFollowing = true;                                       // new lines scroll the view to its end
    const Lifetime lifetime;
};
