#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace WorldPatch {

// A ".cos" file in the steps in which the launcher runs it: each event script in one line, behind a "scrx"
// that removes its old version, each "scrx" outside of blocks, and the code between them. It reads such files
// in its own, simple way, which this mirrors.
std::vector<std::string> ScanCosStatements(std::string_view text);

} // namespace WorldPatch
