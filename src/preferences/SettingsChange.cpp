/*
 * Compares two settings records and sums up the differences as flags for what has to be applied
 * again. One setting can raise several: a change of indentUseTabs sets both indentation and code.
 */
#include "preferences/SettingsChange.h"

#include "app/Preferences.h"

SettingsChange::SettingsChange(const Preferences& before, const Preferences& after, bool coloursWereReset) {
    // Takes any number of member pointers; the first unequal pair settles the answer.
    const auto differs = [&](auto... settings) { return ((before.*settings != after.*settings) || ...); };
    using P = Preferences;

    // Feeds both code and windowColours below, so a reset palette refreshes them even if the
    // records are equal.
    const bool colours = coloursWereReset || differs(&P::lightColourOverrides, &P::darkColourOverrides);
    theme = differs(&P::theme);
    indentation = differs(&P::indentUseTabs);
    code = indentation || colours ||
           differs(&P::fontName, &P::fontSize, &P::commandLineUseEditorFont, &P::commandLineFontName,
                   &P::commandLineFontSize, &P::tabWidth, &P::showTickBoundaries);
    windowColours = theme || colours;
    globalHotkey = differs(&P::globalHotkeyEnabled, &P::globalHotkey);
    shortcuts = differs(&P::shortcuts);
    layout = differs(&P::layoutMode);
}
