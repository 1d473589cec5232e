/*
 * Gathers the descriptions of variables from a text into one map, then looks words up in it. The
 * lookup needs the text again to learn which script a line belongs to, since variables of one
 * script are stored under its header.
 */
#include "editor/VariableHelp.h"

#include "caos/ScriptRanges.h"
#include "caos/VariableDescriptions.h"

namespace {

std::string FindIn(const VariableHelp& help, const std::string& key) {
    const auto found = help.find(key);
    return found == help.end() ? "" : found->second;
}

} // namespace

VariableHelp CollectVariableHelp(const std::string& text, const std::set<std::string>& namedWords) {
    VariableHelp help;
    for (const auto& [key, comment] : CollectMetadata(text))
        help[key] = comment.description;
    // Runs second, so an indexed variable replaces an entry of the same key. An alias "speed" with
    // the description "in pixels" becomes "speed - in pixels"; one alone goes without the dash.
    for (const VariableDescriptions::VarMeta& meta : ScriptMetadataList(text, namedWords)) {
        if (meta.kind != VariableDescriptions::VarKind::Indexed) continue;
        const bool hasBoth = !meta.alias.empty() && !meta.description.empty();
        help[meta.key] = meta.alias + (hasBoth ? " - " : "") + meta.description;
    }
    return help;
}

std::string FindVariableHelp(const VariableHelp& help, const std::string& text, const std::string& word,
                             int line) {
    if (!IsUsableVariableAlias(word)) {
        const std::vector<ScriptRange> scripts = FindScriptRanges(text);
        // In script 2 21 30000 9 the word va00 is first sought as "scrp 2 21 30000 9 va00".
        // Outside of scripts, or when that has no help, the bare word is tried.
        if (const int script = ScriptAt(scripts, line); script >= 0) {
            const ScriptHeader& header = scripts[static_cast<std::size_t>(script)].header;
            const std::string own = FindIn(help, ScriptHeaderText(header) + ' ' + word);
            if (!own.empty()) return own;
        }
    }
    return FindIn(help, word);
}
