#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// What stands at a place in the source of a script, as an engine keeps it.
struct SourceStatement {
    std::string_view statement; // between two commas or line ends, without blanks around it
    std::string_view word;      // from the place on
};

// Both are empty when the offset lies outside the source.
SourceStatement FindStatementAt(std::string_view source, int offset);

// Where that place stands in a UTF-8 text with the same code, whatever its layout and its comments. None in
// another text, and for an offset outside the source.
std::optional<std::size_t> FindInSameCode(const std::string& source, int offset, const std::string& text);
