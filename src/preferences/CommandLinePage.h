#pragma once

#include "preferences/SettingsPage.h"

class wxButton;
class wxStaticText;

// The command line, its popup and the key that opens the popup from everywhere.
class CommandLinePage : public SettingsPage {
public:
    // The preview gets each opacity, in percent, that the user tries.
    CommandLinePage(wxWindow* notebook, const Preferences& shown, std::function<void(int)> previewOpacity);

private:
    void AddFont();
    void AddRunning();
    void AddPopup(std::function<void(int)> previewOpacity);
    void AddOpacity(wxSizer* group, std::function<void(int)> previewOpacity);
    void AddGlobalHotkey();
    void ChangeGlobalHotkey();
    void UpdateGlobalHotkeyControls();

    wxString globalHotkeyText;
    wxCheckBox* globalHotkeyEnabledCheck = nullptr;
    wxStaticText* globalHotkeyLabel = nullptr;
    wxButton* changeGlobalHotkeyButton = nullptr;
};
