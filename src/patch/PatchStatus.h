#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "patch/CobRemoveScripts.h"
#include "patch/PatchFile.h"

// What the launcher would do with a patch in the world that is played now. Of several operations for one
// script only the first that matches counts, and as long as a needs line does not hold, none does.
namespace PatchStatus {

enum class StatusKind { WouldApply, Applied, CannotApply, Waiting, Skipped };

// Scripts are Windows-1252; an empty one is none.
struct OperationStatus {
    StatusKind kind = StatusKind::CannotApply;
    std::string reason{};               // why it can't apply, or until when it waits
    bool otherOperationMatches = false; // it can't apply, but another one for this script can or did
    std::string current{};
    bool hasPreview = false;
    std::string before{}; // without the operation's effect
    std::string after{};  // with it
    std::string note{};   // why an applied operation has no preview
};

// Whether the operation would apply or has done so.
bool Matches(const OperationStatus& status);

// A script that was not read is missing; one that the game does not have is empty.
using GameScripts = std::map<ScriptTuple, std::string>;

// The scripts that a patch reads or changes.
std::vector<ScriptTuple> ListTouchedScripts(const WorldPatch::PatchFile& patch);

// One status for each operation.
std::vector<OperationStatus> Check(const WorldPatch::PatchFile& patch, const GameScripts& scripts);

// An agent of a COB file that a change to remove scripts names.
struct CobMatch {
    std::size_t recordIndex = 0;
    OperationStatus status{};
};

// The matches of each change to remove scripts.
std::vector<std::vector<CobMatch>> CheckAgentRemoval(const WorldPatch::PatchFile& patch,
                                                     const std::vector<CobRemoveScript>& records);

} // namespace PatchStatus
