/*
 * Engines are found by program name, by the shared memory of known game names and by whoever
 * listens on the announced port. The processes found this way become a list of copies with
 * machine.cfg, in which each copy gets its port and the verdict whether it can be connected to.
 * The records for connections are built from that list, and a record made earlier is checked or
 * renewed by its listening socket, its process id or its folder. Creatures 1 and 2 take a separate
 * way: whoever listens in their port range is asked, and the answers are kept for all threads
 * behind a lock.
 */
#include "connection/EngineDiscovery.h"

#include <chrono>
#include <cstring>
#include <map>
#include <mutex>
#include <tuple>

#include "GameVersion.h"
#include "app/AsciiText.h"
#include "connection/MachineConfig.h"
#include "connection/SfcProtocol.h"
#include "connection/SharedMemoryConnection.h"
#include "connection/SocketConnection.h"
#include "platform/ListeningSocket.h"
#include "platform/NamedObjects.h"
#include "platform/ProcessInfo.h"

using CreatureConnection::KnownGameNames;

namespace {

bool Contains(const std::vector<int>& list, int number) {
    return std::find(list.begin(), list.end(), number) != list.end();
}

bool HaveCommon(const std::vector<int>& list, const std::vector<int>& other) {
    return std::any_of(list.begin(), list.end(), [&](int processId) { return Contains(other, processId); });
}

std::vector<int> FindEngineProcesses() {
    const auto& names = EngineExecutableNames();
    std::vector<int> engines;
    for (const auto& process : platform::ListProcesses())
        if (std::find(names.begin(), names.end(), ToLowerCopy(process.executableName)) != names.end())
            engines.push_back(process.id);
    return engines;
}

// The error code keeps a folder that cannot be read from throwing; it counts as one without the
// file.
bool RunsBesideMachineConfig(int processId) {
    const std::string folder = ProcessWorkingDirectory(processId);
    std::error_code error;
    return !folder.empty() && std::filesystem::is_regular_file(MachineConfigPath(folder), error);
}

// The processes that accept connections on a port. Mostly it is an engine: to look through the open files of
// all others takes long.
std::vector<int> FindListeners(int port, const std::vector<int>& engines) {
    // The first known engine on the port ends the search, so the slow look at all processes is
    // left for a port that none of them holds.
    for (const int engine : engines)
        if (Contains(platform::PortsOfProcess(engine), port)) return {engine};
    return platform::ProcessesOnPort(port);
}

// The engines that their program or their game name gives away.
std::vector<int> FindKnownEngines() {
    std::vector<int> processes = FindEngineProcesses();
    for (const auto& name : KnownGameNames()) {
        const int owner = EnginePidFromSharedMemory(name);
        // Most engines turn up by program name and by game name alike. Without this check such a
        // process would be listed as two copies.
        if (owner != 0 && !Contains(processes, owner)) processes.push_back(owner);
    }
    return processes;
}

// Whether the program can connect to a copy, by its port or by its game name, and else why not.
void JudgeConnection(GameInstallation& copy) {
    const int owner = EnginePidFromSharedMemory(copy.gameName);
    // The ports must have been assigned before. When processes 100 and 200 share a game name and
    // the memory names 100, then 200 without a port is refused, and the message blames the name.
    copy.connectable = copy.port != 0 || owner == copy.processId;
    if (copy.connectable) return;
    copy.statusMessage =
        owner != 0
            ? "Another running copy already owns the game name '" + copy.gameName +
                  "'. Give this copy a different \"Game Name\" in machine.cfg to connect to it."
            : "This copy has no CAOS interface (no shared memory for game name '" + copy.gameName + "').";
}

// Native engines have no shared memory but listen on TCP, the last one to start on the announced port. When
// another program listens there for its engine, as Wine's server does, that is the only copy without shared
// memory.
void FindPorts(const std::vector<GameInstallation*>& copies, const std::vector<int>& engines,
               int announcedPort, const std::vector<int>& listeners) {
    // All three conditions are needed before a port is credited to a copy that doesn't hold it:
    // with two candidates, or with a known engine among the listeners, it could belong to somebody
    // else.
    const bool isOnlyOne = copies.size() == 1 && platform::ListeningSocket(announcedPort) != 0 &&
                           !HaveCommon(listeners, engines);
    for (auto* copy : copies) {
        // With 5000 announced, a copy on 5003 and 5004 gets 5003, and one that also holds 5000
        // gets 5000. A copy without ports gets 5000 if it is the only candidate, else its port
        // stays as it was.
        const auto ports = platform::PortsOfProcess(copy->processId);
        if (Contains(ports, announcedPort) || (ports.empty() && isOnlyOne))
            copy->port = announcedPort;
        else if (!ports.empty())
            copy->port = ports.front();
    }
}

std::vector<GameInstallation> CopiesWithMachineConfig(const std::vector<int>& engines) {
    std::vector<GameInstallation> copies;
    for (const int processId : engines) {
        if (!RunsBesideMachineConfig(processId)) continue;
        GameInstallation copy;
        copy.processId = processId;
        copy.directory = ProcessWorkingDirectory(processId);
        copy.machineConfigPath = MachineConfigPath(copy.directory);
        copy.gameName = IdentifyGameFromMachineConfig(copy.machineConfigPath);
        copy.mainDirectory = ResolveGameDirectory("Main Directory", copy.machineConfigPath);
        copies.push_back(std::move(copy));
    }
    return copies;
}

bool StillListens(const EngineRecord& engine) {
    // Nobody listening also gives socket 0, so a record without a listener would otherwise match a
    // dead port.
    return engine.listener != 0 && platform::ListeningSocket(engine.port) == engine.listener;
}

// Which of the oldest games listens there. Only the engine itself can tell: it is asked once, and one that is
// silent, as it may be while it starts, again after a while.
GameVersion AskLegacyGame(const platform::Listener& listener) {
    using Clock = std::chrono::steady_clock;
    struct Answer {
        GameVersion version = GameVersion::None;
        // Matters only while the version is None. The default lies in the past, so a new socket is
        // asked at once.
        Clock::time_point validUntil{};
    };
    static std::mutex lock;
    static std::map<std::uint64_t, Answer> answers;
    // Held during the question too: a second thread waits and then finds the answer instead of
    // asking the same engine again.
    const std::lock_guard hold(lock);
    // The key is the socket and not the port, so an engine that starts later on the same port
    // doesn't inherit the answer of the one before.
    Answer& answer = answers[listener.socket];
    if (answer.version != GameVersion::None || Clock::now() < answer.validUntil) return answer.version;
    CreatureConnection::EngineInfo info;
    std::string error;
    if (CreatureConnection::QueryEngineInfo(listener.port, 100, info, error))
        answer.version = static_cast<GameVersion>(info.game);
    // Counted from the end of the question. If it fails at second 10, callers get None without
    // asking until second 12, and the next one asks again.
    answer.validUntil = Clock::now() + std::chrono::seconds(2);
    return answer.version;
}

std::vector<platform::Listener> LegacyListeners() {
    auto listeners = platform::Listeners();
    std::erase_if(listeners, [](const platform::Listener& listener) {
        return listener.port < CreatureConnection::firstEnginePort ||
               listener.port > CreatureConnection::lastEnginePort;
    });
    return listeners;
}

// Each start of Creatures 1 or 2 takes the first port that is free.
std::optional<EngineRecord> FindLegacyEngineAgain(EngineRecord engine) {
    const auto listeners = LegacyListeners();
    // Listeners are asked one by one until one gives the wanted version; those behind it are left
    // alone.
    const auto found = std::ranges::find(listeners, engine.version, AskLegacyGame);
    if (found == listeners.end()) return std::nullopt;
    engine.port = found->port;
    engine.listener = found->socket;
    return engine;
}

} // namespace

