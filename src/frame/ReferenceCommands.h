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

    // None stands for the game of the text that has the keyboard. An empty name leaves the reference as it
    // is.
    ReferenceFrame& ShowReferenceWindow(const std::string& command, GameVersion game = GameVersion::None);
    void ReloadReferenceWindow();
    void ShowDecodeTable(const DecodeTableRef& table, std::optional<int> value, GameVersion game);
    void SearchDecodeTables();
    void OpenBitfieldCalculator();
    void OpenAnimStringGenerator();
    void ShowAlphabeticalGuide();
    void ShowCategoricalGuide();
    void ShowAbout();

    // Of all windows. One that the user turns to another game stays there until the next call.
    void SetGame(GameVersion version);
    void OnGameDataLoaded(GameVersion version);  // anew
    void ApplyTheme(const ThemeColors& colours); // to the windows that are no PopupFrame

private:
    struct Guide;
    void ShowGuide(const Guide& guide);
    DecodeTablesFrame& OpenDecodeTables();
    GameVersion GameOfTypedText() const;
    void FollowTypedText();
    void TurnTo(GameVersion version);

    AppController& controller;
    IAppFrame& appFrame;
    GameVersion followedGame = GameVersion::None;
    wxWeakRef<ReferenceFrame> reference;
    wxWeakRef<DecodeTablesFrame> decodeTables;
    wxWeakRef<BitfieldCalculatorDialog> bitfieldCalculator;
    wxWeakRef<AnimStringDialog> animStringGenerator;
};
