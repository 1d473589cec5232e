#pragma once

#include <string_view>

#include "patch/PatchFile.h"

namespace WorldPatch {

class BodyLines;

// The lines that change genomes. Each reader gets its own line and takes those that belong to it.
void ReadGenomeLine(std::string_view line, PatchFile& patch);
void ReadGene(std::string_view line, BodyLines& lines, PatchFile& patch);
void ReadAddedGene(std::string_view line, BodyLines& lines, PatchFile& patch);

} // namespace WorldPatch
