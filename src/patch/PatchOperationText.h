#pragma once

#include <cstddef>
#include <string>

#include "patch/PatchFile.h"

// Operations as text, and their place in the text of a patch.
namespace WorldPatch {

// The operation with LF at the end of each line. An UndoAdd has no text.
std::string BuildOperationText(const PatchOperation& operation);

// Puts the text of an operation behind all others, before the run section.
std::string AppendOperationText(const std::string& text, const std::string& operationText);
std::string ReplaceSpan(const std::string& text, TextSpan span, const std::string& newText);
// Also removes one of two blank lines around the span.
std::string RemoveSpan(const std::string& text, TextSpan span);

struct MergeResult {
    std::string text{};
    std::size_t index = 0; // of the new operation
    std::string error{};   // not empty: nothing was merged
};

// Puts an operation into a patch text, in place of all others for its script when `replace` is set.
MergeResult MergeOperation(const std::string& text, const PatchOperation& operation, bool replace);

} // namespace WorldPatch
