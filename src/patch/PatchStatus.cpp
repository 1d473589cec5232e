/*
 * Works out, without changing a script, what the operations of a patch would do or have done.
 * Check first makes sure that all scripts were read and that the needs lines hold, then passes the
 * operations in order to PreviewOperation, which asks MatchOperation for the state and adds a
 * preview or a reason. The first operation that matches a script claims it, so later matches are
 * skipped. CheckAgentRemoval follows the same path for the remove scripts of agents, but claims
 * single records.
 */
#include "patch/PatchStatus.h"

#include <algorithm>
#include <set>

#include "patch/OperationMatcher.h"

namespace PatchStatus {

using namespace WorldPatch;

namespace {

// How the reasons name a script of the game or one of an agent.
struct ScriptWords {
    // Stands alone as a whole reason, while the noun goes into the middle of a sentence in
    // LookBack.
    const char* missing;
    const char* noun;
};
constexpr ScriptWords gameWords{"the game has no such script", "the game's script"};
constexpr ScriptWords agentWords{"the agent has no remove script", "the remove script"};

// The result points into `texts`, so it lives no longer than that vector. Null means that nothing
// is missing, as with an empty list.
const std::string* FindMissing(const std::vector<std::string>& texts, const std::string& script) {
    const auto missing = std::ranges::find_if(
        texts, [&](const std::string& text) { return script.find(text) == script.npos; });
    return missing == texts.end() ? nullptr : &*missing;
}

// The end of "Waiting until ..."; empty when all needs lines hold.
std::string FindWaitReason(const PatchFile& patch, const GameScripts& scripts) {
    for (const NeedsLine& needs : patch.needs) {
        const std::string& script = scripts.at(needs.classifier);
        const std::string name = "script " + ClassifierText(needs.classifier);
        // Comes before the search for texts, so a needs line without texts still demands that the
        // script exists.
        if (script.empty()) return "until the game has " + name;
        if (const std::string* text = FindMissing(needs.texts, script))
            return "until " + name + " holds " + QuoteText(*text);
    }
    return {};
}

// Looks for the first fragment that is to blame.
std::string WhyEditFails(const PatchOperation& edit, const std::string& script) {
    const Fragment* pending = nullptr;
    bool hasApplied = false;
    for (const Fragment& fragment : edit.fragments) {
        // Matching the whole edit gives one state for all fragments. A copy with a single fragment
        // shows which of them fails, and keeps the rest of the operation as it is.
        PatchOperation single = edit;
        single.fragments = {fragment};
        const MatchState state = MatchOperation(single, script).state;
        if (state == MatchState::NotApplicable) {
            const std::size_t count = CountOccurrences(script, fragment.oldText);
            const std::string text = QuoteText(fragment.oldText);
            return count == 0 ? text + " isn't in the script"
                              : text + " is in the script " + std::to_string(count) + " times";
        }
        if (state == MatchState::AlreadyApplied) hasApplied = true;
        if (state == MatchState::Applicable && !pending) pending = &fragment;
    }
    // No fragment fails alone, but the edit as a whole does. With two fragments, the first already
    // replaced and the second still old, this names the second.
    if (pending && hasApplied)
        return "Some changes are already present. " + QuoteText(pending->oldText) +
               " still needs to be replaced";
    return "two of its \"-\" fragments overlap in the script";
}

// Only called for an operation that doesn't match. A removal whose fragments are all found, and
// both kinds of adding, end at the general reason below.
std::string WhyItFails(const PatchOperation& operation, const std::string& script, const ScriptWords& words) {
    switch (operation.kind) {
    case OperationKind::Edit:
        return script.empty() ? words.missing : WhyEditFails(operation, script);
    case OperationKind::Remove:
        for (const Fragment& fragment : operation.fragments)
            if (script.find(fragment.oldText) == script.npos)
                return QuoteText(fragment.oldText) + " isn't in the script";
        break;
    case OperationKind::Add:
    case OperationKind::UndoAdd:
        break;
    }
    return "the game has a different script there";
}

// The script as it was before an operation that is applied.
void LookBack(const PatchOperation& operation, const ScriptWords& words, OperationStatus& status) {
    if (operation.kind == OperationKind::Remove) {
        status.note = "This removal can't be undone. No original script is available to preview.";
        return;
    }
    if (!HasReverse(operation)) {
        status.note = "An empty \"+\" line can't be undone, so there's no earlier script to show.";
        return;
    }
    // Applies the reversed operation to the current script, so its result is the earlier text. Any
    // state but Applicable means that there is no such text to show.
    const MatchResult earlier = MatchOperation(ReverseOperation(operation), status.current);
    if (earlier.state != MatchState::Applicable) {
        status.note =
            std::string("Reversing this operation on ") + words.noun + " didn't recover an earlier version.";
        return;
    }
    status.hasPreview = true;
    // The other way round than for an operation that would apply: here the current script is the
    // "after" side.
    status.before = earlier.resultText;
    status.after = status.current;
}

OperationStatus PreviewOperation(const PatchOperation& operation, const std::string& current,
                                 bool earlierMatch, const ScriptWords& words) {
    OperationStatus status{.current = current};
    const MatchResult match = MatchOperation(operation, current);
    // Tested before `earlierMatch`, so an operation that fails keeps the kind CannotApply and its
    // reason even if another one has claimed the script. Skipped is left for those that would have
    // matched.
    if (match.state == MatchState::NotApplicable) {
        status.reason = WhyItFails(operation, current, words);
    } else if (earlierMatch) {
        status.kind = StatusKind::Skipped;
    } else if (match.state == MatchState::Applicable) {
        status.kind = StatusKind::WouldApply;
        status.hasPreview = true;
        status.before = current;
        status.after = match.resultText;
    } else {
        status.kind = StatusKind::Applied;
        LookBack(operation, words, status);
    }
    return status;
}

} // namespace

// Skipped doesn't count, so only the operation that claims a script matches it.
bool Matches(const OperationStatus& status) {
    return status.kind == StatusKind::WouldApply || status.kind == StatusKind::Applied;
}

// Keeps the order of first mention, needs lines before operations, and lists a script once however
// often it is named.
std::vector<ScriptTuple> ListTouchedScripts(const PatchFile& patch) {
    std::vector<ScriptTuple> scripts;
    const auto add = [&](const ScriptTuple& script) {
        if (std::ranges::find(scripts, script) == scripts.end()) scripts.push_back(script);
    };
    for (const NeedsLine& needs : patch.needs)
        add(needs.classifier);
    for (const PatchOperation& operation : patch.operations)
        add(operation.classifier);
    return scripts;
}

std::vector<OperationStatus> Check(const PatchFile& patch, const GameScripts& scripts) {
    // A single unread script holds back all operations, also those for other scripts.
    // FindWaitReason may only run when this is true, because its `scripts.at` throws for a missing
    // entry.
    const bool allRead = std::ranges::all_of(
        ListTouchedScripts(patch), [&](const ScriptTuple& script) { return scripts.contains(script); });
    const std::string waitReason = allRead ? FindWaitReason(patch, scripts) : "";
    std::set<ScriptTuple> matched;
    std::vector<OperationStatus> statuses;
    for (const PatchOperation& operation : patch.operations) {
        const auto script = scripts.find(operation.classifier);
        OperationStatus status{.current = script == scripts.end() ? "" : script->second};
        if (!allRead) {
            status.reason = "the game's script wasn't read";
        } else if (!waitReason.empty()) {
            status.kind = StatusKind::Waiting;
            status.reason = waitReason;
        } else {
            // PreviewOperation copies the current script into its own status before this one is
            // overwritten.
            status = PreviewOperation(operation, status.current, matched.contains(operation.classifier),
                                      gameWords);
            if (Matches(status)) matched.insert(operation.classifier);
        }
        statuses.push_back(std::move(status));
    }
    // Needs a second pass, since the match may come later: if operation 0 fails and operation 1
    // for the same script applies, only now can 0 be marked. Both lists have the same order, so
    // one index serves them.
    for (std::size_t i = 0; i < statuses.size(); ++i)
        statuses[i].otherOperationMatches =
            statuses[i].kind == StatusKind::CannotApply && matched.contains(patch.operations[i].classifier);
    return statuses;
}

// Gives one list for each edit, empty when no agent has its name. Claims go by record index, so
// two agents of the same name are judged separately.
std::vector<std::vector<CobMatch>> CheckAgentRemoval(const PatchFile& patch,
                                                     const std::vector<CobRemoveScript>& records) {
    std::vector<bool> claimed(records.size());
    std::vector<std::vector<CobMatch>> results;
    for (const CobRemoveEdit& edit : patch.cobEdits) {
        std::vector<CobMatch>& matches = results.emplace_back();
        for (std::size_t i = 0; i < records.size(); ++i) {
            // Without the blanks at its end: find_last_not_of gives npos, and so 0, when there is nothing
            // else.
            const std::string& name = records[i].agentName;
            // For "Norn  " the last other character is at 3, so 4 characters remain and "Norn" is
            // compared. Blanks at the front still count.
            if (name.substr(0, name.find_last_not_of(' ') + 1) != edit.agentName) continue;
            OperationStatus status{.reason = "the file also has needs lines",
                                   .current = records[i].removeScript};
            // With needs lines the status keeps its default kind, CannotApply, and the reason
            // given above. Nothing is claimed then.
            if (patch.needs.empty())
                status =
                    PreviewOperation({.fragments = edit.fragments}, status.current, claimed[i], agentWords);
            if (Matches(status)) claimed[i] = true;
            matches.push_back({i, std::move(status)});
        }
    }
    // Waits until all edits have made their claims, as a later edit may match a record on which an
    // earlier one failed.
    for (std::vector<CobMatch>& matches : results)
        for (CobMatch& match : matches)
            match.status.otherOperationMatches =
                match.status.kind == StatusKind::CannotApply && claimed[match.recordIndex];
    return results;
}

} // namespace PatchStatus
