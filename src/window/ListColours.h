#pragma once

class ThemeColors;
class wxWindow;

// Gives a list, a tree or a read-only text the colours of the theme.
void ApplyListColours(wxWindow& list, const ThemeColors& colours);
