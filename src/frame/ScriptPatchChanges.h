#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "patch/PatchFile.h"

// How the event scripts of a text differ from those of the running game, as operations of a world patch.
struct ScriptPatchChanges {
    std::vector<WorldPatch::PatchOperation> operations{};
    std::vector<wxString> notes{};
    std::vector<wxString> warnings{}; // the user must agree before anything happens
    wxString error{};                 // not empty: no patch can be made
};

// The script as the editor got it from the game. Both texts are in the form of StoredScript.
struct OpenedScript {
    ScriptTuple classifier{};
    std::string text{};
};
// What the game holds now; empty when it has no such script, none when it does not answer.
using ReadGameScript = std::function<std::optional<std::string>(const ScriptTuple&)>;

ScriptPatchChanges FindScriptPatchChanges(const wxString& text, const std::optional<OpenedScript>& opened,
                                          const ReadGameScript& read);
