#include "frame/AppController.h"

void AppController::SaveDocumentAs() {}

bool AppController::SaveScriptToScriptorium(CaosEditorPanel&, wxString&) {
    return false;
}

bool AppController::SaveBootstrapScript(CaosEditorPanel&) {
    return false;
}

void AppController::SaveDocument() {}

void AppController::SaveAllDocuments() {}
