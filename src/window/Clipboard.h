#pragma once

#include <wx/string.h>

// Empty when the clipboard holds no text.
wxString ReadClipboardText();
// An empty text leaves the clipboard as it is.
void CopyToClipboard(const wxString& text);
