#include "patch/EditedScript.h"

#include <ranges>
#include <string_view>
#include <vector>

#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "compare/EditScript.h"
#include "patch/GameSeparators.h"
#include "patch/OperationMatcher.h"

namespace WorldPatch {

namespace {

// The editor's text does not tell how the game writes the "endm", such as " ENDM" or "endm,".
std::string WithEndOf(const std::string& start, std::string edited) {
    const std::size_t oldEndm = FindEndm(start), newEndm = FindEndm(edited);
    if (oldEndm == start.npos || newEndm == edited.npos) return edited;
    const auto codeEnd = [](const std::string& script, std::size_t end) {
        while (end > 0 && IsCaosSeparator(script[end - 1]))
            --end;
        return end;
    };
    const std::size_t oldCode = codeEnd(start, oldEndm), newCode = codeEnd(edited, newEndm);
    const bool bothHaveCode = oldCode > 0 && newCode > 0;
    return edited.replace(bothHaveCode ? newCode : newEndm, edited.npos, start,
                          bothHaveCode ? oldCode : oldEndm);
}

// The script after an edit of this one fragment or its reverse, where that fits. An injection changes what
// separates the words.
std::string Apply(const PatchOperation& edit, const Fragment& fragment, const std::string& script) {
    for (const std::string& version :
         {script, SeparateAsIn(fragment.newText, script), SeparateAsIn(fragment.oldText, script)}) {
        const MatchResult result = MatchOperation(edit, version);
        if (result.state == MatchState::Applicable) return result.resultText;
        if (result.state == MatchState::AlreadyApplied) return version;
    }
    return script;
}

std::optional<std::string> StartBefore(const PatchOperation& old, const std::string& start) {
    if (old.kind == OperationKind::Add) return "";
    if (old.kind != OperationKind::Edit) return start;
    std::string before = start; // the game may have some of the fragments and others not
    for (const Fragment& fragment : old.fragments | std::views::reverse)
        before = Apply(ReverseOperation({.fragments = {fragment}}), fragment, before);
    if (MatchOperation(old, before).state != MatchState::Applicable) return {};
    return before;
}

std::vector<std::string> WordsOf(std::string_view script) {
    std::vector<std::string> words;
    std::size_t at = 0;
    for (auto word = NextToken(script, at); !word.empty(); word = NextToken(script, at))
        words.emplace_back(word);
    return words;
}

// Of the gaps and the words of the start, in turns: which ones another version has changed.
std::vector<bool> FindChanges(const std::vector<std::string>& start, const std::string& version) {
    std::vector<bool> changes(2 * start.size() + 1);
    std::size_t gap = 0;
    for (const auto& [word, info] : EditScript<std::string>(start, WordsOf(version))) {
        if (info.type == dtl::SES_ADD) {
            changes[gap] = true;
            continue;
        }
        changes[gap + 1] = info.type == dtl::SES_DELETE;
        if (gap > 0 && changes[gap - 1] && changes[gap + 1]) changes[gap] = true; // one stretch
        gap += 2;
    }
    return changes;
}

// Whether the text is still as it was in a whole stretch that the version has changed.
bool LeavesOutChange(const std::vector<bool>& version, const std::vector<bool>& text) {
    bool isLeftOut = false;
    for (std::size_t i = 0; i < version.size(); ++i) {
        const bool isInside = i > 0 && version[i - 1];
        if (version[i])
            isLeftOut = !text[i] && (isLeftOut || !isInside);
        else if (isLeftOut)
            return true;
    }
    return isLeftOut;
}

} // namespace

GeneratedOperation GenerateOperation(const EditedScript& script) {
    if (script.start.empty()) return GenerateAdd(script.classifier, script.text);
    return GenerateEdit(script.classifier, script.start, WithEndOf(script.start, script.text));
}

std::optional<ReworkedOperation> ReworkOperation(const PatchOperation& old, const EditedScript& script) {
    const auto start = StartBefore(old, script.start);
    if (!start) return {};
    ReworkedOperation reworked{*start, GenerateOperation({script.classifier, *start, script.text})};
    if (!reworked.generated.unchanged && !reworked.generated.error.empty()) return {};
    return reworked;
}

std::optional<std::string> FindLeftOutVersion(const PatchOperation& old, const EditedScript& script) {
    if (old.kind != OperationKind::Edit) return {};
    std::string version = script.start;
    for (const Fragment& fragment : old.fragments)
        version = Apply({.fragments = {fragment}}, fragment, version);
    const std::vector<std::string> start = WordsOf(script.start);
    const std::string text = WithEndOf(script.start, script.text);
    if (!LeavesOutChange(FindChanges(start, version), FindChanges(start, text))) return {};
    return version;
}

} // namespace WorldPatch
