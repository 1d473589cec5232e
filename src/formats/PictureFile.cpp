/*
 * Loads a picture for import, or one frame of a sprite. The file is read into memory as a whole,
 * then its extension decides: SPR and S16 go to their own readers, and anything else is recognised
 * by its content in DecodePictureFile. Both sprite readers first get the sizes from the frame
 * table, then ask `chooseFrame`, and decode just the frame that was chosen.
 */
#include "formats/PictureFile.h"

#include <wx/image.h>

#include "app/Fail.h"
#include "app/FileBytes.h"
#include "formats/ImagePixels.h"
#include "formats/PictureDecoder.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// The game counts the frames in two bytes, other tools in four. The first frame follows the table.
bool SeekSprTable(ByteReader& reader, std::uint32_t& count) {
    std::uint32_t firstOffset = 0;
    // With a two-byte count of 3, the first offset is 2 + 8 * 3 = 26. If the count has four bytes,
    // the number read here begins with the upper half of the count: for 3 frames at offset 28 it
    // is 0x1C0000, which does not match, and the reader starts again from the beginning.
    if (reader.ReadU16(count) && reader.ReadU32(firstOffset) &&
        firstOffset == 2 + CobImageCodec::frameEntrySize * count)
        return reader.Seek(2);
    return reader.Seek(0) && reader.ReadU32(count);
}

bool ReadSprTable(const Bytes& bytes, std::vector<FramePlace>& frames, wxString& error) {
    ByteReader reader(bytes);
    std::uint32_t count = 0;
    if (!SeekSprTable(reader, count)) return Fail(error, "SPR file too small for frame count");
    // Dividing what remains avoids a product that might overflow. It also comes before the resize,
    // so a false count claims no memory, and the entries read below are known to be there.
    if (count > reader.Remaining() / CobImageCodec::frameEntrySize)
        return Fail(error, "SPR frame table truncated");
    frames.resize(count);
    for (FramePlace& frame : frames)
        CobImageCodec::ReadFrameEntry(reader, frame);
    return !frames.empty() || Fail(error, "SPR file has no frames");
}

bool ReadSpr(const Bytes& bytes, const FrameChooser& chooseFrame, RgbaImage& out, wxString& error) {
    std::vector<FramePlace> frames;
    if (!ReadSprTable(bytes, frames, error)) return false;
    std::vector<FrameSize> sizes;
    for (const FramePlace& frame : frames)
        sizes.push_back({frame.width, frame.height});
    const auto chosen = chooseFrame("Select SPR Frame", sizes);
    if (!chosen) return Fail(error, "Import cancelled");

    // The chooser must give a number from the list it got; `at` throws for any other.
    const FramePlace& frame = frames.at(static_cast<std::size_t>(*chosen));
    ByteReader reader(bytes);
    Bytes indices;
    if (!reader.Seek(frame.offset) || !reader.ReadBytes(frame.PixelCount(), indices))
        return Fail(error, "SPR pixel data extends past EOF");
    return CobImageCodec::DecodeC1Picture(indices, frame.width, frame.height, CobImageCodec::LoadC1Palette(),
                                          out) ||
           Fail(error, "SPR frame has no pixels");
}

bool ReadS16(const Bytes& bytes, const FrameChooser& chooseFrame, RgbaImage& out, wxString& error) {
    std::vector<FrameSize> sizes;
    if (!CobImageCodec::ReadS16FrameSizes(bytes, sizes, error)) return false;
    if (sizes.empty()) return Fail(error, "S16 file has no frames");
    const auto chosen = chooseFrame("Select S16 Frame", sizes);
    if (!chosen) return Fail(error, "Import cancelled");
    return CobImageCodec::DecodeS16Frame(bytes, *chosen, out, error);
}

} // namespace

bool ReadPictureFile(const wxString& path, const FrameChooser& chooseFrame, RgbaImage& out, wxString& error) {
    Bytes bytes;
    if (!ReadFileBytes(path, bytes, error)) return false;
    // In lower case, so that "SPR" is found as well. Sprites are chosen by name because their
    // readers look for no mark at the start of the file.
    const wxString extension = wxFileName(path).GetExt().Lower();
    if (extension == "spr") return ReadSpr(bytes, chooseFrame, out, error);
    if (extension == "s16") return ReadS16(bytes, chooseFrame, out, error);

    switch (DecodePictureFile(bytes, out)) {
    case DecodedPicture::Whole:
        return true;
    case DecodedPicture::TooLarge:
        // Kept apart from the message below, since such a file need not be damaged.
        return Fail(error, "The image is too large to import: " + path);
    case DecodedPicture::Unreadable:
        break;
    }
    return Fail(error, "Failed to load image: " + path);
}

void AddPictureFormats() {
    // wxImage takes ownership of the handlers and deletes them itself.
    wxImage::AddHandler(new wxPNGHandler);
    wxImage::AddHandler(new wxJPEGHandler); // the toolkit itself adds the one for BMP
}
