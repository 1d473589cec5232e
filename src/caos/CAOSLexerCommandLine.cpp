#include <algorithm>

#include "app/AsciiText.h"
#include "caos/CAOSLexer.h"
#include "caos/CAOSLexerScan.h"
#include "caos/TokenEnds.h"
#include "commandline/SnippetStore.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

CAOSStyle SlashCommandStyle(const CAOSLexer& lexer, std::string_view command) {
    const wxString name = wxString::FromUTF8(command.data(), command.size());
    if (name.empty()) return CAOSStyle::Unknown;
    const auto isName = [&](const wxString& other) { return name.CmpNoCase(other) == 0; };
    if (lexer.builtinSlashNames && std::ranges::any_of(*lexer.builtinSlashNames, isName))
        return CAOSStyle::SlashBuiltin;
    if (lexer.snippetStore &&
        std::ranges::any_of(lexer.snippetStore->Snippets(), isName, &SnippetEntry::name))
        return CAOSStyle::SlashSnippet;
    return CAOSStyle::Unknown;
}

} // namespace

std::size_t StyledBytes::SubstitutionNameEnd(std::size_t dollar) const {
    std::size_t end = dollar + 1;
    while (end < text.size() && IsAsciiWordByte(text[end]))
        ++end;
    return end;
}

const SnippetEntry* StyledBytes::FindSubstitution(std::size_t dollar, std::size_t& end) const {
    const std::size_t length = std::min(SubstitutionNameEnd(dollar) - dollar - 1, longestSubstitutionName);
    std::size_t matched = 0;
    const SnippetEntry* found =
        store->ScanSubstitutionName(wxString::FromUTF8(text.data() + dollar + 1, length), matched);
    end = dollar + 1 + matched;
    return found;
}

void StyledBytes::StyleWithSubstitutions(std::size_t from, std::size_t to, CAOSStyle base,
                                         CAOSStyle unknown) {
    Paint(from, to, base);
    if (!store) return;
    const std::string_view range = text.substr(0, to);
    for (std::size_t dollar = range.find('$', from); dollar < to; dollar = range.find('$', dollar)) {
        if (text.substr(dollar).starts_with("$$")) {
            dollar += 2;
            continue;
        }
        std::size_t end = 0;
        const bool isKnown = FindSubstitution(dollar, end);
        if (!isKnown) end = SubstitutionNameEnd(dollar);
        Paint(dollar, end, isKnown ? CAOSStyle::Substitution : unknown);
        dollar = end;
    }
}

std::string StyleSlashLine(const CAOSLexer& lexer, std::string_view text) {
    const std::size_t slash = text.find('/');
    std::size_t at = std::min(text.find_first_of(blanks, slash), text.size());
    const CAOSStyle command = SlashCommandStyle(lexer, text.substr(slash + 1, at - slash - 1));
    const bool isSnippet = command == CAOSStyle::SlashSnippet;

    StyledBytes bytes(text, isSnippet ? lexer.snippetStore : nullptr);
    bytes.Paint(slash, at, command);
    while ((at = text.find_first_not_of(blanks, at)) < text.size()) {
        std::size_t end =
            std::min(text.find_first_of(text[at] == '"' ? "\"\r\n" : "\" \t\r\n", at + 1), text.size());
        if (text[at] == '"') {
            if (end < text.size() && text[end] == '"') ++end;
            bytes.StyleWithSubstitutions(at, end, CAOSStyle::String, CAOSStyle::String);
        } else if (NumberEnd(text.substr(0, end), at) == end) {
            bytes.Paint(at, end, CAOSStyle::Number);
        } else {
            bytes.StyleWithSubstitutions(at, end, CAOSStyle::Default, CAOSStyle::Unknown);
        }
        at = end;
    }
    return std::move(bytes.styles);
}
