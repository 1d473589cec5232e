/*
 * Checks the outline read from a script text: the lines of install and removal scripts, and event
 * scripts with their classifiers and subroutines. The outline is flattened into one string for
 * comparison, with i, e and r marking the three kinds.
 */
#include "panes/ScriptOutline.h"

#include <gtest/gtest.h>

namespace {

std::string Describe(const char* text) {
    const ScriptOutline outline = ReadScriptOutline(text);
    std::string result;
    for (const int line : outline.installScripts)
        result += "i" + std::to_string(line) + " ";
    for (const auto& script : outline.eventScripts) {
        result += "e" + std::to_string(script.line) + "(" + ClassifierText(script.script);
        for (const auto& subroutine : script.subroutines)
            result += " " + subroutine.name + std::to_string(subroutine.line);
        result += ") ";
    }
    for (const int line : outline.removalScripts)
        result += "r" + std::to_string(line) + " ";
    return result;
}

} // namespace

TEST(PanesScriptOutline, ReadsTheFirstWordOfEachLine) {
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"", ""},
        {"iscr\r\n subr lost\r\nSCRP 2 15 1000 9\r\n\tsubr Move\r\nsubr\r\nendm\r\nsubr gone\r\nrscr\r\n",
         "i0 e2(2 15 1000 9 Move3) r7 "},
        {"scrp,2,15,1000,9\nscrp 2 15 1000 10", "e0(2 15 1000 9) e1(2 15 1000 10) "},
        {"scrp 2 15 1000 9\nscrp 2 15 1000\nsubr a\nscrp 2 15 1000 9x\nsubr b", "e0(2 15 1000 9) "},
        {"* scrp 1 2 3 4\ndde: scrp 1 2 3 4\nscrpt 1 2 3 4", ""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Describe(each.text), each.expected) << each.text;
}
