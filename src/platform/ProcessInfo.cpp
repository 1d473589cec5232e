/*
 * Answers questions about processes from the files under /proc, with a process handle to tell
 * whether one still runs. Small readers turn a link, a folder or a status line into texts or
 * numbers, and the public functions combine them. Nothing is kept between calls. A process can end
 * between two reads, so the readers treat a failure as an empty result. Ports and processes are
 * matched by the number of the listening socket, which the links of a process's open files
 * contain.
 */
#include "platform/ProcessInfo.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <fstream>
#include <sstream>

#include <poll.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "platform/ListeningSocket.h"
#include "platform/OwnUser.h"

namespace platform {

namespace {

std::string ProcessFile(int processId, const char* name) {
    return "/proc/" + std::to_string(processId) + "/" + name;
}

std::string ReadLinkOf(int processId, const char* name) {
    std::error_code error;
    return std::filesystem::read_symlink(ProcessFile(processId, name), error).string();
}

// The first word of the command line names a program under Wine by its own name; the executable is the
// loader.
std::string ExecutableName(int processId) {
    std::string path;
    std::ifstream commandLine(ProcessFile(processId, "cmdline"), std::ios::binary);
    // Kernel threads have an empty command line and no readable executable link, so their name
    // stays empty and ListProcesses leaves them out.
    if (!std::getline(commandLine, path, '\0') || path.empty()) path = ExecutablePath(processId);
    // Both separators count: "C:\Games\game.exe" gives "game.exe". Without one, npos + 1 is 0 and
    // the whole text stays.
    return path.substr(path.find_last_of("/\\") + 1);
}

std::vector<std::filesystem::path> EntriesOf(const std::string& folder) {
    std::vector<std::filesystem::path> entries;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error))
        entries.push_back(entry->path());
    return entries;
}

std::vector<int> ProcessIds() {
    std::vector<int> ids;
    // Entries such as "self" or "meminfo" give 0 and drop out.
    for (const auto& entry : EntriesOf("/proc"))
        if (const int id = std::atoi(entry.filename().c_str()); id > 0) ids.push_back(id);
    return ids;
}

bool IsOwnProcess(int processId) {
    struct stat status;
    // The empty name gives the process's own folder, "/proc/12/", whose owner stands for the user
    // of the process.
    return stat(ProcessFile(processId, "").c_str(), &status) == 0 && IsOwnUser(status.st_uid);
}

// What the links of its open files say, such as "socket:[1234]".
std::vector<std::string> OpenFiles(int processId) {
    std::vector<std::string> files;
    for (const auto& descriptor : EntriesOf(ProcessFile(processId, "fd"))) {
        std::error_code closed;
        files.push_back(std::filesystem::read_symlink(descriptor, closed).string());
    }
    return files;
}

bool HoldsSocket(const std::vector<std::string>& openFiles, std::uint64_t socket) {
    return std::ranges::find(openFiles, "socket:[" + std::to_string(socket) + "]") != openFiles.end();
}

// A number of the process's status line, counted from the end of its name, which may hold anything.
std::int64_t StatusNumber(int processId, int place) {
    std::ifstream file(ProcessFile(processId, "stat"));
    std::string line;
    std::getline(file, line);
    // The last bracket is the right one, as a name can itself contain ")". Place 1 is then the
    // state letter, two fields on from the start of the line: place 7 is field 9, the flags, and
    // place 20 is field 22, the start time.
    const auto nameEnd = line.rfind(')');
    if (nameEnd == std::string::npos) return 0;
    std::istringstream fields(line.substr(nameEnd + 1));
    std::string field;
    for (int i = 1; i < place; ++i)
        fields >> field;
    std::int64_t number = 0;
    fields >> number;
    return number;
}

// Its files and sockets are closed one after the other, while it still counts as a process.
bool IsEnding(int processId) {
    constexpr std::int64_t exiting = 4;
    return (StatusNumber(processId, 7) & exiting) != 0;
}

} // namespace

std::vector<ProcessEntry> ListProcesses() {
    std::vector<ProcessEntry> processes;
    for (const int id : ProcessIds()) {
        if (!IsOwnProcess(id)) continue;
        if (std::string name = ExecutableName(id); !name.empty()) processes.push_back({id, std::move(name)});
    }
    return processes;
}

bool IsProcessRunning(int processId) {
    // Zero and negative numbers must not reach kill below, where they mean whole groups of
    // processes.
    if (processId <= 0 || IsEnding(processId)) return false;
    const int handle = static_cast<int>(syscall(SYS_pidfd_open, processId, 0));
    // Without a handle for another reason than a missing process, kill with signal 0 only tests:
    // EPERM also proves that the process exists.
    if (handle < 0) return errno != ESRCH && (kill(processId, 0) == 0 || errno == EPERM);
    pollfd ended{handle, POLLIN, 0};
    // The handle becomes readable when the process ends, even before its parent has collected it.
    // With no time to wait, 0 means that it still runs.
    const bool running = poll(&ended, 1, 0) == 0;
    close(handle);
    return running;
}

std::string WorkingDirectory(int processId) {
    return ReadLinkOf(processId, "cwd");
}

std::string ExecutablePath(int processId) {
    return ReadLinkOf(processId, "exe");
}

std::int64_t StartTime(int processId) {
    return StatusNumber(processId, 20);
}

std::optional<bool> IsElevated(int processId) {
    std::ifstream file(ProcessFile(processId, "status"));
    for (std::string line; std::getline(file, line);) {
        if (line.rfind("Uid:", 0) != 0) continue;
        std::istringstream fields(line.substr(4));
        int realUser, effectiveUser;
        // The second number decides: "Uid: 1000 0 0 0" is a program that a normal user started and
        // that runs as root.
        if (fields >> realUser >> effectiveUser) return effectiveUser == 0;
    }
    return std::nullopt;
}

std::vector<int> ProcessesOnPort(int port) {
    const auto socket = ListeningSocket(port);
    if (socket == 0) return {};
    std::vector<int> holders;
    // More than one process can hold the same socket, as a child inherits it from its parent.
    for (const int processId : ProcessIds())
        if (HoldsSocket(OpenFiles(processId), socket)) holders.push_back(processId);
    return holders;
}

std::vector<int> PortsOfProcess(int processId) {
    const auto openFiles = OpenFiles(processId);
    std::vector<int> ports;
    for (const Listener& listener : Listeners())
        if (HoldsSocket(openFiles, listener.socket)) ports.push_back(listener.port);
    return ports;
}

} // namespace platform
