#pragma once

#include <wx/stc/stc.h>

#include "caos/CAOSLexer.h"

class ThemeColors;

// A small view of CAOS code that colours itself, and completes the word at the caret when Tab is pressed.
class CodeField : public wxStyledTextCtrl {
public:
    enum class Margins { None, Shown };

    // Plain until ApplyTheme gives it a dictionary.
    CodeField(wxWindow* parent, Margins margins, const wxSize& size = wxDefaultSize);
    ~CodeField() override;

    void ApplyTheme(const CAOSSyntax* syntax, const ThemeColors& colours);
    void Recolour(); // what the lexer looks up has changed

    // Completes the word, or opens a list. False when there is nothing to complete or the user does not want
    // it, so that the Tab key can do something else.
    bool CompleteWord();

    wxString GetCode();
    void SetCode(const wxString& code); // the user cannot undo it

    // The command line gives it its names and snippets, which are completed, too.
    CAOSLexer lexer;

private:
    void OnKey(wxKeyEvent& event);

    const Margins margins;
};
