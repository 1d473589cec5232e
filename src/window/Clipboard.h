#pragma once

#include <wx/string.h>

// Empty when the clipboard holds no text.
wxString ReadClipboardText();
// Whether its text is a column that was copied out of several lines of a code view.
bool ClipboardHoldsColumn();
// An empty text leaves the clipboard as it is.
void CopyToClipboard(const wxString& text);
