#pragma once

#include <wx/panel.h>

class ThemeColors;

// The content of a window beside the documents, and what the main window tells it.
class ToolPanel : public wxPanel {
public:
    explicit ToolPanel(wxWindow* parent)
        : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxNO_BORDER) {}

    virtual void ApplyTheme(const ThemeColors& colours) = 0;
    virtual void SetFontSize(int /*zoom*/) {} // the font of the settings at this zoom
    // The settings have changed, its colours apart.
    virtual void ApplyPreferences();

    // Called as often as the main window likes; the panel hears of changes only.
    void SetShown(bool shown);

protected:
    // The user can see the window from now on, or no longer, whatever showed or hid it.
    virtual void OnShown(bool /*shown*/) {}

private:
    bool isShown = false;
};
