#pragma once

#include "preferences/SettingsPage.h"

// How scripts look and what the editor does by itself.
class EditorPage : public SettingsPage {
public:
    EditorPage(wxWindow* notebook, const Preferences& shown);

private:
    void AddFont();
    void AddEditing();
    void AddNotifications();
};
