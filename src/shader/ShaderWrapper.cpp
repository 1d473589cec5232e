/*
 * Puts a user's `shade` function into a complete GLSL fragment shader by joining fixed text around
 * it. At run time `main` fetches the sprite's texel, blanks it outside the frame, passes it to
 * `shade`, and applies tint and draw mode to what comes back.
 */
#include "shader/ShaderWrapper.h"

namespace {

// `#version` has to come before all other code, so this part goes first. The uniform block holds
// nothing but vec4s, which leaves no padding between its members: `params` starts at byte 1088 and
// the block ends at 1344. Whoever fills it must keep this order and these lengths.
constexpr std::string_view declarations = R"(#version 450

layout(location = 0) in vec4 v_color;
layout(location = 1) in vec2 v_uv;             // in the atlas page
layout(location = 2) flat in uvec2 v_modeTint; // draw mode (1: silhouette), tint (0: none)
layout(location = 3) flat in vec4 v_spriteRect; // of this sprite frame in the atlas page: start, end

layout(set = 2, binding = 0) uniform sampler2D u_texture; // the atlas page
#ifdef OESHAD_SCENE_GRAB
layout(set = 2, binding = 1) uniform sampler2D u_scene; // what is drawn behind this agent
#endif

layout(set = 3, binding = 0) uniform FragUBO {
    vec4 texelSize;  // of the atlas page: 1 / size, size
    vec4 tintA[32];  // channel bias; w: which way the colours rotate
    vec4 tintB[32];  // rotation, its inverse, swap, its inverse
    vec4 timeMisc;   // seconds, interface version, pixel-art upscaling, minification filter
    vec4 view;       // scale, offset
    vec4 world;      // position of the view's origin, zoom
    vec4 params[16]; // 64 values that scripts set
} u_frag;

layout(location = 0) out vec4 o_color;
)";

// A footprint of 2.5 texels takes 3 samples on that axis, at -1/3, 0 and 1/3 of the span; 4 is the
// limit. Clamping to the sprite's rectangle keeps neighbours on the page out. Tint weights are in
// 128ths: red 200 with bias 100 is held at 255, and with blue 128, B.x 32, B.y 96 and A.w 1 it
// turns into floor((32 * 128 + 96 * 255) / 128) = 223. A tint has to be below 32, the length of
// the arrays.
constexpr std::string_view tint = R"(
// Atlas pages have a single mip level: averages the texels under a fragment of a reduced sprite.
vec4 SampleBoxMinified(vec2 uv, vec2 footprint, vec4 spriteRect)
{
    int nx = int(clamp(ceil(footprint.x), 1.0, 4.0));
    int ny = int(clamp(ceil(footprint.y), 1.0, 4.0));
    vec2 span = footprint * u_frag.texelSize.xy;
    vec4 sum = vec4(0.0);
    for (int j = 0; j < ny; ++j) {
        for (int i = 0; i < nx; ++i) {
            vec2 offset = vec2((float(i) + 0.5) / float(nx) - 0.5, (float(j) + 0.5) / float(ny) - 0.5);
            sum += textureLod(u_texture, clamp(uv + offset * span, spriteRect.xy, spriteRect.zw), 0.0);
        }
    }
    return sum / float(nx * ny);
}

// The engine's own integer arithmetic: all values stay below 2^24, where floats are exact.
vec4 ApplyTintAndMode(vec4 texel, vec4 color, uvec2 modeTint)
{
    uint t = modeTint.y;
    if (t != 0u) {
        vec4 A = u_frag.tintA[t];
        vec4 B = u_frag.tintB[t];
        vec3 c = clamp(floor(texel.rgb * 255.0 + 0.5) + A.xyz, 0.0, 255.0);
        vec3 rot = A.w > 0.5 ? floor((B.x * c.brg + B.y * c.rgb) / 128.0)
                             : floor((B.x * c.gbr + B.y * c.rgb) / 128.0);
        float sr = floor((B.z * rot.b + B.w * rot.r) / 128.0);
        float sb = floor((B.z * rot.r + B.w * rot.b) / 128.0);
        texel.rgb = clamp(vec3(sr, rot.g, sb), 0.0, 255.0) / 255.0;
    }
    if (modeTint.x == 1u)
        return vec4(color.rgb, texel.a * color.a);
    return texel * color;
}
)";

