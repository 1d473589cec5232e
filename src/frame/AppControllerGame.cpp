#include "frame/AppController.h"

#include <wx/frame.h>
#include <wx/toolbar.h>
#include <wx/utils.h>

#include "app/Preferences.h"
#include "app/ProductInfo.h"
#include "app/Utf8Text.h"
#include "cobeditor/GameChangeQuestion.h"
#include "frame/CommandLineWindows.h"
#include "frame/CurrentGame.h"
#include "frame/GameDriver.h"
#include "frame/ReferenceCommands.h"
#include "frame/WatchWindows.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"

wxString AppController::ConnectedGameName() {
    const std::string name = owner->GetGameConnection().GameDisplayName();
    return DecodeUtf8Text(name);
}

// The one writer of title and connection field: both name the game that answers, or tell that none does.
void AppController::UpdateTitleAndStatus() {
    const bool isConnected = owner->GetGameConnection().HasAnswered();
    const wxString game =
        isConnected ? ConnectedGameName() : wxString(GameDisplayName(owner->GetGameVersion()));
    owner->GetFrameWindow()->SetTitle(wxString(ProductInfo::title) + " - " + game);
    if (isConnected)
        owner->SetConnectionStatus("Connected: " + game);
    else
        owner->SetConnectionStatus(SelectedGameInstallation() && !SelectedCopyIsRunning()
                                       ? "Disconnected: selected game is not running"
                                       : "Disconnected");
}

void AppController::RefreshConnection(bool hasJustAnswered) {
    owner->InvalidateScriptCaches();
    const auto reloadScripts = [this] {
        if (ScriptoriumPanel* panel = owner->GetScriptoriumPanel()) panel->RefreshTree();
    };
    if (owner->IsScriptoriumDetached()) return reloadScripts();
    GameConnection& connection = owner->GetGameConnection();
    const bool isAnswering = hasJustAnswered || connection.IsAnswering();
    if (isAnswering || connection.IsStuckWith(owner->GetGameVersion())) {
        if (!isAnswering) game.ReportSilence(connection.FailureReason());
        UpdateTitleAndStatus();
        return reloadScripts();
    }
    // The engine is gone, and the user asks for one. Turning to it loads its scripts, unless the settings say
    // no.
    owner->EndConnection();
    const bool isConnected = game.Connect();
    if (!isConnected) game.ReportSilence(connection.FailureReason());
    if (!isConnected || !CurrentPreferences().scriptoriumAutoLoad) reloadScripts();
}

bool AppController::SwitchGameVersion(GameVersion version) {
    if (!ConfirmGameChange(*owner, version)) return false;
    const wxBusyCursor busy;
    owner->EndConnection();
    if (owner->GetGameConnection().Connect(EngineRecord{version}))
        owner->GetAsyncExecutor().ConfigureForGame(owner->GetEngine());
    owner->SetGameVersion(version);
    return true;
}

void AppController::LoadGameData(GameVersion version) {
    game.LoadGameData();
    commandLine->OnGameDataLoaded(version);
    game.LoadCatalogueNames();
    reference->OnGameDataLoaded(version);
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
    ScriptoriumPanel* scripts = owner->GetScriptoriumPanel();
    // Scripts of a file or a folder stay when the program connects to their game again.
    if (scripts && (isOtherGame || !owner->IsScriptoriumDetached()))
        scripts->ResetForGameChange(CurrentPreferences().scriptoriumAutoLoad);
    owner->ApplyThemeToEditors();
    MarkGame(window.GetMenuBar(), version);
    game.QueryEngineEdition();
    driver->AskForPauseState();
    watches->GameChanged();
    for (int i = 0; i < owner->GetDocumentCount(); ++i)
        owner->GetDocument(i)->GameChanged();
    owner->RefreshNavigation();
    owner->RefreshVariables();
    UpdateInjectCommands();
}
