#pragma once

#include <vector>

#include <wx/string.h>

#include "GameVersion.h"

class CAOSSyntax;

// Reads a game's dictionary and which of its commands end a tick. False when the file knows no words.
bool LoadGameSyntax(CAOSSyntax& syntax, GameVersion version, const wxString& path);

// The dictionaries that the program itself has of a game, the best one first. The first can be damaged: it is
// a copy of what the installed game had.
std::vector<wxString> OwnDictionaries(GameVersion version);
