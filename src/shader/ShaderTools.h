#pragma once

#include <wx/string.h>

// The programs that build a shader pack, as full paths; empty when there is none.
struct ShaderTools {
    wxString glslc;
    wxString spirvCross;
    wxString dxc;
    wxString fxc; // or vkd3dCompiler: one of them is enough
    wxString vkd3dCompiler;

    // The names of those that a build lacks, for the user to read; empty when it can run.
    wxString MissingTools() const;
};

// Looks into the folder "shadertools" beside the program, then along the PATH.
ShaderTools FindShaderTools();
