/*
 * Builds colour palettes from one table, which ties each colour to its two defaults and, where the
 * user may choose it, to its settings key and label. `MakeThemeColors` resolves the theme, lets
 * the constructor fill in the defaults and then lays the user's colours for that theme over them.
 * The list of colours on offer comes from the same table, so defaults and choices cannot drift
 * apart.
 */
#include "app/ThemeColors.h"

#include "app/Preferences.h"
#include "platform/Appearance.h"

namespace {

// One colour of the palette. A colour member without a row would stay unset in both themes, so a
// new member needs a row as well.
struct Row {
    // A pointer to the member, through which loops can set any colour of a given palette.
    wxColour ThemeColors::*member;
    const char* key; // null: not for the user to choose
    const char* label;
    const char* group;
    // Set in every row, so the dark palette has no unset colours.
    const char* dark;
    const char* light; // null: the platform's own colour
};

using T = ThemeColors;
constexpr const char* editor = "Editor";
constexpr const char* syntax = "Syntax Highlighting";
constexpr const char* indicators = "Indicators";
constexpr const char* commandLine = "Command Line";
constexpr const char* diff = "Diff Viewer";

// clang-format off
const Row rows[] = {
    {&T::editorBackground, "editorBackground", "Background", editor, "#1E1E1E", "#FFFFFF"},
    {&T::editorForeground, "editorForeground", "Text", editor, "#D4D4D4", "#000000"},
    {&T::editorCaret, "editorCaret", "Caret", editor, "#FFFFFF", "#000000"},
    {&T::editorSelectionBg, "editorSelectionBg", "Selection Background", editor, "#264F78", "#C8C8FF"},
    {&T::editorLineNumberFg, "editorLineNumberFg", "Line Number Text", editor, "#858585", "#2B91AF"},
    {&T::editorLineNumberBg, "editorLineNumberBg", "Line Number Background", editor, "#1E1E1E", "#FFFFFF"},
    {&T::editorFlashLine, "editorFlashLine", "Flash Line", editor, "#505028", "#FFFFB4"},
    {&T::editorTickBoundary, "editorTickBoundary", "Tick Boundary", editor, "#3C5A8C", "#8CAAD2"},
    {&T::syntaxCommand, "syntaxCommand", "Commands", syntax, "#569CD6", "#0000FF"},
    {&T::syntaxFlow, "syntaxFlow", "Flow Control", syntax, "#C586C0", "#C800C8"},
    {&T::syntaxKeyword, "syntaxKeyword", "Keywords", syntax, "#C586C0", "#C800C8"},
    {&T::syntaxPrefix, "syntaxPrefix", "Prefix", syntax, "#569CD6", "#0000FF"},
    {&T::syntaxNumber, "syntaxNumber", "Numbers", syntax, "#B5CEA8", "#804040"},
    {&T::syntaxString, "syntaxString", "Strings", syntax, "#CE9178", "#804040"},
    {&T::syntaxComment, "syntaxComment", "Comments", syntax, "#6A9955", "#008000"},
    {&T::syntaxUnknown, "syntaxUnknown", "Unknown Tokens", syntax, "#F44747", "#FF0000"},
    {&T::syntaxC2P, "syntaxC2P", "CAOS2PRAY Directives", syntax, "#4EC9B0", "#008080"},
    {&T::errorIndicator, "errorIndicator", "Error Indicator", indicators, "#FF5050", "#FF0000"},
    {&T::wordHighlight, "wordHighlight", "Word Highlight", indicators, "#787828", "#B4B400"},
    {&T::blockMatchHighlight, "blockMatchHighlight", "Block Match Highlight", indicators, "#325078", "#B4D7FF"},
    {&T::commandLineBackground, "commandLineBackground", "Background", commandLine, "#1E1E1E", nullptr},
    {&T::commandLineResult, "commandLineResult", "Output", commandLine, "#D4D4D4", nullptr},
    {&T::commandLineInput, "commandLineInput", "Echoed Input", commandLine, "#569CD6", "#0000FF"},
    {&T::commandLineExpansion, "commandLineExpansion", "Expansions", commandLine, "#6A9955", "#008000"},
    {&T::commandLineError, "commandLineError", "Errors", commandLine, "#FF5050", "#FF0000"},
    {&T::commandLineInfo, "commandLineInfo", "Notices", commandLine, "#C586C0", "#C800C8"},
    {&T::commandLineBuiltin, "commandLineBuiltin", "Built-in Commands", commandLine, "#DCDCAA", "#966E00"},
    {&T::commandLineSnippet, "commandLineSnippet", "Snippets", commandLine, "#4EC9B0", "#008080"},
    {&T::commandLineSubstitution, "commandLineSubstitution", "Substitutions", commandLine, "#FFAA3C", "#D75F00"},
    {&T::commandLineArgument, "commandLineArgument", "Snippet Arguments", commandLine, "#8C8C8C", "#808080"},
    {&T::popupBackground, nullptr, nullptr, nullptr, "#2D2D2D", "#F2F2F2"},
    {&T::popupForeground, nullptr, nullptr, nullptr, "#D4D4D4", "#1E1E1E"},
    {&T::popupAccent, nullptr, nullptr, nullptr, "#DCB432", "#A07800"},
    {&T::panelBackground, nullptr, nullptr, nullptr, "#252526", nullptr},
    {&T::panelForeground, nullptr, nullptr, nullptr, "#CCCCCC", nullptr},
    {&T::listBackground, nullptr, nullptr, nullptr, "#1E1E1E", nullptr},
    {&T::listForeground, nullptr, nullptr, nullptr, "#D4D4D4", nullptr},
    {&T::diffAddedBg, "diffAddedBg", "Added Background", diff, "#003C1E", "#DCFFDC"},
    {&T::diffDeletedBg, "diffDeletedBg", "Deleted Background", diff, "#46000A", "#FFDCDC"},
    {&T::diffModifiedBg, "diffModifiedBg", "Modified Background", diff, "#002846", "#DCEBFF"},
    {&T::diffPaddingBg, "diffPaddingBg", "Padding Background", diff, "#282828", "#EBEBEB"},
    {&T::diffInlineAdded, "diffInlineAdded", "Inline Added", diff, "#50C878", "#00A050"},
    {&T::diffInlineDeleted, "diffInlineDeleted", "Inline Deleted", diff, "#DC5050", "#C80000"},
};
// clang-format on

std::vector<ThemeColorKey> MakeKeys() {
    // Keeps the order of the table, so moving a row also moves the colour in what the user is
    // offered. Rows without a key, such as the popup colours, are left out.
    std::vector<ThemeColorKey> keys;
    for (const Row& row : rows)
        if (row.key) keys.push_back({row.key, row.label, row.group, row.member});
    return keys;
}

} // namespace

