#pragma once

#include <string>

#include "GameVersion.h"

class CAOSReference;
class CAOSSyntax;
class ValueDecodeInfo;

// For Creatures 1 and 2, as later games write theirs themselves: one web page with every command of a game,
// its syntax and description, and the game's value tables. 8-bit text, as the reference has it.
namespace CAOSGuideGenerator {

// The commands by name, under an index of letters.
std::string GenerateAlphabetical(const CAOSReference& reference, const CAOSSyntax& syntax,
                                 const ValueDecodeInfo& info, GameVersion game);
// The commands by category, and by name within each.
std::string GenerateCategorical(const CAOSReference& reference, const CAOSSyntax& syntax,
                                const ValueDecodeInfo& info, GameVersion game);

} // namespace CAOSGuideGenerator
