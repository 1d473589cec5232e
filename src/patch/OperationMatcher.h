#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "patch/PatchFile.h"

// Decides what the launcher would do with an operation.
namespace WorldPatch {

enum class MatchState { Applicable, AlreadyApplied, NotApplicable };

struct MatchResult {
    MatchState state = MatchState::NotApplicable;
    bool removesScript = false; // when applied
    std::string resultText{};   // what it makes of the script when applied
};

// An empty script is none.
MatchResult MatchOperation(const PatchOperation& operation, const std::string& script);
// What brings back the script that an applied operation found.
PatchOperation ReverseOperation(const PatchOperation& operation);
// A removal and a deleted text leave nothing that a reverse could look for.
bool HasReverse(const PatchOperation& operation);

// Overlapping ones count, too.
std::size_t CountOccurrences(std::string_view script, std::string_view pattern);
std::string QuoteText(const std::string& text);

} // namespace WorldPatch
