#pragma once

#include "window/IAppFrame.h"

// What the main window answers for windows that the program does not have yet: there are none, and nothing
// opens one. Whoever adds such a window moves its lines to AppFrameBase or to the two layouts.
class UnbuiltWindows : public IAppFrame {
public:
    // The controller's windows.
    void CreateWatchWindow(int, int, int, int) override {}

    // Watching files, and scripts fetched while the user goes on working.
    void OpenLiveScriptAsync(int, int, int, int, int) override {}

    // World-patch documents.
    PatchEditorPanel* NewPatchEditor(const wxString&) override { return nullptr; }
    PatchEditorPanel* GetActivePatchEditor() override { return nullptr; }
    void ClosePatchEditor(PatchEditorPanel*) override {}
    int GetPatchEditorCount() override { return 0; }
    PatchEditorPanel* GetPatchEditor(int) override { return nullptr; }
    PatchEditorPanel* FindPatchEditorByPath(const wxString&) override { return nullptr; }
    void ActivatePatchChild(PatchEditorPanel*) override {}

    // Scriptorium.
    void ScriptoriumFetchScript() override {}
    void ScriptoriumDeleteScript() override {}
    void ScriptoriumExpandBranch() override {}
    void ScriptoriumCollapseBranch() override {}
    void ScriptoriumWriteToFile() override {}
    void ScriptoriumLoadFromFile() override {}
    void ScriptoriumLoadBootstrapDir() override {}
    void ShowScriptInScriptorium(int, int, int, int) override {}
    bool IsScriptoriumDetached() override { return false; }
    bool IsScriptoriumBootstrapMode() override { return false; }
    bool IsScriptoriumShown() override { return false; }
    int GetScriptoriumSource() override { return 0; }
    void ToggleScriptorium() override {}
    ScriptoriumPanel* GetScriptoriumPanel() override { return nullptr; }
    ScriptoriumPanel* ShowScriptorium() override { return nullptr; }

    // Debug Monitor and Agent Inspector.
    void ShowDebugMonitor() override {}
    void ToggleDebugMonitor() override {}
    bool IsDebugMonitorShown() override { return false; }
    void ShowAgentInspector() override {}
    void ToggleAgentInspector() override {}
    bool IsAgentInspectorShown() override { return false; }
};
