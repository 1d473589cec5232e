#pragma once

#include <functional>

#include <wx/timer.h>
#include <wx/weakref.h>

#include "window/PopupFrame.h"

class CommandLinePanel;
class IAppFrame;

// The command line over the running game's window, which it follows; without a game it lies over the main
// window. No window owns it, so that it can stay in front while the main window is behind the game.
class CommandLineOverlay : public PopupFrame {
public:
    explicit CommandLineOverlay(IAppFrame& frame);
    ~CommandLineOverlay() override;

    void ShowOverlay();
    void HideOverlay();
    // Hides it only when the user is typing in it; otherwise he wants to.
    void Toggle();
    void SetOpacity(int percent);
    void ApplyTheme(const ThemeColors& colours) override;
    CommandLinePanel& GetPanel() { return *commandLine; }

    std::function<void()> onHidden;

private:
    void Place();
    void PlaceAt(const wxRect& place);
    void CheckPlace();
    void RememberPlace();
    wxRect ChooseAnchor();
    bool KeepsUserPlace() const;
    bool IsMoved() const; // from where it was placed
    void TakeUserPlace();
    bool HasFocus() const;
    void TakeFocus();
    void UpdateFollowing();

    void OnCharHook(wxKeyEvent& event);
    void OnMovedOrResized();
    void FollowGame();
    void ReclaimFocus();

    IAppFrame& frame;
    CommandLinePanel* commandLine;
    int gameProcess = 0; // of the window's game when it was shown; 0: it lies over the main window
    wxRect gamePlace;    // where the game's window was
    wxRect wantedPlace;
    bool isCorrected = false; // once for each showing
    bool isOpening = false;   // until it has found its place
    wxRect lastPlace;         // as the last placement has left it
    wxRect userPlace;
    bool userMoved = false;
    wxSize lastClientSize;
    wxWindowRef opener; // the program's own window that had the keyboard before
    int focusTicks = 0;
    wxTimer followTimer;
    wxTimer focusTimer;
    wxTimer placingTimer; // runs while the events of a placement still come
    wxTimer movedTimer;   // the same after the user has moved or resized it
};
