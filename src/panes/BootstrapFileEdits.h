#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "panes/ScriptBlocks.h"

// Changes to the scripts in the text of a .cos file: text in, text out. What a change does not touch keeps
// every byte. The lines of a script take the line ends of the file.

// Of two scripts with the same classifier the last one counts. None when the text lacks it.
const ScriptBlock* FindShownBlock(const std::vector<ScriptBlock>& blocks, const ScriptTuple& script);
std::optional<ScriptBlock> FindShownBlock(std::string_view text, const ScriptTuple& script);

// Whether these are the comments right above the script. There can be more of them.
bool EndsInComments(const ScriptBlock& script, std::string_view comments);

// Puts a script's comments and body in place of those that the text has. None when the text lacks the script.
// `known` is the script as its editor got it: further comments above it, which the editor never had, stay.
std::optional<std::string> ReplaceScript(std::string_view text, const ScriptBlock& script,
                                         const std::optional<ScriptBlock>& known);

// Cuts the script, the comments that are about it and one blank line above. None when the text lacks it.
std::optional<std::string> CutScript(std::string_view text, const ScriptTuple& script);

// Adds a script at the end, but above the removal section. None when a "scrp" line names it already.
std::optional<std::string> AppendScript(std::string_view text, const ScriptBlock& script);
