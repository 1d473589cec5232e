#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "caos/CosScripts.h"

// What a file's scripts are called, and how they are worded for a running game. 8-bit texts are Windows-1252.

// Whether a file is cut into scripts by "scrp", "iscr" or "rscr", and not just code.
bool HasScriptHeader(const std::string& text);

// The scripts of a file in the order in which a game gets them: events, installation, removal. Scripts that
// would do nothing are left out.
std::vector<CosScriptBlock> ScriptsToInject(const std::string& text);

// The first event script that the list holds twice, or null.
const CosScriptBlock* FindRepeatedEventScript(const std::vector<CosScriptBlock>& scripts);

// "Install", "Remove" or "Event 2 15 1000 9"
std::string ScriptLabel(const CosScriptBlock& script);

std::string TextToInject(const CosScriptBlock& script, GameVersion version);

// Appends "2 event scripts" and the like to a list; nothing for a count of 0.
void FormatInjectSummary(wxString& text, int count, const wxString& noun);

// Cuts a text around its "scrp" line. Returns that line's index, from 0, or -1 and leaves the results alone.
// `after` is what follows the closing "endm".
int SplitScriptAtScrpLine(const wxString& text, wxString& before, wxString& body, wxString* after = nullptr);
