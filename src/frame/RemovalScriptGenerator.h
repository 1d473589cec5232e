#pragma once

#include <cstddef>
#include <optional>
#include <string>

class CAOSSyntax;

// A new removal section, which takes the place of everything from `start` to the end of the file.
struct RemovalScript {
    std::size_t start = 0; // in bytes
    std::string text;
};

// Undoes what the file installs: ends its agents and deletes its event scripts. None when there is nothing to
// undo.
std::optional<RemovalScript> GenerateRemovalScript(const std::string& fileText, const CAOSSyntax& syntax,
                                                   int indentWidth);
