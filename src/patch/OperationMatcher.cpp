/*
 * Finds out by text search alone whether an operation fits a script, is already done or does
 * neither, and builds the result when it fits. MatchOperation picks the rule by kind; edits are
 * all or nothing, so a script with only some of the fragments done is NotApplicable. Reversing
 * gives an ordinary operation that goes through the same matching, which is how an undo is tested.
 */
#include "patch/OperationMatcher.h"

#include <algorithm>
#include <utility>

namespace WorldPatch {

namespace {

bool Holds(std::string_view script, std::string_view text) {
    return script.find(text) != script.npos;
}

bool IsApplied(const Fragment& fragment, std::string_view script) {
    // With "a" turned into "a,b" the old text is still found after the change, so the new text
    // alone decides. Otherwise the old one must also be gone.
    if (Holds(fragment.newText, fragment.oldText)) return Holds(script, fragment.newText);
    return !Holds(script, fragment.oldText) && Holds(script, fragment.newText);
}

// All fragments at once; each stands in the script once.
MatchResult ReplaceFragments(const std::vector<Fragment>& fragments, const std::string& script) {
    std::vector<std::pair<std::size_t, const Fragment*>> places;
    for (const Fragment& fragment : fragments)
        places.emplace_back(script.find(fragment.oldText), &fragment);
    // Fragments may be listed in any order, but the result is built from front to back.
    std::ranges::stable_sort(places, {}, [](const auto& place) { return place.first; });

    MatchResult result{MatchState::Applicable};
    std::size_t end = 0;
    for (const auto& [position, fragment] : places) {
        // Fragments that merely touch are fine: the next may begin right where the last one ended.
        if (position < end) return {}; // two fragments overlap
        result.resultText.append(script, end, position - end).append(fragment->newText);
        end = position + fragment->oldText.size();
    }
    result.resultText.append(script, end);
    return result;
}

MatchResult MatchEdit(const std::vector<Fragment>& fragments, const std::string& script) {
    if (script.empty()) return {};
    const auto isApplied = [&](const Fragment& fragment) { return IsApplied(fragment, script); };
    // Asked before anything else, so an edit without fragments counts as applied to any script
    // that isn't empty.
    if (std::ranges::all_of(fragments, isApplied)) return {MatchState::AlreadyApplied};
    const bool isPending = std::ranges::all_of(fragments, [&](const Fragment& fragment) {
        return !isApplied(fragment) && CountOccurrences(script, fragment.oldText) == 1;
    });
    return isPending ? ReplaceFragments(fragments, script) : MatchResult();
}

MatchResult MatchRemoval(const std::vector<Fragment>& fragments, const std::string& script) {
    // A script that is gone is what a removal wants. The fragments only tell whether this is the
    // right script; without any, every script fits.
    if (script.empty()) return {MatchState::AlreadyApplied};
    const bool fits = std::ranges::all_of(
        fragments, [&](const Fragment& fragment) { return Holds(script, fragment.oldText); });
    return fits ? MatchResult{MatchState::Applicable, true} : MatchResult();
}

} // namespace

MatchResult MatchOperation(const PatchOperation& operation, const std::string& script) {
    switch (operation.kind) {
    case OperationKind::Edit:
        return MatchEdit(operation.fragments, script);
    case OperationKind::Remove:
        return MatchRemoval(operation.fragments, script);
    case OperationKind::Add:
        if (script.empty()) return {MatchState::Applicable, false, operation.scriptText};
        // A different script in the same place is never overwritten, and UndoAdd below likewise
        // removes only the exact text that was added.
        return {script == operation.scriptText ? MatchState::AlreadyApplied : MatchState::NotApplicable};
    case OperationKind::UndoAdd:
        if (script.empty()) return {MatchState::AlreadyApplied};
        return script == operation.scriptText ? MatchResult{MatchState::Applicable, true} : MatchResult();
    }
    return {};
}

// A removal keeps its kind here, so ask HasReverse first.
PatchOperation ReverseOperation(const PatchOperation& operation) {
    PatchOperation reverse = operation;
    if (reverse.kind == OperationKind::Add) reverse.kind = OperationKind::UndoAdd;
    for (Fragment& fragment : reverse.fragments)
        std::swap(fragment.oldText, fragment.newText);
    return reverse;
}

bool HasReverse(const PatchOperation& operation) {
    if (operation.kind == OperationKind::Remove) return false;
    return operation.kind != OperationKind::Edit ||
           std::ranges::none_of(operation.fragments, [](const Fragment& f) { return f.newText.empty(); });
}

// "aa" is in "aaa" twice. An empty pattern is found at every position and at the end, so it never
// counts as one in a script that isn't empty.
std::size_t CountOccurrences(std::string_view script, std::string_view pattern) {
    std::size_t count = 0;
    for (std::size_t at = script.find(pattern); at != script.npos; at = script.find(pattern, at + 1))
        ++count;
    return count;
}

std::string QuoteText(const std::string& text) {
    return '"' + text + '"';
}

} // namespace WorldPatch
