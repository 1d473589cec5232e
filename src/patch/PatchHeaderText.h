#pragma once

#include <string>
#include <string_view>

#include "patch/PatchFile.h"

// The comment lines at the start of a patch that tell about it.
namespace WorldPatch {

PatchHeader ParseHeader(std::string_view text);
// The text without them; other comments and blank lines stay.
std::string StripHeaderLines(std::string_view text, bool keepSettings = false);
// The text with this header in place of its own. When both say the same, the text stays as it is.
std::string WriteText(const std::string& oldText, const PatchHeader& header);

} // namespace WorldPatch
