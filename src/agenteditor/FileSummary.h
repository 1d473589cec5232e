#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include <wx/string.h>

#include "formats/CobImageCodec.h"

// The views of a file preview.
enum class PreviewPage : int { Image, Sound, Catalogue, Info, Shader };

enum class PictureKind { C16, S16, S32, Background };

// What the preview of a file says of it, chosen by the file's name.
struct FileSummary {
    PreviewPage page = PreviewPage::Info;
    wxString summary{}; // one line, or why there is no more to see
    wxString text{};    // of a catalogue or a shader
    PictureKind pictureKind = PictureKind::C16;
    int pictureCount = 0; // frames of a sprite; a background as a whole and its tiles
};
FileSummary SummarizeFile(std::span<const std::uint8_t> file, const wxString& name);

// One picture of a sprite or background, counted from 0, and the line that names it. It is empty when it
// cannot be read.
struct PreviewPicture {
    RgbaImage image;
    wxString label;
};
PreviewPicture ReadPreviewPicture(std::span<const std::uint8_t> file, PictureKind kind, int position);
