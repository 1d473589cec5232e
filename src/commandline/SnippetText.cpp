#include "commandline/SnippetText.h"

#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"

namespace {

const wxUniChar allArguments(0xF8FF); // stands for "%*" meanwhile

// "%%*" is a percent sign and a comment.
wxString HideAllArguments(const wxString& text) {
    wxString hidden;
    for (std::size_t i = 0; i < text.length(); ++i) {
        // A '%' takes the next character along, so in "%%*" the star is copied on its own. A '%'
        // at the very end is copied as it is.
        const bool isMarker = text[i] == '%' && i + 1 < text.length();
        if (!isMarker) {
            hidden += text[i];
            continue;
        }
        const wxUniChar next = text[++i];
        if (next == '*')
            hidden += allArguments;
        else
            hidden << '%' << next;
    }
    return hidden;
}

wxString ShowAllArguments(wxString text) {
    text.Replace(wxString(allArguments), "%*");
    return text;
}

} // namespace

wxString JoinLines(wxString text) {
    // "\r\n" goes first, else it would become two blanks.
    for (const char* lineBreak : {"\r\n", "\r", "\n"})
        text.Replace(lineBreak, " ");
    return text;
}

wxString SnippetToOneLine(const wxString& text) {
    return ShowAllArguments(CAOSFormatter::JoinCodeLines(HideAllArguments(text), false));
}

bool HasComments(const wxString& snippet) {
    // Unhidden, the star of "%*" would count as a comment.
    return HasComment(HideAllArguments(snippet).utf8_string());
}

wxString LayOutSnippet(const wxString& body, const CAOSSyntax& syntax) {
    return ShowAllArguments(LayOutScript(HideAllArguments(body), syntax, ScriptLayout(CurrentPreferences())));
}
