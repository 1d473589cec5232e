/*
 * Checks the two halves of reading build settings from a shader: making a probe source for the
 * preprocessor, and reading the markers from the preprocessed text into a scene flag and four
 * margins.
 */
#include "shader/BuildMarkers.h"

TEST(ShaderBuildMarkers, AProbeHasOneVersionLine) {
    // Only white space comes before these version lines, so the source stays first in the probe.
    for (const char* source : {"#version 450\nx", "\r\n \t#version 310 es", "a\r#version"})
        EXPECT_TRUE(MakeMarkerProbe(source).starts_with(source)) << source;
    for (const char* source : {"", "x #version 450", "#versions", "// #version"})
        EXPECT_TRUE(MakeMarkerProbe(source).starts_with(std::string("#version 450\n#line 1\n") + source))
            << source;
}

TEST(ShaderBuildMarkers, ASideWithoutAValueHasThatOfAllSides) {
    struct Case {
        const char* preprocessed;
        bool sceneGrab;
        std::array<std::int32_t, 4> margins;
        const char* error;
    };
    // Margins are left, top, right, bottom. A side without a marker takes the base value, or 0
    // without one; (4 << 2)+ 1 gives 17, and 5000 is cut to 4096.
    const Case cases[] = {
        {"", false, {}, ""},
        {"__PROBE_SCENE__ __PROBEEND__", true, {}, ""},
        {"x\n__PROBE_BASE__ 8 __PROBEEND__\n__PROBE_T__ 2 __PROBEEND__", false, {8, 2, 8, 8}, ""},
        {"__PROBE_BASE__(4 << 2)+ 1 __PROBEEND__", false, {17, 17, 17, 17}, ""},
        {"__PROBE_L__ 5000 __PROBEEND____PROBE_B__4096__PROBEEND__", false, {4096, 0, 0, 4096}, ""},
        {"__PROBE_R__ -1 __PROBEEND__", false, {}, "OESHAD_BLEED_RIGHT resolves to a negative value"},
        {"__PROBE_BASE__ __PROBEEND____PROBE_R__ -1 __PROBEEND__",
         false,
         {},
         "OESHAD_BLEED is not a resolvable integer constant (use a plain decimal)"},
    };
    for (const Case& each : cases) {
        BuildMarkers markers;
        wxString error;
        EXPECT_EQ(ReadBuildMarkers(each.preprocessed, markers, error), *each.error == '\0');
        EXPECT_EQ(error, each.error);
        if (*each.error) continue;
        EXPECT_EQ(markers.sceneGrab, each.sceneGrab) << each.preprocessed;
        EXPECT_EQ(markers.margins, each.margins) << each.preprocessed;
    }
}
