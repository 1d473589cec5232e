#pragma once

#include <functional>
#include <vector>

#include <wx/dialog.h>

class ColorsPage;
class Preferences;
class wxNotebook;

// Sent to the application when the user wants to start again without any settings.
wxDECLARE_EVENT(EVT_RESTART_WITH_DEFAULTS, wxCommandEvent);

// Shows all settings. It changes none: who runs it has them stored after wxID_OK.
class PreferencesDialog : public wxDialog {
public:
    // The preview gets each opacity of the popup command line, in percent, that the user tries.
    PreferencesDialog(wxWindow* parent, const Preferences& shown, std::function<void(int)> previewOpacity);

    void StoreInto(Preferences& preferences) const;
    bool ColoursWereReset() const;

private:
    void AddPages(wxNotebook& notebook, const Preferences& shown, std::function<void(int)> previewOpacity);
    wxSizer* MakeButtons();
    void ResetToDefaults();

    std::vector<std::function<void(Preferences&)>> stores; // one for each page
    ColorsPage* colours = nullptr;
};
