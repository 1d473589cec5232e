/*
 * Checks how the bytes of a script become an indented text with header and endm, and how scripts
 * are reduced to a form that can be compared.
 */
#include "caos/ScriptLayout.h"

#include "support/SmallSyntax.h"

TEST(CaosScriptLayout, EngineBytesBecomeAWholeScript) {
    const CAOSSyntax syntax = SmallSyntax();
    ScriptLayout layout;
    layout.indentWidth = 2;
    // The length of 18 is needed because a string built from the bare literal would end at the
    // first zero byte. The outer bars and zeros go, the bar inside the quotes stays.
    for (const std::string& bytes :
         {std::string("inst outs \"|\xe9\""), std::string("|inst outs \"|\xe9\"|\0\0", 18),
          std::string("scrp 2 15 1000 9 inst outs \"|\xe9\" endm")})
        EXPECT_EQ(LayOutFetchedScript(bytes, {2, 15, 1000, 9}, syntax, layout),
                  wxString::FromUTF8("scrp 2 15 1000 9\n  inst\n  outs \"|é\"\nendm"))
            << bytes;
}

// Header, endm, comments, line breaks and commas between words make no difference. A blank inside
// a quoted string or a dropped "stop" does.
TEST(CaosScriptLayout, BareScriptsTellVersionsApart) {
    const std::string bare = BareScript("inst,outs \"a, b\",stop");
    for (const char* same : {"|inst,outs \"a, b\",stop,endm|", "inst\n  * why\n  outs \"a, b\"\n  stop\n",
                             "scrp 2 15 1000 9\ninst outs \"a, b\" stop\nendm\n"})
        EXPECT_EQ(BareScript(same), bare) << same;
    for (const char* other : {"inst,outs \"a,b\",stop", "inst,outs \"a, b\"", ""})
        EXPECT_NE(BareScript(other), bare) << other;
}
