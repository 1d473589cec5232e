/*
 * Turns scripts between the forms in which engines, COB files and the editor hold them. Layout for
 * display is left to `CAOSFormatter`, which gets its settings from `ScriptLayout`. Bytes from an
 * engine first lose their frame and are then decoded and laid out. The other functions work on the
 * bytes themselves: they look for the closing "endm", add it, or reduce a script to one line or to
 * its bare code.
 */
#include "caos/ScriptLayout.h"

#include <algorithm>

#include <wx/textbuf.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/CosScripts.h"
#include "caos/TokenEnds.h"

namespace {

// Creatures 2 puts its replies between "|" characters.
std::string WithoutFrame(std::string_view reply) {
    // Zero bytes go first, as they would hide the blanks and the "|" at the end.
    while (reply.ends_with('\0'))
        reply.remove_suffix(1);
    reply = TrimAscii(reply);
    if (reply.starts_with('|')) reply.remove_prefix(1);
    if (reply.ends_with('|')) reply.remove_suffix(1);
    return std::string(reply);
}

} // namespace

ScriptLayout::ScriptLayout(const Preferences& preferences)
    : indentWidth(preferences.tabWidth), indentComments(preferences.indentComments),
      useTabs(preferences.indentUseTabs) {}

ScriptLayout ScriptLayout::OfFiles(const Preferences& preferences) {
    ScriptLayout layout(preferences);
    layout.indentWidth = 4;
    return layout;
}

wxString LayOutScript(const wxString& text, const CAOSSyntax& syntax, const ScriptLayout& layout) {
    return LayOutEventScript(text, {-1, -1, -1, -1}, syntax, layout);
}

wxString LayOutStoredScript(const wxString& text, const CAOSSyntax& syntax, const Preferences& preferences) {
    // Brings all line ends to "\n" first, so that the test for lines below also works for a text
    // with other line ends.
    const wxString lines = wxTextBuffer::Translate(text, wxTextFileType_Unix);
    const ScriptLayout layout = ScriptLayout::OfFiles(preferences);
    return CAOSFormatter::Reformat(lines, syntax, layout.indentWidth, lines.Contains("\n"),
                                   layout.indentComments, layout.useTabs);
}

wxString LayOutEventScript(const wxString& text, const ScriptTuple& script, const CAOSSyntax& syntax,
                           const ScriptLayout& layout) {
    return CAOSFormatter::FormatScript(text, syntax, script.family, script.genus, script.species,
                                       script.event, layout.indentWidth, layout.indentComments,
                                       layout.useTabs);
}

wxString DecodeFetchedScript(const std::string& bytes) {
    return DecodeCreaturesText(WithoutFrame(bytes));
}

wxString LayOutFetchedScript(const std::string& bytes, const ScriptTuple& script, const CAOSSyntax& syntax,
                             const ScriptLayout& layout) {
    return LayOutEventScript(DecodeFetchedScript(bytes), script, syntax, layout);
}

std::size_t FindEndm(std::string_view script) {
    constexpr std::string_view endm = "endm";
    std::size_t found = script.npos;
    std::size_t at = 0;
    // The last token that is no comment decides. In "endm * note" the comment is passed over and
    // the place stays; if code follows an "endm", the result goes back to `npos`.
    for (auto token = NextToken(script, at); !token.empty(); token = NextToken(script, at))
        if (!token.starts_with('*'))
            found = ToLowerCopy(token).ends_with(endm) ? at - endm.size() : script.npos;
    return found;
}

std::string WithEndm(std::string script) {
    std::erase(script, '\0'); // Creatures 1 can hold some
    if (FindEndm(script) != script.npos) return script;
    // A "*" anywhere is enough, even inside a string: a line break does no harm there, while a
    // comma behind a comment would become part of it.
    if (script.find('*') != script.npos)
        script += '\n'; // a comment may be the last thing there
    else if (!script.empty() && !script.ends_with(','))
        script += ',';
    // "stop" and "stop," both become "stop,endm", and an empty script becomes "endm" alone.
    return script + "endm";
}

wxString JoinCobLines(const wxString& text) {
    const std::string bytes = WithoutSectionWord(text.utf8_string());
    // Decided once for the whole text, so a single comment keeps all lines apart.
    const bool staysInLines = HasComment(bytes);
    std::string joined;
    for (std::size_t at = 0; at < bytes.size();) {
        const std::size_t end = LineEnd(bytes, at);
        std::string line(TrimAscii(std::string_view(bytes).substr(at, end - at)));
        if (!staysInLines) std::ranges::replace_if(line, IsLineBreak, ' ');
        // Empty lines add no separator. Without comments, "inst", a blank line and "  stop" become
        // "inst,stop".
        if (!line.empty() && !joined.empty()) joined += staysInLines ? '\n' : ',';
        joined += line;
        at = NextLine(bytes, end);
    }
    return wxString::FromUTF8(joined);
}

std::string BareScript(std::string_view script) {
    const std::string text = WithoutScriptHeader(WithoutFrame(script));
    std::string bare;
    std::size_t at = 0;
    // Each token gets one blank behind it, whatever stood there before, so that equal code gives
    // equal text.
    for (auto token = NextCosToken(text, at); !token.empty(); token = NextCosToken(text, at))
        bare.append(token) += ' ';
    const std::string endm = "endm ";
    // Compared with its blank, since the loop has put one behind the last token too. "stop endm "
    // leaves "stop ".
    if (ToLowerCopy(bare).ends_with(endm)) bare.resize(bare.size() - endm.size());
    return bare;
}

std::string StoredScript(const std::string& reply) {
    // An empty script stays empty and gets no "endm", so it can still be told from a real one.
    std::string script = WithoutFrame(reply);
    // Some replies leave out the end.
    if (!script.empty() && FindEndm(script) == script.npos) script += ",endm";
    return script;
}
