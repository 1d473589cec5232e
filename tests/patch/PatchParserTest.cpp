/*
 * These tests parse patch text and compare the result with a short text form of it. Check does
 * this for tables of cases: it parses each text, flattens the patch through Summary, joins the
 * problems into lines and compares both with the expected strings. The header and the places of
 * operations are not part of that form, so two further tests read them from the parsed patch
 * directly. Problems don't stop the parser, so many cases expect both content and messages.
 */
#include "patch/PatchParser.h"

#include <numeric>

using namespace WorldPatch;

namespace {

// All that a patch holds, in short.
class Summary {
public:
    // The order here is fixed by kind, not by the place in the file: needs, operations, cob edits,
    // genomes, then run. Expected strings have to follow it.
    explicit Summary(const PatchFile& patch) {
        for (const NeedsLine& needs : patch.needs)
            Add("needs " + ClassifierText(needs.classifier) + Join(needs.texts));
        for (const PatchOperation& operation : patch.operations) {
            // Indexed by the value of the kind, so the order must match that of the enum.
            const char* const kinds[] = {"edit ", "add ", "remove "};
            // One form serves all three kinds, because Fragments gives nothing for an empty list
            // and Join leaves out an empty script.
            Add(kinds[static_cast<int>(operation.kind)] + ClassifierText(operation.classifier) +
                Fragments(operation.fragments) + Join({operation.scriptText}));
        }
        for (const CobRemoveEdit& edit : patch.cobEdits)
            Add("cob " + edit.agentName + Fragments(edit.fragments));
        for (const GenomeSection& section : patch.genomeSections)
            AddGenome(section);
        if (!patch.runScript.empty()) Add("run " + patch.runScript);
    }

    std::string text;

private:
    void Add(const std::string& line) { text += line + "\n"; }

    // Empty items vanish, so a summary can't show whether an empty text was stored.
    static std::string Join(const std::vector<std::string>& texts) {
        std::string joined;
        for (const std::string& item : texts)
            if (!item.empty()) joined += "|" + item;
        return joined;
    }

    // A fragment of a remove has no new text and ends in a bare ">", as in "|x>".
    static std::string Fragments(const std::vector<Fragment>& fragments) {
        std::string joined;
        for (const auto& [oldText, newText] : fragments)
            joined += "|" + oldText + ">" + newText;
        return joined;
    }

    static std::string Numbers(const std::vector<std::uint8_t>& values) {
        std::string joined;
        for (const int value : values)
            joined += " " + std::to_string(value);
        return joined;
    }

    void AddGenome(const GenomeSection& section) {
        std::string line = "genome";
        // The brackets keep the hatchery apart from a genome that is merely named so.
        for (const GenomeTarget& target : section.targets)
            line += target.kind == GenomeTargetKind::Hatchery ? "|(hatchery)" : Join(target.names);
        for (const GeneChange& gene : section.genes) {
            // Header values are the numbers after the id in an add gene line. For 2 1 5 0 0 3 1
            // the id is 5 and the header values are 0 0 3 1.
            line += "; gene" + Numbers({gene.type, gene.subtype, gene.id}) + Numbers(gene.headerValues);
            if (!gene.codons.empty()) line += " +" + Numbers(gene.codons);
            // Each change reads codon:old>new, so "codon 5 10 11" becomes 5:10>11.
            for (const auto& [codon, oldValue, newValue] : gene.codonChanges)
                line += " " + std::to_string(codon) + ":" + std::to_string(oldValue) + ">" +
                        std::to_string(newValue);
        }
        Add(line);
    }
};

std::string Problems(const std::vector<std::string>& problems) {
    // The start value is a std::string, which makes the sum one too. Each problem ends with a line
    // break, so two short messages can't pass for one long one.
    return std::accumulate(problems.begin(), problems.end(), std::string(),
                           [](const std::string& all, const std::string& next) { return all + next + "\n"; });
}

// A case that leaves out the problems expects none at all, not that they are ignored.
struct Case {
    const char* text;
    const char* summary;
    const char* problems = "";
};

void Check(std::initializer_list<Case> cases) {
    for (const Case& c : cases) {
        const PatchFile patch = Parse(c.text);
        EXPECT_EQ(Summary(patch).text, c.summary) << c.text;
        EXPECT_EQ(Problems(patch.problems), c.problems) << c.text;
        // Each operation needs its span even when it has problems, since the two lists are matched
        // by index. Needs, cob and genome lines get no span.
        EXPECT_EQ(patch.spans.size(), patch.operations.size());
    }
}

} // namespace

