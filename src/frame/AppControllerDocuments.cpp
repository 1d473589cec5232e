#include "frame/AppController.h"

CaosEditorPanel* AppController::CreateCaosEditor(const wxString&, const wxString&, int, int, int, int, bool) {
    return nullptr;
}

void AppController::CloseAllDocuments() {}

void AppController::NewScript() {}

void AppController::OpenRecentFile(int) {}

void AppController::ClearRecentFiles() {}

void AppController::CloseDocument() {}
