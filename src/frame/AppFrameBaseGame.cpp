#include "frame/AppFrameBase.h"
#include "frame/CurrentGame.h"
#include "window/TurnToGame.h"

// What the current game answers for the window.

GameVersion AppFrameBase::GetGameVersion() {
    return game->GetVersion();
}

GameVersion AppFrameBase::GetGameInFront() {
    const IDocument* document = GetFrontDocument();
    return document ? GameOf(*this, *document) : GetGameVersion();
}

void AppFrameBase::SetGameVersion(GameVersion version) {
    game->SetGameVersion(version);
}

void AppFrameBase::ChooseGame(GameVersion version) {
    game->ChooseGame(version);
}

GameVersion AppFrameBase::GetGameForNewScripts() {
    return game->GetGameForNewScripts();
}

void AppFrameBase::RememberGame(GameVersion version) {
    game->RememberGame(version);
}

GameVersion AppFrameBase::GetGameForAgents(GameVersion named) {
    return game->GetGameForAgents(named);
}

void AppFrameBase::OnGameVersionChanged(GameVersion version) {
    game->OnGameVersionChanged(version);
}

void AppFrameBase::StartGameDetection() {
    game->StartDetection(game->GetVersion());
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
