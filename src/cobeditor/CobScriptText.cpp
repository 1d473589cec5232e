#include "cobeditor/CobScriptText.h"

#include <wx/arrstr.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/Preferences.h"
#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "cobeditor/CobNodes.h"

namespace {

constexpr char comment = '*';

bool HasComment(const std::string& script) {
    return script.find(comment) != std::string::npos;
}

// Scripts of Creatures 1 can hold some.
std::string WithoutZeroBytes(std::string script) {
    std::erase(script, '\0');
    return script;
}

std::string_view WithoutSeparatorsAtEnd(std::string_view script) {
    while (!script.empty() && IsCaosSeparator(script.back()))
        script.remove_suffix(1);
    return script;
}

bool EndsWithEndm(std::string_view script) {
    script = WithoutSeparatorsAtEnd(script);
    return script.size() >= 4 && ToLowerCopy(script.substr(script.size() - 4)) == "endm";
}

// Event scripts may leave out their last word; the other kinds have none.
bool LacksEndm(const std::string& script, const NodeKey& key) {
    return key.kind == CobNode::EventScript && !EndsWithEndm(script);
}

// The lines without their indentation, in one line when no comment needs an end.
wxString JoinLines(const wxString& text) {
    wxArrayString lines;
    for (wxString line : wxSplit(text, '\n', '\0')) {
        line.Trim().Trim(false);
        if (!line.empty()) lines.push_back(line);
    }
    return wxJoin(lines, text.Contains(comment) ? '\n' : ',', '\0');
}

// Takes the word away that the layout has added.
void DropEndm(std::string& script) {
    if (!EndsWithEndm(script) || HasComment(script.substr(script.rfind('\n') + 1))) return;
    const std::size_t start = WithoutSeparatorsAtEnd(script).size() - 4;
    if (start > 0 && !IsCaosSeparator(script[start - 1])) return;
    script.resize(WithoutSeparatorsAtEnd(std::string_view(script).substr(0, start)).size());
}

} // namespace

wxString LayOutCobScript(const std::string& script, const NodeKey& key, const CAOSSyntax& syntax) {
    std::string whole = WithoutZeroBytes(script);
    if (LacksEndm(whole, key)) {
        if (HasComment(whole))
            whole += '\n'; // it may be the last thing there
        else if (!whole.empty() && !whole.ends_with(','))
            whole += ',';
        whole += "endm";
    }
    return LayOutScript(DecodeCreaturesText(whole), syntax, ScriptLayout::OfFiles(CurrentPreferences()));
}

CobScripts CollectCobScripts(const CobDocument& document) {
    CobScripts scripts;
    for (const DocumentNode& node : ListCobNodes(document))
        if (const std::string* script = FindCobScript(document, node.key)) scripts[node.key] = *script;
    return scripts;
}

bool StoreCobText(CobDocument& document, const CobScripts& file, const NodeKey& key, const wxString& text,
                  const CAOSSyntax& syntax, wxString& error) {
    std::string* script = FindCobScript(document, key);
    if (!script) return true;
    std::string entered;
    wxString unsupported;
    if (!EncodeCreaturesText(JoinLines(text), entered, &unsupported))
        return Fail(error, FormatUnsupportedCharsMessage(unsupported));
    if (LacksEndm(WithoutZeroBytes(*script), key)) DropEndm(entered);
    const auto isUnchanged = [&](const std::string& before) {
        return SayTheSame(WithoutZeroBytes(before), entered) || LayOutCobScript(before, key, syntax) == text;
    };
    const auto inFile = file.find(key);
    if (inFile != file.end() && isUnchanged(inFile->second))
        *script = inFile->second;
    else if (!isUnchanged(*script))
        *script = entered;
    return true;
}

bool SayTheSame(const std::string& script, const std::string& other) {
    if (HasComment(script) || HasComment(other)) return false;
    std::size_t at = 0;
    std::size_t otherAt = 0;
    for (;;) {
        const std::string_view token = NextToken(script, at);
        if (token != NextToken(other, otherAt)) return false;
        if (token.empty()) return true;
    }
}
