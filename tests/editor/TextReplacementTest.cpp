/*
 * Checks the helpers that carry a caret and a selection of changed text over to a new version of a
 * text. Positions are byte offsets into UTF-8, so several cases hold characters of two bytes,
 * which must not be cut in half. Both tests of the caret compare exact offsets, one after
 * reformatting and one after reloading.
 */
#include "editor/TextReplacement.h"

#include <gtest/gtest.h>

TEST(EditorTextReplacement, FindsTheMiddleThatDiffers) {
    struct Case {
        std::string_view oldText;
        std::string_view newText;
        std::string_view oldMiddle;
        std::string_view newMiddle;
    };
    // The equal start and the equal end may not overlap. From "xaax" to "xax" the start "xa" and
    // the end "x" use up the whole new text, which leaves one "a" of the old. The last two cases
    // share one byte of a character, and the whole character has to be in the middle.
    const Case cases[]{
        {"same", "same", "", ""},
        {"", "new", "", "new"},
        {"one two three", "one 2 three", "two", "2"},
        {"aa", "aaa", "", "a"},
        {"xaax", "xax", "a", ""},
        {"a\u00e9b", "a\u00e8b", "\u00e9", "\u00e8"}, // one first byte
        {"a\u00e9b", "a\u0129b", "\u00e9", "\u0129"}, // one last byte
    };
    for (const Case& c : cases) {
        const TextDifference found = FindDifference(c.oldText, c.newText);
        // Both middles begin at the same offset, as the text before them is equal, and differ in
        // their ends.
        EXPECT_EQ(c.oldText.substr(found.start, found.oldEnd - found.start), c.oldMiddle) << c.oldText;
        EXPECT_EQ(c.newText.substr(found.start, found.newEnd - found.start), c.newMiddle) << c.newText;
    }
}

TEST(EditorTextReplacement, KeepsTheCaretBesideItsCharacterOfCode) {
    // "|" is the caret.
    const std::pair<std::string, std::string> cases[]{
        {"|setv va00 1", "    |setv va00 1"},
        {"doif a\nse|tv va00 1", "doif a\n    se|tv va00 1"},
        {"setv va00 1|,stop", "setv va00 1|\nstop"},
        {"setv va00 1,|stop", "setv va00 1\n|stop"},
        {"stop \n\n|", "stop|"},
        {"outs \"\u00e9|\"  slow", "outs \"\u00e9|\"\nslow"},
        {"stop * a\nse|tv va00 1 * b", "* a\nstop\n* b\nse|tv va00 1"},
        {"stop * a\nsetv va00 1 * b |c\nslow", "* a\nstop\n* b |c\nsetv va00 1\nslow"},
        {"stop |* a\nslow", "|* a\nstop\nslow"},
        {"stop * a|\nslow", "* a|\nstop\nslow"},
        {"outs \"a  |  b\" slow", "outs \"a  |  b\"\nslow"},
        {"outs \"a\n|\nb\" slow", "outs \"a\n|\nb\"\nslow"},
        // An empty line stays the same one, if it stays.
        {"stop slow * a\n\n  |\n* b\n\nslow", "* a\nstop\nslow\n\n|\n* b\n\nslow"},
        {"stop\n\n* b\n|\nslow\n\n", "stop\n\n* b\n|\nslow\n\n"},
        {"|\nstop slow", "|\nstop\nslow"},
        {"stop slow\n|", "stop\nslow\n|"},
        {"stop\n|\nslow", "stop\n|slow"},
    };
    // The pair is taken by value because the bars are erased from both texts. The index of a bar
    // is then the caret's offset in the text without it.
    for (auto [before, after] : cases) {
        const std::size_t caret = before.find('|');
        before.erase(caret, 1);
        const std::size_t expected = after.find('|');
        after.erase(expected, 1);
        EXPECT_EQ(MapPositionToReformattedText(before, after, caret), expected) << before;
    }
}

TEST(EditorTextReplacement, FindsTheCaretsLineInAReloadedText) {
    struct Case {
        std::string_view newText;
        int oldLine;
        int column;
        std::string_view oldLineText;
        LinePosition expected;
    };
    const Case cases[]{
        {"a\nb\nc\nstop\n", 1, 2, "stop", {3, 8}},
        {"stop\r\na\r\nstop\r\nb\r\nstop", 3, 1, "stop", {2, 10}}, // the nearest, the upper one of two
        {"a\nb\nc", 7, 5, "gone", {2, 5}},
        {"a\nb\n\nc", 1, 0, "", {1, 2}},
        {"\u00e9\u00e9", 0, 3, "gone", {0, 2}},
        {"", 4, 3, "stop", {0, 0}},
    };
    for (const Case& c : cases) {
        const LinePosition found = MapPositionToNewText(c.newText, c.oldLine, c.column, c.oldLineText);
        EXPECT_EQ(found.line, c.expected.line) << c.newText;
        EXPECT_EQ(found.position, c.expected.position) << c.newText;
    }
}

TEST(EditorTextReplacement, CollapsesWhitespace) {
    EXPECT_EQ(CollapseWhitespace(" \tdoif  va00\r\n eq 1 "), "doif va00 eq 1");
    EXPECT_EQ(CollapseWhitespace(" \n"), "");
}
