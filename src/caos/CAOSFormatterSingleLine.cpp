/*
 * Joins the code of a text into a single line. JoinLines drops comments and empty lines and puts
 * the separator between the rest; SingleLine then removes the script header and the closing endm
 * if asked to. ToSingleLineWithEndm builds on the stripped form, so its result ends in one endm
 * that it adds itself.
 */
#include <algorithm>
#include <string>
#include <string_view>

#include "app/AsciiText.h"
#include "caos/CAOSFormatter.h"
#include "caos/CosScripts.h"
#include "caos/TokenEnds.h"

namespace {

std::string JoinLines(std::string_view text, char separator) {
    std::string result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = LineEnd(text, at);
        const std::string_view line = text.substr(at, end - at);
        const std::string_view code = TrimAscii(line.substr(0, CodeEnd(line)));
        if (!code.empty() && !result.empty()) result += separator;
        result += code;
        at = NextLine(text, end);
    }
    // What is left of line breaks stands in literals.
    std::ranges::replace_if(result, IsLineBreak, ' ');
    return result;
}

std::string WithoutClosingEndm(std::string code) {
    constexpr std::string_view endm = "endm";
    if (code.size() < endm.size()) return code;
    std::size_t length = code.size() - endm.size();
    if (ToLowerCopy(code.substr(length)) != endm) return code;
    // Without a separator before it, endm is the tail of a longer word and stays. For "stop endm"
    // length is 5, and the loop below lowers it to 4, leaving "stop".
    if (length > 0 && !IsCaosSeparator(code[length - 1])) return code;
    while (length > 0 && IsCaosSeparator(code[length - 1]))
        --length;
    code.resize(length);
    return code;
}

wxString SingleLine(const wxString& text, char separator, bool stripScriptLines) {
    std::string code = JoinLines(text.utf8_string(), separator);
    if (stripScriptLines) code = WithoutClosingEndm(WithoutScriptHeader(code));
    // What stood behind a header in its line.
    code.erase(0, std::ranges::find_if_not(code, IsCaosSeparator) - code.begin());
    return wxString::FromUTF8(code);
}

} // namespace

wxString CAOSFormatter::ToSingleLine(const wxString& text) {
    return SingleLine(text, ',', true);
}

wxString CAOSFormatter::ToSingleLineWithEndm(const wxString& text) {
    const wxString code = ToSingleLine(text);
    // A text without code gives a bare endm, with no comma before it.
    return code.empty() ? wxString("endm") : code + ",endm";
}

wxString CAOSFormatter::JoinCodeLines(const wxString& text, bool stripScriptLines) {
    return SingleLine(text, ' ', stripScriptLines);
}
