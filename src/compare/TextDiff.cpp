#include "compare/TextDiff.h"

#include <algorithm>
#include <iterator>

#include "app/AsciiText.h"
#include "compare/DiffSteps.h"

namespace {

// Longer lines would take too long to compare byte by byte.
constexpr std::size_t longestComparedLine = 4096;

// For all pairs of lines together: about a second.
constexpr std::size_t mostWork = 20'000'000;

std::vector<std::string_view> LinesOf(std::string_view text) {
    auto lines = SplitLines(text);
    if (text.empty() || text.ends_with('\n')) lines.pop_back();
    return lines;
}

void Extend(std::vector<InlineRange>& ranges, bool continuesLast, int row, int position) {
    if (!continuesLast) ranges.push_back({row, position, 0});
    ++ranges.back().length;
}

// Takes its work, which grows with the changes and with the line, from what is left of it.
void CompareBytes(const std::string& left, const std::string& right, int row, std::size_t& workLeft,
                  DiffResult& result) {
    if (workLeft == 0 || std::max(left.size(), right.size()) > longestComparedLine) return;
    int leftPosition = 0, rightPosition = 0;
    std::size_t changes = 0;
    dtl::edit_t previous = dtl::SES_COMMON;
    for (const auto& [byte, info] : DiffSteps<char>(left, right)) {
        const bool continuesLast = info.type == previous;
        if (info.type != dtl::SES_COMMON) ++changes;
        if (info.type == dtl::SES_DELETE) Extend(result.leftInline, continuesLast, row, leftPosition);
        if (info.type == dtl::SES_ADD) Extend(result.rightInline, continuesLast, row, rightPosition);
        if (info.type != dtl::SES_ADD) ++leftPosition;
        if (info.type != dtl::SES_DELETE) ++rightPosition;
        previous = info.type;
    }
    workLeft -= std::min(workLeft, (changes + 1) * std::max(left.size(), right.size()));
}

void Append(std::vector<DiffLine>& lines, std::vector<DiffLine>& more) {
    std::ranges::move(more, std::back_inserter(lines));
    more.clear();
}

// Ends a run of changes: the first deleted line faces the first added one, and so on.
void AppendHunk(std::vector<DiffLine>& deleted, std::vector<DiffLine>& added, std::size_t& workLeft,
                DiffResult& result) {
    const std::size_t pairs = std::min(deleted.size(), added.size());
    const std::size_t rows = std::max(deleted.size(), added.size());
    if (rows == 0) return;

    const auto first = static_cast<int>(result.leftLines.size());
    for (std::size_t i = 0; i < pairs; ++i) {
        deleted[i].kind = added[i].kind = DiffLineKind::Modified;
        CompareBytes(deleted[i].text, added[i].text, first + static_cast<int>(i), workLeft, result);
    }
    deleted.resize(rows); // with padding
    added.resize(rows);
    Append(result.leftLines, deleted);
    Append(result.rightLines, added);
    result.hunks.push_back({first, first + static_cast<int>(rows) - 1});
}

} // namespace

DiffResult ComputeDiff(const std::string& leftText, const std::string& rightText) {
    DiffResult result;
    std::vector<DiffLine> deleted, added;
    std::size_t workLeft = mostWork;
    // Counted here: the library's own numbers go wrong when thousands of lines differ.
    int leftNumber = 0, rightNumber = 0;
    for (const auto& [text, info] : DiffSteps<std::string_view>(LinesOf(leftText), LinesOf(rightText))) {
        const std::string line(text);
        if (info.type == dtl::SES_DELETE) {
            deleted.push_back({DiffLineKind::Deleted, line, ++leftNumber});
        } else if (info.type == dtl::SES_ADD) {
            added.push_back({DiffLineKind::Added, line, ++rightNumber});
        } else {
            AppendHunk(deleted, added, workLeft, result);
            result.leftLines.push_back({DiffLineKind::Unchanged, line, ++leftNumber});
            result.rightLines.push_back({DiffLineKind::Unchanged, line, ++rightNumber});
        }
    }
    AppendHunk(deleted, added, workLeft, result);
    return result;
}
