#pragma once

#include "preferences/GlobalHotkey.h"

class AppController;
class IAppFrame;
struct SettingsChange;

// The preferences dialog, and what changes with the settings at once.
class PreferencesCommands {
public:
    PreferencesCommands(IAppFrame& frame, AppController& controller) : frame(frame), controller(controller) {}

    void ShowPreferences();

    // These follow the settings.
    void ApplyFileWatching();
    // A failure is told in a message box, or only in the Error Output.
    void ApplyGlobalHotkey(bool interactive);

private:
    void Apply(const SettingsChange& change);
    void ApplyShortcuts();

    IAppFrame& frame;
    AppController& controller;
    GlobalHotkey globalHotkey;
};
