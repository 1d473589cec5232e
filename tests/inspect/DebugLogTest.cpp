/*
 * Checks how debug output becomes the lines of the monitor and how a line leads back to its
 * source. Replies are parsed into entries; DebugLog keeps, filters and trims them and reports what
 * a view has to append or drop. The statement functions turn an offset into a place in a script's
 * text.
 */
#include <gtest/gtest.h>

#include "inspect/DebugLog.h"
#include "inspect/SourceStatement.h"

namespace {

std::vector<DebugLineEntry> Lines(const std::string& reply) {
    return ReadDebugLines(GameVersion::C3, reply);
}

} // namespace

TEST(InspectDebugLogTest, LinesCarryTheirContext) {
    // Five numbers in brackets are a script and an offset, four a script alone; two are ordinary
    // text. The four -1 count as context but name no script. The blank line yields no entry, which
    // leaves six.
    const std::string reply =
        "hello\n[2 3 4 9 15] bye\n\n[2 3 4 9]word\n[2 3] x\n[-1 -1 -1 -1 0] none\r\na\rb";
    const auto lines = Lines(reply + std::string(2, '\0'));
    ASSERT_EQ(lines.size(), 6u);
    EXPECT_EQ(lines[0].text, "hello");
    EXPECT_FALSE(lines[0].hasContext);
    EXPECT_EQ(lines[1].text, "bye");
    EXPECT_EQ(lines[1].script, (ScriptTuple{2, 3, 4, 9}));
    EXPECT_EQ(lines[1].offset, 15);
    EXPECT_EQ(lines[2].text, "word");
    EXPECT_EQ(lines[2].offset, -1);
    EXPECT_EQ(lines[3].text, "[2 3] x");
    EXPECT_TRUE(lines[4].hasContext);
    EXPECT_FALSE(lines[4].HasScript());
    EXPECT_EQ(lines[4].text, "none");
    EXPECT_EQ(lines[5].text, "a b"); // one line of the view

    EXPECT_TRUE(Lines(std::string("\0\n\n", 3)).empty());
    EXPECT_TRUE(ReadDebugLines(GameVersion::C2, "|").empty());
}

TEST(InspectDebugLogTest, EachLineOfTheViewBelongsToItsEntry) {
    DebugLog log;
    EXPECT_EQ(log.Add(Lines("[2 3 4 9] ")).appended, ""); // an empty line is a line, too
    // The view already holds one line, though its text is empty, so the next addition starts with
    // a line break.
    EXPECT_EQ(log.Add(Lines("Error in script\nfine\nterror")).appended, "\nError in script\nfine\nterror");
    EXPECT_TRUE(log.EntryAtViewLine(0)->hasContext);
    EXPECT_EQ(log.EntryAtViewLine(1)->text, "Error in script");

    log.SetFilter("ERR");
    EXPECT_EQ(log.ViewText(), "Error in script\nterror");
    EXPECT_EQ(log.EntryAtViewLine(1)->text, "terror");
    EXPECT_EQ(log.EntryAtViewLine(2), nullptr);
    EXPECT_EQ(log.EntryAtViewLine(-1), nullptr);
    log.Clear();
    EXPECT_EQ(log.Add(Lines("fine\nan error")).appended, "an error"); // the filter stays
}

TEST(InspectDebugLogTest, OldLinesGo) {
    DebugLog log;
    std::string reply;
    for (std::size_t i = 0; i < DebugLog::mostLines; ++i)
        reply += std::to_string(i) + "\n";
    // Exactly mostLines entries still fit; trimming starts with the next one.
    EXPECT_EQ(log.Add(Lines(reply)).linesGone, 0);
    log.SetFilter("9");
    const auto shown = log.ViewText().Freq('\n');
    // linesGone counts lines of the filtered view, not entries. Entries 0 to 2500 go, so the first
    // one left is 2501, and the first with a 9 is 2509.
    const DebugLog::ViewChange change = log.Add(Lines("l9st"));
    EXPECT_EQ(change.appended, "\nl9st");
    EXPECT_EQ(log.ViewText().Freq('\n'), shown + 1 - static_cast<std::size_t>(change.linesGone));
    EXPECT_EQ(log.EntryAtViewLine(0)->text, "2509");
    log.SetFilter("");
    EXPECT_EQ(log.EntryAtViewLine(0)->text, "2501");
    EXPECT_EQ(log.EntryAtViewLine(DebugLog::linesAfterTrimming - 1)->text, "l9st");
    EXPECT_EQ(log.EntryAtViewLine(DebugLog::linesAfterTrimming), nullptr);

    // Only lines that the view had before can go from it, so linesGone stops at linesAfterTrimming
    // although new entries are dropped as well.
    const DebugLog::ViewChange flood = log.Add(Lines(reply + reply));
    EXPECT_EQ(flood.linesGone, static_cast<int>(DebugLog::linesAfterTrimming));
    EXPECT_EQ(flood.appended, log.ViewText());
}

TEST(InspectDebugLogTest, TheStatementAtAnOffset) {
    const std::string source = "inst, setv va00 1 ,dbg: outs \"x\"\nendm";
    EXPECT_EQ(FindStatementAt(source, 11).statement, "setv va00 1");
    EXPECT_EQ(FindStatementAt(source, 11).word, "va00");
    EXPECT_EQ(FindStatementAt(source, 4).statement, "inst"); // at a separator: what ends there
    EXPECT_EQ(FindStatementAt(source, 4).word, "");
    EXPECT_EQ(FindStatementAt(source, 0).statement, "inst");
    EXPECT_EQ(FindStatementAt(source, 36).statement, "endm");
    EXPECT_EQ(FindStatementAt(source, -1).statement, "");
    EXPECT_EQ(FindStatementAt(source, 900).statement, "");
}

TEST(InspectDebugLogTest, TheSamePlaceInAnotherLayout) {
    const std::string source = "outs \"\xE9\",outs \"x\",outs \"\xE9\"";
    const std::string tab = "* mine\nscrp 2 15 1000 9\n  outs \"\u00e9\"\n  * why\n  outs \"x\"\n"
                            "  outs \"\u00e9\"\nendm\n";
    // This is 18, the second of two equal statements. The match has to go by order, past comments
    // and the scrp line: the accented letter takes one byte here and two in the tab, so the
    // offsets differ.
    const auto last = static_cast<int>(source.rfind("outs"));
    EXPECT_EQ(FindInSameCode(source, last, tab), tab.rfind("outs"));
    EXPECT_EQ(FindInSameCode(source, 0, tab), tab.find("outs"));
    EXPECT_EQ(FindInSameCode(source, -1, tab), std::nullopt);
    EXPECT_EQ(FindInSameCode(source, 900, tab), std::nullopt);
    // More code after endm makes it a different script, so no place is given.
    EXPECT_EQ(FindInSameCode(source, last, tab + "rscr\nstop\n"), std::nullopt);
}
