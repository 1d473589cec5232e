#include "frame/AppController.h"

void AppController::OpenFileByExtension(const wxString&) {}

void AppController::ChooseFilesToOpen() {}
