#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

#include "ScriptTuple.h"

struct C2Gallery {
    std::string name;
    std::int32_t imageCount = 0;
    std::int32_t objectNumber = -1; // in the file; negative when there is no gallery
};

struct C2Entity {
    std::int32_t currentSprite = 0; // counted from the gallery's first image, as is the next
    std::int32_t imageOffset = 0;
    std::int32_t plane = 0;
    std::int32_t x = 0;
    std::int32_t y = 0;
    bool hasAnimation = false;
    std::string animation;
};

struct C2Part {
    C2Entity entity;
    std::int32_t relX = 0;
    std::int32_t relY = 0;
};

struct C2Script : ScriptTuple {
    std::string text; // statements with commas between them
};

// One object that Creatures 2 has exported.
class C2ObjectFile {
public:
    // Once for each object. On failure `errorText` says why, and nothing else is of use.
    bool Load(const wxString& path);

    wxString Title() const;
    // A script that recreates the object.
    wxString ToCaos() const;

    std::string className;
    std::int32_t family = 0;
    std::int32_t genus = 0;
    std::int32_t species = 0;
    std::uint32_t attributes = 0;
    C2Gallery gallery;
    std::int32_t tickRate = 0;
    std::array<std::int32_t, 100> variables{};
    std::uint8_t size = 0;
    std::int32_t range = 0;
    std::int32_t gravityState = 0; // 0 or more: the object falls
    std::int32_t accg = 0;
    std::int32_t rest = 0;
    std::int32_t aero = 0;
    std::uint8_t threat = 0;
    std::vector<C2Script> scripts;

    // A simple object.
    bool hasEntity = false;
    C2Entity entity;
    std::array<std::uint8_t, 3> clickStates{};
    std::uint8_t touchBehaviour = 0;

    // A compound object; its main part comes first.
    std::vector<C2Part> parts;
    std::array<std::array<std::int32_t, 4>, 6> hotspots{};
    std::array<std::array<std::int32_t, 3>, 3> knobs{};

    wxString errorText;
};
