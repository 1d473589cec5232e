#pragma once

#include <string>
#include <vector>

#include "caos/CAOSDiagnostic.h"

// Warns where the removal section of a file and its event scripts do not match. Nothing without a removal
// section.
std::vector<CAOSDiagnostic> CheckRemoveScript(const std::string& text);
