/*
 * Checks the generator that writes a removal section for a CAOS file: loops that kill the agents
 * the file brings, then scrx lines for its event scripts. The tests go from plain creation
 * commands to agents whose type is set later, then to where the section is placed in the file.
 * Some work on the whole text and replace its end, others on a list of scripts and compare only
 * the generated code. Expected texts are exact, including blank lines and order, and generating
 * twice must change nothing.
 */
#include "frame/RemovalScriptGenerator.h"

#include "DataDirectoryManager.h"
#include "caos/CAOSSyntax.h"
#include "caos/RemoveScriptCheck.h"

namespace {

// A small syntax with just the commands these tests need, built once. Two of them, rtar and totl,
// take the same three numbers as new: simp but create nothing, so they can show that arguments
// alone do not make an agent the file's own.
const CAOSSyntax& Syntax() {
    static const CAOSSyntax syntax = [] {
        CAOSSyntax words;
        for (const char* name : {"new: simp", "rtar", "totl"}) {
            CAOSSyntaxEntry entry;
            entry.name = name;
            entry.kind = CAOSSyntaxKind::Command;
            entry.argumentTypes = "iii";
            entry.description = "family genus species";
            CAOSSyntax::ClassifyEntry(entry);
            words.AddEntry(entry);
        }
        return words;
    }();
    return syntax;
}

// Applies the result as an editor would: everything from start to the end gives way to the new
// text. Without a result the text stays as it is. The section offset counts in the changed text,
// so it is checked after the replacement.
std::string WithRemoval(std::string text) {
    const auto script = GenerateRemovalScript(text, Syntax(), 4);
    if (!script) return text;
    text.replace(script->start, text.npos, script->text);
    EXPECT_EQ(text.substr(script->section, 5), "rscr\n");
    return text;
}

std::string Kill(const std::string& agent) {
    return "enum " + agent + "\n    kill targ\nnext\n";
}

} // namespace

// The type from va00, the one in the comment and the one in the string are skipped. So is 2 99 1,
// which an event script makes but for which the file has no scripts. Order is by number, so 2 7 30
// comes before 2 15 1000.
TEST(FrameRemovalScript, UndoesWhatTheFileInstalls) {
    const std::string file = "new: simp 2 15 1000 \"ball\" 1 0 0\nnew: SIMP 2 7 30 \"box\" 1 0 0\n"
                             "new: simp va00 1 2 \"x\" 1 0 0 * new: simp 9 9 9\nouts \"new: simp 8 8 8\"\n"
                             "scrp 2 15 1000 9\nnew: simp 2 99 1 \"sparks\" 1 0 0\nendm\n"
                             "scrp 2 15 1000 1\nendm\n";
    const std::string removal =
        "rscr\n" + Kill("2 7 30") + Kill("2 15 1000") + "scrx 2 15 1000 1\nscrx 2 15 1000 9\n";
    EXPECT_EQ(WithRemoval(file), file + "\n" + removal);
    EXPECT_EQ(WithRemoval(WithRemoval(file)), file + "\n" + removal);
    EXPECT_EQ(CheckRemoveScript(WithRemoval(file)).size(), 0u);
}

TEST(FrameRemovalScript, SparesAgentsThatDidNotComeWithTheFile) {
    EXPECT_EQ(WithRemoval("rtar 3 8 5 doif totl 4 1 0 gt 0 kill targ endi"),
              "rtar 3 8 5 doif totl 4 1 0 gt 0 kill targ endi");
    // Both scripts are removed, but no agents are killed. Family 4 is that of creatures, and a
    // species of 0 stands for any species in CAOS, so a loop over 2 15 0 would reach agents of
    // others.
    EXPECT_EQ(WithRemoval("scrp 4 1 1 200\nendm\nscrp 2 15 0 9\nendm\n"),
              "scrp 4 1 1 200\nendm\nscrp 2 15 0 9\nendm\n\nrscr\nscrx 2 15 0 9\nscrx 4 1 1 200\n");
}