TEST(PatchParser, Operations) {
    // Inside an add, other keywords are script text until a lower-case endm: "edit 1 2 3 4" and
    // "ENDM" both stay in the script. After run, everything to the end belongs to it, even a needs
    // line. An edit with bad fragments is kept and reported, but one with too few numbers is
    // dropped, so its "-" line is reported as well. Just one space after "-" is taken off, and
    // quoted lines are cut at 40 characters.
    Check({
        {"", ""},
        {"edit 2 5 3 1\r\n- anim [012]\r\n* note\r\n\r\n+ anim [0123]\r\n- x\r\n+\r\n",
         "edit 2 5 3 1|anim [012]>anim [0123]|x>\n"},
        {"EDIT 2 05 3 +1 extra\n-  a\n+ b", "edit 2 5 3 1| a>b\n"},
        {"edit 2 5 3 1x\n- a\n+ b", "edit 2 5 3 1|a>b\n"},
        {"edit 2 5 3 1\n- a", "edit 2 5 3 1\n",
         "line \"edit 2 5 3 1\": \"-\" line has no \"+\" line after it\n"
         "line \"edit 2 5 3 1\": edit has no \"-\" lines\n"},
        {"edit 2 5 3\n- a", "",
         "line \"edit 2 5 3\": Enter the family, genus, species, and event numbers.\n"
         "line \"- a\": expected needs, edit, add, remove, cob, genome or run\n"},
        {"remove 2 5 3 1", "remove 2 5 3 1\n"},
        {"remove 2 5 3 1\n- x\n- z\n+ y", "remove 2 5 3 1|x>|z>\n",
         "line \"+ y\": expected needs, edit, add, remove, cob, genome or run\n"},
        {"add 2 5 3 1\n anim [012]\nedit 1 2 3 4\nENDM\nendm\nremove 1 2 3 4",
         "add 2 5 3 1|anim [012],edit 1 2 3 4,ENDM,endm\nremove 1 2 3 4\n"},
        {"add 2 5 3 1\nanim [0],endm", "add 2 5 3 1|anim [0],endm\n"},
        {"add 2 5 3 1\ninst", "add 2 5 3 1|inst\n", "line \"add 2 5 3 1\": script has no endm\n"},
        {"needs 2 5 3 1\n+ a\n+\n+ b\nrun\ninst\nneeds 1 2 3 4",
         "needs 2 5 3 1|a|b\nrun inst,needs 1 2 3 4\n", "line \"needs 2 5 3 1\": empty \"+\" line\n"},
        {"cob remove  Egg Layer \n- a\n+ b\ncob remove\ncob add x", "cob Egg Layer|a>b\n",
         "line \"cob remove\": expected cob remove and an agent name\n"
         "line \"cob add x\": expected cob remove and an agent name\n"},
        {"cob remove X", "cob X\n", "line \"cob remove X\": cob remove has no \"-\" lines\n"},
        {"needs 2 5 3 1\nrun", "needs 2 5 3 1\n", "needs lines with no operations or run section\n"},
        {"a word that goes on until it is longer than forty", "",
         "line \"a word that goes on until it is longer t\": "
         "expected needs, edit, add, remove, cob, genome or run\n"},
    });
}

TEST(PatchParser, Genomes) {
    const char* noGenes = "genome lines with no gene or add lines after them\n";
    // Genome lines in a row share one section; a genome line after a gene starts the next. Type,
    // subtype, id and codon values must fit a byte, so 256 is refused. A codon number too large
    // for an int is held at 2147483647, while a negative one is refused. Repeated codons are kept
    // but reported once for each earlier line with the same number, which is why the third line
    // for codon 7 gets that message twice.
    Check({
        {"genome a B\nGenome hatchery\ngene 1 2 3\ncodon 5 10 11\ngenome c\nadd gene 2 1 5 0 0 3 1\n+ 12 0 "
         "255",
         "genome|a|B|(hatchery); gene 1 2 3 5:10>11\ngenome|c; gene 2 1 5 0 0 3 1 + 12 0 255\n"},
        {"genome norn.gen", "genome|norn.gen\n",
         "line \"genome norn.gen\": a genome is named without a folder or extension\n"
         "genome lines with no gene or add lines after them\n"},
        {"genome\ngenome hatchery norn", "genome|(hatchery)\n",
         "line \"genome\": expected genome names or hatchery\n"
         "line \"genome hatchery norn\": hatchery takes no names\n"
         "genome lines with no gene or add lines after them\n"},
        {"gene 1 2 x\nadd gene 1", "",
         "line \"gene 1 2 x\": gene line before any genome line\n"
         "line \"add gene 1\": gene line before any genome line\n"},
        {"genome a\ngene 1 2 3\ncodon 7 4 5\ncodon 7 4 6\ncodon 7 9 9\ncodon -1 2 3\ncodon 99999999999 1 2",
         "genome|a; gene 1 2 3 7:4>5 7:4>6 7:9>9 2147483647:1>2\n",
         "line \"codon 7 4 6\": a second line for this codon\n"
         "line \"codon 7 9 9\": the old and new values are the same\n"
         "line \"codon 7 9 9\": a second line for this codon\n"
         "line \"codon 7 9 9\": a second line for this codon\n"
         "line \"codon -1 2 3\": expected a codon number, its old value and its new value\n"},
        {"genome a\ngene 1 2 256\ncodon 1 2 3\ngene 1 2 3", "genome|a; gene 1 2 3\n",
         "line \"gene 1 2 256\": expected a type, a subtype and an id\n"
         "line \"codon 1 2 3\": codon line outside a gene\n"
         "line \"gene 1 2 3\": gene has no codon lines\n"},
        {"genome a\nadd gene 2 1 5 0 0 3 1\n+ 12 256", "genome|a\n",
         "line \"add gene 2 1 5 0 0 3 1\": add gene needs a \"+\" line of codons after it\n"
         "line \"+ 12 256\": expected needs, edit, add, remove, cob, genome or run\n"
         "genome lines with no gene or add lines after them\n"},
        {"needs 1 2 3 4\ncob remove X\n- a\n+ b\ngenome a", "needs 1 2 3 4\ncob X|a>b\ngenome|a\n",
         "needs lines with no operations or run section\ncob lines in a file with needs lines\n"
         "genome lines in a file with needs lines\ngenome lines with no gene or add lines after them\n"},
    });
    // The bad gene line adds no gene, so the complaint about genome lines without genes follows
    // it. The std::string is needed because two character pointers can't be added.
    EXPECT_EQ(Problems(Parse("genome a\nadd gene 1 2 3").problems),
              std::string("line \"add gene 1 2 3\": expected a type, a subtype, an id, a generation, a "
                          "switch-on age, flags and mutability\n") +
                  noGenes);
}

