#pragma once

#include <string>
#include <vector>

#include "GameVersion.h"
#include "caos/CAOSDiagnostic.h"

class CAOSSyntax;

// The mistakes of a whole file, in its code and in the directives at its head, by line.
std::vector<CAOSDiagnostic> CheckCaosFile(const std::string& text, const CAOSSyntax& syntax,
                                          GameVersion game);