const std::vector<std::string>& EngineExecutableNames() {
    // Compared as whole names with the lower-cased name of a process, so an entry with a capital
    // letter would match nothing.
    static const std::vector<std::string> names{
        "engine.exe", "dockingstation.exe", "creatures3.exe", "lc2e.exe", "c2e.exe",
        "engine",     "dockingstation",     "creatures3",     "lc2e",     "c2e"};
    return names;
}

int EnginePidFromSharedMemory(const std::string& gameName) {
    using platform::SharedMemory;
    const auto memory =
        SharedMemory::Open(gameName + CreatureConnection::memorySuffix, SharedMemory::Access::Read);
    CreatureConnection::SharedMemoryHeader header;
    // Memory of that name may be shorter than a header; the size has to be checked before the copy
    // reads from it.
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
    // Folders are compared as text elsewhere, so "/games/ds/" has to become "/games/ds". For an
    // empty text the search gives npos, and npos + 1 is 0, which leaves it empty.
    return folder.substr(0, folder.find_last_not_of('/') + 1);
}

std::vector<GameInstallation> EnumerateRunningEngines() {
    const int announcedPort = CreatureConnection::DefaultSocketPort();
    auto engines = FindKnownEngines();
    const auto listeners = FindListeners(announcedPort, engines);
    // An engine with an unfamiliar program name is still found here, if it holds the announced
    // port and runs beside a machine.cfg.
    if (!HaveCommon(listeners, engines)) {
        const auto engine = std::ranges::find_if(listeners, RunsBesideMachineConfig);
        if (engine != listeners.end()) engines.push_back(*engine);
    }
    auto copies = CopiesWithMachineConfig(engines);
    // These point into the list of copies, which must neither grow nor be reordered until the
    // ports are set. That is why sorting comes last.
    std::vector<GameInstallation*> withoutSharedMemory;
    for (auto& copy : copies)
        if (EnginePidFromSharedMemory(copy.gameName) == 0) withoutSharedMemory.push_back(&copy);
    FindPorts(withoutSharedMemory, engines, announcedPort, listeners);
    std::ranges::for_each(copies, JudgeConnection);
    std::sort(copies.begin(), copies.end(), [](const GameInstallation& a, const GameInstallation& b) {
        return std::tie(a.gameName, a.directory) < std::tie(b.gameName, b.directory);
    });
    return copies;
}

