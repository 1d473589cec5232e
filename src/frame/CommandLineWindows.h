#pragma once

#include <functional>
#include <memory>

#include <wx/string.h>
#include <wx/timer.h>
#include <wx/weakref.h>

#include "GameVersion.h"
#include "commandline/CommandLineOverlay.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/SnippetManagerFrame.h"

class AppController;
class CommandLineSession;
class IAppFrame;
class ThemeColors;

// The command line's session, its popup over the game and the snippet manager, each made when it is first
// needed.
class CommandLineWindows {
public:
    CommandLineWindows(IAppFrame& frame, AppController& controller);
    ~CommandLineWindows();

    CommandLineSession& Session();

    void TogglePopup(); // hides it whenever it is shown
    void Toggle();      // hides it only when the user is typing in it
    bool IsPopupShown() const;
    // Whoever deletes two words with the keys of a shell closes the popup with the first press, and the
    // second one reaches the main window.
    bool HasPopupJustClosed() const { return closedTimer.IsRunning(); }
    CommandLinePanel* ShownPopupPanel(); // null when it is hidden
    void SetOpacity(int percent);
    void UpdateOverlayAccelerators(); // the user's shortcuts have changed

    void ShowSnippetManager(SnippetManagerRequest request, const wxString& text);
    // What the user opened the snippet manager from is left behind.
    void OnMainWindowActive() { managerOpener = nullptr; }
    // Asks about snippets that are not saved. False when the user wants to go on with them.
    bool ConfirmDiscardSnippets();

    // The game's dictionary was read anew, perhaps that of another game.
    void OnGameDataLoaded(GameVersion version);
    // The popup has no owner that would tell it.
    void ApplyTheme(const ThemeColors& colours);
    void ApplyPreferences();
    void SetZoom(int step);

private:
    CommandLineOverlay& Popup();
    void ReturnFromManager();
    void TellPopup(const std::function<void(CommandLinePanel&)>& tell);

    IAppFrame& frame;
    AppController& controller;
    std::unique_ptr<CommandLineSession> session;
    wxWeakRef<CommandLineOverlay> popup;
    wxTimer closedTimer; // runs for a moment after the popup has closed
    wxWeakRef<SnippetManagerFrame> snippetManager;
    wxWeakRef<CommandLinePanel> managerOpener; // its prompt gets the keyboard when the manager closes
};
