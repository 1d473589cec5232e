/*
 * Finds the external programs that a shader build needs. FindShaderTools looks each one up in the
 * program's own folders and then along the PATH, and MissingTools checks the paths again before a
 * build. A tool that isn't found has an empty path, which fails that check like a file that was
 * deleted since.
 */
#include "shader/ShaderTools.h"

#include <filesystem>

#include <unistd.h>

#include <wx/arrstr.h>
#include <wx/filename.h>
#include <wx/stdpaths.h>
#include <wx/utils.h>

namespace {

// A folder can pass access() with X_OK too, so the test for a regular file is needed. The error
// code keeps a path that can't be read from throwing.
bool IsProgram(const wxString& path) {
    std::error_code ignored;
    const std::string file = path.utf8_string();
    return std::filesystem::is_regular_file(file, ignored) && access(file.c_str(), X_OK) == 0;
}

// Where a tool may lie beside the program.
wxArrayString OwnFolders(const wxString& name) {
    const wxString root = wxFileName(wxStandardPaths::Get().GetExecutablePath()).GetPath() + "/shadertools";
    wxArrayString folders;
    if (name == "dxc") folders.push_back(root + "/dxc/bin");
    if (name == "vkd3d-compiler") folders.push_back(root + "/vkd3d/bin");
    folders.push_back(root);
    return folders;
}

wxArrayString PathFolders() {
    wxString path;
    wxGetEnv("PATH", &path);
    wxArrayString folders;
    // The '\0' turns off wxSplit's escape character, so a backslash in a folder's name stays as it
    // is. Empty entries, as in `/bin::/usr/bin`, are skipped.
    for (const wxString& folder : wxSplit(path, ':', '\0'))
        if (!folder.empty()) folders.push_back(folder);
    return folders;
}

wxString FindShaderTool(const wxString& name) {
    for (const wxArrayString& folders : {OwnFolders(name), PathFolders()}) {
        for (const wxString& folder : folders) {
            // The tools run in a folder of their own.
            wxFileName file(folder, name);
            // A PATH entry such as `bin` is resolved against the current folder now, before a tool
            // starts elsewhere.
            file.MakeAbsolute();
            if (IsProgram(file.GetFullPath())) return file.GetFullPath();
        }
    }
    return "";
}

} // namespace

wxString ShaderTools::MissingTools() const {
    wxString missing;
    const auto need = [&](bool isThere, const char* name) {
        if (!isThere) missing += (missing.empty() ? "" : ", ") + wxString(name);
    };
    need(IsProgram(glslc), "glslc");
    need(IsProgram(spirvCross), "spirv-cross");
    need(IsProgram(dxc), "dxc");
    // Either program will do, but only one is named when both are absent: with glslc alone the
    // result is "spirv-cross, dxc, vkd3d-compiler".
    need(IsProgram(fxc) || IsProgram(vkd3dCompiler), "vkd3d-compiler");
    return missing;
}

ShaderTools FindShaderTools() {
    return {.glslc = FindShaderTool("glslc"),
            .spirvCross = FindShaderTool("spirv-cross"),
            .dxc = FindShaderTool("dxc"),
            .fxc = FindShaderTool("fxc"),
            .vkd3dCompiler = FindShaderTool("vkd3d-compiler")};
}