TEST(FrameRemovalScript, ChangesToTheGamesOwnAgentsEndNone) {
    // Puts the body into a script of 3 4 1 and tells whether agents of that type would be killed.
    // The scrx line is expected in either case.
    const auto hasLoop = [](const std::string& body, const std::string& install) {
        const std::string code =
            GenerateRemovalCode({install, "scrp 3 4 1 6\n" + body + "\nendm\n"}, Syntax(), 4);
        EXPECT_TRUE(code.ends_with("scrx 3 4 1 6\n")) << code;
        return code.find(Kill("3 4 1")) != code.npos;
    };
    // A script of 3 4 1 that makes another 3 4 1 does not show that the file brought the first
    // one.
    for (const char* body : {"stop", "new: crea 4 targ 1 0 0", "new: simp va00 4 1 \"egg\" 1 0 0",
                             "new: simp 3 4 1 \"egg\" 1 0 0"})
        EXPECT_FALSE(hasLoop(body, "new: crea 4 targ 1 0 0")) << body;
    EXPECT_TRUE(hasLoop("", "scrp 2 15 1000 9\nnew: simp 3 4 1 \"egg\" 1 0 0\nendm\n"));
    // The family is unknown here, but genus 4 and species 1 match the scripted 3 4 1, so that type
    // is taken to be meant.
    EXPECT_TRUE(hasLoop("", "new: simp va00 4 1 \"egg\" 1 0 0"));
}

TEST(FrameRemovalScript, ReadsTheTypeThatAnOlderGameSetsAfterwards) {
    CAOSSyntax syntax;
    ASSERT_TRUE(syntax.Load(DataDirectoryManager::ResolveDataFile(GameVersion::C2, "caos.syntax")));
    // Gives each case one scripted type. When a type cannot be read, as with va00, Kill("2 13 4")
    // in the result shows that the scripted type was taken instead.
    const std::string cheese = "\nendm\nscrp 2 13 4 1\nstop\nendm\n"; // of the game
    const auto removal = [&](const std::string& install) {
        const std::string code = GenerateRemovalCode({install + cheese}, syntax, 4);
        return code.substr(0, code.find("scrx"));
    };
    // A clas number packs the type into bytes: 34475520 is 2 * 16777216 + 14 * 65536 + 14 * 256,
    // thus 2 14 14, and 34407424 is 2 13 4 in the same way. It matters whose type is set: inside
    // enum or after rtar it is another agent's, while after next or targ ownr it is the script
    // owner's again.
    const struct {
        const char* install;
        std::string expected;
    } cases[] = {
        {"new: simp ball 6 0 3000 0 setv attr 3 setv clas 34475520", Kill("2 14 14")},
        {"NEW: COMP cstl 4 0 0 NEW: PART 0 0 0 0 100 SETV CLS2 3 5 21051", Kill("3 5 21051")},
        {"new: simp a 1 0 0 0 setv cls2 2 14 1 new: simp b 1 0 0 0 setv cls2 2 14 2",
         Kill("2 14 1") + Kill("2 14 2")},
        {"new: scen pipe 1 0 500 setv cls2 1 3 50", Kill("1 3 50")},
        {"new: simp a 1 0 0 0 setv clas va00", Kill("2 13 4")},
        {"new: simp a 1 0 0 0 setv cls2 2 14 1 addv clas 256", Kill("2 13 4") + Kill("2 14 1")},
        // The type is none, that of a creature, that of the game's own agents or no more than read.
        {"new: simp a 1 0 0 0 setv va00 clas", ""},
        {"new: crea va00 1 setv cls2 2 13 4", ""},
        {"new: simp a 1 0 0 0 setv cls2 2 14 1 enum 2 7 5 setv cls2 2 13 4 next", Kill("2 14 1")},
        {"new: simp a 1 0 0 0 setv cls2 2 14 1 enum 2 7 5 setv clas va00 next", Kill("2 14 1")},
        {"enum 2 13 4 setv clas va00 next", ""},
        // What the file's own agents make goes, too, once it has scripts.
        {"new: simp a 1 0 0 0 setv cls2 2 14 1 endm scrp 2 14 1 1 new: simp b 1 0 0 0 setv cls2 2 13 4",
         Kill("2 13 4") + Kill("2 14 1")},
        {"scrp 2 13 4 9 new: simp b 1 0 0 0 setv cls2 2 13 4", ""},
        // A seed grows.
        {"new: simp a 1 0 0 0 setv cls2 2 3 1 endm scrp 2 3 1 9 enum 2 7 5 next setv cls2 2 13 4",
         Kill("2 3 1") + Kill("2 13 4")},
        {"new: simp a 1 0 0 0 setv cls2 2 3 1 endm scrp 2 3 1 9 rtar 2 7 5 targ ownr setv clas 34407424",
         Kill("2 3 1") + Kill("2 13 4")},
        {"new: simp a 1 0 0 0 setv cls2 2 3 1 endm scrp 2 3 1 9 rtar 2 7 5 setv cls2 2 13 4", Kill("2 3 1")},
        {"scrp 2 3 1 9 setv cls2 2 13 4", ""},
        {"new: simp a 1 0 0 0 gsub b new: crea va00 1 stop subr b setv cls2 2 14 1 retn", Kill("2 14 1")},
    };
    for (const auto& each : cases)
        EXPECT_EQ(removal(each.install), each.expected) << each.install;
}

