#pragma once

#include <vector>

#include <wx/string.h>

class CAOSSyntax;
class SnippetStore;
class wxStyledTextCtrl;

// Colours the CAOS text of one code view. The view calls Style whenever its control needs styling.
class CAOSLexer {
public:
    const CAOSSyntax* syntax = nullptr; // set by ApplyEditorTheme

    // Only the command line sets these.
    const std::vector<wxString>* builtinSlashNames = nullptr;
    const SnippetStore* snippetStore = nullptr;
    bool commandLineMode = false;

    int firstCodeLine = -1; // -1 until a pass has computed it

    // Styles from the start of the first line that is not styled yet up to the end position.
    void Style(wxStyledTextCtrl* control, int endPosition);

private:
    bool HasCodeBefore(wxStyledTextCtrl& control, int line);
};
