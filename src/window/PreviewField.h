#pragma once

#include <wx/string.h>

class wxTextCtrl;
class wxWindow;

// A field that shows a text as it is, for reading only. Without a size the letters have their usual one.
wxTextCtrl* NewPreviewField(wxWindow* parent, int pointSize = 0);
// A text that the field shows already keeps its place.
void ShowInField(wxTextCtrl& field, const wxString& text);
