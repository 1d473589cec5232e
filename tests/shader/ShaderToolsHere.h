#pragma once

#include <wx/utils.h>

// Puts stand-ins for the tools that this system lacks first into the PATH; glslc and spirv-cross are real.
class ShaderToolsHere {
public:
    ShaderToolsHere() {
        wxGetEnv("PATH", &path);
        wxSetEnv("PATH", SAMPLE_FOLDER "/shadertools:" + path);
    }
    ~ShaderToolsHere() {
        wxSetEnv("PATH", path);
        LetThemHang(false);
    }

    static void LetThemHang(bool hang) {
        hang ? wxSetEnv("SHADER_TOOL_HANGS", "1") : wxUnsetEnv("SHADER_TOOL_HANGS");
    }

private:
    wxString path;
};
