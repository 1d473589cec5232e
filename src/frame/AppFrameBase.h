#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include <wx/frame.h>
#include <wx/modalhook.h>

#include "frame/ToolWindows.h"
#include "panes/OutputPanel.h"
#include "window/DialogsInFront.h"
#include "window/IAppFrame.h"

class AppController;
class CurrentGame;
class Preferences;
class ThemeColors;

// What both window layouts do alike. A layout says where documents and tool windows live, and answers the
// operations that are left pure here and in IAppFrame.
class AppFrameBase : public wxFrame, public IAppFrame {
public:
    // CAOS documents.
    CaosEditorPanel* NewCaosScript(const wxString& title, bool activate) override;
    CaosEditorPanel* NewCaosScriptWithText(const wxString& title, const wxString& text, int family, int genus,
                                           int species, int event, bool activate) override;
    void CloseCaosEditor(CaosEditorPanel* editor) override;
    CaosEditorPanel* GetActiveCaosEditor() override;
    CaosEditorPanel* GetFrontCaosEditor() override;
    int GetCaosEditorCount() override;
    CaosEditorPanel* GetCaosEditor(int index) override;
    CaosEditorPanel* FindCaosEditorByClassifier(int family, int genus, int species, int event, int sourceKind,
                                                bool activate) override;
    CaosEditorPanel* FindCaosEditorByPath(const wxString& path) override;
    void ActivateCaosChild(CaosEditorPanel* editor) override;
    CaosEditorPanel* OpenCobScriptEditor(IScriptOwner& owner, const wxString& title,
                                         const wxString& text) override;
    CaosEditorPanel* OpenAgentScriptEditor(IScriptOwner& owner, const wxString& title,
                                           const wxString& text) override;
    CaosEditorPanel* NewPlainTextEditor(IScriptOwner& owner, const wxString& title,
                                        const wxString& text) override;

    // Agent documents.
    AgentEditorPanel* NewAgentEditor(const wxString& title) override;
    AgentEditorPanel* GetActiveAgentEditor() override;
    int GetAgentEditorCount() override;
    AgentEditorPanel* GetAgentEditor(int index) override;
    AgentEditorPanel* FindAgentEditorByPath(const wxString& path) override;
    void CloseAgentEditor(AgentEditorPanel* editor) override;

    // Shader documents.
    ShaderPanel* NewShaderEditor() override;
    void CloseShaderEditor(ShaderPanel* editor) override;
    int GetShaderEditorCount() override;
    ShaderPanel* GetShaderEditor(int index) override;
    ShaderPanel* FindShaderEditorByPath(const wxString& path) override;

    // COB documents.
    CobEditorPanel* NewCobEditor(const wxString& title) override;
    CobEditorPanel* GetActiveCobEditor() override;
    int GetCobEditorCount() override;
    CobEditorPanel* GetCobEditor(int index) override;
    CobEditorPanel* FindCobEditorByPath(const wxString& path) override;
    void CloseCobEditor(CobEditorPanel* editor) override;

    // World-patch documents.
    PatchEditorPanel* NewPatchEditor(const wxString& title) override;
    PatchEditorPanel* GetActivePatchEditor() override;
    void ClosePatchEditor(PatchEditorPanel* editor) override;
    int GetPatchEditorCount() override;
    PatchEditorPanel* GetPatchEditor(int index) override;
    PatchEditorPanel* FindPatchEditorByPath(const wxString& path) override;
    void ActivatePatchChild(PatchEditorPanel* editor) override;

    // All documents.
    IDocument* AddDocument(const MakeDocument& make, bool activate) override;
    void CloseDocument(IDocument* document) override;
    void SetDocumentTitle(wxWindow* document, const wxString& title) override;
    wxString GetDocumentInfo(int index) override;

    // Output panes and status line.
    void AppendError(const wxString& text) override;
    void AppendErrorAtLine(const wxString& text, int documentId, int line) override;
    void ShowErrorOutput() override;
    void AppendScriptOutput(const wxString& text) override;
    void ShowScriptOutput() override;
    void ClearErrorOutput() override;
    void ClearScriptOutput() override;
    void GoToEditorLine(int documentId, int line) override;
    void SetCaretStatus(int line, int column) override;
    void SetSecondaryStatus(const wxString& text) override;
    void SetConnectionStatus(const wxString& text) override;

    // Command line.
    CommandLineSession* GetCommandLineSession() override;
    void ShowCommandLine() override;
    void HideCommandLine() override;
    void ToggleCommandLine() override;
    bool IsCommandLineShown() override { return IsToolShown(ToolWindow::CommandLine); }
    CommandLinePanel* GetCommandLinePanel() override;
    void SendToCommandLine(const wxString& text) override;
    void ShowSnippetManager(SnippetManagerRequest request, const wxString& text) override;

