#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include <wx/string.h>

// What a shader asks of the engine by defining macros: OESHAD_SCENE, OESHAD_BLEED and that for single sides.
struct BuildMarkers {
    bool sceneGrab = false;                // it reads what lies behind the sprite
    std::array<std::int32_t, 4> margins{}; // left, top, right, bottom: how far it draws beyond the sprite
};

// The user's source with lines at its end in which a preprocessor leaves the values of the markers.
std::string MakeMarkerProbe(std::string_view source);

// Reads them from what the preprocessor made of the probe. False with the reason when a margin has no value.
bool ReadBuildMarkers(std::string_view preprocessed, BuildMarkers& markers, wxString& error);
