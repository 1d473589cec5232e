#pragma once

#include <functional>
#include <optional>
#include <string>

#include <wx/string.h>

#include "GameVersion.h"
#include "app/FileState.h"
#include "connection/EngineRecord.h"
#include "reference/DecodeTableRef.h"

class AgentEditorPanel;
class AsyncGameExecutor;
class CAOSReference;
class CAOSSyntax;
class CaosEditorPanel;
class ClassifierNames;
class CobEditorPanel;
class CommandLinePanel;
class CommandLineSession;
class FindReferencesFrame;
class GameConnection;
class IDocument;
class IScriptOwner;
class NavigationPanel;
class PatchEditorPanel;
class ReadOnce;
class ReferenceFrame;
class ScriptSearchFrame;
class ScriptoriumPanel;
class ShaderPanel;
class ValueDecodeInfo;
class VariablesPanel;
class wxFrame;
class wxWindow;
enum class SnippetManagerRequest : int;

// The page that comes forward in the Find References window; References keeps the one that shows.
enum class FindReferencesTab : int { References = 0, Scripts = 1 };

// Where the Scriptorium's scripts come from.
enum class ScriptoriumSource : int { Engine = 0, File = 1, Bootstrap = 2 };

// Makes the panel of a document inside its window; null when there is nothing to show. The number is another
// one for each document.
using MakeDocument = std::function<IDocument*(wxWindow* parent, int number)>;

// The main window, as every panel, the controller and the start-up see it. A getter gives null when there is
// no such window; nothing that it hands out belongs to the caller. User-interface thread only.
class IAppFrame {
public:
    virtual ~IAppFrame() = default;

    // CAOS documents. A classifier part of -1 means none. They are numbered like all documents; a document of
    // another kind gives null. Documents of all kinds that are found by their path come to the front.
    virtual CaosEditorPanel* NewCaosScript(const wxString& title, bool activate) = 0;
    virtual CaosEditorPanel* NewCaosScriptWithText(const wxString& title, const wxString& text, int family,
                                                   int genus, int species, int event, bool activate) = 0;
    virtual void CloseCaosEditor(CaosEditorPanel* editor) = 0;
    virtual CaosEditorPanel* GetActiveCaosEditor() = 0;
    // The script that the user sees, also while a window beside the documents is the active one.
    virtual CaosEditorPanel* GetFrontCaosEditor() = 0;
    virtual int GetCaosEditorCount() = 0;
    virtual CaosEditorPanel* GetCaosEditor(int index) = 0;
    virtual CaosEditorPanel* FindCaosEditorByClassifier(int family, int genus, int species, int event,
                                                        int sourceKind, bool activate) = 0;
    virtual CaosEditorPanel* FindCaosEditorByPath(const wxString& path) = 0;
    virtual void ActivateCaosChild(CaosEditorPanel* editor) = 0;

    // Output panes and status line.
    virtual void AppendError(const wxString& text) = 0;
    virtual void AppendErrorAtLine(const wxString& text, int documentId, int line) = 0;
    virtual void ShowErrorOutput() = 0;
    virtual void AppendScriptOutput(const wxString& text) = 0;
    virtual void ShowScriptOutput() = 0;
    void ReportError(const wxString& text) {
        AppendError(text);
        ShowErrorOutput();
    }
    virtual void ClearErrorOutput() = 0;
    virtual void ClearScriptOutput() = 0;
    virtual void GoToEditorLine(int documentId, int line) = 0; // line from 1
    virtual void SetCaretStatus(int line, int column) = 0;     // both from 0
    virtual void SetSecondaryStatus(const wxString& text) = 0;
    virtual void SetConnectionStatus(const wxString& text) = 0;

    // The connection to the current game: the same objects for the frame's life.
    virtual GameConnection& GetGameConnection() = 0;
    virtual AsyncGameExecutor& GetAsyncExecutor() = 0;
    // What other connections of the program must reach. Without an open connection it names only the game.
    virtual EngineRecord GetEngine() = 0;
    // The one place where the connection ends, with all that depends on it.
    virtual void EndConnection() = 0;
    // Another connection has just got an answer of the current game: the window goes on with it, unless its
    // own connection works.
    virtual void TakeEngine(const EngineRecord& met) = 0;
    // The current game's data, the same objects for the frame's life; or those of the game that is named,
    // which hold until the window turns to another one.
    virtual CAOSSyntax& GetSyntax(GameVersion game = GameVersion::None) = 0;
    virtual ClassifierNames& GetClassifierNames(GameVersion game = GameVersion::None) = 0;
    virtual CAOSReference& GetReference(GameVersion game = GameVersion::None) = 0;
    virtual ValueDecodeInfo& GetDecodeInfo(GameVersion game = GameVersion::None) = 0;

