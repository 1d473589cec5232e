/*
 * Checks which texts are sent to the engine for a typed line and what is tried after an error
 * reply. TextsToTry uses the dictionary to choose between a command and an expression, and Next
 * turns a failed attempt into another one or gives up.
 */
#include "commandline/EngineAttempt.h"

#include "support/SmallSyntax.h"

namespace {

struct CommandlineEngineAttempt : testing::Test {
    CAOSSyntax syntax = SmallSyntax();

    CommandlineEngineAttempt() {
        AddFunction("posx", CAOSSyntaxKind::RValue);
        AddFunction("hots", CAOSSyntaxKind::ObjRef);
    }
    void AddFunction(const char* name, CAOSSyntaxKind kind, bool returnsString = false) {
        CAOSSyntaxEntry entry;
        entry.name = name;
        entry.kind = kind;
        entry.returnsString = returnsString;
        syntax.AddEntry(entry);
    }

    std::string Texts(const std::string& code, bool isExpression = false, GameVersion game = GameVersion::C3,
                      bool isOrvane = false) {
        std::string list;
        for (const std::string& text : TextsToTry({syntax, game, isOrvane}, code, isExpression))
            list += text + ";";
        return list;
    }
    // The " ?" marks an attempt that may still be redirected to the agent under the pointer.
    std::string NextOf(const EngineAttempt& attempt, const std::string& reply) {
        const auto next = attempt.Next(reply, {syntax, GameVersion::C3});
        return next ? next->text + (next->mayTargetHotspot ? " ?" : "") : "";
    }
};

} // namespace

TEST_F(CommandlineEngineAttempt, WhatIsNoCommandIsAnExpression) {
    EXPECT_EQ(Texts("setv va00 1"), "setv va00 1;");
    EXPECT_EQ(Texts("3", true), "outv 3;");
    EXPECT_EQ(Texts("\"a\""), "outs \"a\";");
    // A variable can hold a number or a text, so both forms are listed in the order of trying.
    EXPECT_EQ(Texts("va00"), "outv va00;outs va00;");
    // An unknown word goes out as typed, unless the user marked it as an expression.
    EXPECT_EQ(Texts("nosuch"), "nosuch;");
    EXPECT_EQ(Texts("nosuch", true), "outv nosuch;");
}

TEST_F(CommandlineEngineAttempt, OnlyADictionaryWithMarksTellsTextsFromNumbers) {
    EXPECT_EQ(Texts("vtos 5", true), "outv vtos 5;outs vtos 5;");
    // One entry marked as returning text is enough to make the missing mark on "posx" meaningful,
    // so the order of these steps matters.
    AddFunction("gnam", CAOSSyntaxKind::RValue, true);
    EXPECT_EQ(Texts("posx", true), "outv posx;");
    EXPECT_EQ(Texts("gnam", true), "outs gnam;");
}

TEST_F(CommandlineEngineAttempt, WithoutADictionaryTheTextGoesAsItIs) {
    syntax.loaded = false;
    // Without a dictionary a command cannot be told from an expression, so only the explicit mark
    // adds a prefix.
    EXPECT_EQ(Texts("posx"), "posx;");
    EXPECT_EQ(Texts("posx", true), "outv posx;");
    EXPECT_EQ(Texts("posx", true, GameVersion::C1), "dde: putv posx;");
}

TEST_F(CommandlineEngineAttempt, ACommandWithoutATargetGoesToTheAgentUnderThePointer) {
    EngineAttempt attempt{"outv posx", {"outs posx"}};
    // The reply is matched in any case and within a longer text. The result has no " ?", so the
    // redirection happens once at most, and the fallbacks get the same prefix.
    EXPECT_EQ(NextOf(attempt, " Invalid TARG in posx"), "targ hots outv posx");
    EXPECT_EQ(attempt.Next("invalid targ", {syntax, GameVersion::C3})->fallbacks,
              std::vector<std::string>{"targ hots outs posx"});
    attempt.mayTargetHotspot = false;
    EXPECT_EQ(NextOf(attempt, "invalid targ"), "");
    EXPECT_EQ(NextOf({"targ ownr outv posx", {}}, "invalid targ"), "");
    EXPECT_EQ(NextOf({"no caos", {}}, "invalid targ"), "");
    EXPECT_EQ(NextOf({"setv va00 1 outv posx", {}}, "invalid targ"), ""); // the first one would run twice
}

TEST_F(CommandlineEngineAttempt, AValueOfAnotherTypeIsAskedForAgain) {
    const EngineAttempt attempt{"outv va00", {"outs va00"}};
    // Changing the type keeps the right to redirect, as the new text may still lack a target.
    EXPECT_EQ(NextOf(attempt, "\n Incompatible type: DECIMAL expected here"), "outs va00 ?");
    EXPECT_EQ(NextOf(attempt, "12"), "");
    // With no fallback left, a type error ends the attempts.
    EXPECT_EQ(NextOf({"outs va00", {}}, "expected a string"), "");
}
