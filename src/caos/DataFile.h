#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

// Reads a whole file of the language's data as it is. False when it cannot be read.
bool ReadDataFile(const wxString& path, std::string& content);

// The lines of a file of names, as UTF-8 and without empty lines and those that begin with "#". A file
// without a byte-order mark is read as UTF-8 when it is valid UTF-8, else as Windows-1252.
bool ReadDataFileLines(const wxString& path, std::vector<std::string>& lines);

// Cuts the next of a line's fields, which end at bars. False when nothing is left of the line.
bool TakeField(std::string_view& line, std::string_view& field);

// The number that a field begins with, after blanks and a sign; what follows its digits does not matter.
std::optional<std::int32_t> ReadLeadingNumber(std::string_view field);
