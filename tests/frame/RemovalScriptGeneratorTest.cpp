#include "frame/RemovalScriptGenerator.h"

#include "caos/CAOSSyntax.h"
#include "caos/RemoveScriptCheck.h"

namespace {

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

std::string WithRemoval(std::string text) {
    const auto script = GenerateRemovalScript(text, Syntax(), 4);
    if (script) text.replace(script->start, text.npos, script->text);
    return text;
}

std::string Kill(const std::string& agent) {
    return "enum " + agent + "\n    kill targ\nnext\n";
}

} // namespace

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
    EXPECT_EQ(WithRemoval("scrp 4 1 1 200\nendm\nscrp 2 15 0 9\nendm\n"),
              "scrp 4 1 1 200\nendm\nscrp 2 15 0 9\nendm\n\nrscr\nscrx 2 15 0 9\nscrx 4 1 1 200\n");
}

TEST(FrameRemovalScript, CollectsTheScriptsOfAnAgent) {
    const std::vector<std::string> scripts = {"new: simp 2 15 1000 \"ball\" 1 0 0\nrscr\nscrx 1 1 1 1\n",
                                              "scrp 2 15 1000 9\nendm\nscrp 2 7 30 1\nendm\n"};
    EXPECT_EQ(GenerateRemovalCode(scripts, Syntax(), 4),
              Kill("2 7 30") + Kill("2 15 1000") + "scrx 2 7 30 1\nscrx 2 15 1000 9\n");
    EXPECT_EQ(GenerateRemovalCode({}, Syntax(), 4), "");
}

TEST(FrameRemovalScript, TakesThePlaceOfTheOldOne) {
    const std::string event = "scrp 2 15 1000 9\nendm";
    const std::string removal = "rscr\n" + Kill("2 15 1000") + "scrx 2 15 1000 9\n";
    struct Case {
        std::string before, after;
    };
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
