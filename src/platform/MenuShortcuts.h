#pragma once

class wxFrame;
class wxMenuItem;

// Gives the shortcuts of the frame's menus and its accelerator table precedence over the focused control.
// Follows later menu changes. Also frees the input that a menu holds that could not open.
void InstallMenuShortcuts(wxFrame& frame);

// The toolkit gives shortcuts of its own to items with its ids ("Find") whose text names none.
void RemoveToolkitShortcut(wxMenuItem& item);
