/*
 * Runs whole shader builds with the tools that FindShaderTools gives and looks into the finished
 * packs. Most cases change the source or swap one tool, then check the kind of failure, its
 * message and the diagnostics. The fixture sends temporary files to a folder of its own, so each
 * test also proves that its builds clean up, even after an error or a stop.
 */
#include "shader/ShaderBuild.h"

#include <filesystem>
#include <thread>

#include "formats/ByteReader.h"
#include "formats/ShaderPack.h"
#include "shader/ShaderToolsHere.h"
#include "support/TestFolder.h"

namespace {

constexpr char plain[] = "vec4 shade(vec4 texel, vec2 uv) { return texel; }";

// The content of a part of a pack, by its four-character name.
std::string PartOf(const std::vector<std::uint8_t>& pack, const std::string& tag) {
    ByteReader reader(pack);
    std::uint32_t count = 0;
    reader.Seek(16);
    reader.ReadU32(count);
    reader.Seek(24);
    for (std::uint32_t i = 0; i < count; ++i) {
        std::string name;
        std::uint32_t offset = 0;
        std::uint32_t size = 0;
        reader.ReadText(4, name);
        reader.ReadU32(offset);
        reader.ReadU32(size);
        if (name == tag) return {pack.begin() + offset, pack.begin() + offset + size};
    }
    return "(missing)";
}

class ShaderBuilds : public testing::Test {
protected:
    ShaderBuilds() : tools(FindShaderTools()) { wxSetEnv("TMPDIR", temporary.Path()); }
    ~ShaderBuilds() override {
        // Runs after each test body, so a build must have ended by then or its folder would still
        // be there.
        EXPECT_EQ(temporary.EntryCount(), 0u) << "a build left its folder behind";
        wxUnsetEnv("TMPDIR");
    }

    ShaderBuildResult Build(const std::string& source) { return BuildShaderPack(source, tools, {}); }

    // Must stay above tools: members are made in the order of their declaration, and
    // FindShaderTools is to run with this one in place.
    const ShaderToolsHere path;
    const TestFolder temporary;
    ShaderTools tools;
};

} // namespace

TEST_F(ShaderBuilds, APackHoldsTheShaderInEveryForm) {
    ASSERT_EQ(tools.MissingTools(), "");
    // Mixed line ends and letters beyond ASCII show that the pack keeps the source byte for byte.
    // The bleed is (4 << 2) + 1 = 17, and the top has its own value of 2.
    const std::string source =
        "// gr\xC3\xB6\xC3\x9F\x65r\r\n"
        "#define SIZE 4\n"
        "#define OESHAD_SCENE\n"
        "#define OESHAD_BLEED (SIZE << 2) + 1\n"
        "#define OESHAD_BLEED_TOP 2\n"
        "vec4 shade(vec4 texel, vec2 uv) {\n"
        "    vec2 at = spriteUV() + spriteSize() * texelSize() + worldPos() * param(63);\n"
        "    return sampleSprite(at) * shaderTime() + sceneBehind(sceneUV());\n"
        "}";
    const ShaderBuildResult built = Build(source);
    ASSERT_TRUE(built.ok) << built.message << "\n" << built.diagnostics;
    const ShaderPack pack = ReadShaderPack(built.pack);
    ASSERT_TRUE(pack.ok) << pack.error;
    EXPECT_EQ(std::string(pack.glslSource.begin(), pack.glslSource.end()), source);
    EXPECT_TRUE(pack.sceneGrab);
    EXPECT_EQ((std::vector{pack.bleedLeft, pack.bleedTop, pack.bleedRight, pack.bleedBottom}),
              (std::vector<std::uint32_t>{17, 2, 17, 17}));
    // The magic number of SPIR-V, 0x07230203, with its lowest byte first.
    EXPECT_EQ(PartOf(built.pack, "SPV ").substr(0, 4), "\x03\x02\x23\x07");
    EXPECT_NE(PartOf(built.pack, "MSL ").find("metal_stdlib"), std::string::npos);
    EXPECT_NE(PartOf(built.pack, "HL51").find("SV_Target0"), std::string::npos);
    // The dxc of these tests writes its arguments as its output, so the part shows the command
    // line it was called with. The same goes for the DXBC parts below.
    EXPECT_EQ(PartOf(built.pack, "DXIL"), "-T ps_6_0 -E main shader.hl60 -Fo shader.dxil");
    EXPECT_EQ(PartOf(built.pack, "DXBC"), "-x hlsl -b dxbc-tpf -p ps_5_1 -e main -o shader.dxbc shader.hl51");

    // Once fxc is set it makes the DXBC instead of vkd3d-compiler, as the other form of the
    // arguments shows.
    tools.fxc = tools.dxc;
    const ShaderBuildResult other = Build(plain);
    EXPECT_FALSE(ReadShaderPack(other.pack).sceneGrab);
    EXPECT_EQ(PartOf(other.pack, "DXBC"), "-T ps_5_1 -E main -Fo shader.dxbc shader.hl51");
}

