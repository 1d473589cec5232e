/*
 * Builds a CAOS script as one string from the fields of a loaded object. ToCaos looks the class
 * name up in a table, and the kind found there decides which creation command, which numbers and
 * which later sections come out. The helpers return pieces of text, mostly empty when there is
 * nothing to say, and ToCaos joins them. The order counts: comments and event scripts come first,
 * then the command that makes the object, then the lines that change it, which need the object to
 * exist.
 */
#include <string_view>

#include "app/CreaturesText.h"
#include "caos/TokenEnds.h"
#include "formats/C2ObjectFile.h"

namespace {

constexpr char ruler[] = "* ===================================================\n";

constexpr const char* kindNames[] = {"Unknown", "Scenery", "Simple", "Compound", "Creature"}; // by family

// The place in the list is the number of the bit, so 0x81 reads as "Carryable | Suffers Gravity".
constexpr const char* attributeNames[] = {"Carryable", "Mouseable", "Activateable",   "Container",
                                          "Invisible", "Floatable", "Has Boundaries", "Suffers Gravity"};
constexpr std::uint32_t suffersGravity = 0x80;

enum class ObjectKind { Unknown, Simple, Compound };

// How the game makes an object of a class, with the classifier that it then has.
struct ObjectClass {
    std::string_view name;
    std::string_view command;
    // Appended as it stands, so it brings its own space; empty for commands that end without it.
    std::string_view lastNumber;
    // What the new object has without further commands. Properties writes a cls2 line when the
    // file says otherwise.
    std::int32_t family;
    ObjectKind kind;
    bool isClickable;
};
constexpr ObjectClass objectClasses[] = {
    {"SimpleObject", "new: simp", " 0", 2, ObjectKind::Simple, true},
    {"CallButton", "new: cbtn", "", 2, ObjectKind::Simple, true},
    {"Scenery", "new: scen", "", 1, ObjectKind::Simple, false},
    {"CompoundObject", "new: comp", " 0", 3, ObjectKind::Compound, false},
    {"Vehicle", "new: vhcl", "", 3, ObjectKind::Compound, false},
    {"Lift", "new: lift", "", 3, ObjectKind::Compound, false},
};
// With family 0 here, an object of an unknown class that has another family gets a cls2 line.
constexpr ObjectClass unknownClass{"", "", "", 0, ObjectKind::Unknown, false};

// The name must match exactly, with its case. The reference stays valid, as both the table and
// unknownClass last as long as the program.
const ObjectClass& FindClass(const std::string& name) {
    const auto* found = std::ranges::find(objectClasses, name, &ObjectClass::name);
    return found == std::end(objectClasses) ? unknownClass : *found;
}

// Puts a space before each number: 2 and 5 give " 2 5". Small types such as std::uint8_t come out
// as numbers, not as characters. At least one number is needed, since the fold over + has no value
// for none.
std::string Numbers(auto... numbers) {
    return ((" " + std::to_string(numbers)) + ...);
}

std::string Command(const std::string& name, auto... numbers) {
    return name + Numbers(numbers...) + "\n";
}

std::string Section(const std::string& title, const std::string& lines) {
    return lines.empty() ? "" : "\n* --- " + title + " ---\n" + lines;
}

// Bits from 8 up have no name: 0x100 alone gives "None", and Description shows the number beside
// it.
std::string AttributeList(std::uint32_t attributes) {
    std::string list;
    for (std::size_t bit = 0; bit < std::size(attributeNames); ++bit)
        if (attributes >> bit & 1) list += (list.empty() ? "" : " | ") + std::string(attributeNames[bit]);
    return list.empty() ? "None" : list;
}

std::string Description(const C2ObjectFile& object) {
    // Keeps the index inside kindNames. A family of 0, below 0 or above 4 takes the first name,
    // "Unknown".
    const bool isKnownFamily = object.family > 0 && object.family < std::ssize(kindNames);
    std::string text = ruler;
    text += "* Object type: " + object.className + "\n";
    text += Command(std::string("* Classifier: ") + kindNames[isKnownFamily ? object.family : 0],
                    object.family, object.genus, object.species);
    text +=
        "* Gallery: " + object.gallery.name + " (" + std::to_string(object.gallery.imageCount) + " images)\n";
    text += "* Attributes: " + std::to_string(object.attributes) + " (" + AttributeList(object.attributes) +
            ")\n";
    if (object.hasEntity)
        text += "* Position: (" + std::to_string(object.entity.x) + ", " + std::to_string(object.entity.y) +
                ")\n";
    return text + ruler + "\n";
}

// One statement a line. Commas inside literals belong to them.
std::string StatementLines(std::string text) {
    for (std::size_t at = 0; at < text.size();) {
        // One byte replaces another, so the length and the positions after it stay the same. The
        // step that follows jumps over a literal as a whole, which keeps its commas: "anim [1
        // 2],tick 5" becomes two lines.
        if (text[at] == ',') text[at] = '\n';
        at = text[at] == '"' ? StringEnd(text, at) : text[at] == '[' ? ByteStringEnd(text, at) : at + 1;
    }
    return text;
}

std::string EventScripts(const C2ObjectFile& object) {
    std::string text;
    for (const C2Script& script : object.scripts)
        text += Command("scrp", script.family, script.genus, script.species, script.event) +
                StatementLines(script.text) + "\n\n";
    return text.empty() ? "" : "* --- Install Scripts ---\n" + text;
}

// Creation and Pose must work from the same number. Creation passes it to the game, and Pose
// writes a base line only when the entity's offset differs from it.
std::int32_t FirstImage(const C2ObjectFile& object, ObjectKind kind) {
    if (kind == ObjectKind::Simple) return object.entity.imageOffset;
    if (kind == ObjectKind::Compound && !object.parts.empty()) return object.parts[0].entity.imageOffset;
    return 0;
}

// A SimpleObject with gallery "ball", 4 images from 0 and plane 100 gives "new: simp ball 4 0 100
// 0". An unknown class gets an empty line in place of a command.
std::string Creation(const C2ObjectFile& object, const ObjectClass& objectClass) {
    if (objectClass.kind == ObjectKind::Unknown) return "\n";
    std::string line(objectClass.command);
    line +=
        " " + object.gallery.name + Numbers(object.gallery.imageCount, FirstImage(object, objectClass.kind));
    if (objectClass.kind == ObjectKind::Simple) line += Numbers(object.entity.plane);
    return line.append(objectClass.lastNumber) + "\n\n";
}

// The value is the place in the table, counted from 1: {0, 2, 255} is third and gives 3. States
// that are not in the table give 0.
int ClickValue(const std::array<std::uint8_t, 3>& states) {
    constexpr std::array<std::uint8_t, 3> known[] = {{0, 255, 255}, {0, 0, 255}, {0, 2, 255}, {0, 1, 2}};
    const auto* found = std::ranges::find(known, states);
    return found == std::end(known) ? 0 : static_cast<int>(found - known) + 1;
}

// What differs from an object that was just made.
std::string Properties(const C2ObjectFile& object, const ObjectClass& objectClass) {
    std::string text;
    if (object.genus != 0 || object.species != 0 || object.family != objectClass.family)
        text += Command("setv cls2", object.family, object.genus, object.species);
    if (object.attributes != 0) text += Command("setv attr", object.attributes);
    const int clickValue = ClickValue(object.clickStates);
    // The command takes both values, so one that is not 0 brings the other along.
    if (objectClass.isClickable && (clickValue != 0 || object.touchBehaviour != 0))
        text += Command("bhvr", clickValue, object.touchBehaviour);

    // A value equal to the usual one is left out: rest 40 writes nothing, while accg 5 writes
    // "setv accg 5".
    const struct {
        const char* command;
        std::int32_t value;
        std::int32_t usual;
    } settings[] = {{"setv accg", object.accg, 10},   {"setv rest", object.rest, 40},
                    {"setv aero", object.aero, 20},   {"setv size", object.size, 127},
                    {"setv rnge", object.range, 500}, {"setv thrt", object.threat, 0},
                    {"tick", object.tickRate, 0}};
    for (const auto& setting : settings)
        if (setting.value != setting.usual) text += Command(setting.command, setting.value);
    return text;
}

std::string Variables(const C2ObjectFile& object) {
    std::string lines;
    // The names have two digits, so places below 10 get a leading 0: ov07, but ov42. Variables
    // that are 0 are left out.
    for (std::size_t i = 0; i < object.variables.size(); ++i)
        if (object.variables[i] != 0)
            lines += Command((i < 10 ? "setv ov0" : "setv ov") + std::to_string(i), object.variables[i]);
    return Section("Object Variables", lines);
}

std::string Pose(const C2Entity& entity, std::int32_t firstImage) {
    std::string text;
    if (entity.imageOffset != firstImage) text += Command("base", entity.imageOffset);
    if (entity.hasAnimation && !entity.animation.empty()) return text + "anim [" + entity.animation + "]\n";
    // The sprite is counted from the gallery's first image, but the pose from the base: sprite 7
    // with offset 5 gives "pose 2". The base line must therefore come before it. An animation
    // takes the place of the pose.
    const std::int32_t pose = entity.currentSprite - entity.imageOffset;
    return pose > 0 ? text + Command("pose", pose) : text;
}

std::string Parts(const C2ObjectFile& object) {
    std::string parts, hotspots, knobs;
    // Starts at 1 because the main part comes with the creation command.
    for (std::size_t i = 1; i < object.parts.size(); ++i) {
        const C2Part& part = object.parts[i];
        parts += Command("new: part", i, part.relX, part.relY, part.entity.imageOffset, part.entity.plane);
    }
    for (std::size_t i = 0; i < object.hotspots.size(); ++i) {
        const auto& [left, top, right, bottom] = object.hotspots[i];
        // A hotspot counts as unused when its four edges are all 0 or all -1.
        const bool isUnused = left == top && top == right && right == bottom && (left == 0 || left == -1);
        if (!isUnused) hotspots += Command("spot", i, left, top, right, bottom);
    }
    for (std::size_t i = 0; i < object.knobs.size(); ++i) {
        const auto& [first, second, third] = object.knobs[i];
        if (first >= 0) knobs += Command("knob", i, first, second, third);
    }
    return Section("Additional Parts", parts) + Section("Hotspots", hotspots) + Section("Knobs", knobs);
}

// The entity's position wins; otherwise that of the main part is taken. With neither there is no
// mvto line.
std::string Place(const C2ObjectFile& object) {
    if (!object.hasEntity && object.parts.empty()) return "";
    const C2Entity& entity = object.hasEntity ? object.entity : object.parts[0].entity;
    return Command("mvto", entity.x, entity.y);
}

} // namespace

wxString C2ObjectFile::ToCaos() const {
    const ObjectClass& objectClass = FindClass(className);
    std::string caos = Description(*this) + EventScripts(*this) + "* --- Create Object ---\n" +
                       Creation(*this, objectClass) + Properties(*this, objectClass) + Variables(*this);
    if (hasEntity) caos += Pose(entity, FirstImage(*this, objectClass.kind));
    if (objectClass.kind == ObjectKind::Compound && parts.size() > 1) caos += Parts(*this);
    caos += "\n" + Place(*this);
    // Comes after mvto, so the object is at its place before it can start to fall. Either the
    // state or the attribute is enough.
    if (gravityState >= 0 || attributes & suffersGravity) caos += "setv grav 1\n";
    return DecodeGameText(caos);
}
