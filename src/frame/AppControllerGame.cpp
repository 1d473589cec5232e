#include "frame/AppController.h"

#include <utility>

#include <wx/frame.h>
#include <wx/toolbar.h>

#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "app/Utf8Text.h"
#include "frame/CurrentGame.h"
#include "frame/GameDriver.h"
#include "frame/ReferenceCommands.h"
#include "frame/ScriptSearchWindows.h"
#include "frame/ScriptoriumCommands.h"
#include "frame/WatchWindows.h"
#include "frame/WorldFollower.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"
#include "window/TurnToGame.h"

void AppController::RefreshConnection(bool hasJustAnswered) {
    const auto reloadScripts = [this] {
        if (ScriptoriumPanel* panel = owner->GetScriptoriumPanel()) panel->RefreshTree();
    };
    if (owner->IsScriptoriumDetached()) {
        reloadScripts();
        return scriptSearch->BootstrapScriptsChanged();
    }
    game.RefreshRunningEngines();
    GameConnection& connection = owner->GetGameConnection();
    const bool isAnswering = hasJustAnswered || connection.IsAnswering();
    if (isAnswering || connection.IsStuckWith(owner->GetGame())) {
        world->BeginAnew();
        if (!isAnswering) game.ReportSilence(connection.FailureReason());
        return reloadScripts();
    }
    // The engine is gone, and the user asks for one. Turning to it loads its scripts, unless the settings say
    // no.
    owner->EndConnection();
    if (!game.FindAnyGame() || !CurrentPreferences().scriptoriumAutoLoad) reloadScripts();
}

void AppController::FollowOtherWorld() {
    driver->AskForPauseState();
    GameScriptsChanged("The game has loaded another world");
    ScriptoriumPanel* panel = owner->GetScriptoriumPanel();
    if (panel && !owner->IsScriptoriumDetached()) panel->FollowOtherWorld();
}

void AppController::GameScriptsChanged(const wxString& reason) {
    scriptorium->ForgetClassifiers();
    watches->ScriptsChanged();
    // Otherwise the searches are for a file, too.
    if (!owner->IsScriptoriumDetached()) scriptSearch->GameScriptsChanged(reason);
}

void AppController::ReadScriptsAnew() {
    owner->ApplyThemeToEditors();
    owner->RefreshNavigation();
    owner->RefreshVariables();
    ShowGameInFront();
}

// Turns everything that depends on the game to this one.
void AppController::UpdateForGameVersion(GameVersion version) {
    const bool isOtherGame = owner->GetClassifierNames().gameVersion != version;
    driver->Forget();
    owner->InvalidateScriptCaches();
    game.LoadGameData();
    ScriptoriumPanel* scripts = owner->GetScriptoriumPanel();
    // Scripts of a file or a folder stay when the program connects to their game again.
    if (scripts && (isOtherGame || !owner->IsScriptoriumDetached()))
        scripts->ResetForGameChange(CurrentPreferences().scriptoriumAutoLoad);
    owner->ApplyThemeToEditors();
    MarkGame(owner->GetFrameWindow()->GetMenuBar(), version);
    game.QueryEngineEdition();
    driver->AskForPauseState();
    world->BeginAnew();
    watches->GameChanged();
    for (int i = 0; i < owner->GetDocumentCount(); ++i)
        owner->GetDocument(i)->GameChanged();
    owner->RefreshNavigation();
    owner->RefreshVariables();
    ShowGameInFront();
}

void AppController::ShowGameInFront() {
    const NamedGame game = GameInFront(*owner);
    const GameVersion inFront = game.version;
    if (std::exchange(gameInFront, game).version != inFront) reference->SetGame(inFront);

    wxFrame& window = *owner->GetFrameWindow();
    if (window.GetStatusBar()) window.SetStatusText(DecodeUtf8Text(NameOfGame(game)), GameField);
    UpdateInjectMenu(window.GetMenuBar(), inFront);
    // The user may want the document for the window's game, which is marked already, whatever runs later.
    const bool isSettled = game.IsSameAs(owner->GetGame()) && owner->GetGameConnection().IsOpen();
    MarkGame(window.GetMenuBar(), owner->GetGameVersion(), !isSettled);
    wxToolBar* toolBar = window.GetToolBar();
    const int tool = HasScriptKinds(inFront) ? CommandId::InjectInstall : CommandId::InjectScript;
    if (!toolBar || toolBar->FindById(tool)) return;
    toolBar->ClearTools();
    BuildToolBar(toolBar, &window, inFront);
}

// Also a document can turn to another game, as an agent whose type is changed.
void AppController::FollowGameInFront() {
    const NamedGame game = GameInFront(*owner);
    if (game.version != gameInFront.version || game.name != gameInFront.name) ShowGameInFront();
}
