/*
 * Builds the helpers of one main window and does the small jobs that its commands and tool windows
 * share: focus, keys, toast, caret position, zoom and theme. A free tool window passes through
 * PreparePopup when FindPopup makes it, and gets its keys and colours there. Two methods meet in
 * appliedTheme: ApplyThemeToToolWindows records it, and OnSystemColoursChanged compares with it to
 * avoid a needless change.
 */
#include "frame/AppController.h"

#include <wx/accel.h>
#include <wx/display.h>
#include <wx/frame.h>
#include <wx/spinctrl.h>
#include <wx/stc/stc.h>
#include <wx/toolbar.h>

#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "commandline/CommandLinePanel.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppFrameBase.h"
#include "frame/CommandLineWindows.h"
#include "frame/CompareCommands.h"
#include "frame/CurrentGame.h"
#include "frame/FadingToast.h"
#include "frame/FindReplace.h"
#include "frame/GameDriver.h"
#include "frame/PreferencesCommands.h"
#include "frame/ReferenceCommands.h"
#include "frame/ScriptSearchWindows.h"
#include "frame/ScriptoriumCommands.h"
#include "frame/ToolImages.h"
#include "frame/WatchWindows.h"
#include "frame/WorldFollower.h"
#include "safety/FileChangeWatcher.h"
#include "window/IAppFrame.h"
#include "window/PopupFrame.h"

namespace {

constexpr int smallestZoom = -10;
constexpr int largestZoom = 20;
constexpr int automaticTheme = 2;
constexpr int roomForToast = 40;

int CurrentTheme() {
    return ThemeColors::ResolveTheme(CurrentPreferences().theme);
}

} // namespace

// Members are initialised in the order in which the header declares them. A helper receives *this
// while those declared after it are still null, so its constructor must not reach for them:
// GameDriver's, for one, could not use Watches() yet.
AppController::AppController(AppFrameBase* frame)
    : frame(frame), game(frame->Game()), findReplace(std::make_unique<FindReplace>(*frame)),
      compare(std::make_unique<CompareCommands>(*this, *frame)),
      fileWatcher(std::make_unique<FileChangeWatcher>(*frame)),
      commandLine(std::make_unique<CommandLineWindows>(*frame, *this)),
      settings(std::make_unique<PreferencesCommands>(*frame, *this)),
      reference(std::make_unique<ReferenceCommands>(*this, *frame)),
      scriptSearch(std::make_unique<ScriptSearchWindows>(*this, *frame)),
      scriptorium(std::make_unique<ScriptoriumCommands>(
          *frame, [this] { return EnsureConnected(true); }, [this] { game.LoadGameData(); })),
      driver(std::make_unique<GameDriver>(*this, *frame)),
      watches(std::make_unique<WatchWindows>(*this, *frame)),
      world(std::make_unique<WorldFollower>(*frame, [this] { FollowOtherWorld(); })) {}

AppController::~AppController() {
    // Comes before any member is destroyed; BindWindowEvents queues a call through lifetime.Guard
    // that must not run on a controller half gone.
    lifetime.End();
}

FocusedTextTarget AppController::GetFocusedTextTarget() const {
    FocusedTextTarget target;
    wxWindow* focused = wxWindow::FindFocus();
    target.textEntry = dynamic_cast<wxTextEntry*>(focused);
    target.numberField = dynamic_cast<wxSpinCtrl*>(focused);
    // Focus inside a CAOS editor leaves the target empty, which stands for the active editor.
    // Without this test a styled text control in such an editor would come out as otherEditor
    // below.
    if (target.textEntry || target.numberField || CaosEditorPanel::Around(focused)) return target;
    target.commandLine = CommandLinePanel::WithPrompt(focused);
    if (!target.commandLine) target.otherEditor = dynamic_cast<wxStyledTextCtrl*>(focused);
    return target;
}

void AppController::PreparePopup(PopupFrame& popup) {
    TrackPopupActivation(&popup);
    popup.ApplyTheme(CurrentThemeColors());
}

void AppController::TrackPopupActivation(wxTopLevelWindow* popup) {
    SetPopupAccelerators(popup, {});
    popup->Bind(
        wxEVT_MENU, [popup](wxCommandEvent&) { popup->Close(); }, wxID_CLOSE);
    popup->Bind(wxEVT_ACTIVATE, [this, popup](wxActivateEvent& event) {
        event.Skip();
        // Only activation is noted. Losing the focus to another program keeps the popup as the
        // last one, until the main window becomes active and BindWindowEvents clears it.
        if (event.GetActive()) lastActivePopup = popup;
    });
}

