#pragma once

#include <string>
#include <string_view>

namespace WorldPatch {

// The edited script with the game's commas and blanks between words that follow each other in both: some
// scripts separate their statements by blanks alone, while the editor gives each a line.
std::string KeepSeparators(const std::string& gameScript, const std::string& editedScript);

// The script with the words of `part` separated as they are there, when it holds them once: an injection puts
// commas between all statements.
std::string SeparateAsIn(std::string_view part, const std::string& script);

} // namespace WorldPatch
