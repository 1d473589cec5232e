#pragma once

#include <optional>
#include <string>

#include <wx/weakref.h>

#include "reference/AnimStringDialog.h"
#include "reference/BitfieldCalculatorDialog.h"
#include "reference/DecodeTablesFrame.h"
#include "reference/ReferenceFrame.h"

class AppController;

// The windows that explain the language and help to write its numbers, the guides and the About box.
class ReferenceCommands {
public:
    ReferenceCommands(AppController& controller, IAppFrame& appFrame)
        : controller(controller), appFrame(appFrame) {}

    // None stands for the window's game. An empty name leaves the reference as it is.
    ReferenceFrame& ShowReferenceWindow(const std::string& command, GameVersion game = GameVersion::None);
    void ReloadReferenceWindow();
    void ShowDecodeTable(const DecodeTableRef& table, std::optional<int> value, GameVersion game);
    void SearchDecodeTables();
    void OpenBitfieldCalculator();
    void OpenAnimStringGenerator();
    void ShowAlphabeticalGuide();
    void ShowCategoricalGuide();
    void ShowAbout();

    // The game's data was read anew, perhaps that of another game.
    void OnGameDataLoaded(GameVersion version);
    void ApplyTheme(const ThemeColors& colours); // to the windows that are no PopupFrame

private:
    struct Guide;
    void ShowGuide(const Guide& guide);
    DecodeTablesFrame& OpenDecodeTables();

    AppController& controller;
    IAppFrame& appFrame;
    GameVersion programGame = GameVersion::None;
    wxWeakRef<ReferenceFrame> reference;
    wxWeakRef<DecodeTablesFrame> decodeTables;
    wxWeakRef<BitfieldCalculatorDialog> bitfieldCalculator;
    wxWeakRef<AnimStringDialog> animStringGenerator;
};
