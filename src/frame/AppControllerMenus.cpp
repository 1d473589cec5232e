/*
 * Definitions of four menu updates with empty bodies: a call to them leaves the menu bar as it is.
 */
#include "frame/AppController.h"

void AppController::UpdateInjectMenu(wxMenuBar*, GameVersion) {}

void AppController::UpdateRecentFilesMenu(wxMenuBar*, const std::vector<wxString>&) {}

void AppController::UpdateConnectToMenu(wxMenuBar*, const std::vector<GameInstallation>&, int) {}

void AppController::UpdateWindowMenu(wxMenuBar*, IAppFrame&, int) {}
