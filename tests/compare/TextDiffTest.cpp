/*
 * Compares pairs of texts and checks the facing rows, the hunks and the ranges within modified
 * rows that ComputeDiff returns. Small helpers turn these results into short strings, so that a
 * table can state exact expectations. Random texts have no such table and go through Check, which
 * tests rules that hold whatever the input is.
 */
#include "compare/TextDiff.h"

#include <random>

namespace {

// One letter for each row, such as "=M-": unchanged, modified, deleted; "." is padding.
std::string Kinds(const std::vector<DiffLine>& lines) {
    // The enumerator's value is the index into the letters, so they must stand in the order in
    // which DiffLineKind declares its values.
    std::string kinds;
    for (const DiffLine& line : lines)
        kinds += "=+-M."[static_cast<int>(line.kind)];
    return kinds;
}

// Writes each range as row:start+length, so "1:2+1" is one character at offset 2 of row 1.
std::string Text(const std::vector<InlineRange>& ranges) {
    std::string text;
    for (const auto& [row, start, length] : ranges)
        text += std::to_string(row) + ":" + std::to_string(start) + "+" + std::to_string(length) + " ";
    return text;
}

// Both ends belong to the hunk: "0-2" covers three rows.
std::string Text(const std::vector<DiffHunk>& hunks) {
    std::string text;
    for (const auto& [first, last] : hunks)
        text += std::to_string(first) + "-" + std::to_string(last) + " ";
    return text;
}

// What holds for every comparison.
void Check(const DiffResult& diff, const std::string& left, const std::string& right) {
    // Without its padding, a side must give back its whole text, numbered from 1 without gaps.
    // Each line is joined with a newline, so the texts passed in have to end with one unless they
    // are empty.
    const auto check = [](const std::vector<DiffLine>& lines, const std::string& text) {
        std::string joined;
        int number = 0;
        for (const DiffLine& line : lines) {
            if (line.kind == DiffLineKind::Padding) continue;
            joined += line.text + "\n";
            EXPECT_EQ(line.number, ++number);
        }
        EXPECT_EQ(joined, text);
    };
    check(diff.leftLines, left);
    check(diff.rightLines, right);
    ASSERT_EQ(diff.leftLines.size(), diff.rightLines.size());
    // Paints the hunks over a map of the rows, with + 1 because last is inclusive. A row must be
    // painted exactly when its kind is not Unchanged.
    std::string inHunks(diff.leftLines.size(), '=');
    for (const auto& [first, last] : diff.hunks)
        std::fill(inHunks.begin() + first, inHunks.begin() + last + 1, '#');
    for (std::size_t row = 0; row < inHunks.size(); ++row)
        EXPECT_EQ(inHunks[row] == '=', diff.leftLines[row].kind == DiffLineKind::Unchanged);
}

} // namespace

TEST(CompareTextDiff, RowsFaceEachOther) {
    const std::string longLine(4096, 'a');
    struct Case {
        std::string left, right;
        const char* leftKinds;
        const char* rightKinds;
        const char* hunks;
        const char* leftRanges = "";
        const char* rightRanges = "";
    };
    // CRLF and LF compare as equal, while a lone carriage return splits no line. When three lines
    // face one, as in "1 2 3" against "4", the first pair is modified and the other two face
    // padding. The long cases lie on both sides of a limit: with 4096 characters a line still gets
    // ranges, but with 4097 the row is marked as modified without them.
    const Case cases[] = {
        {"", "", "", "", ""},
        {"a\r\nb\r\n", "a\nb", "==", "==", ""},
        {"a\rb", "a\rb", "=", "=", ""},
        {"a\n\n", "a", "=-", "=.", "1-1 "},
        {"", "a\nb\nc\n", "...", "+++", "0-2 "},
        {"x", "y", "M", "M", "0-0 ", "0:0+1 ", "0:0+1 "},
        {"=\nabcd", "=\nabXd", "=M", "=M", "1-1 ", "1:2+1 ", "1:2+1 "},
        {"abcd", "abcd ", "M", "M", "0-0 ", "", "0:4+1 "},
        {"1\n2\n3\n=", "4\n=", "M--=", "M..=", "0-2 ", "0:0+1 ", "0:0+1 "},
        {"1\n=\n2", "3\n=\n4", "M=M", "M=M", "0-0 2-2 ", "0:0+1 2:0+1 ", "0:0+1 2:0+1 "},
        {longLine, longLine + "b", "M", "M", "0-0 "},
        {longLine, longLine.substr(1) + "b", "M", "M", "0-0 ", "0:4095+1 ", "0:4095+1 "},
    };
    for (const Case& texts : cases) {
        const DiffResult diff = ComputeDiff(texts.left, texts.right);
        const std::string name = texts.left.substr(0, 20) + " | " + texts.right.substr(0, 20);
        EXPECT_EQ(Kinds(diff.leftLines), texts.leftKinds) << name;
        EXPECT_EQ(Kinds(diff.rightLines), texts.rightKinds) << name;
        EXPECT_EQ(Text(diff.hunks), texts.hunks) << name;
        EXPECT_EQ(Text(diff.leftInline), texts.leftRanges) << name;
        EXPECT_EQ(Text(diff.rightInline), texts.rightRanges) << name;
    }
}

TEST(CompareTextDiff, ManyLongLinesAreNotAllComparedByteByByte) {
    std::string left, right;
    for (int line = 0; line < 100; ++line) {
        left += std::string(4000, 'a') + "\n";
        right += std::string(4000, 'b') + "\n";
    }
    const DiffResult diff = ComputeDiff(left, right);
    EXPECT_EQ(Kinds(diff.leftLines), std::string(100, 'M'));
    // Some rows get ranges, yet fewer than 10 of the 100, so the detailed work is limited for the
    // comparison as a whole and not just for each line.
    EXPECT_GT(diff.leftInline.size(), 0u);
    EXPECT_LT(diff.leftInline.size(), 10u);
}

TEST(CompareTextDiff, EveryLineKeepsItsPlaceAndNumber) {
    // A fixed seed gives the same texts on each run.
    std::mt19937 random(1);
    const auto text = [&](int lines, int words) {
        std::string text;
        for (int line = 0; line < lines; ++line)
            text += "line " + std::to_string(random() % static_cast<unsigned>(words)) + "\n";
        return text;
    };
    // The left text grows from 0 to 49 lines against 30. With five different lines to draw from,
    // many repeat, and a line can match in several places.
    for (int round = 0; round < 50; ++round) {
        const std::string left = text(round, 5), right = text(30, 5);
        Check(ComputeDiff(left, right), left, right);
    }
    // With a million possible lines the two sides share few, so nearly all of these large texts
    // differ.
    const std::string left = text(5000, 1000000), right = text(4000, 1000000);
    Check(ComputeDiff(left, right), left, right);
}
