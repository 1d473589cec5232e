/*
 * Checks how SplitCosScripts cuts a file into separate scripts. Each test text is turned into
 * blocks, and Describe writes them all as one string of kinds, numbers and texts to compare.
 */
#include "caos/CosScripts.h"

namespace {

// Every script as its kind with its numbers, and its text in bars.
std::string Describe(const std::string& text) {
    std::string result;
    for (const CosScriptBlock& block : SplitCosScripts(text)) {
        // Indexed by the number of the kind, so the letters must keep the order of the
        // enumerators.
        result += "ire"[static_cast<int>(block.kind)];
        // The four numbers are listed for event scripts alone.
        if (block.kind == CosScriptKind::Event) {
            for (const int number : {block.family, block.genus, block.species, block.event})
                result += ' ' + std::to_string(number);
        }
        result += '|' + block.text + '|';
    }
    return result;
}

} // namespace

TEST(CaosCosScripts, CutsAFileIntoItsScripts) {
    // An event script without text still gives a block, while an empty iscr gives none. A header
    // needs four numbers that fit, so "scrp x" stays part of the text around it. After dde:, gsub
    // or subr on the same line, scrp and rscr don't begin a script. Removing an endm after a
    // comment keeps the line break, or the comment would swallow "outv 5".
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {" ,\n\t", ""},
        {"inst\n* note\nscrp 1 2 3 4\n  outv 1 * a\nendm\n\n", "i|inst\n* note|e 1 2 3 4|\n  outv 1 * a|"},
        {"SCRP -1 +2 3 4 ENDM endm outv 1 endm outv 2", "e -1 2 3 4||i| outv 1 outv 2|"},
        {"scrp 1 2 3 4,outv 1,endm,outv 2", "e 1 2 3 4|,outv 1|i|,outv 2|"},
        {"scrp 1 2 * why\n3 4 outv 1", "e 1 2 3 4| outv 1|"},
        {"iscr rscr outv 1 iscr outv 2 endm", "r| outv 1|i| outv 2|"},
        {"scrp 1 2 3 4 outv 1 scrp 5 6 7 8 rscr", "e 1 2 3 4| outv 1|e 5 6 7 8||"},
        {"scrp 1 2 3 4 outv 1 scrp x 2 3 4 outv 2 endm", "e 1 2 3 4| outv 1 scrp x 2 3 4 outv 2|"},
        {"scrp 1 2 3", "i|scrp 1 2 3|"},
        {"scrp 1 2 3 99999999999", "i|scrp 1 2 3 99999999999|"},
        // A question to the game, and a comment that keeps its line.
        {"inst dde: scrp 2 21 10 1\nDDE: SCRP 1 2 3 4 gsub loop",
         "i|inst dde: scrp 2 21 10 1\nDDE: SCRP 1 2 3 4 gsub loop|"},
        {"scrp 1 2 3 4 dde: scrp 5 6 7 8 endm", "e 1 2 3 4| dde: scrp 5 6 7 8|"},
        {"scrp 1 2 3 4 gsub rscr subr rscr retn", "e 1 2 3 4| gsub rscr subr rscr retn|"},
        {"scrp 1 2 3 4 gsub * not yet\nrscr outv 1", "e 1 2 3 4| gsub * not yet|r| outv 1|"},
        {"gsub endm outv 1", "i|gsub outv 1|"},
        {"outv 1\n* the end\nendm outv 5", "i|outv 1\n* the end\n outv 5|"},
        {R"(scrp 1 2 3 4 outs " endm \" endm " [endm] '\'' '*' endm* end)",
         R"(e 1 2 3 4| outs " endm \" endm " [endm] '\'' '*'|i|* end|)"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Describe(text), expected) << text;
}
