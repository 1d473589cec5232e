/*
 * Checks how CAOSSyntax stores the forms of a word and answers lookups about them. AddEntry fills
 * a dictionary, which is then queried by GetTokenKind and the Find methods or asked for whole sets
 * of words. ClassifyEntry is tested apart from it, since it works on a single entry and needs no
 * dictionary.
 */
#include "caos/CAOSSyntax.h"

using enum CAOSSyntaxKind;

TEST(CaosSyntax, KeepsEveryFormOfAWordByItsRank) {
    struct Case {
        // Several cases hold the same entries in both orders, so the result has to come from the
        // rank of the kinds and not from which was added first.
        std::vector<CAOSSyntaxEntry> added;
        // The kinds expected from GetTokenKind, FindFunction and FindAny, in this order. Unknown
        // also stands for a null entry.
        CAOSSyntaxKind command, function, any;
        bool anyIsString = false;
    };
    const CAOSSyntaxEntry string = {.name = "word", .kind = RValue, .returnsString = true};
    const auto word = [](CAOSSyntaxKind kind) { return CAOSSyntaxEntry{.name = "word", .kind = kind}; };
    // With RValue, Prefix and Command added, GetTokenKind gives Prefix while FindFunction still
    // gives RValue, so a word keeps one form for each use. In the last case FindFunction prefers
    // ObjRef, but FindAny goes to the RValue because that one returns a string.
    const std::vector<Case> cases = {
        {{word(Command), word(RValue)}, Command, RValue, RValue},
        {{word(RValue), word(Command)}, Command, RValue, RValue},
        {{word(RValue), word(LValue)}, LValue, RValue, RValue},
        {{word(LValue), word(RValue)}, LValue, RValue, RValue},
        {{word(Variable), word(ObjRef)}, Variable, ObjRef, ObjRef},
        {{word(RValue), word(Prefix), word(Command)}, Prefix, RValue, RValue},
        {{word(Flow), word(Prefix)}, Flow, Unknown, Unknown},
        {{word(RValue), string}, RValue, RValue, RValue, true},
        {{string, word(ObjRef)}, RValue, ObjRef, RValue, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases.data());
        CAOSSyntax syntax;
        for (const CAOSSyntaxEntry& entry : c.added)
            syntax.AddEntry(entry);
        // Turns a missing entry into Unknown, so that one comparison covers both found and missing
        // forms.
        const auto kindOf = [](const CAOSSyntaxEntry* entry) { return entry ? entry->kind : Unknown; };
        // The three spellings of the word show that lookups ignore case.
        EXPECT_EQ(syntax.GetTokenKind("WORD"), c.command);
        EXPECT_EQ(kindOf(syntax.FindFunction("Word")), c.function);
        EXPECT_EQ(kindOf(syntax.FindAny("word")), c.any);
        EXPECT_EQ(syntax.FindAny("word") && syntax.FindAny("word")->returnsString, c.anyIsString);
        // Spaces are not trimmed by the lookup; the caller has to pass the bare word.
        EXPECT_EQ(syntax.FindCommand(" word"), nullptr);
    }
}

TEST(CaosSyntax, RecognisesClassifierCommands) {
    struct Case {
        CAOSSyntaxEntry entry;
        int arguments; // 0 for an ordinary word
    };
    const std::string text = "By Family, Genus and Species";
    // Four i types give 4 only if the text also mentions an event; without that the count is 3,
    // and so it is when the fourth type is s. An RValue is refused with the same text that an
    // LValue is accepted with, and scrp needs no text at all.
    const std::vector<Case> cases = {
        {{.name = "a", .argumentTypes = "iiii", .description = text + " and event", .kind = Command}, 4},
        {{.name = "a", .argumentTypes = "iiii", .description = text, .kind = Command}, 3},
        {{.name = "a", .argumentTypes = "iiisi", .parameterText = text + " event", .kind = Command}, 3},
        {{.name = "a", .argumentTypes = "ii", .description = text, .kind = LValue}, 3},
        {{.name = "a", .argumentTypes = "ii", .description = text, .kind = RValue}, 0},
        {{.name = "a", .argumentTypes = "iii", .description = "family and genus", .kind = Command}, 0},
        {{.name = "scrp", .argumentTypes = "iiii", .kind = Flow}, 4},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases.data());
        // ClassifyEntry writes its results into the entry it is given, and the cases are const,
        // hence the copy.
        CAOSSyntaxEntry entry = c.entry;
        CAOSSyntax::ClassifyEntry(entry);
        EXPECT_EQ(entry.isClassifierCommand, c.arguments > 0);
        EXPECT_EQ(entry.classifierArgumentCount, c.arguments);
        EXPECT_EQ(entry.isScriptHeader, entry.name == "scrp");
    }
}

TEST(CaosSyntax, KnowsWhichWordsBeginLongerNames) {
    CAOSSyntax syntax;
    syntax.AddEntry({.name = "new: simp", .kind = Command});
    syntax.AddEntry({.name = "news", .kind = Command});
    // Only the first word of a longer name counts, colon included. Neither the shared letters of
    // "news" nor the complete name "new: simp" make a prefix.
    EXPECT_TRUE(syntax.IsMultiWordPrefix("NEW:"));
    EXPECT_FALSE(syntax.IsMultiWordPrefix("new"));
    EXPECT_FALSE(syntax.IsMultiWordPrefix("news"));
    EXPECT_FALSE(syntax.IsMultiWordPrefix("new: simp"));
    EXPECT_FALSE(syntax.IsMultiWordPrefix(""));
}

TEST(CaosSyntax, ListsWordsThatTakeOrAreVariables) {
    CAOSSyntax syntax;
    syntax.AddEntry({.name = "game", .argumentTypes = "s", .kind = Variable});
    syntax.AddEntry({.name = "name", .argumentTypes = "m", .kind = Variable});
    syntax.AddEntry({.name = "va00", .kind = Variable});
    syntax.AddEntry({.name = "vtos", .argumentTypes = "s", .kind = RValue});
    syntax.AddEntry({.name = "setv", .argumentTypes = "vd", .kind = Command});
    // Being a Variable is not enough: va00 takes no arguments and is left out, and vtos is left
    // out as an RValue. The word with the m argument is listed here but not among the functions
    // below.
    EXPECT_EQ(syntax.NamedVariableWords(), (std::set<std::string>{"game", "name"}));
    EXPECT_EQ(syntax.NamedVariableFunctions(), std::set<std::string>{"game"});
    EXPECT_EQ(syntax.VariableArgumentWords(), std::set<std::string>{"setv"});
}
