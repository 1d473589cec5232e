#pragma once

#include <array>
#include <map>

#include <wx/panel.h>

#include "app/ThemeColors.h"

class wxColourPickerCtrl;
class wxRadioButton;
class wxSizer;

// The colours of both palettes, of which the user can replace any.
class ColorsPage : public wxPanel {
public:
    ColorsPage(wxWindow* notebook, const Preferences& shown);
    void StoreInto(Preferences& preferences) const;
    bool WasReset() const { return palettes[0].wasReset || palettes[1].wasReset; }

private:
    using Overrides = std::map<wxString, wxColour>;
    struct Palette {
        Overrides overrides;
        bool wasReset = false;
    };

    void AddThemeChoice();
    void AddPickers();
    Overrides PickedOverrides() const; // those of the shown palette
    void LoadColorPickers();
    void ShowPalette(std::size_t palette);
    void ResetColors();

    std::array<Palette, 2> palettes; // light, dark
    std::size_t shownPalette;
    std::map<wxString, wxColourPickerCtrl*> colorPickers; // by colour key
};
