/*
 * Checks which keywords belong to the same CAOS block, as an editor needs to mark them together.
 * The text is scanned by the lexer with a small syntax, reduced to flow tokens, and then searched
 * from the start of one token.
 */
#include "editor/BlockStructure.h"

#include "caos/CAOSLexer.h"
#include "caos/CAOSLexerScan.h"
#include "support/SmallSyntax.h"

namespace {

std::vector<FlowToken> Tokens(const std::string& text) {
    const CAOSSyntax syntax = SmallSyntax();
    CAOSLexer lexer;
    // The lexer gets a pointer, so the syntax must live until the scan is over.
    lexer.syntax = &syntax;
    return FindFlowTokens(text, ScanCode(lexer, text, true));
}

} // namespace

TEST(EditorBlockStructure, FindsTheOtherKeywordsOfABlock) {
    const std::string blocks =
        "doif 1 eq 1 DOIF 2 eq 2 else endi elif 3 eq 3 reps 2 repe Else endi stop doif";
    const std::string words[] = {"doif", "doif", "else", "endi", "elif",
                                 "reps", "repe", "else", "endi", "doif"};
    // Indexes into the tokens, without the token asked about. Partners before it come first,
    // nearest first, then those after it: token 7, "Else", gives 4, 0 and then 8. The last doif
    // has no endi and so no partners.
    const std::vector<std::vector<int>> parts = {
        {4, 7, 8}, {2, 3}, {1, 3}, {2, 1}, {0, 7, 8}, {6}, {5}, {4, 0, 8}, {7, 4, 0}, {},
    };
    const std::vector<FlowToken> tokens = Tokens(blocks);
    ASSERT_EQ(tokens.size(), parts.size());
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        EXPECT_EQ(tokens[i].word, words[i]);
        std::vector<std::pair<int, int>> expected;
        for (const int part : parts[i])
            expected.emplace_back(tokens[part].start, tokens[part].end);
        EXPECT_EQ(FindBlockParts(tokens, tokens[i].start), expected) << i;
    }
    // A position inside the word finds nothing; it has to be the exact start.
    EXPECT_TRUE(FindBlockParts(tokens, tokens[0].start + 1).empty());
}

TEST(EditorBlockStructure, LeavesOutCommentsTextsAndLabels) {
    // The doif in the comment and the one in the string are dropped, and so is the label after
    // gsub, leaving three tokens.
    const std::vector<FlowToken> tokens = Tokens("* doif\nouts \"doif\" gsub loop\nscrp 1 2 3 4 endm");
    ASSERT_EQ(tokens.size(), 3u);
    EXPECT_EQ(tokens[0].word, "gsub");
    EXPECT_EQ(tokens[1].word, "scrp");
    EXPECT_EQ(tokens[2].word, "endm");
}
