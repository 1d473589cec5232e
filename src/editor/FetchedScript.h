#pragma once

#include <string>

#include "search/ScriptTuple.h"

class CaosEditorPanel;
class IAppFrame;

// Shows a script of the running game in a new editor, under its title. `bytes` are the script as the engine
// gave it; the editor keeps them to tell later what the user has changed.
CaosEditorPanel* OpenFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate);

// Puts a script that was fetched anew into the editor that shows it.
void ReloadFetchedScript(CaosEditorPanel& editor, const std::string& bytes);
