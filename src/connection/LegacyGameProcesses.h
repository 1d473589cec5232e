#pragma once

#include <cstdint>
#include <string>

namespace CreatureConnection {

struct GameProcessScan {
    int count = 0;
    // Of the only process that runs the program; 0 when there are several.
    int processId = 0;
    std::int64_t startTime = 0;
    // How many of them run as administrator while this program does not, or the other way round.
    int elevationMismatches = 0;
};

// Looks for the processes of a game's program, such as "Creatures.exe", in any case of letters.
GameProcessScan ScanGameProcesses(const std::string& executableName);

bool ThisProgramIsElevated();

} // namespace CreatureConnection
