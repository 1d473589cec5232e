#pragma once

#include <vector>

#include <wx/string.h>

// A line such as "/add hi outs "x"", cut into words. Double quotes keep blanks within a word and go.
class SlashLine {
public:
    explicit SlashLine(const wxString& line);

    wxString name; // without the slash
    std::vector<wxString> arguments;

    // All that the user typed from this argument on, quotes included.
    wxString TypedFrom(std::size_t argument) const;

private:
    wxString line;
    std::vector<std::size_t> starts; // of the arguments
};

// Each line that begins with a slash is a command of its own, with the other lines that follow it.
std::vector<wxString> SplitSlashCommands(const wxString& text);
