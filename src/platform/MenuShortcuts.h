#pragma once

class wxFrame;

// Gives the shortcuts of the frame's menus precedence over the focused control. Follows later menu changes.
void InstallMenuShortcuts(wxFrame& frame);
