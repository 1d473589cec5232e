/*
 * Passes the saving and reloading of scriptorium scripts on to free functions, together with the
 * owner frame, and hands back their results unchanged.
 */
#include "frame/AppController.h"
#include "frame/ScriptoriumSaving.h"

bool AppController::SaveScriptToScriptorium(CaosEditorPanel& editor, wxString& error) {
    return SaveBootstrapChanges(*owner, editor, error);
}

bool AppController::SaveBootstrapScript(CaosEditorPanel& editor) {
    return SaveNewBootstrapScript(*owner, editor);
}

bool AppController::ReloadScriptFromScriptorium(CaosEditorPanel& editor, wxString& error) {
    return ReloadFromScriptorium(*owner, editor, error);
}
