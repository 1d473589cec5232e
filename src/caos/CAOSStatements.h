#pragma once

#include <string>
#include <string_view>

class CAOSSyntax;

// Writes CAOS text with one statement a line, single spaces between its tokens, and each comment on a line of
// its own before the statement that it belongs to. Where a statement ends follows from its arguments in the
// dictionary. With `keepBlankLines` the blank lines stay, and no statement reaches across one.
std::string SplitStatements(std::string_view text, const CAOSSyntax& syntax, bool keepBlankLines);
