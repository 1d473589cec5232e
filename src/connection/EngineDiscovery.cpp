#include "connection/EngineDiscovery.h"

#include <cstring>
#include <tuple>

#include "app/AsciiText.h"
#include "connection/MachineConfig.h"
#include "connection/SharedMemoryLayout.h"
#include "connection/SocketConnection.h"
#include "platform/FileLookup.h"
#include "platform/ListeningSocket.h"
#include "platform/NamedObjects.h"
#include "platform/ProcessInfo.h"

using CreatureConnection::KnownGameNames;

namespace {

bool Contains(const std::vector<int>& list, int processId) {
    return std::find(list.begin(), list.end(), processId) != list.end();
}

std::vector<int> CandidateProcesses() {
    std::vector<int> processes = FindEngineProcesses();
    for (const auto& name : KnownGameNames()) {
        const int owner = EnginePidFromSharedMemory(name);
        if (owner != 0 && !Contains(processes, owner)) processes.push_back(owner);
    }
    return processes;
}

// Whether and how the program can connect to a copy whose name is answered for by the process `owner`.
void JudgeSharedMemory(GameInstallation& copy, int owner) {
    copy.connectable = owner == copy.processId;
    if (copy.connectable) return;
    copy.statusMessage =
        owner != 0
            ? "Another running copy already owns the game name '" + copy.gameName +
                  "'. Give this copy a different \"Game Name\" in machine.cfg to connect to it."
            : "This copy has no CAOS interface (no shared memory for game name '" + copy.gameName + "').";
}

// Native engines have no shared memory but listen on TCP. The last one to start has announced its port; the
// selected copy stays where it was found. When none of the engines holds the port itself, as under Wine, the
// only copy without shared memory is taken to answer there.
void FindTcpEngines(const std::vector<GameInstallation*>& copies, const std::vector<int>& engines) {
    using platform::ListensOnPort;
    const int announced = CreatureConnection::DefaultSocketPort();
    const auto selected = SelectedGameInstallation().value_or(GameInstallation{});
    const bool listenerKnown = std::any_of(engines.begin(), engines.end(), [announced](int processId) {
        return ListensOnPort(processId, announced);
    });
    const bool isOnlyOne = copies.size() == 1 && !listenerKnown && platform::ListeningSocket(announced) != 0;

    for (auto* copy : copies) {
        const int known = copy->processId == selected.processId ? selected.port : 0;
        if (known > 0 && ListensOnPort(copy->processId, known))
            copy->port = known;
        else if (isOnlyOne || ListensOnPort(copy->processId, announced))
            copy->port = announced;
        else
            continue;
        copy->connectable = true;
        copy->statusMessage.clear();
    }
}

std::vector<GameInstallation> CopiesWithMachineConfig(const std::vector<int>& engines) {
    std::vector<GameInstallation> copies;
    for (const int processId : engines) {
        GameInstallation copy;
        copy.processId = processId;
        copy.directory = ProcessWorkingDirectory(processId);
        if (copy.directory.empty()) continue;
        copy.machineConfigPath = MachineConfigPath(copy.directory);
        std::error_code error;
        if (!std::filesystem::is_regular_file(copy.machineConfigPath, error)) continue;
        copy.gameName = IdentifyGameFromMachineConfig(copy.machineConfigPath);
        copy.mainDirectory = ResolveGameDirectory("Main Directory", copy.machineConfigPath);
        copies.push_back(std::move(copy));
    }
    return copies;
}

} // namespace

const std::vector<std::string>& EngineExecutableNames() {
    static const std::vector<std::string> names{
        "engine.exe", "dockingstation.exe", "creatures3.exe", "lc2e.exe", "c2e.exe",
        "engine",     "dockingstation",     "creatures3",     "lc2e",     "c2e"};
    return names;
}

std::vector<int> FindEngineProcesses() {
    const auto& names = EngineExecutableNames();
    std::vector<int> engines;
    for (const auto& process : platform::ListProcesses())
        if (std::find(names.begin(), names.end(), ToLowerCopy(process.executableName)) != names.end())
            engines.push_back(process.id);
    return engines;
}

int EnginePidFromSharedMemory(const std::string& gameName) {
    using platform::SharedMemory;
    const auto memory =
        SharedMemory::Open(gameName + CreatureConnection::memorySuffix, SharedMemory::Access::Read);
    CreatureConnection::SharedMemoryHeader header;
    if (!memory || memory->Size() < sizeof header) return 0;
    std::memcpy(&header, memory->Data(), sizeof header);
    if (std::memcmp(header.magic, CreatureConnection::sharedMemoryMagic, sizeof header.magic) != 0) return 0;
    // A program that shares memory on behalf of an engine may outlive it.
    const int owner = static_cast<int>(header.processId);
    return platform::IsProcessRunning(owner) ? owner : 0;
}

std::string ProcessWorkingDirectory(int processId) {
    std::string folder = platform::WorkingDirectory(processId);
    if (folder.empty())
        folder = std::filesystem::path(platform::ExecutablePath(processId)).parent_path().string();
    return folder.substr(0, folder.find_last_not_of('/') + 1);
}

std::vector<GameInstallation> EnumerateRunningEngines() {
    const auto engines = CandidateProcesses();
    auto copies = CopiesWithMachineConfig(engines);
    std::vector<GameInstallation*> withoutSharedMemory;
    for (auto& copy : copies) {
        const int owner = EnginePidFromSharedMemory(copy.gameName);
        JudgeSharedMemory(copy, owner);
        if (owner == 0) withoutSharedMemory.push_back(&copy);
    }
    if (!withoutSharedMemory.empty()) FindTcpEngines(withoutSharedMemory, engines);
    std::sort(copies.begin(), copies.end(), [](const GameInstallation& a, const GameInstallation& b) {
        return std::tie(a.gameName, a.directory) < std::tie(b.gameName, b.directory);
    });
    return copies;
}

std::string FindRunningEngineDirectory() {
    for (const auto& name : KnownGameNames())
        if (const int owner = EnginePidFromSharedMemory(name)) return ProcessWorkingDirectory(owner);
    const auto engines = FindEngineProcesses();
    if (engines.empty()) return {};
    // Of several engines without shared memory, the one that a TCP connection reaches.
    const int port = CreatureConnection::DefaultSocketPort();
    const auto listener = std::find_if(engines.begin(), engines.end(),
                                       [port](int id) { return platform::ListensOnPort(id, port); });
    return ProcessWorkingDirectory(listener == engines.end() ? engines.front() : *listener);
}

std::string MachineConfigPath(const std::string& folder) {
    const std::string place = folder.empty() ? FindRunningEngineDirectory() : folder;
    if (place.empty()) return {};
    const wxString existing = FindPathIgnoringCase(wxString::FromUTF8(place), "machine.cfg");
    return existing.empty() ? place + "/machine.cfg" : existing.utf8_string();
}
