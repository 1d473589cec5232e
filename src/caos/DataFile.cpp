/*
 * Reads data files whole or as lines, and takes single lines apart into fields and numbers.
 */
#include "caos/DataFile.h"

#include <charconv>

#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"

bool ReadDataFile(const wxString& path, std::string& content) {
    // Keeps wxWidgets from logging a failure; the caller learns of it only by the result.
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(path, bytes, error)) return false;
    content.assign(bytes.begin(), bytes.end());
    return true;
}

bool ReadDataFileLines(const wxString& path, std::vector<std::string>& lines) {
    lines.clear();
    std::string content;
    if (!ReadDataFile(path, content)) return false;

    const std::string text = DecodeGameText(content).utf8_string();
    for (const std::string_view line : SplitLines(text))
        if (!line.empty() && !line.starts_with('#')) lines.emplace_back(line);
    return true;
}

// An empty field between bars counts, but one behind the last bar does not: "a||b|" gives "a", ""
// and "b".
bool TakeField(std::string_view& line, std::string_view& field) {
    if (line.empty()) return false;
    const auto bar = line.find('|');
    field = line.substr(0, bar);
    line.remove_prefix(bar == line.npos ? line.size() : bar + 1);
    return true;
}

std::optional<std::int32_t> ReadLeadingNumber(std::string_view field) {
    while (!field.empty() && IsAsciiBlank(field.front()))
        field.remove_prefix(1);
    // from_chars takes a minus sign but no plus. The digit is required so that "+-5" stays no
    // number. A value beyond 32 bits gives none either.
    if (field.size() > 1 && field[0] == '+' && IsAsciiDigit(field[1])) field.remove_prefix(1);

    std::int32_t number = 0;
    const auto result = std::from_chars(field.data(), field.data() + field.size(), number);
    if (result.ec != std::errc()) return std::nullopt;
    return number;
}
