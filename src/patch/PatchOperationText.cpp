#include "patch/PatchOperationText.h"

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

MergeResult MergeOperation(const std::string& text, const PatchOperation& operation, bool replace) {
    const PatchFile patch = Parse(text);
    std::vector<PatchOperation> expected = patch.operations;
    std::vector<std::size_t> old;
    for (std::size_t i = 0; replace && i < expected.size(); ++i)
        if (expected[i].classifier == operation.classifier) old.push_back(i);

    MergeResult merged;
    const std::string operationText = BuildOperationText(operation);
    if (old.empty()) {
        merged.text = AppendOperationText(text, operationText);
        merged.index = expected.size();
        expected.push_back(operation);
    } else {
        // From the back, so that the places in front stay true.
        merged.text = text;
        for (; old.size() > 1; old.pop_back()) {
            merged.text = RemoveSpan(merged.text, patch.spans[old.back()]);
            expected.erase(expected.begin() + static_cast<std::ptrdiff_t>(old.back()));
        }
        merged.text = ReplaceSpan(merged.text, patch.spans[old[0]], operationText);
        merged.index = old[0];
        expected[old[0]] = operation;
    }
    // Behind a script without its end, for one, the text would become part of that script.
    if (Parse(merged.text).operations != expected)
        merged.error = "The generated patch text did not reproduce the intended operation.";
    return merged;
}

} // namespace WorldPatch
