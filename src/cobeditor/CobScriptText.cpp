/*
 * Converts scripts between the form in which a COB stores them and the text that a tab shows.
 * LayOutCobScript shows event scripts with an "endm" that their file may lack; StoreCobText
 * decides with the help of the file's scripts whether to take it away again, and restores old
 * bytes where nothing really changed. The Collect functions make the snapshots that serve as that
 * file state, and the List functions compare against such a snapshot to report only changed
 * scripts.
 */
#include "cobeditor/CobScriptText.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/Preferences.h"
#include "caos/CosScripts.h"
#include "caos/ScriptLayout.h"
#include "caos/StatementHeads.h"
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

bool LacksEndm(const std::string& script, const NodeKey& key) {
    return key.kind == CobNode::EventScript && FindEndm(script) == script.npos;
}

// As the file has it; empty when it is new there.
std::string FindInFile(const CobScripts& file, const NodeKey& key) {
    const auto found = file.find(key);
    return found == file.end() ? std::string() : WithoutZeroBytes(found->second);
}

// Takes the word away that the layout has added.
void DropEndm(std::string& script) {
    // Cuts from the "endm" on, together with the separators before it: "stop,endm" becomes "stop".
    // It stays when a comment stands behind it, which would be lost, or when no separator comes
    // before it.
    const std::size_t start = FindEndm(script);
    if (start == script.npos || HasComment(script.substr(start))) return;
    if (start > 0 && !IsCaosSeparator(script[start - 1])) return;
    script.resize(WithoutSeparatorsAtEnd(std::string_view(script).substr(0, start)).size());
}

// Whether another script begins behind its first code.
bool HoldsOthers(std::string_view script) {
    bool isInCode = false;
    // The flag is set only after the body has run for a token, so the first code, normally the
    // script's own "scrp", is not tested. A second header further down is what counts.
    for (StatementHeads tokens(script); tokens.Next(); isInCode |= !tokens.IsComment()) {
        std::size_t end = tokens.End();
        if (isInCode && ReadScriptHeader(tokens.Word(), script, end)) return true;
    }
    return false;
}

// Whether there is code, but the game isn't told for what.
bool LacksHeader(std::string_view script) {
    StatementHeads tokens(script);
    while (tokens.Next())
        if (!tokens.IsComment()) return tokens.Word() != "scrp" && tokens.Word() != closingWord;
    return false;
}

// Of the scripts that are not as they were in the file.
std::vector<NodeKey> ListChangedScripts(const CobDocument& document, const CobScripts& before,
                                        const auto& isWanted) {
    std::vector<NodeKey> keys = ListCobScripts(document);
    std::erase_if(keys, [&](const NodeKey& key) {
        const std::string& script = *FindCobScript(document, key);
        return WithoutZeroBytes(script) == FindInFile(before, key) || !isWanted(key, script);
    });
    return keys;
}

} // namespace

wxString LayOutCobScript(const std::string& script, const NodeKey& key, const CAOSSyntax& syntax) {
    const std::string whole = key.kind == CobNode::EventScript ? WithEndm(script) : WithoutZeroBytes(script);
    // What is typed into a new event script must not join its "endm".
    const wxString room = key.kind == CobNode::EventScript && IsEmptyScript(script) ? "\n" : "";
    return room +
           LayOutScript(DecodeCreaturesText(whole), syntax, ScriptLayout::OfFiles(CurrentPreferences()));
}

CobScripts CollectCobScripts(const CobDocument& document) {
    CobScripts scripts;
    for (const NodeKey& key : ListCobScripts(document))
        scripts[key] = *FindCobScript(document, key);
    return scripts;
}

CobScripts CollectSavedScripts(const CobDocument& document, const CobScripts& before) {
    CobScripts scripts = CollectCobScripts(document);
    std::erase_if(scripts, [&](const auto& entry) {
        const auto& [key, script] = entry;
        const std::string old = FindInFile(before, key);
        // Leaves out event scripts with content that lack "endm" now although the old one was
        // empty or had it. With "stop endm" before and "stop" saved, StoreCobText later finds no
        // old script, takes the next text for a new one and keeps its "endm".
        return LacksEndm(WithoutZeroBytes(script), key) && !IsEmptyScript(script) &&
               (IsEmptyScript(old) || !LacksEndm(old, key));
    });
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
    // Only a script that had none in its file got this word from the layout. In all others it is the
    // author's.
    const std::string old = FindInFile(file, key);
    // A lone "endm" is what the layout shows for an empty event script, so it doesn't count as new
    // and is dropped again below.
    const bool isNew = IsEmptyScript(old) && !SayTheSame(entered, "endm");
    if (LacksEndm(old, key) && !isNew) DropEndm(entered);
    const auto isUnchanged = [&](const std::string& before) {
        // Scripts with comments never say the same, so for them only the laid-out text can tell
        // that nothing changed.
        return SayTheSame(WithoutZeroBytes(before), entered) || LayOutCobScript(before, key, syntax) == text;
    };
    const auto inFile = file.find(key);
    // The layout shows an "endm" even where the stored script has none, so isUnchanged alone would
    // miss one that now has to be stored.
    const bool getsEndm = LacksEndm(WithoutZeroBytes(*script), key) && !LacksEndm(entered, key);
    // The file is tried before the document, so taking back an edit by hand restores the file's
    // exact bytes, zero bytes included.
    if (inFile != file.end() && isUnchanged(inFile->second))
        *script = inFile->second;
    else if (getsEndm || !isUnchanged(*script))
        *script = entered;
    return true;
}

std::vector<NodeKey> ListScriptsWithOthers(const CobDocument& document, const CobScripts& before) {
    return ListChangedScripts(document, before,
                              [](const NodeKey&, const std::string& script) { return HoldsOthers(script); });
}

std::vector<NodeKey> ListScriptsWithoutHeader(const CobDocument& document, const CobScripts& before) {
    return ListChangedScripts(document, before, [](const NodeKey& key, const std::string& script) {
        // A script that holds others is left to ListScriptsWithOthers, so none is in both lists.
        return key.kind == CobNode::EventScript && LacksHeader(script) && !HoldsOthers(script);
    });
}

bool IsEmptyScript(const std::string& script) {
    return SayTheSame(script, "") || SayTheSame(script, "endm");
}

bool SayTheSame(const std::string& script, const std::string& other) {
    if (HasComment(script) || HasComment(other)) return false;
    std::size_t at = 0;
    std::size_t otherAt = 0;
    for (;;) {
        // Going token by token ignores how the commands are spaced. An empty token marks the end:
        // "stop" and "stop endm" differ in the second round, where only one side is empty.
        const std::string_view token = NextToken(script, at);
        if (token != NextToken(other, otherAt)) return false;
        if (token.empty()) return true;
    }
}
