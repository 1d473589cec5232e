/*
 * Implements the main window's interface without a window, for tests of code that only needs
 * something to call. Actions do nothing, and most questions get an empty answer: null, zero, false
 * or an empty string. The public pointers are the way to hand in real objects, and the getters
 * that return references pass them on through one checking helper. A test that needs more derives
 * from this and overrides single methods; some getters call others here, so that one override
 * changes both. No method changes the fields, so a call that sets something has no effect on a
 * later question.
 */
#pragma once

#include <stdexcept>

#include "window/IAppFrame.h"

// A main window that does nothing. A getter that must return a reference throws until a test gives it
// something.
class AppFrameStub : public IAppFrame {
public:
    // Borrowed, as are the pointers below: nothing here deletes them, so the test has to keep the
    // objects alive for as long as the code under test may ask for them.
    GameConnection* gameConnection = nullptr;
    AsyncGameExecutor* asyncExecutor = nullptr;
    CAOSSyntax* syntax = nullptr;
    ClassifierNames* classifierNames = nullptr;
    CAOSReference* reference = nullptr;
    ValueDecodeInfo* decodeInfo = nullptr;
    // Read by both GetEngine and GetGame, so a test that changes it moves the engine and the
    // chosen game together.
    GameVersion gameVersion = GameVersion::C3;

