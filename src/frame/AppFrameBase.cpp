/*
 * Holds what the main window does whatever way its documents are arranged: bars, status line,
 * window place, frame commands and the change of the active document. BuildBars comes first and
 * makes the controller; StartWork then needs that controller and the menu bar, restores the place,
 * binds the events and starts the game connection. Much of the remaining work is passed on to the
 * controller, the current game or free functions. The preferences are shared by reference, so
 * changes to bars and place are written straight into them.
 */
#include "frame/AppFrameBase.h"

#include <wx/menu.h>
#include <wx/toolbar.h>
#include <wx/weakref.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "commandline/CommandLinePanel.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/CurrentGame.h"
#include "frame/PreferencesCommands.h"
#include "frame/ScriptoriumSaving.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/FileDialogs.h"
#include "platform/MenuShortcuts.h"
#include "platform/WindowPlace.h"
#include "safety/FileChangeWatcher.h"
#include "window/ScreenPlacement.h"
#include "window/WindowHelpers.h"

namespace {

// The settings can be stored before the place ever was.
bool HasStoredPosition(const Preferences& preferences) {
    return preferences.windowPosition.x >= 0 && preferences.windowPosition.y >= 0;
}

// Their keys delete a word and search the history in a shell. In the command line they must not meet the
// document beside it.
bool IsShellHabit(int command) {
    return command == CommandId::FileClose || command == CommandId::EditReformat;
}

} // namespace

AppFrameBase::AppFrameBase(Preferences& preferences)
    : wxFrame(nullptr, wxID_ANY, ProductInfo::title,
              HasStoredPosition(preferences) ? preferences.windowPosition : wxDefaultPosition,
              wxSize(preferences.windowWidth, preferences.windowHeight), wxDEFAULT_FRAME_STYLE, "frame"),
      preferences(preferences), game(std::make_unique<CurrentGame>(*this, preferences.defaultGameVersion)) {}

AppFrameBase::~AppFrameBase() {
    controller.reset(); // before the game data that it works with
}

// The order matters: the controller is used by the shortcut rule and by the last call, and
// ShowBars needs both the toolbar and the status bar to exist.
void AppFrameBase::BuildBars(bool isMdiFrame) {
    controller = std::make_unique<AppController>(this);
    SetAppIcon(*this);
    SetMenuBar(AppController::BuildMenuBar(isMdiFrame, GetGameVersion()));
    const auto isOnlyInMenu = [this](int command, wxWindow* focused) {
        // Asked anew at each call, since there may be no command line panel, now or later.
        const CommandLinePanel* commandLine = GetCommandLinePanel();
        const bool isMeantForText = (commandLine && commandLine->IsDescendant(focused)) ||
                                    controller->CommandLine().HasPopupJustClosed();
        return isMeantForText && IsShellHabit(command);
    };
    InstallMenuShortcuts(*this, {HasChosenShortcut, isOnlyInMenu});
    InstallFrameAccelerators(this);
    CreateToolBar(wxTB_HORIZONTAL | wxTB_FLAT | wxTB_NODIVIDER, wxID_ANY, "toolbar");
    BuildStatusLine();
    ShowBars();
    controller->UpdateForGameVersion(GetGameVersion());
}

void AppFrameBase::BuildStatusLine() {
    // Paths are shortened in the middle.
    constexpr long style =
        wxSTB_SIZEGRIP | wxSTB_SHOW_TIPS | wxSTB_ELLIPSIZE_MIDDLE | wxFULL_REPAINT_ON_RESIZE;
    // The four fields match the four widths in ShowInFirstStatusField, which SetConnectionStatus
    // calls at once to size them.
    CreateStatusBar(4, style, wxID_ANY, "status_line");
    SetConnectionStatus("Disconnected");
}

void AppFrameBase::ShowBars() {
    GetToolBar()->Show(preferences.toolBarShown);
    GetStatusBar()->Show(preferences.statusBarShown);
}

// As wide as its text; the second field, with the document's path, gives way.
void AppFrameBase::ShowInFirstStatusField(const wxString& text) {
    wxStatusBar* bar = GetStatusBar();
    if (!bar) return;
    // A text of 100 pixels gets 116 on a display at 100 percent, so that it doesn't touch the edge
    // of its field.
    const auto widthOf = [&](const wxString& content) { return bar->GetTextExtent(content).x + FromDIP(16); };
    const int sizeGrip = FromDIP(16);
    // The -1 makes the second field take what is left. The last two are measured by a long sample,
    // so they don't jump as the caret moves or the game changes; the last one also makes room for
    // the size grip.
    const int widths[] = {widthOf(text), -1, widthOf(GameDisplayName(GameVersion::C3)),
                          widthOf("Ln 99999, Col 999") + sizeGrip};
    bar->SetStatusWidths(4, widths);
    SetStatusText(text, ConnectionField);
}

