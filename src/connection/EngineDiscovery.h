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

// Whether the engine runs in this copy.
inline bool IsSameCopy(const EngineRecord& engine, const GameInstallation& copy) {
    return engine.gameName == copy.gameName && engine.directory == copy.directory;
}

// Whom to ask for a C3-era game:
// 1. the selected copy, or nobody while it cannot be reached. It gives way only when it is of another game
//    and the one that is asked for runs;
// 2. the copy last used for this game, while it runs. Once it has ended, another copy takes its place only
//    for somebody who looks for any;
// 3. the engine that comes closest to this game; when that is of another game, the copy last used for that.
//    Without any it is the port that the last native engine has announced.
std::optional<EngineRecord> ChooseEngine(GameVersion version, Copies copies = Copies::Meant);

// Why that gives nobody, for the user to read; empty when it gives an engine.
std::string WhyNobodyIsChosen(GameVersion version);

// The copy last used for a game is the one that the main window has turned to. There is one for each game in
// the whole process, and every thread may ask for it.
void RememberEngine(const EngineRecord& engine);
void ForgetEngines();
std::optional<EngineRecord> LastUsedEngine(GameVersion version); // it need not run

// Whether the copy that the user means by this game runs, busy or not: the selected one, else the last used.
bool IsMeantCopyRunning(GameVersion version);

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

// The process that answers to a game name over shared memory, or 0.
int EnginePidFromSharedMemory(const std::string& gameName);

std::string ProcessWorkingDirectory(int processId);