void AppController::SetPopupAccelerators(wxWindow* popup, const std::vector<wxAcceleratorEntry>& extra) {
    // SetAcceleratorTable replaces the whole table, so Ctrl+W has to be in each new one, and
    // extras from an earlier call are gone unless passed again.
    std::vector<wxAcceleratorEntry> entries{{wxACCEL_CTRL, 'W', wxID_CLOSE}};
    entries.insert(entries.end(), extra.begin(), extra.end());
    popup->SetAcceleratorTable(wxAcceleratorTable(static_cast<int>(entries.size()), entries.data()));
}

bool AppController::EnsureConnected(bool reportFailure) {
    return game.EnsureConnected(reportFailure);
}

void AppController::FocusEditor() {
    if (CaosEditorPanel* editor = frame->GetActiveCaosEditor()) editor->control->SetFocus();
}

void AppController::ShowToast(const wxString& text) {
    wxFrame* window = frame->GetFrameWindow();
    if (!toast) toast = new FadingToast(window);

    const wxPoint origin = window->GetClientAreaOrigin();
    const wxPoint clientCorner = window->ClientToScreen(origin + wxPoint(window->GetClientSize().x - 1, 0));
    wxPoint topRight = clientCorner + window->FromDIP(wxPoint(-12, 6));
    if (const wxStatusBar* status = window->GetStatusBar(); status && status->IsShown()) {
        const wxPoint below = status->GetScreenRect().GetBottomRight() + window->FromDIP(wxPoint(-12, 2));
        // Below a window that reaches the end of the screen nobody would see it.
        const int screenEnd = wxDisplay(window).GetClientArea().GetBottom();
        // At 100 percent scaling and with a screen area that ends at 1039, a toast may start at
        // 999 but not at 1000; it then stays at the top right.
        if (below.y + window->FromDIP(roomForToast) <= screenEnd) topRight = below;
    }
    toast->ShowAt(text, topRight.x, topRight.y);
}

void AppController::UpdateCaretStatus(int line, int column) {
    wxFrame* window = frame->GetFrameWindow();
    // SetStatusText needs a status bar. Line and column count from 0, so the start of the text
    // shows as Ln 1, Col 1.
    if (window->GetStatusBar())
        window->SetStatusText(wxString::Format("Ln %d, Col %d", line + 1, column + 1), CaretField);
}

void AppController::SetZoomLevel(int level) {
    Preferences& preferences = CurrentPreferences();
    // Zooming in at 20 asks for 21 and ends here, as does a reset at 0, so neither writes the
    // preferences.
    if (level == preferences.zoomLevel || level < smallestZoom || level > largestZoom) return;
    preferences.zoomLevel = level;
    preferences.Save();
    frame->SetZoom(level);
}

void AppController::ApplyThemeToToolWindows(const ThemeColors& colours) {
    appliedTheme = CurrentTheme();
    for (wxWindow* window : frame->GetFrameWindow()->GetChildren())
        if (auto* popup = dynamic_cast<PopupFrame*>(window)) popup->ApplyTheme(colours);
    reference->ApplyTheme(colours);
    commandLine->ApplyTheme(colours);
    wxToolBar* toolBar = frame->GetFrameWindow()->GetToolBar();
    for (std::size_t i = 0; toolBar && i < toolBar->GetToolsCount(); ++i)
        if (const wxToolBarToolBase* tool = toolBar->GetToolByPos(static_cast<int>(i)); tool->IsButton())
            toolBar->SetToolNormalBitmap(tool->GetId(), ToolImage(tool->GetId()));
}

void AppController::OnSystemColoursChanged() {
    // Cleared first, so that a colour change during ApplyPreferences can queue another call.
    colourChangePending = false;
    if (CurrentPreferences().theme == automaticTheme && CurrentTheme() != appliedTheme)
        frame->ApplyPreferences();
}

void InstallFrameAccelerators(wxFrame* mainWindow) {
    // These send the ids of the menu commands, so the handlers from BindCommonEvents serve both.
    // Ctrl+Shift+= is how a US keyboard types Ctrl and plus.
    const wxAcceleratorEntry entries[] = {
        {wxACCEL_CTRL | wxACCEL_SHIFT, 'Z', CommandId::EditRedo},
        {wxACCEL_CTRL | wxACCEL_SHIFT, '=', CommandId::ViewZoomIn},
        {wxACCEL_CTRL, '+', CommandId::ViewZoomIn}, // a key of its own on some keyboards
        {wxACCEL_CTRL, WXK_NUMPAD_ADD, CommandId::ViewZoomIn},
        {wxACCEL_CTRL, WXK_NUMPAD_SUBTRACT, CommandId::ViewZoomOut},
        {wxACCEL_CTRL, WXK_NUMPAD_DIVIDE, CommandId::ViewZoomReset},
        {wxACCEL_CTRL, WXK_TAB, CommandId::WindowNext},
        {wxACCEL_CTRL | wxACCEL_SHIFT, WXK_TAB, CommandId::WindowPrev},
    };
    mainWindow->SetAcceleratorTable(wxAcceleratorTable(static_cast<int>(std::size(entries)), entries));
}
