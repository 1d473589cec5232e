#pragma once

#include <optional>
#include <vector>

#include "GameVersion.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"

// All that decides which commands can be used.
struct CommandContext {
    GameVersion game = GameVersion::None;
    bool connected = false;

    DocumentKind document = DocumentKind::None;   // the active one
    GameVersion documentGame = GameVersion::None; // into which it is injected
    bool documentHasFile = false;
    bool documentIsOnDisk = false;  // also as a part of a file
    bool canSave = false;           // the document in front, which needn't be the active one
    bool textFieldFocused = false;  // a text control outside the script editors
    bool textFieldReadOnly = false; // that one

    ScriptoriumSource scriptoriumSource = ScriptoriumSource::Engine;
    bool scriptoriumShown = false;
    bool scriptoriumFocused = false;
    bool speciesSelected = false; // in the Scriptorium's tree
    bool scriptSelected = false;

    bool commandLineShown = false;
    bool popupCommandLineShown = false;
    bool debugMonitorShown = false;
    bool agentInspectorShown = false;
    bool legacyVariableCommentsShown = false;

    bool paused = false;
    bool driving = false;
    bool fastDrive = false;
    bool hasWatchWindows = false;
};

// How a menu item or tool looks; what is not set stays as it is.
struct CommandState {
    std::optional<bool> enabled;
    std::optional<bool> checked;
    const char* label = nullptr; // without its shortcut
};

// The commands whose state changes while the program runs.
const std::vector<int>& ChangingCommands();
CommandState GetCommandState(int id, const CommandContext& context);
