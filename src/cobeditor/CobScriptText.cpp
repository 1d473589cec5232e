#include "cobeditor/CobScriptText.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/Preferences.h"
#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "cobeditor/CobNodes.h"

namespace {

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

// Takes the word away that the layout has added.
void DropEndm(std::string& script) {
    const std::size_t start = FindEndm(script);
    if (start == script.npos || HasComment(script.substr(start))) return;
    if (start > 0 && !IsCaosSeparator(script[start - 1])) return;
    script.resize(WithoutSeparatorsAtEnd(std::string_view(script).substr(0, start)).size());
}

} // namespace

wxString LayOutCobScript(const std::string& script, const NodeKey& key, const CAOSSyntax& syntax) {
    const std::string whole = key.kind == CobNode::EventScript ? WithEndm(script) : WithoutZeroBytes(script);
    return LayOutScript(DecodeCreaturesText(whole), syntax, ScriptLayout::OfFiles(CurrentPreferences()));
}

CobScripts CollectCobScripts(const CobDocument& document) {
    CobScripts scripts;
    for (const NodeKey& key : ListCobScripts(document))
        scripts[key] = *FindCobScript(document, key);
    return scripts;
}

bool StoreCobText(CobDocument& document, const CobScripts& file, const NodeKey& key, const wxString& text,
                  const CAOSSyntax& syntax, wxString& error) {
    std::string* script = FindCobScript(document, key);
    if (!script) return true;
    std::string entered;
    wxString unsupported;
    if (!EncodeCreaturesText(JoinCobLines(text), entered, &unsupported))
        return Fail(error, FormatUnsupportedCharsMessage(unsupported));
    // What is new keeps the word that its author sees.
    const std::string stored = WithoutZeroBytes(*script);
    const bool isNew = WithoutSeparatorsAtEnd(stored).empty() && !SayTheSame(entered, "endm");
    if (key.kind == CobNode::EventScript && FindEndm(stored) == stored.npos && !isNew) DropEndm(entered);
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

bool IsEmptyScript(const std::string& script) {
    return SayTheSame(script, "") || SayTheSame(script, "endm");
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
