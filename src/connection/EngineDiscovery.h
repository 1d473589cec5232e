#pragma once

#include <string>
#include <vector>

#include "connection/GameInstallation.h"

// Finds the C3-era engines that run on this machine. Nothing here waits for an engine or disturbs it, and a
// probe that fails gives 0, an empty text or an empty list.

// Lower-case.
const std::vector<std::string>& EngineExecutableNames();

// Every running engine whose working folder holds a machine.cfg, sorted by game name and then by folder.
std::vector<GameInstallation> EnumerateRunningEngines();

// Where to meet a game over TCP: the port of the selected copy or, when none is selected, of the copy that
// comes closest to this game. Without any it is the port that the last native engine has announced.
int FindEnginePort(const std::string& gameName);

// An empty record when no known copy listens there.
GameInstallation FindEngineOnPort(int port);

std::string FindRunningEngineDirectory();

// The process that answers to a game name over shared memory, or 0.
int EnginePidFromSharedMemory(const std::string& gameName);

std::string ProcessWorkingDirectory(int processId);
