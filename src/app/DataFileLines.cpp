/*
 * Turns a data file into UTF-8 lines and reads numbers from their fields. Text without a
 * byte-order mark is tried as UTF-8 before Windows-1252, so that the splitting has to deal with
 * one encoding. Empty lines and lines that begin with # are dropped, and a failed read leaves the
 * list empty.
 */
#include "app/DataFileLines.h"

#include <charconv>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"

namespace {

bool HasByteOrderMark(const std::vector<std::uint8_t>& bytes) {
    const auto begins = [&](std::initializer_list<std::uint8_t> mark) {
        return bytes.size() >= mark.size() && std::equal(mark.begin(), mark.end(), bytes.begin());
    };
    return begins({0xEF, 0xBB, 0xBF}) || begins({0xFF, 0xFE}) || begins({0xFE, 0xFF});
}

wxString DecodeDataFile(const std::vector<std::uint8_t>& bytes) {
    if (!HasByteOrderMark(bytes)) {
        // FromUTF8 gives an empty string for invalid UTF-8, which is the sign to fall back. An
        // empty file goes the same way.
        const wxString text = wxString::FromUTF8(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        if (!text.empty()) return text;
    }
    return DecodeTextFileBytes(bytes);
}

} // namespace

bool ReadDataFileLines(const wxString& path, std::vector<std::string>& lines) {
    lines.clear();
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(path, bytes, error)) return false;

    const std::string text = DecodeDataFile(bytes).utf8_string();
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        std::string_view line(text.data() + begin, end - begin);
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (!line.empty() && line.front() != '#') lines.emplace_back(line);
        begin = end + 1;
    }
    return true;
}

std::optional<std::int32_t> ReadLeadingNumber(std::string_view field) {
    while (!field.empty() && IsAsciiBlank(field.front()))
        field.remove_prefix(1);
    // from_chars accepts a minus but no plus. "+5" gives 5, "+-5" gives nothing, and "12abc" gives
    // 12.
    if (field.starts_with('+') && field.size() > 1 && IsAsciiDigit(field[1])) field.remove_prefix(1);

    std::int32_t number = 0;
    const auto result = std::from_chars(field.data(), field.data() + field.size(), number);
    if (result.ec != std::errc()) return std::nullopt;
    return number;
}
