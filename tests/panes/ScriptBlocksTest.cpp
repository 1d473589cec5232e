/*
 * Checks how a text is cut into script blocks, each with a classifier, the comments above it and
 * the body between its scrp and endm. Blocks are written out as one string, so that a table of
 * texts can be compared with what is expected. A second test covers the stricter question whether
 * a text is exactly one script.
 */
#include "panes/ScriptBlocks.h"

namespace {

// Gives "1 2 3 4{* three|stop}" for a block with the header "* three" and the body "stop".
std::string Describe(std::string_view text) {
    std::string result;
    for (const ScriptBlock& block : ReadScriptBlocks(text))
        result += ClassifierText(block.script) + "{" + block.header + "|" + block.body + "}";
    return result;
}

} // namespace

TEST(PanesScriptBlocks, ReadsWhatStandsBetweenScrpAndEndmLines) {
    // A scrp with a missing or malformed number starts no block, and a block without endm is
    // dropped. Inside a block another scrp is plain body text, and an endm followed by code does
    // not end it, while one followed by a comment does. Blank lines within a header stay, those
    // around it go, and code between comment and script cuts the header off.
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"", ""},
        {"SCRP 2 15 1000 1\r\n  stop \r\n\r\n ENDM \r\n", "2 15 1000 1{|  stop \n}"},
        {"scrp\t2 15 1000 1 * comment\nendm", "2 15 1000 1{|}"},
        {"scrp 2 15 1000 1 inst\nslow\nendm", "2 15 1000 1{|inst\nslow}"},
        {"scrp 2 15 1000\nstop\nendm\nscrp 2 15 1000 9x\nendm\ndde: scrp 1 2 3 4\nendm", ""},
        {"scrp 1 2 3 4\nscrp 1 2 3 5\n* endm\nendm inst\nendm\nendm",
         "1 2 3 4{|scrp 1 2 3 5\n* endm\nendm inst}"},
        {"scrp 1 2 3 4\nstop endm * done\nscrp 1 2 3 5 stop endm\nscrp 1 2 3 6 ENDM\nendm",
         "1 2 3 4{|stop}1 2 3 5{|stop}1 2 3 6{|}"},
        {"inst\nendm\nscrp 1 2 3 4\nslow", ""},
        {"\n* one\n\n  * two\n\n\nscrp 1 2 3 4\nendm\n* three\nscrp 1 2 3 5\nendm",
         "1 2 3 4{* one\n\n  * two|}1 2 3 5{* three|}"},
        {"* one\ninst\n\nscrp 1 2 3 4\nendm", "1 2 3 4{|}"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Describe(each.text), each.expected) << each.text;
}

TEST(PanesScriptBlocks, TellsWhetherATextIsOneScript) {
    const std::string script = "scrp 1 2 3 4\nstop\nendm\n";
    EXPECT_TRUE(ReadOnlyScript(script));
    EXPECT_TRUE(ReadOnlyScript("\n* above\n\n" + script + "  \n\n"));
    // A second script, code before, a comment below, a surplus endm, a missing scrp and a missing
    // endm each spoil it.
    for (const std::string& text : {script + script, "inst\n" + script, script + "* below", script + "endm",
                                    std::string("stop"), std::string("scrp 1 2 3 4\nstop")})
        EXPECT_FALSE(ReadOnlyScript(text)) << text;
}
