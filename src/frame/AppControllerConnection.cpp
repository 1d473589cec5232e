#include "frame/AppController.h"

bool AppController::EnsureConnected(bool) {
    return false;
}

void AppController::RefreshConnection() {}

void AppController::QueryEngineEdition() {}

void AppController::RefreshRunningEngines() {}

void AppController::SelectEngine(int) {}
