#include "patch/PatchOperationText.h"

#include <algorithm>
#include <map>
#include <vector>

#include "patch/PatchLines.h"
#include "patch/PatchParser.h"

namespace WorldPatch {

namespace {

std::string OperationLine(const char* keyword, const PatchOperation& operation) {
    return keyword + (" " + ClassifierText(operation.classifier)) + "\n";
}

// One statement a line, blocks indented.
std::string IndentedScript(const std::string& script) {
    std::string lines;
    std::size_t depth = 0;
    for (const std::string& statement : SplitAtCommas(script)) {
        const std::string word = FirstWordLower(statement);
        const int change = BlockDepthChange(word);
        if (change < 0 && depth > 0) --depth;
        const bool isOutdented = word == "else" && depth > 0;
        lines += std::string(depth - isOutdented, '\t') + statement + "\n";
        if (change > 0) ++depth;
    }
    return lines;
}

std::string AddText(const PatchOperation& operation) {
    const std::string header = OperationLine("add", operation);
    const std::string text = header + IndentedScript(operation.scriptText);
    const PatchFile patch = Parse(text);
    const bool isSame = patch.problems.empty() && patch.operations.size() == 1 &&
                        patch.operations[0].scriptText == operation.scriptText;
    return isSame ? text : header + operation.scriptText + "\n";
}

bool IsBlank(const std::string& text, std::size_t begin, std::size_t end) {
    return Trim(std::string_view(text).substr(begin, end - begin)).empty();
}

// The start of the line whose line feed stands before `end`.
std::size_t LineBefore(const std::string& text, std::size_t end) {
    const std::size_t lineFeed = end < 2 ? text.npos : text.rfind('\n', end - 2);
    return lineFeed == text.npos ? 0 : lineFeed + 1;
}

} // namespace

std::string BuildOperationText(const PatchOperation& operation) {
    if (operation.kind == OperationKind::UndoAdd) return {};
    if (operation.kind == OperationKind::Add) return AddText(operation);
    const bool isEdit = operation.kind == OperationKind::Edit;
    std::string text = OperationLine(isEdit ? "edit" : "remove", operation);
    for (const Fragment& fragment : operation.fragments) {
        text += "- " + fragment.oldText + "\n";
        if (isEdit) text += fragment.newText.empty() ? "+\n" : "+ " + fragment.newText + "\n";
    }
    return text;
}

std::string AppendOperationText(const std::string& text, const std::string& operationText) {
    const std::size_t runStart = Parse(text).runStart;
    const std::string lineEnding = DetectLineEnding(text);
    std::string head = text.substr(0, runStart);
    if (!head.empty()) {
        if (!head.ends_with('\n')) head += lineEnding;
        if (!IsBlank(head, LineBefore(head, head.size()), head.size())) head += lineEnding;
    }
    head += ConvertLineEndings(operationText, lineEnding);
    if (runStart < text.size()) head += lineEnding;
    return head.append(text, runStart);
}

std::string ReplaceSpan(const std::string& text, TextSpan span, const std::string& newText) {
    return text.substr(0, span.begin) + ConvertLineEndings(newText, DetectLineEnding(text)) +
           text.substr(span.end);
}

std::string RemoveSpan(const std::string& text, TextSpan span) {
    const std::size_t before = LineBefore(text, span.begin);
    const std::size_t lineFeed = text.find('\n', span.end);
    const std::size_t after = lineFeed == text.npos ? text.size() : lineFeed + 1;
    if (IsBlank(text, before, span.begin) && IsBlank(text, span.end, after)) {
        if (span.begin > 0)
            span.begin = before;
        else
            span.end = after;
    }
    return text.substr(0, span.begin) + text.substr(span.end);
}

namespace {

// What a change puts into the patch, if anything.
const PatchOperation* NewOperation(const PatchChange& change) {
    const bool changesNothing =
        change.operation.kind == OperationKind::Edit && change.operation.fragments.empty();
    return changesNothing ? nullptr : &change.operation;
}

// What becomes of an operation of the patch.
struct Fate {
    const PatchOperation* replacement = nullptr;
    bool isRemoved = false;
};

// By their places in the patch; the operations that replace nothing are left in `added`.
std::vector<Fate> DecideFates(const PatchFile& patch, std::span<const PatchChange> changes,
                              std::vector<const PatchOperation*>& added) {
    std::map<ScriptTuple, std::vector<std::size_t>> places;
    for (std::size_t i = 0; i < patch.operations.size(); ++i)
        places[patch.operations[i].classifier].push_back(i);

    std::vector<Fate> fates(patch.operations.size());
    for (const PatchChange& change : changes) {
        const PatchOperation* operation = NewOperation(change);
        const auto old = places.find(change.operation.classifier);
        if (!change.replace || old == places.end()) {
            if (operation) added.push_back(operation);
            continue;
        }
        for (const std::size_t place : old->second)
            fates[place].isRemoved = true;
        if (operation) fates[old->second[0]] = {operation};
    }
    return fates;
}

MergeResult MergeAll(const std::string& text, std::span<const PatchChange> changes) {
    const PatchFile patch = Parse(text);
    std::vector<const PatchOperation*> added;
    const std::vector<Fate> fates = DecideFates(patch, changes, added);

    MergeResult merged{text};
    // From the back, so that the places in front stay true.
    for (std::size_t i = fates.size(); i-- > 0;)
        if (fates[i].replacement)
            merged.text = ReplaceSpan(merged.text, patch.spans[i], BuildOperationText(*fates[i].replacement));
        else if (fates[i].isRemoved)
            merged.text = RemoveSpan(merged.text, patch.spans[i]);
    std::string addedText;
    for (const PatchOperation* operation : added)
        addedText += (addedText.empty() ? "" : "\n") + BuildOperationText(*operation);
    if (!added.empty()) merged.text = AppendOperationText(merged.text, addedText);

    std::vector<const PatchOperation*> expected;
    for (std::size_t i = 0; i < fates.size(); ++i)
        if (!fates[i].isRemoved)
            expected.push_back(fates[i].replacement ? fates[i].replacement : &patch.operations[i]);
    expected.insert(expected.end(), added.begin(), added.end());
    if (const auto last = std::ranges::find(expected, &changes.back().operation); last != expected.end())
        merged.index = last - expected.begin();
    // Behind a script without its end, for one, the text would become part of that script.
    const auto valueOf = [](const PatchOperation* operation) -> const PatchOperation& { return *operation; };
    if (!std::ranges::equal(Parse(merged.text).operations, expected, {}, {}, valueOf))
        merged.error = "The generated patch text did not reproduce the intended operation.";
    merged.count = changes.size();
    return merged;
}

} // namespace

MergeResult MergeOperations(const std::string& text, std::span<const PatchChange> changes) {
    MergeResult merged = MergeAll(text, changes);
    if (merged.error.empty()) return merged;
    // Those before the one that fails stay.
    merged = {text};
    for (const PatchChange& change : changes) {
        MergeResult next = MergeAll(merged.text, {&change, 1});
        merged.error = next.error;
        if (!next.error.empty()) break;
        next.count = merged.count + 1;
        merged = std::move(next);
    }
    return merged;
}

} // namespace WorldPatch
