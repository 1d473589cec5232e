#include "patch/EditedScript.h"

#include <ranges>

#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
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

// The script without what the fragment has done, if it has. An injection changes what separates the words.
std::string TakeBack(const Fragment& fragment, const std::string& script) {
    const PatchOperation reverse{.fragments = {{fragment.newText, fragment.oldText}}};
    for (const std::string& version :
         {script, SeparateAsIn(fragment.newText, script), SeparateAsIn(fragment.oldText, script)}) {
        const MatchResult result = MatchOperation(reverse, version);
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
        before = TakeBack(fragment, before);
    if (MatchOperation(old, before).state != MatchState::Applicable) return {};
    return before;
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

} // namespace WorldPatch
