/*
 * Passes the window's questions about the game on to CurrentGame, which holds the connection, the
 * executor, the games of the documents and the data for each version. The few methods that do more
 * than forward settle which game is meant: that of the front document, the one the user chooses,
 * or the one for a new script.
 */
#include "connection/GameProcess.h"
#include "frame/AppFrameBase.h"
#include "frame/CurrentGame.h"
#include "window/IDocument.h"

// What the current game answers for the window.

NamedGame AppFrameBase::GetGame() {
    return game->GetGame();
}

NamedGame AppFrameBase::GetGameInFront() {
    const IDocument* document = GetFrontDocument();
    // A document in front counts only when it names a version; otherwise the current game answers.
    const NamedGame intended = document ? document->GetIntendedGame() : NamedGame();
    return intended.version == GameVersion::None ? GetGame() : intended;
}

void AppFrameBase::SetGame(const NamedGame& newGame) {
    game->SetGame(newGame);
}

void AppFrameBase::ChooseGame(GameVersion version) {
    // Choosing the version that is already current keeps the whole NamedGame as long as a copy of
    // it runs; otherwise the choice is made from the version alone. The check for a running copy
    // is reached only when the versions agree.
    const bool isThere = version == GetGameVersion() && IsAnyCopyRunning(GetGame());
    const NamedGame chosen = isThere ? GetGame() : NamedGame(version);
    // The documents hear of the choice before the game itself changes.
    game->documents.GameNamed(chosen);
    game->ChooseGame(chosen);
}

NamedGame AppFrameBase::GetGameForNewScripts() {
    // Else the title goes on naming a game that the script is not for.
    if (!IsAnyCopyRunning(GetGame())) game->connection.NoticeEnd();
    return game->documents.GetGameForNewScripts();
}

NamedGame AppFrameBase::GetGameForScripts(const NamedGame& given) {
    return game->documents.GetGameForScripts(given);
}

NamedGame AppFrameBase::GetGameForAgents(const NamedGame& named) {
    return game->documents.GetGameForAgents(named);
}

bool AppFrameBase::SettleGameOf(CaosEditorPanel& script) {
    return game->documents.SettleGameOf(script);
}

void AppFrameBase::OnGameVersionChanged(GameVersion version) {
    game->OnGameChanged(version);
}

void AppFrameBase::StartGameDetection() {
    game->StartDetection(game->GetGame());
}

void AppFrameBase::StopGameDetection() {
    game->StopDetection();
}

GameConnection& AppFrameBase::GetGameConnection() {
    return game->connection;
}

AsyncGameExecutor& AppFrameBase::GetAsyncExecutor() {
    return game->executor;
}

EngineRecord AppFrameBase::GetEngine() {
    return game->GetEngine();
}

bool AppFrameBase::EnsureConnected() {
    return game->EnsureConnected(false);
}

bool AppFrameBase::EnsureChosenGame() {
    return game->EnsureChosenGame("");
}

void AppFrameBase::EndConnection() {
    game->EndConnection();
}

void AppFrameBase::TakeEngine(const EngineRecord& met) {
    game->TakeEngine(met);
}

// This getter and the three after it draw on GetData, so answers asked for with the same version
// belong together.
CAOSSyntax& AppFrameBase::GetSyntax(GameVersion version) {
    return game->GetData(version).syntax;
}

ClassifierNames& AppFrameBase::GetClassifierNames(GameVersion version) {
    return game->GetData(version).classifierNames;
}

CAOSReference& AppFrameBase::GetReference(GameVersion version) {
    return game->GetData(version).reference;
}

ValueDecodeInfo& AppFrameBase::GetDecodeInfo(GameVersion version) {
    return game->GetData(version).decodeInfo;
}

bool AppFrameBase::HasExtendedDebugSupport() {
    return game->HasExtendedDebugSupport();
}

bool AppFrameBase::IsOrvaneEdition() {
    return game->IsOrvaneEdition();
}