TEST(PatchParser, Header) {
    // Keys ignore case and the value starts after the first colon, so "A: b" stays whole. The
    // header ends at "bad", which is why the Title line after it brings neither a value nor a
    // problem.
    const PatchFile patch =
        Parse("\n* Title: A: b\n* a note\n*TITLE: B\n* description: One\r\n* Description: Two\n"
              "* Requires: 01_a.patch\n* Default: OFF\n* Setting: My Patch\n* Setting: Mine\n"
              "bad\n* Title: C\n");
    const PatchHeader& header = patch.header;
    EXPECT_EQ(header.title, "A: b");
    // Description lines add up, unlike the title, where the first one wins.
    EXPECT_EQ(header.descriptionLines, (std::vector<std::string>{"One", "Two"}));
    EXPECT_EQ(header.requiredPatches, std::vector<std::string>{"01_a.patch"});
    EXPECT_FALSE(header.enabledByDefault);
    // "My Patch" is refused for its space and does not count as the setting, so the next line may
    // still set it.
    EXPECT_EQ(header.setting, "Mine");
    // Problems of the body come before those of the header, whatever their place in the text.
    EXPECT_EQ(Problems(patch.problems),
              "line \"bad\": expected needs, edit, add, remove, cob, genome or run\n"
              "line \"*TITLE: B\": Use only one TITLE line.\n"
              "line \"* Setting: My Patch\": expected one registry value name\n");

    const PatchHeader bad =
        Parse("* Default: maybe\n* Default: off\n* Title:\n* Setting: a\n* Setting: b").header;
    // Even an unreadable value uses up the one Default line, so "off" comes too late and the
    // default stays on.
    EXPECT_TRUE(bad.enabledByDefault);
    EXPECT_EQ(Problems(bad.problems), "line \"* Default: maybe\": expected on or off\n"
                                      "line \"* Default: off\": a second DEFAULT line\n"
                                      "line \"* Title:\": Enter a value after the colon.\n"
                                      "line \"* Setting: b\": a second SETTING line\n");
}

TEST(PatchParser, PlacesOfOperations) {
    // The line ends are mixed on purpose: spans count bytes of the original text, so a parser that
    // dropped the \r first would give shifted places.
    const std::string text = "* Title: A\nneeds 1 2 3 4\n+ a\n\nedit 2 5 3 1\n- a\n* note\n+ b\n- c\n\n"
                             "add 1 2 3 4\r\ninst\r\n\r\nendm\r\nremove 1 2 3 4\n- x\n\nrun\nedit 1 2 3 4\n";
    const PatchFile patch = Parse(text);
    std::vector<std::string> places;
    // Spans are half open, with end just past the last byte.
    for (const auto& [begin, end] : patch.spans)
        places.push_back(text.substr(begin, end - begin));
    // A note or blank line inside an operation belongs to its span, but blank lines after it do
    // not.
    EXPECT_EQ(places,
              (std::vector<std::string>{"edit 2 5 3 1\n- a\n* note\n+ b\n- c\n",
                                        "add 1 2 3 4\r\ninst\r\n\r\nendm\r\n", "remove 1 2 3 4\n- x\n"}));
    // The edit after run is script text and has no span above.
    EXPECT_EQ(text.substr(patch.runStart), "run\nedit 1 2 3 4\n");
    // Without a run section the start is the length of the text, here 8, so substr from there
    // gives an empty string.
    EXPECT_EQ(Parse("* no run").runStart, 8u);
}
