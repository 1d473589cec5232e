/*
 * Checks the reader of C2 object files and the CAOS script that is made from them. Bytes go
 * through a file into a C2ObjectFile, and ToCaos turns its fields into text. Two tests go the
 * whole way from the bytes, two fill the fields directly to reach single lines of the script, and
 * the last one damages the bytes to check the message and its offset. The expected scripts are
 * compared with their blank lines, so a change in the layout fails here too.
 */
#include "formats/C2ObjectFile.h"

#include "formats/SampleObjects.h"
#include "support/TestFolder.h"

namespace {

// Load of the object takes a path, so the bytes are written to a folder that lasts as long as this
// call.
C2ObjectFile Load(const std::string& bytes) {
    const TestFolder folder;
    C2ObjectFile object;
    EXPECT_TRUE(object.Load(folder.Write("a.c2ob", bytes))) << object.errorText;
    return object;
}

// Returns an empty string when the object loads, as an expected error then shows up as a
// difference.
std::string ErrorOf(const std::string& bytes) {
    const TestFolder folder;
    C2ObjectFile object;
    return object.Load(folder.Write("a.c2ob", bytes)) ? "" : object.errorText.utf8_string();
}

// An object as the game makes it, so that its script sets nothing.
C2ObjectFile PlainObject(const std::string& className, int family) {
    // ToCaos leaves out a property that has its usual value. A size of 127 gives no line, for
    // instance, while a size of 0 gives "setv size 0". The cases start from this object, so the
    // lines they expect come from their own change.
    C2ObjectFile object;
    object.className = className;
    object.family = family;
    object.size = 127;
    object.range = 500;
    object.gravityState = -1;
    object.accg = 10;
    object.rest = 40;
    object.aero = 20;
    object.hasEntity = true;
    object.clickStates = {9, 9, 9};
    return object;
}

// The script from the line that makes the object.
std::string Commands(const C2ObjectFile& object) {
    // Cuts off the head and the install scripts, which would be the same noise in many cases.
    const std::string text = object.ToCaos().utf8_string();
    const std::string mark = "* --- Create Object ---\n";
    return text.substr(text.find(mark) + mark.size());
}

} // namespace

TEST(FormatsC2ObjectFile, ASimpleObjectBecomesAScript) {
    // The word behind the object must not disturb the reading, so bytes that follow a complete
    // object are no error.
    const C2ObjectFile object = Load(SimpleObject() + "ignored");
    EXPECT_EQ(object.Title(), "SimpleObject 2 21 1000");
    EXPECT_EQ(object.ToCaos(), "* ===================================================\n"
                               "* Object type: SimpleObject\n"
                               "* Classifier: Simple 2 21 1000\n"
                               "* Gallery: blnk (4 images)\n"
                               "* Attributes: 3 (Carryable | Mouseable)\n"
                               "* Position: (100, 200)\n"
                               "* ===================================================\n\n"
                               "* --- Install Scripts ---\n"
                               "scrp 2 21 1000 1\ninst\nendm\n\n"
                               "* --- Create Object ---\n"
                               "new: simp blnk 4 0 3000 0\n\n"
                               "setv cls2 2 21 1000\nsetv attr 3\nbhvr 1 0\n\n"
                               "* --- Object Variables ---\n"
                               "setv ov00 5\nsetv ov12 -3\npose 2\n\n"
                               "mvto 100 200\n");
}

TEST(FormatsC2ObjectFile, ACompoundObjectBecomesAScript) {
    // The first part is made by "new: comp" itself, so the list of additional parts starts with
    // number 1. The classifier 3 0 0 appears in the head and gets no setv line.
    EXPECT_EQ(Load(CompoundObject()).ToCaos(), "* ===================================================\n"
                                               "* Object type: CompoundObject\n"
                                               "* Classifier: Compound 3 0 0\n"
                                               "* Gallery: mach (10 images)\n"
                                               "* Attributes: 0 (None)\n"
                                               "* ===================================================\n\n"
                                               "* --- Create Object ---\n"
                                               "new: comp mach 10 0 0\n\n\n"
                                               "* --- Additional Parts ---\n"
                                               "new: part 1 20 0 4 1\n\n"
                                               "* --- Hotspots ---\n"
                                               "spot 0 0 0 10 10\n\n"
                                               "* --- Knobs ---\n"
                                               "knob 0 0 1 2\n\n"
                                               "mvto 50 60\n");
    // The class name alone chooses the command. Lifts and vehicles take one number less than "new:
    // comp".
    EXPECT_TRUE(Commands(Load(CompoundObject("Lift"))).starts_with("new: lift mach 10 0\n\n"));
    EXPECT_TRUE(Commands(Load(CompoundObject("Vehicle"))).starts_with("new: vhcl mach 10 0\n\n"));
}

