#pragma once

#include "preferences/SettingsPage.h"

// Appearance, links and what belongs to no other page.
class GeneralPage : public SettingsPage {
public:
    GeneralPage(wxWindow* notebook, const Preferences& shown);

private:
    void AddScriptorium();
    void AddAppearance();
    void AddFileAssociations();
    void AddLinks();
};
