#include "app/Fail.h"
#include "frame/AppController.h"

// The Scriptorium's part in saving and reloading scripts. There is none that shows a bootstrap folder.

bool AppController::SaveScriptToScriptorium(CaosEditorPanel&, wxString& error) {
    return Fail(error, "The Scriptorium isn't available.");
}

bool AppController::SaveBootstrapScript(CaosEditorPanel&) {
    return false;
}

bool AppController::ReloadScriptFromScriptorium(CaosEditorPanel&, wxString& error) {
    return Fail(error, "Cannot reload: scriptorium panel unavailable.");
}