ThemeColors::ThemeColors(int theme) {
    // Resolves the theme itself, so that 2 works here too; a value that is already 0 or 1 passes
    // through unchanged.
    const bool dark = ResolveTheme(theme) == 1;
    // A null light value leaves the member a default wxColour, whose `IsOk` is false. `ColourOr`
    // relies on that to fall back to the platform's colour.
    for (const Row& row : rows)
        if (const char* value = dark ? row.dark : row.light) this->*row.member = wxColour(value);
    if (dark) return;
    // The preferences show this palette in a dark program, too, whose own colours are no light ones.
    const bool isLightProgram = !wxSystemSettings::GetAppearance().IsDark();
    // These two have no light value in the table but must not stay unset: the user can choose
    // them. They are set before `ApplyOverrides` can run, so a chosen colour still wins.
    commandLineBackground = isLightProgram ? wxSystemSettings::GetColour(wxSYS_COLOUR_WINDOW) : *wxWHITE;
    commandLineResult = isLightProgram ? wxSystemSettings::GetColour(wxSYS_COLOUR_WINDOWTEXT) : *wxBLACK;
}

int ThemeColors::ResolveTheme(int theme) {
    // Only 2 asks the desktop, and it does so at each call, so a palette that was made earlier
    // does not follow when the desktop switches.
    if (theme != 2) return theme;
    return SystemUsesDarkTheme() ? 1 : 0;
}

const std::vector<ThemeColorKey>& ThemeColors::Keys() {
    // Made at the first call and kept to the end of the program, so references to the list and its
    // entries stay valid.
    static const std::vector<ThemeColorKey> keys = MakeKeys();
    return keys;
}

// Goes through the known keys instead of the given map, so an entry with an unknown name has no
// effect, and colours without a key cannot be overridden.
void ThemeColors::ApplyOverrides(const std::map<wxString, wxColour>& overrides) {
    if (overrides.empty()) return;
    for (const ThemeColorKey& key : Keys()) {
        const auto found = overrides.find(key.key);
        // A colour that is not valid leaves the default in place, so a bad setting cannot unset a
        // member.
        if (found != overrides.end() && found->second.IsOk()) this->*key.member = found->second;
    }
}

wxColour ColourOr(const wxColour& colour, wxSystemColour platformColour) {
    return colour.IsOk() ? colour : wxSystemSettings::GetColour(platformColour);
}

std::string HtmlColour(const wxColour& colour) {
    return colour.GetAsString(wxC2S_HTML_SYNTAX).utf8_string();
}

// Each channel moves from the background towards the colour, and fractions are cut off: from 30 to
// 212 with a share of 0.25 gives 75.5, stored as 75. The share must lie between 0 and 1, or a
// channel could leave the range of a byte. The alpha values of both colours are ignored.
wxColour BlendColour(const wxColour& colour, const wxColour& background, double share) {
    const auto blend = [share](int from, int to) {
        return static_cast<unsigned char>(from + share * (to - from));
    };
    return {blend(background.Red(), colour.Red()), blend(background.Green(), colour.Green()),
            blend(background.Blue(), colour.Blue())};
}

ThemeColors MakeThemeColors(const Preferences& preferences) {
    // Resolved once for both steps below. If each asked the desktop itself, a switch in between
    // could lay the user's dark colours over the light palette.
    const int theme = ThemeColors::ResolveTheme(preferences.theme);
    ThemeColors colors(theme);
    // Only 1 picks the dark overrides, the same test as in the constructor, so any other value
    // gets light defaults with light overrides.
    colors.ApplyOverrides(theme == 1 ? preferences.darkColourOverrides : preferences.lightColourOverrides);
    return colors;
}

// Builds a new palette at each call; a caller that keeps the result has to ask again after the
// preferences change.
ThemeColors CurrentThemeColors() {
    return MakeThemeColors(CurrentPreferences());
}
