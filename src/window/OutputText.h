#pragma once

#include <wx/font.h>
#include <wx/string.h>

class wxTextCtrl;

// What panes that list messages and replies in a text control know of it.

// The text as the control takes it: it ends lines only where the pane counts one, drops texts with a NUL, and
// stands still over very long ones.
wxString ToOutputText(const wxString& text);

// How many pixels of its text lie below what the control shows.
int HeightBelowView(const wxTextCtrl& control);

// Removes the first characters of a read-only control, up to that position.
void RemoveOutput(wxTextCtrl& control, long end);

// A little smaller than the code, at this zoom.
wxFont OutputFont(const wxString& face, int size, int zoom);
wxFont OutputFont(int zoom); // from the font of the editor
