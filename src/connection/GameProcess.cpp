/*
 * Tells whether a game runs and in which process, and names a running game when none is given.
 * Creatures 1 and 2 are recognised by their executable's name or by a check for listening, C3-era
 * games by the engine that ChooseEngine gives and the list of running engines.
 */
#include "connection/GameProcess.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/MachineConfig.h"
#include "platform/ListeningSocket.h"
#include "platform/ProcessInfo.h"

namespace {

// The names passed in must be lower case, because only the process's own name is lowered.
int FindProcess(const std::vector<std::string>& executableNames) {
    for (const platform::ProcessEntry& process : platform::ListProcesses())
        if (std::ranges::count(executableNames, ToLowerCopy(process.executableName)) > 0) return process.id;
    return 0;
}

} // namespace

int FindGameProcess(const NamedGame& game) {
    if (game.version == GameVersion::C1) return FindProcess({"creatures.exe"});
    if (game.version == GameVersion::C2) return FindProcess({"creatures2.exe"});
    const auto engine = ChooseEngine(game);
    if (!engine) return 0;
    if (engine->processId != 0) return engine->processId;

    const std::vector<GameInstallation> engines = EnumerateRunningEngines();
    if (engines.empty()) return FindProcess(EngineExecutableNames());
    // The chosen engine has no process id here, so a running engine of the same game is preferred,
    // else the first one listed. The list cannot be empty at this point.
    const auto own = std::ranges::find_if(
        engines, [&](const GameInstallation& engine) { return GameOf(engine).IsSameAs(game); });
    return (own == engines.end() ? engines.front() : *own).processId;
}

bool IsGameRunning(const NamedGame& game) {
    if (IsC3Era(game.version)) {
        const auto engine = ChooseEngine(game);
        // ChooseEngine may give another game's engine, hence the comparison. An engine without a
        // process id still counts when its port is listened on.
        return engine && engine->GetGame().IsSameAs(game) &&
               (engine->processId != 0 || platform::ListeningSocket(engine->port) != 0);
    }
    return FindGameProcess(game) != 0 || MayLegacyGameListen(game.version);
}

bool IsAnyCopyRunning(const NamedGame& game) {
    if (!IsC3Era(game.version)) return IsGameRunning(game);
    const auto isOfThatGame = [&](const GameInstallation& copy) { return GameOf(copy).IsSameAs(game); };
    return std::ranges::any_of(EnumerateRunningEngines(), isOfThatGame) || IsMeantCopyRunning(game);
}

NamedGame FindRunningGame() {
    // Later games come first, and copies that cannot be connected to are skipped. A copy of
    // unknown name is reported as plain C3.
    for (const GameInstallation& copy : EnumerateRunningEngines())
        if (copy.connectable) return copy.gameName == unknownGame ? GameVersion::C3 : GameOf(copy);
    for (const GameVersion game : {GameVersion::C2, GameVersion::C1})
        if (IsGameRunning(game)) return game;
    return {};
}

std::vector<NamedGame> FindLegacyGames() {
    std::vector<NamedGame> games;
    for (const GameVersion game : {GameVersion::C2, GameVersion::C1})
        if (FindGameProcess(game) != 0 || DoesLegacyGameListen(game)) games.emplace_back(game);
    return games;
}
