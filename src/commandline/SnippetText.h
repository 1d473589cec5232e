#pragma once

#include <wx/string.h>

class CAOSSyntax;

// Each line break becomes a blank.
wxString JoinLines(wxString text);

// A snippet's body between its file, which wants one line, and the user, who wants to read it. Its "%*"
// stands for all arguments; to CAOS the star alone would begin a comment.
wxString SnippetToOneLine(const wxString& text);
bool HasComments(const wxString& snippet); // they do not fit into one line
wxString LayOutSnippet(const wxString& body, const CAOSSyntax& syntax);
