#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include <wx/string.h>

// A fragment shader for the Orvane Edition in every form that its renderers load.
struct ShaderPack {
    bool ok = false;
    wxString error; // why it is no pack
    std::uint32_t containerVersion = 0;
    std::uint32_t interfaceVersion = 0;
    std::vector<std::uint8_t> glslSource; // UTF-8, as the user wrote it

    std::uint32_t glslSize = 0;
    std::uint32_t spvSize = 0;
    std::uint32_t mslSize = 0;
    std::uint32_t hlslSize = 0;
    std::uint32_t metaSize = 0;
    std::uint32_t dxilSize = 0;
    std::uint32_t dxbcSize = 0;

    // How far the shader draws beyond the sprite, in pixels.
    std::uint32_t bleedLeft = 0;
    std::uint32_t bleedTop = 0;
    std::uint32_t bleedRight = 0;
    std::uint32_t bleedBottom = 0;
    bool sceneGrab = false; // it reads what lies behind the sprite
};

// `file` holds a whole ".oeshad" file. Of its parts only the source is kept.
ShaderPack ReadShaderPack(std::span<const std::uint8_t> file);

// An empty `dxbc` has no part in the file.
std::vector<std::uint8_t>
WriteShaderPack(std::span<const std::uint8_t> glsl, std::span<const std::uint8_t> spv,
                std::span<const std::uint8_t> msl, std::span<const std::uint8_t> hl51,
                std::span<const std::uint8_t> meta, std::span<const std::uint8_t> dxil,
                std::span<const std::uint8_t> dxbc);
// The margins are left, top, right and bottom.
std::vector<std::uint8_t> BuildShaderMeta(const std::array<std::int32_t, 4>& margins, bool sceneGrab);
