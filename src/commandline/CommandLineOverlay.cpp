#include "commandline/CommandLineOverlay.h"

#include <algorithm>

#include <wx/sizer.h>

#include "app/Preferences.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "commandline/OverlayPlacement.h"
#include "connection/GameProcess.h"
#include "platform/LastUse.h"
#include "platform/ProcessWindows.h"
#include "platform/WindowPlace.h"
#include "window/IAppFrame.h"

namespace {

constexpr int leastHeight = 120;
constexpr int smallestOpacity = 20;
constexpr int followPause = 400; // milliseconds
constexpr int focusPause = 150;
constexpr int focusTries = 4;
constexpr int placingTime = 300;
constexpr long style =
    wxCAPTION | wxCLOSE_BOX | wxRESIZE_BORDER | wxSTAY_ON_TOP | wxFRAME_TOOL_WINDOW | wxFRAME_NO_TASKBAR;

// Not by FindFocus, which names no drop-down list.
wxWindow* FindActiveWindow() {
    for (wxWindow* window : wxTopLevelWindows) {
        auto* frame = dynamic_cast<wxTopLevelWindow*>(window);
        if (frame && frame->IsActive()) return window;
    }
    return nullptr;
}

} // namespace

CommandLineOverlay::CommandLineOverlay(IAppFrame& frame)
    : PopupFrame(nullptr, "Command Line", wxSize(600, 260), WhenClosed::Hide, style), frame(frame),
      commandLine(new CommandLinePanel(panel, frame)) {
    commandLine->onEscape = commandLine->onExit = [this] { HideOverlay(); };
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(commandLine, 1, wxEXPAND);
    panel->SetSizer(sizer);
    LetOthersLieAbove(*this); // such as the snippet manager

    Bind(wxEVT_CHAR_HOOK, &CommandLineOverlay::OnCharHook, this);
    Bind(wxEVT_CLOSE_WINDOW, [this](wxCloseEvent& event) {
        if (!event.CanVeto()) return event.Skip();
        event.Veto();
        HideOverlay();
    });
    Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        OnMovedOrResized();
    });
    Bind(wxEVT_MOVE, [this](wxMoveEvent& event) {
        event.Skip();
        OnMovedOrResized();
    });
    followTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { FollowGame(); });
    focusTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { ReclaimFocus(); });
    placingTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { CheckPlace(); });
    movedTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { TakeUserPlace(); });
    SetOpacity(CurrentPreferences().overlayOpacity);
    Place();
}

CommandLineOverlay::~CommandLineOverlay() {
    for (wxTimer* timer : {&followTimer, &focusTimer, &placingTimer, &movedTimer})
        timer->Stop();
}

void CommandLineOverlay::SetOpacity(int percent) {
    if (CanSetTransparent())
        SetTransparent(static_cast<wxByte>(std::clamp(percent, smallestOpacity, 100) * 255 / 100));
}

void CommandLineOverlay::ApplyTheme(const ThemeColors& colours) {
    PopupFrame::ApplyTheme(colours);
    commandLine->ApplyTheme(colours);
}

void CommandLineOverlay::ShowOverlay() {
    if (!IsActive()) opener = FindActiveWindow();
    gameProcess = 0;
    if (CurrentPreferences().attachToGame) {
        gameProcess = frame.GetEngine().processId;
        if (gameProcess == 0) gameProcess = FindGameProcess(frame.GetGame());
    }
    gamePlace = {};
    isCorrected = false;
    isOpening = true;
    Place();
    // From before the window is on the display no place lasts, and some window managers give it no keyboard.
    if (Show())
        CallWhenOnDisplay(*this, [this] {
            Place();
            TakeFocus();
        });
    UpdateFollowing();
    if (gameProcess != 0) {
        BringProcessWindowToFront(gameProcess);
        focusTicks = focusTries;
        focusTimer.Start(focusPause);
        Place(); // a game that was minimised is back
    }
    TakeFocus();
    CallAfter([this] { commandLine->ScrollToEnd(); });
}

