#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

// How wide a tab is, and whether lines begin with tabs or with spaces only.
struct IndentationStyle {
    int tabWidth = 4;
    bool useTabs = false;
};

// The white space at the start of a line in that style; its text stays in the same column.
std::string ConvertIndentation(std::string_view whiteSpace, const IndentationStyle& style);

// A piece of a text and what takes its place.
struct IndentationChange {
    std::size_t start;
    std::size_t length;
    std::string whiteSpace;
};
// For all lines but blank ones and those that begin inside a literal. A text with an open literal stays as it
// is.
std::vector<IndentationChange> FindIndentationChanges(std::string_view text, const IndentationStyle& style);
std::string ConvertAllIndentation(std::string_view text, const IndentationStyle& style);
// As the settings want it. A script gets it when it is opened, which is no change of the user's.
wxString WithUsualIndentation(const wxString& text);
