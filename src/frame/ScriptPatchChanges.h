#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "patch/EditedScript.h"

class ScriptVersions;

// How an event script of a text differs from that of a game.
struct ScriptPatchChange {
    WorldPatch::EditedScript script{};
    std::optional<std::string> current{}; // what the game holds now, as StoredScript; none: it did not answer
    bool hasKnownStart = false;           // the document or a patch has told it, not the game
    WorldPatch::GeneratedOperation generated{};
};

// The same for all event scripts of a text, also for those that are unchanged.
struct ScriptPatchChanges {
    std::vector<ScriptPatchChange> scripts{};
    bool hasOtherScripts = false;     // to install or to remove something
    std::vector<wxString> warnings{}; // the user must agree before anything happens
    wxString error{};                 // not empty: no patch can be made
};

// What the game holds now; empty when it has no such script, none when it does not answer.
using ReadGameScript = std::function<std::optional<std::string>(const ScriptTuple&)>;

ScriptPatchChanges FindScriptPatchChanges(const wxString& text, GameVersion game,
                                          const ScriptVersions& versions, const ReadGameScript& read);

// What the user should know of the patch that holds these changes.
std::vector<wxString> ListPatchNotes(const ScriptPatchChanges& changes);
