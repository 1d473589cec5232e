#include "patch/PatchParser.h"

#include <map>

#include "app/AsciiText.h"
#include "patch/PatchGenomeReader.h"
#include "patch/PatchHeaderText.h"
#include "patch/PatchLines.h"

namespace WorldPatch {

namespace {

constexpr const char* noClassifier = "Enter the family, genus, species, and event numbers.";

// Takes the "-" lines that come next, each with its "+" line when one is needed.
std::vector<Fragment> ReadFragments(BodyLines& lines, bool needsNewText, const std::string& prefix,
                                    std::vector<std::string>& problems) {
    std::vector<Fragment> fragments;
    while (const auto oldText = MarkedText(lines.Peek(), '-')) {
        lines.Take();
        std::optional<std::string> newText;
        if (!needsNewText || lines.Peek() == "+")
            newText = "";
        else
            newText = MarkedText(lines.Peek(), '+');
        if (!newText) {
            problems.push_back(prefix + "\"-\" line has no \"+\" line after it");
            break;
        }
        if (needsNewText) lines.Take();
        fragments.push_back({*oldText, *newText});
    }
    return fragments;
}

void ReadNeeds(const PatchLine& line, BodyLines& lines, PatchFile& patch) {
    const std::string prefix = ProblemPrefix(line.text);
    const auto classifier = ParseClassifier(line.text);
    if (!classifier) {
        patch.problems.push_back(prefix + noClassifier);
        return;
    }
    NeedsLine needs{*classifier};
    for (;;) {
        if (const auto text = MarkedText(lines.Peek(), '+'))
            needs.texts.push_back(*text);
        else if (lines.Peek() == "+")
            patch.problems.push_back(prefix + "empty \"+\" line");
        else
            break;
        lines.Take();
    }
    patch.needs.push_back(std::move(needs));
}

void ReadScript(BodyLines& lines, std::string& script, const std::string& prefix,
                std::vector<std::string>& problems) {
    while (!lines.AtEnd()) {
        const std::string_view line = lines.Take().text;
        AppendScriptLine(script, line);
        if (IsEndmLine(line)) return;
    }
    problems.push_back(prefix + "script has no endm");
}

void ReadOperation(OperationKind kind, const PatchLine& line, BodyLines& lines, PatchFile& patch) {
    const std::string prefix = ProblemPrefix(line.text);
    const auto classifier = ParseClassifier(line.text);
    if (!classifier) {
        patch.problems.push_back(prefix + noClassifier);
        return;
    }
    PatchOperation operation{kind, *classifier};
    if (kind == OperationKind::Add)
        ReadScript(lines, operation.scriptText, prefix, patch.problems);
    else
        operation.fragments = ReadFragments(lines, kind == OperationKind::Edit, prefix, patch.problems);
    if (kind == OperationKind::Edit && operation.fragments.empty())
        patch.problems.push_back(prefix + "edit has no \"-\" lines");
    patch.operations.push_back(std::move(operation));
    patch.spans.push_back({line.begin, lines.EndOfLastTaken()});
}

void ReadCobEdit(const PatchLine& line, BodyLines& lines, PatchFile& patch) {
    const std::string prefix = ProblemPrefix(line.text);
    std::string_view rest = line.text;
    TakeWord(rest);
    const bool isRemove = ToLowerCopy(TakeWord(rest)) == "remove";
    const std::string agentName(Trim(rest));
    if (!isRemove || agentName.empty()) {
        patch.problems.push_back(prefix + "expected cob remove and an agent name");
        return;
    }
    CobRemoveEdit edit{agentName, ReadFragments(lines, true, prefix, patch.problems)};
    if (edit.fragments.empty()) patch.problems.push_back(prefix + "cob remove has no \"-\" lines");
    patch.cobEdits.push_back(std::move(edit));
}

void ReadRunSection(const PatchLine& line, BodyLines& lines, PatchFile& patch) {
    patch.runStart = line.begin;
    while (!lines.AtEnd())
        AppendScriptLine(patch.runScript, lines.Take().text);
}

void ReadConstruct(BodyLines& lines, PatchFile& patch) {
    static const std::map<std::string, OperationKind, std::less<>> operations = {
        {"edit", OperationKind::Edit}, {"add", OperationKind::Add}, {"remove", OperationKind::Remove}};
    const PatchLine& line = lines.Take();
    std::string_view rest = line.text;
    const std::string word = ToLowerCopy(TakeWord(rest));
    const auto operation = operations.find(word);

    if (word == "genome")
        ReadGenomeLine(line.text, patch);
    else if (word == "needs")
        ReadNeeds(line, lines, patch);
    else if (word == "run")
        ReadRunSection(line, lines, patch);
    else if (word == "cob")
        ReadCobEdit(line, lines, patch);
    else if (word == "gene")
        ReadGene(line.text, lines, patch);
    else if (word == "codon")
        patch.problems.push_back(ProblemPrefix(line.text) + "codon line outside a gene");
    else if (word == "add" && FirstWordLower(rest) == "gene")
        ReadAddedGene(line.text, lines, patch);
    else if (operation != operations.end())
        ReadOperation(operation->second, line, lines, patch);
    else
        patch.problems.push_back(ProblemPrefix(line.text) +
                                 "expected needs, edit, add, remove, cob, genome or run");
}

// What no single line can tell.
void CheckStructure(PatchFile& patch) {
    if (!patch.needs.empty()) {
        if (patch.operations.empty() && patch.runScript.empty())
            patch.problems.push_back("needs lines with no operations or run section");
        if (!patch.cobEdits.empty()) patch.problems.push_back("cob lines in a file with needs lines");
        if (!patch.genomeSections.empty())
            patch.problems.push_back("genome lines in a file with needs lines");
    }
    for (const GenomeSection& section : patch.genomeSections)
        if (section.genes.empty())
            patch.problems.push_back("genome lines with no gene or add lines after them");
}

} // namespace

PatchFile Parse(std::string_view text) {
    PatchFile patch;
    patch.runStart = text.size();
    BodyLines lines(text);
    while (!lines.AtEnd())
        ReadConstruct(lines, patch);
    CheckStructure(patch);
    patch.header = ParseHeader(text);
    patch.problems.insert(patch.problems.end(), patch.header.problems.begin(), patch.header.problems.end());
    return patch;
}

} // namespace WorldPatch
