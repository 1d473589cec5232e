/*
 * Tests the readers that gather what a script says about its variables and where it uses them.
 * ParseMetadata takes a single "*#VAR" line apart, and FormatVarMetadata writes it in one fixed
 * form. FindScriptRanges splits a text into scripts, and CollectIndexedVariableUses needs those
 * ranges to tell the local variables of one script from those of another. Lines in the results
 * count from 0, unlike those of the checkers' findings.
 */
#include "caos/VariableDescriptions.h"
#include "caos/ScriptRanges.h"
#include "caos/VariableUses.h"

using VariableDescriptions::VarKind;
using VariableDescriptions::VarMeta;

namespace {

// Words that are followed by a quoted name instead of carrying a number. The readers get them from
// the caller and know none by themselves.
const std::set<std::string> namedWords = {"name"};

} // namespace

// Keys come out in lower case with plain numbers, so "SCRP +2 021" and "scrp 2 21" give the same
// key. The text in quotes keeps its escapes. The first "-|-" divides alias and description, and
// later ones belong to the description.
TEST(CaosVariableDescriptions, ReadsAndWritesVarLines) {
    struct Case {
        std::string line;
        std::string key, alias, description;
        std::string written;
    };
    const std::vector<Case> cases = {
        {"*#VAR va00 -|- egg counter", "va00", "", "egg counter", "*#VAR va00 -|- egg counter"},
        {"  *#var OV12  speed -|- a -|- b\r", "ov12", "speed", "a -|- b", "*#VAR ov12 speed -|- a -|- b"},
        {"*#VAR ov12", "ov12", "", "", "*#VAR ov12 -|- "},
        {"*#VAR va00 count of eggs", "va00", "count of eggs", "", "*#VAR va00 count of eggs -|- "},
        {"*#VAR va00-|-x", "va00", "", "x", "*#VAR va00 -|- x"},
        {"*#VAR SCRP +2 021 30000 9 VA00 eggs -|- laid", "scrp 2 21 30000 9 va00", "eggs", "laid",
         "*#VAR scrp 2 21 30000 9 va00 eggs -|- laid"},
        {"*#VAR rscr var3 -|- x", "rscr var3", "", "x", "*#VAR rscr var3 -|- x"},
        {"*#VAR Name \"a \\\"b\" rest -|- x", "name \"a \\\"b\"", "", "x", "*#VAR name \"a \\\"b\" -|- x"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.line);
        VarMeta meta;
        ASSERT_TRUE(ParseMetadata(c.line, namedWords, meta));
        EXPECT_EQ(meta.key, c.key);
        EXPECT_EQ(meta.alias, c.alias);
        EXPECT_EQ(meta.description, c.description);
        EXPECT_EQ(FormatVarMetadata(meta), c.written);
    }
}

TEST(CaosVariableDescriptions, TellsWhatAVarLineIsAbout) {
    // One VarMeta is used for all three lines on purpose: the script and the local mark of the
    // first must be gone after the second.
    VarMeta meta;
    ASSERT_TRUE(ParseMetadata("*#VAR scrp 2 21 30000 9 va00", namedWords, meta));
    EXPECT_TRUE(meta.isLocal);
    EXPECT_EQ(meta.script, (ScriptHeader{{2, 21, 30000, 9}, CosScriptKind::Event}));
    ASSERT_TRUE(ParseMetadata("*#VAR ov01", namedWords, meta));
    EXPECT_FALSE(meta.script || meta.isLocal);
    ASSERT_TRUE(ParseMetadata("*#VAR name \"eggs\"", namedWords, meta));
    EXPECT_EQ(meta.kind, VarKind::Named);
    EXPECT_EQ(meta.namedWord + "," + meta.namedText, "name,eggs");
}

TEST(CaosVariableDescriptions, RefusesOtherLines) {
    for (const char* line :
         {"", "*#VAR", "*#VAR -|- text", "*#VARIABLE va00", "* #VAR va00", "*# VAR va00",
          "*#CLASS 2 21 30000 - Egg", "*#VAR iscr ov00 -|- x", "*#VAR scrp 2 21 9 va00",
          "*#VAR scrp 2 21 99999999999 9 va00", "*#VAR name eggs", "*#VAR name \"eggs", "*#VAR speed"}) {
        VarMeta meta;
        // A refused line must leave the caller's data as it was, so the key is set beforehand and
        // checked afterwards.
        meta.key = "before";
        EXPECT_FALSE(ParseMetadata(line, namedWords, meta)) << line;
        EXPECT_EQ(meta.key, "before") << line;
    }
}

