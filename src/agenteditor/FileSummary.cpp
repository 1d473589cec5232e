/*
 * Decides from a file's name how to preview it and writes the text that goes with it.
 * SummarizeFile picks the reader, and each failed parse becomes an info page with the reason
 * instead of an error for the caller. For sprites and backgrounds the summary carries a kind and a
 * count, which the caller passes back to ReadPreviewPicture as kind and position to decode one
 * picture at a time. Nothing is cached between the two, so both need the same bytes.
 */
#include "agenteditor/FileSummary.h"

#include "agenteditor/WavSummary.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "app/Utf8Text.h"
#include "formats/ImagePixels.h"
#include "formats/ShaderPack.h"

namespace {

using Bytes = std::span<const std::uint8_t>;

// Zero takes the plural as well: "0 frames", "1 frame", "2 frames".
const char* PluralEnd(std::size_t count) {
    return count == 1 ? "" : "s";
}

// How to read a sprite, and what to say of it. By PictureKind.
struct SpriteFormat {
    const char* extension;
    const char* name;
    const char* detail;
    bool (*readSizes)(Bytes file, std::vector<FrameSize>& sizes, wxString& error);
    bool (*decode)(Bytes file, std::int32_t index, RgbaImage& out, wxString& error);
};
// The order must match PictureKind, since the index is turned into a kind in SummarizeSprite and a
// kind back into an index in ReadPreviewPicture. Extensions are in lower case because they are
// compared with a lowered name.
constexpr SpriteFormat spriteFormats[] = {
    {"c16", "C16", "", CobImageCodec::ReadC16Header, CobImageCodec::DecodeC16Frame},
    {"s16", "S16", "", CobImageCodec::ReadS16FrameSizes, CobImageCodec::DecodeS16Frame},
    {"s32", "S32", "32-bit RGBA, ", CobImageCodec::ReadS32FrameSizes, CobImageCodec::DecodeS32Frame},
};

// The format must be an element of spriteFormats itself, not a copy: its distance from the start
// of the array gives the PictureKind, so the S16 entry yields 1.
FileSummary SummarizeSprite(Bytes file, const SpriteFormat& format) {
    std::vector<FrameSize> sizes;
    wxString error;
    if (!format.readSizes(file, sizes, error))
        return {PreviewPage::Info, wxString::Format("%s parse error: %s", format.name, error)};
    return {PreviewPage::Image,
            wxString::Format("%s  %zu frame%s  (%s%s)", format.name, sizes.size(), PluralEnd(sizes.size()),
                             format.detail, FormatByteSize(file.size())),
            "", static_cast<PictureKind>(&format - spriteFormats), static_cast<int>(sizes.size())};
}

FileSummary SummarizeBackground(Bytes file) {
    std::int32_t columns = 0;
    std::int32_t rows = 0;
    std::vector<FrameSize> tiles;
    wxString error;
    if (!CobImageCodec::ReadBlkLayout(file, columns, rows, tiles, error))
        return {PreviewPage::Info, "BLK parse error: " + error};
    // The first byte can be read because SummarizeFile has already turned empty files away.
    const bool isPng = file[0] & CobImageCodec::pngFlag;
    // The count has one more than the tiles, as position 0 is the whole background. Six tiles make
    // seven pictures, at positions 0 to 6.
    return {PreviewPage::Image,
            wxString::Format("%s  %d x %d tiles  (composite + %zu tile%s, %s)",
                             isPng ? "BLK32 (32-bit RGBA)" : "BLK", columns, rows, tiles.size(),
                             PluralEnd(tiles.size()), FormatByteSize(file.size())),
            "", PictureKind::Background, static_cast<int>(tiles.size()) + 1};
}

FileSummary SummarizeShaderPack(Bytes file) {
    const ShaderPack pack = ReadShaderPack(file);
    const wxString size = FormatByteSize(file.size());
    if (!pack.ok)
        return {PreviewPage::Info,
                wxString::Format("Shader pack (.oeshad) could not be read: %s  (%s)", pack.error, size)};
    // A pack that was read but has no GLSL still gets the shader page, with a line in place of the
    // source.
    return {PreviewPage::Shader,
            wxString::Format("OESHAD pack - container v%u / interface v%u\n"
                             "GLSL %s  |  SPIR-V %s  |  MSL %s  |  HLSL %s   (%s total)",
                             pack.containerVersion, pack.interfaceVersion, FormatByteSize(pack.glslSize),
                             FormatByteSize(pack.spvSize), FormatByteSize(pack.mslSize),
                             FormatByteSize(pack.hlslSize), size),
            pack.glslSource.empty() ? wxString("(this pack stores no GLSL source section)")
                                    : DecodeMarkedText(pack.glslSource)};
}

} // namespace

FileSummary SummarizeFile(Bytes file, const wxString& name) {
    // Comes before the choice by extension, so the readers below get at least one byte.
    if (file.empty()) return {PreviewPage::Info, "(empty file)"};
    // The Windows rules accept both slashes as separators on every platform. Lowering the
    // extension makes "Norn.C16" match "c16". The content has no say in the choice.
    const wxString extension = wxFileName(name, wxPATH_WIN).GetExt().Lower();
    for (const SpriteFormat& format : spriteFormats)
        if (extension == format.extension) return SummarizeSprite(file, format);
    if (extension == "blk" || extension == "blk32") return SummarizeBackground(file);
    if (extension == "wav") return {PreviewPage::Sound, SummarizeWav(file)};
    if (extension == "catalogue" || extension == "catal")
        return {PreviewPage::Catalogue, "", DecodeTextFileBytes({file.begin(), file.end()})};
    if (extension == "oeshad") return SummarizeShaderPack(file);
    return {PreviewPage::Info,
            wxString::Format("Preview unavailable for %s files. Use Export to save a copy.",
                             extension.empty() ? wxString("(no extension)") : extension.Upper())};
}

// Decoding errors are dropped. The label takes its size from the decoded image, so it must be made
// after the decoder has run.
PreviewPicture ReadPreviewPicture(Bytes file, PictureKind kind, int position) {
    PreviewPicture picture;
    wxString ignored;
    RgbaImage& image = picture.image;
    if (kind != PictureKind::Background) {
        // Background has no entry in the table, so the test above must keep it from being used as
        // an index.
        spriteFormats[static_cast<std::size_t>(kind)].decode(file, position, image, ignored);
        picture.label = wxString::Format("Frame %d  (%dx%d)", position, image.width, image.height);
    } else if (position == 0) {
        CobImageCodec::DecodeBlkComposite(file, image, ignored);
        picture.label = wxString::Format("Composite (%d x %d)", image.width, image.height);
    } else {
        // Position 0 is the composite, so tiles are shifted by one: position 1 decodes tile 0 and
        // is labelled "Tile 0".
        CobImageCodec::DecodeBlkTile(file, position - 1, image, ignored);
        picture.label = wxString::Format("Tile %d  (%dx%d)", position - 1, image.width, image.height);
    }
    return picture;
}