    // Makes no editor. Code that goes on to use the result needs a test that overrides this.
    CaosEditorPanel* NewCaosScript(const wxString&, bool) override { return nullptr; }
    CaosEditorPanel* NewCaosScriptWithText(const wxString&, const wxString&, int, int, int, int,
                                           bool) override {
        return nullptr;
    }
    void CloseCaosEditor(CaosEditorPanel*) override {}
    CaosEditorPanel* GetActiveCaosEditor() override { return nullptr; }
    // Goes through the virtual getter, so a test that overrides GetActiveCaosEditor gets the same
    // editor in front as well.
    CaosEditorPanel* GetFrontCaosEditor() override { return GetActiveCaosEditor(); }
    // Agrees with the null from GetCaosEditor: a loop up to this count does not run. A test that
    // overrides one should override the other.
    int GetCaosEditorCount() override { return 0; }
    CaosEditorPanel* GetCaosEditor(int) override { return nullptr; }
    CaosEditorPanel* FindCaosEditorByClassifier(int, int, int, int, int, bool) override { return nullptr; }
    // Null stands for "not open", so code that looks for an existing editor first takes its other
    // branch.
    CaosEditorPanel* FindCaosEditorByPath(const wxString&) override { return nullptr; }
    void ActivateCaosChild(CaosEditorPanel*) override {}
    // The text is lost. A test that checks messages has to override this and keep them.
    void AppendError(const wxString&) override {}
    void AppendErrorAtLine(const wxString&, int, int) override {}
    void ShowErrorOutput() override {}
    void AppendScriptOutput(const wxString&) override {}
    void ShowScriptOutput() override {}
    void ClearErrorOutput() override {}
    void ClearScriptOutput() override {}
    void GoToEditorLine(int, int) override {}
    void SetCaretStatus(int, int) override {}
    void SetSecondaryStatus(const wxString&) override {}
    void SetConnectionStatus(const wxString&) override {}
    // The name is passed along for the exception, so a failing test says which object it forgot to
    // set.
    GameConnection& GetGameConnection() override { return Given(gameConnection, "GetGameConnection"); }
    AsyncGameExecutor& GetAsyncExecutor() override { return Given(asyncExecutor, "GetAsyncExecutor"); }
    // Filled from the version alone; whatever else the record holds keeps its default.
    EngineRecord GetEngine() override { return {gameVersion}; }
    void EndConnection() override {}
    void TakeEngine(const EngineRecord&) override {}
    // The version is ignored, here and in the getters for names, reference and decode info. A test
    // with two games gets the same object for both unless it overrides them.
    CAOSSyntax& GetSyntax(GameVersion) override { return Given(syntax, "GetSyntax"); }
    ClassifierNames& GetClassifierNames(GameVersion) override {
        return Given(classifierNames, "GetClassifierNames");
    }
    CAOSReference& GetReference(GameVersion) override { return Given(reference, "GetReference"); }
    ValueDecodeInfo& GetDecodeInfo(GameVersion) override { return Given(decodeInfo, "GetDecodeInfo"); }
    ReferenceFrame* ShowReferenceWindow(const std::string&, GameVersion) override { return nullptr; }
    void ReloadReferenceWindow() override {}
    void ShowDecodeTable(DecodeTableRef, std::optional<int>, GameVersion) override {}
    ScriptSearchFrame* ShowScriptSearchWindow() override { return nullptr; }
    FindReferencesFrame* ShowFindReferencesWindow(int, int, int, FindReferencesTab) override {
        return nullptr;
    }
    void ShowDiffWindow(const wxString&, const wxString&, const wxString&, const wxString&) override {}
    void ShowScriptInScriptorium(int, int, int, int) override {}
    void OpenLiveScriptAsync(int, int, int, int, int) override {}
    // Returns nothing and reports nothing, so the caller cannot tell that no file was opened.
    void OpenFile(const wxString&) override {}
    void WatchFile(const wxString&) override {}
    // Gives true without showing a question. The other answer needs an override.
    bool AskAboutChanges(const wxString&) override { return true; }
    CobEditorPanel* NewCobEditor(const wxString&) override { return nullptr; }
    CobEditorPanel* GetActiveCobEditor() override { return nullptr; }
    int GetCobEditorCount() override { return 0; }
    CobEditorPanel* GetCobEditor(int) override { return nullptr; }
    CobEditorPanel* FindCobEditorByPath(const wxString&) override { return nullptr; }
    void CloseCobEditor(CobEditorPanel*) override {}
    // The script owner is not kept or called, so no editor reports back to it later.
    CaosEditorPanel* OpenCobScriptEditor(IScriptOwner&, const wxString&, const wxString&) override {
        return nullptr;
    }
    AgentEditorPanel* NewAgentEditor(const wxString&) override { return nullptr; }
    AgentEditorPanel* GetActiveAgentEditor() override { return nullptr; }
    int GetAgentEditorCount() override { return 0; }
    AgentEditorPanel* GetAgentEditor(int) override { return nullptr; }
    AgentEditorPanel* FindAgentEditorByPath(const wxString&) override { return nullptr; }
    void CloseAgentEditor(AgentEditorPanel*) override {}
    CaosEditorPanel* OpenAgentScriptEditor(IScriptOwner&, const wxString&, const wxString&) override {
        return nullptr;
    }
    CaosEditorPanel* NewPlainTextEditor(IScriptOwner&, const wxString&, const wxString&) override {
        return nullptr;
    }
    // Code that uses this as the parent of a dialog passes a null parent.
    wxFrame* GetFrameWindow() override { return nullptr; }
    void ScriptoriumFetchScript() override {}
    void ScriptoriumDeleteScript() override {}
    void RefreshConnection() override {}
    void ScriptoriumExpandBranch() override {}
    void ScriptoriumCollapseBranch() override {}
    void ScriptoriumWriteToFile() override {}
    void ScriptoriumLoadFromFile() override {}
    void ScriptoriumLoadBootstrapDir() override {}
    bool IsScriptoriumDetached() override { return false; }
    bool IsScriptoriumBootstrapMode() override { return false; }
    bool IsScriptoriumShown() override { return false; }
    int GetScriptoriumSource() override { return 0; }
    void ToggleScriptorium() override {}
    // Fails without writing to the string, so a caller that shows it afterwards shows whatever it
    // put there itself.
    bool SaveScriptToScriptorium(CaosEditorPanel&, wxString&) override { return false; }
    bool SaveBootstrapScript(CaosEditorPanel&) override { return false; }
    bool ReloadScriptFromScriptorium(CaosEditorPanel&, wxString&) override { return false; }
    // Reports no difference to the file, whatever the editor holds, and leaves the second argument
    // untouched.
    TextOnDisk LookAtBootstrapFile(CaosEditorPanel&, ReadOnce&) override { return TextOnDisk::Same; }
    ScriptoriumPanel* GetScriptoriumPanel() override { return nullptr; }
    ScriptoriumPanel* ShowScriptorium() override { return nullptr; }
    void InvalidateScriptCaches() override {}
    void GameScriptsChanged() override {}
    // The function is dropped without being called, so work that waits in it does not happen.
    void LookForOtherWorld(const std::function<void()>&) override {}
    void FollowScriptFile(const wxString&) override {}
    void ShowNavigation() override {}
    void ToggleNavigation() override {}
    // Stays false even after ShowNavigation or ToggleNavigation, because no state is kept. The
    // same goes for the other panels and their questions.
    bool IsNavigationShown() override { return false; }
    void RefreshNavigation() override {}
    NavigationPanel* GetNavigationPanel() override { return nullptr; }
    void ShowVariables() override {}
    void ToggleVariables() override {}
    bool IsVariablesShown() override { return false; }
    void RefreshVariables() override {}
    VariablesPanel* GetVariablesPanel() override { return nullptr; }
    CommandLineSession* GetCommandLineSession() override { return nullptr; }
    void ShowCommandLine() override {}
    void HideCommandLine() override {}
    void ToggleCommandLine() override {}
    bool IsCommandLineShown() override { return false; }
    CommandLinePanel* GetCommandLinePanel() override { return nullptr; }
    void SendToCommandLine(const wxString&) override {}
    void ShowSnippetManager(SnippetManagerRequest, const wxString&) override {}
    // As if no game could be reached: code that needs a connection stops here unless a test
    // overrides this.
    bool EnsureConnected() override { return false; }
    // Follows EnsureConnected, so overriding that one is enough to let both succeed.
    bool EnsureChosenGame() override { return EnsureConnected(); }
    void ShowDebugMonitor() override {}
    void ToggleDebugMonitor() override {}
    bool IsDebugMonitorShown() override { return false; }
    void ShowAgentInspector() override {}
    void ToggleAgentInspector() override {}
    bool IsAgentInspectorShown() override { return false; }
    ShaderPanel* NewShaderEditor() override { return nullptr; }
    void CloseShaderEditor(ShaderPanel*) override {}
    // Zero together with the null getters means that no shader tab is open, whichever way the code
    // looks for one.
    int GetShaderEditorCount() override { return 0; }
    ShaderPanel* GetShaderEditor(int) override { return nullptr; }
    ShaderPanel* FindShaderEditorByPath(const wxString&) override { return nullptr; }
    PatchEditorPanel* NewPatchEditor(const wxString&) override { return nullptr; }
    PatchEditorPanel* GetActivePatchEditor() override { return nullptr; }
    void ClosePatchEditor(PatchEditorPanel*) override {}
    int GetPatchEditorCount() override { return 0; }
    PatchEditorPanel* GetPatchEditor(int) override { return nullptr; }
    PatchEditorPanel* FindPatchEditorByPath(const wxString&) override { return nullptr; }
    void ActivatePatchChild(PatchEditorPanel*) override {}
    void CreateWatchWindow(int, int, int, int) override {}
    // The function that would make the document is not called, so nothing is built and there is
    // nothing to clean up.
    IDocument* AddDocument(const MakeDocument&, bool) override { return nullptr; }
    IDocument* GetDocument(int) override { return nullptr; }
    // Does not delete the document. One that a test made itself still belongs to that test.
    void CloseDocument(IDocument*) override {}
    void SetDocumentTitle(wxWindow*, const wxString&) override {}
    int GetDocumentCount() override { return 0; }
    wxString GetDocumentInfo(int) override { return {}; }
    // Fits a count of zero, where no index is valid. Code that passes it on to GetDocument gets
    // null.
    int GetActiveDocumentIndex() override { return -1; }
    void ActivateDocument(int) override {}
    void ApplyPreferences() override {}
    void SetZoom(int) override {}
    void ApplyFonts() override {}
    bool HasExtendedDebugSupport() override { return false; }
    bool IsOrvaneEdition() override { return false; }
    // Turns the plain version into a named game, so the version is the one thing that a test sets
    // here.
    NamedGame GetGame() override { return gameVersion; }
    // Asks GetGame, so an override of that shows up here too.
    NamedGame GetGameInFront() override { return GetGame(); }
    // Does not store the game: GetGame goes on giving `gameVersion`, which a test changes
    // directly.
    void SetGame(const NamedGame&) override {}
    void ChooseGame(GameVersion) override {}
    // A default value, not the version in `gameVersion`.
    NamedGame GetGameForNewScripts() override { return {}; }
    // Hands back what it was given, even when that names no game. The method for agents below
    // differs in this.
    NamedGame GetGameForScripts(const NamedGame& given) override { return given; }
    // Fills in a missing version with C3, whatever `gameVersion` says, and leaves any other game
    // as it is. With `gameVersion` set to another game, a value with GameVersion::None still
    // becomes C3.
    NamedGame GetGameForAgents(const NamedGame& named) override {
        return named.version == GameVersion::None ? NamedGame(GameVersion::C3) : named;
    }
    // Says that the editor's game is settled without looking at the editor, so the caller goes on.
    bool SettleGameOf(CaosEditorPanel&) override { return true; }
    void OnGameVersionChanged(GameVersion) override {}
    void StartGameDetection() override {}
    void KeepForNextStart() override {}
    void ApplyThemeToEditors() override {}
    void ConvertIndentationInAllEditors() override {}

private:
    // Shared by the getters that return references, which have no null to give. Throwing stops the
    // test at the call itself, where following a null pointer would be undefined behaviour.
    template <typename T>
    static T& Given(T* object, const char* getter) {
        // For a missing syntax the message reads "GetSyntax was called, but the test gave nothing
        // for it".
        if (!object)
            throw std::logic_error(std::string(getter) + " was called, but the test gave nothing for it");
        return *object;
    }
};
