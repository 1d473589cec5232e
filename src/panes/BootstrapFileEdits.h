#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "panes/ScriptBlocks.h"

// Changes to the scripts in the text of a .cos file: text in, text out. What a change does not touch keeps
// every byte; only the line feeds at the end of the file go. The lines of a script take the line ends of the
// file.

// Puts a script's comments and body in place of those that the text has. None when the text lacks the script.
// Of two scripts with the same classifier the last one counts: it is the one that is shown.
std::optional<std::string> ReplaceScript(std::string_view text, const ScriptBlock& script);

// Cuts the script, the comments that touch it and one blank line above. None when the text lacks it.
std::optional<std::string> CutScript(std::string_view text, const ScriptTuple& script);

// Adds a script at the end. None when a "scrp" line names it already.
std::optional<std::string> AppendScript(std::string_view text, const ScriptBlock& script);