void CommandLineOverlay::HideOverlay() {
    const bool goesBack = opener && IsActive(); // another window keeps the keyboard that it has
    // The program's windows would come in front of the game, to which the user goes back. Once the popup has
    // gone, the keyboard could be with another window already.
    if (goesBack && !LargestProcessWindow(gameProcess))
        (opener->IsShown() ? opener.get() : frame.GetFrameWindow())->Raise();
    if (movedTimer.IsRunning()) TakeUserPlace();
    Hide();
    UpdateFollowing();
    focusTimer.Stop();
    if (onHidden) onHidden();
}

void CommandLineOverlay::Toggle() {
    IsShown() && HasFocus() ? HideOverlay() : ShowOverlay();
}

bool CommandLineOverlay::HasFocus() const {
    return IsDescendant(FindFocus());
}

void CommandLineOverlay::TakeFocus() {
    CountAsUsedNow(); // the global key may have been pressed in another program
    BringToUsersWorkspace(*this);
    Raise();
    commandLine->FocusInput();
}

bool CommandLineOverlay::KeepsUserPlace() const {
    return CurrentPreferences().rememberOverlayPosition && userMoved;
}

wxRect CommandLineOverlay::ChooseAnchor() {
    if (const auto game = LargestProcessWindow(gameProcess)) return gamePlace = *game;
    return PlaceWithBorder(*frame.GetFrameWindow());
}

void CommandLineOverlay::Place() {
    if (KeepsUserPlace()) return PlaceAt(userPlace);
    PlaceAt(PlaceOverlay(ChooseAnchor(), FromDIP(CurrentPreferences().overlayHeight), FromDIP(leastHeight)));
}

void CommandLineOverlay::PlaceAt(const wxRect& place) {
    wantedPlace = place;
    placingTimer.StartOnce(placingTime);
    SetSize(place.x, place.y, place.width, place.height, wxSIZE_ALLOW_MINUS_ONE);
    RememberPlace();
}

void CommandLineOverlay::RememberPlace() {
    lastPlace = GetRect();
    lastClientSize = GetClientSize();
}

// The toolkit learns the size of the title bar only after the window was first shown, and adds it then.
void CommandLineOverlay::CheckPlace() {
    if (IsShown() && GetRect() != wantedPlace && !std::exchange(isCorrected, true))
        return PlaceAt(wxRect(wantedPlace));
    RememberPlace();
    // The transcript has its size only now.
    if (std::exchange(isOpening, false)) commandLine->ScrollToEnd();
}

bool CommandLineOverlay::IsMoved() const {
    return !placingTimer.IsRunning() && IsShown() && !IsIconized() && !IsMaximized() &&
           GetRect() != lastPlace;
}

void CommandLineOverlay::OnMovedOrResized() {
    if (!IsMoved()) return;
    // A title bar that was added late is not the user's doing.
    if (GetSize() != lastPlace.GetSize() && GetClientSize() == lastClientSize)
        return PlaceAt(wxRect(wantedPlace));
    movedTimer.StartOnce(placingTime); // a window that is maximised gets its size before it knows that it is
}

void CommandLineOverlay::TakeUserPlace() {
    if (!IsMoved()) return;
    userPlace = GetRect();
    userMoved = true;
    if (userPlace.height != lastPlace.height) CurrentPreferences().overlayHeight = ToDIP(userPlace.height);
}

void CommandLineOverlay::UpdateFollowing() {
    const bool follows = IsShown() && gameProcess != 0 && !KeepsUserPlace();
    if (follows && !followTimer.IsRunning()) followTimer.Start(followPause);
    if (!follows) followTimer.Stop();
}

void CommandLineOverlay::FollowGame() {
    UpdateFollowing();
    const auto place = LargestProcessWindow(gameProcess);
    if (followTimer.IsRunning() && place && *place != gamePlace) Place();
}

// The game can take the keyboard when its window comes to the front.
void CommandLineOverlay::ReclaimFocus() {
    const bool isDone = !IsShown() || HasFocus();
    if (isDone || --focusTicks <= 0) focusTimer.Stop();
    if (!isDone) TakeFocus();
}

void CommandLineOverlay::OnCharHook(wxKeyEvent& event) {
    // In the prompt it ends a form or empties the text first.
    if (event.GetKeyCode() == WXK_ESCAPE && !commandLine->GetPrompt().HasFocus()) return HideOverlay();
    event.Skip();
}