TEST_F(ShaderBuilds, ErrorsNameTheLinesOfTheUser) {
    struct Case {
        std::string source;
        const char* message;
        const char* diagnostics;
    };
    // Line numbers are those of the user's source, although the code compiled is a longer, spliced
    // one. A version line of the user's own is an error there, and 8.0 is refused because a bleed
    // must be an integer.
    const Case cases[] = {
        {"vec4 shade(vec4 texel, vec2 uv)\n{\n    return nothing;\n}", "the shader failed to compile",
         "spliced.frag:3: error"},
        {std::string("#version 450\n") + plain, "the shader failed to compile", "spliced.frag:1: error"},
        {"vec4 shade(vec4 texel, vec2 uv) { return sceneBehind(uv); }", "the shader failed to compile",
         "sceneBehind"},
        {"\n\n#else\n",
         "the shader could not be preprocessed to resolve its build markers (OESHAD_SCENE / OESHAD_BLEED)",
         "probe.frag:3: error"},
        {std::string("#define OESHAD_BLEED 8.0\n") + plain,
         "OESHAD_BLEED is not a resolvable integer constant (use a plain decimal)", ""},
    };
    for (const Case& each : cases) {
        const ShaderBuildResult built = Build(each.source);
        EXPECT_FALSE(built.ok);
        EXPECT_EQ(built.kind, ShaderBuildFailure::ShaderErrors);
        EXPECT_EQ(built.message, each.message);
        EXPECT_TRUE(built.diagnostics.Contains(each.diagnostics)) << built.diagnostics;
    }
}

TEST_F(ShaderBuilds, EveryToolCanFail) {
    using enum ShaderBuildFailure;
    struct Case {
        // A pointer to a member picks the tool whose path this case replaces.
        wxString ShaderTools::*tool;
        const char* program;
        ShaderBuildFailure kind;
        const char* message;
    };
    // /bin/false fails without a word, while /bin/true reports success but writes no file, so the
    // build notices only when it opens the output. A failing glslc is blamed on the shader, a
    // failure of the later tools is internal.
    const Case cases[] = {
        {&ShaderTools::glslc, "/bin/false", ShaderErrors, "the shader could not be preprocessed"},
        {&ShaderTools::glslc, "/bin/true", Unavailable, "Failed to open file"},
        {&ShaderTools::spirvCross, "/bin/false", Internal, "spirv-cross failed to produce MSL"},
        {&ShaderTools::spirvCross, "/bin/true", Internal, "MSL output missing: Failed to open file"},
        {&ShaderTools::dxc, "/bin/false", Internal, "dxc failed to produce DXIL"},
        {&ShaderTools::dxc, "/bin/true", Internal, "DXIL output missing: Failed to open file"},
        {&ShaderTools::vkd3dCompiler, "/bin/false", Internal, "vkd3d-compiler failed to produce DXBC"},
        {&ShaderTools::fxc, "/bin/false", Internal, "fxc failed to produce DXBC"},
        {&ShaderTools::fxc, "/bin/true", Internal, "DXBC output missing: Failed to open file"},
        {&ShaderTools::dxc, "/nowhere/dxc", Unavailable, "shader compiler(s) not found: dxc"},
    };
    const ShaderTools all = tools;
    for (const Case& each : cases) {
        // Starts again from the working tools, so only one of them is broken in each case.
        tools = all;
        tools.*each.tool = each.program;
        const ShaderBuildResult built = Build(plain);
        EXPECT_FALSE(built.ok);
        EXPECT_EQ(built.kind, each.kind) << each.message;
        EXPECT_TRUE(built.message.StartsWith(each.message)) << built.message;
        EXPECT_EQ(built.diagnostics.StartsWith("The tool ended without a message."),
                  each.program == std::string("/bin/false"));
    }
    // fxc is not in the list, as a build can do without it.
    EXPECT_EQ(ShaderTools().MissingTools(), "glslc, spirv-cross, dxc, vkd3d-compiler");
}

TEST_F(ShaderBuilds, AStopEndsAToolThatHangs) {
    ShaderToolsHere::LetThemHang(true);
    std::jthread build(
        [this](const std::stop_token& stop) { EXPECT_FALSE(BuildShaderPack(plain, tools, stop).ok); });
    // shader.hl60 is the input of dxc, so once it exists in the build's folder the build has got
    // past the earlier steps. The stop then comes in the middle of the work and not before it.
    const auto isHanging = [this] {
        for (const auto& entry : std::filesystem::directory_iterator(temporary.path))
            if (exists(entry.path() / "shader.hl60")) return true;
        return false;
    };
    while (!isHanging())
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const auto start = std::chrono::steady_clock::now();
    build.request_stop();
    // Joining makes the time cover the whole end of the build, and the thread is done before the
    // fixture looks for folders left behind.
    build.join();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}
