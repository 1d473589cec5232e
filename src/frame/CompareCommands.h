#pragma once

#include <wx/weakref.h>

#include "compare/DiffFrame.h"

class AppController;

// Two texts side by side, in one window for all comparisons.
class CompareCommands {
public:
    CompareCommands(AppController& controller, IAppFrame& appFrame)
        : controller(controller), appFrame(appFrame) {}

    void ShowTexts(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                   const wxString& rightTitle, GameVersion game = GameVersion::None);
    void CompareFiles();
    // These compare the script in the active editor.
    void CompareWithFile();
    void CompareWithSaved();

private:
    AppController& controller;
    IAppFrame& appFrame;
    wxWeakRef<DiffFrame> window;
};