    // The controller's windows and files. Reference windows show the game of the text that has the keyboard
    // unless another one is named.
    virtual ReferenceFrame* ShowReferenceWindow(const std::string& command,
                                                GameVersion game = GameVersion::None) = 0;
    virtual void ReloadReferenceWindow() = 0;
    virtual void ShowDecodeTable(DecodeTableRef table, std::optional<int> value,
                                 GameVersion game = GameVersion::None) = 0;
    virtual ScriptSearchFrame* ShowScriptSearchWindow() = 0;
    virtual FindReferencesFrame* ShowFindReferencesWindow(int family, int genus, int species,
                                                          FindReferencesTab tab) = 0;
    virtual void ShowDiffWindow(const wxString& leftText, const wxString& leftTitle,
                                const wxString& rightText, const wxString& rightTitle) = 0;
    virtual void ShowScriptInScriptorium(int family, int genus, int species, int event) = 0;
    virtual void OpenLiveScriptAsync(int family, int genus, int species, int event,
                                     int line) = 0; // line from 0, or -1
    virtual void OpenFile(const wxString& path) = 0;
    // A write that has just succeeded is no outside change: the writer learns the file's new state before the
    // next event, and other documents that show the file read it again. `OwnFile` tells of its writes by
    // itself; whoever writes into a container or a bootstrap file calls this.
    virtual void WatchFile(const wxString& path) = 0;
    // Whoever builds something from the text of an open file calls this first: when others have changed the
    // file, the user is asked at once whether to reload it. False: there is no text to go on with.
    virtual bool AskAboutChanges(const wxString& path) = 0;

    // COB and agent documents.
    virtual CobEditorPanel* NewCobEditor(const wxString& title) = 0;
    virtual CobEditorPanel* GetActiveCobEditor() = 0;
    virtual int GetCobEditorCount() = 0;
    virtual CobEditorPanel* GetCobEditor(int index) = 0;
    virtual CobEditorPanel* FindCobEditorByPath(const wxString& path) = 0;
    virtual void CloseCobEditor(CobEditorPanel* editor) = 0;
    virtual CaosEditorPanel* OpenCobScriptEditor(IScriptOwner& owner, const wxString& title,
                                                 const wxString& text) = 0;
    virtual AgentEditorPanel* NewAgentEditor(const wxString& title) = 0;
    virtual AgentEditorPanel* GetActiveAgentEditor() = 0;
    virtual int GetAgentEditorCount() = 0;
    virtual AgentEditorPanel* GetAgentEditor(int index) = 0;
    virtual AgentEditorPanel* FindAgentEditorByPath(const wxString& path) = 0;
    virtual void CloseAgentEditor(AgentEditorPanel* editor) = 0;
    virtual CaosEditorPanel* OpenAgentScriptEditor(IScriptOwner& owner, const wxString& title,
                                                   const wxString& text) = 0;
    virtual CaosEditorPanel* NewPlainTextEditor(IScriptOwner& owner, const wxString& title,
                                                const wxString& text) = 0;
    virtual wxFrame* GetFrameWindow() = 0;

    // Scriptorium.
    virtual void ScriptoriumFetchScript() = 0;
    virtual void ScriptoriumDeleteScript() = 0;
    virtual void RefreshConnection() = 0; // reads all scripts anew; connects when the engine has gone
    virtual void ScriptoriumExpandBranch() = 0;
    virtual void ScriptoriumCollapseBranch() = 0;
    virtual void ScriptoriumWriteToFile() = 0;
    virtual void ScriptoriumLoadFromFile() = 0;
    virtual void ScriptoriumLoadBootstrapDir() = 0;
    virtual bool IsScriptoriumDetached() = 0; // it shows a file or a folder, not the running game
    virtual bool IsScriptoriumBootstrapMode() = 0;
    virtual bool IsScriptoriumShown() = 0;
    virtual int GetScriptoriumSource() = 0; // 0 running engine, 1 file, 2 bootstrap folder
    virtual void ToggleScriptorium() = 0;
    // A script of a bootstrap folder, into the file that it comes from.
    virtual bool SaveScriptToScriptorium(CaosEditorPanel& editor, wxString& error) = 0;
    // A new one, into a file that the user chooses. False: it is none for the folder that is shown.
    virtual bool SaveBootstrapScript(CaosEditorPanel& editor) = 0;
    virtual bool ReloadScriptFromScriptorium(CaosEditorPanel& editor, wxString& error) = 0;
    virtual TextOnDisk LookAtBootstrapFile(CaosEditorPanel& editor, ReadOnce& file) = 0;
    virtual ScriptoriumPanel* GetScriptoriumPanel() = 0;
    virtual ScriptoriumPanel* ShowScriptorium() = 0;
    virtual void InvalidateScriptCaches() = 0; // also empties the search windows
    virtual void GameScriptsChanged() = 0;     // the user has injected or deleted some
    // Asks the game in the background whether it has another world now. The call comes once all scripts of
    // the former one are forgotten.
    virtual void LookForOtherWorld(const std::function<void()>& whenFound) = 0;
    // The program has written or reloaded a script file, which the Scriptorium can show, also in a bootstrap
    // folder.
    virtual void FollowScriptFile(const wxString& path) = 0;

