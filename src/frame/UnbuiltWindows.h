#pragma once

#include "window/IAppFrame.h"

// What the main window answers for windows that the program does not have yet: there are none, and nothing
// opens one. Whoever adds such a window moves its lines to AppFrameBase or to the two layouts.
class UnbuiltWindows : public IAppFrame {
public:
    // World-patch documents.
    PatchEditorPanel* NewPatchEditor(const wxString&) override { return nullptr; }
    PatchEditorPanel* GetActivePatchEditor() override { return nullptr; }
    void ClosePatchEditor(PatchEditorPanel*) override {}
    int GetPatchEditorCount() override { return 0; }
    PatchEditorPanel* GetPatchEditor(int) override { return nullptr; }
    PatchEditorPanel* FindPatchEditorByPath(const wxString&) override { return nullptr; }
    void ActivatePatchChild(PatchEditorPanel*) override {}
};
