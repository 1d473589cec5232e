/*
 * Runs damaged COB files, pictures, objects and sprites through their readers, and script edits
 * through the container code. Each round draws an intact sample and its damage from one
 * DamagedBytes, so the seed settles both, and the order of the draws is part of what a seed means.
 * A refusal must come with an error text. A success is tested further: COBs by a round trip,
 * scripts by listing them again, decoded pictures by their pixel count and objects by their CAOS
 * text.
 */
#include "formats/C2ObjectFile.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/ContainerScripts.h"
#include "formats/DamagedBytes.h"
#include "formats/PictureFile.h"
#include "formats/SampleCobs.h"
#include "formats/SampleObjects.h"
#include "formats/SampleSprites.h"
#include "support/TestFolder.h"

// Damaged files of the games give an error text or something that can be used.

namespace {

using FileBytes = std::vector<std::uint8_t>;

std::string C2Cob() {
    return "cob2" + cobAuthor + CobAgentBlock("Pump") + cobFile + CobAgentBlock("Valve") +
           CobBlock("what", "ever");
}

} // namespace

TEST(FormatsDamagedGameFiles, CobFilesAreRefusedOrRead) {
    const FileBytes files[] = {Bytes(C1Cob()), Bytes(C2Cob())};
    ForEachDamage([&](unsigned seed) {
        const TestFolder folder;
        DamagedBytes damage(seed);
        // The argument is evaluated before Damage runs, so the sample is drawn first and the
        // damage after it.
        const std::string file = Text(damage.Damage(files[damage.Below(2)]));
        CobDocument document;
        wxString error;
        FileBytes saved, savedAgain;
        if (!ReadCob(folder.Write("damaged.cob", file), document, error)) {
            EXPECT_FALSE(error.empty());
            return;
        }
        // A COB that was read must also be writable; there is no second chance to refuse here.
        // ASSERT leaves just this round's lambda, and ForEachDamage then stops because of the
        // failure.
        ASSERT_TRUE(WriteCob(document, saved, error)) << error;
        CobDocument again;
        ASSERT_TRUE(ReadCob(folder.Write("saved.cob", Text(saved)), again, error)) << error;
        ASSERT_TRUE(WriteCob(again, savedAgain, error)) << error;
        EXPECT_EQ(saved, savedAgain);
    });
}

TEST(FormatsDamagedGameFiles, TheirScriptsAreSavedOrLeftAlone) {
    // One number tag, Script Count with the value 2, then a count of 2 for the text tags: Script 1
    // holding "inst" and Remove script holding "rscr".
    const std::string tags = Number(1) + Counted("Script Count") + Number(2) + Number(2) +
                             Counted("Script 1") + Counted("inst") + Counted("Remove script") +
                             Counted("rscr");
    const FileBytes files[] = {
        Bytes(C1Cob()), Bytes(C2Cob()),
        Bytes("PRAY" + PlainChunk("DSAG", "a", tags) + PackedChunk("AGNT", "b", tags))};
    ForEachDamage([&](unsigned seed) {
        const TestFolder folder;
        DamagedBytes damage(seed);
        // The name has no extension, so the kind of container can be told only from its bytes.
        const wxString path = folder.Write("damaged", Text(damage.Damage(files[damage.Below(3)])));
        ContainerScriptList list;
        if (!ListContainerScripts(list, path)) {
            EXPECT_FALSE(list.error.empty());
            return;
        }
        // Below takes a remainder by its limit, so an empty list must leave before the next draw.
        if (list.entries.empty()) return;
        const std::size_t chosen = damage.Below(list.entries.size());
        wxString error;
        if (!WriteContainerScript(path, list.entries[chosen].key, "endm", error)) {
            EXPECT_FALSE(error.empty());
            return;
        }
        ContainerScriptList after;
        ASSERT_TRUE(ListContainerScripts(after, path)) << after.error;
        // The loop indexes both lists with the same i, so the counts must agree first. With three
        // scripts and chosen = 1, entry 1 must read "endm" while 0 and 2 keep their old texts.
        ASSERT_EQ(after.entries.size(), list.entries.size());
        for (std::size_t i = 0; i < list.entries.size(); ++i)
            EXPECT_EQ(after.entries[i].text, i == chosen ? wxString("endm") : list.entries[i].text);
    });
}

TEST(FormatsDamagedGameFiles, PicturesAreRefusedOrDecoded) {
    using namespace CobImageCodec;
    // DecodeBlkComposite takes no frame number; the wrapper drops it so that it fits the signature
    // shared by the table.
    const auto composite = [](std::span<const std::uint8_t> file, std::int32_t, RgbaImage& out,
                              wxString& error) { return DecodeBlkComposite(file, out, error); };
    using Decode = std::function<bool(std::span<const std::uint8_t>, std::int32_t, RgbaImage&, wxString&)>;
    const std::pair<Decode, FileBytes> kinds[] = {
        {DecodeS16Frame, Bytes(S16Sprite())},    {DecodeC16Frame, Bytes(C16Sprite(c16Lines))},
        {DecodeS32Frame, Bytes(S32Sprite())},    {DecodeBlkTile, Bytes(BlkBackground())},
        {DecodeBlkTile, Bytes(PngBackground())}, {composite, Bytes(BlkBackground())},
        {composite, Bytes(PngBackground())}};
    ForEachDamage([&](unsigned seed) {
        DamagedBytes damage(seed);
        const auto& [decode, sound] = kinds[damage.Below(std::size(kinds))];
        const FileBytes file = damage.Damage(sound);
        RgbaImage picture;
        wxString error;
        // The number runs from 0 to 2, so a frame beyond the end is asked for too: the S16 sample
        // has just two. The sides are widened before they are multiplied, so the product is not
        // cut to 32 bits.
        if (decode(file, static_cast<std::int32_t>(damage.Below(3)), picture, error))
            EXPECT_EQ(picture.pixels.size(), std::size_t(picture.width) * std::size_t(picture.height));
        else
            EXPECT_FALSE(error.empty());
    });
}

TEST(FormatsDamagedGameFiles, ObjectsAndSpritesAreRefusedOrRead) {
    const FileBytes objects[] = {Bytes(SimpleObject()), Bytes(CompoundObject("Lift"))};
    // One frame of 2 x 1 pixels. Its data starts at 10, after 2 bytes of count and 8 of frame
    // entry.
    const FileBytes sprite = Bytes(Number(1, 2) + FrameEntry(10, 2, 1) + "12");
    ForEachDamage([&](unsigned seed) {
        const TestFolder folder;
        DamagedBytes damage(seed);
        C2ObjectFile object;
        if (object.Load(folder.Write("a.c2ob", Text(damage.Damage(objects[damage.Below(2)])))))
            EXPECT_FALSE(object.ToCaos().empty());
        else
            EXPECT_FALSE(object.errorText.empty());

        RgbaImage picture;
        wxString error;
        const auto firstFrame = [](const wxString&, const std::vector<FrameSize>&) { return 0; };
        const wxString path = folder.Write("a.spr", Text(damage.Damage(sprite)));
        // Kept in a variable because the order in which the arguments of EXPECT_EQ are evaluated
        // is not fixed, and error must be looked at after the read.
        const bool isRead = ReadPictureFile(path, firstFrame, picture, error);
        EXPECT_EQ(isRead, error.empty());
    });
}
