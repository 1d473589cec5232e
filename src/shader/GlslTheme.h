#pragma once

class ThemeColors;
class wxStyledTextCtrl;

// Colours a code view for shader sources. Its font is not that of the settings.
void ApplyGlslTheme(wxStyledTextCtrl& control, const ThemeColors& colours);

// The same font and background for a view without syntax: messages, the PRAY source.
void ApplyMessageTheme(wxStyledTextCtrl& control, const ThemeColors& colours);
