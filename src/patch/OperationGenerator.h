#pragma once

#include <string>

#include "patch/PatchFile.h"

// Makes operations from scripts that were edited. Scripts are in one line, as the games keep them.
namespace WorldPatch {

struct GeneratedOperation {
    PatchOperation operation{};
    std::string producedScript{}; // what it makes of the game's script
    std::string error{};          // not empty: there is no operation
    bool unchanged = false;       // there is nothing to patch
};

// Only the changed stretches, each with as much around it as makes it the only one in the script. Statements
// that differ in spacing alone stay as the game has them.
GeneratedOperation GenerateEdit(const ScriptTuple& classifier, const std::string& gameScript,
                                const std::string& editedScript);
GeneratedOperation GenerateAdd(const ScriptTuple& classifier, const std::string& editedScript);

// Proves that an operation works in both directions, and as text. Returns what is wrong, else nothing. An
// empty game script is none.
std::string VerifyOperation(const PatchOperation& operation, const std::string& gameScript,
                            const std::string& expected);

} // namespace WorldPatch
