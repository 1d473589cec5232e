#pragma once

#include "preferences/SettingsPage.h"

// Where the program keeps the user's files; there is nothing to set.
class PathsPage : public SettingsPage {
public:
    PathsPage(wxWindow* notebook, const Preferences& shown);

private:
    void AddPath(wxSizer* group, const wxString& label, const wxString& path, const wxString& folder);
};
