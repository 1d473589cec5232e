#pragma once

#include <string>
#include <string_view>

// How wide a tab is, and whether lines begin with tabs or with spaces only.
struct IndentationStyle {
    int tabWidth = 4;
    bool useTabs = false;
};

// The white space at the start of a line in that style; its text stays in the same column.
std::string ConvertIndentation(std::string_view whiteSpace, const IndentationStyle& style);

// All lines of a text but the blank ones.
std::string ConvertAllIndentation(std::string_view text, const IndentationStyle& style);