TEST(FormatsC2ObjectFile, OnlyUnusualPropertiesAreSet) {
    // The line "setv cls2" depends on the class: family 1 is usual for scenery and needs no line,
    // but a call button with the same family gets one. The class Toy has no command to create it,
    // so its script starts with an empty line.
    const struct {
        const char* className;
        int family;
        std::function<void(C2ObjectFile&)> change;
        const char* commands;
    } cases[] = {
        {"SimpleObject", 2, [](C2ObjectFile&) {}, "new: simp  0 0 0 0\n\n\nmvto 0 0\n"},
        {"Scenery", 1,
         [](C2ObjectFile& o) {
             o.clickStates = {0, 1, 2};
         },
         "new: scen  0 0 0\n\n\nmvto 0 0\n"},
        {"CallButton", 1, [](C2ObjectFile& o) { o.touchBehaviour = 5; },
         "new: cbtn  0 0 0\n\nsetv cls2 1 0 0\nbhvr 0 5\n\nmvto 0 0\n"},
        {"Toy", 0, [](C2ObjectFile& o) { o.entity.imageOffset = 3; }, "\nbase 3\n\nmvto 0 0\n"},
        {"SimpleObject", 2,
         [](C2ObjectFile& o) {
             // Here nearly all properties differ from the plain object at once, which also fixes
             // the order of their lines. The variables 9 and 10 show that their numbers have two
             // digits.
             o.clickStates = {0, 1, 2};
             o.accg = 1;
             o.rest = 2;
             o.aero = 3;
             o.size = 0;
             o.range = 4;
             o.threat = 255;
             o.tickRate = 6;
             o.variables[9] = o.variables[10] = 1;
             // Gravity is set after mvto, when the object is in its place.
             o.gravityState = 0;
         },
         "new: simp  0 0 0 0\n\nbhvr 4 0\nsetv accg 1\nsetv rest 2\nsetv aero 3\nsetv size 0\nsetv rnge 4\n"
         "setv thrt 255\ntick 6\n\n* --- Object Variables ---\nsetv ov09 1\nsetv ov10 1\n\nmvto 0 0\nsetv "
         "grav 1\n"},
        {"SimpleObject", 2,
         [](C2ObjectFile& o) {
             // The highest bit is set, so the number must be written as unsigned: 2147483776, not
             // a negative value.
             o.attributes = 0x80000080;
             // The animation text gives an anim line. The next case has the same 5 and 4 without
             // such a text and gets "pose 1", the difference of the two.
             o.entity = {5, 4, 3, 2, 1, true, "1 2 R"};
         },
         "new: simp  0 4 3 0\n\nsetv attr 2147483776\nanim [1 2 R]\n\nmvto 2 1\nsetv grav 1\n"},
        {"SimpleObject", 2, [](C2ObjectFile& o) { o.entity = {5, 4, 0, 0, 0, true, ""}; },
         "new: simp  0 4 0 0\n\npose 1\n\nmvto 0 0\n"},
        {"CompoundObject", 3,
         [](C2ObjectFile& o) {
             // Without an entity the position comes from the first part. The case after this one
             // has no part either, and so no mvto. A hotspot with a single number other than 0 is
             // left out.
             o.hasEntity = false;
             o.parts.resize(1);
             o.hotspots[0][3] = 1;
         },
         "new: comp  0 0 0\n\n\nmvto 0 0\n"},
        {"CompoundObject", 3, [](C2ObjectFile& o) { o.hasEntity = false; }, "new: comp  0 0 0\n\n\n"},
    };
    for (const auto& c : cases) {
        C2ObjectFile object = PlainObject(c.className, c.family);
        c.change(object);
        EXPECT_EQ(Commands(object), c.commands);
    }
}