// In pixelArtUV, `box` is the fragment's width in texels. At 0.25, texel position 10.5 stays at
// the centre 10.5, while 11.0 gives t = 10.875 and a blend of one half. Its lower limit keeps the
// two edges of smoothstep apart. fetchAtlas passes the gradients of the plain coordinates, as the
// adjusted ones change unevenly. param(6) reads params[1].z.
constexpr std::string_view helpers = R"(
// Where in the sprite frame the fragment lies, 0 to 1 on each axis.
vec2 spriteUV()
{
    vec2 span = v_spriteRect.zw - v_spriteRect.xy;
    vec2 from = v_uv - v_spriteRect.xy;
    return vec2(span.x != 0.0 ? from.x / span.x : 0.0, span.y != 0.0 ? from.y / span.y : 0.0);
}

// In texels.
vec2 spriteSize()
{
    return (v_spriteRect.zw - v_spriteRect.xy) * u_frag.texelSize.zw;
}

// The nearest texel, with smooth edges between texels.
vec2 pixelArtUV(vec2 uv)
{
    vec2 box = clamp(fwidth(uv) * u_frag.texelSize.zw, 0.00001, 1.0);
    vec2 t = uv * u_frag.texelSize.zw - 0.5 * box;
    return (floor(t) + 0.5 + smoothstep(1.0 - box, vec2(1.0), fract(t))) * u_frag.texelSize.xy;
}

// A texel of the atlas page, as the engine itself would draw it.
vec4 fetchAtlas(vec2 atlasUV)
{
    vec2 footprint = fwidth(atlasUV) * u_frag.texelSize.zw;
    if (u_frag.timeMisc.w != 0.0 && max(footprint.x, footprint.y) > 1.0)
        return SampleBoxMinified(atlasUV, footprint, v_spriteRect);
    if (u_frag.timeMisc.z != 0.0)
        return textureGrad(u_texture, pixelArtUV(atlasUV), dFdx(atlasUV), dFdy(atlasUV));
    return texture(u_texture, atlasUV);
}

// A texel of this sprite frame, 0 to 1 on each axis.
vec4 sampleSprite(vec2 localUV)
{
    return fetchAtlas(mix(v_spriteRect.xy, v_spriteRect.zw, clamp(localUV, 0.0, 1.0)));
}

// Seconds for which the world has run.
float shaderTime()
{
    return u_frag.timeMisc.x;
}

// A value that scripts set, 0 to 63.
float param(int i)
{
    return u_frag.params[i >> 2][i & 3];
}

vec2 texelSize()
{
    return u_frag.texelSize.xy;
}

// A place in the world, in pixels.
vec2 worldPos()
{
    return (gl_FragCoord.xy - u_frag.view.zw) / u_frag.view.xy + u_frag.world.xy;
}

#ifdef OESHAD_SCENE_GRAB
vec2 sceneUV()
{
    return gl_FragCoord.xy / vec2(textureSize(u_scene, 0));
}

vec4 sceneBehind(vec2 uv)
{
    return texture(u_scene, clamp(uv, 0.0, 1.0));
}
#endif
)";

// The texel is fetched in every case: derivatives are undefined in a branch that not all fragments take.
constexpr std::string_view mainFunction = R"(
void main()
{
    vec2 su = spriteUV();
    bool inFrame = all(greaterThanEqual(su, vec2(0.0))) && all(lessThanEqual(su, vec2(1.0)));
    vec4 texel = fetchAtlas(v_uv);
    if (!inFrame)
        texel = vec4(0.0);
    o_color = ApplyTintAndMode(shade(texel, su), v_color, v_modeTint);
}
)";

} // namespace

// The order matters: GLSL wants a function declared before its use, so the helpers precede the
// user's text and `main`, which calls `shade`, follows it. The source must define `shade` to take
// a vec4 and a vec2 and return a vec4.
std::string WrapShader(std::string_view source) {
    std::string shader;
    for (const std::string_view part : {declarations, tint, helpers})
        shader += part;
    shader += "#line 1\n"; // errors name the lines of the user's own text
    shader += source;
    // This part begins with a line break, so a source that ends in a `//` comment can't swallow
    // it. Its lines are counted on from the user's last one.
    return shader += mainFunction;
}
