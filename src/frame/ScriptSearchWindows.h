#pragma once

#include <wx/weakref.h>

#include "search/FindReferencesFrame.h"
#include "search/ScriptSearchFrame.h"

class AppController;

// The windows that search all scripts, one of each.
class ScriptSearchWindows {
public:
    ScriptSearchWindows(AppController& controller, IAppFrame& appFrame)
        : controller(controller), appFrame(appFrame) {}

    ScriptSearchFrame& ShowScriptSearch();
    FindReferencesFrame& ShowReferences(const SpeciesKey& classifier, FindReferencesTab tab);
    void AskForReferences(); // asks for the classifier first
    // The scripts may have changed.
    void CancelAndReset();
    void OfflineScriptsChanged();
    void GameScriptsChanged(const wxString& reason);

private:
    AppController& controller;
    IAppFrame& appFrame;
    wxWeakRef<ScriptSearchFrame> scriptSearch;
    wxWeakRef<FindReferencesFrame> findReferences;
};
