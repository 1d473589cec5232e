/*
 * Reads one game object with its gallery, sprites and scripts from a binary archive into the
 * fields of C2ObjectFile. The class name in the first tag chooses between the simple and the
 * compound layout. Reads run strictly in the order of the file: values that are not kept must
 * still be skipped and tags still be read, since the position and the numbers of later objects
 * depend on them. A read that does not fit throws, and Load turns that into an error text with the
 * offset.
 */
#include "formats/C2ObjectFile.h"

#include <wx/log.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/ByteReader.h"

namespace {

// What stands in front of every object in the file.
struct C2ArchiveTag {
    // Empty for a null object, for a reference and for a class number that was never given out.
    std::string className;
    bool isNull = false;
    bool isReference = false;
    std::int32_t objectNumber = 0; // of the new object, or of the one that is referred to
};

// The parse stops here; the position tells where.
struct ParseFailure {
    const char* message;
};

// Reads the archive that the game writes: objects tagged with their class, each class and each object
// numbered in their order.
class C2ObjectReader {
public:
    C2ObjectReader(std::span<const std::uint8_t> bytes, C2ObjectFile& object)
        : reader(bytes), object(object) {}

    std::size_t Position() const { return reader.Position(); }

    // False for an archive that holds a null object.
    bool ReadFile() {
        const C2ArchiveTag tag = ReadTag();
        if (tag.isNull) return false;
        object.className = tag.className;
        const bool isVehicle = tag.className == "Vehicle" || tag.className == "Lift";
        if (isVehicle || tag.className == "CompoundObject")
            ReadCompoundObject();
        else
            ReadSimpleObject();
        // These classes have nine more values after the compound layout. Skipping them also proves
        // that the file reaches that far.
        if (isVehicle) Skip(4, 9);
        return true;
    }

private:
    // 0 is a null object, 0xFFFF a new class with its first object, a set high bit an object of a
    // known class, and the rest a reference. The first class gets number 1 and its object 2; a tag
    // 0x8001 after that is another object of class 1 and gets number 3.
    C2ArchiveTag ReadTag() {
        const auto number = Read<std::uint16_t>();
        C2ArchiveTag tag;
        if (number == 0) {
            tag.isNull = true;
        } else if (number == 0xFFFF) {
            Skip(2);
            if (!reader.ReadText(Read<std::uint16_t>(), tag.className)) Stop("Class name exceeds file size");
            // Fills the numbers that went to objects with empty names, so that the new class lands
            // at its own number.
            classes.resize(static_cast<std::size_t>(nextNumber));
            classes.push_back(tag.className);
            tag.objectNumber = nextNumber + 1;
            nextNumber += 2;
        } else if (number & 0x8000) {
            const std::size_t classNumber = number & 0x7FFF;
            if (classNumber < classes.size()) tag.className = classes[classNumber];
            tag.objectNumber = nextNumber++;
        } else {
            tag.isReference = true;
            tag.objectNumber = number;
        }
        return tag;
    }

    C2Gallery ReadGallery() {
        const C2ArchiveTag tag = ReadTag();
        if (tag.isNull) return {};
        if (tag.isReference) {
            // Objects share galleries: only the first use holds the content, later ones just its
            // number. An unknown number gives an empty gallery.
            const auto found = galleries.find(tag.objectNumber);
            return found == galleries.end() ? C2Gallery() : found->second;
        }
        C2Gallery gallery;
        gallery.objectNumber = tag.objectNumber;
        gallery.imageCount = Read<std::int32_t>();
        gallery.name = ReadPaddedText(4, "Unexpected end of file");
        Skip(4, 2);
        // A negative count reads no images, and one that is too large stops at the end of the
        // file. Each tag must be read although its result is unused, because it can give out
        // numbers.
        for (std::int32_t i = 0; i < gallery.imageCount; ++i) {
            ReadTag();
            Skip(1);
            Skip(4, 3);
        }
        galleries[gallery.objectNumber] = gallery;
        return gallery;
    }

    C2Entity ReadEntity() {
        C2Entity entity;
        if (ReadTag().isNull) return entity;
        // The result is dropped, but the call moves past the gallery and records it for later
        // references.
        ReadGallery();
        entity.currentSprite = Read<std::uint8_t>();
        entity.imageOffset = Read<std::uint8_t>();
        entity.plane = Read<std::int32_t>();
        entity.x = Read<std::int32_t>();
        entity.y = Read<std::int32_t>();
        entity.hasAnimation = Read<std::uint8_t>() != 0;
        if (!entity.hasAnimation) return entity;
        Skip(1);
        // The text takes 99 bytes in the file however short it is.
        entity.animation = ReadPaddedText(99, "Animation data exceeds file size");
        return entity;
    }

    // The order of these lines is the layout of the file. Leaving out one Skip or ReadTag would
    // shift every value after it.
    void ReadObjectBase() {
        object.genus = Read<std::uint8_t>();
        object.family = Read<std::uint8_t>();
        Skip(2);
        object.species = Read<std::uint16_t>();
        Skip(4);
        Skip(1);
        object.attributes = Read<std::uint32_t>();
        Skip(4, 4);
        ReadTag();
        Skip(1);
        object.gallery = ReadGallery();
        object.tickRate = Read<std::int32_t>();
        Skip(4);
        ReadTag();
        Skip(4);
        for (std::int32_t& variable : object.variables)
            variable = Read<std::int32_t>();
        object.size = Read<std::uint8_t>();
        object.range = Read<std::int32_t>();
        object.gravityState = Read<std::int32_t>();
        object.accg = Read<std::int32_t>();
        Skip(4, 2);
        object.rest = Read<std::int32_t>();
        object.aero = Read<std::int32_t>();
        ReadTag();
        Skip(4);
        object.threat = Read<std::uint8_t>();
        Skip(1);
        ReadScripts();
    }

