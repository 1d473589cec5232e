/*
 * Compiles a fragment shader with external tools into one pack. The steps hand files to one
 * another in a temporary folder under fixed names: the wrapped source becomes SPIR-V, that becomes
 * MSL and HLSL, and the HLSL becomes DXIL and DXBC. Before this, a preprocessor run finds the
 * markers that decide one compiler option and the pack's metadata. The first step that fails ends
 * the build and leaves its reason in the result.
 */
#include "shader/ShaderBuild.h"

#include <filesystem>

#include <wx/filename.h>
#include <wx/log.h>

#include "app/FileBytes.h"
#include "app/Utf8Text.h"
#include "formats/ShaderPack.h"
#include "platform/RunProgram.h"
#include "platform/TemporaryFolder.h"
#include "shader/BuildMarkers.h"
#include "shader/ShaderWrapper.h"

namespace {

using Bytes = std::vector<std::uint8_t>;
using enum ShaderBuildFailure;

// Each takes some seconds at most. One that hangs would keep the shader from being compiled again, or closed.
constexpr std::chrono::minutes longestStep{2};
// In bytes: 67,108,864. FindMarkers looks at the size first, so that a macro that multiplies its
// text does not fill the memory.
constexpr std::uintmax_t mostPreprocessed = 64 << 20;

// The folder in which the tools run. It goes with all that they leave.
class BuildFolder {
public:
    BuildFolder() : path(MakeUniqueFolder(wxFileName::GetTempDir() + "/oeshad")) {}
    // The error code keeps a failed removal from throwing out of the destructor; what cannot be
    // removed stays behind.
    ~BuildFolder() {
        std::error_code ignored;
        if (!path.empty()) std::filesystem::remove_all(path.utf8_string(), ignored);
    }
    BuildFolder(const BuildFolder&) = delete;
    BuildFolder& operator=(const BuildFolder&) = delete;

    const wxString path; // empty when it could not be made
};

struct Step {
    wxString tool;
    std::vector<std::string> arguments;
    wxString message; // when it fails
    // Fits the tools after glslc: they read generated code, so their failure is not blamed on the
    // user's text.
    ShaderBuildFailure kind = Internal;
};

class ShaderBuild {
public:
    ShaderBuild(const std::string& source, const ShaderTools& tools, const std::stop_token& stop)
        : source(source), tools(tools), stop(stop) {}

    ShaderBuildResult Run();

private:
    // False ends the build; `result` tells why.
    bool Fail(ShaderBuildFailure kind, const wxString& message);
    bool Write(const char* name, const std::string& content);
    bool Read(const char* name, Bytes& content, const wxString& message, ShaderBuildFailure kind);
    bool RunStep(const Step& step);
    bool FindMarkers();
    bool RunCompilers();
    bool Pack();
    Step DxbcStep() const;

