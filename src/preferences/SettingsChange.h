#pragma once

class Preferences;

// What has to be applied again after the user has changed settings. All others are read when they are needed,
// but for the watching of files, which is always applied.
struct SettingsChange {
    // Two records cannot tell that the colours of a palette without any of the user's own were reset.
    SettingsChange(const Preferences& before, const Preferences& after, bool coloursWereReset);

    bool theme;
    bool code; // how code views and output look
    bool windowColours;
    bool globalHotkey;
    bool shortcuts;
    bool indentation; // of the open scripts
    bool layout;
};
