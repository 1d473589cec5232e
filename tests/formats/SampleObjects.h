/*
 * Builds the bytes of exported Creatures 2 objects. ObjectBytes holds the values that tests vary,
 * and Record joins them into the part that simple and compound objects share. The functions for
 * whole objects append entities, and then click data or parts with hotspots and knobs. Classes are
 * written with their name the first time and by number after that.
 */
#pragma once

#include "formats/RawBytes.h"

// Creatures 2 objects as the game exports them.

constexpr std::uint32_t nullTag = 0;

inline std::string NewClass(const std::string& name) {
    return Number(0xFFFF, 2) + Number(1, 2) + Number(static_cast<std::uint32_t>(name.size()), 2) + name;
}
// The high bit marks a reference to a class that was named earlier in the file, in place of a new
// name.
inline std::string ClassTag(std::uint32_t number) {
    return Number(0x8000 | number, 2);
}
inline std::string ShortText(const std::string& text) {
    return Number(static_cast<std::uint32_t>(text.size()), 1) + text;
}

// A gallery with one image.
inline std::string GalleryData(const std::string& name, std::uint32_t images) {
    // The name fills four bytes, with zeros if it is shorter, and eight more zeros follow. Each
    // image then takes 15 bytes, so "blnk" with 4 images has 16 + 60 = 76 bytes.
    std::string data = Number(images) + name + std::string(4 - name.size() + 8, '\0');
    for (std::uint32_t i = 0; i < images; ++i)
        data += Number(nullTag, 2) + std::string(13, '\0');
    return data;
}

struct ObjectBytes {
    std::string className = "SimpleObject";
    int family = 2, genus = 21, species = 1000;
    std::uint32_t attributes = 3;
    std::string gallery = NewClass("CGallery") + GalleryData("blnk", 4);
    std::map<int, int> variables{};
    int size = 127, range = 500, gravityState = -1, accg = 10, rest = 40, aero = 20, threat = 0;
    // Begins with the number of scripts, so the default means none.
    std::string scripts = Number(0);

    std::string Record() const {
        // The genus comes before the family here, unlike in the fields above; the script in
        // SimpleObject has the same order.
        std::string bytes = NewClass(className) + Number(genus, 1) + Number(family, 1) + Number(0, 2) +
                            Number(species, 2) + std::string(5, '\0') + Number(attributes) +
                            std::string(16, '\0') + Number(nullTag, 2) + Number(0, 1) + gallery + Number(0) +
                            Number(0) + Number(nullTag, 2) + Number(0);
        // The file has a place for each of 100 variables. Those that the map lacks are written as
        // 0, and keys outside 0 to 99 are ignored.
        for (int i = 0; i < 100; ++i)
            bytes += Number(variables.contains(i) ? variables.at(i) : 0);
        return bytes + Number(size, 1) + Number(range) + Number(gravityState) + Number(accg) +
               std::string(8, '\0') + Number(rest) + Number(aero) + Number(nullTag, 2) + Number(0) +
               Number(threat, 1) + Number(0, 1) + scripts;
    }
};

inline std::string EntityData(int sprite, int firstImage, int plane, int x, int y,
                              const std::string& animation = "") {
    const std::string start = Number(nullTag, 2) + Number(sprite, 1) + Number(firstImage, 1) + Number(plane) +
                              Number(x) + Number(y);
    if (animation.empty()) return start + Number(0, 1);
    // An animation fills 99 bytes and must not be longer, since the count of zeros would wrap to a
    // huge number. The entity has 117 bytes with an animation and 17 without.
    return start + Number(1, 1) + Number(0, 1) + animation + std::string(99 - animation.size(), '\0');
}

// What follows the entity of a simple object.
inline std::string ClickData(std::array<int, 3> states, int touchBehaviour) {
    return Number(0) + Number(states[0], 1) + Number(states[1], 1) + Number(states[2], 1) +
           Number(touchBehaviour, 1) + Number(1, 2) + std::string(8, '\0') + Number(0xFFFF, 2) + Number(0);
}

inline std::string SimpleObject() {
    ObjectBytes object;
    object.variables = {{0, 5}, {12, -3}};
    object.scripts =
        Number(1) + Number(21, 1) + Number(2, 1) + Number(1, 2) + Number(1000, 2) + ShortText("inst,endm");
    return object.Record() + NewClass("Entity") + EntityData(2, 0, 3000, 100, 200) +
           ClickData({0, 255, 255}, 0);
}

// Two parts, of which the second is of a class that the file has named before. The second hotspot and the
// last two knobs are unused.
inline std::string CompoundObject(const std::string& className = "CompoundObject") {
    ObjectBytes object;
    object.className = className;
    object.family = 3;
    object.genus = object.species = 0;
    object.attributes = 0;
    object.gallery = NewClass("CGallery") + GalleryData("mach", 10);
    // Classes and objects are counted together from 1: the object's class, the object, CGallery,
    // the gallery, Entity. ClassTag(5) therefore means Entity, and a further class or object
    // before it would shift that number.
    std::string bytes = object.Record() + Number(2) + NewClass("Entity") + EntityData(0, 0, 0, 50, 60) +
                        Number(0) + Number(0) + ClassTag(5) + EntityData(4, 4, 1, 0, 0) + Number(20) +
                        Number(0);
    // The first hotspot spans 0,0 to 10,10, and four times -1 marks the unused one. With the 64
    // zeros below the table has 96 bytes.
    for (const int coordinate : {0, 0, 10, 10, -1, -1, -1, -1})
        bytes += Number(coordinate);
    bytes += std::string(64, '\0');
    for (const int value : {0, 1, 2, -1, 0, 0, -1, 0, 0})
        bytes += Number(value);
    // Any other class name gets 36 more bytes at the end.
    return className == "CompoundObject" ? bytes : bytes + std::string(36, '\0');
}
