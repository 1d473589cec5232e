/*
 * Relates an offset in a script's source, as the engine keeps it, to its statement and to the same
 * place in a differently laid out text. Both functions find nothing for an offset outside the
 * source.
 */
#include "inspect/SourceStatement.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "caos/CosScripts.h"
#include "caos/ScriptLayout.h"
#include "editor/TextReplacement.h"

SourceStatement FindStatementAt(std::string_view source, int offset) {
    const auto place = static_cast<std::size_t>(offset);
    if (offset < 0 || place >= source.size()) return {};
    constexpr std::string_view separators = ",\n";
    // The search ends just before the place, so a place on a comma belongs to the statement in
    // front of it. In "setv va00 1,outv va00" offset 17 gives the statement "outv va00" and the
    // word "va00".
    const auto before = place == 0 ? source.npos : source.find_last_of(separators, place - 1);
    const std::size_t start = before == source.npos ? 0 : before + 1;
    const std::size_t end = std::min(source.find_first_of(separators, place), source.size());
    const std::string_view rest = source.substr(place);
    return {TrimAscii(source.substr(start, end - start)), rest.substr(0, rest.find_first_of(" \",[\n"))};
}

std::optional<std::size_t> FindInSameCode(const std::string& source, int offset, const std::string& text) {
    const auto place = static_cast<std::size_t>(offset);
    if (offset < 0 || place >= source.size()) return {};
    const auto toUtf8 = [](const std::string& bytes) { return DecodeCreaturesText(bytes).utf8_string(); };
    const std::string code = toUtf8(source);
    // Positions can be mapped only between texts with the same code.
    if (BareScript(code) != BareScript(text)) return {};
    const std::string body = WithoutScriptHeader(text);
    // The mapping counts from the start of the body, so the length of the header is added. The
    // offset is measured in UTF-8 as well, where one character of the source can take several
    // bytes.
    return text.size() - body.size() +
           MapPositionToReformattedText(code, body, toUtf8(source.substr(0, place)).size());
}