    // Debug Monitor, Agent Inspector and watch windows.
    void ShowDebugMonitor() override { ShowTool(ToolWindow::DebugMonitor); }
    void ToggleDebugMonitor() override { ToggleTool(ToolWindow::DebugMonitor); }
    bool IsDebugMonitorShown() override { return IsToolShown(ToolWindow::DebugMonitor); }
    void ShowAgentInspector() override { ShowTool(ToolWindow::AgentInspector); }
    void ToggleAgentInspector() override { ToggleTool(ToolWindow::AgentInspector); }
    bool IsAgentInspectorShown() override { return IsToolShown(ToolWindow::AgentInspector); }
    void CreateWatchWindow(int family, int genus, int species, int uniqueId) override;

    AppController& Controller() { return *controller; }

    // The current game.
    CurrentGame& Game() { return *game; }
    NamedGame GetGame() override;
    NamedGame GetGameInFront() override;
    void SetGame(const NamedGame& newGame) override;
    void ChooseGame(GameVersion version) override;
    NamedGame GetGameForNewScripts() override;
    NamedGame GetGameForScripts(const NamedGame& given) override;
    NamedGame GetGameForAgents(const NamedGame& named = {}) override;
    bool SettleGameOf(CaosEditorPanel& script) override;
    void OnGameVersionChanged(GameVersion version) override;
    void StartGameDetection() override;
    GameConnection& GetGameConnection() override;
    AsyncGameExecutor& GetAsyncExecutor() override;
    EngineRecord GetEngine() override;
    bool EnsureConnected() override;
    bool EnsureChosenGame() override;
    void EndConnection() override;
    void TakeEngine(const EngineRecord& met) override;
    CAOSSyntax& GetSyntax(GameVersion version = GameVersion::None) override;
    ClassifierNames& GetClassifierNames(GameVersion version = GameVersion::None) override;
    CAOSReference& GetReference(GameVersion version = GameVersion::None) override;
    ValueDecodeInfo& GetDecodeInfo(GameVersion version = GameVersion::None) override;
    bool HasExtendedDebugSupport() override;
    bool IsOrvaneEdition() override;

    // The Scriptorium.
    void ScriptoriumFetchScript() override;
    void ScriptoriumDeleteScript() override;
    void ScriptoriumExpandBranch() override;
    void ScriptoriumCollapseBranch() override;
    void ScriptoriumWriteToFile() override;
    void ScriptoriumLoadFromFile() override;
    void ScriptoriumLoadBootstrapDir() override;
    void ShowScriptInScriptorium(int family, int genus, int species, int event) override;
    void OpenLiveScriptAsync(int family, int genus, int species, int event, int line) override;
    bool IsScriptoriumDetached() override;
    bool IsScriptoriumBootstrapMode() override;
    bool IsScriptoriumShown() override;
    int GetScriptoriumSource() override;
    void ToggleScriptorium() override;
    ScriptoriumPanel* GetScriptoriumPanel() override;
    ScriptoriumPanel* ShowScriptorium() override;
    void InvalidateScriptCaches() override;
    void GameScriptsChanged() override;
    void LookForOtherWorld(const std::function<void()>& whenFound) override;
    void FollowScriptFile(const wxString& path) override;

    // The panes beside the active script.
    void ShowNavigation() override;
    void ToggleNavigation() override;
    bool IsNavigationShown() override;
    void RefreshNavigation() override;
    NavigationPanel* GetNavigationPanel() override;
    void ShowVariables() override;
    void ToggleVariables() override;
    bool IsVariablesShown() override;
    void RefreshVariables() override;
    VariablesPanel* GetVariablesPanel() override;

    // What the controller does.
    void ShowDiffWindow(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                        const wxString& rightTitle) override;
    ReferenceFrame* ShowReferenceWindow(const std::string& command,
                                        GameVersion version = GameVersion::None) override;
    void ReloadReferenceWindow() override;
    void ShowDecodeTable(DecodeTableRef table, std::optional<int> value,
                         GameVersion version = GameVersion::None) override;
    ScriptSearchFrame* ShowScriptSearchWindow() override;
    FindReferencesFrame* ShowFindReferencesWindow(int family, int genus, int species,
                                                  FindReferencesTab tab) override;
    void WatchFile(const wxString& path) override;
    bool AskAboutChanges(const wxString& path) override;
    void OpenFile(const wxString& path) override;
    void RefreshConnection() override;
    bool SaveScriptToScriptorium(CaosEditorPanel& editor, wxString& error) override;
    bool SaveBootstrapScript(CaosEditorPanel& editor) override;
    bool ReloadScriptFromScriptorium(CaosEditorPanel& editor, wxString& error) override;
    TextOnDisk LookAtBootstrapFile(CaosEditorPanel& editor, ReadOnce& file) override;

    // Settings.
    void ApplyPreferences() override;
    void SetZoom(int step) override;
    void ApplyFonts() override;
    void KeepForNextStart() override;
    void ApplyThemeToEditors() override;
    void ConvertIndentationInAllEditors() override;
    wxFrame* GetFrameWindow() override { return this; }

protected:
    explicit AppFrameBase(Preferences& preferences);
    ~AppFrameBase() override;

