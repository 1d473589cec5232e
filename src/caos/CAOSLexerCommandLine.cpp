/*
 * Styles a line that holds a slash command, one style per byte. The command's name is looked up
 * first, since its kind decides whether the arguments get a snippet store for substitutions. The
 * rest is then cut into quoted strings, numbers and other words, painted from left to right.
 */
#include <algorithm>

#include "app/SnippetStore.h"
#include "caos/CAOSLexer.h"
#include "caos/CAOSLexerScan.h"
#include "caos/TokenEnds.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

CAOSStyle SlashCommandStyle(const CAOSLexer& lexer, std::string_view command) {
    const wxString name = wxString::FromUTF8(command.data(), command.size());
    // A lone slash gives an empty name, and so do bytes that are not valid UTF-8.
    if (name.empty()) return CAOSStyle::Unknown;
    const auto isName = [&](const wxString& other) { return name.CmpNoCase(other) == 0; };
    // Built-in names are asked first, so a snippet of the same name does not change the style.
    if (lexer.builtinSlashNames && std::ranges::any_of(*lexer.builtinSlashNames, isName))
        return CAOSStyle::SlashBuiltin;
    if (lexer.snippetStore &&
        std::ranges::any_of(lexer.snippetStore->Snippets(), isName, &SnippetEntry::name))
        return CAOSStyle::SlashSnippet;
    return CAOSStyle::Unknown;
}

} // namespace

std::string StyleSlashLine(const CAOSLexer& lexer, std::string_view text) {
    const std::size_t slash = text.find('/');
    std::size_t at = std::min(text.find_first_of(blanks, slash), text.size());
    const CAOSStyle command = SlashCommandStyle(lexer, text.substr(slash + 1, at - slash - 1));
    const bool isSnippet = command == CAOSStyle::SlashSnippet;

    StyledBytes bytes(text, isSnippet ? lexer.snippetStore : nullptr);
    bytes.Paint(slash, at, command);
    while ((at = text.find_first_not_of(blanks, at)) < text.size()) {
        // A string runs over blanks up to its quote or the line's end. In /warp 12 "a b" it begins
        // at 9, the search stops at 13, and the closing quote moves the end to 14.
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
