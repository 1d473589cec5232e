#include "frame/AppController.h"

int AppController::CheckSyntax() {
    return 0;
}

void AppController::RunSyntaxCheck() {}

void AppController::InjectScripts(bool, bool, bool) {}

void AppController::GenerateRemovalScript() {}

void AppController::ShowToast(const wxString&) {}

void AppController::InjectScript() {}
