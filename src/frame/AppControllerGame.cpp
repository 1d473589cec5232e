#include "frame/AppController.h"

void AppController::LoadGameData(GameVersion) {}

void AppController::SyncGameSyntaxFiles(GameVersion, const std::string&) {}

void AppController::LoadCatalogueNames(GameVersion) {}

void AppController::SwitchGameVersion(GameVersion) {}

void AppController::UpdateForGameVersion(GameVersion) {}

void AppController::UpdateTitleAndStatus() {}

void AppController::RefreshSyntax() {}