TEST(FormatsC2ObjectFile, TextsKeepTheirCharactersAndCommas) {
    C2ObjectFile object;
    // Puts one script into the object and returns its commands as they appear in the full text.
    const auto text = [&](const std::string& script) {
        object.scripts = {{1, 2, 3, 4, script}};
        const std::string caos = object.ToCaos().utf8_string();
        // 13 is the length of the searched line with its line break, so the result starts at the
        // first command.
        const std::size_t start = caos.find("scrp 1 2 3 4\n") + 13;
        return caos.substr(start, caos.find("\n\n", start) - start);
    };
    // A comma between commands becomes a line break, but those inside brackets or quotes belong to
    // the text and stay.
    EXPECT_EQ(text("dde: puts [a,b],setv var0 \"c,d\",inst"), "dde: puts [a,b]\nsetv var0 \"c,d\"\ninst");
    // The single byte E9 is no valid UTF-8 and is converted. The next line has the same letter as
    // UTF-8 already, which must not be converted twice.
    EXPECT_EQ(text("[caf\xe9]"), "[caf\u00e9]");
    EXPECT_EQ(text("[caf\u00e9]"), "[caf\u00e9]");
}

TEST(FormatsC2ObjectFile, NamesPlaceAndKindOfTheDamage) {
    const std::string simple = SimpleObject();
    // The text of the script is the landmark. The count of scripts starts 11 bytes before it: 4
    // bytes for the count, 6 in between and 1 for the length of the text.
    const std::size_t scriptCount = simple.find("inst,endm") - 11;
    // Overwrites bytes without changing the size, so the offsets behind them stay valid.
    const auto changed = [&](std::size_t at, const std::string& bytes) {
        return simple.substr(0, at) + bytes + simple.substr(at + bytes.size());
    };
    ObjectBytes compound;
    compound.className = "CompoundObject";
    const std::string noParts = compound.Record();
    const auto place = [](std::size_t at, const std::string& message) {
        return wxString::Format("Parse error at offset 0x%zX: %s", at, message).utf8_string();
    };
    // The number 1 replaces the end of the record and announces an animation, for which the 98
    // bytes behind it are not enough.
    const std::string animated =
        SimpleObject().substr(0, simple.size() - 25) + Number(1, 2) + std::string(98, 'a');

    EXPECT_EQ(ErrorOf(""), "Parse error at offset 0x0: Unexpected end of file");
    EXPECT_EQ(ErrorOf(Number(0, 2)), "File contains a NULL object");
    // The name should have 9 bytes and 8 are left. The offset 6 is the place after the three
    // numbers of 2 bytes each.
    EXPECT_EQ(ErrorOf(Number(0xFFFF, 2) + Number(0, 2) + Number(9, 2) + "12345678"),
              "Parse error at offset 0x6: Class name exceeds file size");
    // The offset is the start of the read that fails, 37, and not the end of the data at 40.
    EXPECT_EQ(ErrorOf(simple.substr(0, 40)), place(37, "Unexpected end of file"));
    EXPECT_EQ(ErrorOf(changed(scriptCount, Number(0xFFFFFFFF))),
              place(scriptCount + 4, "Record count exceeds file size"));
    // FF as the length byte says that a length of 2 bytes follows, and FFFF there that one of 4
    // bytes follows. The text is expected after 1 + 2 + 4 bytes, at 10 + 7 = 17, and the 4 bytes
    // of script read as a length are far too large a number.
    EXPECT_EQ(ErrorOf(changed(scriptCount + 10, "\xFF\xFF\xFF")),
              place(scriptCount + 17, "String length exceeds file size"));
    EXPECT_EQ(ErrorOf(animated), place(animated.size() - 98, "Animation data exceeds file size"));
    // The count of parts is signed, so FFFFFFFF is -1 and gets a message of its own. The script
    // count with the same bytes is reported as too large.
    EXPECT_EQ(ErrorOf(noParts + Number(0xFFFFFFFF)), place(noParts.size() + 4, "Negative part count"));
    EXPECT_EQ(ErrorOf(noParts + Number(1) + "123456789"),
              place(noParts.size() + 4, "Record count exceeds file size"));
    // A single missing byte at the end must be noticed too, so the last field is checked like the
    // others.
    EXPECT_TRUE(ErrorOf(simple.substr(0, simple.size() - 1)).ends_with("Unexpected end of file"));
}
