/*
 * Paints a directive line: its two-byte mark and name, then either the value behind an equals sign
 * or the quoted strings behind the name.
 */
#include <algorithm>

#include "caos/CAOSLexerScan.h"
#include "caos/DirectiveReader.h"
#include "caos/TokenEnds.h"

namespace {

void PaintTagValue(StyledBytes& bytes, std::string_view line, std::size_t start) {
    const bool isString = start < line.size() && line[start] == '"';
    const std::size_t end =
        isString ? StringEnd(line, start) : std::min(line.find_first_of(" \t", start), line.size());
    if (isString) bytes.Paint(start, end, CAOSStyle::String);
    // The integer test comes after the string's paint, so it has the last word on a quoted value
    // too. An empty value is fine: start may equal the line's length, but beyond it substr throws.
    if (IsDirectiveInteger(line.substr(start, end - start))) bytes.Paint(start, end, CAOSStyle::Number);
    bytes.Keep(end, line.size());
}

} // namespace

void PaintDirective(StyledBytes& bytes, std::size_t start, std::size_t end) {
    // Only the end is cut off, so offsets in the line are also offsets in the whole text, as Paint
    // needs them.
    const std::string_view line = bytes.text.substr(0, end);
    const DirectiveParts parts = SplitDirective(line, start);
    bytes.Paint(start, start + 2, CAOSStyle::Directive);
    bytes.Paint(parts.nameStart, parts.nameEnd, CAOSStyle::Directive);
    if (parts.equals < end) return PaintTagValue(bytes, line, parts.valueStart);

    for (std::size_t at = line.find('"', parts.nameEnd); at < end; at = line.find('"', at)) {
        const std::size_t stringEnd = StringEnd(line, at);
        bytes.Paint(at, stringEnd, CAOSStyle::String);
        at = stringEnd;
    }
}
