/*
 * Runs text and classifier matching over small pieces of script text, then compares two hits
 * column by column. Both kinds of matcher go through Found, which turns a list of hits into one
 * short string, so each table row holds an input and the whole expected result. The classifier
 * cases work on a small syntax built by ClassifierWords, not on the syntax of a game.
 */
#include "search/ScriptHits.h"

#include "caos/CAOSSyntax.h"

namespace {

constexpr ScriptTuple holder{1, 2, 3, 9};

// "line COMMAND" for each hit, with a "!" for a definition.
std::string Found(const ScriptMatcher& match, const std::string& text) {
    // Hits are joined in the order the matcher gives them, so the expected strings pin that order
    // as well.
    std::string found;
    for (const ScriptHit& hit : match({holder, text})) {
        EXPECT_EQ(hit.script, holder);
        found += (found.empty() ? "" : ", ") + std::to_string(hit.line);
        if (!hit.command.empty()) found += " " + hit.command;
        if (hit.isDefinition) found += "!";
    }
    return found;
}

// Words that take a classifier.
std::shared_ptr<const CAOSSyntax> ClassifierWords() {
    auto syntax = std::make_shared<CAOSSyntax>();
    const auto add = [&](const char* name, CAOSSyntaxKind kind, int count) {
        CAOSSyntaxEntry entry;
        entry.name = name;
        entry.kind = kind;
        entry.isClassifierCommand = true;
        entry.classifierArgumentCount = count;
        // Only SCRP and SCRX take a fourth number here, the event, so they alone become script
        // headers and get the "!" in Found.
        entry.isScriptHeader = count == 4;
        syntax->AddEntry(entry);
    };
    for (const char* name : {"enum", "esee", "rtar", "new: simp"})
        add(name, CAOSSyntaxKind::Command, 3);
    add("totl", CAOSSyntaxKind::RValue, 3);
    add("scrp", CAOSSyntaxKind::Flow, 4);
    add("scrx", CAOSSyntaxKind::Command, 4);
    return syntax;
}

} // namespace

TEST(SearchScriptHits, FindsTextLineByLine) {
    struct Case {
        const char* query;
        bool isCaseSensitive;
        const char* text;
        const char* found;
    };
    const Case cases[] = {
        {"targ", false, "scrp 1 2 3 9\n\n  TARG targ\nendm\n", "3"},
        {"targ", true, "Targ\ntarg\nTARG", "2"},
        {"1 2 3", true, "scrp 1 2 3 9\nendm", "1"},
        {"abc\nx", false, "abc\nx", ""},
        {"longer than the line", false, "longer", ""},
    };
    for (const auto& [query, isCaseSensitive, text, found] : cases)
        EXPECT_EQ(Found(MatchText(query, isCaseSensitive), text), found) << query;
    EXPECT_EQ(MatchText("targ", false)({holder, " \tsetv va00 targ  "}).front().context, "setv va00 targ");
}

TEST(SearchScriptHits, FindsCommandsThatNameAClassifier) {
    struct Case {
        const char* text;
        const char* found;
        const char* foundWithWildcards = nullptr; // null: the same
    };
    // Numbers are compared by value, so "+2 05 0" is 2 5 0, but they must be plain decimals on the
    // line of their command. Comments and both kinds of string are skipped.
    const Case cases[] = {
        {"enum 2 5 0", "1 ENUM"},
        {"ENUM +2 05 0\r", "1 ENUM"},
        {"new: simp 2 5 0 \"ball\" 1 0 0", "1 NEW: SIMP"},
        {"scrp 2 5 0 9\nscrx 2 5 0 1\nendm", "1 SCRP!, 2 SCRX!"},
        {"setv va00 totl 2 5 0", "1 TOTL"},
        {"rtar 2 5 0 targ enum 2 5 0", "1 RTAR, 1 ENUM"},
        {"enum 2 5 va00", ""},
        {"enum 2 5 0x10", ""},
        {"enum 2 5\n0", ""},
        {"enum 2 5 99999999999", ""},
        {"* enum 2 5 0\nouts \"enum 2 5 0\" gsub [enum 2 5 0]", ""},
        {"setv 2 5 0", ""},
        {"", ""},
        {"esee 0 0 0", "", "1 ESEE"},
        {"enum 2 5 7", "", "1 ENUM"},
        {"enum 2 6 0", ""},
    };
    for (const auto& [text, found, foundWithWildcards] : cases) {
        EXPECT_EQ(Found(MatchClassifier({2, 5, 0}, false, ClassifierWords()), text), found) << text;
        // With wildcards a 0 on either side fits any number: "esee 0 0 0" fits 2 5 0, and so does
        // "enum 2 5 7", but 6 against 5 still fails.
        EXPECT_EQ(Found(MatchClassifier({2, 5, 0}, true, ClassifierWords()), text),
                  foundWithWildcards ? foundWithWildcards : found)
            << text;
    }
}

TEST(SearchScriptHits, ComparesByColumn) {
    // "Beta" comes after "alpha" only if case is ignored, since a capital B sorts before a small a
    // by its code.
    const ScriptHit a{{1, 2, 3, 9}, 5, "Beta", "ENUM"}, b{{1, 2, 4, 1}, 2, "alpha", "enum"};
    EXPECT_LT(CompareHits(a, b, HitColumn::Classifier), 0);
    EXPECT_GT(CompareHits(a, b, HitColumn::Event), 0);
    EXPECT_GT(CompareHits(a, b, HitColumn::Line), 0);
    EXPECT_EQ(CompareHits(a, b, HitColumn::Command), 0);
    EXPECT_GT(CompareHits(a, b, HitColumn::Context), 0);
}