    // Navigation, Variables and Command Line.
    virtual void ShowNavigation() = 0;
    virtual void ToggleNavigation() = 0;
    virtual bool IsNavigationShown() = 0;
    virtual void RefreshNavigation() = 0;
    virtual NavigationPanel* GetNavigationPanel() = 0;
    virtual void ShowVariables() = 0;
    virtual void ToggleVariables() = 0;
    virtual bool IsVariablesShown() = 0;
    virtual void RefreshVariables() = 0;
    virtual VariablesPanel* GetVariablesPanel() = 0;
    virtual CommandLineSession* GetCommandLineSession() = 0;
    virtual void ShowCommandLine() = 0;
    virtual void HideCommandLine() = 0;
    virtual void ToggleCommandLine() = 0;
    virtual bool IsCommandLineShown() = 0;
    virtual CommandLinePanel* GetCommandLinePanel() = 0;
    virtual void SendToCommandLine(const wxString& text) = 0;
    virtual void ShowSnippetManager(SnippetManagerRequest request, const wxString& text) = 0;
    virtual bool EnsureConnected() = 0; // the window turns to the game that answers
    // For whatever changes the game: false when only another one answers, and the window stays with its own.
    virtual bool EnsureChosenGame() = 0;

    // Debug Monitor and Agent Inspector.
    virtual void ShowDebugMonitor() = 0;
    virtual void ToggleDebugMonitor() = 0;
    virtual bool IsDebugMonitorShown() = 0;
    virtual void ShowAgentInspector() = 0;
    virtual void ToggleAgentInspector() = 0;
    virtual bool IsAgentInspectorShown() = 0;

    // Shader and world-patch documents.
    virtual ShaderPanel* NewShaderEditor() = 0;
    virtual void CloseShaderEditor(ShaderPanel* editor) = 0;
    virtual int GetShaderEditorCount() = 0;
    virtual ShaderPanel* GetShaderEditor(int index) = 0;
    virtual ShaderPanel* FindShaderEditorByPath(const wxString& path) = 0;
    virtual PatchEditorPanel* NewPatchEditor(const wxString& title) = 0;
    virtual PatchEditorPanel* GetActivePatchEditor() = 0;
    virtual void ClosePatchEditor(PatchEditorPanel* editor) = 0;
    virtual int GetPatchEditorCount() = 0;
    virtual PatchEditorPanel* GetPatchEditor(int index) = 0;
    virtual PatchEditorPanel* FindPatchEditorByPath(const wxString& path) = 0;
    virtual void ActivatePatchChild(PatchEditorPanel* editor) = 0;
    virtual void CreateWatchWindow(int family, int genus, int species, int uniqueId) = 0;

    // All documents, numbered from 0.
    virtual IDocument* AddDocument(const MakeDocument& make, bool activate) = 0;
    virtual IDocument* GetDocument(int index) = 0;
    virtual void CloseDocument(IDocument* document) = 0; // asks nothing
    virtual void SetDocumentTitle(wxWindow* document, const wxString& title) = 0;
    virtual int GetDocumentCount() = 0;
    virtual wxString GetDocumentInfo(int index) = 0;
    virtual int GetActiveDocumentIndex() = 0; // -1 when none
    // The one that the user sees, also while a window beside the documents is the active one.
    virtual IDocument* GetFrontDocument() { return GetDocument(GetActiveDocumentIndex()); }
    virtual void ActivateDocument(int index) = 0;

    // Settings and game.
    virtual void ApplyPreferences() = 0; // the colours, in all windows
    virtual void SetZoom(int step) = 0;
    virtual void ApplyFonts() = 0; // and all else that changes how code looks
    virtual bool HasExtendedDebugSupport() = 0;
    virtual bool IsOrvaneEdition() = 0;
    virtual NamedGame GetGame() = 0;
    GameVersion GetGameVersion() { return GetGame().version; }
    // The game that the document in front is for; that of the window without one. Whatever explains or writes
    // its text goes by it.
    virtual NamedGame GetGameInFront() = 0;
    virtual void SetGame(const NamedGame& game) = 0; // turns there without connecting
    void SetGameVersion(GameVersion version) { SetGame(version); }
    virtual void ChooseGame(GameVersion version) = 0; // the same for a user who names it in the command line
    // As frame/DocumentGames has them.
    virtual NamedGame GetGameForNewScripts() = 0;
    virtual NamedGame GetGameForScripts(const NamedGame& given) = 0;
    virtual NamedGame GetGameForAgents(const NamedGame& named = {}) = 0;
    // Whoever sends the text of a script calls this first, which may ask. False: nothing is to be sent.
    virtual bool SettleGameOf(CaosEditorPanel& script) = 0;
    virtual void OnGameVersionChanged(GameVersion version) = 0; // a connection was made to this game
    virtual void StartGameDetection() = 0;
    // The program ends without asking: unsaved work stays as recovery copies, settings and layout are stored.
    virtual void KeepForNextStart() = 0;
    virtual void ApplyThemeToEditors() = 0; // reads all scripts anew, by the words of their games
    virtual void ConvertIndentationInAllEditors() = 0;
};
