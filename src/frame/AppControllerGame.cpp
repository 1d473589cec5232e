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

void AppController::RefreshConnection(bool hasJustAnswered) {
    const auto reloadScripts = [this] {
        if (ScriptoriumPanel* panel = frame->GetScriptoriumPanel()) panel->RefreshTree();
    };
    if (frame->IsScriptoriumDetached()) {
        reloadScripts();
        return scriptSearch->OfflineScriptsChanged();
    }
    game.RefreshRunningEngines();
    GameConnection& connection = frame->GetGameConnection();
    const bool isAnswering = hasJustAnswered || connection.IsAnswering();
    if (isAnswering || connection.IsStuckWith(frame->GetGame())) {
        world->BeginAnew();
        if (!isAnswering) game.ReportSilence(connection.FailureReason());
        return reloadScripts();
    }
    // The engine is gone, and the user asks for one. Turning to it loads its scripts, unless the settings say
    // no.
    frame->EndConnection();
    if (!game.FindAnyGame() || !CurrentPreferences().scriptoriumAutoLoad) reloadScripts();
}

void AppController::FollowOtherWorld() {
    driver->FollowOtherWorld();
    GameScriptsChanged("The game has loaded another world");
    ScriptoriumPanel* panel = frame->GetScriptoriumPanel();
    if (panel && !frame->IsScriptoriumDetached()) panel->FollowOtherWorld();
}

void AppController::GameScriptsChanged(const wxString& reason) {
    scriptorium->ForgetClassifiers();
    watches->ScriptsChanged();
    // Otherwise the searches are for a file, too.
    if (!frame->IsScriptoriumDetached()) scriptSearch->GameScriptsChanged(reason);
}

void AppController::ReadScriptsAnew() {
    frame->ApplyThemeToEditors();
    frame->RefreshNavigation();
    frame->RefreshVariables();
    ShowGameInFront();
}

// Turns everything that depends on the game to this one.
void AppController::UpdateForGameVersion(GameVersion version) {
    const bool isOtherGame = frame->GetClassifierNames().gameVersion != version;
    driver->Forget();
    frame->InvalidateScriptCaches();
    game.LoadGameData();
    ScriptoriumPanel* scripts = frame->GetScriptoriumPanel();
    // Scripts of a file or a folder stay when the program connects to their game again.
    if (scripts && (isOtherGame || !frame->IsScriptoriumDetached()))
        scripts->ResetForGameChange(CurrentPreferences().scriptoriumAutoLoad);
    frame->ApplyThemeToEditors();
    MarkGame(frame->GetFrameWindow()->GetMenuBar(), version);
    game.QueryEngineEdition();
    driver->AskForPauseState();
    world->BeginAnew();
    watches->GameChanged();
    for (int i = 0; i < frame->GetDocumentCount(); ++i)
        frame->GetDocument(i)->GameChanged();
    frame->RefreshNavigation();
    frame->RefreshVariables();
    ShowGameInFront();
}

void AppController::ShowGameInFront() {
    const NamedGame inFront = frame->GetGameInFront();
    if (std::exchange(gameInFront, inFront).version != inFront.version) reference->SetGame(inFront.version);

    wxFrame& window = *frame->GetFrameWindow();
    if (window.GetStatusBar()) window.SetStatusText(DecodeUtf8Text(NameOfGame(inFront)), GameField);
    UpdateInjectMenu(window.GetMenuBar(), inFront.version);
    // The user may want the document for the window's game, which is marked already, whatever runs later.
    const bool isSettled = inFront.IsSameAs(frame->GetGame()) && frame->GetGameConnection().IsOpen();
    MarkGame(window.GetMenuBar(), frame->GetGameVersion(), !isSettled);
    wxToolBar* toolBar = window.GetToolBar();
    const int tool = HasScriptKinds(inFront.version) ? CommandId::InjectInstall : CommandId::InjectScript;
    if (!toolBar || toolBar->FindById(tool)) return;
    toolBar->ClearTools();
    BuildToolBar(toolBar, &window, inFront.version);
}

// Also a document can turn to another game, as an agent whose type is changed.
void AppController::FollowGameInFront() {
    const NamedGame inFront = frame->GetGameInFront();
    if (inFront.version != gameInFront.version || inFront.name != gameInFront.name) ShowGameInFront();
}
