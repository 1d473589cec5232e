/*
 * Counts the running processes of one program and compares their elevation with that of this
 * program.
 */
#include "connection/LegacyGameProcesses.h"

#include <wx/utils.h>

#include "app/AsciiText.h"
#include "platform/ProcessInfo.h"

namespace CreatureConnection {

namespace {

std::optional<bool> OwnElevation() {
    static const auto elevation = platform::IsElevated(static_cast<int>(wxGetProcessId()));
    return elevation;
}

} // namespace

bool ThisProgramIsElevated() {
    return OwnElevation().value_or(false);
}

GameProcessScan ScanGameProcesses(const std::string& executableName) {
    const auto wanted = ToLowerCopy(executableName);
    GameProcessScan scan;
    for (const auto& process : platform::ListProcesses()) {
        if (ToLowerCopy(process.executableName) != wanted) continue;
        const auto elevation = platform::IsElevated(process.id);
        // An elevation that could not be determined, on either side, is no mismatch.
        if (elevation && OwnElevation() && elevation != OwnElevation()) ++scan.elevationMismatches;
        const auto startTime = platform::StartTime(process.id);
        // The first match sets id and time, a second resets both to 0, and so does each further
        // one. A process without a known start time also stays unidentified.
        const bool identified = ++scan.count == 1 && startTime != 0;
        scan.processId = identified ? process.id : 0;
        scan.startTime = identified ? startTime : 0;
    }
    return scan;
}

} // namespace CreatureConnection
