#pragma once

#include <optional>
#include <string>

#include "patch/OperationGenerator.h"

namespace WorldPatch {

// An event script that the user has edited. Both texts are in one line, as the games keep them.
struct EditedScript {
    ScriptTuple classifier{};
    std::string start{}; // what the game had before; empty: no such script
    std::string text{};
};

// The operation that turns the one into the other.
GeneratedOperation GenerateOperation(const EditedScript& script);

struct ReworkedOperation {
    std::string start{}; // what the game had before the old operation
    GeneratedOperation generated{};
};

// What takes the place of the one operation that a patch has for the script: it does the work of both. None
// when the script doesn't start from anything that the old operation fits or has made.
std::optional<ReworkedOperation> ReworkOperation(const PatchOperation& old, const EditedScript& script);

// What an old operation makes of the script, when both the start and the user's text lack one of its changes.
// Else none.
std::optional<std::string> FindLeftOutVersion(const PatchOperation& old, const EditedScript& script);

} // namespace WorldPatch
