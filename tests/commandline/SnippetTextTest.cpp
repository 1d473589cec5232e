/*
 * Checks that snippets survive being laid out and joined again, and which stars begin a comment.
 */
#include "commandline/SnippetText.h"
#include "commandline/SnippetKind.h"

#include "support/SmallSyntax.h"

TEST(CommandlineSnippetText, StaysTheSameWhenItIsLaidOutAndSavedAgain) {
    const CAOSSyntax syntax = SmallSyntax();
    for (const char* body :
         {"outs %*", "outs \"100%%\"", "setv va00 %1 outs \"a * b\" doif va00 eq %2 outv %* endi",
          "outs \"%%\" outs %*", "50%"}) {
        const wxString laidOut = LayOutSnippet(body, syntax);
        EXPECT_EQ(SnippetToOneLine(laidOut), body) << laidOut;
        EXPECT_EQ(LayOutSnippet(SnippetToOneLine(laidOut), syntax), laidOut);
    }
    // The star right after a single % belongs to it. The next one opens a comment that ends with
    // its line.
    EXPECT_EQ(SnippetToOneLine("outs %* * all of them\n\n* done\noutv 1"), "outs %* outv 1");
    // Here %% is a pair of its own, so the star behind it does open a comment.
    EXPECT_EQ(SnippetToOneLine("outs %%* a comment"), "outs %%");
    EXPECT_TRUE(HasComments("outs %* * all of them"));
    // A star within quotes is plain text.
    EXPECT_FALSE(HasComments("outs %*\nouts \"a * b\""));
}

TEST(CommandlineSnippetText, TheCommentsOfASubstitutionHideNoneOfItsLines) {
    EXPECT_EQ(substitutionKind.toOneLine("* hop\r\nsubr hop * up\r\n    velo 0 -9\r\nretn\r\n"),
              "subr hop velo 0 -9 retn");
    // In this one-line text the star stays, and the outer blanks go.
    EXPECT_EQ(substitutionKind.toOneLine(" 4  1 0 * norn "), "4  1 0 * norn");
}
