#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

class CAOSSyntax;

// A new removal section, with the scripts that stood behind the old one above it. `text` takes the place of
// everything from `start` to the end of the file.
struct RemovalScript {
    std::size_t start = 0; // in bytes
    std::string text;
    std::size_t section = 0; // where the new "rscr" stands in the file
};

// Undoes what the scripts install: ends their agents and deletes their event scripts. Empty when there is
// nothing to undo.
std::string GenerateRemovalCode(const std::vector<std::string>& texts, const CAOSSyntax& syntax,
                                int indentWidth);
// The same for a script file, where a section of its own does it.
std::optional<RemovalScript> GenerateRemovalScript(const std::string& fileText, const CAOSSyntax& syntax,
                                                   int indentWidth);
