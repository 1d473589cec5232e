#include <wx/menu.h>

#include "frame/AppController.h"

wxMenuBar* AppController::BuildMenuBar(bool, GameVersion) {
    return new wxMenuBar;
}

wxMenu* AppController::BuildInjectMenu(GameVersion) {
    return new wxMenu;
}
