#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "ScriptTuple.h"

// A world patch: what the launcher of Creatures 1 and 2 changes in a world. All texts are Windows-1252, as
// they stand in the file.
namespace WorldPatch {

struct Fragment {
    std::string oldText;
    std::string newText; // empty: the old text is deleted

    bool operator==(const Fragment&) const = default;
};

// UndoAdd is the reverse of Add; no file holds it.
enum class OperationKind { Edit, Add, Remove, UndoAdd };

// A change to one event script of the world.
struct PatchOperation {
    OperationKind kind = OperationKind::Edit;
    ScriptTuple classifier{};
    std::vector<Fragment> fragments{}; // Edit; Remove: texts that the script must hold
    std::string scriptText{};          // Add: the whole script in one line

    bool operator==(const PatchOperation&) const = default;
};

// The patch waits until the world's script holds all texts.
struct NeedsLine {
    ScriptTuple classifier;
    std::vector<std::string> texts{};
};

// A change to the remove script that an agent has in its COB file.
struct CobRemoveEdit {
    std::string agentName;
    std::vector<Fragment> fragments{};
};

struct CodonChange {
    std::uint32_t codon = 0;
    std::uint8_t oldValue = 0;
    std::uint8_t newValue = 0;
};

enum class GeneChangeKind { Modify, AddGene };

struct GeneChange {
    GeneChangeKind kind = GeneChangeKind::Modify;
    std::uint8_t type = 0;
    std::uint8_t subtype = 0;
    std::uint8_t id = 0;
    std::vector<CodonChange> codonChanges{};  // Modify
    std::vector<std::uint8_t> headerValues{}; // AddGene: generation, switch-on age, flags, mutability
    std::vector<std::uint8_t> codons{};       // AddGene
};

enum class GenomeTargetKind { Named, Hatchery };

struct GenomeTarget {
    GenomeTargetKind kind = GenomeTargetKind::Named;
    std::vector<std::string> names{};
};

// All genes are changed in all targets.
struct GenomeSection {
    std::vector<GenomeTarget> targets{};
    std::vector<GeneChange> genes{};
};

struct PatchHeader {
    std::string title{};
    std::vector<std::string> descriptionLines{};
    std::vector<std::string> requiredPatches{};
    bool enabledByDefault = true;
    std::string setting{};
    std::vector<std::string> problems{};
};

// Whole lines of a patch text, with the end of the last one.
struct TextSpan {
    std::size_t begin = 0;
    std::size_t end = 0;
};

struct PatchFile {
    std::vector<NeedsLine> needs{};
    std::vector<PatchOperation> operations{};
    std::vector<CobRemoveEdit> cobEdits{};
    std::vector<GenomeSection> genomeSections{};
    std::string runScript{}; // in one line
    PatchHeader header{};
    std::vector<std::string> problems{}; // with any, the launcher skips the file

    std::vector<TextSpan> spans{}; // where each operation stands
    std::size_t runStart = 0;      // where the run section begins, else the end of the text
};

} // namespace WorldPatch
