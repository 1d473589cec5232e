/*
 * Turns a pair of scripts into a patch operation and proves it before handing it out. GenerateEdit
 * takes over the game's separators, compares the scripts statement by statement, gathers the
 * changes into hunks and widens those until each names one place, then makes a fragment of each.
 * The matcher is the judge throughout: single fragments are tried while hunks settle, and
 * VerifyOperation tries the finished operation as a whole. Spans in the steps are offsets into the
 * two scripts that EditDiff holds, so they mean nothing for the caller's own strings.
 */
#include "patch/OperationGenerator.h"

#include <algorithm>

#include "caos/TokenEnds.h"
#include "compare/DiffSteps.h"
#include "patch/GameSeparators.h"
#include "patch/OperationMatcher.h"
#include "patch/PatchLines.h"
#include "patch/PatchOperationText.h"
#include "patch/PatchParser.h"

namespace WorldPatch {

namespace {

// One word, up to a blank, a comma, a bracket or a quote; one in square brackets or quotes holds all of them.
std::string_view TakeStatementWord(std::string_view& text) {
    // The end may be npos, which substr cuts to the rest. A leading comma gives an empty word, but
    // the comma is taken off below, so the caller's loop still moves on.
    std::size_t length = text.find_first_of(" \t\r\n,[\"");
    if (text.starts_with('[')) length = ByteStringEnd(text, 0);
    if (text.starts_with('"')) length = StringEnd(text, 0);
    const std::string_view word = text.substr(0, length);
    text.remove_prefix(word.size());
    if (text.starts_with(',')) text.remove_prefix(1);
    return word;
}

// The words with one blank between them.
std::string NormaliseStatement(std::string_view statement) {
    // An odd number of quotes means that a comma inside a string has split it. Blanks count there,
    // so the piece is compared as it is.
    if (std::ranges::count(statement, '"') % 2 != 0) return std::string(statement); // a part of a string
    std::string words;
    // A quote ends a word even without a blank, so `a"b"` and `a "b"` both become `a "b"` and
    // count as the same statement.
    for (statement = Trim(statement); !statement.empty(); statement = Trim(statement)) {
        if (!words.empty()) words += ' ';
        words += TakeStatementWord(statement);
    }
    return words;
}

std::vector<std::string> NormaliseStatements(const std::vector<std::string>& statements) {
    std::vector<std::string> normalised;
    for (const std::string& statement : statements)
        normalised.push_back(NormaliseStatement(statement));
    return normalised;
}

// A script that is put together from statements, each with its place in it.
struct StatementText {
    std::string text{};
    std::vector<TextSpan> statements{};

    void Append(const std::string& statement) {
        // Goes by the number of statements, not by the text: after an empty first statement the
        // text is still empty, yet the comma is needed to get ",a" back.
        if (!statements.empty()) text += ',';
        statements.push_back({text.size(), text.size() + statement.size()});
        text += statement;
    }
};

// One statement of the way from the game's script to the edited one.
struct EditStep {
    std::optional<TextSpan> old{};     // in the game's script; none: added
    std::optional<TextSpan> current{}; // in the edited script; none: deleted

