#include "frame/AppController.h"

void AppController::BuildToolBar(wxToolBar*, wxFrame*, GameVersion) {}

void InstallFrameAccelerators(wxFrame*) {}
