#pragma once

class ThemeColors;
class wxWindow;

// Gives a list, a tree or a read-only text the colours of the theme.
void ApplyListColours(wxWindow& list, const ThemeColors& colours);

// Gives a panel and all that lies in it the colours of the theme. Buttons, code views and notices keep
// their own.
void ApplyPanelColours(wxWindow& panel, const ThemeColors& colours);