    // These three are references, so the caller's objects have to outlive the build.
    const std::string& source;
    const ShaderTools& tools;
    const std::stop_token& stop;
    const BuildFolder folder;
    BuildMarkers markers;
    ShaderBuildResult result;
};

// Returns false so that a check can end in `|| Fail(...)` and pass the failure straight on.
bool ShaderBuild::Fail(ShaderBuildFailure kind, const wxString& message) {
    result.kind = kind;
    result.message = message;
    return false;
}

bool ShaderBuild::Write(const char* name, const std::string& content) {
    wxString error;
    return AtomicWriteFile(folder.path + "/" + name, content, error) || Fail(Unavailable, error);
}

bool ShaderBuild::Read(const char* name, Bytes& content, const wxString& message, ShaderBuildFailure kind) {
    wxString error;
    return ReadFileBytes(folder.path + "/" + name, content, error) || Fail(kind, message + error);
}

// What a tool prints is kept only when it fails; warnings of a successful run are dropped.
bool ShaderBuild::RunStep(const Step& step) {
    std::string output;
    const int exitCode = RunProgram(step.tool.utf8_string(), step.arguments, folder.path.utf8_string(),
                                    output, stop, longestStep);
    if (exitCode == 0) return true;
    if (output.empty()) output = "The tool ended without a message. It may use at most 4 GB of memory.";
    result.diagnostics = DecodeUtf8Text(output);
    return Fail(step.kind, step.message);
}

// Markers can depend on macros and conditions, so they are read from the output of glslc -E and
// not from the source itself.
bool ShaderBuild::FindMarkers() {
    const Step preprocess = {tools.glslc,
                             {"-E", "-fshader-stage=frag", "probe.frag", "-o", "probe.pp"},
                             "the shader could not be preprocessed to resolve its build markers "
                             "(OESHAD_SCENE / OESHAD_BLEED)",
                             ShaderErrors};
    Bytes preprocessed;
    if (!Write("probe.frag", MakeMarkerProbe(source)) || !RunStep(preprocess)) return false;
    std::error_code missing; // as Read tells
    if (const auto size = std::filesystem::file_size(folder.path.utf8_string() + "/probe.pp", missing);
        !missing && size > mostPreprocessed)
        return Fail(ShaderErrors, "the shader grows to more than 64 MB when its macros are expanded");
    if (!Read("probe.pp", preprocessed, "", Unavailable)) return false;
    wxString error;
    const std::string_view text(reinterpret_cast<const char*>(preprocessed.data()), preprocessed.size());
    return ReadBuildMarkers(text, markers, error) || Fail(ShaderErrors, error);
}

// Both tools read shader.hl51 and write shader.dxbc, so Pack need not know which one ran. fxc is
// preferred when it is there.
Step ShaderBuild::DxbcStep() const {
    if (!tools.fxc.empty())
        return {tools.fxc,
                {"-T", "ps_5_1", "-E", "main", "-Fo", "shader.dxbc", "shader.hl51"},
                "fxc failed to produce DXBC"};
    return {
        tools.vkd3dCompiler,
        {"-x", "hlsl", "-b", "dxbc-tpf", "-p", "ps_5_1", "-e", "main", "-o", "shader.dxbc", "shader.hl51"},
        "vkd3d-compiler failed to produce DXBC"};
}

// Needs the markers from FindMarkers. The order matters: glslc writes shader.spv, which the three
// runs of spirv-cross read; dxc needs shader.hl60, and the last step shader.hl51.
bool ShaderBuild::RunCompilers() {
    std::vector<std::string> compile = {"-fshader-stage=frag", "spliced.frag", "-o", "shader.spv"};
    if (markers.sceneGrab) compile.emplace(compile.begin(), "-DOESHAD_SCENE_GRAB=1");
    const auto toHlsl = [](const char* model, const char* file) {
        return std::vector<std::string>{
            "shader.spv", "--hlsl", "--shader-model", model, "--hlsl-flatten-matrix-vertex-input-semantics",
            "--output",   file};
    };
    const Step steps[] = {
        {tools.glslc, compile, "the shader failed to compile", ShaderErrors},
        {tools.spirvCross,
         {"shader.spv", "--msl", "--msl-version", "20100", "--msl-decoration-binding", "--output",
          "shader.msl"},
         "spirv-cross failed to produce MSL"},
        {tools.spirvCross, toHlsl("51", "shader.hl51"), "spirv-cross failed to produce HLSL"},
        {tools.spirvCross, toHlsl("60", "shader.hl60"), "spirv-cross failed to produce SM6.0 HLSL"},
        {tools.dxc,
         {"-T", "ps_6_0", "-E", "main", "shader.hl60", "-Fo", "shader.dxil"},
         "dxc failed to produce DXIL"},
        DxbcStep(),
    };
    // Stops at the first failure, so no tool runs on a file that was not made, and the message
    // stays that of the step at fault.
    return std::ranges::all_of(steps, [this](const Step& step) { return RunStep(step); });
}

// The results are read into memory here, as the folder goes with the ShaderBuild. shader.hl60 was
// only the way to DXIL and is left out.
bool ShaderBuild::Pack() {
    Bytes spv, msl, hl51, dxil, dxbc;
    if (!Read("shader.spv", spv, "SPIR-V output missing: ", Internal) ||
        !Read("shader.msl", msl, "MSL output missing: ", Internal) ||
        !Read("shader.hl51", hl51, "HLSL output missing: ", Internal) ||
        !Read("shader.dxil", dxil, "DXIL output missing: ", Internal) ||
        !Read("shader.dxbc", dxbc, "DXBC output missing: ", Internal))
        return false;
    // The user's own text without the wrapper, so that a pack can be opened and edited again.
    const Bytes glsl(source.begin(), source.end());
    const Bytes meta = BuildShaderMeta(markers.margins, markers.sceneGrab);
    result.pack = WriteShaderPack(glsl, spv, msl, hl51, meta, dxil, dxbc);
    return true;
}

ShaderBuildResult ShaderBuild::Run() {
    const wxString missing = tools.MissingTools();
    // Each part runs only when those before it succeeded; with a tool missing, no step is started.
    result.ok = (missing.empty() || Fail(Unavailable, "shader compiler(s) not found: " + missing)) &&
                (!folder.path.empty() || Fail(Unavailable, "could not create a temporary directory")) &&
                Write("spliced.frag", WrapShader(source)) && FindMarkers() && RunCompilers() && Pack();
    // The move gives the result away, so Run is for one call.
    return std::move(result);
}

} // namespace

ShaderBuildResult BuildShaderPack(const std::string& source, const ShaderTools& tools,
                                  const std::stop_token& stop) {
    const wxLogNull silent; // else the toolkit would show what fails in a dialog of its own
    return ShaderBuild(source, tools, stop).Run();
}