TEST(FrameRemovalScript, CollectsTheScriptsOfAnAgent) {
    // The agent and its scripts are in different entries, so all are read together. The old rscr
    // part with its scrx 1 1 1 1 is not carried over.
    const std::vector<std::string> scripts = {"new: simp 2 15 1000 \"ball\" 1 0 0\nrscr\nscrx 1 1 1 1\n",
                                              "scrp 2 15 1000 9\nendm\nscrp 2 7 30 1\nendm\n"};
    EXPECT_EQ(GenerateRemovalCode(scripts, Syntax(), 4),
              Kill("2 15 1000") + "scrx 2 7 30 1\nscrx 2 15 1000 9\n");
    EXPECT_EQ(GenerateRemovalCode({}, Syntax(), 4), "");
}

TEST(FrameRemovalScript, TakesThePlaceOfTheOldOne) {
    const std::string event = "scrp 2 15 1000 9\nendm";
    const std::string removal = "rscr\n" + Kill("2 15 1000") + "scrx 2 15 1000 9\n";
    struct Case {
        std::string before, after;
    };
    // One blank line goes before the new section, however many line breaks the file ends with. An
    // rscr in a comment or behind inst on its line is not taken for the old section, while RSCR in
    // capitals is, and its indentation stays. Files with nothing to remove are left alone.
    const Case cases[] = {
        {event, event + "\n\n" + removal},
        {event + "\n", event + "\n\n" + removal},
        {event + "\n\n", event + "\n\n" + removal},
        {event + "\r\n* rscr\r\n  RSCR, inst\r\nendm\r\n", event + "\r\n* rscr\r\n  " + removal},
        {event + "\ninst rscr\ninst\n", event + "\ninst rscr\ninst\n\n" + removal},
        {"", ""},
        {"* nothing here\n", "* nothing here\n"},
        {"dde: scrp 2 21 10 1\n", "dde: scrp 2 21 10 1\n"}, // a question to the game
    };
    for (const Case& each : cases)
        EXPECT_EQ(WithRemoval(each.before), each.after) << each.before;
}

TEST(FrameRemovalScript, KeepsTheScriptsBehindTheOldOne) {
    const std::string first = "scrp 2 15 1000 1\r\nstop\r\nendm\r\n";
    const std::string push = "* push\r\n\r\n* the rscr\r\nscrp 2 15 1000 2\r\nstop\r\nendm\r\n";
    const std::string install = "iscr\r\ninst";
    const std::string comments = "\r\n* Goes\r\n";
    const std::string removal = "rscr\n" + Kill("2 15 1000") + "scrx 2 15 1000 1\nscrx 2 15 1000 2\n";
    // The scripts behind the old section move in front of the new one, and the comment directly
    // above the old section moves along with it. The kept script 2 is therefore in the new scrx
    // lines as well.
    const std::string expected = first + "\n" + push + "\n" + install + "\n" + comments + removal;
    for (const char* old : {"rscr\r\nscrx 2 15 1000 1\r\nendm\r\nscrx 2 15 1000 2\r\n\r\n",
                            "rscr enum 2 15 1000 kill targ next endm\r\n",
                            "rscr\r\nscrp 2 15 1000 1\r\nendm\r\n", // mistyped
                            "rscr\r\nscrp 2 15 1000 1\r\nenum 2 15 1000 kill targ\r\nnext\r\nendm\r\n",
                            "rscr\r\nendm\r\nscrp 2 15 1000 1\r\n", "rscr\r\n"}) {
        const std::string text = first + comments + old + push + install;
        EXPECT_EQ(WithRemoval(text), expected) << old;
        // The finished text is a fixed point, so the rearrangement happens once and not at each
        // run.
        EXPECT_EQ(WithRemoval(expected), expected);
    }
}

// The later script has the same event number as the first but a body of its own, so it must not be
// dropped with the old section. The result has to equal that of a file which never had one.
TEST(FrameRemovalScript, KeepsANewVersionOfAScriptBehindTheOldOne) {
    const std::string before = "scrp 2 15 1000 1\nstop\nendm\n";
    const std::string after = "\n* better\nscrp 2 15 1000 1\nslow\nendm\n";
    EXPECT_EQ(WithRemoval(WithRemoval(before) + after), WithRemoval(before + after));
}
