#include "caos/ScriptLayout.h"

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"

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

wxString LayOutEventScript(const wxString& text, const ScriptTuple& script, const CAOSSyntax& syntax,
                           const ScriptLayout& layout) {
    return CAOSFormatter::FormatScript(text, syntax, script.family, script.genus, script.species,
                                       script.event, layout.indentWidth, layout.indentComments,
                                       layout.useTabs);
}

wxString DecodeFetchedScript(const std::string& bytes) {
    std::string_view text = bytes;
    while (text.ends_with('\0'))
        text.remove_suffix(1);
    text = TrimAscii(text);
    // Creatures 2 puts its replies between "|" characters.
    if (text.starts_with('|')) text.remove_prefix(1);
    if (text.ends_with('|')) text.remove_suffix(1);
    return DecodeCreaturesText(std::string(text));
}

wxString LayOutFetchedScript(const std::string& bytes, const ScriptTuple& script, const CAOSSyntax& syntax,
                             const ScriptLayout& layout) {
    return LayOutEventScript(DecodeFetchedScript(bytes), script, syntax, layout);
}
