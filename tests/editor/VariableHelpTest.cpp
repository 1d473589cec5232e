/*
 * Checks which help text a variable gets at a given line. CollectVariableHelp gathers the entries
 * from metadata lines and plain comments once, and FindVariableHelp then picks the entry that
 * holds for a word at a line. Lines count from 0, so the cases depend on the exact order of the
 * lines in the texts.
 */
#include "editor/VariableHelp.h"

namespace {

// Both scripts use va00 and have their own line for it, while ov00 has a metadata line and an
// older comment.
const std::string text = "*#VAR scrp 2 15 1000 9 va00 speed -|- in pixels\n" // line 0
                         "*#VAR scrp 2 15 1000 10 va00 size\n"
                         "*#VAR va01 counter\n"
                         "*#VAR ov00 -|- the plant's age\n"
                         "* ov00: older words\n"
                         "* mv01: the creature\n" // line 5
                         "inst\n"
                         "scrp 2 15 1000 9\n"
                         "setv va00 1\n"
                         "endm\n"
                         "scrp 2 15 1000 10\n" // line 10
                         "setv va00 1\n"
                         "endm\n";

} // namespace

TEST(EditorVariableHelp, TellsWhatHoldsAtALine) {
    const struct {
        const char* word;
        int line;
        const char* help;
    } cases[] = {
        {"va00", 6, ""},         {"va00", 8, "speed - in pixels"}, {"va00", 11, "size"},
        {"va01", 11, "counter"}, {"ov00", 8, "the plant's age"},   {"mv01", 8, "the creature"},
        {"va02", 8, ""},
    };
    const VariableHelp help = CollectVariableHelp(text, {"game"});
    for (const auto& c : cases)
        EXPECT_EQ(FindVariableHelp(help, text, c.word, c.line), c.help) << c.word << " " << c.line;
}

TEST(EditorVariableHelp, ACommentOnAScriptsVariableIsAboutThatScript) {
    const std::string scripts = "* va00: everywhere\n"
                                "* ov00: age\n"
                                "\n"
                                "* va01: egg\n"
                                "setv va01 1\n"
                                "\n" // line 5
                                "* va01: food\n"
                                "* ----\n"
                                "scrp 2 15 1000 9\n"
                                "setv va01 1\n"
                                "* ov01: mood\n" // line 10
                                "endm\n"
                                "scrp 2 15 1000 10\n"
                                "setv va01 2\n"
                                "* var1 - toy\n"
                                "endm\n"; // line 15
    const struct {
        const char* word;
        int line;
        const char* help;
    } cases[] = {
        {"va01", 4, "egg"}, {"va01", 9, "food"}, {"va01", 13, ""},     {"var1", 13, "toy"},
        {"var1", 9, ""},    {"ov00", 13, "age"}, {"ov01", 13, "mood"}, {"va00", 13, "everywhere"},
    };
    const VariableHelp help = CollectVariableHelp(scripts, {});
    for (const auto& c : cases)
        EXPECT_EQ(FindVariableHelp(help, scripts, c.word, c.line), c.help) << c.word << " " << c.line;
}
