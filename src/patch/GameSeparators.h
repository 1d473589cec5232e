#pragma once

#include <string>

namespace WorldPatch {

// The edited script with the game's commas and blanks between words that follow each other in both: some
// scripts separate their statements by blanks alone, while the editor gives each a line.
std::string KeepSeparators(const std::string& gameScript, const std::string& editedScript);

} // namespace WorldPatch