    // A layout's constructor calls the first before it makes its windows and the second at its end. Its
    // destructor calls the third before it destroys them.
    void BuildBars(bool isMdiFrame);
    void StartWork(wxWindow& area);
    void StopGameDetection();

    // Makes a document's window, then its panel in it; no window when there is no panel. A document that is
    // not activated stays behind the others.
    using MakePanel = std::function<IDocument*(wxWindow* parent)>;
    virtual IDocument* PlaceDocument(const MakePanel& make, bool activate) = 0;
    virtual wxString GetDocumentCaption(int index) = 0;
    virtual void SetDocumentCaption(int index, const wxString& caption) = 0;
    // Closes its window and turns to the document that becomes active instead. It may be in the middle of the
    // event that closes it, and is deleted after that.
    virtual void RemoveDocument(int index) = 0;

    // Null when it was not needed yet.
    virtual ToolPanel* GetToolPanel(ToolWindow tool) = 0;
    virtual bool IsToolShown(ToolWindow tool) = 0;
    virtual void SetToolShown(ToolWindow tool, bool shown) = 0;
    // A shown one can lie behind others.
    virtual bool IsToolInView(ToolWindow tool) { return IsToolShown(tool); }
    virtual void AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) = 0;

    // Makes room again after a bar came, went or changed.
    virtual void UpdateLayout() = 0;
    // Puts what the layout keeps until the next start into the settings.
    virtual void StoreLayout() {}

    int FindDocument(const IDocument* document); // -1 when it is not open
    IDocument* GetActiveDocument() { return GetDocument(GetActiveDocumentIndex()); }
    // For file dialogs: that of the active document's file, else where they ended last time.
    wxString ProposeFolder();
    std::vector<CaosEditorPanel*> CaosEditors();
    bool CloseIfAllowed(IDocument* document); // asks about unsaved changes; false: the user cancelled
    // Their indices in the order in which the user sees them.
    virtual std::vector<int> DocumentsAsShown();
    void StepThroughDocuments(int step);
    void FocusActiveDocument();
    void UpdateWindowMenu();
    // Brings the status line, the panes and the Window menu in line with the active document.
    void ShowActiveDocument();

    // Makes a change to the tool windows that leaves the keyboard focus in the editor.
    void KeepEditorFocus(const std::function<void()>& change);
    void ShowTool(ToolWindow tool);
    void ToggleTool(ToolWindow tool);
    template <typename Panel>
    Panel* GetPanel(ToolWindow tool) {
        return static_cast<Panel*>(GetToolPanel(tool));
    }
    // The user has jumped from Error Output to the editor's caret, and goes on from there to the next line.
    virtual void KeepErrorsInView(CaosEditorPanel& /*editor*/) {}
    // Each layout calls this when a tool window may have appeared or gone.
    void TellToolPanels();
    void StopToolPanels(); // before they are destroyed

    Preferences& preferences;
    std::unique_ptr<AppController> controller;

private:
    friend class CurrentGame; // it turns the panes and documents to the game
    friend class DocumentGames;

    // After Destroy the window lives until the event loop is idle, which a question's own loop would be.
    class NoMoreQuestions : public wxModalDialogHook {
    public:
        NoMoreQuestions() { Register(); }

    protected:
        int Enter(wxDialog*) override { return wxID_CANCEL; }
    };

    // Gives the active editor the keyboard focus, now and once more when the events of a window change are
    // through.
    void RestoreEditorFocus(CaosEditorPanel* editor);
    void FocusActiveEditor(CaosEditorPanel* editor);
    void ShowActiveScriptInPanes();
    ScriptoriumPanel& NeedScriptorium();

    wxString UntitledName(int number);

    void BuildStatusLine();
    void ShowBars(); // those that the user wants to see
    void ShowInFirstStatusField(const wxString& text);
    void RestorePlace();
    void StorePlace();
    void StoreSettings();
    void BindFrameCommands();
    // Brings the names and the mark up to date in the menu that stands.
    void RefreshDocumentItems();
    void OnClose(wxCloseEvent& event);
    void DoGiveHelp(const wxString& help, bool show) override;
    std::vector<ToolPanel*> ToolPanels();
    void ClearOutput(ToolWindow tool);
    void ApplyThemeToFrame(const ThemeColors& colours);

    const std::unique_ptr<CurrentGame> game;
    wxString connectionStatus;
    wxWindow* documentArea = nullptr;
    int documentCounter = 0;           // documents made so far; the number of the next one
    int scriptCounter = 0;             // the scripts among them; the titles of new ones have it
    std::vector<wxString> earlyErrors; // from before there were panes
    DialogsInFront dialogsInFront;
    std::optional<NoMoreQuestions> noMoreQuestions;
};
