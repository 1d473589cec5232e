#pragma once

#include <optional>
#include <string>
#include <vector>

#include "connection/EngineRecord.h"
#include "connection/GameInstallation.h"

// Which of the engines that run is meant. What is kept here is kept once for the whole process, and every
// thread may ask for it.

// The selected copy is the one that the user pinned the program to.
void SelectGameInstallation(const GameInstallation& installation);
void ClearGameInstallation();
std::optional<GameInstallation> SelectedGameInstallation();

// Whether the engine that answers to the selected copy's name is that very copy. False when none is selected.
bool SelectedCopyIsRunning();

// Whether this engine runs in the selected copy and only it can tell the game: machine.cfg doesn't.
bool NamesSelectedCopy(const EngineRecord& engine);

std::string SelectedMachineConfigPath();

// Brings the selected copy up to date from a fresh list of running engines.
void RefreshSelectedInstallation(const std::vector<GameInstallation>& running);

// The copy last used for a game is the one that the main window has turned to.
void RememberEngine(const EngineRecord& engine);
void ForgetEngines();
// Copies that were used on an earlier day, the last one first: those that run stand for their games again.
void RecallEngines(const std::vector<std::string>& folders);
std::optional<EngineRecord> LastUsedEngine(const NamedGame& game); // it need not run

// Whether the copy that the user means by this game runs, busy or not: the selected one, else the last used.
bool IsMeantCopyRunning(const NamedGame& game);

// Whom to ask for a C3-era game:
// 1. the selected copy, or nobody while it cannot be reached. It gives way only when it is of another game
//    and the one that is asked for runs;
// 2. the copy last used for this game, while it runs. Once it has ended, another copy takes its place only
//    for somebody who looks for any;
// 3. the engine that comes closest to this game; when that is of another game, the copy last used for that.
//    Without any it is the port that the last native engine has announced.
std::optional<EngineRecord> ChooseEngine(const NamedGame& game, Copies copies = Copies::Meant);

// "Docking Station in /games/ds": tells copies of one game apart.
std::string NameWithFolder(const EngineRecord& copy);

// Why that gives nobody, for the user to read; empty when it gives an engine.
std::string WhyNobodyIsChosen(const NamedGame& game);
