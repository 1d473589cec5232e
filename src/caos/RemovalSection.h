#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// The removal section of a script file: all that stands behind its "rscr". Whoever takes the file over makes
// a remove script of it.

// Where the word "rscr" stands.
std::optional<std::size_t> FindRemovalSection(std::string_view text);

// Where another script belongs: above the removal section and its comments, else at the end of the text.
std::size_t PlaceForNewScript(std::string_view text);

// Moves the scripts that stand behind the removal section to that place, each with the comments above it.
std::string WithScriptsAboveRemoval(const std::string& text);
