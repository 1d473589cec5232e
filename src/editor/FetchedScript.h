#pragma once

#include <string>

#include "ScriptTuple.h"

class CaosEditorPanel;
class IAppFrame;

// Whether a script that arrives may come to the front. It opens behind while the user is in a script.
bool MayActivateArrival();

// The editor that is open for a script of the running game; null when there is none.
CaosEditorPanel* FindLiveScript(IAppFrame& frame, const ScriptTuple& script, bool activate);

// Shows what the game has just given for a script, or nothing new when it gave none: in the editor that is
// open for it, which keeps its text when that has edits, or else in a new one. An editor that was open when
// the game was asked does not open again once the user has closed it.
CaosEditorPanel* ShowFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate, bool wasOpen);

// Says that the game has not given a script. `reason` may be empty.
void ReportUnfetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& reason);

// Shows a script of the running game in a new editor, under its title. `bytes` are the script as the engine
// gave it; the editor keeps them to tell later what the user has changed.
CaosEditorPanel* OpenFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate);

// Puts a script that was fetched anew into the editor that shows it.
void ReloadFetchedScript(CaosEditorPanel& editor, const std::string& bytes);
