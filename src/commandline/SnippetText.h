#pragma once

#include <wx/string.h>

class CAOSSyntax;

// Each line break becomes a blank.
wxString JoinLines(wxString text);

// A snippet's body between its file, which wants one line, and the user, who wants to read it. Its "%*"
// stands for all arguments; to CAOS the star alone would begin a comment.
wxString SnippetToOneLine(const wxString& text);
wxString LayOutSnippet(const wxString& body, const CAOSSyntax& syntax);
