/*
 * Checks how patch text is written without disturbing what is already there. WriteText exchanges
 * header lines, BuildOperationText turns one operation into lines, and MergeOperations puts such
 * lines into an existing patch. The tests with fixed cases compare whole strings, so blank lines,
 * line ends and notes count as much as the content. The last test damages a sample and compares
 * the written text with the damaged one, both as bytes and as Parse reads it.
 */
#include <algorithm>

#include "formats/DamagedBytes.h"
#include "patch/PatchHeaderText.h"
#include "patch/PatchOperationText.h"
#include "patch/PatchParser.h"

using namespace WorldPatch;

namespace {

// Puts the operation into a list of one, so that index and error in the result speak of this
// operation alone.
MergeResult Merge(const std::string& text, const PatchOperation& operation, bool replace) {
    return MergeOperations(text, std::vector{PatchChange{operation, replace}});
}

} // namespace

TEST(PatchText, HeaderIsReplacedInPlace) {
    const std::string body = "edit 2 5 3 1\n- x\n+ y\n";
    struct Case {
        PatchHeader header;
        std::string text, expected;
    };
    // A title that is already right keeps its line as spelled, but a second title line makes both
    // give way to one new line. New lines take the line ends of the text, hence "* TITLE: T\r\n"
    // in the second case. A default header drops "* DEFAULT: off", while a title line behind the
    // first operation stays, as it is no longer part of the header. In the last case \r and \n
    // become a space each, outer spaces go, and a blank description line is not written.
    const Case cases[] = {
        {{.title = "T"}, "", "* TITLE: T\n"},
        {{.title = "T"}, "* note\r\n\r\ninst", "* TITLE: T\r\n* note\r\n\r\ninst"},
        {{.title = "A"}, "* Title: A\n" + body, "* Title: A\n" + body},
        {{.title = "B"}, "* Title: A\n" + body, "* TITLE: B\n" + body},
        {{.title = "A"}, "* Title: A\n* Title: B\n\n" + body, "* TITLE: A\n\n" + body},
        {{.title = "B"}, "* Title: A\n* Setting: a b\n" + body, "* TITLE: B\n* Setting: a b\n" + body},
        {{.enabledByDefault = false}, body, "* DEFAULT: off\n" + body},
        {{}, "* DEFAULT: off\n" + body + "* Title: stays", body + "* Title: stays"},
        {{.title = " a\r\nb ", .descriptionLines = {"c", "  "}, .requiredPatches = {"d"}, .setting = "e"},
         "",
         "* TITLE: a  b\n* DESCRIPTION: c\n* REQUIRES: d\n* SETTING: e\n"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(WriteText(c.text, c.header), c.expected) << c.text;
}

TEST(PatchText, OperationsAsText) {
    using enum OperationKind;
    const ScriptTuple script{2, 5, 3, 1};
    // An empty replacement still gets its "+" line, with no space behind the sign. A Remove gets
    // no such line at all.
    EXPECT_EQ(BuildOperationText({Edit, script, {{"a", "b"}, {"c", ""}}}),
              "edit 2 5 3 1\n- a\n+ b\n- c\n+\n");
    EXPECT_EQ(BuildOperationText({Remove, script, {{"a", ""}}}), "remove 2 5 3 1\n- a\n");
    // Undoing an addition has no form as text, so the result is empty even though a script is
    // given.
    EXPECT_EQ(BuildOperationText({UndoAdd, script, {}, "endm"}), "");
    // Commas part the lines, except the one inside the brackets of anim. Each open block indents
    // by one tab, so "kill targ", inside both doif and enum, gets two.
    const PatchOperation indented{
        Add, script, {}, "doif va00 eq 1,anim [1,2],else,enum 1 2 3,kill targ,next,endi,endm"};
    EXPECT_EQ(BuildOperationText(indented), "add 2 5 3 1\ndoif va00 eq 1\n\tanim [1,2]\nelse\n\tenum 1 2 3\n"
                                            "\t\tkill targ\n\tnext\nendi\nendm\n");
    // Here a space follows the first comma, and the script stays on one line as it was given.
    EXPECT_EQ(BuildOperationText({Add, script, {}, "inst, wait 1,endm"}), "add 2 5 3 1\ninst, wait 1,endm\n");
}

TEST(PatchText, OperationsAreMerged) {
    const PatchOperation edit{OperationKind::Edit, {1, 2, 3, 4}, {{"a", "b"}}};
    const std::string text = "edit 1 2 3 4\n- a\n+ b\n";
    const std::string other = "remove 9 9 9 9\n", old = "remove 1 2 3 4\n";
    struct Case {
        std::string text;
        bool replace;
        std::string expected;
        std::size_t index;
    };
    // With replace, the new operation takes the place of the first one for the same script and the
    // others for it go. In the case with three old ones it lands behind one other operation, so
    // the index is 1, and the note between them stays. Without replace the old one is kept and the
    // new one goes to the end. A run section stays last: the operation is put in front of it, with
    // a blank line on either side.
    const Case cases[] = {
        {"", true, text, 0},
        {"* A\r\n", false, "* A\r\n\r\nedit 1 2 3 4\r\n- a\r\n+ b\r\n", 0},
        {"* A", false, "* A\n\n" + text, 0},
        {other + "\n", false, other + "\n" + text, 1},
        {other + "run\ninst\n", true, other + "\n" + text + "\nrun\ninst\n", 1},
        {old, false, old + "\n" + text, 1},
        {other + "\n" + old + "\n* note\n" + old + "\n" + other + old, true,
         other + "\n" + text + "\n* note\n\n" + other, 1},
        {old + "\n" + other + "\n" + old + "\n" + other, true, text + "\n" + other + "\n" + other, 0},
    };
    for (const Case& c : cases) {
        const MergeResult merged = Merge(c.text, edit, c.replace);
        EXPECT_EQ(merged.text, c.expected) << c.text;
        EXPECT_EQ(merged.index, c.index) << c.text;
        EXPECT_EQ(merged.error, "");
    }
}

TEST(PatchText, AChangeThatChangesNothingOnlyRemovesTheOldOne) {
    const std::string other = "remove 9 9 9 9\n", old = "remove 1 2 3 4\n";
    // The edit holds no pair of lines, so there is nothing to write and no index to report.
    const PatchOperation nothing{OperationKind::Edit, {1, 2, 3, 4}};
    // The old operation stands last, first or not at all. The blank line beside it has to go too,
    // or the text would not equal the other operation alone.
    for (const std::string& text : {other + "\n" + old, old + "\n" + other, other}) {
        const MergeResult merged = Merge(text, nothing, true);
        EXPECT_EQ(merged.text, other) << text;
        EXPECT_EQ(merged.index, std::nullopt);
        EXPECT_EQ(merged.error, "");
    }
}

// It would take in the new operation, whose equal stands before it.
TEST(PatchText, NothingIsMergedBehindAScriptWithoutEnd) {
    const PatchOperation add{OperationKind::Add, {1, 2, 3, 4}, {}, "inst,endm"};
    // The script of "add 9 9 9 9" has no endm, so whatever is appended would be read as more of
    // that script. Finding an equal operation at the front must not count as success.
    const std::string text = BuildOperationText(add) + "\nadd 9 9 9 9\ninst\n";
    EXPECT_EQ(Merge(text, add, false).error,
              "The generated patch text did not reproduce the intended operation.");
}

TEST(PatchText, SeveralAreMergedAtOnceUpToTheFirstThatFails) {
    const auto edit = [](int event, const char* text) {
        return PatchOperation{OperationKind::Edit, {1, 2, 3, event}, {{text, "new"}}};
    };
    const std::string first = BuildOperationText(edit(1, "a")), second = BuildOperationText(edit(2, "a"));
    // Event 5 is not there yet and goes to the end. Event 1 replaces its first copy and drops the
    // second. Event 2 is added without replacing, so it comes last. The index is that of the last
    // change: behind events 1, 2 and 5 it is 3.
    const MergeResult merged = MergeOperations(
        first + "\n" + first + "\n" + second,
        std::vector<PatchChange>{{edit(5, "b"), true}, {edit(1, "b"), true}, {edit(2, "b"), false}});
    EXPECT_EQ(merged.text, BuildOperationText(edit(1, "b")) + "\n" + second + "\n" +
                               BuildOperationText(edit(5, "b")) + "\n" + BuildOperationText(edit(2, "b")));
    EXPECT_EQ(merged.index, 3u);

    // An old line with a line break in it cannot be written as one "- " line, so the second change
    // fails. The text keeps the first change, the third is not applied, and count is 1.
    const MergeResult part =
        MergeOperations("", std::vector<PatchChange>{{edit(1, "a")}, {edit(2, "a\nb")}, {edit(3, "a")}});
    EXPECT_EQ(part.text, first);
    EXPECT_EQ(part.count, 1u);
    EXPECT_NE(part.error, "");
}

// Whatever a patch holds, a changed header or a merged operation leaves all other lines alone.
TEST(PatchText, DamagedPatchesKeepTheirBytes) {
    const std::string sample =
        "* Title: A\r\n* note\r\n\r\nneeds 1 2 3 4\r\n+ a\r\nedit 2 5 3 1\r\n- x\r\n+ y\r\n\r\n"
        "add 2 5 3 2\r\ninst\r\nendm\r\ngenome a\r\ngene 1 2 3\r\ncodon 1 2 3\r\nrun\r\ninst\r\n";
    const PatchOperation edit{OperationKind::Edit, {7, 7, 7, 7}, {{"a", "b"}}};
    ForEachDamage([&](unsigned seed) {
        const auto bytes = DamagedBytes(seed).Damage({sample.begin(), sample.end()});
        const std::string text(bytes.begin(), bytes.end());

        const std::string headed = WriteText(text, {.title = "New"});
        // What is left without the header lines must be the exact end of the new text, broken
        // bytes included.
        const std::string rest = StripHeaderLines(text);
        EXPECT_TRUE(headed.ends_with(rest));
        EXPECT_EQ(Parse(headed).header.title, "New");
        EXPECT_EQ(Parse(headed).operations, Parse(text).operations);

        const MergeResult merged = Merge(text, edit, true);
        // Damage may make a merge impossible, for example by taking an endm away. The return ends
        // only this seed, not the test.
        if (!merged.error.empty()) return;
        // The new operation belongs right before the run section, so the bytes on both sides of
        // that place must be unchanged.
        const std::size_t runStart = Parse(text).runStart;
        EXPECT_TRUE(merged.text.starts_with(text.substr(0, runStart)));
        EXPECT_TRUE(merged.text.ends_with(text.substr(runStart)));
    });
}
