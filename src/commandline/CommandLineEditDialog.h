#pragma once

#include <wx/dialog.h>

class CAOSLexer;
class CAOSSyntax;
class CodeField;

// The command line's text in a large editor.
class CommandLineEditDialog : public wxDialog {
public:
    // Colours and completes words as the lexer's own view does.
    CommandLineEditDialog(wxWindow* parent, const CAOSSyntax& syntax, const CAOSLexer& lexer,
                          const wxString& text);

    wxString GetText();

private:
    wxSizer* MakeButtonRow();
    void Reformat();
    bool MayDropChanges(); // asks when there are some
    void OnEditorKey(wxKeyEvent& event);
    void OnCharHook(wxKeyEvent& event);

    const CAOSSyntax& syntax;
    const wxString original;
    CodeField* editor;
};
