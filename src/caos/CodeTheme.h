#pragma once

#include <wx/font.h>

class CAOSLexer;
class CAOSSyntax;
class ThemeColors;
class wxStyledTextCtrl;

// Prepares a code view for CAOS text: font, colours, margins, folding and indicators. The lexer styles the
// text by the dictionary from then on; without one the text stays plain. Both can be called again at any
// time.
void ApplyEditorTheme(CAOSLexer& lexer, wxStyledTextCtrl* control, const CAOSSyntax* syntax,
                      const ThemeColors& colours);

// Fixed-width also where the user's font is not installed.
wxFont CodeFont(const wxString& face, int size);

// Gives the line numbers the room that the last of them needs at the present zoom.
void FitLineNumberMargin(wxStyledTextCtrl& control);

// Prepares a code view for text that is not CAOS.
void ApplyPlainTextTheme(wxStyledTextCtrl* control, const ThemeColors& colours);
