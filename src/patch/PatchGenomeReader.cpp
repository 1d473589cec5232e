/*
 * Turns the genome lines of a patch text into sections of targets and gene changes. ReadGenomeLine
 * opens or extends the last section of the patch, and ReadGene and ReadAddedGene append to it, so
 * a genome line has to come before them. The gene readers also take the lines that belong to a
 * gene from `lines`. Mistakes are collected in the problems of the patch and reading goes on, so
 * one pass can report several.
 */
#include "patch/PatchGenomeReader.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "patch/PatchLines.h"

namespace WorldPatch {

namespace {

using Bytes = std::vector<std::uint8_t>;

// The words behind the first ones when each is a number from 0 to 255.
std::optional<Bytes> ReadByteValues(std::string_view line, int wordsToSkip) {
    const auto numbers = ReadNumbers(line, wordsToSkip);
    // Checked before the numbers are narrowed to bytes, where 256 would turn into 0. One bad
    // number rejects the whole line.
    if (!numbers || std::ranges::any_of(*numbers, [](int n) { return n < 0 || n > 255; })) return {};
    return Bytes(numbers->begin(), numbers->end());
}

std::optional<CodonChange> ReadCodonChange(std::string_view line) {
    const auto numbers = ReadNumbers(line, 1);
    if (!numbers || numbers->size() != 3 || numbers->front() < 0) return {};
    // The line is read twice because the codon number may exceed 255 and its values may not:
    // "codon 300 5 9" gives codon 300, old value 5 and new value 9. As three numbers are certain
    // by now, two values remain.
    const auto values = ReadByteValues(line, 2);
    if (!values) return {};
    return CodonChange{static_cast<std::uint32_t>(numbers->front()), values->front(), values->back()};
}

void AddCodonChange(std::string_view line, GeneChange& gene, std::vector<std::string>& problems) {
    const std::string prefix = ProblemPrefix(line);
    const auto change = ReadCodonChange(line);
    if (!change) {
        problems.push_back(prefix + "expected a codon number, its old value and its new value");
        return;
    }
    if (change->oldValue == change->newValue)
        problems.push_back(prefix + "the old and new values are the same");
    // Counted before this change is added, or it would find itself. Each earlier line for the
    // codon gives one problem, so a third line adds two.
    const auto earlier = std::ranges::count(gene.codonChanges, change->codon, &CodonChange::codon);
    problems.insert(problems.end(), static_cast<std::size_t>(earlier),
                    prefix + "a second line for this codon");
    gene.codonChanges.push_back(*change);
}

// A gene belongs to the last genome lines before it.
bool HasGenome(const std::string& prefix, PatchFile& patch) {
    // Reports the problem itself, so its callers only have to return.
    if (patch.genomeSections.empty()) patch.problems.push_back(prefix + "gene line before any genome line");
    return !patch.genomeSections.empty();
}

} // namespace

void ReadGenomeLine(std::string_view line, PatchFile& patch) {
    // Made from the full line, before TakeWord shortens it.
    const std::string prefix = ProblemPrefix(line);
    TakeWord(line);
    std::vector<std::string> names;
    for (std::string_view name = TakeWord(line); !name.empty(); name = TakeWord(line))
        names.emplace_back(name);
    if (names.empty()) {
        patch.problems.push_back(prefix + "expected genome names or hatchery");
        return;
    }

    GenomeTarget target;
    // Only the first word decides, in any case of letters; names behind it are a problem and are
    // dropped.
    if (ToLowerCopy(names[0]) == "hatchery") {
        target.kind = GenomeTargetKind::Hatchery;
        if (names.size() > 1) patch.problems.push_back(prefix + "hatchery takes no names");
    } else {
        for (const std::string& name : names)
            if (name.find_first_of("\\/.:") != name.npos)
                patch.problems.push_back(prefix + "a genome is named without a folder or extension");
        target.names = std::move(names);
    }
    // Genome lines in a row share a section; one that follows a gene starts the next. Lines for a
    // and b, a gene, then a line for c give a section with targets a and b, and another with c.
    if (patch.genomeSections.empty() || !patch.genomeSections.back().genes.empty())
        patch.genomeSections.emplace_back();
    patch.genomeSections.back().targets.push_back(std::move(target));
}

void ReadGene(std::string_view line, BodyLines& lines, PatchFile& patch) {
    const std::string prefix = ProblemPrefix(line);
    if (!HasGenome(prefix, patch)) return;
    const auto numbers = ReadByteValues(line, 1);
    if (!numbers || numbers->size() != 3) {
        patch.problems.push_back(prefix + "expected a type, a subtype and an id");
        return;
    }
    GeneChange gene{GeneChangeKind::Modify, numbers->at(0), numbers->at(1), numbers->at(2)};
    // Stops at the first line that isn't a codon line and leaves it to the caller. A gene without
    // any is reported but still added.
    while (FirstWordLower(lines.Peek()) == "codon")
        AddCodonChange(lines.Take().text, gene, patch.problems);
    if (gene.codonChanges.empty()) patch.problems.push_back(prefix + "gene has no codon lines");
    patch.genomeSections.back().genes.push_back(std::move(gene));
}

void ReadAddedGene(std::string_view line, BodyLines& lines, PatchFile& patch) {
    const std::string prefix = ProblemPrefix(line);
    if (!HasGenome(prefix, patch)) return;
    const auto numbers = ReadByteValues(line, 2);
    // Three numbers name the gene and the other four become its header values.
    if (!numbers || numbers->size() != 7) {
        patch.problems.push_back(prefix + "expected a type, a subtype, an id, a generation, a switch-on age, "
                                          "flags and mutability");
        return;
    }
    // The "+" line is only looked at here and taken once its codons are known to be good;
    // otherwise it stays in `lines`.
    const auto codons = MarkedText(lines.Peek(), '+') ? ReadByteValues(lines.Peek(), 1) : std::nullopt;
    if (!codons || codons->empty()) {
        patch.problems.push_back(prefix + "add gene needs a \"+\" line of codons after it");
        return;
    }
    lines.Take();
    GeneChange gene{GeneChangeKind::AddGene, numbers->at(0), numbers->at(1), numbers->at(2)};
    gene.headerValues.assign(numbers->begin() + 3, numbers->end());
    gene.codons = *codons;
    patch.genomeSections.back().genes.push_back(std::move(gene));
}

} // namespace WorldPatch
