#include "frame/AppController.h"

void AppController::ReloadCaosEditor(CaosEditorPanel*, bool) {}

void AppController::ReloadDocument() {}
