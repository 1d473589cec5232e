#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ScriptTuple.h"

class wxString;
class wxWindow;
struct EngineRecord;

// One of several scripts that are fetched or exported together.
struct ScriptEntry {
    ScriptTuple script;
    std::string text; // UTF-8, as its source has it: without the "scrp" line and "endm"
};

struct ScriptCollection {
    std::vector<ScriptEntry> entries; // sorted
    int missing = 0;                  // the game has these scripts, but gave no text for them
};

// Fetches the scripts of one species, or all that the game has, behind a dialog that shows the progress.
// False with the reason, which is empty when the user cancelled.
bool CollectScripts(wxWindow* parent, const wxString& title, const EngineRecord& engine,
                    const std::optional<SpeciesKey>& species, ScriptCollection& collection, wxString& error);
