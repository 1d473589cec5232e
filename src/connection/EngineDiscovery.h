#pragma once

#include <optional>
#include <string>
#include <vector>

#include "connection/EngineRecord.h"
#include "connection/GameInstallation.h"

// Finds the C3-era engines that run on this machine. Nothing here waits for an engine or disturbs it, and a
// probe that fails gives 0, an empty text or an empty list.

// Lower-case.
const std::vector<std::string>& EngineExecutableNames();

// Every running engine whose working folder holds a machine.cfg, sorted by game name and then by folder.
std::vector<GameInstallation> EnumerateRunningEngines();

// Whom to ask for a C3-era game: the selected copy or, when none is selected, the engine that comes closest
// to this game. Without any it is the port that the last native engine has announced. Nothing when the
// selected copy cannot be reached.
std::optional<EngineRecord> ChooseEngine(GameVersion version);

// The engine that runs in the folder of this one now.
std::optional<EngineRecord> FindEngineAgain(const EngineRecord& engine);

// Empty when no known copy listens there.
std::string GameNameOnPort(int port);

std::string FindRunningEngineDirectory();

// The process that answers to a game name over shared memory, or 0.
int EnginePidFromSharedMemory(const std::string& gameName);

std::string ProcessWorkingDirectory(int processId);
