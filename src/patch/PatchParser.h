#pragma once

#include <string_view>

#include "patch/PatchFile.h"

namespace WorldPatch {

// Reads every text. What is wrong with it stands in the `problems`; all lines that make sense are kept.
PatchFile Parse(std::string_view text);

} // namespace WorldPatch
