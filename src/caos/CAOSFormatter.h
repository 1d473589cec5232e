#pragma once

#include <wx/string.h>

class CAOSSyntax;

// Lays CAOS text out: one statement a line, comments on lines of their own, blocks indented. Without a loaded
// dictionary the lines stay as they are and are only indented. Keeps no state: any thread may call it.
class CAOSFormatter {
public:
    // Whether most lines with code begin with a command and none is a sentence: notes may have a lot of code
    // in them, too.
    static bool IsScript(const wxString& text, const CAOSSyntax& syntax);
    // Notes, a web page and the like. What has just been begun may be neither, as may a script for another
    // game.
    static bool IsNotes(const wxString& text, const CAOSSyntax& syntax);

    static wxString Reformat(const wxString& text, const CAOSSyntax& syntax, int indentWidth,
                             bool preserveBlankLines, bool indentComments, bool useTabs);

    // With four numbers of 0 or more the result is a whole script from "scrp" to "endm"; with a negative one
    // it is the body alone.
    static wxString FormatScript(const wxString& text, const CAOSSyntax& syntax, int family, int genus,
                                 int species, int event, int indentWidth, bool indentComments, bool useTabs);

    // The code lines joined with commas, as the older engines take them. Leaves out the "scrp" header and the
    // closing "endm".
    static wxString ToSingleLine(const wxString& text);
    static wxString ToSingleLineWithEndm(const wxString& text);

    // The code lines joined with spaces.
    static wxString JoinCodeLines(const wxString& text, bool stripScriptLines);
};

// A line without its comment.
wxString StripCaosComment(const wxString& line);
