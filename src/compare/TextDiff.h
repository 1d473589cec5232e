#pragma once

#include <string>
#include <vector>

enum class DiffLineKind {
    Unchanged,
    Added,
    Deleted,
    Modified,
    Padding, // an empty row that faces an added or deleted line
};

struct DiffLine {
    DiffLineKind kind = DiffLineKind::Padding;
    std::string text{}; // without its line end
    int number = 0;     // in its own text, from 1
};

// Rows without an unchanged one between them, the same on both sides.
struct DiffHunk {
    int first = 0;
    int last = 0;
};

// Bytes that differ inside a modified row.
struct InlineRange {
    int row = 0;
    int start = 0;
    int length = 0;
};

// Two texts side by side: the rows of one face those of the other.
struct DiffResult {
    std::vector<DiffLine> leftLines;
    std::vector<DiffLine> rightLines;
    std::vector<DiffHunk> hunks;
    std::vector<InlineRange> leftInline;
    std::vector<InlineRange> rightInline;
};

// Compares UTF-8 texts line by line, and changed lines byte by byte. The style of the line ends does not
// matter.
DiffResult ComputeDiff(const std::string& leftText, const std::string& rightText);
