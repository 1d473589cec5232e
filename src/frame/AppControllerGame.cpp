#include "frame/AppController.h"

#include <filesystem>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/toolbar.h>
#include <wx/utils.h>

#include "DataDirectoryManager.h"
#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "caos/TickBehavior.h"
#include "cobeditor/GameChangeQuestion.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "connection/GameInstallation.h"
#include "connection/LegacyGameDirectory.h"
#include "connection/MachineConfig.h"
#include "frame/CommandLineWindows.h"
#include "frame/GameDriver.h"
#include "frame/ReferenceCommands.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/FileLookup.h"
#include "reference/CatalogueNames.h"
#include "reference/ValueDecodeInfo.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"

namespace {

// Where the game is installed; empty when nothing tells. The engine that runs may be that of another game,
// whose language would be the wrong one.
std::string MainDirectory(const GameConnection& connection, GameVersion version) {
    if (!IsC3Era(version))
        return ReadLegacyGameDirectory(version == GameVersion::C1 ? 1 : 2, "Main Directory");
    std::string config = connection.MachineConfigFile();
    if (config.empty()) config = SelectedMachineConfigPath();
    if (config.empty()) config = MachineConfigPath(FindRunningEngineDirectory());
    if (GameVersionFromGameName(IdentifyGameFromMachineConfig(config)) != version) return {};
    return ResolveGameDirectory("Main Directory", config);
}

// A file of a game's folder; it need not exist.
wxString GameFile(const std::string& folder, const wxString& name) {
    const wxString path = wxString::FromUTF8(folder);
    const wxString found = FindPathIgnoringCase(path, name);
    return found.empty() ? wxFileName(path, name).GetFullPath() : found;
}

bool LoadEngineSyntax(CAOSSyntax& syntax, GameVersion version, const wxString& path) {
    if (!syntax.Load(path) || !syntax.HasWords()) return false;
    if (IsC3Era(version))
        TickBehavior::Load(syntax, DataDirectoryManager::ResolveDataFile(version, "tick_behavior.txt"));
    return true;
}

// Keeps the game's dictionary for when the game cannot be found.
void SyncGameSyntaxFiles(GameVersion version, const std::string& mainDirectory) {
    for (const char* name : {"caos.syntax", "caos.oe"})
        DataDirectoryManager::SyncUserDataFile(version, name, GameFile(mainDirectory, name));
}

} // namespace

void AppController::LoadGameData(GameVersion version) {
    const auto dataFile = [&](const wxString& name) {
        return DataDirectoryManager::ResolveDataFile(version, name);
    };
    const std::string mainDirectory = MainDirectory(owner->GetGameConnection(), version);
    const std::vector<wxString> dictionaries{dataFile("caos.syntax"),
                                             DataDirectoryManager::ShippedDataPath(GameFolderName(version)) +
                                                 "/caos.syntax"};
    const CAOSSyntax& syntax = owner->GetSyntax();
    if (IsC3Era(version)) {
        // The engine's own dictionary knows best.
        if (!mainDirectory.empty() && LoadSyntax(version, {GameFile(mainDirectory, "caos.syntax")}))
            SyncGameSyntaxFiles(version, mainDirectory);
        else
            LoadSyntax(version, dictionaries);
        owner->GetReference().MergeSyntax(syntax);
    } else {
        LoadSyntax(version, dictionaries);
        owner->GetReference().Load(dataFile("caos.reference"), syntax);
    }

    ClassifierNames& names = owner->GetClassifierNames();
    names = {};
    names.gameVersion = version;
    names.Load(dataFile("ClassifierNames.txt"));
    if (!mainDirectory.empty()) names.Load(GameFile(mainDirectory, "ClassifierNames.txt"));

    owner->GetDecodeInfo().Load(version, [&](const std::string& name) {
        return std::filesystem::path(dataFile(wxString::FromUTF8(name)).utf8_string());
    });
    commandLine->OnGameDataLoaded(version);
}

// Takes the first dictionary that knows words.
bool AppController::LoadSyntax(GameVersion version, const std::vector<wxString>& paths) {
    CAOSSyntax& syntax = owner->GetSyntax();
    for (const wxString& path : paths) {
        if (LoadEngineSyntax(syntax, version, path)) return true;
        if (wxFileExists(path) && damagedDictionaries.insert(path).second)
            owner->AppendError("Another dictionary is used, since this one is damaged: " + path);
    }
    syntax = {};
    return false;
}

void AppController::LoadCatalogueNames(GameVersion version) {
    const GameConnection& connection = owner->GetGameConnection();
    // The connection may lead to a relative of the game, with names of its own.
    if (!IsC3Era(version) || connection.GetGameVersion() != version) return;
    std::vector<wxString> folders;
    for (const std::string& folder : connection.CatalogueDirectories())
        folders.push_back(wxString::FromUTF8(folder));
    AddCatalogueNames(folders, owner->GetClassifierNames(), owner->GetDecodeInfo());
}

void AppController::RefreshSyntax() {
    const GameVersion version = owner->GetGameVersion();
    if (!IsC3Era(version)) return;
    const auto warn = [&](const wxString& text) {
        wxMessageBox(text, ProductInfo::title, wxOK | wxICON_WARNING, owner->GetFrameWindow());
    };
    const std::string mainDirectory = MainDirectory(owner->GetGameConnection(), version);
    if (mainDirectory.empty()) return warn("Could not find the engine's Main Directory.");
    const wxString path = GameFile(mainDirectory, "caos.syntax");
    CAOSSyntax syntax;
    if (!LoadEngineSyntax(syntax, version, path)) return warn("Failed to load syntax from:\n" + path);

    owner->GetSyntax() = std::move(syntax);
    SyncGameSyntaxFiles(version, mainDirectory);
    owner->ApplyThemeToEditors();
    owner->GetReference().MergeSyntax(owner->GetSyntax());
    owner->ReloadReferenceWindow();
    UpdateTitleAndStatus();
}

bool AppController::SwitchGameVersion(GameVersion version) {
    if (!ConfirmGameChange(*owner, version)) return false;
    const wxBusyCursor busy;
    owner->EndConnection();
    if (owner->GetGameConnection().Connect(version))
        owner->GetAsyncExecutor().ConfigureForGame(owner->GetEngine());
    owner->SetGameVersion(version);
    return true;
}

// Turns everything that depends on the game to this one.
void AppController::UpdateForGameVersion(GameVersion version) {
    wxFrame& window = *owner->GetFrameWindow();
    UpdateTitleAndStatus();
    if (window.GetStatusBar()) window.SetStatusText(GameDisplayName(version), GameField);

    const bool isOtherGame = owner->GetClassifierNames().gameVersion != version;
    driver->Forget();
    owner->InvalidateScriptCaches();
    LoadGameData(version);
    LoadCatalogueNames(version);
    reference->OnGameDataLoaded(version);
    ScriptoriumPanel* scripts = owner->GetScriptoriumPanel();
    // Scripts of a file or a folder stay when the program connects to their game again.
    if (scripts && (isOtherGame || !owner->IsScriptoriumDetached()))
        scripts->ResetForGameChange(CurrentPreferences().scriptoriumAutoLoad);
    owner->ApplyThemeToEditors();
    UpdateInjectMenu(window.GetMenuBar(), version);
    if (wxToolBar* toolBar = window.GetToolBar()) {
        toolBar->ClearTools();
        BuildToolBar(toolBar, &window, version);
    }
    QueryEngineEdition();
    driver->AskForPauseState();
    for (int i = 0; i < owner->GetDocumentCount(); ++i)
        owner->GetDocument(i)->GameChanged();
}
