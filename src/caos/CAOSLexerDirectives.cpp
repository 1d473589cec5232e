#include <algorithm>

#include "app/AsciiText.h"
#include "caos/CAOSLexerScan.h"
#include "caos/TokenEnds.h"

namespace {

bool IsBlank(char byte) {
    return byte == ' ' || byte == '\t';
}

std::size_t SkipBlanks(std::string_view line, std::size_t at) {
    while (at < line.size() && IsBlank(line[at]))
        ++at;
    return at;
}

std::size_t FindBlank(std::string_view line, std::size_t at) {
    while (at < line.size() && !IsBlank(line[at]))
        ++at;
    return at;
}

std::size_t FindEqualsSign(std::string_view line, std::size_t at) {
    bool isInQuotes = false;
    for (; at < line.size(); ++at) {
        if (line[at] == '"') isInQuotes = !isInQuotes;
        if (line[at] == '=' && !isInQuotes) break;
    }
    return at;
}

bool IsWholeNumber(std::string_view value) {
    if (value.starts_with('-')) value.remove_prefix(1);
    return !value.empty() && std::ranges::all_of(value, IsAsciiDigit);
}

} // namespace

// A directive is "name value value" or "key = value".
void PaintDirective(StyledBytes& bytes, std::size_t start, std::size_t end) {
    const std::string_view line = bytes.text.substr(0, end);
    bytes.Paint(start, start + 2, CAOSStyle::Directive);
    std::size_t at = SkipBlanks(line, start + 2);

    const std::size_t equals = FindEqualsSign(line, at);
    if (equals < end) {
        bytes.Paint(at, std::max(at, TrimAsciiEnd(line.substr(0, equals)).size()), CAOSStyle::Directive);
        at = SkipBlanks(line, equals + 1);
        const bool isString = at < end && line[at] == '"';
        const std::size_t valueEnd = isString ? StringEnd(line, at) : FindBlank(line, at);
        if (isString) bytes.Paint(at, valueEnd, CAOSStyle::String);
        if (IsWholeNumber(line.substr(at, valueEnd - at))) bytes.Paint(at, valueEnd, CAOSStyle::Number);
        bytes.Keep(valueEnd, end);
        return;
    }

    const std::size_t nameEnd = FindBlank(line, at);
    bytes.Paint(at, nameEnd, CAOSStyle::Directive);
    for (at = line.find('"', nameEnd); at < end; at = line.find('"', at)) {
        const std::size_t stringEnd = StringEnd(line, at);
        bytes.Paint(at, stringEnd, CAOSStyle::String);
        at = stringEnd;
    }
}