std::vector<EngineRecord> ReachableEngines() {
    std::vector<EngineRecord> engines;
    for (const auto& copy : EnumerateRunningEngines()) {
        if (!copy.connectable) continue;
        engines.push_back({GameVersionFromGameName(copy.gameName), copy.gameName, copy.directory,
                           copy.processId, copy.port});
    }
    for (const auto& name : KnownGameNames()) {
        const int owner = EnginePidFromSharedMemory(name);
        // Adds engines that share memory but were not listed as copies, for instance because their
        // folder has no machine.cfg. The process id keeps those already listed from appearing
        // twice.
        if (owner == 0 || std::ranges::count(engines, owner, &EngineRecord::processId) != 0) continue;
        engines.push_back({GameVersionFromGameName(name), name, ProcessWorkingDirectory(owner), owner});
    }
    const int port = CreatureConnection::DefaultSocketPort();
    if (std::ranges::count(engines, port, &EngineRecord::port) == 0 && platform::ListeningSocket(port) != 0)
        engines.push_back({.port = port});
    // Done at the end so that records from every source above get their socket, which later tells
    // this run from the next one on the same port.
    for (auto& engine : engines)
        if (engine.port != 0) engine.listener = platform::ListeningSocket(engine.port);
    return engines;
}

bool IsSameCopy(const EngineRecord& engine, const GameInstallation& copy) {
    return engine.directory == copy.directory &&
           (engine.gameName == copy.gameName || copy.gameName == unknownGame);
}

