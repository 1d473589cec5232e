#include "connection/GameProcess.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "platform/ListeningSocket.h"
#include "platform/ProcessInfo.h"

namespace {

int FindProcess(const std::vector<std::string>& executableNames) {
    for (const platform::ProcessEntry& process : platform::ListProcesses())
        if (std::ranges::count(executableNames, ToLowerCopy(process.executableName)) > 0) return process.id;
    return 0;
}

} // namespace

int FindGameProcess(GameVersion game) {
    if (game == GameVersion::C1) return FindProcess({"creatures.exe"});
    if (game == GameVersion::C2) return FindProcess({"creatures2.exe"});
    const auto engine = ChooseEngine(game);
    if (!engine) return 0;
    if (engine->processId != 0) return engine->processId;

    const std::vector<GameInstallation> engines = EnumerateRunningEngines();
    if (engines.empty()) return FindProcess(EngineExecutableNames());
    const auto own = std::ranges::find_if(engines, [&](const GameInstallation& engine) {
        return GameVersionFromGameName(engine.gameName) == game;
    });
    return (own == engines.end() ? engines.front() : *own).processId;
}

bool IsGameRunning(GameVersion game) {
    if (IsC3Era(game)) {
        const auto engine = ChooseEngine(game);
        return engine && engine->version == game &&
               (engine->processId != 0 || platform::ListeningSocket(engine->port) != 0);
    }
    return FindGameProcess(game) != 0 || MayLegacyGameListen(game);
}

bool IsAnyCopyRunning(GameVersion game) {
    if (!IsC3Era(game)) return IsGameRunning(game);
    const auto isOfThatGame = [&](const GameInstallation& copy) {
        return GameVersionFromGameName(copy.gameName) == game;
    };
    return std::ranges::any_of(EnumerateRunningEngines(), isOfThatGame);
}
