#pragma once

class wxFrame;

// Gives the shortcuts of the frame's menus and its accelerator table precedence over the focused control.
// Follows later menu changes.
void InstallMenuShortcuts(wxFrame& frame);
