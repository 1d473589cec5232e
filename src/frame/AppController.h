#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include <wx/string.h>
#include <wx/weakref.h>

#include "GameVersion.h"
#include "app/Lifetime.h"

class AppFrameBase;
class CaosEditorPanel;
class CommandLinePanel;
class CompareCommands;
class CommandLineWindows;
class CurrentGame;
class ScriptoriumCommands;
class FadingToast;
class FileChangeWatcher;
class FindReplace;
class GameDriver;
class IAppFrame;
class IDocument;
class PopupFrame;
class PreferencesCommands;
class ReferenceCommands;
class ScriptSearchWindows;
class ThemeColors;
class WatchWindows;
class WorldFollower;
struct CommandContext;
struct DocumentType;
struct GameInstallation;
class wxAcceleratorEntry;
class wxEvtHandler;
class wxFrame;
class wxMenu;
class wxMenuBar;
class wxSpinCtrl;
class wxStyledTextCtrl;
class wxTextEntry;
class wxToolBar;
class wxTopLevelWindow;
class wxUpdateUIEvent;
class wxWindow;

// The fields of the main window's status line.
enum StatusField { ConnectionField, OriginField, GameField, CaretField };

// The text control that the clipboard commands act on; at most one is set, none means the active CAOS editor.
struct FocusedTextTarget {
    wxTextEntry* textEntry = nullptr;
    wxSpinCtrl* numberField = nullptr;
    CommandLinePanel* commandLine = nullptr;
    wxStyledTextCtrl* otherEditor = nullptr;
};

// The commands and tool windows of one main window, which owns it.
class AppController {
public:
    explicit AppController(AppFrameBase* frame);
    ~AppController();
    AppController(const AppController&) = delete;
    AppController& operator=(const AppController&) = delete;

    void BindCommonEvents(wxEvtHandler& handler);

    // Menus and toolbar. The static operations use no controller state.
    static wxMenuBar* BuildMenuBar(bool isMdiFrame, GameVersion version);
    static void MarkGame(wxMenuBar* menuBar, GameVersion version, bool canBeChosenAgain = false);
    static void UpdateInjectMenu(wxMenuBar* menuBar, GameVersion version);
    static void UpdateRecentFilesMenu(wxMenuBar* menuBar, const std::vector<wxString>& recentFiles);
    static void UpdateConnectToMenu(wxMenuBar* menuBar, const std::vector<GameInstallation>& engines,
                                    int selected);
    static void UpdateWindowMenu(wxMenuBar* menuBar, IAppFrame& frame, int activeDocument);
    static void BuildToolBar(wxToolBar* toolBar, wxFrame* mainWindow, GameVersion version);

    // The game.
    CurrentGame& Game() { return game; }
    void UpdateForGameVersion(GameVersion version);
    void ReadScriptsAnew(); // by the rules of the game that each is for now
    // In the status line, the Inject menu and its tools, and the windows that explain the language.
    void ShowGameInFront();
    void FollowGameInFront();                             // the same when that is another one
    bool EnsureConnected(bool reportFailure);             // as CurrentGame, for commands that only read
    void RefreshConnection(bool hasJustAnswered = false); // as IAppFrame, but search windows keep their hits
    void GameScriptsChanged(const wxString& reason);

    // Documents.
    void OpenFileByExtension(const wxString& path);

