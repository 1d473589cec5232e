#pragma once

#include <string>
#include <vector>

#include "GameVersion.h"

class CAOSSyntax;

class TickBoundaryAnalyzer {
public:
    // The lines (from 0, ascending) after which the engine's tick probably ends while the first script runs.
    static std::vector<int> Compute(const std::string& text, const CAOSSyntax& syntax, GameVersion version);
};
