#pragma once

#include <map>
#include <string>
#include <vector>

#include <wx/colour.h>
#include <wx/settings.h>
#include <wx/string.h>

struct ThemeColorKey;

// The colours of all themed windows. The light palette leaves the panel and list colours unset: a window then
// keeps the platform's own.
class ThemeColors {
public:
    // 0 light, 1 dark, 2 as the desktop is.
    explicit ThemeColors(int theme);

    // 1 for dark; any other value means light.
    static int ResolveTheme(int theme);
    // The colours that the user can choose, in the order in which they are offered.
    static const std::vector<ThemeColorKey>& Keys();
    void ApplyOverrides(const std::map<wxString, wxColour>& overrides);

    wxColour editorBackground;
    wxColour editorForeground;
    wxColour editorCaret;
    wxColour editorSelectionBg;
    wxColour editorLineNumberFg;
    wxColour editorLineNumberBg;
    wxColour editorFlashLine;
    wxColour editorTickBoundary;
    wxColour syntaxCommand;
    wxColour syntaxFlow;
    wxColour syntaxKeyword;
    wxColour syntaxPrefix;
    wxColour syntaxNumber;
    wxColour syntaxString;
    wxColour syntaxComment;
    wxColour syntaxUnknown;
    wxColour syntaxC2P;
    wxColour errorIndicator;
    wxColour wordHighlight;
    wxColour blockMatchHighlight;
    wxColour commandLineBackground;
    wxColour commandLineResult;
    wxColour commandLineInput;
    wxColour commandLineExpansion;
    wxColour commandLineError;
    wxColour commandLineInfo;
    wxColour commandLineBuiltin;
    wxColour commandLineSnippet;
    wxColour commandLineSubstitution;
    wxColour commandLineArgument;
    wxColour popupBackground;
    wxColour popupForeground;
    wxColour popupAccent;
    wxColour panelBackground; // frames, panels, dialogs
    wxColour panelForeground;
    wxColour listBackground; // trees, lists, read-only text views
    wxColour listForeground;
    wxColour diffAddedBg;
    wxColour diffDeletedBg;
    wxColour diffModifiedBg;
    wxColour diffPaddingBg;
    wxColour diffInlineAdded;
    wxColour diffInlineDeleted;
};

struct ThemeColorKey {
    const char* key; // names the user's colour in the settings file
    const char* label;
    const char* group;
    wxColour ThemeColors::*member;
};

// The colour, or the platform's own where the palette leaves it unset.
wxColour ColourOr(const wxColour& colour, wxSystemColour platformColour);

// "#RRGGBB".
std::string HtmlColour(const wxColour& colour);

// So much of the colour over the background: 1 is the colour itself, 0 the background.
wxColour BlendColour(const wxColour& colour, const wxColour& background, double share);

class Preferences;

// The palette of the settings: theme resolved, the user's colours applied.
ThemeColors MakeThemeColors(const Preferences& preferences);
ThemeColors CurrentThemeColors();
