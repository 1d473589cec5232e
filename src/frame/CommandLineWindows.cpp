/*
 * Creates the command line's session, popup and snippet manager on demand and keeps focus and
 * stacking order right between them. The popup and the manager are held by weak references, which
 * turn null when a window is destroyed, so each use tests them or makes the window anew. Popup()
 * makes the popup and connects its callbacks, while changes of settings reach only a popup that
 * exists already.
 */
#include "frame/CommandLineWindows.h"

#include <wx/accel.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "app/ThemeColors.h"
#include "commandline/CommandLineSession.h"
#include "frame/AppController.h"
#include "platform/WindowPlace.h"
#include "window/IAppFrame.h"

namespace {

// How long HasPopupJustClosed stays true after the popup has hidden.
constexpr int closedMoment = 500; // milliseconds

} // namespace

CommandLineWindows::CommandLineWindows(IAppFrame& frame, AppController& controller)
    : frame(frame), controller(controller) {}

CommandLineWindows::~CommandLineWindows() {
    // A null reference is harmless to delete. Doing this in the body keeps the timer and the weak
    // references, which the callbacks use, alive until both windows have gone.
    delete popup;
    delete snippetManager;
}

CommandLineSession& CommandLineWindows::Session() {
    if (!session) session = std::make_unique<CommandLineSession>(frame);
    return *session;
}

CommandLineOverlay& CommandLineWindows::Popup() {
    if (popup) return *popup;
    popup = new CommandLineOverlay(frame);
    controller.PreparePopup(*popup);
    // Once the popup has hidden, the manager has nothing left to stay above.
    popup->onHidden = [this] {
        closedTimer.StartOnce(closedMoment);
        if (snippetManager) snippetManager->SetStayOnTop(false);
    };
    // The popup's own accelerator sends its command to the popup, so the handler that closes it
    // has to be here.
    popup->Bind(
        wxEVT_MENU, [this](wxCommandEvent&) { TogglePopup(); }, CommandId::ViewCommandLineOverlay);
    // Needs popup to be set already, as it returns at once when it is null.
    UpdateOverlayAccelerators();
    return *popup;
}

void CommandLineWindows::UpdateOverlayAccelerators() {
    if (!popup) return;
    std::vector<wxAcceleratorEntry> keys;
    const wxString shortcut = ShortcutForCommand(CommandId::ViewCommandLineOverlay);
    wxAcceleratorEntry key;
    // Without a shortcut the text would stand for the key X.
    if (!shortcut.empty() && key.FromString("X\t" + shortcut)) {
        // The parsed text gives only the modifiers and the key, so the command is added here.
        key.Set(key.GetFlags(), key.GetKeyCode(), CommandId::ViewCommandLineOverlay);
        keys.push_back(key);
    }
    // Also called with an empty list, so that the removal of a shortcut is passed on too.
    controller.SetPopupAccelerators(popup, keys);
}

void CommandLineWindows::TogglePopup() {
    // IsPopupShown is false without a popup, so the first branch can use the pointer and the
    // second makes the window if need be.
    IsPopupShown() ? popup->HideOverlay() : Popup().ShowOverlay();
}

void CommandLineWindows::Toggle() {
    if (!RaiseOpenDialog()) Popup().Toggle();
}

bool CommandLineWindows::IsPopupShown() const {
    return popup && popup->IsShown();
}

CommandLinePanel* CommandLineWindows::ShownPopupPanel() {
    return IsPopupShown() ? &popup->GetPanel() : nullptr;
}

void CommandLineWindows::SetOpacity(int percent) {
    if (popup) popup->SetOpacity(percent);
}

void CommandLineWindows::ShowSnippetManager(SnippetManagerRequest request, const wxString& text) {
    // Has to come before the manager opens, because a new window can take the focus.
    managerOpener = CommandLinePanel::WithPrompt(wxWindow::FindFocus());
    SnippetManagerFrame& manager = controller.OpenPopup(snippetManager, [this] {
        auto* window = new SnippetManagerFrame(frame.GetFrameWindow(), frame);
        window->onClosing = [this] { ReturnFromManager(); };
        return window;
    });
    manager.SetStayOnTop(IsPopupShown()); // else it would lie behind the popup
    manager.Follow(request, text);
}

// Otherwise the main window would take the keyboard from the popup. Once the manager has gone, the keyboard
// could be with another window already.
void CommandLineWindows::ReturnFromManager() {
    // The opener is null when the main window has been active since or the panel was destroyed. A
    // hidden one must not be raised either.
    if (!managerOpener || !managerOpener->IsShownOnScreen()) return;
    wxGetTopLevelParent(managerOpener)->Raise();
    managerOpener->FocusInput();
}

bool CommandLineWindows::ConfirmDiscardSnippets() {
    // Without a manager there is nothing to lose, so the answer is yes.
    return !snippetManager || snippetManager->ConfirmDiscardChanges();
}

void CommandLineWindows::OnGameDataLoaded(GameVersion version) {
    if (!session) return;
    // The session changes first, so that the panels find the new game when they are told.
    session->SetGame(version);
    if (CommandLinePanel* panel = frame.GetCommandLinePanel()) panel->OnGameDataLoaded();
    TellPopup([](CommandLinePanel& panel) { panel.OnGameDataLoaded(); });
}

void CommandLineWindows::ApplyTheme(const ThemeColors& colours) {
    if (popup) popup->ApplyTheme(colours);
}

void CommandLineWindows::ApplyPreferences() {
    TellPopup([](CommandLinePanel& panel) { panel.ApplyPreferences(); });
}

void CommandLineWindows::SetZoom(int step) {
    TellPopup([step](CommandLinePanel& panel) { panel.SetFontSize(step); });
}

// Reaches a hidden popup too, but does not make one just to pass on a setting.
void CommandLineWindows::TellPopup(const std::function<void(CommandLinePanel&)>& tell) {
    if (popup) tell(popup->GetPanel());
}