    bool IsCommon() const { return old && current; }
};

struct EditDiff {
    std::string gameScript{};
    std::string producedScript{};
    std::vector<EditStep> steps{};
};

// Rebuilds both scripts while it walks the diff, so that each step can point to its place in them.
// The produced script takes unchanged statements in the game's spelling, which keeps differences
// in spacing out of the patch.
EditDiff CompareStatements(const std::string& gameScript, const std::string& editedScript) {
    const std::vector<std::string> old = SplitAtCommas(gameScript);
    const std::vector<std::string> edited = SplitAtCommas(editedScript);
    StatementText before, after;
    std::vector<EditStep> steps;
    std::size_t nextOld = 0, nextEdited = 0;
    for (const auto& [words, info] :
         DiffSteps<std::string>(NormaliseStatements(old), NormaliseStatements(edited))) {
        EditStep step;
        bool isKept = true;
        if (info.type == dtl::SES_ADD) {
            after.Append(edited[nextEdited++]);
        } else {
            before.Append(old[nextOld]);
            step.old = before.statements.back();
            // No editor shows a game's empty statements: they stay behind what stays.
            const bool isHidden = words.empty() && (steps.empty() || steps.back().IsCommon());
            // Game "a,,b" and edited "a,b": the empty statement follows a common step, so it goes
            // into the produced script as well and the step counts as common. Right behind a
            // change it would be deleted like any other.
            isKept = info.type == dtl::SES_COMMON || isHidden;
            if (isKept) after.Append(old[nextOld]);
            // A hidden empty statement has no counterpart in the edited script, so only a common
            // step moves on there.
            if (info.type == dtl::SES_COMMON) ++nextEdited;
            ++nextOld;
        }
        if (isKept) step.current = after.statements.back();
        steps.push_back(step);
    }
    return {before.text, after.text, steps};
}

// Steps that become one fragment; the last one is included.
struct Hunk {
    std::size_t first = 0;
    std::size_t last = 0;
};

// Each run of changes with one unchanged statement on both sides.
std::vector<Hunk> FindHunks(const std::vector<EditStep>& steps) {
    // With steps a, -b, +c, d the run is 1 to 2 and the hunk 0 to 3. At either end of the script
    // the neighbour is missing and the hunk stops at the edge.
    std::vector<Hunk> hunks;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        if (steps[i].IsCommon()) continue;
        const std::size_t first = i == 0 ? 0 : i - 1;
        while (i + 1 < steps.size() && !steps[i + 1].IsCommon())
            ++i;
        hunks.push_back({first, std::min(i + 1, steps.size() - 1)});
    }
    return hunks;
}

// Hunks that share a step become one, as 0 to 2 and 2 to 4 become 0 to 4: the matcher refuses
// fragments that overlap. Needs the hunks in the order of their first steps.
void MergeHunks(std::vector<Hunk>& hunks) {
    std::vector<Hunk> merged;
    for (const Hunk& hunk : hunks)
        if (!merged.empty() && hunk.first <= merged.back().last)
            merged.back().last = std::max(merged.back().last, hunk.last);
        else
            merged.push_back(hunk);
    hunks = std::move(merged);
}

// The text from the first to the last of the hunk's statements that this script has.
std::string HunkText(const EditDiff& diff, const Hunk& hunk, std::optional<TextSpan> EditStep::*side,
                     const std::string& script) {
    // The first statement found sets the beginning, later ones only move the end, so the
    // separators between them come along. A hunk that has nothing on this side gives an empty
    // text.
    std::optional<TextSpan> text;
    for (std::size_t i = hunk.first; i <= hunk.last; ++i) {
        const std::optional<TextSpan>& statement = diff.steps[i].*side;
        if (statement) text = TextSpan{text.value_or(*statement).begin, statement->end};
    }
    return text ? script.substr(text->begin, text->end - text->begin) : "";
}

Fragment HunkFragment(const EditDiff& diff, const Hunk& hunk) {
    Fragment fragment{HunkText(diff, hunk, &EditStep::old, diff.gameScript),
                      HunkText(diff, hunk, &EditStep::current, diff.producedScript)};
    std::string& oldText = fragment.oldText;
    std::string& newText = fragment.newText;
    // A patch line can't end in a blank. One that both texts end in can go, since it then simply
    // stays in the script behind the fragment.
    while (!oldText.empty() && !newText.empty() && oldText.back() == newText.back() &&
           (oldText.back() == ' ' || oldText.back() == '\t')) {
        oldText.pop_back();
        newText.pop_back();
    }
    return fragment;
}

// A line of a patch file holds the text and gives it back as it is.
bool FitsInLine(const std::string& text) {
    return !text.empty() && text.find_first_of("\r\n") == text.npos && text.back() != ' ' &&
           text.back() != '\t';
}

// Tries the fragment alone in all four ways: it must fit the game's script and count as done in
// the produced one, and its reverse the other way round. An empty side fails at once, so a pure
// addition or deletion needs a neighbour in its hunk.
bool IsUnambiguous(const Fragment& fragment, const EditDiff& diff) {
    if (!FitsInLine(fragment.oldText) || !FitsInLine(fragment.newText)) return false;
    const PatchOperation edit{.fragments = {fragment}};
    const PatchOperation reverse = ReverseOperation(edit);
    return MatchOperation(edit, diff.gameScript).state == MatchState::Applicable &&
           MatchOperation(edit, diff.producedScript).state == MatchState::AlreadyApplied &&
           MatchOperation(reverse, diff.producedScript).state == MatchState::Applicable &&
           MatchOperation(reverse, diff.gameScript).state == MatchState::AlreadyApplied;
}

// Takes in one more of the game's statements on both sides. False when there is none.
bool Widen(Hunk& hunk, const std::vector<EditStep>& steps) {
    const Hunk old = hunk;
    // The index moves inside the condition: added statements are passed over, because they don't
    // make the old text any longer. The loop ends at a statement of the game or at the edge of the
    // script.
    while (hunk.first > 0 && !steps[--hunk.first].old) {
    }
    while (hunk.last + 1 < steps.size() && !steps[++hunk.last].old) {
    }
    return hunk.first != old.first || hunk.last != old.last;
}

// Widens hunks until each names its place without doubt. False when one can't.
bool SettleHunks(std::vector<Hunk>& hunks, const EditDiff& diff) {
    // Adding x to "a,b,a,b" to get "a,b,a,x,b" first gives the old text "a,b", which stands there
    // twice. One step wider it is "b,a,b", which stands there once. Widened hunks may touch
    // others, hence another round with a merge; it ends because hunks only grow and the steps are
    // limited.
    for (bool isSettled = false; !isSettled;) {
        isSettled = true;
        MergeHunks(hunks);
        for (Hunk& hunk : hunks) {
            if (IsUnambiguous(HunkFragment(diff, hunk), diff)) continue;
            if (!Widen(hunk, diff.steps)) return false;
            isSettled = false;
        }
    }
    return true;
}

bool HoldsLineBreak(const std::string& text) {
    return text.find_first_of("\r\n") != text.npos;
}

GeneratedOperation Unchanged(GeneratedOperation generated, const char* error) {
    generated.unchanged = true;
    generated.error = error;
    return generated;
}

// The reverse of an addition removes the script, so there is no text to compare then; for an edit
// the game's script must come back exactly.
bool ReverseWorks(const PatchOperation& operation, const std::string& gameScript,
                  const std::string& expected) {
    const PatchOperation reverse = ReverseOperation(operation);
    const MatchResult result = MatchOperation(reverse, expected);
    return result.state == MatchState::Applicable &&
           result.removesScript == (operation.kind == OperationKind::Add) &&
           (result.removesScript || result.resultText == gameScript) &&
           MatchOperation(reverse, gameScript).state == MatchState::AlreadyApplied;
}

} // namespace

