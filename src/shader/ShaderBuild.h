#pragma once

#include <cstdint>
#include <stop_token>
#include <string>
#include <vector>

#include <wx/string.h>

#include "shader/ShaderTools.h"

enum class ShaderBuildFailure {
    ShaderErrors, // in the user's own text
    Unavailable,  // this computer lacks what a build needs
    Internal,
};

struct ShaderBuildResult {
    bool ok = false;
    std::vector<std::uint8_t> pack; // a whole ".oeshad" file
    // When it failed:
    ShaderBuildFailure kind = ShaderBuildFailure::Internal;
    wxString message;
    wxString diagnostics; // what the tool said
};

// Builds a shader pack from a source in UTF-8. It takes seconds, and any thread may call it. A stop ends it
// at once, with a failure that nobody needs to read.
ShaderBuildResult BuildShaderPack(const std::string& source, const ShaderTools& tools,
                                  const std::stop_token& stop);