std::optional<EngineRecord> FindEngineAgain(const EngineRecord& engine) {
    if (StillListens(engine)) return engine; // it need not be among those that are found by name
    if (engine.version == GameVersion::C1 || engine.version == GameVersion::C2)
        return FindLegacyEngineAgain(engine);
    // Without a folder nothing links a later run to this record.
    if (engine.directory.empty()) return std::nullopt;
    auto engines = ReachableEngines();
    // A later run must be reached in the same way: a record with port 5000 may be followed by one
    // on port 5003, but not by one with shared memory.
    std::erase_if(engines, [&](const EngineRecord& other) {
        return other.directory != engine.directory || (other.port == 0) != (engine.port == 0);
    });
    if (engines.empty()) return std::nullopt;
    // If several runs share the folder, the one on the announced port wins, as that is the last to
    // have started.
    const auto announced =
        std::ranges::find(engines, CreatureConnection::DefaultSocketPort(), &EngineRecord::port);
    return announced == engines.end() ? engines.front() : *announced;
}

bool StillRuns(const EngineRecord& run) {
    if (run.listener != 0) return StillListens(run);
    // A record with neither listener nor process id counts as running, since there is nothing to
    // check it by.
    return run.processId == 0 || platform::IsProcessRunning(run.processId);
}

EngineRecord LatestRun(const EngineRecord& engine) {
    // Only process id, port and listener are ever renewed. If no newer run is found the record
    // comes back unchanged, even when its engine has ended, so whether it lives is a question for
    // StillRuns.
    EngineRecord latest = engine;
    if (engine.port == 0) {
        // Another copy may have its name now.
        const int owner = engine.gameName.empty() ? 0 : EnginePidFromSharedMemory(engine.gameName);
        if (owner != 0 && ProcessWorkingDirectory(owner) == engine.directory) latest.processId = owner;
    } else if (const auto run = FindEngineAgain(engine)) {
        latest.processId = run->processId;
        latest.port = run->port;
        latest.listener = run->listener;
    }
    return latest;
}

bool IsStillThatRun(const EngineRecord& told, const EngineRecord& current) {
    const bool isSameGame = current.NamesOnlyGame() && current.GetGame().IsSameAs(told.GetGame());
    // If process 100 has told something and the engine now runs as 200 in the same folder, the
    // latest record differs and the answer is no. An engine that ended without a successor leaves
    // the record equal.
    return (current == told || isSameGame) && LatestRun(told) == told;
}

std::string GameNameOnPort(int port) {
    const auto copies = EnumerateRunningEngines();
    const auto copy = std::ranges::find(copies, port, &GameInstallation::port);
    return copy == copies.end() ? "" : copy->gameName;
}

std::string FindRunningEngineDirectory() {
    // Shared memory goes first, then a listener beside a machine.cfg. The last resort is the first
    // process with a fitting program name, whose folder is not checked for that file.
    for (const auto& name : KnownGameNames())
        if (const int owner = EnginePidFromSharedMemory(name)) return ProcessWorkingDirectory(owner);
    const auto engines = FindEngineProcesses();
    for (const int listener : FindListeners(CreatureConnection::DefaultSocketPort(), engines))
        if (RunsBesideMachineConfig(listener)) return ProcessWorkingDirectory(listener);
    return engines.empty() ? "" : ProcessWorkingDirectory(engines.front());
}

bool MayLegacyGameListen(GameVersion version) {
    return std::ranges::any_of(LegacyListeners(), [&](const platform::Listener& listener) {
        const GameVersion answer = AskLegacyGame(listener);
        // A silent listener counts for either game, as it may be one that is still starting.
        return answer == version || answer == GameVersion::None;
    });
}

bool DoesLegacyGameListen(GameVersion version) {
    return std::ranges::count(LegacyListeners(), version, AskLegacyGame) > 0;
}