GeneratedOperation GenerateEdit(const ScriptTuple& classifier, const std::string& gameScript,
                                const std::string& editedScript) {
    GeneratedOperation generated{{OperationKind::Edit, classifier}};
    if (gameScript.empty()) {
        generated.error = "the game has no script to edit";
        return generated;
    }
    if (editedScript == gameScript)
        return Unchanged(generated, "the edited script is the same as the game's");

    // The separators come first: statements are split at commas, so a line break from the editor
    // that became a comma would otherwise look like a change.
    const EditDiff diff = CompareStatements(gameScript, KeepSeparators(gameScript, editedScript));
    generated.producedScript = diff.producedScript;
    if (diff.producedScript == gameScript)
        return Unchanged(generated, "the edited script differs from the game's only in spacing");

    std::vector<Hunk> hunks = FindHunks(diff.steps);
    if (!SettleHunks(hunks, diff)) {
        generated.error = HoldsLineBreak(gameScript) || HoldsLineBreak(diff.producedScript)
                              ? "the script holds a line break, which a patch file can't hold"
                              : "no part of the script around the change can be found exactly once";
        return generated;
    }
    for (const Hunk& hunk : hunks)
        generated.operation.fragments.push_back(HunkFragment(diff, hunk));
    // The hunks have been tried one by one only. This tries them together, including whether they
    // overlap.
    generated.error = VerifyOperation(generated.operation, gameScript, diff.producedScript);
    return generated;
}

GeneratedOperation GenerateAdd(const ScriptTuple& classifier, const std::string& editedScript) {
    GeneratedOperation generated{{OperationKind::Add, classifier, {}, editedScript}, editedScript};
    generated.error =
        editedScript.empty() ? "the script is empty" : VerifyOperation(generated.operation, "", editedScript);
    return generated;
}

// The order matters for the message: first the way forward, then whether the result is recognised,
// then the way back, and last whether the operation survives being written and parsed. Operations
// without a reverse skip the third test.
std::string VerifyOperation(const PatchOperation& operation, const std::string& gameScript,
                            const std::string& expected) {
    const MatchResult result = MatchOperation(operation, gameScript);
    if (result.state != MatchState::Applicable || result.removesScript || result.resultText != expected)
        return "it wouldn't turn the game's script into the edited one";
    if (MatchOperation(operation, expected).state != MatchState::AlreadyApplied)
        return "it wouldn't count as done once applied";
    if (HasReverse(operation) && !ReverseWorks(operation, gameScript, expected))
        return "switching it off wouldn't bring back the game's script";
    const PatchFile patch = Parse(BuildOperationText(operation));
    if (!patch.problems.empty() || patch.operations != std::vector{operation})
        return "the generated patch text did not reproduce the intended operation";
    return {};
}

} // namespace WorldPatch
