#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "panes/ScriptBlocks.h"

// The .cos files of a bootstrap folder, as the Scriptorium and the editors of their scripts read and write
// them. All texts are UTF-8 with line feeds alone.

// Says nothing to the user.
bool TryReadTextFile(const wxString& path, std::string& text);
bool ReadBootstrapFile(const wxString& file, std::string& text, wxString& error);
bool WriteBootstrapFile(const wxString& file, const std::string& text, wxString& error);

// All scripts of a file; none when it can't be read.
std::vector<ScriptBlock> ReadBootstrapScripts(const wxString& file);
// One of them as the file has it: the comments above it, its "scrp" line, its body and its "endm". Empty when
// the file lacks it.
std::string FindBootstrapScript(const std::vector<ScriptBlock>& scripts, const ScriptTuple& script);
std::string ReadBootstrapScript(const wxString& file, const ScriptTuple& script);

// Whether somebody else has changed a script since an editor got it as `known`. More comments above it don't
// count: they are left when the script before it is deleted.
bool HasOtherText(const std::string& now, const std::string& known);

// Writes the text of an editor, which got the script from this file as `known`. Only the comments that it got
// are replaced by those of the text. A failure changes nothing.
bool SaveScriptToBootstrap(const ScriptTuple& script, const wxString& file, const std::string& text,
                           const std::string& known, wxString& error);
