#pragma once

#include <cstddef>
#include <optional>
#include <span>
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

struct PatchChange {
    PatchOperation operation{}; // an edit without fragments: none, since nothing is left to change
    bool replace = false;       // all other operations for its script
};

struct MergeResult {
    std::string text{};
    std::size_t count = 0;              // of the changes that the text holds
    std::optional<std::size_t> index{}; // of the last change's operation; none when it only removes others
    std::string error{};                // why the next change is not in it
};

// Puts operations into a patch text, up to the first that fails. No two are for the same script.
MergeResult MergeOperations(const std::string& text, std::span<const PatchChange> changes);

} // namespace WorldPatch