// va, ov and mv take exactly two digits, var and obv exactly one, in either case. The rule for
// aliases is another one: "ov00" may be an alias, while "va1" and "variable" may not.
TEST(CaosVariableDescriptions, KnowsVariableNames) {
    for (const char* name : {"VA00", "ov99", "mv99", "var0", "obv9"})
        EXPECT_TRUE(IsCaosVariableName(name)) << name;
    for (const char* name : {"", "va0", "va000", "var10", "ov1x", "obvx", "name"})
        EXPECT_FALSE(IsCaosVariableName(name)) << name;
    for (const char* word : {"", "va", "vax", "speed", "ov00"})
        EXPECT_TRUE(IsUsableVariableAlias(word)) << word;
    for (const char* word : {"va1", "VA00", "var", "var7", "variable"})
        EXPECT_FALSE(IsUsableVariableAlias(word)) << word;
}

TEST(CaosScriptRanges, FindsEveryScript) {
    const std::string text = "* comment\n"
                             "new: simp 2 21 30000\r\n"
                             "\n"
                             "SCRP 2,21,30000,9\n"
                             "setv va00 1\n"
                             "endm setv va00 2\n"
                             "\f* a page break before it\n"
                             "scrp 2 21 x 9\n"
                             "rscr\n"
                             "enum 2 21 30000\n"
                             "endm\n"
                             "\fscrp 2 21 30000 -1 stop";
    std::string found;
    for (const ScriptRange& range : FindScriptRanges(text))
        found += ScriptHeaderText(range.header) + ": " + std::to_string(range.firstLine) + "-" +
                 std::to_string(range.endLine) + "\n";
    EXPECT_EQ(found, "iscr: 1-3\n"
                     "scrp 2 21 30000 9: 3-6\n"
                     "iscr: 7-8\n"
                     "rscr: 8-11\n"
                     "scrp 2 21 30000 -1: 11-12\n");
    EXPECT_TRUE(FindScriptRanges("").empty());
}

// For a variable described twice the first line wins, in "*#VAR" lines as well as in plain
// comments. A plain comment needs the variable right behind the star, then a dash, an equals sign
// or a blank, and some text.
TEST(CaosVariableDescriptions, ListsWhatATextSaysOfItsVariables) {
    const std::string text = "*#VAR va00 eggs\n"
                             "*#VAR VA00 again\n"
                             "* OV00 - speed\n"
                             "*ov01=size\n"
                             "* ov02 height in pixels\r\n"
                             "*\tov03: \n* ov04\n* ov05x: no\n* #VAR ov06 no\n* ov07,no\n"
                             "* ov00: later\n"
                             "ov08: code\n";
    const auto list = ScriptMetadataList(text, {});
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].alias, "eggs");
    EXPECT_EQ(list[0].line, 0);

    std::string comments;
    for (const auto& [variable, comment] : CollectMetadata(text))
        comments += variable + "=" + comment.description + "@" + std::to_string(comment.line) + "\n";
    EXPECT_EQ(comments, "ov00=speed@2\nov01=size@3\nov02=height in pixels@4\n");
}

TEST(CaosVariableUses, FindsTheFirstUseOfIndexedVariables) {
    const std::string text = "scrp 1 1 1 1\n"
                             "sets va01 \"ov01 \\\" ov01\" \"\"\"x\" setv ov05 'a' * ov02\n"
                             "sndq [ov03 ov03] setv VA00 '\\'' {ov04 {x} ov04} setv va02 '\n"
                             "outs \"open ov06 \\\n"
                             "setv ov07 va00 {ov08\n"
                             "endm\n"
                             "* between\n"
                             "scrp 1 1 1 2\n"
                             "setv ov05 va00\n"
                             "setv va01x va0\n";
    std::string found;
    for (const VariableUse& use : CollectIndexedVariableUses(text, FindScriptRanges(text)))
        found += use.variable + " " + std::to_string(use.scriptIndex) + " " + std::to_string(use.firstLine) +
                 (use.isObjectVariable ? " object\n" : "\n");
    EXPECT_EQ(found, "ov05 -1 1 object\n"
                     "ov07 -1 4 object\n"
                     "va00 0 2\n"
                     "va01 0 1\n"
                     "va02 0 2\n"
                     "va00 1 8\n");
}

TEST(CaosVariableUses, FindsTheFirstAssignmentOfNamedVariables) {
    const std::string text = "doif name \"eggs\" gt 0 * setv name \"comment\"\n"
                             "outs \"setv name \\\"string\" \"\" setv\n"
                             "NAME \t \"eggs\" 1 setv name \"open\n"
                             "setv name \"a \\\"b\" 1 setv name \"eggs\" 2\n"
                             "setv other \"x\" 1 setv name va00\n";
    std::string found;
    for (const NamedVariableUse& use : CollectVariableUses(text, namedWords, {"setv"}))
        found += use.key + " " + use.namedText + " " + std::to_string(use.line) + "\n";
    EXPECT_EQ(found, "name \"a \\\"b\" a \\\"b 3\nname \"eggs\" eggs 2\n");
    EXPECT_TRUE(CollectVariableUses(text, namedWords, {}).empty());
}
