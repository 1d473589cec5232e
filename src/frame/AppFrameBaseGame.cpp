#include "frame/AppFrameBase.h"
#include "frame/CurrentGame.h"

// What the current game answers for the window.

GameVersion AppFrameBase::GetGameVersion() {
    return game->GetVersion();
}

void AppFrameBase::SetGameVersion(GameVersion version) {
    game->SetGameVersion(version);
}

void AppFrameBase::ChooseGame(GameVersion version) {
    game->ChooseGame(version);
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

CAOSSyntax& AppFrameBase::GetSyntax() {
    return game->syntax;
}

ClassifierNames& AppFrameBase::GetClassifierNames() {
    return game->classifierNames;
}

CAOSReference& AppFrameBase::GetReference() {
    return game->reference;
}

ValueDecodeInfo& AppFrameBase::GetDecodeInfo() {
    return game->decodeInfo;
}

bool AppFrameBase::HasExtendedDebugSupport() {
    return game->HasExtendedDebugSupport();
}

bool AppFrameBase::IsOrvaneEdition() {
    return game->IsOrvaneEdition();
}