void AppFrameBase::StartWork(wxWindow& area) {
    documentArea = &area;
    RestorePlace();
    Bind(wxEVT_CLOSE_WINDOW, &AppFrameBase::OnClose, this);
    // The popup command line can change much while the window is minimised.
    Bind(wxEVT_ICONIZE, [this](wxIconizeEvent& event) {
        event.Skip();
        if (!event.IsIconized()) UpdateLayout();
    });
    controller->BindCommonEvents(*this);
    BindFrameCommands();
    // Connection and game are looked at whenever the program falls idle. Skipping the event lets
    // the toolkit do its own idle work, such as updating the menu marks.
    Bind(wxEVT_IDLE, [this](wxIdleEvent& event) {
        event.Skip();
        game->ShowConnection();
        controller->FollowGameInFront();
    });
    // The window owns the drop target and deletes it.
    area.SetDropTarget(new CaosFileDropTarget(*this));
    AppController::UpdateRecentFilesMenu(GetMenuBar(), preferences.recentFiles);
    ApplyPreferences();
    // The callback is kept beyond this call and may outlive the frame. The weak reference turns
    // empty then, and no folder is proposed.
    BeginFileDialogsIn(
        [frame = wxWeakRef<AppFrameBase>(this)] { return frame ? frame->ProposeFolder() : wxString(); });
    game->Begin();
    // These need the event loop, which does not run yet when the program starts.
    CallAfter([this] {
        // The errors are moved out first, so each is shown once and an error added meanwhile can't
        // disturb the loop.
        for (const wxString& error : std::exchange(earlyErrors, {}))
            AppendError(error);
        controller->Settings().ApplyFileWatching();
        controller->Settings().ApplyGlobalHotkey(false);
    });
}

void AppFrameBase::RestorePlace() {
    // The size is settled before centring, which depends on it, and the fit to the display comes
    // after both.
    if (!preferences.windowSizeStored) SetSize(FromDIP(wxSize(1000, 720)));
    if (!HasStoredPosition(preferences)) CentreOnScreen();
    SetMinSize(FromDIP(wxSize(720, 520)));
    FitFrameToDisplay(*this);
    KeepPlaceWhenShown(*this);
    StorePlace(); // the settings can be saved long before the window closes
    // The window manager learns the normal size only from a window that it has seen.
    if (preferences.windowMaximized) CallWhenOnDisplay(*this, [this] { Maximize(); });
}

void AppFrameBase::StorePlace() {
    // A minimised window has no useful place; the values stored before stay.
    if (IsIconized()) return;
    // The size as the toolkit takes it back: it doesn't know the border of each window manager.
    wxRect place(PlaceWithBorder(*this).GetPosition(), GetSize());
    // The rectangle of a maximised window must not be stored as its normal one. The normal
    // rectangle is taken from the preferences instead and brought into the area where the window
    // is maximised now.
    if (IsMaximized()) {
        const wxSize size(preferences.windowWidth, preferences.windowHeight);
        place = ScreenPlacement::MoveInto({preferences.windowPosition, size}, place);
    }
    preferences.windowPosition = place.GetPosition();
    preferences.windowWidth = place.width;
    preferences.windowHeight = place.height;
}

