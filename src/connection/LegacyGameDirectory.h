#pragma once

#include <string>

// A folder that Creatures 1 (game 1) or Creatures 2 (any other number) has recorded at its installation, by
// the name of the value, such as "Main Directory". It ends in a separator; empty when there is none.
std::string ReadLegacyGameDirectory(int game, const std::string& valueName);
