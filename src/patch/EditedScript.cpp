#include "patch/EditedScript.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "compare/DiffSteps.h"
#include "patch/GameSeparators.h"
#include "patch/OperationMatcher.h"
#include "patch/PatchLines.h"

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

// The part of the fragment that changes the text, when that holds the whole change.
Fragment CutTo(const std::string& text, const Fragment& fragment) {
    const std::string& oldText = fragment.oldText;
    const std::size_t begin = oldText.find(text);
    if (begin == oldText.npos) return fragment;
    const std::string before = oldText.substr(0, begin), behind = oldText.substr(begin + text.size());
    const std::string& newText = fragment.newText;
    const bool holdsChange = newText.size() > before.size() + behind.size() && newText.starts_with(before) &&
                             newText.ends_with(behind);
    if (!holdsChange) return fragment;
    return {text, newText.substr(before.size(), newText.size() - before.size() - behind.size())};
}

// What stands around a change can come from an add-on, and no other world has it. The old operation may do
// without.
void KeepShortTexts(const PatchOperation& old, ReworkedOperation& reworked) {
    if (old.kind != OperationKind::Edit) return;
    auto& [start, generated] = reworked;
    for (std::size_t i = 0; i < generated.operation.fragments.size(); ++i) {
        for (const Fragment& each : old.fragments) {
            PatchOperation shorter = generated.operation;
            shorter.fragments[i] = CutTo(each.oldText, shorter.fragments[i]);
            const bool isShorter = shorter != generated.operation; // the check takes long
            if (isShorter && VerifyOperation(shorter, start, generated.producedScript).empty())
                generated.operation = shorter;
        }
    }
}

// Where a script was changed: from the first to the last of its places, which are a gap and a statement in
// turns.
struct Stretch {
    std::size_t first = 0;
    std::size_t last = 0;

    bool Meets(const Stretch& other) const { return first <= other.last && other.first <= last; }
};

std::vector<Stretch> FindChanges(const std::vector<std::string>& start,
                                 const std::vector<std::string>& version) {
    std::vector<Stretch> changes;
    std::size_t gap = 0;
    bool goesOn = false;
    for (const auto& [statement, info] : DiffSteps<std::string>(start, version)) {
        const bool isAdded = info.type == dtl::SES_ADD, isChange = info.type != dtl::SES_COMMON;
        const std::size_t place = isAdded ? gap : gap + 1;
        if (isChange && !goesOn) changes.push_back({place, place});
        if (isChange) changes.back().last = place;
        if (!isAdded) gap += 2;
        goesOn = isChange;
    }
    return changes;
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
    KeepShortTexts(old, reworked);
    return reworked;
}

std::optional<std::string> FindLeftOutVersion(const PatchOperation& old, const EditedScript& script) {
    if (old.kind == OperationKind::Remove) return {};
    const auto before = StartBefore(old, script.start);
    if (!before) return {};
    const std::string version = WithEndOf(script.start, MatchOperation(old, *before).resultText);
    const std::string text = WithEndOf(script.start, script.text);
    // The game may have blanks alone between statements.
    const auto split = [&](const std::string& each) { return SplitAtCommas(KeepSeparators(text, each)); };
    const std::vector<std::string> start = split(script.start);
    const std::vector<Stretch> changes = FindChanges(start, split(text));
    const auto isLeftOut = [&](const Stretch& oldChange) {
        return std::ranges::none_of(changes, [&](const Stretch& each) { return each.Meets(oldChange); });
    };
    if (std::ranges::none_of(FindChanges(start, split(version)), isLeftOut)) return {};
    return version;
}

} // namespace WorldPatch