void AppFrameBase::BindFrameCommands() {
    struct FrameCommand {
        int id;
        std::function<void()> run;
        // Empty for commands that carry no mark; they get no update handler below.
        std::function<bool()> isChecked;
    };
    const auto toolCommand = [this](int id, ToolWindow tool) {
        return FrameCommand{id, [this, tool] { ToggleTool(tool); },
                            [this, tool] { return IsToolShown(tool); }};
    };
    // The pointer to a member lets one pair of functions serve both bars. The flag is flipped in
    // the preferences, and ShowBars reads it from there.
    const auto barCommand = [this](int id, bool Preferences::*isShown) {
        const auto toggle = [this, isShown] {
            preferences.*isShown = !(preferences.*isShown);
            ShowBars();
            UpdateLayout();
        };
        return FrameCommand{id, toggle, [this, isShown] { return preferences.*isShown; }};
    };
    const FrameCommand commands[] = {
        {CommandId::FileExit, [this] { Close(); }, nullptr},
        barCommand(CommandId::ViewToolbar, &Preferences::toolBarShown),
        barCommand(CommandId::ViewStatusBar, &Preferences::statusBarShown),
        toolCommand(CommandId::ViewNavigation, ToolWindow::Navigation),
        toolCommand(CommandId::ViewVariables, ToolWindow::Variables),
        toolCommand(CommandId::ViewErrorOutput, ToolWindow::ErrorOutput),
        toolCommand(CommandId::ViewScriptOutput, ToolWindow::ScriptOutput),
        {CommandId::WindowNext, [this] { StepThroughDocuments(1); }, nullptr},
        {CommandId::WindowPrev, [this] { StepThroughDocuments(-1); }, nullptr},
    };
    for (const FrameCommand& command : commands) {
        // The function is copied into the handler, because the table is gone when this method
        // returns.
        Bind(
            wxEVT_MENU, [run = command.run](wxCommandEvent&) { run(); }, command.id);
        if (command.isChecked)
            Bind(
                wxEVT_UPDATE_UI,
                [isChecked = command.isChecked](wxUpdateUIEvent& event) { event.Check(isChecked()); },
                command.id);
    }
    Bind(
        wxEVT_MENU,
        [this](wxCommandEvent& event) {
            // The id gives the index of the document, the reverse of what UpdateWindowMenu in the
            // controller does.
            ActivateDocument(event.GetId() - CommandId::FirstDocument);
            UpdateWindowMenu(); // the toolkit takes the mark off a document that was active already
        },
        CommandId::FirstDocument, CommandId::LastDocument);
    Bind(wxEVT_MENU_OPEN, [this](wxMenuEvent& event) {
        event.Skip();
        RefreshDocumentItems();
    });
}

void AppFrameBase::OpenFile(const wxString& path) {
    controller->OpenFileByExtension(path);
}

void AppFrameBase::RefreshConnection() {
    // The caches go first, so that the refresh doesn't meet scripts kept from before.
    InvalidateScriptCaches();
    controller->RefreshConnection();
}

bool AppFrameBase::SaveScriptToScriptorium(CaosEditorPanel& editor, wxString& error) {
    return SaveBootstrapChanges(*this, editor, error);
}

bool AppFrameBase::SaveBootstrapScript(CaosEditorPanel& editor) {
    return SaveNewBootstrapScript(*this, editor);
}

bool AppFrameBase::ReloadScriptFromScriptorium(CaosEditorPanel& editor, wxString& error) {
    return ReloadFromScriptorium(*this, editor, error);
}

// The leading colons are needed, as this method hides the free function of the same name.
TextOnDisk AppFrameBase::LookAtBootstrapFile(CaosEditorPanel& editor, ReadOnce& file) {
    return ::LookAtBootstrapFile(editor, file);
}

void AppFrameBase::SetCaretStatus(int line, int column) {
    controller->UpdateCaretStatus(line, column);
}

void AppFrameBase::ShowActiveDocument() {
    // Both fields are emptied before the document is told, so texts of the former document don't
    // linger when the new one has none, or when no document is left.
    SetSecondaryStatus("");
    if (GetStatusBar()) SetStatusText("", CaretField);
    if (IDocument* document = GetActiveDocument()) document->CameToFront();
    controller->FileWatcher().CameToFront(GetActiveDocument());
    ShowActiveScriptInPanes();
    controller->ShowGameInFront();
    // Moves the mark in the Window menu to the document now in front.
    UpdateWindowMenu();
}

void AppFrameBase::SetSecondaryStatus(const wxString& text) {
    if (GetStatusBar()) SetStatusText(text, OriginField);
}

void AppFrameBase::SetConnectionStatus(const wxString& text) {
    // Kept apart from the field, because help texts cover the field for a while and DoGiveHelp has
    // to bring the status back.
    connectionStatus = text;
    ShowInFirstStatusField(text);
    if (ScriptoriumPanel* panel = GetScriptoriumPanel()) panel->UpdateSourceLabel();
}

// The help of menu items and tools stands in the place of the connection; what has none leaves it alone.
void AppFrameBase::DoGiveHelp(const wxString& help, bool show) {
    // Empty help and the end of a help text both lead back to the connection, also when its status
    // changed in the meantime.
    ShowInFirstStatusField(show && !help.empty() ? help : connectionStatus);
}