    // Windows.
    CompareCommands& Compare() { return *compare; }
    FileChangeWatcher& FileWatcher() { return *fileWatcher; }
    ScriptSearchWindows& ScriptSearch() { return *scriptSearch; }
    CommandLineWindows& CommandLine() { return *commandLine; }
    PreferencesCommands& Settings() { return *settings; }
    ReferenceCommands& Reference() { return *reference; }
    ScriptoriumCommands& Scriptorium() { return *scriptorium; }
    GameDriver& Driver() { return *driver; }
    WatchWindows& Watches() { return *watches; }
    WorldFollower& World() { return *world; }
    // Makes a free tool window when there is none yet.
    template <typename Popup, typename Make>
    Popup& FindPopup(wxWeakRef<Popup>& popup, Make make) {
        if (!popup) {
            popup = make();
            PreparePopup(*popup);
        }
        return *popup;
    }
    // The same, and brings it to the front.
    template <typename Popup, typename Make>
    Popup& OpenPopup(wxWeakRef<Popup>& popup, Make make) {
        FindPopup(popup, make);
        popup->Show();
        popup->Raise();
        return *popup;
    }
    void PreparePopup(PopupFrame& popup); // colours and keys; OpenPopup does it
    // Ctrl+W closes the window, and so does File > Close as long as it was the last one in use.
    void TrackPopupActivation(wxTopLevelWindow* popup);
    void SetPopupAccelerators(wxWindow* popup, const std::vector<wxAcceleratorEntry>& extra);
    void UpdateCaretStatus(int line, int column);
    void ApplyThemeToToolWindows(const ThemeColors& colours); // the free ones, and to the toolbar

private:
    static wxMenu* BuildInjectMenu(GameVersion version);
    static wxMenu* BuildWindowMenu(bool isMdiFrame); // without documents

    void BindWindowEvents(wxFrame& window);
    void OnUpdateCommand(wxUpdateUIEvent& event);
    CommandContext GetCommandContext() const;

    // Commands of the File menu.
    void ChooseFilesToOpen();
    void ChooseContainerToOpen();
    void OpenRecentFile(int index);
    void ClearRecentFiles();
    // The active document; null when the File menu has nothing to do with it.
    IDocument* GetFileMenuDocument() const;
    // The one in front: whoever has just read an error or sent a command saves that, too.
    IDocument* GetDocumentToSave() const;
    void WithDocument(const std::function<void(IDocument&)>& run);
    void ExportAsHtml();
    void SaveDocumentAs();
    void CloseDocument();

    void OpenDocument(const DocumentType& type, const wxString& path);
    void OpenContainerAsScripts(const wxString& path);
    void OpenC2Object(const wxString& path);
    void ReportOpenFailure(const wxString& text);
    void RecordOpenedFile(const wxString& path);
    void StoreRecentFiles();

    // Commands of the Edit menu.
    void EditFocusedText(int command);
    void GoToLine();
    void ChangeSelectedLines(int command);

    FocusedTextTarget GetFocusedTextTarget() const;

    // Commands of the Inject and Tools menus.
    void InjectOnce(const std::function<void()>& inject);
    void InjectScript(); // the whole text at once, as Creatures 1 takes it
    void InjectScripts(bool install, bool events, bool remove);
    void RunSyntaxCheck(); // also tells that all is well
    void GenerateRemovalScript();

    // Asks first when others have changed the file of the active script. False when there is no text to go on
    // with.
    bool IsActiveTextCurrent();
    bool PrepareToInject();
    void FollowScriptChanges();
    void FollowOtherWorld();
    // 0 clean, 1 warnings, 2 errors; says nothing when there are none.
    int CheckSyntax(bool tellsMereWarnings = true);
    void FocusEditor(); // the active one, if there is one

    void SetZoomLevel(int level);
    void ShowToast(const wxString& text);
    void OnSystemColoursChanged();

    IAppFrame* const frame;
    CurrentGame& game;
    const std::unique_ptr<FindReplace> findReplace;
    const std::unique_ptr<CompareCommands> compare;
    const std::unique_ptr<FileChangeWatcher> fileWatcher;
    const std::unique_ptr<CommandLineWindows> commandLine;
    const std::unique_ptr<PreferencesCommands> settings;
    const std::unique_ptr<ReferenceCommands> reference;
    const std::unique_ptr<ScriptSearchWindows> scriptSearch;
    const std::unique_ptr<ScriptoriumCommands> scriptorium;
    const std::unique_ptr<GameDriver> driver;
    const std::unique_ptr<WatchWindows> watches;
    const std::unique_ptr<WorldFollower> world;
    NamedGame gameInFront; // as shown
    int appliedTheme = 0;
    bool colourChangePending = false;
    bool recentFilesChanged = false;     // and not stored yet
    std::set<wxString> filesBeingOpened; // a question can stand meanwhile
    bool isInjecting = false;
    wxWindowRef lastActivePopup;
    FadingToast* toast = nullptr;
    Lifetime lifetime;
};

// The shortcuts of the main window that no menu shows.
void InstallFrameAccelerators(wxFrame* mainWindow);
