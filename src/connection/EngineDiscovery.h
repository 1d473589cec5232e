#pragma once

#include <optional>
#include <string>
#include <vector>

#include "connection/EngineRecord.h"
#include "connection/GameInstallation.h"

// Finds the engines that run on this machine, above all those of the C3-era games. Nothing here disturbs an
// engine or waits for it more than a moment, and a probe that fails gives 0, an empty text or an empty list.

// Lower-case.
const std::vector<std::string>& EngineExecutableNames();

// Every running engine whose working folder holds a machine.cfg, sorted by game name and then by folder.
std::vector<GameInstallation> EnumerateRunningEngines();

// Everybody who may answer as a C3-era engine. One that only listens on the announced port has no version.
std::vector<EngineRecord> ReachableEngines();

// Whether the engine runs in this copy. Where machine.cfg doesn't name the game, only the engine has a name.
bool IsSameCopy(const EngineRecord& engine, const GameInstallation& copy);

// The run of this engine that can be reached now: the one that the record names, or a later one in its
// folder.
std::optional<EngineRecord> FindEngineAgain(const EngineRecord& engine);

// Whether this very run lives, busy or not.
bool StillRuns(const EngineRecord& run);

// The record of the last run that is known; another one once the engine was started again.
EngineRecord LatestRun(const EngineRecord& engine);

// Whether what `told` has told still holds for `current`, the engine of a window. Without a connection that
// only names the game.
bool IsStillThatRun(const EngineRecord& told, const EngineRecord& current);

// Empty when no known copy listens there.
std::string GameNameOnPort(int port);

std::string FindRunningEngineDirectory();

// Whether an engine listens that can be Creatures 1 or 2: it has answered so or does not answer.
bool MayLegacyGameListen(GameVersion version);
// Whether it has answered so.
bool DoesLegacyGameListen(GameVersion version);

// The process that answers to a game name over shared memory, or 0.
int EnginePidFromSharedMemory(const std::string& gameName);

std::string ProcessWorkingDirectory(int processId);
