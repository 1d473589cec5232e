#pragma once

// Whether the user has chosen a dark desktop, whatever the program itself shows. Light without a display.
bool SystemUsesDarkTheme();

// Makes the toolkit's own windows light (0), dark (1) or as the desktop is (2), and tells open windows about
// their new colours; other values change nothing.
void SetApplicationAppearance(int theme);
