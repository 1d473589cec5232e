#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

#include "caos/CAOSExpectation.h"
#include "caos/CAOSStyle.h"

class CAOSSyntax;
class SnippetStore;
class wxStyledTextCtrl;
struct SnippetEntry;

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

    // In the results of the two scans below: this byte of the text keeps the style that it has.
    static constexpr char keepStyle = '\xff';

    // One style for each byte of a text that starts at the beginning of a line. With code before that line,
    // a "*#" line is a plain comment.
    std::string ScanText(std::string_view text, bool codeSeen) const;

    // The same for a slash command; `command` is its first word with the slash. The text may start after it.
    std::string ScanSlashLine(std::string_view text, std::string_view command, int commandOffset) const;

    CAOSStyle WordStyle(std::string_view word) const;

private:
    const SnippetEntry* FindSubstitution(std::string_view afterDollar, size_t& length) const;
    void StyleWithSubstitutions(std::string_view text, size_t from, size_t to, CAOSStyle base,
                                CAOSStyle unknown, std::string& styles) const;
    CAOSStyle SlashCommandStyle(const wxString& name) const;

    friend class CAOSScan;
};
