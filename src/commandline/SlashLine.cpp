/*
 * Cuts a typed line into a command name and arguments, and a longer text into commands. The
 * position of each word is kept beside it, so that TypedFrom can return the user's own text, with
 * its quotes and blanks.
 */
#include "commandline/SlashLine.h"

#include <wx/arrstr.h>

namespace {

const wxString blanks = " \t\r\n";

} // namespace

SlashLine::SlashLine(const wxString& line) : line(line) {
    std::size_t at = 0;
    while ((at = line.find_first_not_of(blanks, at)) != wxString::npos) {
        const std::size_t start = at;
        wxString word;
        bool isQuoted = false;
        for (; at < line.length() && (isQuoted || blanks.find(line[at]) == wxString::npos); ++at) {
            if (line[at] == '"')
                isQuoted = !isQuoted;
            else
                word += line[at];
        }
        arguments.push_back(word);
        starts.push_back(start);
    }
    if (arguments.empty()) return;
    name = arguments.front().Mid(1);
    // Both lists lose their first word, so that starts[i] still belongs to arguments[i].
    arguments.erase(arguments.begin());
    starts.erase(starts.begin());
}

wxString SlashLine::TypedFrom(std::size_t argument) const {
    return argument < starts.size() ? line.Mid(starts[argument]) : wxString();
}

std::vector<wxString> SplitSlashCommands(const wxString& text) {
    std::vector<wxString> commands;
    // With 0 as the escape character, backslashes stay in the text.
    for (const wxString& line : wxSplit(text, '\n', 0)) {
        if (commands.empty() || wxString(line).Trim(false).StartsWith("/"))
            commands.push_back(line);
        else
            commands.back() += "\n" + line;
    }
    return commands;
}
