/*
 * Checks the .oeshad container: a 24-byte header, a table of 12-byte entries and the contents of
 * the sections. Packs from WriteShaderPack must be read back with the same content, and files put
 * together by hand must give the right error or none. Damaged packs may be refused or read, as
 * long as the result does not contradict itself.
 */
#include "formats/ShaderPack.h"

#include "formats/DamagedBytes.h"
#include "formats/RawBytes.h"

namespace {

std::vector<std::uint8_t> SamplePack(const char* dxbc) {
    return WriteShaderPack(Bytes("void main"), Bytes("spv"), Bytes("m"), Bytes(""),
                           BuildShaderMeta({1, 2, 3, 4}, true), Bytes("dxil"), Bytes(dxbc));
}

std::string Header(std::uint32_t sections) {
    return "OESHADPK" + Number(1) + Number(2) + Number(sections) + Number(0);
}

std::string Entry(const char* tag, std::uint32_t offset, std::uint32_t size) {
    return tag + Number(offset) + Number(size);
}

std::string ErrorOf(const std::string& file) {
    const ShaderPack pack = ReadShaderPack(Bytes(file));
    // Checked for each file that passes through here, the damaged ones included: a pack is either
    // good or has an error text, never both or neither.
    EXPECT_EQ(pack.ok, pack.error.empty());
    return pack.error.utf8_string();
}

} // namespace

TEST(FormatsShaderPack, WhatIsWrittenComesBack) {
    for (const char* dxbc : {"", "dxbc"}) {
        const std::vector<std::uint8_t> file = SamplePack(dxbc);
        // The sources begin right after the table. An empty DXBC part gets no entry, so that is 24
        // + 6 * 12 = 96 or 24 + 7 * 12 = 108. The empty HLSL part keeps its entry.
        EXPECT_EQ(Text(file).find("void main"), *dxbc ? 108u : 96u);
        const ShaderPack pack = ReadShaderPack(file);
        EXPECT_TRUE(pack.ok) << pack.error;
        EXPECT_EQ(Text(pack.glslSource), "void main");
        EXPECT_EQ(pack.containerVersion, 1u);
        EXPECT_EQ(pack.interfaceVersion, 1u);
        EXPECT_EQ((std::vector{pack.glslSize, pack.spvSize, pack.mslSize, pack.hlslSize, pack.metaSize,
                               pack.dxilSize, pack.dxbcSize}),
                  (std::vector<std::uint32_t>{9, 3, 1, 0, 20, 4, *dxbc ? 4u : 0u}));
        EXPECT_EQ((std::vector{pack.bleedLeft, pack.bleedTop, pack.bleedRight, pack.bleedBottom}),
                  (std::vector<std::uint32_t>{1, 2, 3, 4}));
        EXPECT_TRUE(pack.sceneGrab);
    }
}

TEST(FormatsShaderPack, FaultsAreNamed) {
    // Contents start at 24 + 4 * 12 = 72. An unknown tag is accepted, and so are sections that
    // share the same bytes.
    const std::string table = Entry("SPV ", 72, 0) + Entry("what", 72, 3) + Entry("MSL ", 72, 3);
    // Sections are counted from 0. Offset 71 lies inside the table and is refused, although 71 + 3
    // stays below the file's 75 bytes. With offset 73 a 32-bit sum would wrap to 72 and seem to
    // fit.
    const std::pair<std::string, std::string> cases[] = {
        {std::string(23, 'x'), "file is too small to be a .oeshad container"},
        {std::string(24, 'x'), "not a .oeshad container (bad magic)"},
        {Header(3), "unexpected section count 3 (expected 4..7)"},
        {Header(8), "unexpected section count 8 (expected 4..7)"},
        {Header(4), "truncated .oeshad section table"},
        {Header(4) + table + Entry("GLSL", 72, 3) + "abc", ""},
        {Header(4) + table + Entry("GLSL", 71, 3) + "abc",
         "section 3 runs outside the file (offset 71, size 3)"},
        {Header(4) + table + Entry("GLSL", 73, 0xFFFFFFFF) + "abc",
         "section 3 runs outside the file (offset 73, size 4294967295)"},
    };
    for (const auto& [file, error] : cases)
        EXPECT_EQ(ErrorOf(file), error);
}

TEST(FormatsShaderPack, AShortMetaPartLeavesTheRest) {
    // The entry grants 12 bytes, so the 8 behind them must not be read as the bottom bleed, even
    // though the file contains it.
    const std::string file = Header(4) + Entry("SPV ", 72, 0) + Entry("MSL ", 72, 0) + Entry("HL51", 72, 0) +
                             Entry("META", 72, 12) + Number(5) + Number(6) + Number(7) + Number(8);
    const ShaderPack pack = ReadShaderPack(Bytes(file));
    EXPECT_TRUE(pack.ok);
    EXPECT_EQ(pack.bleedRight, 7u);
    EXPECT_EQ(pack.bleedBottom, 0u);
}

TEST(FormatsShaderPack, DamagedPacksAreRefusedOrRead) {
    // The message is dropped, because either outcome will do; what counts is that reading ends and
    // that the check in ErrorOf holds.
    ForEachDamage([](unsigned seed) { ErrorOf(Text(DamagedBytes(seed).Damage(SamplePack("dxbc")))); });
}
