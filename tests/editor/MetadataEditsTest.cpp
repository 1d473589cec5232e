/*
 * Checks the line edits that keep metadata comments at the top of a script up to date. The edit
 * functions return a list of LineEdit and don't touch the text, so Apply plays the list on a copy.
 * Define and Describe wrap one kind of edit each and return the whole text after it, which shows
 * both the new line and what happened to its neighbours.
 */
#include "editor/MetadataEdits.h"

#include "app/AsciiText.h"

using VariableDescriptions::VarMeta;

namespace {

const std::set<std::string> namedWords{"game"};

std::string Apply(const std::string& text, const std::vector<LineEdit>& edits) {
    std::vector<std::string> lines;
    for (const std::string_view line : SplitLines(text))
        lines.emplace_back(line);
    for (const LineEdit& edit : edits) {
        const auto place = lines.begin() + edit.line;
        if (edit.kind == LineEdit::Insert) lines.insert(place, edit.text);
        if (edit.kind == LineEdit::Replace) *place = edit.text;
        if (edit.kind == LineEdit::Delete) lines.erase(place);
    }
    std::string result;
    // The bar also follows an empty last line, so an empty text gives "|" and two bars at the end
    // stand for one empty line.
    for (const std::string& line : lines)
        result += line + "|";
    return result;
}

std::string Define(const std::string& text, const std::string& name) {
    return Apply(text, DefineName(text, {{2, 15, 1000, classifierEvent}, name}));
}

std::string Describe(const std::string& text, const std::string& alias, const std::string& description) {
    VarMeta meta;
    meta.key = meta.variable = "ov00";
    meta.alias = alias;
    meta.description = description;
    return Apply(text, DescribeVariable(text, meta, namedWords));
}

} // namespace

TEST(EditorMetadataEdits, NewLinesGoUnderTheLastOneAtTheTop) {
    EXPECT_EQ(Define("", "Robot"), "*#CLASS 2 15 1000 - Robot||");
    EXPECT_EQ(Define("* mine\ninst\n*#CLASS 1 1 1 - x", "Robot"),
              "*#CLASS 2 15 1000 - Robot|* mine|inst|*#CLASS 1 1 1 - x|");
    EXPECT_EQ(Define("* mine\n*#VAR ov00 -|- x\n\n*#SCRIPT 1 1 1 1 - y\n* last\ninst", "Robot"),
              "* mine|*#VAR ov00 -|- x||*#SCRIPT 1 1 1 1 - y|*#CLASS 2 15 1000 - Robot|* last|inst|");
}

TEST(EditorMetadataEdits, ANewNameReplacesTheOneThatIsShown) {
    // The class 10000 merely starts with the same digits and stays. Of the two lines for 1000 the
    // lower one is replaced, although it is indented and written in small letters.
    EXPECT_EQ(
        Define("*#CLASS 2 15 10000 - Other\n*#CLASS 2 15 1000 - Old\n  *#class 2 15 1000 - Shown", "Robot"),
        "*#CLASS 2 15 10000 - Other|*#CLASS 2 15 1000 - Old|*#CLASS 2 15 1000 - Robot|");
    EXPECT_EQ(Define("*#CLASS 2 15 1000", "Ro\r\nbot \n"), "*#CLASS 2 15 1000 - Ro  bot|");
    // A name of nothing but whitespace leads to no edit.
    EXPECT_EQ(Define("inst", " \n"), "inst|");
}

TEST(EditorMetadataEdits, DescribesAndForgetsVariables) {
    EXPECT_EQ(Describe("inst", "speed", ""), "*#VAR ov00 speed -|- |inst|");
    // The old line stands below inst and is found despite its capitals. It is deleted there, and
    // the new one goes to the top.
    EXPECT_EQ(Describe("inst\n *#var OV00 x -|- y", "", "how\nfast"), "inst|*#VAR ov00 -|- how fast|");
    EXPECT_EQ(Describe("inst\n*#VAR ov00 x -|- y", "", " "), "inst|");
    EXPECT_EQ(Describe("inst", "", ""), "inst|");
}

TEST(EditorMetadataEdits, ConvertsCommentsThatHaveNoLineYet) {
    // ov01 has a metadata line already, so its comment below inst is not offered and stays.
    const std::string text =
        "* top\n*#VAR ov01 -|- kept\n* OV02: speed\ninst\n* ov01 = old\n* va00 - count\nstop";
    const std::vector<LegacyVariableComment> comments = ConvertibleComments(text, namedWords);
    EXPECT_EQ(
        Apply(text, ConvertComments(text, comments, false)),
        "* top|*#VAR ov01 -|- kept|*#VAR ov02 -|- speed|*#VAR iscr va00 -|- count|inst|* ov01 = old|stop|");
    // The second comment is the one on va00. With true its text lands before the "-|-" as the
    // alias, with false behind it as the description.
    EXPECT_EQ(Apply(text, ConvertComments(text, {comments[1]}, true)),
              "* top|*#VAR ov01 -|- kept|*#VAR iscr va00 count -|- |* OV02: speed|inst|* ov01 = old|stop|");
}
