#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What can be learnt about the programs that run on this machine. A question that the system does not answer
// gives an empty text, 0 or nothing. Paths are UTF-8.
namespace platform {

struct ProcessEntry {
    int id = 0;
    std::string executableName; // without its folder; a Windows program under Wine has its own name here
};

std::vector<ProcessEntry> ListProcesses(); // but for other users' (IsOwnUser)

// False from the moment when the process begins to end, also while its parent has not yet taken notice.
bool IsProcessRunning(int processId);

std::string WorkingDirectory(int processId);
std::string ExecutablePath(int processId);

// Grows with every later start; together with the id it tells a process from a later one with the same id.
std::int64_t StartTime(int processId);

// Whether the process runs with administrator rights.
std::optional<bool> IsElevated(int processId);

// The processes that accept TCP connections on a port of this machine.
std::vector<int> ProcessesOnPort(int port);
std::vector<int> PortsOfProcess(int processId);

} // namespace platform