    void ReadScripts() {
        // Four numbers of 1, 1, 2 and 2 bytes and a length of at least 1. With 70 bytes left, a
        // count of 11 is refused before any memory is claimed for it.
        constexpr std::size_t smallestScript = 7;
        const auto count = Read<std::uint32_t>();
        if (count > reader.Remaining() / smallestScript) Stop("Record count exceeds file size");
        object.scripts.resize(count);
        for (C2Script& script : object.scripts) {
            script.genus = Read<std::uint8_t>();
            script.family = Read<std::uint8_t>();
            script.event = Read<std::uint16_t>();
            script.species = Read<std::uint16_t>();
            script.text = ReadCountedText();
        }
    }

    void ReadSimpleObject() {
        ReadObjectBase();
        object.entity = ReadEntity();
        object.hasEntity = true;
        Skip(4);
        for (std::uint8_t& state : object.clickStates)
            state = Read<std::uint8_t>();
        object.touchBehaviour = Read<std::uint8_t>();
        SkipList();
        SkipList();
    }

    void ReadCompoundObject() {
        ReadObjectBase();
        // A null entity is a tag of 2 bytes, and the two coordinates take 4 each.
        constexpr std::size_t smallestPart = 10;
        const auto count = Read<std::int32_t>();
        // Must come before the cast below, which would make a negative count a huge one.
        if (count < 0) Stop("Negative part count");
        if (static_cast<std::size_t>(count) > reader.Remaining() / smallestPart)
            Stop("Record count exceeds file size");
        object.parts.resize(static_cast<std::size_t>(count));
        for (C2Part& part : object.parts) {
            part.entity = ReadEntity();
            part.relX = Read<std::int32_t>();
            part.relY = Read<std::int32_t>();
        }
        for (auto& hotspot : object.hotspots)
            for (std::int32_t& coordinate : hotspot)
                coordinate = Read<std::int32_t>();
        for (auto& knob : object.knobs)
            for (std::int32_t& value : knob)
                value = Read<std::int32_t>();
    }

    // An exception, because the reads stand inside expressions and nested calls that have no way
    // to return a failure. Load catches it.
    [[noreturn]] static void Stop(const char* message) { throw ParseFailure{message}; }

    template <typename Value>
    Value Read() {
        // The size of the type sets the number of bytes read, so only types of 1, 2 or 4 bytes fit
        // here.
        Value value{};
        const bool isRead = sizeof(Value) == 1   ? reader.ReadU8(value)
                            : sizeof(Value) == 2 ? reader.ReadU16(value)
                                                 : reader.ReadU32(value);
        if (!isRead) Stop("Unexpected end of file");
        return value;
    }

    // Each value by itself, so that the position names the one that is cut off.
    void Skip(std::size_t width, int count = 1) {
        for (; count > 0; --count)
            if (!reader.Skip(width)) Stop("Unexpected end of file");
    }

    void SkipList() {
        // A count of 0xFFFF means that the real one follows in 4 bytes. The 64-bit type keeps the
        // product below from overflowing.
        std::uint64_t count = Read<std::uint16_t>();
        if (count == 0xFFFF) count = Read<std::uint32_t>();
        constexpr std::uint64_t itemSize = 8;
        if (!reader.Skip(count * itemSize)) Stop("Unexpected end of file");
    }

    std::string ReadCountedText() {
        // The length grows in steps: 5 is the byte 05, 300 is FF 2C 01, and from 65535 on another
        // 4 bytes follow FF FF FF.
        std::uint32_t length = Read<std::uint8_t>();
        if (length == 0xFF) length = Read<std::uint16_t>();
        if (length == 0xFFFF) length = Read<std::uint32_t>();
        std::string text;
        if (!reader.ReadText(length, text)) Stop("String length exceeds file size");
        return text;
    }

    // A text that ends at its first zero byte or fills its place.
    std::string ReadPaddedText(std::size_t size, const char* otherwise) {
        // The whole size is consumed wherever the text ends: the bytes 61 62 00 00 give "ab" and
        // move on by 4.
        std::string text;
        if (!reader.ReadText(size, text)) Stop(otherwise);
        return text.substr(0, text.find('\0'));
    }

    ByteReader reader;
    C2ObjectFile& object;
    // Starts at 1 because 0 in a tag means a null object. Classes and objects draw from this one
    // sequence.
    std::int32_t nextNumber = 1;
    std::vector<std::string> classes; // by number; the numbers of objects have empty names
    std::map<std::int32_t, C2Gallery> galleries;
};

} // namespace

bool C2ObjectFile::Load(const wxString& path) {
    // Holds back the log messages of wxWidgets until the function ends; the caller finds the
    // reason in errorText.
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    if (!ReadFileBytes(path, bytes, errorText)) return false;
    C2ObjectReader reader(bytes, *this);
    try {
        // Fail runs only when ReadFile returns false. Fields that were read before a failure stay
        // set.
        return reader.ReadFile() || Fail(errorText, "File contains a NULL object");
    } catch (const ParseFailure& failure) {
        return Fail(errorText,
                    wxString::Format("Parse error at offset 0x%zX: %s", reader.Position(), failure.message));
    }
}

wxString C2ObjectFile::Title() const {
    return wxString::Format("%s %d %d %d", DecodeCreaturesText(className), family, genus, species);
}
